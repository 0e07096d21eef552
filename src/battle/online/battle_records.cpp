/*
 * Turns the state of a match into messages and reads it back. A reader mostly starts from the
 * values known here and replaces those that the message brings, holding numbers within limits
 * before anything uses them. The record of one mobile is the base of the others: a shot adds its
 * aim to it, and a result holds a list of them. Wind and weather are added to a finished record by
 * write_air and taken out by apply_air, independently of the mobiles.
 */
#include "battle/online/battle_records.h"

namespace {

// Numbers in messages are held within these.
constexpr double FARTHEST = 1e5, MOST = 1e7;
constexpr int MOST_LIVES = TEAM_SEATS + 1;  // a full team begins with so many
constexpr int MOST_KILLS = 1000;
constexpr int MOST_TURNS = 9;  // until a special shot is ready: its button has room for one digit

// The limit holds on both sides of 0: with FARTHEST, a place of -250000 becomes -100000.
double real(const Record& record, const char* key, double otherwise, double most = MOST) {
  return record.number(key, otherwise, -most, most);
}
// Fractions are cut off, and by default anything negative becomes 0. The greatest value still fits
// an int.
int whole(const Record& record, const char* key, int otherwise, int least = 0, int most = 1'000'000'000) {
  return int(record.number(key, otherwise, least, most));
}

// Tells three cases apart. An empty name means that there is no partner. A missing one is read as
// "?", so it isn't taken for empty, and the known partner stays. A known name changes the mobile
// but keeps the partner's health unless the message brings that, too.
std::optional<TagPartner> read_partner(const Record& record, std::optional<TagPartner> partner) {
  const std::string mobile = record.text("tag_secondary_vehicle_id", "?");
  if (mobile.empty()) return {};
  if (const std::optional<MobileId> named = MobileId::named(mobile)) {
    if (!partner) partner = TagPartner{*named};
    partner->mobile = *named;
  }
  if (!partner) return {};
  partner->health_ratio = record.number("tag_secondary_hp_ratio", partner->health_ratio, 0, 1);
  partner->is_alive = record.flag("tag_secondary_alive", partner->is_alive);
  return partner;
}

// A list replaces the whole deck, place by place: a name that find_item doesn't know leaves its
// place empty, and so do places beyond the list's end. Reading no more texts than the deck has
// places keeps the index within it.
BattleDeck read_deck(const Record& record, const BattleDeck& otherwise) {
  if (record.kind("battle_items") != Record::LIST) return otherwise;
  BattleDeck deck;
  const std::vector<std::string> items = record.texts("battle_items", int(deck.size()));
  for (size_t i = 0; i < items.size(); ++i) deck[i] = BattleItems::find_item(items[i]);
  return deck;
}

// One that was thrown from a seat that doesn't play is left out.
std::vector<HealPot> read_heal_pots(const Record& record, const ShotResolution& before) {
  // Only a message without a list keeps the old pots. An empty list removes them all.
  if (record.kind("heal_pots") != Record::LIST) return before.heal_pots;
  std::vector<HealPot> pots;
  for (const Record& entry : record.list("heal_pots", 100))
    for (const ResolvedTankState& player : before.players)
      if (read_seat(entry, "shooter_slot") == player.slot_idx)
        pots.push_back({{real(entry, "x", 0, FARTHEST), real(entry, "y", 0, FARTHEST)}, player.slot_idx});
  return pots;
}

}  // namespace

Record written(const ResolvedTankState& state) {
  Record record;
  record.set("slot_idx", int(state.slot_idx))
      .set("x", state.x)
      .set("y", state.y)
      .set("rot", state.rot)
      .set("facing_right", state.facing_right)
      .set("hp", state.hp)
      .set("max_hp", state.max_hp)
      .set("shield_hp", state.shield_hp)
      .set("delay", state.delay)
      .set("ss_cooldown", state.ss_cooldown)
      .set("alive", state.alive)
      .set("eliminated_by_abyss", state.eliminated_by_abyss)
      .set("is_bungee_guarded", state.is_bungee_guarded)
      .set("vehicle_id", state.vehicle_id->id)
      .set("tag_secondary_vehicle_id", state.partner ? state.partner->mobile->id : "")
      .set("tag_secondary_alive", state.partner && state.partner->is_alive)
      .set("battle_items", BattleItems::texts_of(state.deck))
      .set("kills", state.kills)
      .set("damage_dealt", state.damage_dealt);
  // Left out without a partner; read_partner returns before it would look for it.
  if (state.partner) record.set("tag_secondary_hp_ratio", state.partner->health_ratio);
  return record;
}

