/*
 * Plays battles in a rehearsed app and checks what the arena adds to the bare match: camera, slow
 * motion, texts on the stage, coins and saving. A test opens an arena, starts it, lets time pass
 * with rehearsal.play() or the stage, and forces rare events through match.overrule(). It then
 * asks the stage what is seen or measures how far a mobile is from the spot the camera aims at.
 * Several tests drop the arena and open another, so they also depend on leaving nothing behind.
 */
#include "battle/battle_arena.h"

#include <gtest/gtest.h>

#include "ai/bot_tactical_brain.h"
#include "battle/flow/match_record.h"
#include "engine/rehearsal.h"
#include "engine/tree/show.h"

namespace {

constexpr int TURNS = 5;

// Keeps the match's record as it stood when its last turn began.
struct LastTurn : Living {
  // Stays empty until the last turn begins, which is what the loops that drive a match wait for.
  std::string record;

  explicit LastTurn(Match& match) : Living(match.time()), _record(match) {
    listen(match.rules.turn_started, [this, &match](Seat) {
      if (match.rules.turns_started() == TURNS) record = _record->line(0);
    });
  }

 private:
  const Own<MatchRecord> _record;
};

// The members are destroyed in reverse order, so the arena, declared last, goes before the game,
// sound, avatars and screens it was given.
struct BattleArenaTest : testing::Test {
  Rehearsal rehearsal;
  App app = rehearsal.app();
  MapLoader maps{app.resources};
  const MapData& map = *maps.load_map("mapa_02");
  const MatchSetup setup = draw_match_setup("mapa_02", MatchRuleMode::SCORE, 2, 5);
  Own<GlobalGame> game{GlobalGame::Surroundings{app.stage, app.player_files, app.device, app.random}};
  Own<SoundManager> sound{app, *game};
  PilotAvatarComposer avatars{app.resources};
  Own<Screens> screens{nullptr, nullptr};
  Maybe<BattleArena> arena;

  BattleArenaTest() {
    // The arena is looked up when the stage asks for its content, so battles opened or dropped
    // later need no further call.
    app.stage.shows([this] { return part({}, arena); });
  }
  // Without a seat the battle is merely watched. The seat goes into a copy, which leaves the
  // shared setup as it was for the next battle, and the reference is good until the arena is
  // dropped or replaced.
  BattleArena& open(std::optional<Seat> player = {}) {
    MatchSetup seated = setup;
    seated.local_seat = player;
    return arena.make(
        Services{app, *game, *sound, avatars, *screens},
        seated,
        map,
        MakeBotMinds(initialize_all_match_bots));
  }
  float distance_from_view(Seat seat) const {  // in pixels from where the camera puts what it shows
    const Camera view = arena.get()->camera().view();
    return (view.on_glass(*arena.get()->place(seat), {1280, 720}) - Vec(640, 430)).length();
  }
};

}  // namespace

// The same one as without any display.
TEST_F(BattleArenaTest, shows_the_same_match_at_any_frame_rate_and_speed) {
  const Own<Match> alone(setup, map, initialize_all_match_bots);
  const Own<LastTurn> expected(*alone);
  alone->start();
  while (expected->record.empty()) alone->step();

  // At 60 frames and speed 5 a frame holds exactly 5 ticks. At 144 and 2.7 it holds 1.125, so
  // frames and ticks drift apart and some frames must take two.
  const struct {
    double frames_a_second, speed;
    bool in_background;
  } CASES[] = {{60, 5, true}, {144, 2.7, false}};
  for (const auto& [frames, speed, in_background] : CASES) {
    SCOPED_TRACE(frames);
    const Own<LastTurn> shown(open().match());
    app.device.background(in_background);
    arena.get()->start();
    app.stage.speed = speed;
    while (shown->record.empty()) app.stage.advance(1 / frames);
    EXPECT_EQ(shown->record, expected->record);
    arena.drop();
  }
}

