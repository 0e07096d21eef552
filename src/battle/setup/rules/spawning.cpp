/*
 * Decides where the mobiles of a match stand and what each seat starts with. spawn_mobiles asks
 * choose_places for one x per playing seat, taken from the room's list if from_list accepts it and
 * otherwise searched on the terrain; then it looks up the ground there and sets each mobile down.
 * The search tries sectors, then random spots, then even steps. All its draws come from one seeded
 * generator, so adding or reordering draws changes the places that a seed gives. seat_combatants
 * works apart from this and fills in plan, deck and cooldown.
 */
#include "battle/setup/rules/spawning.h"

#include "ai/bot_items.h"
#include "ballistics/ground_queries.h"
#include "battle/setup/rules/seat_plan.h"
#include "world/rules/spawn_list.h"

namespace Spawning {

namespace {

constexpr double ENOUGH_SPREAD = 1350;  // a room's list for four or more players is used only if it's so wide

// Older versions of the game send places for a narrower island, which are stretched to this one.
constexpr double OLD_LEFT = 100, OLD_RIGHT = 1225;

constexpr int SS_INITIAL_LOCK_TURNS = 2;
// Used when the setup has no room seed, so the choice of a second mobile is repeatable offline,
// too.
constexpr int64_t OFFLINE_TAG_SEED = 2026;

double spread(const std::vector<double>& places) {
  const auto [left, right] = std::ranges::minmax(places);
  return right - left;
}

// Ways to find places, tried one after the other.
struct Search {
  int count;
  const ColumnTable& columns;
  Random random;
  // The defaults from here on are computed from members declared above them, so their order
  // matters: count picks the zone, and the zone gives left, right and spacing.
  SpawnZone zone = count == 2 ? DUEL_SPAWN_ZONE : SPAWN_ZONE;
  double left = zone.left, right = zone.right, spacing = zone.spacing;
  struct Place {
    double x, ground;
  };
  std::vector<Place> chosen = {};

  // Compares x only with places already in `chosen`, so a caller must add each hit before it looks
  // for the next. A place exactly `spacing` away from another passes.
  std::optional<Place> look_at(double x, bool may_be_steep) const {
    const double ground = GroundQueries::get_actual_terrain_height_at(columns, x);
    if (ground <= 60 || ground >= 850) return {};
    if (!may_be_steep && !GroundQueries::is_level(columns, x)) return {};
    for (const Place& other : chosen)
      if (std::abs(other.x - x) < spacing) return {};
    return Place{x, ground};
  }

  // One in each part of the island, if possible at another height than one that's chosen already.
  void by_sectors() {
    // Spare sectors, where possible, make up for those without a fitting spot: 2 places get 4
    // sectors, 4 get 6, but 8 get just 8.
    const int sectors = std::max(count, count >= 6 ? 8 : count + 2);
    const double width = (right - left) / sectors;
    std::vector<int> order(size_t(sectors), 0);
    for (int i = 0; i < sectors; ++i) order[size_t(i)] = i;
    shuffle(order, random);
    for (const int sector : order) {
      if (int(chosen.size()) == count) return;
      const double from = left + sector * width;
      std::optional<Place> best;
      for (int attempt = 0; attempt < 42; ++attempt) {  // the last ones also on slopes
        const double x = std::round(random.between(from + 10, from + width - 10));
        const std::optional<Place> place = look_at(x, attempt >= 28);
        if (!place) continue;
        // Kept even if its height is like the others', so that the sector still yields a place.
        // Later hits replace it until one differs by at least 25 from some chosen place.
        best = place;
        const auto differs = [&](const Place& it) { return std::abs(it.ground - place->ground) >= 25; };
        if (chosen.empty() || std::ranges::any_of(chosen, differs)) break;
      }
      if (best) chosen.push_back(*best);
    }
  }

