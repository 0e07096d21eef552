/*
 * Registers gallery samples of the chat panel, of bot replies and of the ranking and moderation
 * windows. Helper functions return closures that a Sample calls with its App; these build a
 * widget, some put it on the stage and tap through it, and all hand back a picture that keeps the
 * widget alive. Chats are filled with fixed lines before the panel is made. Ranking and moderation
 * talk to a ScriptedNet, whose answers are registered before the game that asks for them is
 * constructed.
 */
#include "app/orvalis.h"
#include "engine/net/scripted_net.h"
#include "gallery.h"
#include "kit/backdrops.h"
#include "kit/captions.h"
#include "social/bot_chatter.h"
#include "social/moderation_dialog.h"
#include "social/ranking_overlay.h"
#include "social/tactical_chat_panel.h"

// Chats, moderation and ranking, filled with players.
namespace {

// Mixes a notice, lines without a seat and lines said for other seats, in the default and the team
// channel. One line is much longer than the rest, to show how a panel copes with it.
void fill_room(const OnlineServices& game) {
  game.game.player_nickname = "Capivara";
  game.game.setup_lobby_roster(4, true);
  Chat& chat = *game.social.chat;
  chat.notice("[Sala] Tarko_Sniper entrou na sala.", Seat{5});
  chat.say_for(Seat{1}, "salve time, pronto aqui");
  chat.say("Oi gente! Bora jogar?");
  chat.say_for(Seat{5}, "eae, hoje to calibrado. quero ver quem segura meu ss quando o vento virar de vez");
  chat.say("Todo mundo no 7P primeiro", ChatChannel::TEAM);
  chat.say_for(Seat{2}, "fechado, todo mundo no mesmo buraco", ChatChannel::TEAM);
  chat.say_for(Seat{6}, "fala baixo q eu to lendo kkk");
}

// A chat panel centred over a sky, in a game whose room and global chats are already filled. The
// game is declared before the panel and so destroyed after it, which matters because the panel is
// made from the game's services.
class Talk : public Widget {
 public:
  Talk(App app, TacticalChatPanel::Mode mode, Vec room) : _orvalis(app), _room(room) {
    const OnlineServices services = _orvalis->services();
    fill_room(services);
    for (const char* text : {"Alguém pra 4v4?", "bom dia 😄", "quem quiser, sala #007"})
      services.social.chat->say(text, ChatChannel::ALL, Chat::GLOBAL);
    _panel.make(services.social, mode);
  }

 private:
  Part picture() override {
    return part(Sky{}, {}, part({.least = _room, .across = CENTRE, .down = CENTRE}, _panel));
  }

  const Own<Orvalis> _orvalis;
  const Vec _room;
  Maybe<TacticalChatPanel> _panel;
};

auto talk(TacticalChatPanel::Mode mode, Vec room, std::initializer_list<const char*> taps = {}) {
  // The taps are copied into a vector because the closure runs after this call has returned, when
  // the initializer list's array is gone. The pointers stay valid as long as callers pass string
  // literals.
  return [=, taps = std::vector<const char*>(taps)](App app) {
    const auto talk = std::make_shared<Own<Talk>>(app, mode, room);
    const auto shown = [talk] { return Part(*talk); };
    app.stage.shows(shown);
    // The time after each tap lets the next one find what this one opened, as in chat_phrases,
    // where two labels are pressed in turn.
    for (const char* text : taps) app.stage.press(text), app.stage.release(), app.stage.advance(0.2);
    return shown;
  };
}
const Sample LOBBY("chat_lobby", talk(TacticalChatPanel::LOBBY, {420, 360}));
const Sample GLOBAL("chat_global", talk(TacticalChatPanel::GLOBAL, {380, 420}));
const Sample COMBAT("chat_battle", talk(TacticalChatPanel::COMBAT, TacticalChatPanel::COMBAT_SIZE));
const Sample PHRASES(
    "chat_phrases",
    talk(TacticalChatPanel::COMBAT, TacticalChatPanel::COMBAT_SIZE, {"💬 Todos", "💬 Frases"}));

// What bots answer to typical lines in the chat. In the gallery a tap draws other answers.
class BotTalk : public Widget {
 public:
  // Draws once at construction, so the first picture already has answers to show.
  explicit BotTalk(App app) : _bots(app.random) { draw(); }

