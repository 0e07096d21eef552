/*
 * Tests what a match pays to the profile: bonuses for single hits, and the reward at the end.
 * PaidMatch joins an Arena to a GlobalGame with a disk in memory, and its Listener collects what
 * MatchRewards and CombatBonuses announce. Offline, a bonus reaches the coins at once. In a room
 * it's shown in match_gold() first, and book() pays it. Rooms with a kept match also claim each
 * turn and the match's end, so that a repetition pays nothing.
 */
#include "battle/flow/match_rewards.h"

#include "arena.h"
#include "battle/flow/combat_bonuses.h"
#include "engine/core/runtime.h"

namespace {

struct Listener : Living {
  std::vector<PostMatchConfig> paid;
  std::vector<std::string> feed, praise;
  Listener(Schedule& schedule, const MatchRewards& rewards, const CombatBonuses& bonuses) : Living(schedule) {
    listen(rewards.paid, [this](const PostMatchConfig& it) { paid.push_back(it); });
    listen(bonuses.awarded, [this](const CombatBonuses::Award& it) { feed.push_back(it.feed_text); });
    listen(bonuses.praised, [this](const CombatBonuses::Praise& it) { praise.push_back(it.text); });
  }
};

// A match that counts for a profile.
struct PaidMatch : Arena {
  // The order of these members matters: the game needs the schedule, files, device and random
  // before it, and rewards, bonuses and listener need the game. The Arena is a base, so its match
  // exists before them all, and it outlives them, too.
  Schedule schedule;
  std::shared_ptr<MemoryDisk> disk = std::make_shared<MemoryDisk>();
  std::unique_ptr<Files> files = files_on(disk);
  ScriptedDevice device;
  Random random{1};
  Own<GlobalGame> game{GlobalGame::Surroundings{schedule, *files, device, random}};

  const Own<MatchRewards> rewards{schedule, *match, *game};
  const Own<CombatBonuses> bonuses{schedule, *match, *game};
  const Own<Listener> listener{schedule, *rewards, *bonuses};