TEST_F(BattleArenaTest, leaves_the_stage_as_it_was) {
  open().start();
  app.stage.advance(0.1);
  // The arena is dropped while this impact still slows the stage, so leaving has to bring the
  // speed back.
  arena.get()->camera().trigger_cinematic_impact({1000, 400}, true);
  EXPECT_LT(app.stage.speed, 1);
  arena.drop();
  app.stage.advance(1);
  EXPECT_EQ(app.stage.speed, 1);
}

// The answer takes a layout of all controls, too much for each mobile in each frame.
TEST_F(BattleArenaTest, asks_where_the_board_lies_only_while_somebody_speaks) {
  int asked = 0;
  open().announce_beside([&asked] { return ++asked, Rect(); });
  rehearsal.play(0.5);
  EXPECT_EQ(asked, 0);
}

TEST_F(BattleArenaTest, follows_a_shot) {
  open().start();
  Match& match = arena.get()->match();
  rehearsal.play(0.1);
  EXPECT_FALSE(arena.get()->camera().is_tracking_projectile());
  // Straight up and with much force, so the shot is still in the air when the camera is asked.
  ASSERT_TRUE(match.fire({.seat = *match.rules.current_player(), .angle = -90, .force = 900}));
  rehearsal.play(0.1);
  EXPECT_TRUE(arena.get()->camera().is_tracking_projectile());
}

TEST_F(BattleArenaTest, shows_wrecks_of_the_fallen_but_not_of_players_who_have_left) {
  open().start();
  Match& match = arena.get()->match();
  const Own<Fighters> fighters(Services{app, *game, *sound, avatars, *screens}, match, arena.get()->camera());
  match.overrule().rules.eliminate_participant(Seat{4}, EliminationReason::VIDA_ZERO);
  match.overrule().rules.eliminate_disconnected_participant(Seat{5});
  EXPECT_TRUE(fighters->place(Seat{4}));
  EXPECT_FALSE(fighters->place(Seat{5}));
}

// Their phones send a place with every third tick only.
TEST_F(BattleArenaTest, moves_mobiles_of_remote_players_smoothly) {
  constexpr Seat DRIVER{4};
  open().start();
  Match& match = arena.get()->match();
  const Own<Fighters> fighters(Services{app, *game, *sound, avatars, *screens}, match, arena.get()->camera());
  VehicleBase& mobile = *match.overrule().mobile(DRIVER);
  for (int tick = 0; tick < 60; ++tick) {
    const float before = fighters->place(DRIVER)->x;
    fighters->remember_places();
    if (tick % 3 == 0) {
      // The mobile itself jumps by 9 pixels, and glide() is told of the same shift so that the
      // display can spread it over three ticks, 3 pixels in each. The first ticks are not judged,
      // as the movement has to settle.
      mobile.set_place_authoritative(mobile.place() - Vec(9, 0), 0, false);
      fighters->glide(DRIVER, {-9, 0}, 0);
    }
    if (tick > 12) EXPECT_NEAR(before - fighters->place(DRIVER)->x, 3, 0.5) << tick;
  }
}

TEST_F(BattleArenaTest, follows_the_rest_of_a_volley_when_its_first_shot_has_landed) {
  open().start();
  Match& match = arena.get()->match();
  rehearsal.play(0.1);
  ASSERT_TRUE(match.fire({.seat = *match.rules.current_player(), .angle = -90, .force = 1060}));
  // A copy of the volley just fired, turned straight down. It hits the ground while the first shot
  // is still rising, and the loop below waits for that moment.
  Volley lands_first = match.flow.last_volley();
  lands_first.angle = 90;
  match.overrule().shots.spawn_single_projectile(lands_first);
  while (match.shots.in_flight() > 1) rehearsal.play(TICK);
  rehearsal.play(0.1);
  EXPECT_TRUE(arena.get()->camera().is_tracking_projectile());
}

