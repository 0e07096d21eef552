/*
 * Plays whole matches with bots from a numbered setup to their end. One test compares the records
 * of matches run alone with those of the same matches run in turns, where the bots' thinking is
 * interrupted at random. The other lets Mischief interfere while a match runs, and then checks
 * that turns go on, that a finished game is won once and that no turn starts after it. Setups and
 * disturbances come from fixed seeds, so a failing number can be repeated.
 */
#include "ai/bot_tactical_brain.h"
#include "arena.h"

namespace {

struct RecordedMatch {
  Own<Match> match;
  // The record is built from the match, so it has to be declared after it.
  Own<MatchRecord> record{*match};

  explicit RecordedMatch(int number)
      : match(setup(number), create_fallback_map(), initialize_all_match_bots) {
    match->start();
  }
  // Twelve numbers in a row pair each of the three modes with each size from 1 to 4 once. Number
  // 7, for example, gives SOLO with size 4 and seed 107.
  static MatchSetup setup(int number) {
    constexpr MatchRuleMode MODES[] = {MatchRuleMode::SCORE, MatchRuleMode::SOLO, MatchRuleMode::TAG};
    return draw_match_setup("", MODES[number % 3], 1 + number % 4, 100 + number);
  }
  // The limit of 1000 turns stops the loops below even if a match finds no end.
  bool goes_on() const { return !match->is_over() && match->rules.turns_started() < 1000; }
  std::string end() {
    record->end();
    EXPECT_TRUE(record->ended_cleanly()) << record->line(0);
    return record->line(0);
  }
};

// Played one after the other, and then side by side with interrupted bots, they must have the same records.
TEST(WholeMatches, end_by_the_rules_and_always_alike) {
  std::vector<std::string> lines;
  for (int number = 0; number < 12; ++number) {
    RecordedMatch it(number);
    while (it.goes_on()) it.match->step();
    lines.push_back(it.end());
  }
  Random random(3);
  // It lets the thinking go on in about 7 of 10 cases. A match is stepped when think() returns
  // true, so interruptions may cost rounds of the loop but mustn't change the match.
  const Pace pace = [&] { return random.chance(0.7); };
  std::vector<std::unique_ptr<RecordedMatch>> all;
  for (int number = 0; number < 12; ++number) all.push_back(std::make_unique<RecordedMatch>(number));
  for (bool any = true; any;) {
    any = false;
    for (const auto& it : all)
      if (it->goes_on()) {
        any = true;
        if (it->match->think(pace)) it->match->step();
      }
  }
  for (size_t i = 0; i < all.size(); ++i) EXPECT_EQ(all[i]->end(), lines[i]);
}

// Does to a match whatever players, other phones and bad luck can do to it, at any time.
class Mischief {
 public:
  Mischief(Match& match, uint64_t seed) : _match(match), _random(seed) {}

  void step() {
    // It acts about once in 50 calls, which leaves the match time to react in between.
    if (!_random.chance(0.02)) return;
    const Seat seat = any_seat();
    MatchField& field = _match.overrule();
    VehicleBase& mobile = *field.mobile(seat);
    GameManager& rules = field.rules;
    // Some actions have several numbers to make them more frequent: 3 of 18 are plain shots, and
    // waiting is ended twice as often as it's begun.
    switch (_random.pick(18)) {
      case 0:
        mobile.take_damage(_random.between(0, 2000));
        break;
      case 1:
        mobile.set_place_authoritative({_random.between(-300, 3200), _random.between(0, 1300)}, 0, true);
        break;
      case 2:
      case 3:
      case 4:
        fire(seat, {});
        break;
      case 5:
        fire(
            seat,
            ShotCommand::Peer{
                .muzzle = mobile.place(),
                .weapon = WeaponType(1 + _random.pick(3)),
                .seed = _random.pick(1000),
                .total_delay = _random.pick(900)});
        break;
      case 6:
        _match.wait_for(seat, true);
        break;
      case 7:
      case 8:
        for (const Seat missing : ALL_SEATS) _match.wait_for(missing, false);
        break;
      case 9:
        // Eliminations get a further draw, as they would otherwise end nearly every match early.
        if (_random.chance(0.1)) rules.eliminate_disconnected_participant(seat);
        break;
      case 10:
        rules.apply_authoritative_remote_turn(seat);
        break;
      case 11:
        rules.set_charging(_random.chance(0.5));
        break;
      case 12:
        rules.handle_participant_death_or_fall(seat, EliminationReason::VIDA_ZERO);
        break;
      case 13:
        _match.decide_for(_random.chance(0.8) ? SeatSet::all() : SeatSet());
        break;
      case 14:
        mobile.perform_tag_swap(true);
        break;
      case 15:
        field.terrain.destroy_area(
            {_random.between(0, 2900), _random.between(300, 1100)}, _random.between(5, 300));
        break;
      case 16:
        if (_random.chance(0.3)) rules.eliminate_participant(seat, EliminationReason::QUEDA_ABISMO);
        break;
      case 17:
        if (_random.chance(0.3)) rules.set_score_lives(_random.pick(4), _random.pick(4));
        break;
    }
  }

