/*
 * Plays matches between simulated fighters on the server while lines break and games die, and
 * checks that all see the same battle and are paid exactly. In the long test each tick first moves
 * the meeting on, then lets BadLuck strike, then has the fighters take their step(). At the end
 * known_turns() gathers from the frames they heard which turns were told, and each fighter's sum
 * is checked against these. The other tests stage single mishaps at set times.
 */
#include <gmock/gmock.h>

#include "server/fighter.h"

namespace {

// Without shuffling, gtest's random seed is 0 and the numbers are 21, 22 and 23. Three in a row
// give each value of number % 3, so each of those rule modes gets its match.
constexpr int FIRST = 21, MATCHES = 3;  // --gtest_shuffle --gtest_repeat brings others
constexpr Seconds LONGEST = 3 * 60 * 60;

// Cuts connections, kills games and lets players abandon, and that most often at the worst moments.
class BadLuck {
 public:
  BadLuck(std::list<Own<Fighter>>& fighters, uint64_t seed) : _fighters(fighters), _random(seed) {}

  // The chances are scaled by TICK, so they hold per second whatever the step: 0.3 near a key
  // moment, 0.015 otherwise. A blow to all comes about once in 500 seconds, replaces the single
  // ones of that tick and is not counted in strikes.
  void strike(Seconds now) {
    if (_random.chance(0.002 * TICK)) return strike_all();
    for (const Own<Fighter>& it : _fighters) {
      const bool is_worst = now - it->last_key_moment < 0.4;
      if (it->is_away() || !it->battle() || !_random.chance((is_worst ? 0.3 : 0.015) * TICK)) continue;
      ++strikes;
      // One throw decides: below 0.02 he abandons, below 0.4 his game is killed, else only the
      // line breaks. Whoever is done cannot abandon, so 0.01 kills his game instead.
      const double dice = _random.between(0, 1);
      if (dice < 0.02 && !it->is_done())
        it->abandon();
      else
        dice < 0.4 ? it->kill_game(how_long()) : it->lose_connection(how_long());
    }
  }
  int strikes = 0;

 private:
  // From a moment to so long that the seat is lost.
  Seconds how_long() {
    const double dice = _random.between(0, 1);
    return dice < 0.6    ? _random.between(0, 1)
           : dice < 0.85 ? _random.between(1, 14)
           : dice < 0.97 ? _random.between(14, 44)
                         : _random.between(46, 70);
  }
  void strike_all() {
    const Seconds how_long = _random.between(0, 40);
    for (const Own<Fighter>& it : _fighters)
      if (!it->is_away() && it->battle()) it->lose_connection(how_long);
  }