// The state is a copy, and each field is its own fallback. The slot_idx isn't read, so a message
// can't move a state to another seat; callers match the seat first.
ResolvedTankState read_state(const Record& record, ResolvedTankState state) {
  state.x = real(record, "x", state.x, FARTHEST);
  state.y = real(record, "y", state.y, FARTHEST);
  state.rot = real(record, "rot", state.rot, PI);
  state.facing_right = record.flag("facing_right", state.facing_right);
  state.hp = record.number("hp", state.hp, 0, MOST);
  state.max_hp = record.number("max_hp", state.max_hp, 1, MOST);
  state.shield_hp = record.number("shield_hp", state.shield_hp, 0, MOST);
  state.delay = whole(record, "delay", state.delay);
  state.ss_cooldown = whole(record, "ss_cooldown", state.ss_cooldown, 0, MOST_TURNS);
  // Has to come after hp is read. A message that says alive with 0 hp gives a dead mobile, and so
  // does one that brings only the 0 hp.
  state.alive = record.flag("alive", state.alive) && state.hp > 0;
  state.eliminated_by_abyss = record.flag("eliminated_by_abyss", state.eliminated_by_abyss);
  state.is_bungee_guarded = record.flag("is_bungee_guarded", state.is_bungee_guarded);
  state.vehicle_id = MobileId::named(record.text("vehicle_id")).value_or(state.vehicle_id);
  state.partner = read_partner(record, state.partner);
  state.deck = read_deck(record, state.deck);
  state.kills = whole(record, "kills", state.kills, 0, MOST_KILLS);
  state.damage_dealt = record.number("damage_dealt", state.damage_dealt, 0, MOST);
  return state;
}

Record written(const ShotResolution& result) {
  std::vector<Record> players, pots;
  for (const ResolvedTankState& player : result.players) players.push_back(written(player));
  for (const HealPot& pot : result.heal_pots)
    pots.push_back(Record()
                       .set("x", double(pot.place.x))
                       .set("y", double(pot.place.y))
                       .set("shooter_slot", int(pot.shooter)));
  Record record;
  record.set("shooter_slot", int(result.shooter_slot))
      .set("shot_seed", result.shot_seed)
      .set("craters", written(result.craters))
      .set("players", players)
      .set("heal_pots", pots)
      .set("thor_energy", result.thor_energy)
      .set("thor_level", result.thor_level)
      .set("team_a_score_lives", result.team_a_score_lives)
      .set("team_b_score_lives", result.team_b_score_lives);
  // Without a verdict the key is missing, which read_winner takes as undecided. A match that
  // nobody won has a verdict whose winner is empty, and that is written.
  if (result.verdict) write_winner(record, result.verdict->winner);
  return record;
}

// Entries of seats that don't play are left out.
ShotResolution read_result(const Record& record, ShotResolution result) {
  // A player without an entry keeps the earlier state. If a seat has two entries, the second is
  // read on top of the first.
  for (const Record& entry : record.list("players", SEATS))
    for (ResolvedTankState& player : result.players)
      if (read_seat(entry, "slot_idx") == player.slot_idx) player = read_state(entry, player);
  result.shooter_slot = read_seat(record, "shooter_slot").value_or(result.shooter_slot);
  if (const auto craters = read_craters(record, "craters")) result.craters = *craters;
  result.heal_pots = read_heal_pots(record, result);
  // The verdict doesn't fall back on the earlier one: if the message names no winner, the result
  // has none, and the caller has to decide what that means.
  result.verdict = read_winner(record);
  result.thor_energy = record.number("thor_energy", result.thor_energy, 0, MOST);
  result.thor_level = whole(record, "thor_level", result.thor_level);
  result.team_a_score_lives = whole(record, "team_a_score_lives", result.team_a_score_lives, 0, MOST_LIVES);
  result.team_b_score_lives = whole(record, "team_b_score_lives", result.team_b_score_lives, 0, MOST_LIVES);
  return result;
}

