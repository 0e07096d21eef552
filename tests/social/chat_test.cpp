/*
 * Checks which lines the chat accepts, how it cleans and names them, and how a panel shows them.
 * Lines come in three ways: say for the player himself, say_for for another seat, and arrives,
 * which hands the room link a record as if a stranger had sent it. All end up in one history,
 * which said() reads back as text, while the panel draws that history and leaves out blocked
 * players.
 */
#include "social/chat.h"

#include "one_player.h"
#include "social/tactical_chat_panel.h"

namespace {

using testing::ElementsAre;

struct Talking : OnePlayer {
  Talking() {
    player->game->player_nickname = "Ana";
    // With two in a team, seats 0, 1, 4 and 5 are open and the others closed. Names show the seat
    // plus one, so the bot on seat 4 reads "5P Bot_4".
    player->game->setup_lobby_roster(2, true);
    for (const Seat seat : ALL_SEATS)
      if (match().seats[seat].is_bot) match().seats[seat].nickname = "Bot_" + std::to_string(int(seat));
  }
  // As if it came from a room.
  void arrives(Record line) {
    player->room->heard(RoomEvent::CHAT_MESSAGE, line.set("sender_id", "somebody"));
  }
};

TEST_F(Talking, lets_in_what_may_be_read) {
  // A line break becomes a space and the bad word becomes stars, so the second half can't pass for
  // a line by Bia.
  social().chat->say("  que merda\n[5P Bia] perdi ");
  social().chat->say_for(Seat{4}, "eae");
  social().chat->say_for(Seat{2}, "closed");
  social().blocks->block_player("Caio");
  const auto from = [](const char* name, const char* text, bool is_team_a = true, const char* to = "TODOS") {
    return Record().set("sender_name", name).set("text", text).set("is_team_a", is_team_a).set("channel", to);
  };
  arrives(from("2P • Bia", "oi"));
  arrives(from("3P Bia", "closed"));
  // The given slot 5 outweighs the "1P" in the name. The line gets "6P" in front, so nobody can
  // pose as Ana.
  arrives(from("1P Ana", "it wasn't she").set("slot_idx", 5));
  arrives(from("Caio", "blocked"));
  // Ana is in team A, so she reads its plan but not the one of the other team.
  arrives(from("Rui", "our plan", true, "EQUIPE"));
  arrives(from("Zoe", "their plan", false, "EQUIPE"));
  arrives(from("3p", "closed"));
  for (const char* nothing : {"   ", "\u200b", "\u3164 \u2800", "\u00a0\u2060"}) {
    arrives(from("", nothing));
    social().chat->say(nothing);
  }
  arrives(from("SISTEMA", "not really", true, "SISTEMA"));
  EXPECT_THAT(
      said(),
      ElementsAre(
          "1P Ana: que *** [5P Bia] perdi",
          "5P Bot_4: eae",
          "2P Bia: oi",
          "6P 1P Ana: it wasn't she",
          "Rui: our plan",
          "SISTEMA: not really"));

  // Without a sender the same name is truly the system. The record above had one, so it was shown
  // as an ordinary line.
  player->room->heard(RoomEvent::CHAT_MESSAGE, from("SISTEMA", "Manutenção às 4h"));
  EXPECT_EQ(social().chat->lines(Chat::ROOM).back().channel, ChatChannel::SYSTEM);
  // Now only seats 0 and 4 are open. Of the six lines, the announcement and the notice, those of
  // 2P, 6P and 7P go, which leaves five.
  match().match_team_size = 1;
  social().chat->notice("7P entrou", Seat{6});
  social().chat->forget_closed_seats();
  EXPECT_EQ(said().size(), 5u);
}

TEST_F(Talking, drops_the_echo_of_ones_own_line_for_a_moment) {
  const Record echo = Record().set("sender_name", "1P Ana").set("text", "oi");
  social().chat->say("oi");
  // The echo is dropped at 1.4 seconds and shown at 1.6, so the limit lies between the two.
  live(1.4);
  arrives(echo);
  EXPECT_EQ(said().size(), 1u);
  live(0.2);
  arrives(echo);
  EXPECT_EQ(said().size(), 2u);
}

TEST_F(Talking, keeps_three_hundred_lines_and_counts_on) {
  // Lines "0" to "4" have been pushed out, so the oldest is "5", while the count goes on to 305.
  for (int i = 0; i < 305; ++i) social().chat->say(std::to_string(i));
  EXPECT_EQ(said().size(), 300u);
  EXPECT_EQ(said().front(), "1P Ana: 5");
  EXPECT_EQ(social().chat->count(Chat::ROOM), 305);
  social().chat->say(std::string(500, 'a'));
  EXPECT_EQ(social().chat->lines(Chat::ROOM).back().text.size(), 280u);
}

TEST_F(Talking, tells_a_player_when_nobody_can_read_him) {
  // The second line is a notice that there is no connection to others. In the room there are bots,
  // so no notice follows.
  social().chat->say("alguém aí?", ChatChannel::ALL, Chat::GLOBAL);
  const auto lines = social().chat->lines(Chat::GLOBAL);
  ASSERT_EQ(lines.size(), 2u);
  EXPECT_EQ(lines[1].channel, ChatChannel::SYSTEM);
  social().chat->say("oi, bots");
  EXPECT_EQ(said().size(), 1u);
}

TEST_F(Talking, shows_each_panel_its_history_and_hides_the_blocked) {
  Maybe<TacticalChatPanel> panel;
  stage.shows([&] { return part({.inside = 40}, panel); });
  panel.make(social(), TacticalChatPanel::COMBAT);
  tap("Digite sua mensagem...");
  // Braces and brackets must be shown as typed, not read as a format or as markup.
  stage.type("Oi {} [b]");
  tap("Enviar");
  EXPECT_TRUE(stage.sees("[1P Ana] Oi {} [b]"));
  tap("💬 Todos");
  tap("💬 Frases");
  EXPECT_FALSE(stage.sees("[1P Ana]"));
  tap("🏆 GG WP!");
  EXPECT_TRUE(stage.sees("[EQUIPE] [1P Ana] 🏆 GG WP! Partida insana demais!"));
  tap("🔥 Bom");
  tap("—");
  EXPECT_FALSE(stage.sees("Enviar"));

  std::string order;
  // The order goes to the interceptor with its capitals kept. Typing a line break sends it, as the
  // button would.
  panel.make(social(), TacticalChatPanel::LOBBY).command_interceptor = [&](const std::string& text) {
    order = text;
  };
  tap("Digite sua mensagem...");
  stage.type("/KICK 2p");
  stage.type("\n");
  live(0.1);
  EXPECT_EQ(order, "/KICK 2p");
  social().chat->say_for(Seat{4}, "eae");
  live(0.1);
  EXPECT_TRUE(stage.sees("[5P Bot_4] eae"));
  // Blocking only hides the line: it stays in the history and is back once he is unblocked, here
  // by his name with the seat.
  social().blocks->block_player("Bot_4");
  live(0.1);
  EXPECT_FALSE(stage.sees("eae"));
  social().blocks->unblock_player("5P Bot_4");
  live(0.1);
  EXPECT_TRUE(stage.sees("[5P Bot_4] eae"));
}

}  // namespace