 private:
  struct Exchange {
    const char* line;
    std::string bot, answer;
  };
  // Replaces the whole list with new answers to the same 40 lines. _drawn is not reset, so a line
  // meets another kind of bot on the next draw. The kinds repeat after 12 and 40 leaves 4 over, so
  // the first line gets kinds 0, 4 and 8, then 0 again.
  void draw() {
    constexpr const char* LINES[] = {
        "oi gente",
        "boa noite",
        "eae, bora?",
        "salve",
        "bom dia",
        "boa sorte",
        "tudo bem?",
        "blz?",
        "de onde vcs são?",
        "qual seu nome?",
        "alguém aí?",
        "quantos anos vc tem",
        "vc é bot?",
        "isso é uma ia kkk",
        "valeu",
        "vlw mano",
        "obrigado",
        "tmj",
        "seu ruim",
        "noob",
        "fraco demais kkk",
        "chora mais",
        "x1?",
        "bora x1 valendo",
        "que lag",
        "foi sorte",
        "errei por causa do vento",
        "meu dedo escorregou",
        "me ajuda aqui",
        "to sem vida",
        "foca no 5P",
        "olha o vento",
        "tempestade solar agora",
        "eu ia atirar agora",
        "bom tiro",
        "gg",
        "ganhamos!!",
        "gostei da roupa",
        "tchau, vou jantar",
        "flw"};
    // Indexed by the same number % 3 as BotPersonality below, so the order must match the values
    // of that enum.
    constexpr const char* PERSONALITIES[] = {"tático", "competitivo", "resenha"};
    _talk.clear();
    for (const char* line : LINES) {
      const int number = _drawn++;
      // Personality changes with each line, side after three and place after six, which covers all
      // 12 combinations. Number 7 gives personality 1, an ally (7 / 3 = 2, even) and a battle (7 /
      // 6 = 1, odd).
      const BotSpeaker bot = {
          .personality = BotPersonality(number % 3),
          .is_ally = number / 3 % 2 == 0,
          .is_lobby = number / 6 % 2 == 0};
      _talk.push_back(
          {line,
           format_text(
               "{}, {}, {}",
               PERSONALITIES[number % 3],
               bot.is_ally ? "aliado" : "rival",
               bot.is_lobby ? "sala" : "batalha"),
           _bots.generate_contextual_reply(line, bot).text});
    }
  }
  Part picture() override {
    return part(
        Sky{},
        {.lay = GRID, .columns = 2, .gap = 2, .inside = {12, 6, 12, 6}},
        on_tap([this] { draw(); }),
        each(_talk, [](const Exchange& it) {
          // The line gets at least 150 of width, and the answer takes what the line and the bot's
          // description leave over.
          return part(
              Slot{.border = 0x2f4f86},
              {.least = {0, 33}, .across = WHOLE, .lay = ROW, .gap = 8, .inside = {10, 0, 8, 0}},
              part(yielding(caption_from_left(it.line, 13, 0xffd700)), {.least = {150, 0}}),
              part(yielding(caption_from_left(it.answer, 13)), {.least = {1, 0}, .share = 1}),
              Text{.text = it.bot, .size = 13, .colour = 0x7cc4ff});
        }));
  }

  NPCSocialAI _bots;
  int _drawn = 0;
  std::vector<Exchange> _talk;
};
const Sample BOT_TALK("bot_talk", [](App app) {
  const auto talk = std::make_shared<Own<BotTalk>>(app);
  return [talk] { return Part(*talk); };
});

// The window of the ranking or of the moderation, with what the server replies.
class SocialWindow : public Widget {
 public:
  struct Case {
    std::string leaderboard = "", bans = "";  // empty: no reply
    int blocked = 0;
    std::optional<ModerationContext> moderates = {};  // instead of the ranking
    Seconds report_takes = 0;                         // 0: no reply
  };
  // The order of initialization matters: with_server reads _case and registers answers in _net, so
  // both must exist before _orvalis is built from its result. The members are declared in that
  // order for this reason.
  SocialWindow(App app, Case shown) : _case(std::move(shown)), _net(app.stage), _orvalis(with_server(app)) {
    const OnlineServices game = _orvalis->services();
    fill_room(game);
    // Each ninth name, starting with 0, is a very long one: 49 blocked players include six of
    // them, at 0, 9, 18, 27, 36 and 45. The number in the name keeps the names distinct.
    for (int i = 0; i < _case.blocked; ++i)
      game.social.blocks->block_player(
          i % 9 ? format_text("Encrenca_{}", i) : format_text("{} Sem Fim da Vila que Não Acaba Mais", i));
    // Just one of the two windows is made; the other Maybe stays empty in picture.
    if (_case.moderates)
      _dialog.make(game.social, game.game, *_case.moderates);
    else
      _ranking.make(game);
  }

 private:
  // Returns the same App with only the net exchanged. The address is put into the device's
  // settings before the game is constructed, and the answers below must start with the same
  // address to match its requests. The cast is unchecked, so the App's device has to be a
  // ScriptedDevice.
  App with_server(const App& app) {
    static_cast<ScriptedDevice&>(app.device).settings = {{"ORVALIS_API_URL", "http://localhost:1/api/v1"}};
    const std::string there = "http://localhost:1/api/v1/";
    if (!_case.leaderboard.empty())
      _net.answer(there + "leaderboard", {Reply::ARRIVED, 200, _case.leaderboard});
    // The answer comes only after report_takes seconds, so a sample can show the window while the
    // report is still under way.
    if (_case.report_takes > 0)
      _net.answer(there + "moderation/report", {Reply::ARRIVED, 200, "{}"}, _case.report_takes);
    if (!_case.bans.empty()) _net.answer(there + "bans", {Reply::ARRIVED, 200, _case.bans});
    return {app.stage, app.random, app.player_files, app.resources, app.sounds, _net, app.device};
  }
  Part picture() override { return part(Sky{}, {}, _ranking, _dialog); }