// Writing a file could cost a battle some frames.
TEST_F(BattleArenaTest, puts_saving_off_until_it_is_left) {
  const auto save = [&] {
    std::string content;
    app.player_files.read("savegame.dat", content);
    return content;
  };
  open(Seat{0}).start();
  const std::string before = save();
  // Changes the profile during a battle. The file must stay as it is until the arena is dropped
  // and then take up the change without another call.
  game->add_coins(5);
  rehearsal.play(0.2);
  EXPECT_EQ(save(), before);
  arena.drop();
  EXPECT_FALSE(game->is_in_match());
  rehearsal.play(0.2);
  const std::string after = save();
  EXPECT_NE(after, before);
  game->add_coins(5);  // from now on as usual
  rehearsal.play(0.2);
  EXPECT_NE(save(), after);

  open(Seat{0}).start();  // the next battle counts, and only once
  arena.get()->match().overrule().rules.force_team_victory_by_abandon(Team::A);
  // The win is reported a second time. One match is expected in the profile: the first battle was
  // left unfinished and does not count either.
  arena.get()->match().overrule().rules.game_won(Team::A);
  EXPECT_EQ(game->profile().matches_played, 1);
}

TEST_F(BattleArenaTest, pays_players_and_nobody_who_watches) {
  // The profile lives on between the two battles, so the one without a player must come first for
  // its count to be 0.
  for (const std::optional<Seat> player : {std::optional<Seat>(), std::optional(Seat{4})}) {
    const int coins = game->coins();
    open(player).start();
    Match& match = arena.get()->match();
    match.overrule().rules.force_team_victory_by_abandon(Team::B);
    EXPECT_EQ(game->profile().matches_played, player ? 1 : 0);
    EXPECT_EQ(game->coins() > coins, player.has_value());
    arena.drop();
  }
}

// With the last life in SCORE the victim's whole team is eliminated. What is shown must be the kill.
TEST_F(BattleArenaTest, shows_the_last_blow_once_more_and_then_the_winners) {
  constexpr Seat VICTIM{4}, KILLER{1};
  open().start();
  Match& match = arena.get()->match();
  rehearsal.play(0.1);
  Seconds lasted = 0;
  bool has_ended = false;
  app.stage.listen(arena.get()->ended, [&] { has_ended = true; });
  match.overrule().rules.set_score_lives(3, 1);
  // More damage than any mobile could survive, credited to the killer, whose name is expected on
  // the stage.
  match.overrule().mobile(VICTIM)->take_damage(1e6, DamageType::EXPLOSION, KILLER);
  rehearsal.play(0.1);
  EXPECT_LT(app.stage.speed, 1);
  rehearsal.play(0.4);
  EXPECT_TRUE(app.stage.sees("GOLPE FINAL!"));
  EXPECT_FALSE(app.stage.sees("KILL!")) << "it would say the same again, and cover the victim";
  EXPECT_TRUE(app.stage.sees(match.combatants[KILLER].name));
  EXPECT_LT(distance_from_view(VICTIM), 60);
  // Half a second has been played since the blow, so counting starts there. The bound of 9 makes a
  // missing end fail the test instead of hanging it.
  for (lasted = 0.5; !has_ended && lasted < 9; lasted += 0.1) rehearsal.play(0.1);
  EXPECT_NEAR(lasted, 4.2, 0.2);
  EXPECT_FALSE(app.stage.sees("GOLPE FINAL!"));
  // The camera may settle on either of the two winners.
  EXPECT_LT(std::min(distance_from_view(Seat{0}), distance_from_view(Seat{1})), 60);
}

TEST_F(BattleArenaTest, shows_a_mobile_that_comes_back_before_the_next_player) {
  constexpr Seat VICTIM{4};
  Match& match = open().match();
  match.decide_for({});  // nobody fires
  arena.get()->start();
  rehearsal.play(2);
  const Seat next = *match.rules.current_player();
  // If the victim were next, the camera would have no reason to leave it, and the last check would
  // mean nothing.
  ASSERT_NE(next, VICTIM);
  match.overrule().mobile(VICTIM)->take_damage(1e6, DamageType::EXPLOSION, next);
  rehearsal.play(2.2);
  EXPECT_TRUE(app.stage.sees("RENASCEU!"));
  EXPECT_LT(distance_from_view(VICTIM), 60);
  rehearsal.play(2);
  EXPECT_GT(distance_from_view(VICTIM), 200);
}

