#include "battle/online/battle_records.h"

namespace {

constexpr double FARTHEST = 1e5, MOST = 1e7;
constexpr int MOST_LIVES = TEAM_SEATS + 1;  // of a team: while an island is gone, each of them falls
constexpr int MOST_KILLS = 1000;
constexpr int MOST_TURNS = 9;  // until a special shot is ready

double real(const Record& record, const char* key, double otherwise, double most = MOST) {
  return record.number(key, otherwise, -most, most);
}
int whole(const Record& record, const char* key, int otherwise, int least = 0, int most = 1'000'000'000) {
  return int(record.number(key, otherwise, least, most));
}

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

BattleDeck read_deck(const Record& record, const BattleDeck& otherwise) {
  if (record.kind("battle_items") != Record::LIST) return otherwise;
  BattleDeck deck;
  const std::vector<std::string> items = record.texts("battle_items", int(deck.size()));
  for (size_t i = 0; i < items.size(); ++i) deck[i] = BattleItems::find_item(items[i]);
  return deck;
}

// Whoever has thrown one plays in this match.
std::vector<HealPot> read_heal_pots(const Record& record, const ShotResolution& before) {
  if (record.kind("heal_pots") != Record::LIST) return before.heal_pots;
  std::vector<HealPot> pots;
  for (const Record& it : record.list("heal_pots", 100))
    for (const ResolvedTankState& his : before.players)
      if (read_seat(it, "shooter_slot") == his.slot_idx)
        pots.push_back({{real(it, "x", 0, FARTHEST), real(it, "y", 0, FARTHEST)}, his.slot_idx});
  return pots;
}

}  // namespace

Record written(const ResolvedTankState& his) {
  Record record;
  record.set("slot_idx", int(his.slot_idx))
      .set("x", his.x)
      .set("y", his.y)
      .set("rot", his.rot)
      .set("facing_right", his.facing_right)
      .set("hp", his.hp)
      .set("max_hp", his.max_hp)
      .set("shield_hp", his.shield_hp)
      .set("delay", his.delay)
      .set("ss_cooldown", his.ss_cooldown)
      .set("alive", his.alive)
      .set("eliminated_by_abyss", his.eliminated_by_abyss)
      .set("is_bungee_guarded", his.is_bungee_guarded)
      .set("vehicle_id", his.vehicle_id->id)
      .set("tag_secondary_vehicle_id", his.partner ? his.partner->mobile->id : "")
      .set("tag_secondary_alive", his.partner && his.partner->is_alive)
      .set("battle_items", BattleItems::texts_of(his.deck))
      .set("kills", his.kills)
      .set("damage_dealt", his.damage_dealt);
  if (his.partner) record.set("tag_secondary_hp_ratio", his.partner->health_ratio);
  return record;
}

ResolvedTankState read_state(const Record& record, ResolvedTankState his) {
  his.x = real(record, "x", his.x, FARTHEST);
  his.y = real(record, "y", his.y, FARTHEST);
  his.rot = real(record, "rot", his.rot, PI);
  his.facing_right = record.flag("facing_right", his.facing_right);
  his.hp = record.number("hp", his.hp, 0, MOST);
  his.max_hp = record.number("max_hp", his.max_hp, 1, MOST);
  his.shield_hp = record.number("shield_hp", his.shield_hp, 0, MOST);
  his.delay = whole(record, "delay", his.delay);
  his.ss_cooldown = whole(record, "ss_cooldown", his.ss_cooldown, 0, MOST_TURNS);
  his.alive = record.flag("alive", his.alive) && his.hp > 0;
  his.eliminated_by_abyss = record.flag("eliminated_by_abyss", his.eliminated_by_abyss);
  his.is_bungee_guarded = record.flag("is_bungee_guarded", his.is_bungee_guarded);
  his.vehicle_id = MobileId::named(record.text("vehicle_id")).value_or(his.vehicle_id);
  his.partner = read_partner(record, his.partner);
  his.deck = read_deck(record, his.deck);
  his.kills = whole(record, "kills", his.kills, 0, MOST_KILLS);
  his.damage_dealt = record.number("damage_dealt", his.damage_dealt, 0, MOST);
  return his;
}

Record written(const ShotResolution& its) {
  std::vector<Record> players, pots;
  for (const ResolvedTankState& his : its.players) players.push_back(written(his));
  for (const HealPot& it : its.heal_pots)
    pots.push_back(Record()
                       .set("x", double(it.place.x))
                       .set("y", double(it.place.y))
                       .set("shooter_slot", int(it.shooter)));
  Record record;
  record.set("shooter_slot", int(its.shooter_slot))
      .set("shot_seed", its.shot_seed)
      .set("craters", written(its.craters))
      .set("players", players)
      .set("heal_pots", pots)
      .set("thor_energy", its.thor_energy)
      .set("thor_level", its.thor_level)
      .set("team_a_score_lives", its.team_a_score_lives)
      .set("team_b_score_lives", its.team_b_score_lives);
  if (its.verdict) write_winner(record, its.verdict->winner);
  return record;
}

