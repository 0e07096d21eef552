#include "battle/sky_log.h"

SkyLog::SkyLog(Schedule& schedule, const Match& match) : Living(schedule) {
  const SatelliteSystem& weather = match.weather;
  const OrbitalCannon& cannon = match.cannon;
  listen(weather.phase_changed, [](WeatherPhase phase) {
    log_line(format_text(
        "SatelliteSystem: Fase Lunar Atual -> [{}] {} ({})", int(phase), info(phase).name, info(phase).id));
  });
  listen(match.ledger.thor_level_rose, [&cannon](int level) {
    log_line(format_text(
        "SatelliteSystem [THOR]: Satélite Orbital evoluiu para Nível {} (Energia: {:.1f})!",
        level,
        cannon.thor_accumulated_energy()));
  });
  listen(cannon.thor_charge_changed, [&cannon](int charge) {
    if (charge == 0) return;  // it fired
    log_line(format_text(
        "SatelliteSystem [THOR]: Carga orbital acumulada: {}/{} (Lv.{})",
        charge,
        OrbitalCannon::THOR_MAX_CHARGE,
        cannon.thor_level()));
  });
  listen(cannon.thor_strike_fired, [&cannon, &weather](Vec impact) {
    log_line(format_text(
        "SatelliteSystem [THOR Lv.{}]: DISPARANDO FEIXE ORBITAL DIAGONAL do centro ({:.0f}, {:.0f}) para "
        "({:.0f}, {:.0f})!",
        cannon.thor_level(),
        weather.thor_sky_position().x,
        weather.thor_sky_position().y,
        impact.x,
        impact.y));
  });
  listen(cannon.lightning_strike_spawned, [](Vec target) {
    log_line(format_text(
        "SatelliteSystem [LIGHTNING]: Descarga elétrica atmosférica em ({:.0f}, {:.0f})!",
        target.x,
        target.y));
  });
}
