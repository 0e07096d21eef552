/*
 * Drives the moderation dialog by its labels and checks what it shows, what it changes in the
 * block list and what it sends to the server. On opening, it suggests a player and a piece of what
 * he said, taken from the chat or from the seats, and its buttons then act on that name. Chat
 * lines must therefore be there before open() is called. Reports are also made directly, to see
 * which login they carry.
 */
#include "one_player.h"
#include "social/moderation_dialog.h"

namespace {

struct Moderating : OnePlayer {
  Maybe<ModerationDialog> dialog;
  Moderating() {
    player->game->player_nickname = "Ana";
    player->game->setup_lobby_roster(1, true);
    match().seats[Seat{4}].nickname = "Beto";
    stage.shows([this] { return part({}, dialog); });
  }
  void open(ModerationContext context = ModerationContext::COMBAT_CHAT) {
    // Makes a new dialog each time, so the suggestion fits the chat and the context of that
    // moment. The wait lets it appear before anything is tapped.
    dialog.make(social(), *player->game, context);
    live(0.3);
  }
};

TEST_F(Moderating, blocks_reports_and_unblocks) {
  social().chat->say("eu");
  social().chat->say_for(Seat{4}, "vc é ruim");
  open();
  EXPECT_TRUE(stage.sees("👤 5P Beto"));
  EXPECT_TRUE(stage.sees("Trecho recente: \"vc é ruim\""));
  EXPECT_TRUE(stage.sees("Nenhum jogador bloqueado no momento."));
  tap("BLOQUEAR / SILENCIAR");
  EXPECT_TRUE(stage.sees("🚫 'Beto' foi bloqueado! Todas as mensagens dele foram ocultadas."));
  EXPECT_TRUE(stage.sees("🚫 JOGADORES BLOQUEADOS (1)"));

  tap("🚩 DENUNCIAR JOGADOR");
  // No answer has been set for this path yet, so the report fails and the player is pointed to
  // blocking. Afterwards a plain "OK", which isn't JSON, is enough for success.
  EXPECT_TRUE(
      stage.sees("⚠️ Falha ao registrar denúncia (sem conexão com o servidor). Você pode bloquear o "
                 "jogador imediatamente."));
  server_says("moderation/report", "OK");
  tap("🚩 DENUNCIAR JOGADOR");
  EXPECT_TRUE(stage.sees("✅ Denúncia registrada! Nossa equipe analisará em até 24h."));
  const Record report = asked("moderation/report").back();
  EXPECT_EQ(report.text("reported_nickname"), "Beto");
  EXPECT_EQ(report.text("message_excerpt"), "vc é ruim");
  EXPECT_EQ(report.text("context"), "combat_chat");
  EXPECT_EQ(report.text("reason"), "harassment");

  // The block made above is still listed, as neither report touched it.
  tap("Desbloquear");
  EXPECT_TRUE(stage.sees("🔓 Jogador 'Beto' desbloqueado."));
  EXPECT_FALSE(social().blocks->is_blocked("Beto"));
}

TEST_F(Moderating, suggests_who_spoke_last_though_her_name_begins_with_voce) {
  match().match_team_size = 2;
  // "você" alone is a word for the player himself and can't be blocked, but a name that merely
  // starts with it can. She also speaks after Beto, so she is the one suggested.
  match().seats[Seat{5}].nickname = "Vocêzinha";
  for (const Seat seat : {Seat{4}, Seat{5}}) social().chat->say_for(seat, "vc é ruim");
  open();
  tap("BLOQUEAR / SILENCIAR");
  EXPECT_TRUE(social().blocks->is_blocked("Vocêzinha"));
  EXPECT_FALSE(social().blocks->is_blocked("Beto"));
}

TEST_F(Moderating, reports_under_an_old_login_only_while_nobody_is_signed_in) {
  // The player has already started when this file appears, so the old login has to be read later
  // than that.
  disk->files["orvalis_cloud_session.json"] = R"({"auth_token": "old", "device_id": "phone"})";
  server_says("moderation/report", "{}");
  server_says("auth/register_account", R"({"auth_token": "new", "player_id": "7"})");
  // Returns the token and the reporter's id as one text, so that both are seen to change together:
  // from "old" and "phone" to "new" and "7".
  const auto report = [this] {
    social().reports->report_player({.nickname = "Beto"}).start([](const std::string&) {});
    live(0.1);
    const auto& headers = net.asked.back().headers;
    const auto bearer =
        std::ranges::find(headers, "Authorization", &std::pair<std::string, std::string>::first);
    return (bearer != headers.end() ? bearer->second : "") + " " +
           asked("moderation/report").back().text("reporter_device_id");
  };
  EXPECT_EQ(report(), "Bearer old phone");
  player->account
      ->register_account(
          {.display_name = "Ana",
           .email = "ana@x.com",
           .password = "segredo",
           .confirm_password = "segredo",
           .accepted_terms = true})
      .start([](const AccountAnswer&) {});
  live(1);
  EXPECT_EQ(report(), "Bearer new 7");
}

TEST_F(Moderating, says_why_it_cant) {
  open();
  // Nobody has spoken, so the combat chat suggests no one and there is no name to block.
  tap("BLOQUEAR / SILENCIAR");
  EXPECT_TRUE(stage.sees("⚠️ Selecione ou digite o apelido do jogador para bloquear."));
  tap("Digite o apelido do jogador...");
  // Her own name is recognised despite the seat in front and the small letter.
  stage.type("1P ana");
  tap("🚩 DENUNCIAR JOGADOR");
  EXPECT_TRUE(stage.sees("⚠️ Você não pode denunciar o próprio perfil."));
  open(ModerationContext::ROOM_CHAT);  // also whoever keeps silent is there
  EXPECT_TRUE(stage.sees("👤 5P Beto"));
}

}  // namespace
