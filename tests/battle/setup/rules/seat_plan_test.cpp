/*
 * Checks how plan_seats() turns a match setup into roles, labels and levels for the seats. Each
 * case fills in all seats, including those that don't play in teams of this size. The plans that
 * play are then joined into short strings in the order of the seats, so one comparison covers a
 * whole table.
 */
#include "battle/setup/rules/seat_plan.h"

#include <gtest/gtest.h>

namespace {

constexpr char LOCAL = 'L', REMOTE = 'R', BOT = 'B',
               HAND = 'H';  // the last: an ally whom the player steers, too

// An ally steered by hand has no flag of its own and is recognized by the lack of the other three.
char role_of(const SeatPlan& plan) {
  return plan.is_local_human ? LOCAL : plan.is_remote_human ? REMOTE : plan.is_bot ? BOT : HAND;
}

// Every seat's nickname is its roster's, unless the case says otherwise.
TEST(SeatPlans, say_who_sits_where) {
  struct Case {
    const char* what;
    int team_size;
    // Empty if nobody at this device has a seat.
    std::optional<int> local;
    bool is_online;
    std::vector<int> humans;
    std::map<int, const char*> nicknames;
    std::string roles, labels;
  };
  // A label's number is the seat plus one, so seat 4 is 5P, except in the first case, where it's
  // 2P. An empty name or a placeholder like "Você (1P)" gives way to a stock name, or to the local
  // nickname on the player's own seat; "Vocêzinha" only begins alike and stays. A human who isn't
  // the local one is steered by hand offline but remote online. Local seat 3 doesn't exist in
  // teams of two, so the player gets seat 1, the last of that team.
  const Case cases[] = {
      {"a duel against a bot", 1, 0, false, {0}, {{0, "Ana"}}, "LB", "1P • Você|2P • N4"},
      {"the same from the other side",
       1,
       4,
       false,
       {4},
       {{0, ""}, {4, "Você (5P)"}},
       "BL",
       "1P • Cap_Vortex|5P • Ana"},
      {"a duel online", 1, 0, true, {0, 4}, {{0, "Ana"}, {4, "Rui"}}, "LR", "1P • Ana|5P • Rui"},
      {"the same at the other device",
       1,
       4,
       true,
       {0, 4},
       {{0, "Você"}, {4, "Rui"}},
       "RL",
       "1P • Cap_Vortex|5P • Rui"},
      {"teams with bots",
       2,
       0,
       false,
       {0},
       {{0, "Ana"}, {1, "Você (1P)"}, {5, ""}},
       "LBBB",
       "1P • Você|2P • Piloto_2P|5P • N4|6P • Rival"},
      {"a player whose name begins like the placeholder",
       1,
       0,
       true,
       {0, 4},
       {{0, "Ana"}, {4, "Vocêzinha"}},
       "LR",
       "1P • Ana|5P • Vocêzinha"},
      {"a player with a rude name",
       1,
       0,
       true,
       {0, 4},
       {{0, "Ana"}, {4, "Puta_Merda"}},
       "LR",
       "1P • Ana|5P • ***_***"},
      {"an ally steered by hand", 2, 1, false, {0, 1}, {}, "HLBB", "1P • N0|2P • N1|5P • N4|6P • N5"},
      {"a room", 2, 5, true, {0, 5}, {}, "RBBL", "1P • N0|2P • N1|5P • N4|6P • N5"},
      {"a player beyond his team's end", 2, 3, false, {3}, {}, "BLBB", "1P • N0|2P • N1|5P • N4|6P • N5"},
      {"nobody", 2, {}, false, {0}, {}, "BBBB", "1P • N0|2P • N1|5P • N4|6P • N5"},
  };
  for (const Case& it : cases) {
    MatchSetup setup = {
        .team_size = it.team_size,
        .local_seat = it.local ? std::optional(Seat(*it.local)) : std::nullopt,
        .local_nickname = "Ana",
        .is_online = it.is_online};
    for (const Seat seat : ALL_SEATS) {
      const auto nickname = it.nicknames.find(int(seat));
      setup.seats[seat].nickname =
          nickname != it.nicknames.end() ? nickname->second : format_text("N{}", int(seat));
      // Seats beyond the team's size become bots here too, but the loop below leaves them out,
      // since they don't play.
      setup.seats[seat].is_bot = !std::ranges::count(it.humans, int(seat));
    }
    std::string roles, labels;
    for (const SeatPlan& plan : plan_seats(setup))
      if (plan.plays) {
        roles += role_of(plan);
        labels += (labels.empty() ? "" : "|") + plan.label;
      }
    EXPECT_EQ(roles, it.roles) << it.what;
    EXPECT_EQ(labels, it.labels) << it.what;
  }
}

TEST(SeatPlans, give_bots_their_level_alike_on_every_device) {
  struct Case {
    bool is_online;
    std::vector<int> people;  // by seat
    int rival_level, level;
  };
  // Offline a bot gets rival_level, or the 20 of its seat if that is 0. Online it gets the mean of
  // the people: 10 and 15 make 12.5, rounded up to 13.
  for (const Case& it : {Case{false, {10}, 0, 20}, {false, {10}, 7, 7}, {true, {10, 15}, 0, 13}})
    for (const Seat local : {Seat{0}, Seat{1}}) {
      // With a single person seat 1 is a bot, so there's no second device to plan for.
      if (size_t(local) >= it.people.size()) continue;
      MatchSetup setup = {
          .team_size = 2, .local_seat = local, .is_online = it.is_online, .rival_level = it.rival_level};
      for (const Seat seat : ALL_SEATS) {
        setup.seats[seat].is_bot = size_t(seat) >= it.people.size();
        setup.seats[seat].level = setup.seats[seat].is_bot ? 20 : it.people[size_t(seat)];
      }
      const BySeat<SeatPlan> plans = plan_seats(setup);
      EXPECT_EQ(plans[Seat{4}].level, it.level);
      EXPECT_EQ(plans[local].level, it.people[size_t(local)]);
    }
}

}  // namespace