// Physical units in one step. If a step were 3 units, a wind of 10 would be sent as 3.33 steps and
// read back as 9.99 units.
static double wind_step(const MatchField& field) {
  return field.rules.wind().max_wind() / Wind::STEPS;
}

// The wind travels in physical units, but in the steps that players see when an item has just changed it.
void write_air(Record& record, const MatchField& field) {
  const Vec wind = field.rules.wind().current_wind();
  // Reads the record that is being written, so item_id must be set before write_air is called.
  // Otherwise a new wind would go out in physical units.
  const bool is_new = record.text("item_id") == "wind_change";
  const auto sent = [&](double part) {
    const double steps = std::round(100 * part / wind_step(field)) / 100;
    return is_new ? std::clamp<double>(steps, -Wind::STEPS, Wind::STEPS) : part;
  };
  record.set("wind_x", sent(wind.x)).set("wind_y", sent(wind.y)).set("wind_is_physical", !is_new);
  if (is_new) record.set("wind_scale", "tq26");
  record.set("lunar_phase", field.weather.get_phase_id());
}

static std::optional<WeatherPhase> read_phase(const Record& record) {
  constexpr std::pair<const char*, WeatherPhase> FOREIGN_NAMES[] = {
      {"NORMAL", WeatherPhase::THOR},
      {"LUA NORMAL", WeatherPhase::THOR},
      {"NONE", WeatherPhase::THOR},
      {"FORCE_BEAM", WeatherPhase::FORCE},
      {"RAIO DE FORCA", WeatherPhase::FORCE},
      {"RAIO DE FORÇA", WeatherPhase::FORCE},
      {"GRAVIDADE LUNAR", WeatherPhase::MOON},
      {"VENTO SOLAR", WeatherPhase::SOLAR_WIND},
      {"TEMPESTADE SOLAR", WeatherPhase::SOLAR_WIND},
      {"TEMPESTADE", WeatherPhase::LIGHTNING},
      {"THUNDER", WeatherPhase::LIGHTNING},
      {"ZONA DE RAIOS", WeatherPhase::LIGHTNING},
      {"FOG", WeatherPhase::DARK_FOG},
      {"NEBLINA", WeatherPhase::DARK_FOG},
      {"NEBLINA SOMBRIA", WeatherPhase::DARK_FOG},
      {"TORNADO", WeatherPhase::MIRROR},
      {"ESPELHO", WeatherPhase::MIRROR},
      {"ESPELHO DE VENTO", WeatherPhase::MIRROR},
      {"MORTE SUBITA", WeatherPhase::DOUBLE_DEATH},
      {"MORTE SÚBITA", WeatherPhase::DOUBLE_DEATH},
      {"MORTE DUPLA", WeatherPhase::DOUBLE_DEATH}};
  const std::string name = upper_case(trimmed(record.text("lunar_phase")));
  // The place where digits must begin: 1 after a minus sign, else 0. A lone "-" is therefore no
  // number, while "-3" is one and ends as phase 0.
  const size_t digits = name.starts_with('-');
  const bool is_number = name.size() > digits && name.find_first_not_of("0123456789", digits) == name.npos;
  if (is_number || record.kind("lunar_phase") == Record::NUMBER) {
    const double number =
        is_number ? std::strtod(name.c_str(), nullptr) : record.number("lunar_phase", 0, -1e9, 1e9);
    // Held within the phases before the cast, so a number of any size gives a phase that exists.
    return WeatherPhase(int(std::clamp<double>(number, 0, WEATHER_PHASES - 1)));
  }
  for (int phase = 0; phase < WEATHER_PHASES; ++phase)
    if (name == info(WeatherPhase(phase)).id) return WeatherPhase(phase);
  for (const auto& [foreign, phase] : FOREIGN_NAMES)
    if (name == foreign) return phase;
  // An unknown name gives no phase, and apply_air then leaves the current one.
  return {};
}

