/*
 * Plays a match's sounds as its signals arrive, and lets the device vibrate for what happens to or
 * near the player's own mobile. Most signals lead straight to one sound. The wind takes more care:
 * a new wind is compared with the last one, told only if the difference can be seen, and held back
 * a little when a turn has just begun.
 */
#include "battle/battle_sounds.h"

#include "battle/hud/wind_dial.h"

namespace {

constexpr int LAST_SECONDS = 5;
constexpr Seconds TURN_SOUND = 0.18, WIND_WAITS = 0.14;
constexpr double LEAST_TURN = 3 * PI / 180;  // of the wind, to be told
constexpr double BOT_PITCH = 0.95;

constexpr int PULSE_MS = 55;
constexpr double HARD_HIT = 90, FELT_WITHIN = 135, FELT_RADII = 1.85;

}  // namespace

BattleSounds::BattleSounds(Schedule& schedule, const Match& match, SoundManager& sound)
    : Living(schedule), _match(match), _sound(sound) {
  for (const VehicleBase& mobile : match.mobiles) watch(mobile);
  // Without a local seat nothing vibrates, as there's no mobile to feel anything.
  if (match.setup.local_seat) feel(*match.mobiles[*match.setup.local_seat]);

  const GameManager& rules = match.rules;
  listen(rules.turn_started, [this](Seat) {
    // Has to come first: it notes the time by which tell_wind knows that its sound must wait.
    begin_turn();
    tell_new_wind();
  });
  listen(rules.wind().wind_changed, [this](Vec) { tell_new_wind(); });
  listen(match.arsenal.item_used, [this](const Arsenal::UsedItem& it) {
    // However little the item has changed it.
    if (it.item == "wind_change" && now(REAL) != _wind_sound_at) tell_wind();
  });
  listen(rules.turn_timer_tick, [this](int seconds_left) {
    // Ticks at 5, 4, 3, 2 and 1, but not at 0.
    if (seconds_left >= 1 && seconds_left <= LAST_SECONDS) _sound.play_tick();
  });
  listen(rules.turn_timed_out, [this](Seat) { _sound.play_bungee(); });
  listen(rules.participant_eliminated, [this](Seat, EliminationReason why) {
    if (why == EliminationReason::QUEDA_ABISMO) _sound.play_bungee();
  });
  listen(rules.bungee_guard_rescued, [this](Seat) { _sound.play_teleport(); });
  listen(match.bungee_fall, [this](Seat, Vec) { _sound.play_bungee(); });
  listen(match.flow.shot_fired, [this](const Volley& shot) {
    _sound.play_shoot(_match.combatants[shot.shooter].is_bot ? BOT_PITCH : 1);
  });
  listen(match.shots.blasted, [this](const ProjectileBase&, const Blast&) { _sound.play_explosion(); });
}

void BattleSounds::watch(const VehicleBase& mobile) {
  listen(mobile.healed, [this](double) { _sound.play_heal(); });
  listen(mobile.tag_mobile_swapped, [this](MobileId, MobileId) { _sound.play_teleport(); });
  listen(mobile.teleported, [this](Vec) { _sound.play_teleport(); });
  listen(mobile.soul_ascended, [this](Vec, bool) { _sound.play_pilot_death(); });
}

void BattleSounds::feel(const VehicleBase& own) {
  listen(own.hit, [this](const Hit& hit) {
    if (hit.health_lost >= HARD_HIT) _sound.trigger_haptic(PULSE_MS);
  });
  listen(_match.shots.blasted, [this, &own](const ProjectileBase& shot, const Blast&) {
    // A radius of 100 is felt up to 185 away. One of 50 would give 92.5, so the least distance of
    // 135 holds.
    const double reach = std::max(FELT_WITHIN, FELT_RADII * shot.setup().explosion_radius);
    if (own.is_alive() && (own.place() - shot.position()).length() <= reach) _sound.trigger_haptic(PULSE_MS);
  });
  listen(_match.flow.shot_fired, [this, &own](const Volley& shot) {
    if (shot.shooter == own.seat() && shot.weapon == WeaponType::SS) _sound.trigger_haptic(PULSE_MS);
  });
}

void BattleSounds::begin_turn() {
  _turn_sound_at = now(REAL);
  _sound.play_turn_start();
}

// Only if the dial shows a difference, and not for the match's first wind.
void BattleSounds::tell_new_wind() {
  const Vec wind = _match.field.effective_wind();
  // Every wind is kept for the next comparison, also one that isn't told. Several small changes in
  // a row are thus each measured from the one before, not added up.
  const std::optional<Vec> before = std::exchange(_last_wind, wind);
  if (!before || wind == *before || _match.now() == 0) return;
  const auto strength = [&](Vec it) {
    return compute_display_wind_value(it, _match.rules.wind().max_wind());
  };
  // The remainder takes the short way round: from 179° to -179° it's 2°, not 358°, and so below
  // the 3° that are told.
  const double turned = std::abs(std::remainder(wind.angle() - before->angle(), 2 * PI));
  // A wind that is almost still has no direction worth comparing.
  const bool is_turned = strength(wind) > 0 && before->length() > 0.5 && turned >= LEAST_TURN;
  if (strength(wind) != strength(*before) || is_turned) tell_wind();
}

void BattleSounds::tell_wind() {
  const Vec wind = _match.field.effective_wind();
  _wind_sound_at = now(REAL);
  // The signal goes out at once, even if the sound waits.
  wind_told();
  // Wind blowing to the right has a cosine of 1 and is held to 0.85, so that neither side falls
  // silent; a near calm sounds from the middle.
  const double pan = wind.length() > 0.5 ? std::clamp<double>(std::cos(wind.angle()), -0.85, 0.85) : 0;
  const bool waits = now(REAL) - _turn_sound_at < TURN_SOUND;
  after(waits ? WIND_WAITS : 0, [this, pan] { _sound.play_wind_change(pan); }, REAL);
}