// Seats that don't play have no state to begin with, and get none.
ShotResolution read_result(const Record& record, ShotResolution its) {
  for (const Record& it : record.list("players", SEATS))
    for (ResolvedTankState& his : its.players)
      if (read_seat(it, "slot_idx") == his.slot_idx) his = read_state(it, his);
  its.shooter_slot = read_seat(record, "shooter_slot").value_or(its.shooter_slot);
  if (const auto craters = read_craters(record, "craters")) its.craters = *craters;
  its.heal_pots = read_heal_pots(record, its);
  its.verdict = read_winner(record);
  its.thor_energy = record.number("thor_energy", its.thor_energy, 0, MOST);
  its.thor_level = whole(record, "thor_level", its.thor_level);
  its.team_a_score_lives = whole(record, "team_a_score_lives", its.team_a_score_lives, 0, MOST_LIVES);
  its.team_b_score_lives = whole(record, "team_b_score_lives", its.team_b_score_lives, 0, MOST_LIVES);
  return its;
}

static double wind_step(const MatchField& field) {
  return field.rules.wind().max_wind() / Wind::STEPS;
}

// Only the item that changes it tells the wind in the steps that players see.
void write_air(Record& record, const MatchField& field) {
  const Vec wind = field.rules.wind().current_wind();
  const bool is_new = record.text("item_id") == "wind_change";
  const auto told = [&](double part) {
    const double steps = std::round(100 * part / wind_step(field)) / 100;
    return is_new ? std::clamp<double>(steps, -Wind::STEPS, Wind::STEPS) : part;
  };
  record.set("wind_x", told(wind.x)).set("wind_y", told(wind.y)).set("wind_is_physical", !is_new);
  if (is_new) record.set("wind_scale", "tq26");
  record.set("lunar_phase", field.weather.get_phase_id());
}

static std::optional<WeatherPhase> read_phase(const Record& record) {
  constexpr std::pair<const char*, WeatherPhase> ALSO[] = {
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
  const size_t digits = name.starts_with('-');
  const bool is_number = name.size() > digits && name.find_first_not_of("0123456789", digits) == name.npos;
  if (is_number || record.kind("lunar_phase") == Record::NUMBER) {
    const double number =
        is_number ? std::strtod(name.c_str(), nullptr) : record.number("lunar_phase", 0, -1e9, 1e9);
    return WeatherPhase(int(std::clamp<double>(number, 0, WEATHER_PHASES - 1)));
  }
  for (int phase = 0; phase < WEATHER_PHASES; ++phase)
    if (name == info(WeatherPhase(phase)).id) return WeatherPhase(phase);
  for (const auto& [other, phase] : ALSO)
    if (name == other) return phase;
  return {};
}

void take_air(MatchField& field, const Record& record) {
  if (record.has("wind_x") && record.has("wind_y")) {
    const double unit = record.flag("wind_is_physical", false) ? 1 : wind_step(field);
    field.rules.wind().set_wind_authoritative(
        {unit * real(record, "wind_x", 0), unit * real(record, "wind_y", 0)});
  }
  if (!record.has("lunar_phase")) return;
  SatelliteSystem& weather = field.weather;
  if (record.kind("weather_config") == Record::RECORD)
    weather.apply_live_weather_config(read_weather_config(record.record("weather_config"), weather.config()));
  if (record.flag("mirror_force_enabled", false)) weather.allow_mirror();
  std::optional<WeatherPhase> phase = read_phase(record);
  if (phase == WeatherPhase::MIRROR && !weather.config().mirror_enabled) phase = WeatherPhase::THOR;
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

// A shot without a seed gets the same one everywhere.
static int seed_of(const Record& record, Seat seat) {
  if (const int told = whole(record, "shot_seed", 0, 0, 0x7fffffff)) return told;
  const double of_aim = 997 * real(record, "force", 420) + 131 * real(record, "angle_deg", 45);
  return int(std::clamp(std::abs(std::round(of_aim) + number_of(seat) * 7919), 1.0, double(0x7fffffff)));
}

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
    const std::string told = is_number ? format_text("{:.0f}", record.number(key, -1, -9, 9))
                                       : upper_case(trimmed(record.text(key)));
    for (const auto& [word, team] : WORDS)
      if (told == word) return GameManager::Verdict{team};
  }
  return {};
}
void write_winner(Record& record, std::optional<Team> winner) {
  record.set("winner_team", winner ? name_of(*winner) : NEITHER_TEAM);
}
