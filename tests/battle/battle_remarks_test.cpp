/*
 * Lets bots play whole matches on the fallback map and reads what they say in chat. A listener
 * ties each line to the last resolved shot, so that words meant for a miss can be held against a
 * shot that hit. The play helper turns a batch of matches into a rate of remarks per minute. The
 * test runs three batches on the same player and chat, and compares the last rate with the first
 * to see whether the bots fall silent.
 */
#include "battle/battle_remarks.h"

#include "../social/one_player.h"
#include "ai/bot_tactical_brain.h"
#include "battle/setup/rules/battle_map.h"

namespace {

using Lines = std::vector<std::string>;

// Notes what bots say in a match, and how often they call a hit a miss.
struct Listener : Living {
  Lines said;
  int hits_mocked = 0;

  Listener(const Match& match, const Chat& chat) : Living(match.time()) {
    for (const BotPersonality who :
         {BotPersonality::TACTICAL, BotPersonality::COMPETITIVE, BotPersonality::JOKING})
      for (const bool is_ally : {true, false})
        for (const std::string& it : BotLines::remarks(MatchEventType::MISSED_SHOT, {who, is_ally}))
          _of_misses.push_back(it);
    // Damage is gathered in _hits while a shot is under way, and _last_shot_hit takes it over when
    // the shot is resolved. A remark made while the next shot flies is thus still judged by the
    // finished one.
    listen(match.flow.shot_fired, [this](const Volley&) { _hits = false; });
    listen(match.ledger.damage_done, [this](const Ledger::Damage&) { _hits = true; });
    listen(match.flow.shot_resolved, [this](const ShotResolution&) { _last_shot_hit = _hits; });
    listen(chat.spoken, [this](const ChatLine& line) {
      said.push_back(line.text);
      // The && gives a bool, so a line adds 1 at most, even if it stands in _of_misses several
      // times.
      hits_mocked += _last_shot_hit && std::ranges::count(_of_misses, line.text);
    });
  }

 private:
  Lines _of_misses;
  bool _hits = false, _last_shot_hit = false;
};

struct Remarks : OnePlayer {
  // Plays matches of bots, and returns the remarks per minute.
  double play(int team_size, int matches) {
    double minutes = 0;
    int remarks = 0;
    for (int number = 0; number < matches; ++number) {
      player->game->setup_lobby_roster(team_size, true);
      MatchSetup setup = take_match_setup(*player->game, random);
      setup.seats[Seat{0}].is_bot = true;
      setup.local_seat = {};
      for (RosterEntry& it : setup.seats) it.level = 16;
      // Each of these four refers to ones above it, so they must be made in this order and go in
      // reverse.
      const Own<Match> match{setup, create_fallback_map(), initialize_all_match_bots};
      const Own<BotChatter> bots{match->time(), social(), *player->game, BotChatter::BATTLE};
      const Own<BattleRemarks> hears{match->time(), *match, *bots};
      const Own<Listener> listener{*match, *social().chat};
      match->start();
      while (!match->is_over() && match->rules.turns_started() < 200) match->step();
      minutes += bots->now() / 60;
      remarks += int(listener->said.size());
      EXPECT_EQ(listener->hits_mocked, 0);
      Lines different = listener->said;
      std::ranges::sort(different);
      // After sorting, unique() returns the surplus at the end: a, b, a becomes a, a, b and leaves
      // one.
      EXPECT_EQ(std::ranges::unique(different).size(), 0u) << "said twice in one match";
    }
    return remarks / minutes;
  }
};

TEST_F(Remarks, are_true_never_repeated_in_a_match_and_dont_run_dry) {
  for (const int team_size : {1, 4}) {
    SCOPED_TRACE(format_text("remarks a minute, in teams of {}", team_size));
    const double first = play(team_size, 10);
    play(team_size, 10);
    const double last = play(team_size, 10);
    EXPECT_GE(first, 1);
    EXPECT_LE(first, 4);
    EXPECT_GE(last, first / 2);
  }
}

}  // namespace
