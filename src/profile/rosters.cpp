/*
 * Fills the eight seats of the next match, carries out what players ask for and keeps the bots
 * level with the humans. Each seat's state is its entry in match.seats, and the seat numbers of
 * the local player and the host have to move along with the entries. A setup fills the seats, then
 * puts in the player's own choices, and last adjusts the bots, whose level is the average of what
 * was written before. A request that is refused changes nothing.
 */
#include "profile/rosters.h"

#include "catalogue/ranks.h"
#include "profile/seat_names.h"

namespace Rosters {

static std::string name_of(const Pilot& pilot) {
  return pilot.nickname.empty() ? YOU : pilot.nickname;
}
static std::string shown_name(const Pilot& pilot, Seat seat) {
  return pilot.nickname.empty() ? format_text("{} ({}P)", YOU, number_of(seat)) : pilot.nickname;
}

// Names that nobody in the room has.
static std::vector<std::string> new_names(
    const NextMatch& match, const Pilot& pilot, Random& random, int count) {
  // The names now in the seats count as taken, so this has to run before they are cleared.
  std::vector<std::string> taken = {YOU, "Voce", "1P", pilot.nickname};
  for (const RosterEntry& entry : match.seats) taken.push_back(entry.nickname);
  return Bots::pick_unique_nicknames(count, taken, random);
}
static void give_name(RosterEntry& entry, const std::string& name) {
  entry.nickname = entry.display_name = name;
}
static bool needs_name(const RosterEntry& entry, const Pilot& pilot) {
  return is_nobodys_name(entry.nickname) || entry.nickname == pilot.nickname;
}

// Old flags such as kicked_by_host vanish with the entries. The enemy leader's mobile is read
// before the loop clears the seats: the tutorial sets it beforehand and relies on that.
static void fill_anew(NextMatch& match, const Pilot& pilot, Random& random) {
  const BySeat<MobileId> mobiles = {
      "toy_soldier",
      "toy_engineer",
      "cosmic_goalie",
      "sky_diver",
      match.enemy_leader().character_id,
      "plant_biologist",
      "light_dancer",
      "energy_monk"};
  const auto names = new_names(match, pilot, random, SEATS);
  for (const Seat seat : ALL_SEATS) {
    RosterEntry& entry = match.seats[seat] = {};
    give_name(entry, names[size_t(seat)]);
    entry.personality = Bots::pick_random_personality(random);
    const bool is_ally = seat != first_seat(Team::A) && team_of(seat) == Team::A;
    // With a pilot in "cosmic_goalie", the ally listed with the same mobile gets "time_traveler"
    // instead.
    const bool would_be_twins = is_ally && mobiles[seat] == pilot.mobile;
    entry.character_id = would_be_twins ? "time_traveler" : mobiles[seat];
  }
}

static void seat_everyone_offline(NextMatch& match, const Pilot& pilot, Random& random) {
  for (const Seat seat : ALL_SEATS) {
    RosterEntry& entry = match.seats[seat];
    const bool is_ally = team_of(seat) == team_of(match.local_player_slot_idx);
    if (seat == match.local_player_slot_idx) {
      entry.nickname = name_of(pilot);
      entry.display_name = shown_name(pilot, seat);
      entry.personality = BotPersonality::TACTICAL;
      entry.is_bot = false;
      entry.is_connected = entry.is_ready = true;
    } else {
      entry.is_bot = !(match.manual_control_all_allies && is_ally);
      // Drawn one at a time, since names given earlier in this loop must count as taken.
      if (needs_name(entry, pilot)) give_name(entry, new_names(match, pilot, random, 1)[0]);
    }
  }
  seat_local_player(match, pilot);
}

// In an online room without force_reset the people's entries stay untouched, and only the bots are
// adjusted.
void setup_lobby_roster(
    NextMatch& match, const Pilot& pilot, Random& random, int team_size, bool force_reset) {
  match.match_team_size = std::clamp(team_size, 1, TEAM_SEATS);
  Seat& local = match.local_player_slot_idx;
  // A smaller team may leave the player's seat out of play; `local` is a reference, so this moves
  // him in the match itself.
  if (!match.plays(local)) local = first_seat(team_of(local));
  if (!match.is_online_room_match) match.room_host_slot_idx = local;
  if (force_reset) fill_anew(match, pilot, random);
  if (force_reset || !match.is_online_room_match) seat_everyone_offline(match, pilot, random);
  sync_bots_to_human_average_level(match, pilot.level);
}

void seat_local_player(NextMatch& match, const Pilot& pilot) {
  RosterEntry& entry = match.local_player();
  if (entry.is_bot) return;
  entry.level = pilot.level;
  if (!match.is_online_room_match)  // all other people here are allies whom the player steers
    for (RosterEntry& ally : match.seats)
      if (!ally.is_bot) ally.level = pilot.level;
  entry.character_id = pilot.mobile;
  entry.secondary_character = pilot.secondary_mobile;
  entry.battle_items = pilot.battle_items;
  entry.avatar_loadout = pilot.avatar;
}

OfflineTeamSwitchResult switch_local_player_team_offline(
    NextMatch& match, const Pilot& pilot, Random& random) {
  // A copy, since switch_team changes match.local_player_slot_idx along with the entries.
  const Seat from = match.local_player_slot_idx;
  const std::optional<Seat> seat = switch_team(match, from);
  if (!seat) return {false, from, from};
  // The bot that has come here may still be marked as not there by matchmaking.
  match.seats[from].is_connected = match.seats[from].is_ready = true;
  seat_everyone_offline(match, pilot, random);  // other allies than before are steered by hand
  sync_bots_to_human_average_level(match, pilot.level);
  return {true, from, *seat};
}

// Names are taken by seat index, so those drawn for skipped seats go unused and no two bots share
// one.
void randomize_bot_mobiles(NextMatch& match, const Pilot& pilot, Random& random) {
  const auto names = new_names(match, pilot, random, SEATS);
  for (const Seat seat : ALL_SEATS) {
    RosterEntry& entry = match.seats[seat];
    if (!entry.is_bot || seat == match.local_player_slot_idx) continue;
    give_name(entry, names[size_t(seat)]);
    entry.personality = Bots::pick_random_personality(random);
    entry.character_id = MobileId::all()[random.pick(MobileId::COUNT)];
  }
  sync_bots_to_human_average_level(match, pilot.level);
}

// The tutorial flag stays off during the setup, so that the sync there still equips the bots. It
// goes on at the end, and later syncs then leave the target alone. Whatever makes the target weak
// must come after setup_lobby_roster, which would overwrite it.
void configure_beginner_tutorial_match(NextMatch& match, const Pilot& pilot, Random& random) {
  match.match_team_size = 1;
  match.local_player_slot_idx = match.room_host_slot_idx = first_seat(Team::A);
  match.is_online_room_match = match.is_tutorial_match = match.manual_control_all_allies = false;
  match.selected_map = "mapa_01";
  match.enemy_leader().character_id =
      pilot.mobile == "energy_monk" ? MobileId("toy_engineer") : MobileId("energy_monk");
  setup_lobby_roster(match, pilot, random, 1, true);

  RosterEntry& target = match.enemy_leader();
  give_name(target, "Alvo_Treino");
  target.level = 1;
  target.avatar_loadout = {};
  match.is_tutorial_match = true;
}

// Asking

static bool is_person(const RosterEntry& entry) {
  // is_connected isn't asked: someone who has lost the connection still holds his seat.
  return !entry.is_bot && !entry.abandoned && !entry.kicked_by_host;
}

int people(const NextMatch& match) {
  return int(std::ranges::count_if(match.seats, is_person));
}

// Whole entries are swapped, so a host or local player who sat in `one` must be looked for in
// `other` afterwards, and the reverse.
static void change_places(NextMatch& match, Seat one, Seat other) {
  std::swap(match.seats[one], match.seats[other]);
  for (Seat* seat : {&match.local_player_slot_idx, &match.room_host_slot_idx})
    *seat = *seat == one ? other : *seat == other ? one : *seat;
}

// The seat of someone who left or was thrown out isn't free as long as its entry isn't a bot's.
static std::optional<Seat> first_bot(const NextMatch& match, Team team) {
  for (const Seat seat : ALL_SEATS)
    if (team_of(seat) == team && match.plays(seat) && match.seats[seat].is_bot) return seat;
  return {};
}

// Three people don't fit a size of 1, since 3 > 2 * 1. Two on team A do: one has or gets its only
// seat in play, and the other, finding no bot left there, changes places with team B's bot.
bool set_team_size(NextMatch& match, Seat asker, int team_size) {
  const int size = std::clamp(team_size, 1, TEAM_SEATS);
  if (asker != match.room_host_slot_idx || people(match) > 2 * size) return false;
  match.match_team_size = size;
  for (const Seat seat : ALL_SEATS) {
    if (match.plays(seat) || !is_person(match.seats[seat])) continue;
    auto free = first_bot(match, team_of(seat));
    if (!free) free = first_bot(match, other(team_of(seat)));
    if (free) change_places(match, seat, *free);
  }
  return true;
}

bool set_rule_mode(NextMatch& match, Seat asker, MatchRuleMode mode) {
  if (asker != match.room_host_slot_idx) return false;
  match.match_rule_mode = mode;
  return true;
}

bool select_map(NextMatch& match, Seat asker, const std::string& map) {
  if (asker != match.room_host_slot_idx || map.empty()) return false;
  match.selected_map = map;
  return true;
}

bool set_ready(NextMatch& match, Seat asker, bool is_ready) {
  RosterEntry& entry = match.seats[asker];
  if (asker == match.room_host_slot_idx || entry.is_bot) return false;
  entry.is_ready = is_ready;
  return true;
}

std::optional<Seat> switch_team(NextMatch& match, Seat asker) {
  const auto seat = first_bot(match, other(team_of(asker)));
  if (seat) change_places(match, asker, *seat);
  return seat;
}

// A seat is surer than a name, and a whole name than a part: "ana" isn't Mariana while Ana is here.
static std::optional<Seat> find_target(const NextMatch& match, Seat asker, const std::string& who) {
  // `who` must be trimmed, in lower case and not empty, as kick hands it over. An empty text is
  // part of any name and would pick the first seat that isn't the asker's.
  const auto is_seat = [&](Seat seat) { return who == format_text("{}p", number_of(seat)); };
  const auto is_name = [&](Seat seat) { return who == lower_case(name_in_room(match, seat)); };
  const auto is_part = [&](Seat seat) { return lower_case(name_in_room(match, seat)).find(who) != who.npos; };
  // One test goes over all seats before the next begins, so "3p" means seat 3 even if an earlier
  // player has "3p" in his name.
  for (const std::function<bool(Seat)>& fits : {std::function<bool(Seat)>(is_seat), {is_name}, {is_part}})
    for (const Seat seat : ALL_SEATS)
      if (seat != asker && fits(seat)) return seat;
  return {};
}

KickResult kick(NextMatch& match, Seat asker, const std::string& who) {
  const std::string target = lower_case(trimmed(who));
  if (asker != match.room_host_slot_idx) return {KickResult::NOT_HOST};
  if (target.empty()) return {KickResult::EMPTY_TARGET};
  const std::optional<Seat> seat = find_target(match, asker, target);
  if (!seat) return {KickResult::NOT_FOUND};
  RosterEntry& entry = match.seats[*seat];
  entry.is_connected = entry.is_ready = false;
  entry.kicked_by_host = true;
  return {KickResult::OK, *seat, name_in_room(match, *seat)};
}

// Bots and the host needn't be ready, but they must be connected, and a kicked entry in play also
// makes this false.
bool are_all_active_players_ready(const NextMatch& match) {
  for (const Seat seat : ALL_SEATS) {
    const RosterEntry& entry = match.seats[seat];
    if (!match.plays(seat)) continue;
    const bool is_always_ready = entry.is_bot || seat == match.room_host_slot_idx;
    if (entry.kicked_by_host || !entry.is_connected || !(entry.is_ready || is_always_ready)) return false;
  }
  return true;
}

// People are marked as there whether listed or not. Bots that aren't listed stay as they are; a
// listed one in play keeps are_all_active_players_ready false until it is connected.
void reset_lobby_connections_for_matchmaking(NextMatch& match, std::span<const Seat> active_indices) {
  for (const Seat seat : ALL_SEATS) {
    RosterEntry& entry = match.seats[seat];
    const bool listed = active_indices.empty() || std::ranges::count(active_indices, seat);
    if (!entry.is_bot)
      entry.is_connected = entry.is_ready = true;
    else if (listed)
      entry.is_connected = entry.is_ready = false;
  }
}

int compute_active_human_average_level(const NextMatch& match, int otherwise) {
  int sum = 0, humans = 0;
  for (const Seat seat : ALL_SEATS) {
    const RosterEntry& entry = match.seats[seat];
    if (!match.plays(seat) || entry.is_bot || entry.abandoned || entry.kicked_by_host) continue;
    sum += entry.level;
    ++humans;
  }
  // Levels 3 and 4 give 3.5 and so 4, where dividing whole numbers would give 3. Without humans
  // there is nothing to divide by.
  return humans ? int(std::round(double(sum) / humans)) : otherwise;
}

// Differs from seat to seat, and always from the first mobile.
static MobileId second_mobile_of_bot(MobileId first, Seat seat) {
  // The seat with index 0 goes 3 mobiles on from the first and index 2 goes 5 on; a step that ends
  // at the first again goes one further.
  const MobileId second = first.next(3 + int(seat));
  return second != first ? second : second.next();
}

void sync_bots_to_human_average_level(NextMatch& match, int otherwise) {
  if (match.is_tutorial_match) return;  // its target is as weak as it should be
  const int level = compute_active_human_average_level(match, otherwise);
  const BattleDeck deck = BattleItems::build_bot_tactical_deck_for_level(level, match.match_team_size);
  for (const Seat seat : ALL_SEATS) {
    RosterEntry& entry = match.seats[seat];
    if (!entry.is_bot) continue;
    entry.level = level;
    entry.battle_items = deck;
    entry.avatar_loadout = Cosmetics::get_bot_loadout_for_slot(number_of(seat), level);
    // A missing second mobile counts as equal to the first. One that differs is kept, so repeated
    // syncs don't change it.
    if (entry.secondary_character.value_or(entry.character_id) == entry.character_id)
      entry.secondary_character = second_mobile_of_bot(entry.character_id, seat);
  }
}

}  // namespace Rosters
