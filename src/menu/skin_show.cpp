/*
 * Paints three pilots on cushions before a lit curtain. models() chooses their loadouts from a
 * number, the constructor keeps them for good, and each pilot fetches his own through a callback.
 * picture() places all of them by the widget's present size.
 */
#include "menu/skin_show.h"

#include "catalogue/ranks.h"
#include "catalogue/seats.h"
#include "kit/backdrops.h"
#include "kit/light.h"
#include "kit/ornaments.h"
#include "menu/art_frame.h"

namespace {

struct Curtain {  // of the stage on which they stand, in a beam of light
  Colour light;
  void paint(Painter p) const {
    const Vec size = p.size();
    p.draw(Box{.fill = {0x6d3ad6, 0x1c1152}});
    // Nine dark stripes at even distances: on a stage 900 wide they begin at 50, 150 and so on up
    // to 850.
    for (int fold = 0; fold < 9; ++fold)
      p.draw(Box{.fill = {BLACK, 0.1}}, {size.x * (fold + 0.5) / 9, 0, size.x / 28, size.y});
    const Painter glows = p.glowing();
    for (const double lamp : {0.12, 0.5, 0.88})
      shine(glows, size * Vec(lamp, -0.04), size * Vec(0.5, 0.9), size.x * 0.5, {light, 0.34}, {light, 0.05});
    shine_around(glows, size * Vec(0.5, 0.9), size * Vec(0.6, 0.2), {light, 0.55});
  }
};

struct Cushion {
  Colour colour;
  void paint(Painter p) const {
    // The top fills the whole box, and the side is the same disc moved down by half its reach, so
    // it hangs out below. In a box 40 high it's 10 lower.
    const Vec middle = p.size() * 0.5, reach = middle;
    const float thick = reach.y * 0.5f;
    p.disc(middle + Vec(0, thick), reach + Vec(3), INK);
    p.disc(middle + Vec(0, thick), reach, {colour.mixed(INK, 0.45), colour.mixed(INK, 0.7)});
    p.disc(middle, reach + Vec(1.5), INK);
    p.disc(middle, reach, {colour.mixed(WHITE, 0.5), colour});
  }
};

}  // namespace

std::array<AvatarLoadout, SkinShow::COUNT> SkinShow::models(int number) {
  std::array<AvatarLoadout, COUNT> models;
  // Neighbouring slots, counted from 1 and wrapped after SEATS: number 0 gives 1, 2 and 3. A
  // negative number would give slots below 1.
  for (int i = 0; i < COUNT; ++i)
    models[size_t(i)] = Cosmetics::get_bot_loadout_for_slot(1 + (number + i) % SEATS, Ranks::MAX_LEVEL);
  return models;
}

// The callbacks capture this and read _models, which is declared, and so made, before _pilots.
SkinShow::SkinShow(PilotAvatarComposer& avatars, int number)
    : _models(models(number)),
      _pilots{
          Own<PilotOnFoot>(avatars, [this] { return _models[0]; }),
          Own<PilotOnFoot>(avatars, [this] { return _models[1]; }),
          Own<PilotOnFoot>(avatars, [this] { return _models[2]; })} {}

Part SkinShow::picture() {
  const Vec room = size();
  const auto sits = [&](int number, Vec foot, double width) {
    // In a room of 1000 by 800 the front pilot is min(1000, 680) * 0.6 = 408 wide and about 469
    // high. His foot is at 736, so he begins at about 267.
    const double wide = std::min<double>(room.x, room.y * 0.85) * width, high = 1.15 * wide;
    const Vec at = {room.x * foot.x - wide / 2, room.y * foot.y - high};
    return part(
        exactly({at.x, at.y, wide, high}),
        scenery(part(Cushion{colour_of(Rarity(COUNT - number))}, exactly({0, 0.9 * high, wide, 0.2 * wide}))),
        _pilots[size_t(number)]);
  };
  // The front pilot comes last, to be drawn over the two behind him.
  return part(
      Curtain{0xffd6f4},
      {},
      scenery(sits(1, {0.25, 0.48}, 0.46), sits(2, {0.75, 0.48}, 0.46), sits(0, {0.5, 0.92}, 0.6)));
}
