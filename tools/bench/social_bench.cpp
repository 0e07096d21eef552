/*
 * Measures the chat, the word filter and the ranking list. Talk sets up a game with a scripted
 * server and 300 chat lines, and shows a panel that stays empty until a benchmark makes it. The
 * chat benchmarks then advance the stage by a frame per iteration, with or without a new line, or
 * with a new panel. The ranking benchmark puts its own overlay on the same stage.
 */
#include <benchmark/benchmark.h>

#include "app/orvalis.h"
#include "engine/net/scripted_net.h"
#include "engine/rehearsal.h"
#include "social/ranking_overlay.h"
#include "social/tactical_chat_panel.h"
#include "social/word_filter.h"

namespace {

constexpr Seconds FRAME = 1 / 60.0;

// The server knows the season's thirty best players.
App with_server(const App& app) {
  static_cast<ScriptedDevice&>(app.device).settings = {{"ORVALIS_API_URL", "http://localhost:1/api/v1"}};
  std::vector<Record> best;
  // The levels fall with the place: the first has 25 and the thirtieth has 25 - 20 = 5. The
  // division drops the remainder.
  for (int place = 1; place <= 30; ++place)
    best.push_back(
        Record().set("nickname", format_text("Piloto_{}", place)).set("player_level", 25 - place * 2 / 3));
  static_cast<ScriptedNet&>(app.net).answer(
      "http://localhost:1/api/v1/leaderboard",
      {Reply::ARRIVED, 200, Record().set("leaderboard", best).written()});
  return app;
}

// A game whose room has talked as much as is remembered.
struct Talk {
  Rehearsal rehearsal;
  // The server's answer is set before the game below is made from this app.
  const App app = with_server(rehearsal.app());
  const Own<Orvalis> game{app};
  const OnlineServices services = game->services();
  Maybe<TacticalChatPanel> panel;

  Talk() {
    services.game.setup_lobby_roster(4, true);
    // The number in front makes every line different.
    for (int i = 0; i < 300; ++i)
      services.social.chat->say_for(
          Seat{1}, format_text("{} cuidado com o vento, ele virou contra a gente agora", i));
    app.stage.shows([this] { return part({.least = {620, 204}, .across = CENTRE, .down = CENTRE}, panel); });
    rehearsal.play(0.1);
  }
};

// The longest line, filtered and seen among all others.
void chat_line(benchmark::State& state) {
  Talk talk;
  talk.panel.make(talk.services.social, TacticalChatPanel::COMBAT);
  talk.rehearsal.play(0.1);
  // The phrase has 16 characters, so the loop stops after 17 of them, at 272.
  std::string line;
  while (line.size() < 270) line += "c4r4lhoooo mano ";
  for (auto _ : state) {
    talk.services.social.chat->say(line);
    talk.app.stage.advance(FRAME);
  }
}
BENCHMARK(chat_line)->Unit(benchmark::kMillisecond);

void chat_seen(benchmark::State& state) {  // a frame in which nobody speaks
  Talk talk;
  talk.panel.make(talk.services.social, TacticalChatPanel::COMBAT);
  talk.rehearsal.play(0.1);
  for (auto _ : state) talk.app.stage.advance(FRAME);
}
BENCHMARK(chat_seen)->Unit(benchmark::kMillisecond);

void word_filter(benchmark::State& state) {
  std::string line;
  while (line.size() < 270) line += "c4r4lhoooo mano ";
  for (auto _ : state) benchmark::DoNotOptimize(sanitize_text(line));
}
BENCHMARK(word_filter)->Unit(benchmark::kMillisecond);

void chat_opened(benchmark::State& state) {  // with 300 lines
  Talk talk;
  for (auto _ : state) {
    // The panel is made again in each iteration, so each one pays for showing the old lines from
    // nothing.
    talk.panel.make(talk.services.social, TacticalChatPanel::COMBAT);
    talk.app.stage.advance(FRAME);
  }
}
BENCHMARK(chat_opened)->Unit(benchmark::kMillisecond);

// The frame in which its rows appear. What they show has been decoded by then.
void ranking_opened(benchmark::State& state) {
  Talk talk;
  Maybe<RankingOverlay> ranking;
  talk.app.stage.shows([&] { return part({}, ranking); });
  // The rows have to be there before the loop, and the next line gives the answer time to arrive.
  talk.services.social.ranking->refresh_ranking();
  talk.rehearsal.play(0.2);
  // The thirty of the server and one more. With fewer rows the frames would look too cheap.
  if (talk.services.social.ranking->rows().size() != 31) return state.SkipWithError("It isn't full.");
  for (auto _ : state) {
    // Dropping the old overlay and the frame that follows are not counted.
    state.PauseTiming();
    ranking.drop();
    talk.rehearsal.play(FRAME);
    state.ResumeTiming();
    ranking.make(talk.services);
    // One iteration covers three frames, so the reported time is that of all three together with
    // the making.
    for (int frame = 0; frame < 3; ++frame) talk.rehearsal.play(FRAME);
  }
}
BENCHMARK(ranking_opened)->Unit(benchmark::kMillisecond);

}  // namespace
