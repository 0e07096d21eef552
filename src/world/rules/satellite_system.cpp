/*
 * Runs a match's weather as a cycle of phases and answers what the current one does to gravity,
 * wind, damage and aiming. advance_turn counts the turns, moves to the next phase when its slot is
 * used up, places the satellite and then sends the signal, so listeners see the finished state.
 * Configuration can remove phases from the cycle, and the solar wind has a count of its own that
 * lets it be passed over. The effect methods only read the phase and change nothing.
 */
#include "world/rules/satellite_system.h"

namespace {

using enum WeatherPhase;

constexpr int TURNS_PER_WEATHER_SLOT = 3;
constexpr int FIRST_SOLAR_WIND_TURN = 18;
constexpr double THOR_ORBIT_SKY_Y = 115;

// clang-format off
constexpr WeatherPhaseInfo PHASES_METADATA[] = {
  {"THOR", "Thor (Canhão Orbital)", "Thor (Orbital)", "⚡🛰️", 0xffcc00,
   "Acumula carga a cada tiro. No ápice de carga, descarrega um feixe orbital elétrico no local do impacto."},
  {"FORCE", "Feixe de Força (Force Beam)", "Raio Força", "✨🌌", 0x00ffff,
   "Gera um feixe vertical de energia entre X=1240 e X=1600. Projéteis que o cruzam ganham +30% de dano."},
  {"MOON", "Gravidade Lunar", "Grav. Lunar", "🌙", 0xe6e6ff,
   "A gravidade de todo o cenário é reduzida em 40%, permitindo tiros mais altos e distantes."},
  {"SOLAR_WIND", "Tempestade Solar", "Vento Solar", "☀️🌪️", 0xff9933,
   "A força e velocidade do vento são multiplicadas por 1.8x."},
  {"LIGHTNING", "Zona de Raios", "Zona de Raios", "⚡🌩️", 0x3399ff,
   "Descargas elétricas aleatórias atingem o relevo e podem causar dano a mobiles expostos."},
  {"DARK_FOG", "Neblina Sombria", "Neblina Sombria", "🌫️👁️", 0x888888,
   "Uma névoa densa cobre o campo de batalha e oculta a linha de trajetória preditiva de mira."},
  {"MIRROR", "Espelho de Vento", "Espelho de Vento", "🪞🌬️", 0xcc66ff,
   "Inverte instantaneamente a direção horizontal do vento (Eixo X * -1)."},
  {"DOUBLE_DEATH", "Morte Dupla (Double Death)", "Morte Dupla", "☠️🔥", 0xff0033,
   "O dano de todos os disparos é duplicado (2.0x), mantendo a destruição do terreno normal."},
};
// clang-format on
static_assert(
    std::size(PHASES_METADATA) == WEATHER_PHASES, "each phase has a row, and WEATHER_PHASES counts them");

}  // namespace

// The phase's number is the row, so the table must keep the order of the enum; the assertion above
// checks just the count.
const WeatherPhaseInfo& info(WeatherPhase phase) {
  return PHASES_METADATA[int(phase)];
}

bool SatelliteSystem::switched_off(WeatherPhase phase) const {
  return (phase == MIRROR && !_config.mirror_enabled) ||
         (phase == SOLAR_WIND && !_config.solar_wind_enabled) ||
         (phase == DOUBLE_DEATH && !_config.double_death_enabled);
}

// It comes only once in so many times that it's due. Early in the match the count waits just below.
bool SatelliteSystem::solar_wind_is_due() {
  // This is a divisor, so it must not be 0.
  const int cycle = _config.solar_wind_cycle_mult;
  const bool due = ++_solar_wind_encounters % cycle == 0;
  if (!due || cycle == 1 || _turns >= FIRST_SOLAR_WIND_TURN) return due;
  // Taking the count back makes the next encounter due again. With a cycle of 3 it goes from 2 to
  // 3 and back to 2, until turn 18 is reached.
  --_solar_wind_encounters;
  return false;
}

void SatelliteSystem::enter_next_phase(bool with_solar_wind_cycle) {
  _turns_in_phase = 0;
  // Ends because most phases can't be switched off. The order of the conditions matters:
  // solar_wind_is_due also counts, and an encounter with a solar wind that is switched off isn't
  // counted.
  do {
    _phase = WeatherPhase((int(_phase) + 1) % WEATHER_PHASES);
  } while (switched_off(_phase) || (_phase == SOLAR_WIND && with_solar_wind_cycle && !solar_wind_is_due()));
}

void SatelliteSystem::advance_turn() {
  ++_turns;
  // The call that enters a phase leaves its count at 0, so the phase holds for that turn and two
  // more.
  _rotated = ++_turns_in_phase >= TURNS_PER_WEATHER_SLOT;
  if (_rotated) enter_next_phase(true);
  _orbit_slot = (_orbit_slot + (_rotated ? 3 : 1)) % 12;
  // The remainder keeps x from 220 to 2619. On the first turn slot 1 gives 195 + 125, so x is 540.
  _thor_sky_position = {220 + (_orbit_slot * 195 + _turns * 125) % 2400, THOR_ORBIT_SKY_Y};
  phase_changed(_phase);
}

void SatelliteSystem::set_phase(int phase) {
  // The remainder of a negative number is negative in C++, hence the second step: -1 becomes 7,
  // DOUBLE_DEATH. A phase that is switched off can be set this way too.
  _phase = WeatherPhase((phase % WEATHER_PHASES + WEATHER_PHASES) % WEATHER_PHASES);
  _turns_in_phase = 0;
  phase_changed(_phase);
}

void SatelliteSystem::apply_live_weather_config(const WeatherConfig& config) {
  _config = config;
  if (!switched_off(_phase)) return;
  // Without the cycle the solar wind's count stays untouched, as no turn has passed.
  enter_next_phase(false);
  phase_changed(_phase);
}

Vec SatelliteSystem::get_effective_wind(Vec base_wind) const {
  if (_phase == SOLAR_WIND) return base_wind * 1.8;
  if (_phase == MIRROR) return {-base_wind.x, base_wind.y};
  return base_wind;
}

EnvironmentEffects SatelliteSystem::apply_environment_effects(double base_gravity, Vec base_wind) const {
  return {
      .gravity = base_gravity * (_phase == MOON ? 0.6 : 1),
      .wind = get_effective_wind(base_wind),
      .damage_multiplier = is_double_death_active() ? 2.0 : 1.0,
      .hide_aim_line = _phase == DARK_FOG,
  };
}