  explicit PaidMatch(MatchRuleMode mode, bool is_online = false, int64_t kept_match = 0)
      : PaidMatch(setup(mode, is_online, kept_match)) {}
  explicit PaidMatch(const MatchSetup& setup) : Arena(setup) {}
  // It's static because it runs before the Arena is constructed.
  static MatchSetup setup(MatchRuleMode mode, bool is_online, int64_t kept_match) {
    MatchSetup setup = Arena::setup(mode, 1);
    setup.is_online = is_online;
    setup.kept_match = kept_match;
    return setup;
  }
  // A save needs some frames to be handed on, and then a worker to write it. It just asks whether
  // the file exists, so it can't tell a new save from an earlier one.
  bool has_saved() {
    for (int frame = 0; frame < 10; ++frame) {
      schedule.advance(TICK);
      engine::inside::wait_for_workers();  // one of them writes
    }
    return disk->files.contains("savegame.dat");
  }
  // Coins and gems come first, as the items are bought with them. The four pieces make the full
  // set, which raises a win from 150 to 165 coins.
  void dress() {
    game->add_coins(50'000);
    game->add_gems(1000, "");
    for (const AvatarItemId item :
         {AvatarItemId("head_viking"),
          AvatarItemId("body_pirate_vest"),
          AvatarItemId("face_eyepatch"),
          AvatarItemId("back_cape")})
      game->buy_avatar_item(item);
  }
};

TEST(Rewards, are_paid_once) {
  struct Case {
    std::optional<Team> winner;
    int coins, trophies;
    const char* title;
    bool wears_full_set = false;
  };
  for (const Case& it :
       {Case{Team::A, 150, 15, "VITÓRIA!"},
        Case{Team::A, 165, 15, "VITÓRIA!", true},
        Case{Team::B, 30, -5, "DERROTA"},
        Case{{}, 50, 2, "EMPATE!"}}) {
    PaidMatch arena(MatchRuleMode::SOLO);
    if (it.wears_full_set) arena.dress();
    // With 10 trophies in hand, the 5 lost by a defeat can be taken in full.
    arena.game->add_trophies(10);
    // These are read after dressing and the gift of trophies, so the differences below hold
    // nothing but the match's pay.
    const int coins = arena.game->coins(), trophies = arena.game->trophies(),
              xp = arena.game->profile().numbers.climbed_xp;
    // Everybody who isn't in the winning team dies. An empty winner equals no team, so both die
    // before the step and it's a draw.
    for (const Seat seat : {Seat{0}, Seat{4}})
      if (it.winner != arena.mobile(seat).team()) {
        arena.mobile(seat).set_health_authoritative(0);
        arena.field().rules.note_death(seat);
      }
    arena.step();
    arena.field().rules.game_won(Team::A);  // a second end changes nothing
    arena.field().rules.force_team_victory_by_abandon(Team::B);
    ASSERT_EQ(arena.listener->paid.size(), 1u);
    EXPECT_EQ(arena.listener->paid[0].title_text, it.title);
    EXPECT_EQ(arena.game->coins() - coins, it.coins);
    EXPECT_EQ(arena.game->trophies() - trophies, it.trophies);
    // A win has to raise climbed_xp, while a defeat or a draw leaves it as it was.
    EXPECT_EQ(arena.game->profile().numbers.climbed_xp > xp, it.winner == Team::A);
    const int bot = arena.match->combatants[Seat{4}].level;
    EXPECT_EQ(
        arena.listener->paid[0].xp_delta, Levels::calculate_duel_xp_delta(1, bot, it.winner == Team::A));
    EXPECT_EQ(arena.game->profile().matches_played, 1);
    EXPECT_EQ(arena.game->missions()["mission_play_matches"].progress, 1);
    EXPECT_EQ(arena.game->missions()["mission_win_match"].progress, it.winner == Team::A);
    EXPECT_TRUE(arena.has_saved());
    EXPECT_EQ(arena.listener->paid[0].match_stats.size(), 2u);
  }
}

TEST(Rewards, are_not_paid_for_an_abandoned_match) {
  PaidMatch arena(MatchRuleMode::SOLO);
  // The profile leaves the match first, so the victory that follows finds nothing to pay.
  EXPECT_TRUE(arena.game->end_match());
  arena.field().rules.force_team_victory_by_abandon(Team::B);
  EXPECT_TRUE(arena.listener->paid.empty());
}

// Or going offline would be a way to win.
TEST(Rewards, are_not_paid_for_winning_without_the_room) {
  for (const bool obeys : {true, false}) {
    PaidMatch arena(MatchRuleMode::SOLO, true);
    const int coins = arena.game->coins();
    arena.field().rules.obey_room(obeys);
    arena.field().rules.force_team_victory_by_abandon(Team::A);
    // The result is announced in both cases, since the player still has to see how it ended.
    // Without the room it just brings no coins.
    ASSERT_EQ(arena.listener->paid.size(), 1u);
    EXPECT_EQ(arena.game->coins() > coins, obeys);
    EXPECT_EQ(arena.listener->paid[0].subtitle_text == "SEM CONEXÃO COM O SERVIDOR", !obeys);
    EXPECT_FALSE(arena.game->is_in_match());
  }
}

// After a lost connection the same shot may be seen again, and would be paid twice.
TEST(Bonuses, wait_in_a_room_until_their_shot_is_settled) {
  PaidMatch arena(MatchRuleMode::SOLO, true);
  arena.put(Seat{0}, 1000);
  arena.put(Seat{4}, 1300);
  const int coins = arena.game->coins();
  arena.hurt(Seat{4}, 10);
  // The bonus is shown at once, but the coins have to wait for book().
  EXPECT_EQ(arena.bonuses->match_gold(), 30);
  EXPECT_EQ(arena.game->coins(), coins);
  arena.field().rules.apply_authoritative_remote_turn(Seat{0});  // the same turn, from its beginning
  // Starting the turn again drops the unpaid 30, so the repeated hit leads to 30 and not 60.
  EXPECT_EQ(arena.bonuses->match_gold(), 0);
  arena.hurt(Seat{4}, 10);
  // The second call finds nothing left to pay.
  for (int i = 0; i < 2; ++i) arena.bonuses->book();
  EXPECT_EQ(arena.game->coins(), coins + 30);
  EXPECT_EQ(arena.bonuses->match_gold(), 30);
}

// Also what the running turn has earned. The player is paid all the same.
TEST(Bonuses, are_shown_as_less_after_a_team_attack) {
  for (const bool is_online : {false, true}) {
    PaidMatch arena(MatchRuleMode::SOLO, is_online);
    arena.put(Seat{0}, 1000);
    arena.put(Seat{4}, 1300);
    const int coins = arena.game->coins();
    arena.hurt(Seat{4}, 200);
    // The hit of 200 earned 80. Each team attack takes 50 off what is shown: 80 becomes 30, and
    // then it stops at 0 instead of -20.
    for (const int left : {30, 0}) {
      arena.field().shots.team_attacked(Seat{0}, Seat{1});
      EXPECT_EQ(arena.bonuses->match_gold(), left);
    }
    arena.bonuses->book();
    // Paying out the 80 mustn't bring the shown gold back.
    EXPECT_EQ(arena.bonuses->match_gold(), 0);
    EXPECT_EQ(arena.game->coins(), coins + 80);
  }
}

// The game may be killed right after the payment, and show the same turn again when it's restarted.
TEST(Bonuses, of_a_rooms_turn_are_paid_once) {
  PaidMatch arena(MatchRuleMode::SOLO, true, 77);
  arena.put(Seat{0}, 1000);
  arena.put(Seat{4}, 1300);
  const int coins = arena.game->coins();
  // Each call replays a whole turn from its start and books it under the given number. It returns
  // the coins earned since the beginning, not those of this turn.
  const auto plays = [&](int turn) {
    arena.field().rules.apply_authoritative_remote_turn(Seat{0});
    arena.hurt(Seat{4}, 10);
    arena.bonuses->book(turn);
    return arena.game->coins() - coins;
  };
  EXPECT_EQ(plays(5), 30);
  // Turn 5 was claimed already, so the same hit adds nothing. Turn 6 is new and brings the sum to
  // 60.
  EXPECT_EQ(plays(5), 30);
  EXPECT_EQ(plays(6), 60);
  arena.game->flush_pending_save_now();
  ASSERT_TRUE(arena.has_saved());
  // This is the restarted game. It reads the same disk, so the save must have been written before.
  const Own<GlobalGame> next(
      GlobalGame::Surroundings{arena.schedule, *arena.files, arena.device, arena.random});
  EXPECT_FALSE(next->claim_turn(77, 6));
  // The match's end is claimed apart from its turns, and another match has its own turns.
  EXPECT_TRUE(next->claim_turn(77, GlobalGame::MATCH_END));
  EXPECT_TRUE(next->claim_turn(78, 1));
}

TEST(Rewards, of_a_rooms_match_are_paid_once) {
  PaidMatch arena(MatchRuleMode::SOLO, true, 77);
  arena.field().rules.obey_room(true);
  // This stands for a payment made before the restart. The win below is still announced, but
  // without coins.
  arena.game->claim_turn(77, GlobalGame::MATCH_END);
  const int coins = arena.game->coins();
  arena.field().rules.force_team_victory_by_abandon(Team::A);
  ASSERT_EQ(arena.listener->paid.size(), 1u);
  EXPECT_EQ(arena.game->coins(), coins);
  EXPECT_EQ(arena.listener->paid[0].subtitle_text, "PARTIDA JÁ CONTABILIZADA");
}

// So they're kept if the game is closed in the middle of a match.
TEST(Bonuses, are_saved_when_the_shot_is_over) {
  PaidMatch arena(MatchRuleMode::SCORE);
  ASSERT_TRUE(arena.fire(-90, 1000));
  arena.hurt(Seat{4}, 10);
  // No save is requested here, so the file must come from the end of the shot.
  ASSERT_TRUE(arena.next_turn_comes(20));
  EXPECT_TRUE(arena.has_saved());
}

TEST(Bonuses, reward_what_the_player_does_to_his_opponents) {
  PaidMatch arena(MatchRuleMode::SOLO);
  arena.put(Seat{0}, 1000);
  arena.put(Seat{4}, 1300);
  const int coins = arena.game->coins();
  arena.hurt(Seat{4}, 10);  // no shot is open, but it's the player's turn
  EXPECT_EQ(arena.listener->feed, std::vector<std::string>{"Good Shot! +30 Gold +1 GP"});
  arena.hurt(Seat{0}, 10);
  // Hurting oneself earns nothing, so the feed keeps its single line.
  EXPECT_EQ(arena.listener->feed.size(), 1u);
  EXPECT_EQ(arena.game->coins() - coins, arena.bonuses->match_gold());

  arena.hurt(Seat{4}, 1e6);
  // One blow can earn several bonuses, so the feed is searched for these two and may hold others.
  EXPECT_THAT(arena.listener->feed, testing::Contains("Kill Bonus! +200 Gold +5 GP"));
  EXPECT_THAT(arena.listener->feed, testing::Contains("Ultra Combo Damage! +120 Gold +3 GP"));
  EXPECT_EQ(arena.game->coins() - coins, arena.bonuses->match_gold());
}

// Shield and hull are two hits, also for what they pay.
TEST(Bonuses, count_a_hit_through_a_shield_twice) {
  MatchSetup setup = Arena::setup(MatchRuleMode::SOLO, 1);
  // This character has a shield, which the 500 points have to break through before they reach the
  // hull.
  setup.seats[Seat{4}].character_id = "energy_monk";
  PaidMatch arena(setup);
  ASSERT_TRUE(arena.fire(-90, 1000));
  arena.hurt(Seat{4}, 500);
  ASSERT_TRUE(arena.next_turn_comes(20));
  EXPECT_THAT(arena.listener->praise, testing::Contains(testing::EndsWith("(2 HITS)")));
}

TEST(Bonuses, are_counted_anew_in_each_turn) {
  PaidMatch arena(MatchRuleMode::SOLO);
  arena.put(Seat{0}, 1000);
  arena.put(Seat{4}, 1700);  // far enough for a sniper's shot
  // It counts over the whole match, so the expected numbers grow with the turn.
  const auto told = [&](const char* what) {
    return std::ranges::count_if(
        arena.listener->feed, [&](const std::string& it) { return it.starts_with(what); });
  };
  for (const int turn : {1, 2}) {
    // Two hits of 120 make 240 in a turn, too little for an Ultra Combo. If they weren't counted
    // anew, the second turn would reach 480. The long shot is praised once a turn, however many
    // hits there are.
    for (int hit = 0; hit < 2; ++hit) arena.hurt(Seat{4}, 120);
    EXPECT_EQ(told("Good Shot!"), 2 * turn);
    EXPECT_EQ(told("Sniper Long Shot"), turn);
    EXPECT_EQ(told("Ultra Combo"), 0);
    arena.field().rules.apply_authoritative_remote_turn(Seat{0});
  }
}

}  // namespace
