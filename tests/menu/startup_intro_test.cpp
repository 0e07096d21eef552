/*
 * Plays the intro and its film on simulated time and checks when they end, which music is left and
 * whether the stage is back at full speed. The stage takes the input and also tells which texts
 * are visible, so the tests press and look in one place. The fixture gives it a lambda that draws
 * from the fixture's members and has to take it back before they go.
 */
#include "menu/startup_intro.h"

#include <gtest/gtest.h>

#include "engine/rehearsal.h"

namespace {

struct Loudspeaker : Sounds {  // knows which track plays, and nothing of effects
  std::string track;
  // Whatever comes by path is music and gets voice 1, a ready clip gets voice 2; so stopping an
  // effect leaves the track alone.
  Voice play(const std::string& path, Volume) override { return track = path, Voice(1); }
  Voice play(std::shared_ptr<const Clip>, Volume) override { return Voice(2); }
  void change(Voice, Volume) override {}
  void stop(Voice voice) override {
    if (voice == Voice(1)) track.clear();
  }
  void mute(bool) override {}
  bool playing(Voice voice) const override { return voice == Voice(1) && !track.empty(); }
  Seconds length(Voice) const override { return 0; }
};

struct StartupIntroTest : testing::Test {
  Rehearsal rehearsal;
  Loudspeaker sounds;
  // The rehearsal's own parts, except for the sounds. The members below are built on this one, so
  // it has to stay above them, and below the rehearsal and the loudspeaker.
  const App app = {
      rehearsal.app().stage,
      rehearsal.app().random,
      rehearsal.app().player_files,
      rehearsal.app().resources,
      sounds,
      rehearsal.app().net,
      rehearsal.app().device};
  Own<GlobalGame> game{GlobalGame::Surroundings{app.stage, app.player_files, app.device, app.random}};
  Own<SoundManager> sound{app, *game};
  PilotAvatarComposer avatars{app.resources};
  Own<Screens> screens{nullptr, nullptr};
  const Services services{app, *game, *sound, avatars, *screens};
  MapLoader maps{app.resources};
  Maybe<StartupIntro> intro;
  Maybe<IntroFilm> film;
  int ends = 0;

  // The rehearsal is destroyed last, so its stage would still hold a lambda that refers to an
  // intro and a film already gone.
  ~StartupIntroTest() override { app.stage.shows({}); }
  void start(MapLoader& its_maps) {
    ends = 0;
    app.stage.listen(intro.make(services, its_maps).ended, [this] { ++ends, intro.drop(); });
    // Asks for the intro each time it is drawn, so after the drop above the stage simply shows an
    // empty part.
    app.stage.shows([this] { return part({}, intro ? Part(intro) : Part()); });
  }
  // To the first moment in which that is so.
  void play_until(auto is_so, Seconds patience) {
    // The patience is simulated time; if it runs out first, the expectation below fails.
    for (; patience > 0 && !is_so(); patience -= TICK) rehearsal.play(TICK);
    EXPECT_TRUE(is_so());
  }
};

TEST_F(StartupIntroTest, shows_the_mark_and_then_a_film_that_can_be_skipped) {
  for (const Key key : {KEY_SPACE, KEY_ENTER, KEY_BACK}) {
    start(maps);
    // For two seconds neither the key nor a touch may end anything: the mark can't be skipped.
    for (int i = 0; i < 20; ++i) {
      rehearsal.play(0.1);
      app.stage.press(key), app.stage.release(key);
      app.stage.press(Vec(1150, 670)), app.stage.release();
    }
    EXPECT_EQ(ends, 0);
    play_until([&] { return app.stage.sees("AVANÇAR"); }, 3);
    rehearsal.play(0.1);
    EXPECT_FALSE(sounds.track.empty());
    app.stage.press(key), app.stage.release(key);
    rehearsal.play(0.1);
    EXPECT_EQ(ends, 1);
    EXPECT_EQ(sounds.track, "");
  }
}

TEST_F(StartupIntroTest, leaves_no_slow_motion_behind) {
  start(maps);
  // Skips just while the film is slowed down, the moment in which the lower speed could stay
  // behind.
  play_until([&] { return app.stage.speed < 1; }, 11);
  app.stage.press("AVANÇAR"), app.stage.release();
  rehearsal.play(0.1);
  EXPECT_EQ(ends, 1);
  EXPECT_EQ(app.stage.speed, 1);
}

TEST_F(StartupIntroTest, goes_on_by_itself_and_keeps_silent_for_who_wants_no_music) {
  sound->set_bgm_volume_percent(0);
  start(maps);
  rehearsal.play(6);
  EXPECT_TRUE(app.stage.sees("AVANÇAR"));
  EXPECT_EQ(sounds.track, "");
  play_until([&] { return ends == 1; }, 7);

  // An empty disk has no maps. The intro then has to end by itself within 4.3 seconds, while the
  // whole one above still runs after six.
  const auto nothing = files_on(std::make_shared<MemoryDisk>());
  MapLoader no_maps(*nothing);
  start(no_maps);
  play_until([&] { return ends == 1; }, 4.3);
}

TEST_F(StartupIntroTest, lets_the_players_mobile_win_whichever_it_is) {
  // Puts the film on the stage alone, without the intro that otherwise leads to it.
  app.stage.shows([this] { return part({}, film ? Part(film) : Part()); });
  for (const MobileId mobile : MobileId::all()) {
    SCOPED_TRACE(mobile->id);
    game->select_character(mobile);
    film.make(services, maps).start();
    play_until([this] { return film.get()->is_won(); }, 7);
  }
}

}  // namespace
