/*
 * Draws a short banner for a special shot, which rushes in from the left, drifts a little, and
 * leaves to the right as it fades. show() keeps the shot and the moment it began; picture() works
 * out place and opacity from the time since then. After LASTS the picture is empty, so nobody has
 * to take the banner down.
 */
#include "battle/effects/special_cut_in.h"

#include "kit/captions.h"
#include "kit/icons.h"
#include "kit/pilots.h"

namespace {

// Counted from show(). picture() divides by COMES and by the gaps between these times, so they
// must stay in rising order and apart.
constexpr Seconds COMES = 0.1, LEAVES_AT = 0.42, LASTS = 0.55;
constexpr Vec SIZE = {780, 94};
constexpr float FACE = 132, SLANT = 26;

struct SideLook {
  Surface surface;
  Plate frame;  // of the portrait
  Colour header, streaks;
};
const SideLook
    FRIENDS = {{0x14489c, 0x0a1f4d, 0x071330, 0xfacc15}, {0xfde047, 0x0c3f8f, 0x38bdf8}, 0x9be2ff, 0x5cd6ff},
    FOES = {{0x9f1239, 0x4c0519, 0x2a0410, 0xfb7185}, {0xfda4af, 0x7a0f2b, 0xf43f5e}, 0xffc2cb, 0xff7d96};

struct Slash {  // a plate that leans forwards
  Surface surface;
  void paint(Painter p) const {
    const Vec size = p.size();
    // Corners run from the top left round to the bottom left, the top edge shifted right by SLANT.
    // An inset of 6 brings the top and bottom in by 6 and the sides by 7.2.
    const auto plate = [&](float inset) {
      const float low = size.y - inset, in = inset * 1.2f;
      return std::vector<Vec>{
          {SLANT + in, inset}, {size.x - in, inset}, {size.x - SLANT - in, low}, {in, low}};
    };
    // Painted from back to front: shadow, lip, rim, face. Each inset is 3 more than the last,
    // which leaves a thin edge of the plate beneath.
    p.at({0, 6}).fill(plate(0), {BLACK, 0.45});
    p.fill(plate(0), surface.lip);
    p.fill(plate(3), surface.rim);
    p.fill(plate(6), {surface.top, surface.bottom});
  }
};

struct Streaks {  // of air that rush past the portrait
  Colour colour;
  void paint(Painter p) const {
    for (int i = 0; i < 9; ++i) {
      // Remainders scatter the streaks without chance, so they keep their pattern from frame to
      // frame. Streak 3 starts at 573 % 420 = 153 and is 130 + 111 % 90 = 151 long.
      const Vec from = {(i * 191) % 420, 12 + i * (p.size().y - 24) / 8},
                to = from + Vec(130 + i * 37 % 90, 0);
      const Colour light = i % 2 ? colour : Colour(0xffe07a);
      p.line(
          {from, to},
          {.width = i % 3 ? 1.5 : 3, .colours = {light.faded(0), light.faded(0.5), light.faded(0)}});
    }
  }
};

}  // namespace

// The clock restarts with each shot, so one that replaces another comes in from the left again.
void SpecialCutIn::show(Shot shot) {
  _shot = std::move(shot);
  _since = now(REAL);
}

bool SpecialCutIn::is_showing() const {
  return _since >= 0 && now(REAL) - _since < LASTS;
}

Part SpecialCutIn::picture() {
  if (!is_showing()) return {};
  const Seconds age = now(REAL) - _since;
  // Both must stay within 0 to 1, as pow() below has no real result for a negative base with these
  // exponents.
  const double came = straight(age / COMES), left = straight((age - LEAVES_AT) / (LASTS - LEAVES_AT));
  const double drift = 10 * straight((age - COMES) / (LEAVES_AT - COMES));
  // It starts at -310 and slows as it arrives: at 0.05 s `came` is 0.5 and x is already about -43.
  // At the end it's at 10 + 250 = 260.
  const double x = drift - 310 * std::pow(1 - came, 1 / 0.35) + 250 * std::pow(left, 2.2);
  const SideLook& side = _shot.is_friends ? FRIENDS : FOES;
  // Without a known damage a word takes the number's place, so "0 DANO" is never shown.
  const std::string promise = _shot.damage > 0 ? format_text("{} DANO", _shot.damage) : "OVERDRIVE";
  // The text begins at 26 + 132 + 26 = 184, clear of the portrait, which ends at 168. The portrait
  // is 132 high on a banner of 94, so it stands out by 19 above and below.
  return part(
      {.at = {x, 0}, .least = SIZE, .across = CENTRE, .down = BEGIN, .alpha = came * (1 - left)},
      Slash{side.surface},
      part(Streaks{side.streaks}, {.at = {100 + 540 * age, 0}}),
      part(
          {.lay = ROW, .gap = 14, .inside = {SLANT + FACE + 26, 0, SLANT + 14, 0}},
          part(
              {.share = 1, .lay = COLUMN, .gap = -2, .pack = CENTRE},
              yielding(
                  caption_from_left("TIRO ESPECIAL • SS  ▸  " + upper_case(_shot.shooter), 15, side.header)),
              Shrinking{caption_from_left(upper_case(_shot.weapon), 31, 0xffe55c)}),
          part(
              Slot{.top = side.surface.lip, .bottom = side.surface.lip, .border = 0xfde047},
              {.down = CENTRE, .lay = COLUMN, .inside = {12, 5, 12, 8}},
              caption("PODER SS", 13, 0xfef08a),
              caption(promise, 18))),
      part(
          {.at = {SLANT + 10 + FACE / 2, SIZE.y / 2}, .across = BEGIN, .down = BEGIN, .lay = POINT},
          part(
              side.frame,
              {.least = FACE, .inside = 6},
              part(
                  Picture{.region = PilotComposer::HEAD, .image = _shot.pilot},
                  {.least = 1, .across = WHOLE, .down = WHOLE}))));
}
