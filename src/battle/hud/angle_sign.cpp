/*
 * Builds a sign with the present elevation in large digits and that of the last shot in small
 * ones. The frame carries the tap reaction and the tip for the whole area; the digits and the
 * camera key are laid over it without reactions of their own.
 */
#include "battle/hud/angle_sign.h"

#include "battle/hud/hud_places.h"
#include "kit/captions.h"
#include "kit/icons.h"

namespace {

struct Frame {
  std::string last;
  void paint(Painter p) const {
    p.draw(Plate{.rim = 0x36e0ff, .body = 0x14264a, .border = 0x2a6a94, .radius = 11});
    p.draw(caption_from_left("ÂNGULO", 13, 0x9ad0f8), {8, 4, 50, 16});
    Text before = caption(last, 15, 0xcfeaff);
    before.across = END;
    p.draw(before, {56, 3, p.size().x - 64, 17});
  }
};

struct CameraKey {
  bool is_away;
  void paint(Painter p) const {
    p.draw(Slab{is_away ? GOLD : BLUE, 9, 3});
    p.draw(Icon{Icon::TARGET}, around(p.size() * 0.5 - Vec(0, 1.5), 20));
  }
};

}  // namespace

Part angle_sign(Rect room, int angle, std::optional<int> last, bool is_away, Reaction<> touched) {
  // Before the first shot, two dashes stand in place of the last angle.
  return part(
      Frame{last ? format_text("LAST: {}°", *last) : "LAST: --°"},
      at(room, {.solid = true}),
      on_tap(touched),
      tip(is_away ? "Centralizar Câmera no seu Mobile" : "Ver a Ilha Inteira"),
      part(caption(format_text("{}°", angle), 31, 0xffe04e), at({6, 18, room.w - 54, 35})),
      part(CameraKey{is_away}, at({room.w - 45, 21, 38, 28})));
}
