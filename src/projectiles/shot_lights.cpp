/*
 * Keeps a record for a flying shot, found by the shot's id, and draws warhead, embers and ribbons,
 * or a turning item, from it. After a tick, follow moves the records, lets those of gone shots
 * burn down, adds new shots and drops what has cleared. Drawing only reads the records and places
 * them between the last two ticks. A shift set by start_from is worked off in the moves that come
 * after it.
 */
#include "projectiles/shot_lights.h"

#include "engine/controls.h"
#include "kit/light.h"
#include "kit/surfaces.h"
#include "projectiles/double_death_aura.h"

namespace {

constexpr const char* FLASK = "src/assets/ui/battle_hud_modern/item_cura.png";
constexpr size_t TRAIL = 34;   // points, one a tick
constexpr int BURNS_DOWN = 2;  // points a tick
constexpr double JOINS_ITS_WAY = 10, NEAR_MOUTH = 110;
constexpr int GROWS_FOR = 12;  // ticks
constexpr double SWAYS = 4, TUMBLES = 18;
constexpr int AIR_CLEARS = ticks(0.5);

struct Pot {
  void paint(Painter p) const {
    shine_around(p, 0, 36, {0x00e676, 0.8});
    p.draw(Picture{.path = FLASK}, around(0, 38));
  }
};

struct Capsule {
  Colour light;
  void paint(Painter p) const {
    shine_around(p, 0, 38, {light.mixed(INK, 0.15), 0.85});
    shine_around(p.glowing(), 0, 24, {light, 0.6});
    p.disc(0, 13, INK);
    p.disc(0, 11, {light.mixed(WHITE, 0.3), light});
    p.arc(0, 7, 0, 1.4 * PI, {.colour = WHITE, .width = 3, .round = true});
  }
};

}  // namespace

std::vector<std::string> ShotLights::pictures(MobileId mobile) {
  std::vector<std::string> all = {FLASK};
  for (const WeaponDefinition& weapon : mobile->weapons)
    all.push_back(warhead_picture(look_of(weapon.effect).warhead));
  return all;
}

// A new record has before and at alike, so it stands still until its first move. The reference
// holds only until the list next grows or shrinks.
ShotLights::Flying& ShotLights::find(const ProjectileBase& shot) {
  const auto found = std::ranges::find(_flying, shot.id(), &Flying::shot);
  if (found != _flying.end()) return *found;
  const Vec from = shot.previous_position();
  return _flying.emplace_back(Flying{
      .shot = shot.id(), .setup = shot.setup(), .before = from, .at = from, .velocity = shot.velocity()});
}

void ShotLights::start_from(const ProjectileBase& shot, Vec mouth) {
  const Vec aside = mouth - shot.position();
  if (shot.setup().is_split_child || aside.length() > NEAR_MOUTH) return;
  Flying& it = find(shot);
  it.aside = aside;
  it.before = it.at = mouth;
  it.trail = {mouth};
}

void ShotLights::move(Flying& it, const ProjectileBase& shot) {
  // What is left of the shift is squared: where beside is 0.5, a quarter of the shift remains.
  const double beside = 1 - straight(++it.ticks_seen / JOINS_ITS_WAY);
  // This is 1 in the tick in which the shot ends. That move still brings it to its last place;
  // from the next tick on, follow burns it down.
  it.ticks_gone = shot.has_ended();
  it.setup = shot.setup();
  it.before = it.at;
  it.at = shot.position() + it.aside * (beside * beside);
  it.velocity = shot.velocity();
  it.tumbles = shot.is_aerial_unstable();
  it.rests = shot.is_resting_heal_pot();
  const bool was_below = std::exchange(it.burrows, shot.is_burrowing());
  if (it.burrows || was_below || it.rests) it.trail.clear();
  if (it.burrows || it.rests) return;
  // After a stay below ground the ribbon starts from the last place, and so has at once the two
  // points without which ribbons draws nothing.
  if (it.trail.empty()) it.trail = {it.before};
  it.trail.push_back(it.at);
  if (it.trail.size() > TRAIL) it.trail.erase(it.trail.begin());
}

// With before set to at, the shot stands still between ticks. Two points go at a time, so a full
// trail of 34 is gone after 17 ticks; min covers a trail that has fewer left.
void ShotLights::burn_down(Flying& it) {
  ++it.ticks_gone;
  it.before = it.at;
  it.trail.erase(it.trail.begin(), it.trail.begin() + std::min<long>(BURNS_DOWN, long(it.trail.size())));
}