void apply_air(MatchField& field, const Record& record) {
  if (record.has("wind_x") && record.has("wind_y")) {
    // Brings both forms to physical units. A message without the flag is read as steps.
    const double unit = record.flag("wind_is_physical", false) ? 1 : wind_step(field);
    field.rules.wind().set_wind_authoritative(
        {unit * real(record, "wind_x", 0), unit * real(record, "wind_y", 0)});
  }
  if (!record.has("lunar_phase")) return;
  SatelliteSystem& weather = field.weather;
  // The settings come before the phase, because the mirror is accepted below only if the
  // configuration has it enabled; otherwise THOR takes its place.
  if (record.kind("weather_config") == Record::RECORD)
    weather.apply_live_weather_config(read_weather_config(record.record("weather_config"), weather.config()));
  if (record.flag("mirror_force_enabled", false)) weather.allow_mirror();
  std::optional<WeatherPhase> phase = read_phase(record);
  if (phase == WeatherPhase::MIRROR && !weather.config().mirror_enabled) phase = WeatherPhase::THOR;
  // Messages repeat the weather again and again, so a phase is set only when it differs from the
  // current one.
  if (phase && phase != weather.get_current_phase()) weather.set_phase(int(*phase));
}

Record written(const Volley& volley, const ResolvedTankState& shooter) {
  return written(shooter)
      .set("shot_seed", volley.seed)
      .set("pos_x", double(volley.muzzle.x))
      .set("pos_y", double(volley.muzzle.y))
      .set("angle_deg", volley.angle)
      .set("force", volley.force)
      .set("weapon_type", int(volley.weapon))
      .set("modifier", volley.item ? (*volley.item)->id : "");
}

// A shot without a seed gets one from its aim, so all devices have the same.
static int seed_of(const Record& record, Seat seat) {
  // 0 counts as no seed, and so does a negative one, which is held at 0.
  if (const int told = whole(record, "shot_seed", 0, 0, 0x7fffffff)) return told;
  const double of_aim = 997 * real(record, "force", 420) + 131 * real(record, "angle_deg", 45);
  // For force 420, angle 45 and a seat numbered 2, this is 418740 + 5895 + 15838 = 440473. The
  // limits apply before the cast, since a great force would go beyond an int, and the least is 1,
  // as 0 stands for a missing seed.
  return int(std::clamp(std::abs(std::round(of_aim) + number_of(seat) * 7919), 1.0, double(0x7fffffff)));
}

// Seat and delay come from the shooter's state, not from the record, so the caller has to bring
// that state up to date first. Without a muzzle the shot starts at the shooter's place, with 16
// taken from y.
ShotCommand read_shot(const Record& record, const ResolvedTankState& shooter) {
  return {
      .seat = shooter.slot_idx,
      .angle = real(record, "angle_deg", -45),
      .force = real(record, "force", 420),
      .peer = ShotCommand::Peer{
          .muzzle =
              {real(record, "pos_x", shooter.x, FARTHEST), real(record, "pos_y", shooter.y - 16, FARTHEST)},
          .weapon = WeaponType(whole(record, "weapon_type", 1, 1, 3)),
          .item = BattleItems::find_item(record.text("modifier")),
          .seed = seed_of(record, shooter.slot_idx),
          .total_delay = shooter.delay}};
}

// Servers name a team by its number, its letter or a word.
std::optional<GameManager::Verdict> read_winner(const Record& record) {
  constexpr std::pair<const char*, std::optional<Team>> WORDS[] = {
      {"0", Team::A},
      {"0.0", Team::A},
      {"ALIADOS", Team::A},
      {"TEAM_A", Team::A},
      {"A", Team::A},
      {"1", Team::B},
      {"1.0", Team::B},
      {"INIMIGOS", Team::B},
      {"TEAM_B", Team::B},
      {"B", Team::B},
      {"NENHUM", std::nullopt}};
  for (const char* key : {"winner_team_id", "winner_team"}) {
    const bool is_number = record.kind(key) == Record::NUMBER;
    // Numbers become words without decimals, so 1 and 1.0 both read "1" and name Team::B. A
    // missing number gives -1, which matches no word.
    const std::string told = is_number ? format_text("{:.0f}", record.number(key, -1, -9, 9))
                                       : upper_case(trimmed(record.text(key)));
    // The first key with a known word decides; an unknown word under winner_team_id still lets
    // winner_team speak. NENHUM returns a verdict without a team, which isn't the same as the
    // empty result below: there, nothing has been decided.
    for (const auto& [word, team] : WORDS)
      if (told == word) return GameManager::Verdict{team};
  }
  return {};
}
void write_winner(Record& record, std::optional<Team> winner) {
  // No winner is written as a word of its own, since leaving the key out would mean that the match
  // goes on.
  record.set("winner_team", winner ? name_of(*winner) : NEITHER_TEAM);
}
