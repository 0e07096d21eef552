/*
 * Turns what happens to shots into short-lived marks and draws them. The constructor listens to
 * the projectiles' events, and a task adds motes behind burrowing shots frame by frame; both end
 * in add, which stamps a mark with its time and number. From then on a mark's looks follow from
 * its age alone, so nothing has to move it. The light pillar of a special shot is worked out
 * separately, from its setup and blast, and leaves no mark.
 */
#include "projectiles/shot_marks.h"

#include "projectiles/shot_looks.h"
#include "world/passing.h"

namespace {

// Marks are kept this long, so no growth or sparks may last longer: the longest here are 0.7 for a
// mote's growth and 0.75 for a special shot's sparks.
constexpr Seconds LONGEST = 0.8;
constexpr int IN_ROCK = -16, ABOVE = 2;  // before the island, and behind the shot
constexpr double MOTES_APART = 18;
constexpr Seconds SALVO = 0.5;
constexpr Colour GYRO = 0xef4444, CHRONO = 0xfbbf24, PRISM = 0x67e8f9, TELEPORT = 0xbf80ff, HEALS = 0x00e676;

// For these the wide ring closes in rather than spreading.
bool implodes(ShotEffect effect) {
  return effect == ShotEffect::BLACK_HOLE || effect == ShotEffect::COSMIC_PORTAL ||
         effect == ShotEffect::SUB_ABYSS_ECLIPSE;
}

// The sparks fly once and to all sides. Since y grows downwards, a positive pull makes them fall;
// the heal pot gives -120, and its sparks rise.
Particles burst(int amount, Seconds life, Vec speed, double falls, Colour colour, Vec size = {6, 12}) {
  return {
      .amount = amount,
      .life = life,
      .burst = 0.95,
      .again = false,
      .pull = {0, falls},
      .spread = PI,
      .speed = speed,
      .size = size,
      .colours = {WHITE, colour, colour.faded(0)},
      .picture = puff()};
}

Particles upwards(Particles it, double spread) {
  it.direction = -PI / 2, it.spread = spread;
  return it;
}

}  // namespace

ShotMarks::ShotMarks(const Projectiles& shots) : _shots(shots) {
  listen(shots.blasted, [this](const ProjectileBase& shot, const Blast& it) { mark_blast(shot, it); });
  listen(shots.entered_rock, [this](const ProjectileBase& shot) { add_mote(shot, true); });
  // Only a way out through a cliff is marked here. Where a shot blasts while it burrows,
  // mark_blast raises the geyser.
  listen(shots.left_rock, [this](const ProjectileBase& shot, bool through_cliff) {
    if (through_cliff) raise_geyser(shot, true);
  });
  listen(shots.became_unstable, [this](const ProjectileBase& shot) {
    add({.at = shot.position(), .sparks = burst(14, 0.3, {65, 155}, 260, GYRO)});
  });
  listen(shots.chrono_paused, [this](const ProjectileBase& shot) {
    add(
        {.at = shot.position(),
         .growth = {0.28, 0.28, 0.7, 1.4, straight},
         .figure = WHITE_RING,
         .tint = CHRONO});
  });
  listen(shots.split, [this](const ProjectileBase& shot) {
    add({.at = shot.position(), .growth = {0.24, 0.24, 0.85, 1.9, quad_out}, .glow = {40, PRISM}});
  });
  // Other ends are passed over, as hits get their marks from the blasts.
  listen(shots.ended, [this](const ProjectileBase& shot, ShotEnd how) {
    if (how != ShotEnd::TELEPORTED) return;
    add({.at = shot.position(), .growth = {0.35, 0.2, 0.1, 1.5, elastic_out}, .glow = {70, TELEPORT}});
    add(
        {.at = shot.position(),
         .growth = {0.35, 0.3, 0.5, 2.6, quad_out},
         .figure = WHITE_RING,
         .tint = TELEPORT});
  });
  listen(shots.bonus, [this](const ProjectileBase&, const ShotBonus& it) {
    if (it.kind != ShotBonus::HEAL_POT) return;
    add(
        {.at = it.place + Vec(0, -24),
         .growth = {0.42, 0.42, 0.8, 2.2, quad_out},
         .figure = WHITE_RING,
         .sparks = burst(32, 0.6, {65, 185}, -120, HEALS),
         .tint = HEALS});
  });
  _digging = follow_diggers();
}

