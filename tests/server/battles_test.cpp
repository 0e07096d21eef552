#include <gmock/gmock.h>

#include "online/battle.h"
#include "server/meeting.h"

namespace {

constexpr uint64_t MATCHES = 1;  // each takes ten seconds

// A guest in a real match, of which he notes how each turn began.
struct Fighter : Living {
  Meeting& meeting;
  Guest& guest;
  MapLoader& maps;
  Random random;
  Maybe<Battle> battle;
  std::map<int, Moment> turns;
  std::optional<std::optional<Team>> winner;  // nothing: he wasn't there when it ended
  bool is_done = false;

  Fighter(Meeting& meeting, Guest& guest, MapLoader& maps, uint64_t seed)
      : Living(meeting.time()), meeting(meeting), guest(guest), maps(maps), random(seed) {
    wait_for_match();
  }
  void wait_for_match() {
    listen(guest->room->match_started, [this] { fight(); });
  }
  void fight() {
    Battle& now = battle.make(meeting.time(), *guest.operator->(), random, maps);
    listen(now.match().rules.turn_started, [this](Seat) {
      if (!battle.get()->is_alone()) turns[battle.get()->turn_number()] = moment_of(battle.get()->match());
    });
    listen(now.over, [this] {
      winner = battle.get()->match().rules.winner();
      is_done = true;
    });
  }
  void restart() {
    battle.drop();
    guest.start();
    wait_for_match();
    is_done = !meeting.answer(guest->room->enter({.kind = RoomWish::LAST_ROOM})).is_playing;
  }
};

// Real matches on the real server: lines break, a game is killed, and each turn begins alike for everybody.
TEST(Battles, are_alike_on_all_phones) {
  const auto resources = resources_of_the_game();
  MapLoader maps(*resources);
  for (uint64_t seed = 1; seed <= MATCHES; ++seed) {
    SCOPED_TRACE(seed);
    Meeting meeting(seed);
    Random random(seed);
    std::list<Own<Fighter>> fighters;
    for (const char* name : {"Ana", "Bia", "Caio"}) {
      Guest& guest = meeting.guest(name);
      guest->game->next_match.match_team_size = 2;
      guest->game->next_match.match_rule_mode = MatchRuleMode(seed % 3);
      EXPECT_TRUE(meeting.answer(guest->room->enter({})).entered);
      guest->room->send(RoomEvent::LOADOUT_UPDATE, Record().set("is_ready", true));
      guest.net.most_latency = 0.1;
      guest.net.repeats = 0.05;
      fighters.emplace_back(meeting, guest, maps, seed);
    }
    meeting.play(0.5);
    fighters.front()->guest->room->send(RoomEvent::START_MATCH);
    const auto is_done = [](const Own<Fighter>& it) { return it->is_done; };
    std::map<Fighter*, Seconds> away;
    int cuts = 0;
    for (Seconds time = 0; time < 7200 && !std::ranges::all_of(fighters, is_done); time += 0.5) {
      meeting.play(0.5);
      for (const Own<Fighter>& it : fighters) {
        FlakyNet& net = it->guest.net;
        if (net.is_cut() && time > away[&*it]) {
          net.mend();
          if (random.chance(0.3)) it->restart();
        } else if (!net.is_cut() && !it->is_done && random.chance(0.02)) {
          net.cut();
          away[&*it] = time + random.between(0, 12);
          ++cuts;
        }
      }
    }
    EXPECT_GT(cuts, 2);
    std::map<int, Moment> all;
    std::optional<std::optional<Team>> winner;
    for (const Own<Fighter>& it : fighters) {
      EXPECT_TRUE(it->is_done);
      if (it->winner) EXPECT_EQ(winner.value_or(*it->winner), *it->winner);
      if (it->winner) winner = it->winner;
      for (const auto& [turn, moment] : it->turns)
        EXPECT_TRUE(all.try_emplace(turn, moment).first->second == moment) << "turn " << turn;
    }
    EXPECT_GT(all.size(), 4u);
  }
}

}  // namespace