void ShotLights::follow(double zoom) {
  // At a zoom of 0.5 shots are drawn 2.2 times as large; from 1.1 up they keep their size.
  _larger = std::max(1.0, 1.1 / zoom);
  for (Flying& it : _flying) {
    const auto shot = std::ranges::find(_shots.all(), it.shot, [](const auto& shot) { return shot->id(); });
    shot == _shots.all().end() || it.ticks_gone ? burn_down(it) : move(it, **shot);
  }
  // New shots are added after the moves, so they rest at their start for this tick. Ended ones are
  // passed over, or one that is still listed after its record was dropped would get another.
  for (const auto& shot : _shots.all())
    if (!shot->has_ended()) find(*shot);
  std::erase_if(_flying, [](const Flying& it) { return it.ticks_gone > AIR_CLEARS; });
}

Vec ShotLights::place(const ProjectileBase& shot) const {
  const auto it = std::ranges::find(_flying, shot.id(), &Flying::shot);
  return it != _flying.end() ? between(*it) : shot.position();
}

Part ShotLights::picture() {
  return part({.lay = POINT}, each(_flying, [this](const Flying& it) { return flying(it); }));
}

Part ShotLights::flying(const Flying& it) const {
  return part({.lay = POINT}, who(it.shot), it.setup.is_weapon() ? weapon(it) : item(it));
}

Part ShotLights::weapon(const Flying& it) const {
  const ShotSetup& setup = it.setup;
  // The growth is counted from the transformation: 6 ticks after it, back_out gets 6 / 12 = 0.5.
  // Mirroring goes by the launch angle, so a shot that turns back on its way doesn't flip over.
  const Warhead shot = {
      .look = &look_of(setup.effect),
      .colour = colour_of(setup.effect),
      .tier = tier_of(setup),
      .grown = setup.is_ss_special() ? back_out(double(it.ticks_seen - SS_TRANSFORMS_AFTER) / GROWS_FOR) : 0,
      .is_golden = setup.is_force_empowered,
      .is_mirrored = at_degrees(setup.launch.angle, 1).x < 0};
  const bool is_there = !it.ticks_gone;
  std::vector<Vec> trail = it.trail;
  // The newest point is put where the warhead is drawn now, or the ribbon would run ahead of it
  // between ticks. It's done in a copy, so the record keeps its true points.
  if (is_there && trail.size() > 1) trail.back() = between(it);
  return part(
      {.lay = POINT},
      ribbons(shot, std::move(trail), it.ticks_seen, _larger, now()),
      part(
          {.at = between(it), .lay = POINT, .order = 1, .scale = _larger},
          embers(shot, it.velocity, is_there),
          is_there && setup.is_double_death && !it.burrows ? double_death_aura(it.velocity, now()) : Part(),
          is_there ? part(
                         {.at = sway(it), .lay = POINT, .turn = it.tumbles ? TUMBLES * now() : 0},
                         warhead(shot, it.velocity, now()))
                   : Part()));
}

// Those that fly in waves do so only in their picture.
Vec ShotLights::sway(const Flying& it) {
  // The sway is at right angles to the flight, by up to 4. Odd and even ids swing to opposite
  // sides, so two neighbouring ids cross each other.
  const TrajStyle style = it.setup.traj_style;
  if (style != TrajStyle::HELIX_WAVE && style != TrajStyle::HELIX_CROSS) return {};
  const double aside = SWAYS * std::sin(10 * it.ticks_seen * TICK) * (it.shot % 2 ? 1 : -1);
  return at_angle(it.velocity.angle() + PI / 2, aside);
}

Part ShotLights::item(const Flying& it) const {
  if (it.ticks_gone) return {};
  const Colour light = light_of(it.setup);
  const bool is_pot = it.setup.kind == ShotKind::HEAL_POT;
  const double bobs = it.rests ? 2.5 * std::sin(3.5 * now()) : 0;
  return part(
      {.at = between(it) + Vec(0, bobs), .lay = POINT, .order = 1, .scale = it.rests ? 1 : _larger},
      Particles{
          .amount = is_pot ? 14 : 22,
          .life = 0.35,
          .spread = PI,
          .speed = {12, 32},
          .size = {7, 14},
          .colours = {WHITE, is_pot ? Colour(0xfde047) : light, light.faded(0)},
          .picture = puff()},
      is_pot ? part(Pot{}, {.lay = POINT, .turn = it.rests ? 0 : 9 * now()})
             : part(Capsule{light}, {.lay = POINT, .turn = 6 * now()}));
}
