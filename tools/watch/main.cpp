/*
 * Plays a match of bots, either in a window or tick by tick into a folder of pictures. The options
 * become a MatchToShow, from which a MatchViewer loads the pictures and opens an arena or a whole
 * battle screen. Both ways of showing it advance the viewer until the match is over, then have it
 * print the result once. What that returns decides the exit code, unless drawing stops earlier.
 */
#include <CLI/CLI.hpp>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <fstream>

#include "ai/bot_tactical_brain.h"
#include "battle/battle_screen.h"
#include "engine/rehearsal.h"
#include "online/phone.h"
#include "options.h"
#include "social/online_player.h"
#include "turn_log.h"

namespace {

constexpr Seconds DRAWN_AFTER_END = 7;  // the last hit, the winners and the result
constexpr double SPEEDS[] = {1, 3, 10};

struct MatchToShow {
  MatchSetup setup;
  MapData map;
  bool tells_turns = false;
};

// Loads what a match needs, and shows it.
class MatchViewer : public Widget {
 public:
  MatchViewer(App app, MatchToShow shown)
      : _app(app),
        _shown(std::move(shown)),
        _player(app.stage, app.player_files, app.resources, app.device, app.random, app.net),
        _sound(app, *_player.game),
        _avatars(app.resources),
        _screens([this](Scene) { return load(); }, [this](Scene) { return open(); }) {
    _screens->change_scene_smooth(Scene::BATTLE_ARENA);
  }

  // Null until open() has made the match and handed it to follow().
  const Match* match() const { return _match; }
  // Too many turns end it as well, or a match that nobody wins would go on forever.
  bool is_over() const {
    return match() && (match()->is_over() || match()->rules.turns_started() > TURNS_AT_MOST);
  }
  // Needs a match that follow() has seen, so callers ask is_over() first. The time it prints is
  // the processor's, in milliseconds, not the match's.
  bool print_result() const {
    _record.get()->end();
    std::puts(_record.get()->line(1000.0 * double(std::clock()) / CLOCKS_PER_SEC).c_str());
    return _record.get()->ended_cleanly();
  }

 private:
  Task load() {
    co_await _app.load(BattleScreen::pictures(_shown.setup, _shown.map));
    co_await _avatars.prepare(BattleArena::pilots(_shown.setup));
  }
  Screens::Screen open() {
    const Services services = {_app, *_player.game, *_sound, _avatars, *_screens};
    // With a seat of its own, the match runs in the battle screen, and a simulated player acts for
    // that seat. Otherwise the arena runs alone, seen from seat 0.
    if (_shown.setup.local_seat) {
      follow(_battle.make(_player.services(services), _shown.setup, _shown.map).match());
      _simulated_player.make(
          *_match, *_shown.setup.local_seat, initialize_all_match_bots, Habits{.shows_aim = true});
      return [this] { return Part(_battle); };
    }
    BattleArena& arena =
        _arena.make(services, _shown.setup, _shown.map, MakeBotMinds(initialize_all_match_bots));
    // Before start(), so that the record and the log are there from the first turn.
    follow(arena.match());
    arena.mark_own(Seat{0});
    arena.start();
    return [this] { return Part(_arena); };
  }

  void follow(Match& match) {
    _match = &match;
    _record.make(match);
    if (_shown.tells_turns) _log.make(match);
  }

  Part picture() override {
    return part(
        {},
        _screens,
        part(
            {.least = {120, 50}, .at = {-10, -10}, .across = END, .down = END},
            key(KEY_SPACE),
            on_tap([this] {
              // Goes round: 1, 3, 10 and back to 1. At the first speed the label stays empty.
              _speed = (_speed + 1) % std::size(SPEEDS);
              _app.stage.speed = SPEEDS[_speed];
            }),
            Text{.text = _speed ? format_text("{}×", SPEEDS[_speed]) : "", .size = 24, .outline = 4}));
  }

