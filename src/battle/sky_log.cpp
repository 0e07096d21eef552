/*
 * Turns signals of the weather, the ledger and the cannon into log lines, and changes nothing in
 * the match. All the work is in the constructor, which subscribes once to each signal. Some
 * listeners keep references into the match, so it must outlive them.
 */
#include "battle/sky_log.h"

SkyLog::SkyLog(Schedule& schedule, const Match& match) : Living(schedule) {
  const SatelliteSystem& weather = match.weather;
  const OrbitalCannon& cannon = match.cannon;
  listen(weather.phase_changed, [](WeatherPhase phase) {
    log_line(format_text(
        "SatelliteSystem: Fase Lunar Atual -> [{}] {} ({})", int(phase), info(phase).name, info(phase).id));
  });
  // The signal brings only the level; the energy is read from the cannon when the line is written.
  listen(match.ledger.thor_level_rose, [&cannon](int level) {
    log_line(format_text(
        "SatelliteSystem [THOR]: Satélite Orbital evoluiu para Nível {} (Energia TMX: {:.1f})!",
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
    const SatelliteSight sight = cannon.sight(weather);
    // The lens is the point where the beam begins, and depends on the impact. Its offset is
    // measured from the centre of this sight.
    const Vec lens = compute_thor_beam_muzzle_origin(impact, sight), centre = weather.thor_sky_position();
    log_line(format_text(
        "SatelliteSystem [THOR Lv.{}]: DISPARANDO FEIXE ORBITAL DIAGONAL da lente ({:.1f}, {:.1f}) "
        "(centro=({:.1f}, {:.1f}), offset={:.1f}px) para ({:.1f}, {:.1f})!",
        cannon.thor_level(),
        lens.x,
        lens.y,
        centre.x,
        centre.y,
        (lens - sight.centre).length(),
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
