/*
 * Shows the player twice, alone on the left podium and in his mobile on the right, both dressed by
 * the same function. The stage stores neither outfit nor mobile: it asks that function and the
 * game's profile, and the arrows change the profile itself. The pilot alone is put together from
 * layers, so that his back item can sway while his body breathes.
 */
#include "shop/fitting_stage.h"

#include "avatar/item_motion.h"
#include "kit/backdrops.h"
#include "kit/buttons.h"

namespace {

constexpr double FOOT = 24;  // how high the middle of a podium's disc lies above its edge
constexpr double NAME_PLATE = 48;
constexpr double PILOT_FOOT = 0.93;  // how far down he ends in his picture

}  // namespace

Part DressedPilot::picture() {
  if (!_rider) return {};
  const AvatarLoadout& worn = _rider->worn;
  const bool is_legendary = Cosmetics::has_legendary_item(worn);
  // A missing image draws nothing. An item with a motion of its own draws through that material,
  // any other at the plain place.
  const auto layer = [&](const SharedImage& image, AvatarItemId item, Place place) {
    if (!image) return Part();
    const auto moves = ItemMotion::create_item_physics_material(item, is_legendary);
    return part(Picture{.image = image}, moves ? moves->on(place) : place);
  };
  // Decides the front picture, too: the one without the back item is right only if this layer is
  // there. Otherwise the composed picture is used alone.
  const SharedImage behind = _avatars.get_pilot_back_only_texture(worn);
  // One sway takes 2π / 3.8, about 1.65 seconds. The rate must equal the `BackSway` speed below,
  // or the two figures fall out of step.
  const double time = now(), flap = 3.8 * time;
  Place pilot = {.least = 1, .across = WHOLE, .down = WHOLE}, back = pilot;
  pilot.scale = 1 + 0.016 * std::sin(2.5 * time);
  back.turn = 0.055 * std::sin(flap);
  back.scale = {1 + 0.035 * std::sin(flap + 0.6), 1 + 0.02 * std::cos(flap)};
  back.pivot = {0.45, 0.5};
  return part(
      {},
      layer(behind, worn.back, back),
      layer(
          behind ? _avatars.get_pilot_foreground_without_back_texture(worn)
                 : _avatars.get_composed_pilot_preview_texture(worn),
          worn.head,
          pilot));
}

// `worn` is copied for both figures. Moving it into the first would leave the second without a
// function.
FittingStage::FittingStage(const Services& services, std::function<AvatarLoadout()> worn)
    : _services(services),
      _pilot(services.avatars, worn),
      _mobile(
          services.avatars,
          [this, worn] { return PilotInMobile::Rider{_services.game.profile().selected_character, worn()}; },
          BackSway{.speed = 3.8}) {}  // in step with the pilot beside it

void FittingStage::turn(int by) {
  _services.game.select_character(_services.game.profile().selected_character.next(by));
}

Part FittingStage::picture() {
  // For a room of 600 by 448, `left` is 282, `high` 400 and `ground` 376. The pilot's side is
  // min(338.4, 404.3) = 338.4, so his picture reaches 28.2 beyond his half on either side.
  const Vec room = size();
  const double left = room.x * 0.47, right = room.x - left, high = room.y - NAME_PLATE;
  const double ground = high - FOOT;                               // on which both stand
  const double pilot = std::min(left * 1.2, ground / PILOT_FOOT);  // his picture's sides
  // One scale for both directions keeps the mobile's proportions; the tighter of width and height
  // decides.
  const double scale = std::min(right * 1.04 / PilotInMobile::SIZE.x, ground / PilotInMobile::GROUND);
  const Vec mobile = PilotInMobile::SIZE * scale;
  const double mobile_left = left + (right - mobile.x) / 2,
               mobile_top = ground - PilotInMobile::GROUND * scale;
  const auto arrow = [this](Icon::Kind way, const char* hint, int by) {
    return part({}, tip(hint), icon_button(BLUE, way, [this, by] { turn(by); }));
  };
  // The podiums come first, to lie under the figures, and the pilot comes after the mobile because
  // his picture may reach into its half.
  return part(
      Wall{},
      {},
      part(Podium{0x38bdf8}, exactly({0, 0, left, high})),
      part(Podium{0xfacc15}, exactly({left, 0, right, high})),
      part(exactly({mobile_left, mobile_top, mobile.x, mobile.y}), _mobile),
      part(exactly({(left - pilot) / 2, ground - pilot * PILOT_FOOT, pilot, pilot}), _pilot),
      part(
          {.least = {right + 56, NAME_PLATE},
           .across = END,
           .down = END,
           .lay = ROW,
           .gap = 4,
           .inside = {0, 0, 6, 4}},
          arrow(Icon::LEFT, "Mobile Anterior", -1),
          part(
              Plate{.rim = 0xffc94a, .body = 0x1c2c6c, .border = 0x4a78d8},
              {.least = {0, 40}, .share = 1, .down = CENTRE, .inside = {8, 4, 8, 6}},
              Shrinking{caption(_services.game.profile().selected_character->name, 15)}),
          arrow(Icon::RIGHT, "Próximo Mobile", 1)));
}
