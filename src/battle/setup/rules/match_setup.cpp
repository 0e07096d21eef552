/*
 * Gathers all that a match starts from, either out of the profile's next match or drawn from one
 * seed for bots alone. Both ways fill the same MatchSetup, which the seat plan and the match then
 * read. Reading from the profile also uses up its one-time entries, so it should happen once for
 * each match.
 */
#include "battle/setup/rules/match_setup.h"

#include "battle/setup/rules/seat_plan.h"
#include "profile/global_game.h"
#include "world/rules/spawn_list.h"

std::set<MobileId> MatchSetup::mobiles() const {
  std::set<MobileId> all;
  for (const Seat seat : ALL_SEATS) {
    if (!plays(seat)) continue;
    const RosterEntry& entry = seats[seat];
    all.insert(entry.character_id);
    // The second mobile counts only in TAG, though draw_match_setup() fills it in for every mode.
    if (mode == MatchRuleMode::TAG && entry.secondary_character) all.insert(*entry.secondary_character);
  }
  return all;
}

static int64_t draw_seed(Random& random) {
  // The shift leaves room for the added 1, so the seed is always positive and never the 0 that
  // stands for none.
  return 1 + int64_t(random.bits() >> 2);
}

// The island's most level ground, a target that everybody can hit, and the items that the lesson tells of.
static void make_lesson(MatchSetup& setup) {
  setup.is_lesson = true;
  setup.map = "mapa_01";
  setup.mode = MatchRuleMode::SOLO;
  setup.rival_level = 0;
  setup.weather = {};
  setup.spawn_x_list = {920, 1480};
  setup.seats[first_seat(Team::A)].battle_items = {
      BattleItemId("dual"), BattleItemId("dual_plus"), BattleItemId("teleport"), BattleItemId("energy_kit")};
  setup.seats[first_seat(Team::B)].character_id = "toy_soldier";
}

MatchSetup take_match_setup(GlobalGame& game, Random& random) {
  NextMatch& next = game.next_match;
  // An online match takes the room's seed, unless that is 0. Then one is drawn, as it is offline.
  // Online, the profile's rival level is left out, too.
  MatchSetup setup = {
      .map = next.selected_map,
      .mode = next.match_rule_mode,
      .team_size = std::clamp(next.match_team_size, 1, TEAM_SEATS),
      .seats = next.seats,
      .local_seat = next.local_player_slot_idx,
      .local_nickname = game.player_nickname,
      .is_online = next.is_online_room_match,
      .kept_match = next.is_online_room_match ? next.kept_match : 0,
      .rival_level = next.is_online_room_match ? 0 : game.profile().opponent_target_level,
      .weather = game.get_live_weather_config(),
      .spawn_x_list = std::exchange(next.online_spawn_x_list, {}),
      .seed = next.is_online_room_match && next.online_match_seed != 0 ? next.online_match_seed
                                                                       : draw_seed(random),
      .private_seed = draw_seed(random)};
  // Needs the clamped team size, so it comes after the setup is filled.
  setup.local_seat = playing_local_seat(setup);
  // Comes last, because the lesson overwrites the map, mode, weather, places and rival level read
  // above.
  if (std::exchange(next.is_tutorial_match, false)) make_lesson(setup);
  return setup;
}

MatchSetup draw_match_setup(const std::string& map, MatchRuleMode mode, int team_size, int64_t seed) {
  Random random(uint64_t(seed) ^ 0x6d61746368);  // the match's own generators begin with the seed itself
  MatchSetup setup = {.map = map, .mode = mode, .team_size = team_size, .seed = seed};
  setup.spawn_x_list = generate_spawn_x_list(2 * team_size, seed);
  const std::vector<std::string> names = Bots::pick_unique_nicknames(SEATS, {}, random);
  // Seats beyond the team size are filled, too, so the draws for a seat don't shift with the size
  // of the teams.
  for (const Seat seat : ALL_SEATS) {
    RosterEntry& entry = setup.seats[seat];
    entry.nickname = entry.display_name = names[size_t(seat)];
    entry.character_id = MobileId::all()[size_t(random.pick(MobileId::COUNT))];
    entry.secondary_character = MobileId::all()[size_t(random.pick(MobileId::COUNT))];
    entry.level = 1 + random.pick(Ranks::MAX_LEVEL);
    entry.battle_items = BattleItems::build_bot_tactical_deck_for_level(entry.level, team_size);
    entry.avatar_loadout = Cosmetics::get_bot_loadout_for_slot(number_of(seat), entry.level);
  }
  // Drawn from the same generator, so here the private seed, too, follows from the given one.
  setup.private_seed = draw_seed(random);
  return setup;
}