// Time and number are set here, so callers leave them out. The number tells apart marks that are
// otherwise alike.
void ShotMarks::add(Mark it) {
  it.since = now();
  it.number = ++_count;
  pass_by(_marks, std::move(it), LONGEST);
}

void ShotMarks::mark_blast(const ProjectileBase& shot, const Blast& blast) {
  const ShotSetup& it = shot.setup();
  if (shot.is_burrowing()) raise_geyser(shot, false);
  add(
      {.at = shot.position(),
       .growth = {0.52, 0.34, 0.35, 1.4, back_out},
       .figure = mark_of(it.effect),
       .order = ABOVE});
  // A special shot that bounces leaves its usual mark each time, but the cataclysm waits for a
  // blast that is no bounce.
  if (it.is_ss_special() && !blast.is_bounce) mark_special(shot);
}

// What only a special shot does where it ends. Of a salvo, each has its rings, and the first one the light.
void ShotMarks::mark_special(const ProjectileBase& shot) {
  const Vec at = shot.position();
  const ShotEffect effect = shot.setup().effect;
  const Colour own = colour_of(effect), second = look_of(effect).second;
  // The time is renewed by each special shot, so the pause is measured from the one before and not
  // from the first. With hits at 0, 0.3 and 0.6 only the first gets the light and 54 sparks; the
  // others get 18. The starting value of -1 makes the very first count even at time 0.
  const bool is_first = now() - std::exchange(_special_at, now()) > SALVO;
  add(
      {.at = at,
       .growth = {0.45, 0.45, 1, 3.8, cubic_out},
       .figure = WHITE_RING,
       .tint = own,
       .order = ABOVE});
  // Closing in, the ring shrinks from 3.6 to 0.28 of its size; otherwise it spreads from 1 to 4.6.
  const Growth wide =
      implodes(effect) ? Growth{0.45, 0.44, 3.6, 0.28, cubic_in} : Growth{0.45, 0.45, 1, 4.6, cubic_out};
  add({.at = at, .growth = wide, .figure = WIDE_WHITE_RING, .tint = second, .order = ABOVE});
  add(
      {.at = at,
       .sparks = burst(is_first ? 54 : 18, 0.75, {140, 380}, 320, second.mixed(own, 0.45), {7, 15}),
       .order = ABOVE});
  if (is_first)
    add({.at = at, .growth = {0.55, 0.55, 1, 1, straight}, .glow = {166, {own.mixed(second, 0.35), 0.7}}});
}

void ShotMarks::raise_geyser(const ProjectileBase& shot, bool is_breach) {
  const Digging digging = digging_of(shot.setup().effect);
  // Both factors apply to a special shot that breaks out: 1.47 * 0.7 is about 1.03. A breach is
  // also turned to the flight, where a shot going straight up has an angle of -PI / 2 and so a
  // turn of 0. Under a blast the geyser stands upright.
  const double size = (shot.setup().is_ss_special() ? 1.47 : 1) * (is_breach ? 0.7 : 1);
  add(
      {.at = shot.position(),
       .growth = {0.46, 0.22, Vec(0.45, 0.2) * size, Vec(1.18, 1.15) * size, back_out},
       .figure = digging.geyser,
       .sparks = is_breach ? burst(14, 0.4, {80, 200}, 340, digging.sparks) : Particles{.amount = 0},
       .turn = is_breach ? shot.velocity().angle() + PI / 2 : 0,
       .order = ABOVE});
}