  std::list<Own<Fighter>>& _fighters;
  Random _random;
};

// Turns whose result the server has told to anybody.
std::set<int> known_turns(const std::list<Own<Fighter>>& fighters) {
  std::set<int> turns;
  for (const Own<Fighter>& it : fighters) {
    // The text search spares parsing all other frames, and the set keeps a turn once however many
    // heard of it.
    std::istringstream frames(*it->guest.net.heard);
    for (std::string frame; std::getline(frames, frame);)
      if (frame.find("shot_resolution") != frame.npos)
        if (const auto news = read_news(frame, TO_GAME)) turns.insert(match_event(*news).turn_number);
  }
  return turns;
}

// Real matches on the real server. Each turn begins alike for everybody, and pays once.
TEST(Battles, are_alike_on_all_phones_and_paid_to_the_last_coin) {
  const auto resources = resources_of_the_game();
  MapLoader maps(*resources);
  const std::vector<std::string>& islands = maps.get_available_map_files();
  int strikes = 0;
  for (int i = 0; i < MATCHES; ++i) {
    const int number = FIRST + MATCHES * testing::UnitTest::GetInstance()->random_seed() + i;
    SCOPED_TRACE(number);
    const int size = 1 + number % TEAM_SEATS;
    Meeting meeting{uint64_t(number)};
    // The number of people runs from 2 to 2 * size: a size of 2 gives 2, 3 or 4, a size of 1
    // always 2.
    std::list<Own<Fighter>> fighters = start_match(
        meeting,
        maps,
        {.people = 2 + number / TEAM_SEATS % (2 * size - 1),
         .team_size = size,
         .mode = MatchRuleMode(number % 3),
         .map = islands[size_t(number) % islands.size()],
         .habits = {.sleeps = 0.05, .falls = 0.02, .shows_aim = true},
         .slow_pace = number % 2 ? 0.5 : 1},
        uint64_t(number));
    for (const Own<Fighter>& it : fighters) it->guest.net.most_latency = 0.1, it->guest.net.repeats = 0.05;
    BadLuck luck(fighters, uint64_t(number));
    // Being done while away is not enough: the match runs on until he is back, so that his view
    // can be compared, too.
    const auto is_done = [](const Own<Fighter>& it) { return it->is_done() && !it->is_away(); };
    for (Seconds time = 0; time < LONGEST && !std::ranges::all_of(fighters, is_done); time += TICK) {
      meeting.play(TICK);
      luck.strike(fighters.front()->now(REAL));
      for (const Own<Fighter>& it : fighters) it->step();
    }
    strikes += luck.strikes;
    meeting.play(1);
    expect_alike(fighters);
    const std::set<int> known = known_turns(fighters);
    for (const Own<Fighter>& it : fighters) it->expect_exact_sum(known);
  }
  EXPECT_GT(strikes, 10);
}

// Her line has broken twice, so nobody waits for her any more. Then it breaks as she wins.
TEST(Battles, pay_a_winner_whose_line_breaks_with_the_last_shot) {
  const auto resources = resources_of_the_game();
  MapLoader maps(*resources);
  // Outlives the first round, which has no cuts and leaves here the number of the last turn. The
  // second round starts from the same seed and waits for that turn.
  int last_turn = 0;
  std::vector<int> coins;
  for (const Seconds cut : {0, 20}) {
    Meeting meeting;
    std::list<Own<Fighter>> both = start_match(meeting, maps, {}, 4);
    const Own<Fighter>& ana = both.front();
    int cuts = 0;
    const auto is_done = [](const Own<Fighter>& it) { return it->is_done() && !it->is_away(); };
    for (Seconds time = 0; time < 600 && !std::ranges::all_of(both, is_done); time += TICK) {
      meeting.play(TICK);
      for (const Own<Fighter>& it : both) it->step();
      if (!ana->battle()) continue;
      const int turn = ana->battle()->turn_number();
      const bool is_last = turn == last_turn && ana->battle()->match().flow.is_shot_open();
      // In the second round the line breaks for 4 seconds after 1 second and again after 10. The
      // third cut waits for the open shot of the last turn and lasts 20. Then cuts is 3 and no
      // branch applies any more.
      if (cut == 0)
        last_turn = turn;
      else if (cuts < 2 ? time > 1 + 9 * cuts : cuts == 2 && is_last)
        ana->lose_connection(cuts++ < 2 ? 4 : cut);
    }
    meeting.play(60);
    coins.push_back(ana->guest->game->coins());
  }
  EXPECT_EQ(coins[0], coins[1]);
}

// Ana is back in time, but Bia's connection stalls just then, so her phone hears of it only later.
TEST(Battles, lose_nobody_who_has_come_back) {
  const auto resources = resources_of_the_game();
  MapLoader maps(*resources);
  Meeting meeting;
  std::list<Own<Fighter>> both = start_match(meeting, maps, {}, 4);
  Fighter &ana = *both.front(), &bia = *both.back();
  const auto play = [&](Seconds time) {
    for (; time > 0; time -= TICK) {
      meeting.play(TICK);
      for (const Own<Fighter>& it : both) it->step();
    }
  };
  play(6);
  ana.lose_connection(43.5);
  play(42.5);
  // Ana's line broke at 6 seconds and mends at 49.5. It is 48.5 now, so news of her return needs
  // nine seconds to Bia and arrives at about 58.5, over 52 seconds after the break.
  bia.guest.net.least_latency = bia.guest.net.most_latency = 9;
  play(9);
  bia.guest.net.least_latency = bia.guest.net.most_latency = 0;
  play(3);
  ASSERT_TRUE(bia.battle());
  EXPECT_TRUE(bia.battle()->match().field.combatant(ana.seat()).is_in_play());
}

// She has fallen asleep, so her phone ends her turns for her.
TEST(Battles, are_soon_over_with_whoever_does_nothing) {
  const auto resources = resources_of_the_game();
  MapLoader maps(*resources);
  Meeting meeting;
  const Own<Fighter> ana{meeting, "Ana", maps, 1, Battle::Setup()},
      bia{meeting, "Bia", maps, 2, Battle::Setup{.habits = {.sleeps = 1}}};
  for (const Own<Fighter>* it : {&ana, &bia})
    EXPECT_TRUE(meeting.answer((*it)->guest->room->enter({})).entered);
  bia->guest->room->choose({.is_ready = true});
  meeting.play(1);
  ana->guest->room->send(RoomEvent::START_MATCH);
  meeting.play(1);
  EXPECT_TRUE(bia->battle());
  // Nobody calls step() here, time alone has to end it. Bia must be out within 150 seconds, and
  // Ana gets 5 more to hear that she has won.
  for (Seconds time = 0; time < 150 && bia->battle(); time += 1) meeting.play(1);
  EXPECT_FALSE(bia->battle());
  meeting.play(5);
  EXPECT_EQ(ana->winner, Team::A);
  EXPECT_EQ(bia->guest->room->take_farewell(), "⚠️ Você ficou muito tempo sem atirar e saiu da partida.");
  EXPECT_FALSE(meeting.answer(bia->guest->room->enter({.kind = RoomWish::LAST_ROOM})).entered);
  for (const Own<Fighter>* it : {&ana, &bia}) (*it)->expect_exact_sum({1, 2, 3, 4, 5, 6, 7, 8});
}

}  // namespace
