// What the camera looks at when something happens.
#include "battle/battle_arena.h"

namespace {

constexpr double SS_LAUNCH_SHAKE = 9, SS_SHAKE = 26, DIRECT_SHAKE = 18, SHAKE = 12;
constexpr double HEAVY_DAMAGE = 280, HEAVY_RADIUS = 65;
constexpr double GREAT_HIT = 180, GREAT_TURN = 220;
constexpr Seconds EVERYONE = 0.8, SEEN_DYING = 1.05, LOOKS_UP = 0.35, SEEN_BACK = 1.1;
constexpr double LOOKS_AHEAD = 20;      // ticks, to where a shot flies
constexpr double LEAVES_SHOOTER = 700;  // from there on, the view looks fully ahead of the shot
constexpr Seconds BONUS_BANNER = 2.5;
constexpr float NUMBERS_ROOM = 30, BANNER_ROOM = 105, KILL_ROOM = 45;
constexpr Seconds STRIKES_AFTER = 1;
constexpr float SPARES = 150;
constexpr float LOWEST_SIGHT = 560, BESIDE = 120;
constexpr Colour RETURNS[][2] = {{0x38d9ff, 0xa5f3fc}, {0xffbf2e, 0xfef08a}};

// The island's ground stays in sight, even if a shot burrows, falls or leaves it.
Vec with_ground(Vec place) {
  return {
      std::clamp<double>(place.x, ISLAND_SOLID_LEFT_X - BESIDE, ISLAND_SOLID_RIGHT_X + BESIDE),
      std::min(place.y, LOWEST_SIGHT)};
}

}  // namespace

std::optional<Vec> BattleArena::place_of_shot(int id) const {
  for (const auto& shot : _match->shots.all()) {
    if (shot->id() < id || shot->has_ended() || shot->is_resting_heal_pot()) continue;
    const Vec place = _shots->place(*shot), way = shot->position() - shot->previous_position();
    const double gone = (place - _match->mobiles[shot->setup().shooter]->place()).length();
    return with_ground(place + way * (LOOKS_AHEAD * straight(gone / LEAVES_SHOOTER)));
  }
  return {};
}

CameraTarget BattleArena::whose_turn() const {
  return [this]() -> std::optional<Vec> {
    if (_returning) return _match->mobiles[*_returning]->place() + CHEST - Vec(0, NUMBERS_ROOM);
    const std::optional<Seat> seat = _match->rules.current_player();
    return seat ? sight_of(*seat)() : std::nullopt;
  };
}

CameraTarget BattleArena::sight_of(Seat seat) const {
  return [this, seat]() -> std::optional<Vec> {
    const std::optional<Vec> place = _fighters->place(seat);
    return place ? std::optional(below_texts(*place + CHEST)) : std::nullopt;
  };
}

// Does nothing if the view is there already, or follows a shot.
void BattleArena::look_home(Seat seat) {
  const bool looks_elsewhere = std::exchange(_returning, {}) || _camera->is_manually_panned();
  if (_camera->is_tracking_projectile() || !looks_elsewhere) return;
  _camera->recentre(sight_of(seat));
  _camera->hand_back_to(sight_of(seat));
}

void BattleArena::tell(Seat seat, const std::string& text, Colour colour) {
  constexpr double ABOVE = 160;
  _popups->tell(text, seat, ABOVE, colour);
}

Vec BattleArena::below_texts(Vec place) const {
  const bool is_below_banner = _kills->is_telling() || now(REAL) - _bonus_banner_at < BONUS_BANNER;
  return place - Vec(0, is_below_banner ? BANNER_ROOM : NUMBERS_ROOM);
}
// The same for damage, which is also shown below the banner of a kill.
Vec BattleArena::below_numbers(Vec impact) const {
  return below_texts(impact) - Vec(0, _kills->is_telling() ? KILL_ROOM : 0);
}

// A match opens with a view of the whole island.
Task BattleArena::show_everyone() {
  _camera->set_panoramic_overview(true);
  co_await seconds(EVERYONE, REAL);
  if (!_camera->is_in_panoramic_overview()) co_return;  // a shot or the player has moved it
  _camera->clear_manual_pan_lock();
  _camera->hand_back_to(whose_turn());
}

void BattleArena::follow_turn() {
  _turn_damage = 0;
  _thor->follow_orbit();
  _camera->clear_manual_pan_lock();
  if (!_returning) _camera->hand_back_to(whose_turn());
  if (_match->weather.get_current_phase() == WeatherPhase::LIGHTNING) strike_lightning();
}

