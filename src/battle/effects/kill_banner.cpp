/*
 * Draws the banner for the latest kill and has it announced. tell() keeps one kill and one time
 * stamp, and a new kill replaces both, so nothing queues. From the age of that stamp picture()
 * derives flash, shockwave, pop and fade anew; the painted parts hold no state beyond kills and
 * age. The number of kills with the same shot picks a tier through look_of(), which sets the
 * colours, the width, the ornament and the title.
 */
#include "battle/effects/kill_banner.h"

#include "battle/effects/kill_tiers.h"
#include "kit/captions.h"
#include "kit/light.h"
#include "world/edge_light.h"

namespace {

constexpr Seconds ENTRY = 0.26, FADE_FROM = 3.36, LIFE = 3.8;
constexpr Seconds SHOCKWAVE = 0.45, FLASH = 0.38;
constexpr Seconds SAME_SHOUT = 0.12;  // for so long, the voice doesn't repeat itself
constexpr Vec FLASH_REACH = {56, 42};
constexpr float BELOW_TOP = 62;

constexpr Colour GOLD = 0xfde047;

// Scale of the plate: it grows from 0.24 to 1.15 in 0.14 s, settles to 1 at ENTRY, then breathes
// by 0.015. The pieces meet as long as 0.14 + 0.12 equals ENTRY, so change these together.
float pop(Seconds age) {
  if (age < 0.14) return 0.24 + 0.91 * (1 - std::pow(1 - age / 0.14, 2.5));
  if (age < ENTRY) return 1.15 - 0.15 * sine_out((age - 0.14) / 0.12);
  return 1 + 0.015 * std::sin(5 * (age - ENTRY));
}

struct Shockwave {
  int kills;
  Seconds age;
  // The rings widen and thin out until SHOCKWAVE; in the first tier, spread goes from 58 to about
  // 354. After that their alpha is 0, but the shine keeps its 0.2 and stays as a steady light
  // behind the plate.
  void paint(Painter p) const {
    const KillTier& tier = look_of(kills);
    const float part = straight(age / SHOCKWAVE), glow = 1 - straight(age / 0.32);
    const float spread = 58 + (tier.plate.x * 0.66 + 24) * cubic_out(part);
    const float width = 9.5 - 8.1 * part, alpha = (1 - part) * 0.86;
    const Vec reach = {tier.plate.x * 0.7 + 40 * glow, 80 + 16 * glow};
    shine_around(p, 0, reach, tier.accent.faded(0.2 + 0.4 * glow));
    p.ring(0, Vec{spread, spread * 0.21}, {.colour = tier.accent.faded(alpha), .width = width});
    p.ring(0, Vec{spread, spread * 0.21} * 0.9, {.colour = {0xffffff, alpha}, .width = width * 0.6});
  }
};

struct RaysAndSparks {
  int kills;
  Seconds age;
  void paint(Painter p) const {
    const KillTier& tier = look_of(kills);
    for (int ray = 0; ray < 14; ++ray) {
      // The integer half of ray gives seven steps from -21 to 21 degrees; odd rays are mirrored to
      // the left. Ray 5 has step -7 and points to 187 degrees.
      const double fan = (ray / 2 - 3) * 7 * PI / 180, direction = ray % 2 ? PI - fan : fan;
      const float flicker = 0.5 + 0.5 * std::sin(9.2 * age + ray * 1.7);
      p.line(
          {at_angle(direction, tier.plate.x * 0.34),
           at_angle(direction, tier.plate.x * (0.56 + 0.12 * flicker))},
          {.colour = tier.accent.faded(0.55 * flicker), .width = 3, .round = true});
    }
    const int count = 16 + 4 * tier_of(kills);
    for (int i = 0; i < count; ++i) {
      // 0.84 is multiplied in first, so the division by count isn't an integer one. Even and odd
      // sparks circle in opposite directions.
      const double speed = (0.85 + 0.84 * (i * 7 % count) / count) * (i % 2 ? 1 : -1);
      const Vec reach = {tier.plate.x * (0.5 + 0.012 * (i % 5)), 44 + 3 * (i % 4)};
      const Vec at = at_angle(i * 2.4 + speed * age, 1) * reach;
      const float twinkle = 0.5 + 0.5 * std::sin(8.4 * age + i * 2.1);
      if (i % 3 == 0)
        star(p, at, 4 + 3 * twinkle, 1.5, GOLD.faded(twinkle));
      else
        p.line(
            {at - Vec{5, 0}, at + Vec{5, 0}},
            {.colour = tier.accent.faded(twinkle), .width = 2.5, .round = true});
    }
  }
};

struct Ornament {
  int kills;
  void paint(Painter p) const { look_of(kills).ornament(p, look_of(kills).plate); }
};

// It is 50 wide, and picture() moves it so that it keeps 20 away from the plate's ends: with a
// plate of 412 it starts at -186, and its right edge stops short of 186.
struct Sheen {
  void paint(Painter p) const { p.fill({{22, -37}, {50, -37}, {28, 23}, {0, 23}}, {0xffffff, 0.16}); }
};

struct KillPlate {
  int kills;
  void paint(Painter p) const {
    const KillTier& tier = look_of(kills);
    const Rect box = {-tier.plate.x / 2, PLATE_TOP, tier.plate.x, tier.plate.y};
    p.at({0, 6}).fill(chamfered(box.grown(3), 15), {BLACK, 0.45});
    p.fill(chamfered(box.grown(3), 15), tier.border);
    p.fill(chamfered(box, 14), {tier.top, tier.bottom});
    p.line(chamfered(box.grown(-3), 12), {.colour = tier.rim, .width = 1.6, .closed = true});

    const Vec medal = {box.x + 45, box.centre().y};
    p.disc(medal, 28, {tier.bottom, BLACK});
    p.ring(medal, 27, {.colour = tier.border, .width = 3});
    tier.icon(p.at(medal));
    p.draw(
        Text{
            .text = tier.title,
            .size = tier.title_size,
            .outline = 4,
            .outline_colour = tier.bottom,
            .bold = 0.58,
            .shadow = {BLACK, {0, 3}}},
        {medal.x + 33, box.y, box.x + box.w - 16 - medal.x - 33, box.h});
  }
};

struct Chevron {  // from the killer to his victim
  void paint(Painter p) const {
    p.line({{2, 1}, {8, 7}, {2, 13}}, {.colour = GOLD, .width = 3, .round = true});
  }
};

Wrapped on_strip(std::string text, Colour colour, double widest) {
  return {caption(std::move(text), 15, colour), widest, 1};
}

}  // namespace

