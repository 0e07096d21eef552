/*
 * Drives the sound manager with a Sounds that plays nothing but notes what it's asked for, then
 * compares the noted volumes, rates and states with what is expected. Effects come from short
 * files in memory whose lengths identify them, and time passes when a test advances the stage that
 * game and manager share. The last test does without the fixture and checks where effect clips
 * come from.
 */
#include "sound/sound_manager.h"

#include <gtest/gtest.h>

#include "engine/rehearsal.h"

namespace {

// Records what would be heard.
struct NotedSounds : Sounds {
  struct Note {
    std::string path;
    std::shared_ptr<const Clip> clip;
    Volume volume;
    bool plays;
  };
  const Files& resources;
  // Voice n is the note at index n - 1, and voice 0 is none. Notes are appended and stay, so
  // earlier indices remain valid while a test runs.
  std::vector<Note> notes;
  bool is_mute = false;

  explicit NotedSounds(const Files& resources) : resources(resources) {}
  Note& last() { return notes.back(); }

  Voice play(const std::string& path, Volume volume) override {
    std::string content;
    notes.push_back({path, nullptr, volume, resources.read(path, content) == READ});
    return Voice(notes.size());
  }
  Voice play(std::shared_ptr<const Clip> clip, Volume volume) override {
    notes.push_back({"", std::move(clip), volume, true});
    return Voice(notes.size());
  }
  void change(Voice voice, Volume volume) override {
    if (int(voice)) notes[size_t(voice) - 1].volume = volume;
  }
  void stop(Voice voice) override {
    if (int(voice)) notes[size_t(voice) - 1].plays = false;
  }
  void mute(bool mute) override { is_mute = mute; }
  bool playing(Voice voice) const override { return int(voice) && notes[size_t(voice) - 1].plays; }
  Seconds length(Voice voice) const override { return playing(voice) ? 60 : 0; }
};

struct Handheld : ScriptedDevice {
  Seconds vibrated = 0;
  void vibrate(Seconds time) override { vibrated = time; }
};

class SoundManagerTest : public testing::Test {
 protected:
  static constexpr const char* MENU = "MUSICAS_MAPAS_ANDROID/MENU LOBBY/menu_02_Sala_Lobby_Matchmaking.ogg";
  static constexpr const char* TEMPLE = "MUSICAS_MAPAS_ANDROID/mapa_06_Templo_Celestial_de_Elysar.ogg";
  static constexpr const char* LOOP = "src/assets/audio/bgm_battle.wav";
  // 20 * log10(0.85) is -1.412.
  static constexpr double AT_85 = -1.412;  // decibels: the profile's music volume is 85 % at first