  // Adds to what the sectors found, and accepts slopes from attempt 280 on. It can still end with
  // too few, which the caller must check.
  void anywhere() {
    for (int attempt = 1; attempt <= 420 && int(chosen.size()) < count; ++attempt)
      if (const auto place = look_at(std::round(random.between(left, right)), attempt >= 280))
        chosen.push_back(*place);
  }

  std::vector<double> evenly() {  // wherever the ground is
    const double step = (right - left) / std::max(count - 1, 1);
    // At most 42% of the room to spare, so two neighbours that move towards each other keep their
    // spacing. A step of 400 with a spacing of 300 gives 42; a step no longer than the spacing
    // gives 0.
    const double jitter = std::min(48.0, std::max(0.0, (step - spacing) * 0.42));
    std::vector<double> places;
    for (int i = 0; i < count; ++i)
      places.push_back(rounded_within(left + i * step + random.between(-jitter, jitter), left, right));
    keep_apart(places);
    return places;
  }

  // Needs an ascending list that isn't empty. The first pass pushes places to the right as far as
  // the edge, the second pushes back from there. With spacing 100 and right 1000, 850, 950, 980
  // become 850, 950, 1000 and then 800, 900, 1000.
  void keep_apart(std::vector<double>& sorted) const {
    for (size_t i = 1; i < sorted.size(); ++i)
      if (sorted[i] - sorted[i - 1] < spacing) sorted[i] = std::min(right, sorted[i - 1] + spacing);
    for (size_t i = sorted.size() - 1; i-- > 0;)
      if (sorted[i + 1] - sorted[i] < spacing) sorted[i] = std::max(left, sorted[i + 1] - spacing);
  }