Part KillBanners::picture() {
  const Seconds age = now() - _told_at;
  // Rises within 0.025 s and is gone at FLASH. Since the fall begins at once as well, the peak is
  // about 0.195, not 0.22.
  const double flash = 0.22 * straight(age / 0.025) * std::pow(1 - straight(age / FLASH), 1.75);
  const double leaving = straight((age - FADE_FROM) / (LIFE - FADE_FROM));
  const int kills = _last.in_shot;
  const float width = look_of(kills).plate.x;
  if (age > LIFE) return {};
  return part(
      {},
      part(
          EdgeLight{look_of(kills).flash, FLASH_REACH},
          {.visible = age < FLASH, .order = 41, .alpha = flash}),
      part(
          {.at = _top() + Vec(0, BELOW_TOP - 6 * leaving), .lay = POINT, .order = 42, .alpha = 1 - leaving},
          Shockwave{kills, age},
          part(
              {.lay = POINT, .scale = pop(age)},
              RaysAndSparks{kills, age},
              part(Ornament{kills}, {.turn = 0.012 * std::sin(7.5 * age)}),
              KillPlate{kills},
              part(Sheen{}, {.at = {20 - width / 2 + (width - 90) * std::fmod(age, 1.47) / 1.47, 0}}),
              strip())));
}

// The dark strip under the plate: who, and what for.
Part KillBanners::strip() const {
  return part(
      Box{.fill = {0x050a16, 0.86}, .corners = 8},
      {.at = {0, 31},
       .least = {372, 29},
       .down = BEGIN,
       .lay = ROW,
       .gap = 6,
       .inside = {18, 0, 18, 0},
       .pack = CENTRE},
      on_strip(_last.killer, 0x7de4ff, 200),
      part(Chevron{}, {.least = {10, 14}, .down = CENTRE}),
      on_strip(reason(), _last.in_shot > 1 ? 0xfef08a : 0xfff5d6, 380));
}

std::string KillBanners::reason() const {
  const int kills = _last.in_shot;
  // Tiers 2 and 3 hold exactly two and three kills, so the last line has just these to tell apart.
  if (tier_of(kills) == 1) return format_text("{} Eliminado!", _last.victim);
  if (tier_of(kills) == 4) return format_text("{} ELIMINADOS NO MESMO TIRO!", kills);
  return kills == 2 ? "ABATE DUPLO NO MESMO TIRO!" : "ABATE TRIPLO NO MESMO TIRO!";
}

bool KillBanners::is_telling() const {
  return now() - _told_at <= LIFE;
}

void KillBanners::tell(Kill kill) {
  // Compares with _last, so it must come before that is overwritten. A fifth kill 0.1 s after the
  // fourth is in the same tier and stays silent, whereas a third after a second is shouted. The
  // picture starts anew in both cases.
  const bool already_shouted = kill.in_shot > 1 && kill.by == _last.by && now() - _told_at < SAME_SHOUT &&
                               tier_of(kill.in_shot) == tier_of(_last.in_shot);
  _last = std::move(kill);
  _told_at = now();
  if (!already_shouted) announced(tier_of(_last.in_shot));
}