 private:
  // It draws again until it hits a seat that plays, so at least one must.
  Seat any_seat() {
    for (;;)
      if (const Seat seat{uint8_t(_random.pick(SEATS))}; _match.combatants[seat].plays) return seat;
  }
  // Angle, force and item may be out of range or not allowed. The results are ignored, because a
  // refusal is as good as a shot here.
  void fire(Seat seat, std::optional<ShotCommand::Peer> peer) {
    _match.choose_weapon(seat, WeaponType(1 + _random.pick(3)));
    _match.use_item(seat, BattleItemId::all()[size_t(_random.pick(BattleItemId::COUNT))]);
    _match.fire(
        {.seat = seat,
         .angle = _random.between(-400, 400),
         .force = _random.between(-100, 2000),
         .peer = peer});
  }

  Match& _match;
  Random _random;
};

struct Witness : Living {
  int wins = 0, turns_after_the_end = 0;
  Witness(const Schedule& schedule, const Match& match) : Living(schedule) {
    listen(match.rules.game_won, [this](std::optional<Team>) { ++wins; });
    // It adds 0 until the game is won, and from then on each started turn counts.
    listen(match.rules.turn_started, [this](Seat) { turns_after_the_end += wins; });
  }
};

TEST(WholeMatches, go_on_whatever_anybody_does) {
  for (int number = 0; number < 100; ++number) {
    MatchSetup setup = RecordedMatch::setup(number);
    setup.local_seat = Seat{0};
    setup.is_online = number % 2;
    // Numbers ending in 0 to 2 or 5 to 7 have bots in all seats, the others have none.
    for (RosterEntry& seat : setup.seats) seat.is_bot = number % 5 < 3;
    const Own<Match> match{setup, create_fallback_map(), initialize_all_match_bots};
    const Own<Witness> witness{match->time(), *match};
    Mischief mischief(*match, uint64_t(number));
    match->start();
    const auto nobody_is_missing = [&] {
      for (const Seat seat : ALL_SEATS) match->wait_for(seat, false);
    };
    for (int tick = 0; tick < 60 * 600 && !match->is_over(); ++tick) {
      mischief.step();
      match->step();
    }
    // Once nobody disturbs it, turns pass again.
    nobody_is_missing();
    // Mischief may have taken seats out of the decisions, and without them their turns could stand
    // still.
    match->decide_for(SeatSet::all());
    const int turns = match->rules.turns_started();
    for (int tick = 0; tick < 60 * 120 && !match->is_over(); ++tick) match->step();
    // One more turn could be the end of what was already under way, so at least two are asked for.
    EXPECT_TRUE(match->is_over() || match->rules.turns_started() > turns + 1) << number;
    // The comparison with a bool asks for exactly one win in a finished game, and for none
    // otherwise.
    EXPECT_EQ(witness->wins, match->rules.is_game_over()) << number;
    EXPECT_EQ(witness->turns_after_the_end, 0) << number;
  }
}

}  // namespace