  void stretch(std::vector<double>& places) {
    const double wide = spread(places);
    // Duels stay as they are, and so do sets that are wide enough. A width near zero must not
    // reach the division below.
    if (count < 4 || wide <= 1 || wide >= 1500) return;
    std::ranges::sort(places);
    const double from = places.front();
    const double low = std::round(random.between(left, left + 90));
    const double high = std::round(random.between(right - 90, right));
    // Maps the leftmost place to low and the rightmost to high. With places from 1000 to 2000, low
    // 200 and high 2400, 1500 becomes 1300.
    for (double& x : places) x = rounded_within(low + (x - from) / wide * (high - low), left, right);
    keep_apart(places);
  }
};

// An empty result means that the list can't be used and places must be searched. Only the first
// `count` entries are looked at.
std::vector<double> from_list(const MatchSetup& setup, int count) {
  std::vector<double> places = setup.spawn_x_list;
  if (int(places.size()) < count) return {};
  places.resize(size_t(count));
  if (!std::ranges::all_of(places, [](double x) { return std::isfinite(x); })) return {};
  const auto [first, last] = std::ranges::minmax(places);
  // The whole list must fit the old island: a single place beyond it leaves all of them
  // unstretched. Otherwise 120 becomes 140, 670 becomes 1420 and 1220 becomes 2700, before the
  // clamp.
  const bool is_old = first >= OLD_LEFT && last <= OLD_RIGHT;
  for (double& x : places)
    x = std::clamp(is_old ? std::round((x - 120) / 1100 * 2560 + 140) : x, SPAWN_ZONE.left, SPAWN_ZONE.right);
  return count < 4 || spread(places) >= ENOUGH_SPREAD ? places : std::vector<double>();
}

}  // namespace

std::vector<double> generate_random_mixed_spawn_positions(
    int count, int64_t seed, const ColumnTable& columns) {
  Search search = {.count = count, .columns = columns, .random = Random(uint64_t(seed))};
  search.by_sectors();
  search.anywhere();
  std::vector<double> places;
  for (const Search::Place& place : search.chosen) places.push_back(place.x);
  // Starts afresh: the places found so far are dropped, not completed.
  if (int(places.size()) < count) places = search.evenly();
  search.stretch(places);
  // Places may be in order from left to right by now, and seats take them by index.
  shuffle(places, search.random);
  if (count >= 4) mix_teams(places);
  return places;
}

std::vector<double> choose_places(const MatchSetup& setup, const ColumnTable& columns) {
  const int count = 2 * setup.team_size;
  const std::vector<double> listed = from_list(setup, count);
  return listed.empty() ? generate_random_mixed_spawn_positions(count, setup.seed, columns) : listed;
}

MobileId pick_distinct_secondary_vehicle_id(
    MobileId first, std::optional<MobileId> preferred, Seat seat, int64_t room_seed) {
  if (preferred && preferred != first) return *preferred;
  std::vector<MobileId> others;
  for (const MobileId mobile : MobileId::all())
    if (mobile != first) others.push_back(mobile);
  // Sorted by id, so that the pick doesn't depend on the order of the roster.
  std::ranges::sort(others, {}, [](MobileId mobile) { return std::string_view(mobile->id); });
  // With seed 2026, seat number 1 and ten others, the index is (2026 + 17) % 10 = 3.
  return others[size_t(std::abs(room_seed + number_of(seat) * 17) % int64_t(others.size()))];
}

// A full one: what the roster lacks is added, for bots in another order than for people.
static BattleDeck deck_of(const MatchSetup& setup, Seat seat, bool is_bot) {
  const BattleDeck& chosen = setup.seats[seat].battle_items;
  if (is_bot) return BotAI::sanitize_unique_4_items(chosen, setup.team_size >= 2);
  std::vector<BattleItemId> items;
  for (const auto& item : chosen)
    if (item) items.push_back(*item);
  return BattleItems::sanitize_unique_deck(items);
}

Combatants seat_combatants(const MatchSetup& setup) {
  const BySeat<SeatPlan> plans = plan_seats(setup);
  Combatants combatants;
  for (const Seat seat : ALL_SEATS) {
    // Assigns only the SeatPlan part of the combatant; its other fields keep their defaults.
    static_cast<SeatPlan&>(combatants[seat]) = plans[seat];
    combatants[seat].ss_cooldown = SS_INITIAL_LOCK_TURNS;
    combatants[seat].deck = deck_of(setup, seat, plans[seat].is_bot);
  }
  return combatants;
}

Mobiles spawn_mobiles(const MatchSetup& setup, const Island& island) {
  const std::vector<double> places = choose_places(setup, island.columns());
  const auto x_of = [&](Seat seat) {
    const int i = int(seat);
    // The list has no gaps for empty seats: the second team's places follow directly after the
    // team_size places of the first. In a duel, seat TEAM_SEATS takes places[1].
    return places[size_t(i < TEAM_SEATS ? i : setup.team_size + i - TEAM_SEATS)];
  };
  Mobiles mobiles;
  for (const Seat seat : ALL_SEATS) {
    if (!setup.plays(seat)) continue;
    const RosterEntry& entry = setup.seats[seat];
    const double x = x_of(seat);
    const Vec place = {x, GroundQueries::get_actual_terrain_height_at(island.columns(), x)};
    VehicleBase& mobile = mobiles.add(
        {.seat = seat,
         .team = team_of(seat),
         .mobile = entry.character_id,
         .pilot = Cosmetics::calculate_loadout_stats(entry.avatar_loadout),
         .place = place});
    // In a duel each faces the opponent, whose x comes from the list and is known before that
    // mobile exists. In larger matches they face the middle.
    const double towards =
        setup.team_size == 1 ? x_of(Seat((int(seat) + TEAM_SEATS) % SEATS)) : ARENA_CENTER_X;
    mobile.set_facing(towards > x);
    mobile.set_down(place, island);
    if (setup.mode == MatchRuleMode::TAG)
      mobile.set_tag_partner(TagPartner{pick_distinct_secondary_vehicle_id(
          entry.character_id, entry.secondary_character, seat, setup.seed_of_room_or(OFFLINE_TAG_SEED))});
  }
  return mobiles;
}

}  // namespace Spawning