void ShotMarks::add_mote(const ProjectileBase& shot, bool is_entry) {
  const Digging digging = digging_of(shot.setup().effect);
  const double size = is_entry ? 1.5 : 1;
  // The test below goes by the order of the enum: it takes in THORN_SEED and what stands between
  // it and SHADOW_BOLT. An effect put in between would grow sprouts too.
  const ShotEffect effect = shot.setup().effect;
  // The biologist's are sprouts, which grow upwards.
  const bool is_sprout = effect >= ShotEffect::THORN_SEED && effect < ShotEffect::SHADOW_BOLT;
  add(
      {.at = shot.position(),
       .growth = {0.7, 0.4, size, 1.5 * size, quad_out},
       .figure = digging.mote,
       .sparks =
           is_entry ? upwards(burst(12, 0.3, {50, 125}, 340, digging.sparks), 1.26) : Particles{.amount = 0},
       .turn = is_sprout ? 0 : shot.velocity().angle(),
       .order = IN_ROCK,
       .is_mote = true});
}

// A mote is added only where none lies within 18 of the shot, which spaces them along its way
// whatever the frame rate, though a fast shot gets at most one a frame. The mote of the entry
// counts as well, and so do those of other shots nearby.
Task ShotMarks::follow_diggers() {
  for (;; co_await next_frame())
    for (const auto& shot : _shots.all()) {
      const auto near = [&](const Mark& it) {
        return it.is_mote && (it.at - shot->position()).length() < MOTES_APART;
      };
      if (shot->is_burrowing() && !shot->has_ended() && std::ranges::none_of(_marks, near))
        add_mote(*shot, false);
    }
}

Part ShotMarks::picture() {
  return part({.lay = POINT}, each(_marks, [this](const Mark& it) { return mark(it); }));
}

// Sparks hang beside the growing part, not in it, so they are neither scaled nor faded and may
// outlast the figure. A blast's mark grows for 0.34 seconds, then keeps its size while it fades
// until 0.52. Past that, alpha is set to 0, since the formula would go below it.
Part ShotMarks::mark(const Mark& it) const {
  const Growth& growth = it.growth;
  const Seconds age = now() - it.since;
  const bool grows = age < growth.lasts;
  return part(
      {.at = it.at, .lay = POINT, .visible = age < LONGEST, .order = it.order},
      who(it.number),
      part(
          {.lay = POINT,
           .visible = grows,
           .turn = it.turn,
           .alpha = grows ? 1 - cubic_in(age / growth.lasts) : 0,
           .scale =
               grows ? growth.from + (growth.to - growth.from) * growth.course(age / growth.grows) : Vec(1),
           .tint = it.tint},
          it.glow.reach.x > 0 ? Part(it.glow) : Part(),
          it.figure ? Part(*it.figure) : Part()),
      it.sparks.amount > 0 ? Part(it.sparks) : Part());
}

std::optional<LightPillar> pillar_of(const ShotSetup& it, const Blast& blast) {
  if (!it.is_ss_special() || blast.is_bounce) return {};
  constexpr Colour WARM[] = {0xff9900, 0xffee55}, COLD[] = {0x0088ff, 0x66ddff};
  std::vector<Colour> colours;
  // A colour is left out if its channels, from 0 to 1, differ by less than 0.3 in sum from one
  // already there. After 0x66ddff, 0x67e8f9 differs by 18 / 255, about 0.07, and is dropped.
  // Earlier colours win, so those of the sky pillar come first.
  const auto add = [&](Colour colour) {
    const auto like = [colour](Colour other) {
      return std::abs(colour.r - other.r) + std::abs(colour.g - other.g) + std::abs(colour.b - other.b) < 0.3;
    };
    if (std::ranges::none_of(colours, like)) colours.push_back(colour);
  };
  if (blast.has_sky_pillar)
    for (const Colour colour : it.damage_type == DamageType::LASER ? WARM : COLD) add(colour);
  add(colour_of(it.effect)), add(look_of(it.effect).second);
  if (it.effect == ShotEffect::PRISM_BLAST) add(0x67e8f9);
  if (it.effect == ShotEffect::ELYSAR_STRIKE) add(0xfef08a);
  // The column widens with the colours that were kept: four of them make it 110 + 56 = 166.
  return LightPillar{
      .colours = colours,
      .width = 110 + 14.0 * double(colours.size()),
      .height = blast.has_sky_pillar ? 0 : 560.0};
}