  const Case _case;
  ScriptedNet _net;
  const Own<Orvalis> _orvalis;
  Maybe<RankingOverlay> _ranking;
  Maybe<ModerationDialog> _dialog;
};

auto social_window(const SocialWindow::Case& shown_case, std::initializer_list<const char*> taps = {}) {
  return [shown_case, taps = std::vector<const char*>(taps)](App app) {
    const auto made = std::make_shared<Own<SocialWindow>>(app, shown_case);
    const auto shown = [made] { return Part(*made); };
    app.stage.shows(shown);
    // Half a second passes even without taps, so requests made on opening can be answered before
    // the picture is taken.
    app.stage.advance(0.5);
    for (const char* text : taps) app.stage.press(text), app.stage.release(), app.stage.advance(0.3);
    return shown;
  };
}

// Builds a reply with 30 places as JSON-like text from a Record. The player's nickname stands at
// own_place; any number outside 1 to 30 leaves the player off the list. Levels fall by integer
// division from 25 at place 1 (2 / 3 is 0) to 5 at place 30. Ratings fall evenly from 47,233 to
// 18,900, or start near 988 billion when the names are endless, to strain the column widths.
std::string leaderboard(int own_place, bool has_endless_names = false) {
  std::vector<Record> all;
  for (int place = 1; place <= 30; ++place)
    all.push_back(
        Record()
            .set(
                "nickname",
                place == own_place  ? "Capivara"
                : has_endless_names ? "Zé {} da Vila do Vento que Não Acaba Nunca Mais"
                                    : format_text("Piloto_{}", place))
            .set("player_level", 25 - place * 2 / 3)
            .set("selected_character", MobileId::all()[size_t(place % MobileId::COUNT)]->id)
            .set("rating_points", has_endless_names ? 987'654'321'000.0 / place : 48'210.0 - place * 977));
  return Record().set("leaderboard", all).written();
}
// Different divisors mix the variants, so long names, both kinds of ban, empty dates and both
// reasons meet in many combinations. Entry 4 has the long name, a permanent ban, no date and the
// reason about the chat.
std::string bans(int count) {
  std::vector<Record> all;
  for (int i = 0; i < count; ++i)
    all.push_back(
        Record()
            .set(
                "nickname",
                i % 5 == 4 ? "Trapaceiro Sem Fim da Vila do Vento" : format_text("Apressado_{}", i))
            .set("ban_type", i % 3 ? "🔒 PERMANENTE" : "⏳ TEMPORÁRIO (3 DIAS)")
            .set("banned_at_formatted", i % 4 ? "04/11/2026 às 20:48" : "")
            .set(
                "reason",
                i % 2 ? "Força impossível em três partidas seguidas" : "Ofensas repetidas no chat global"));
  return Record().set("bans", all).written();
}

// An empty case registers no answer at all, so this shows the ranking without a reply from the
// server.
const Sample RANKING_FIRST_ROWS("ranking_first_rows", social_window({}));
const Sample RANKING_FIRST("ranking_first", social_window({.leaderboard = leaderboard(1)}));
const Sample RANKING_THIRD("ranking_third", social_window({.leaderboard = leaderboard(3)}));
const Sample RANKING_ENDLESS("ranking_endless_names", social_window({.leaderboard = leaderboard(5, true)}));
const Sample BANS_NONE("punishments_none", social_window({}, {"LISTA DE PUNIÇÕES"}));
const Sample BANS_FIFTY("punishments_fifty", social_window({.bans = bans(50)}, {"LISTA DE PUNIÇÕES"}));
// Place 31 is beyond the 30 listed, so the player is missing from the rows.
const Sample RANKING_LAST("ranking_last", social_window({.leaderboard = leaderboard(31)}));

using enum ModerationContext;
const Sample MODERATION("moderation", social_window({.moderates = ROOM_CHAT}));
const Sample MODERATION_NOBODY("moderation_nobody", social_window({.moderates = GLOBAL_CHAT}));
// The reply takes 6 seconds but only 0.3 pass after the tap, so the picture shows the report still
// waiting.
const Sample MODERATION_WAITS(
    "moderation_waits", social_window({.moderates = ROOM_CHAT, .report_takes = 6}, {"🚩 DENUNCIAR JOGADOR"}));
// Without report_takes no answer to the report is registered, so the tap meets a server that does
// not reply.
const Sample MODERATION_REFUSED(
    "moderation_refused", social_window({.moderates = COMBAT_CHAT}, {"🚩 DENUNCIAR JOGADOR"}));
const Sample MODERATION_FIFTY(
    "moderation_fifty_blocked",
    social_window({.blocked = 49, .moderates = ROOM_CHAT}, {"BLOQUEAR / SILENCIAR"}));

}  // namespace