  // Each effect's file is a short silence whose length tells which one it is. That of KILL_3 is missing.
  static std::unique_ptr<Files> recordings() {
    auto files = files_on(std::make_shared<MemoryDisk>());
    for (int i = 0; i < EFFECT_COUNT; ++i)
      if (source_of(Effect(i)).file && Effect(i) != Effect::KILL_3)
        files->write(path_of(Effect(i)), silence(Effect(i)).wav());
    for (const char* track : {MENU, TEMPLE, "musica/minha.ogg"}) files->write(track, "music");
    return files;
  }
  static Clip silence(Effect effect) {
    const int channels = effect == Effect::WIND_CHANGE ? 2 : 1;
    // A step of 441 frames is a hundredth of a second at 44,100 a second. Two channels double the
    // wind's sample count, which still equals no other effect's, because 10,000 + 882 k is not a
    // multiple of 441.
    Clip clip = {std::vector<float>(size_t((10'000 + 441 * int(effect)) * channels)), channels};
    clip.samples[0] = 0.5;  // marks the left side
    return clip;
  }
  bool last_is(Effect effect) {
    return sounds.last().clip && sounds.last().clip->samples.size() == silence(effect).samples.size();
  }
  void pass(Seconds time) {
    // Stopping at 0.001 keeps a rounding remainder from adding a frame: 0.3 s are 18 steps.
    for (; time > 0.001; time -= 1 / 60.0) app.stage.advance(1 / 60.0);
  }

  // Members are built in this order, which matters: the sounds read the resources, the app refers
  // to both, and the manager uses app and game.
  const std::unique_ptr<Files> resources = recordings();
  NotedSounds sounds{*resources};
  Handheld device;
  Rehearsal rehearsal;
  App rehearsed = rehearsal.app();
  App app = {
      rehearsed.stage, rehearsed.random, rehearsed.player_files, *resources, sounds, rehearsed.net, device};
  Own<GlobalGame> game{GlobalGame::Surroundings{app.stage, app.player_files, device, app.random}};
  Own<SoundManager> manager{app, *game};
};

TEST_F(SoundManagerTest, follows_the_volumes_of_the_profile) {
  manager->play_menu_bgm("lobby");
  manager->play_tick();
  constexpr size_t MUSIC = 0, TICK = 1;
  // The announcer's own 3.2 dB are capped at a total of 0: at 90 % 3.2 - 0.915 would be 2.285, at
  // 50 % it's -2.82. Silence is -80.
  const struct {
    double percent, effect_db, announcer_db;  // 90 % are -0.915 dB, 50 % are -6.02 dB
  } CASES[] = {{90, -2.5 - 0.915, 0}, {50, -2.5 - 6.02, 3.2 - 6.02}, {100, -2.5, 0}, {0, -80, -80}};
  for (const auto& it : CASES) {
    manager->set_sfx_volume_percent(it.percent);
    EXPECT_NEAR(sounds.notes[TICK].volume.decibels, it.effect_db, 0.01);
    EXPECT_NEAR(sounds.notes[MUSIC].volume.decibels, -7 + AT_85, 0.01);
    manager->play_kill_announcer(2);
    EXPECT_NEAR(sounds.last().volume.decibels, it.announcer_db, 0.01);
    // Lets the announcer finish and the music rise again, or the next round would measure lowered
    // volumes.
    pass(2);
  }
  manager->set_bgm_volume_percent(130);
  EXPECT_EQ(game->profile().bgm_volume_percent, 100);
  EXPECT_NEAR(sounds.notes[MUSIC].volume.decibels, -7, 0.01);
  manager->set_bgm_volume_percent(0);
  EXPECT_EQ(sounds.notes[MUSIC].volume.decibels, -80);
  manager->set_bgm_volume_percent(100);

  int saves = 0;
  app.stage.listen(game->profile_stats_changed, [&](int, int, int, int) { ++saves; });
  manager->set_bgm_volume_percent(99.96);
  EXPECT_EQ(saves, 0);
  manager->set_bgm_volume_percent(99);
  EXPECT_EQ(saves, 1);
}

TEST_F(SoundManagerTest, lowers_all_but_the_announcer_while_he_speaks_in_real_time) {
  // The stage runs at a fifth of its speed, yet the pauses below must count in full: pass(0.3) is
  // 0.3 s to the announcer, not 0.06.
  app.stage.speed = 0.2;
  manager->play_menu_bgm("lobby");
  manager->play_bungee();
  constexpr size_t MUSIC = 0, BUNGEE = 1;
  // Takes the menu's -7 dB and the profile's share away, so that 0 means music that isn't lowered.
  const auto music = [&] { return sounds.notes[MUSIC].volume.decibels + 7 - AT_85; };
  manager->set_sfx_volume_percent(0);
  manager->play_kill_announcer(4);
  EXPECT_NEAR(music(), 0, 0.01);  // the announcer is mute
  manager->set_sfx_volume_percent(100);

  const Seconds first = manager->play_kill_announcer(0);
  EXPECT_TRUE(last_is(Effect::KILL_1));
  EXPECT_DOUBLE_EQ(first, 0.4);  // as long as the clip, in hundredths
  EXPECT_NEAR(music(), -8.5, 0.01);
  EXPECT_NEAR(sounds.notes[BUNGEE].volume.decibels, 1 - 8.5, 0.01);
  EXPECT_EQ(sounds.last().volume.decibels, 0);
  pass(0.3);
  const size_t voice = sounds.notes.size() - 1;
  // Counts outside 1 to 4 use the nearest recording: 0 gave KILL_1, 9 gives KILL_4. The new call
  // cuts off the first and takes over the lowering, which therefore still holds at 0.5 s although
  // the first was to end at 0.4.
  manager->play_kill_announcer(9);
  EXPECT_TRUE(last_is(Effect::KILL_4));
  EXPECT_FALSE(sounds.notes[voice].plays);
  pass(0.2);
  EXPECT_NEAR(music(), -8.5, 0.01);
  pass(0.2);
  EXPECT_GT(music(), -8);
  EXPECT_LT(music(), -0.1);
  pass(0.25);
  EXPECT_NEAR(music(), 0, 0.01);
}

TEST_F(SoundManagerTest, tells_how_long_a_missing_announcer_would_speak) {
  EXPECT_EQ(manager->play_kill_announcer(3), 1.35);
  EXPECT_TRUE(sounds.notes.empty());
}

TEST_F(SoundManagerTest, plays_eight_effects_at_once_and_cuts_off_the_oldest) {
  manager->play_bungee();
  manager->play_wind_change();  // has a player of its own
  // The bungee and seven clicks make eight. If the wind counted, the seventh click would already
  // be the ninth sound and cut off the bungee.
  for (int i = 0; i < 7; ++i) manager->play_click();
  EXPECT_TRUE(sounds.notes[0].plays);
  manager->play_click();
  EXPECT_FALSE(sounds.notes[0].plays);
  EXPECT_TRUE(sounds.notes[1].plays && sounds.notes[2].plays);
}

TEST_F(SoundManagerTest, swaps_the_sides_of_a_wind_that_blows_to_the_left) {
  // The mark sits in sample 0, the left of the first frame; swapping the sides moves it to sample
  // 1. A pan of -0.15 still leaves the clip as it is.
  const struct {
    double pan;
    size_t marked_side;
  } CASES[] = {{0.8, 0}, {-0.15, 0}, {-0.16, 1}, {-1, 1}};
  for (const auto& it : CASES) {
    manager->play_wind_change(it.pan);
    EXPECT_TRUE(last_is(Effect::WIND_CHANGE));
    EXPECT_EQ(sounds.last().clip->samples[it.marked_side], 0.5) << it.pan;
  }
}

TEST_F(SoundManagerTest, knows_effects_by_name) {
  manager->set_sfx_volume_percent(100);
  const struct {
    const char* name;
    Effect effect;
    double decibels, rate, spread = 0.0001;
  } CASES[] = {
      {" BUTTON ", Effect::CLICK, -5, 1, 0.03},
      {"no such thing", Effect::CLICK, -5, 1, 0.03},
      {"powerup", Effect::HEAL, -1, 1.12},
      {"heal", Effect::HEAL, 0, 1},
      {"insufficient", Effect::TICK, -1, 0.68},
      {"Boom", Effect::EXPLOSION, 0.5, 1, 0.08},
      {"soul_ascend", Effect::PILOT_DEATH, -0.5, 1},
      {"wind", Effect::WIND_CHANGE, -6, 1}};
  for (const auto& it : CASES) {
    manager->play_sfx(it.name);
    EXPECT_TRUE(last_is(it.effect)) << it.name;
    EXPECT_NEAR(sounds.last().volume.decibels, it.decibels, 0.001) << it.name;
    EXPECT_NEAR(sounds.last().volume.rate, it.rate, it.spread) << it.name;
  }
  const size_t before = sounds.notes.size();
  // Unlike play_sfx, which answers an unknown name with a click, this stays silent.
  manager->play_weather_special_sfx("rain");
  EXPECT_EQ(sounds.notes.size(), before);
  manager->play_weather_special_sfx(" Morte_2X");
  EXPECT_EQ(sounds.notes.size(), before + 1);
}

TEST_F(SoundManagerTest, goes_on_with_a_menus_music_and_starts_a_maps_again) {
  EXPECT_TRUE(manager->play_menu_bgm("lobby"));
  // Blanks and capitals don't matter, so this is the same menu: the track goes on and takes the
  // new volume.
  EXPECT_TRUE(manager->play_menu_bgm(" Lobby ", -3));
  EXPECT_EQ(sounds.notes.size(), 1u);
  EXPECT_NEAR(sounds.last().volume.decibels, -3 + AT_85, 0.01);
  EXPECT_FALSE(manager->play_menu_bgm("victory"));  // whose track is missing
  EXPECT_FALSE(manager->play_menu_bgm("kitchen"));
  EXPECT_TRUE(sounds.notes[0].plays);
  EXPECT_EQ(manager->get_active_bgm_context(), "lobby");

  // Both spellings mean one map. The second call replaces the voice of the very track that is
  // playing, where a menu would go on.
  for (const char* id : {"mapa_06", "MAPAS/mapa_06.json"}) {
    const size_t before = sounds.notes.size();
    EXPECT_TRUE(manager->play_map_bgm(id));
    EXPECT_FALSE(sounds.notes[before - 1].plays);
    EXPECT_EQ(sounds.notes.size(), before + 1);
    EXPECT_EQ(sounds.last().path, TEMPLE);
    EXPECT_NEAR(sounds.last().volume.decibels, -6 + 1.8 + AT_85, 0.01);
    EXPECT_TRUE(sounds.last().volume.loops);
  }
  manager->stop_bgm();
  EXPECT_FALSE(sounds.last().plays);
  // Stopping ends the voice but keeps the context and the path.
  EXPECT_EQ(manager->get_active_bgm_context(), "mapa_06");
  EXPECT_EQ(manager->get_active_bgm_track_path(), TEMPLE);
}

TEST_F(SoundManagerTest, plays_the_battle_loop_for_a_map_without_music) {
  EXPECT_FALSE(manager->play_map_bgm("mapa_08"));
  EXPECT_TRUE(last_is(Effect::BATTLE_BGM));
  EXPECT_TRUE(sounds.last().volume.loops);
  EXPECT_NEAR(sounds.last().volume.decibels, -6 + 1.8 + AT_85, 0.01);
  EXPECT_EQ(manager->get_active_bgm_track_path(), LOOP);
  const size_t before = sounds.notes.size();
  // Map ids, unlike menu names, are matched with their case, so this too ends at the loop already
  // running.
  EXPECT_FALSE(manager->play_map_bgm("MAPA_06"));
  EXPECT_EQ(sounds.notes.size(), before);  // it goes on
  manager->play_battle_bgm(-6, "mapa_08");
  EXPECT_TRUE(sounds.notes[before - 1].plays);
  EXPECT_NEAR(sounds.notes[before - 1].volume.decibels, -6 + AT_85, 0.01);

  // A track named in the call goes before the one the id would find, and its .MP3 ending is looked
  // up as .ogg.
  EXPECT_TRUE(manager->play_map_bgm("mapa_06", "musica/minha.MP3"));
  EXPECT_EQ(sounds.last().path, "musica/minha.ogg");
}

TEST_F(SoundManagerTest, is_silent_in_the_background) {
  device.background(true);
  EXPECT_TRUE(sounds.is_mute);
  device.background(false);
  EXPECT_FALSE(sounds.is_mute);
}

TEST_F(SoundManagerTest, shakes_the_phone_if_the_player_likes_it) {
  // The argument is in milliseconds, the device takes seconds. 5 is raised to 10 ms, and 900 is
  // cut to 500 ms.
  manager->trigger_haptic(5);
  EXPECT_DOUBLE_EQ(device.vibrated, 0.01);
  manager->trigger_haptic(900);
  EXPECT_DOUBLE_EQ(device.vibrated, 0.5);
  game->set_haptics_enabled(false);
  manager->trigger_haptic(40);
  EXPECT_DOUBLE_EQ(device.vibrated, 0.5);
}

TEST(EffectClips, are_synthesised_where_no_good_file_lies) {
  const auto resources = files_on(std::make_shared<MemoryDisk>());
  resources->write(path_of(Effect::TICK), "RIFF and nothing more");
  // The same seed on both sides lets the synthesised clip be compared sample for sample.
  EffectClips clips(*resources, 1);
  Random random(1);
  const Clip tick = synthesize_tick(random);
  ASSERT_TRUE(clips.get(Effect::TICK));
  EXPECT_EQ(clips.get(Effect::TICK)->samples, tick.samples);
  EXPECT_FALSE(clips.get(Effect::KILL_1));

  // As a file, it has the same samples.
  resources->write(path_of(Effect::CLICK), tick.wav());
  // 44 bytes of header, then two bytes a sample. Equal samples after that round trip mean that the
  // synthesised ones already lie on 16-bit steps.
  EXPECT_EQ(tick.wav().size(), 44 + tick.samples.size() * 2);
  ASSERT_TRUE(clips.get(Effect::CLICK));
  EXPECT_EQ(clips.get(Effect::CLICK)->samples, tick.samples);
}

}  // namespace