// In a room the next turn may begin while a kill is still being shown.
TEST_F(BattleArenaTest, shows_the_next_player_whatever_was_shown_before) {
  constexpr Seat VICTIM{4}, NEXT{5};
  Match& match = open().match();
  match.decide_for({});
  arena.get()->start();
  rehearsal.play(2);
  const Seat shooter = *match.rules.current_player();
  ASSERT_TRUE(match.fire({.seat = shooter, .angle = -80, .force = 360}));
  // The kill happens while a shot is in flight, so the camera has two things to show. The new turn
  // is then forced 0.7 seconds after the shot is gone, and the next player must win over both.
  match.overrule().mobile(VICTIM)->take_damage(1e6, DamageType::EXPLOSION, shooter);
  while (match.shots.in_flight() > 0) rehearsal.play(0.1);
  rehearsal.play(0.7);
  match.overrule().rules.apply_authoritative_remote_turn(NEXT);
  rehearsal.play(3);
  EXPECT_LT(distance_from_view(NEXT), 60);
}

TEST_F(BattleArenaTest, can_be_left_at_any_moment_of_the_end) {
  // The whole ending takes about 4.2 seconds, so these moments range from its first frames to just
  // after it.
  for (const Seconds when : {0.05, 0.3, 0.6, 2.0, 4.3}) {
    open().start();
    rehearsal.play(0.1);
    MatchField& field = arena.get()->match().overrule();
    for (const int seat : {4, 5}) field.rules.eliminate_participant(Seat(seat), EliminationReason::VIDA_ZERO);
    rehearsal.play(when);
    arena.drop();
    rehearsal.play(TICK);
    EXPECT_EQ(app.stage.speed, 1) << when;
  }
}

TEST_F(BattleArenaTest, announces_a_special_shot_for_half_a_second_of_real_time) {
  for (const int cooldown : {0, 2}) {
    open().start();
    Match& match = arena.get()->match();
    rehearsal.play(0.1);
    const Seat shooter = *match.rules.current_player();
    // While the cooldown lasts, choosing the special weapon has no effect on the announcement: a
    // shot is still fired, but the text must not appear.
    match.overrule().combatant(shooter).ss_cooldown = cooldown;
    match.choose_weapon(shooter, WeaponType::SS);
    ASSERT_TRUE(match.fire({.seat = shooter, .angle = -90, .force = 900}));
    // In slow motion 0.6 seconds of real time are 0.12 of the battle's. A text timed by the
    // battle's clock would still be there at the second check.
    app.stage.speed = 0.2;
    rehearsal.play(0.4);
    EXPECT_EQ(app.stage.sees("PODER SS"), cooldown == 0);
    rehearsal.play(0.2);
    EXPECT_FALSE(app.stage.sees("PODER SS"));
    app.stage.speed = 1;
  }
}

TEST_F(BattleArenaTest, lets_lightning_strike_in_each_turn_of_its_weather) {
  // Counts the drawn pieces just before one second and three ticks later, and returns the growth.
  // Comparing two kinds of weather cancels out whatever else appears in that time. Each call opens
  // its own battle, so it does not matter which of the two is measured first.
  const auto new_pieces_after_a_second = [&](WeatherPhase phase) {
    const auto seen = [&] { return int(inside::show_now(app.stage).pieces.size()); };
    Match& match = open().match();
    match.decide_for({});  // nobody fires
    // Set before the start, so that the first turn already has this weather; the check below makes
    // sure that starting has not replaced it.
    match.overrule().weather.set_phase(int(phase));
    arena.get()->start();
    EXPECT_EQ(match.weather.get_current_phase(), phase);
    rehearsal.play(1 - TICK);
    const int before = seen();
    rehearsal.play(3 * TICK);
    return seen() - before;
  };
  // A pillar of light, and a bolt in it.
  EXPECT_EQ(
      new_pieces_after_a_second(WeatherPhase::LIGHTNING), new_pieces_after_a_second(WeatherPhase::THOR) + 2);
}