  App _app;
  const MatchToShow _shown;
  OnlinePlayer _player;
  Own<SoundManager> _sound;
  PilotAvatarComposer _avatars;
  Own<Screens> _screens;
  Maybe<BattleArena> _arena;
  Maybe<BattleScreen> _battle;
  Maybe<SimulatedPlayer> _simulated_player;
  Match* _match = nullptr;  // the arena's or the battle's
  // The record and the log are declared after the arena and the battle, so they're destroyed
  // before the match that they follow.
  Maybe<MatchRecord> _record;
  Maybe<TurnLog> _log;
  size_t _speed = 0;
};

struct Moments {  // of the match that are drawn, in seconds
  double from = 0, to = 1e9;
  double rate = 1;  // pictures a second
};

// The file is named after the match's time.
bool draw(Rehearsal& rehearsal, const std::string& folder, Seconds when) {
  // Seven characters with zeros in front, so that names sort by time: 83.5 s becomes 0083.50.png.
  const std::string png = rehearsal.picture().png(), name = format_text("/{:07.2f}.png", when);
  return bool(std::ofstream(folder + name, std::ios::binary).write(png.data(), std::streamsize(png.size())));
}

int draw_match(const std::string& folder, Vec pixels, const Moments& moments, const MatchToShow& shown) {
  std::error_code ignored;  // without the folder, the first picture can't be written
  std::filesystem::create_directories(folder, ignored);
  Rehearsal rehearsal(pixels);
  const App app = rehearsal.app();
  const Own<MatchViewer> viewer(app, shown);
  app.stage.shows([&] { return Part(viewer); });
  bool was_won = false;
  Seconds since_end = 0;
  // since_last also grows while nothing is drawn, so the first picture needn't wait for a whole
  // interval after `from`.
  for (Seconds since_last = 1; since_end < DRAWN_AFTER_END; since_last += TICK) {
    app.stage.advance(TICK);
    // Has to come before since_end grows: only in the first tick after the end is it still 0,
    // which keeps the result from being printed again.
    if (viewer->is_over() && since_end == 0) was_won = viewer->print_result();
    if (viewer->is_over()) since_end += TICK;
    const Seconds now = viewer->match() ? viewer->match()->now() : 0;
    // Whoever asks for a few moments gets 0 once they're drawn, however the match would have
    // ended.
    if (now > moments.to) return 0;
    // At 15 pictures a second, one is due after 1/15 s. Half a tick less is enough, or rounding in
    // the sum could put it off by a whole tick.
    if (now == 0 || now < moments.from || since_last < 1 / moments.rate - TICK / 2) continue;
    if (!draw(rehearsal, folder, now)) {
      log_line("No picture could be written into " + folder);
      return 1;
    }
    since_last = 0;
  }
  return was_won ? 0 : 1;
}

int show_match(const MatchToShow& shown) {
  bool was_won = false;
  run_in_window("Orvalis", [&](App app) {
    // Shared, because the drawing callback outlives this function's scope and keeps the viewer
    // alive. The listener holds just a plain pointer to it.
    const auto viewer = std::make_shared<Own<MatchViewer>>(app, shown);
    app.stage.shows([viewer] { return Part(*viewer); });
    app.stage.listen(app.stage.step, [&was_won, viewer = &**viewer, told = false]() mutable {
      // The window stays open after the end, so `told` lets the result be printed once. If it's
      // closed before that, was_won is still false and the exit code is 1.
      if (told || !viewer->is_over()) return;
      told = true;
      was_won = viewer->print_result();
    });
  });
  return was_won ? 0 : 1;
}

}  // namespace

int main(int count, char** words) {
  const std::unique_ptr<Files> resources = resources_of_the_game();
  MapLoader maps(*resources);
  Options options;
  std::string folder;
  Moments moments;
  bool has_player = false;
  std::array<int, 2> pixels = {1280, 720};
  const auto read_moment = [&](const CLI::results_t& texts) {
    // All three numbers have to be there: 20-23 alone reads two and is refused. The rate is a
    // divisor later, so it can't be 0.
    return std::sscanf(texts[0].c_str(), "%lf-%lf@%lf", &moments.from, &moments.to, &moments.rate) == 3 &&
           moments.rate > 0;
  };
  CLI::App program("Shows a match of bots as players see it. SPACE or a tap plays faster.");
  options.offer(program, maps.get_available_map_files());
  program.add_flag("--player", has_player, "a bot plays for you, with all that you'd see");
  program.add_option("--pictures", folder, "a folder: draws a picture a second into it, without a display");
  program.add_option("--moment", read_moment, "20-23@15 draws from 20 s to 23 s, 15 a second");
  program.add_option("size", pixels, "of the pictures: 2340x1080")
      ->delimiter('x')
      ->check(CLI::Range(64, 8192));
  CLI11_PARSE(program, count, words);

  MatchToShow shown = {.setup = options.setup(0), .tells_turns = options.tells_turns};
  // This seat is what makes open() choose the battle screen.
  if (has_player) shown.setup.local_seat = Seat{0};
  const MapData* map = maps.load_map(shown.setup.map);
  if (!map) {
    log_line(shown.setup.map + " can't be read.");
    return 1;
  }
  shown.map = *map;
  // The moments and the size matter only for pictures; the window ignores them.
  return folder.empty() ? show_match(shown) : draw_match(folder, Vec(pixels[0], pixels[1]), moments, shown);
}