// Only for the eye: it strikes in sight and away from mobiles, and elsewhere on each device.
Task BattleArena::strike_lightning() {
  co_await seconds(STRIKES_AFTER);
  const Camera view = _camera->view();
  for (int tries = 0; tries < 20; ++tries) {
    const double x = view.centre.x + _services.random.between(-0.45, 0.45) * size().x / view.zoom;
    const Vec at = {x, _match->field.columns().get_surface_y_at(x)};
    const auto is_close = [at](const VehicleBase& it) { return (it.place() - at).length() < SPARES; };
    if (!is_ground(at.y) || std::ranges::any_of(_match->mobiles, is_close)) continue;
    _strikes->strike_lightning(at);
    co_return;
  }
}

void BattleArena::follow_shot(const ProjectileBase& shot) {
  _shots->start_from(shot, _fighters->muzzle(shot.setup().shooter));
  if (_is_ending || _camera->is_tracking_projectile()) return;
  if (shot.setup().is_ss_special()) _camera->add_shake(SS_LAUNCH_SHAKE);
  _camera->track_projectile([this, id = shot.id()] { return place_of_shot(id); });
}

void BattleArena::show_blast(const ProjectileBase& shot, const Blast& blast) {
  const ShotSetup& it = shot.setup();
  const Vec at = shot.position(), sight = with_ground(at);
  if (const auto pillar = pillar_of(it, blast)) _strikes->spawn_celestial_sky_pillar(at, *pillar);
  if (blast.is_bounce || _is_ending) return;
  const bool is_heavy = it.is_ss_special() || blast.is_direct || it.damage >= HEAVY_DAMAGE ||
                        it.explosion_radius >= HEAVY_RADIUS;
  _camera->add_shake(it.is_ss_special() ? SS_SHAKE : blast.is_direct ? DIRECT_SHAKE : SHAKE);
  _camera->trigger_cinematic_impact(below_numbers(sight), is_heavy);
  if (place_of_shot(0))  // other shots of the salvo still fly
    _camera->track_projectile([this] { return place_of_shot(0); });
  else  // stays at the damage until the next turn
    _camera->hand_back_to([this, sight] { return std::optional(below_numbers(sight)); });
}

void BattleArena::show_arrival(const VehicleBase& it) {
  const auto& [outer, inner] = RETURNS[size_t(it.team())];
  _strikes->spawn_celestial_sky_pillar(it.place(), {.colours = {outer, inner}});
}

// The view stays at the death first, then shows the return, and only then the next turn. Shots go first.
Task BattleArena::show_return(Seat seat) {
  _returning = seat;
  co_await seconds(SEEN_DYING, REAL);
  if (_returning == seat && (_is_ending || _camera->is_tracking_projectile())) _returning.reset();
  if (_returning == seat) _camera->hand_back_to(whose_turn());
  co_await seconds(LOOKS_UP, REAL);
  const VehicleBase& mobile = *_match->mobiles[seat];
  if (mobile.is_alive()) {
    show_arrival(mobile);
    _popups->tell_return(seat);
    _services.sound.play_teleport();
    co_await seconds(SEEN_BACK, REAL);
  }
  if (_returning == seat) _returning.reset();
}

void BattleArena::praise_hit(const Ledger::Damage& it) {
  if (!it.attacker) return;
  const double damage = it.hit.shield_lost + it.hit.health_lost;
  _turn_damage += damage;
  if (damage >= GREAT_HIT || _turn_damage >= GREAT_TURN) _fighters->cheer(*it.attacker);
}

void BattleArena::tell_special(const Volley& shot) {
  if (!shot.is_ss_special()) return;
  const WeaponDefinition& weapon = shot.mobile->weapon(WeaponType::SS);
  const Seat friends = _match->setup.local_seat.value_or(Seat{0});
  _kills->make_way();
  _cut_in->show(
      {.pilot = _fighters->portrait(shot.shooter),
       .shooter = name(shot.shooter),
       .weapon = weapon.weapon_name,
       .damage = int(std::round(weapon.damage)),
       .is_friends = !_match->field.are_opponents(shot.shooter, friends)});
}

void BattleArena::tell_kill(const Ledger::Kill& kill) {
  if (kill.is_last_life) _killer = kill.killer;
  _fighters->celebrate(kill.killer);
  _kills->tell(
      {.by = kill.killer,
       .killer = name(kill.killer),
       .victim = name(kill.victim),
       .in_shot = kill.kills_in_shot});
}
