/*
 * Draws pilots and framed portraits from composed images. A task asks frame by frame who is
 * wanted, waits until the composer has prepared him, stores him and then calls arrived(). The
 * pilots' pictures are made from what was stored, not from the latest wish, and are empty until
 * there is a first rider.
 */
#include "kit/pilots.h"

#include "avatar/item_motion.h"

constexpr Seconds COMES_IN = 0.35;
constexpr double BREATH = 1.5 / MOBILE_FRAME.y;  // how far he rises, in parts of the picture's height
constexpr double BREATHS = 2.4;                  // radians a second

static Part layer(const SharedImage& image, const Place& place) {
  return image ? part(Picture{.image = image}, place) : Part();
}

PilotPicture::PilotPicture(
    PilotAvatarComposer& avatars, PilotAvatarComposer::Use use, std::function<Rider()> who)
    : _avatars(avatars), _use(use), _who(std::move(who)) {}

Task PilotPicture::follow() {
  co_await next_frame();  // the game's first picture doesn't wait for him
  // A `continue` also goes through the co_await in this header, so a turn that changes nothing
  // still gives the frame back.
  for (;; co_await next_frame()) {
    const Rider wanted = _who();
    if (wanted == _rider) continue;
    co_await _avatars.prepare({{wanted.mobile, wanted.worn, _use, {wanted.face}}});
    if (wanted != _who()) continue;  // the player has leafed on to another meanwhile
    // Has to come before _rider is overwritten, as it compares old and new. Other clothes or
    // another face on the same mobile don't make it pop in again.
    if (_rider && _rider->mobile != wanted.mobile) _came_at = now();
    _rider = wanted;
    arrived();
  }
}

Part PilotInMobile::picture() {
  if (!_rider) return {};
  const auto& [mobile, worn, face] = *_rider;
  const Place chassis = {.least = 1, .across = WHOLE, .down = WHOLE};
  Place pilot = chassis;
  // At MOBILE_FRAME's own height this is 1.5 units up and down, once in about 2.6 seconds (2π /
  // 2.4). The back starts from this place, so it rises with him.
  pilot.at.y = float(std::sin(now() * BREATHS) * BREATH * size().y);
  Place back = pilot;
  back.turn = _sway.reach * std::sin(now() * _sway.speed + _sway.ahead);
  const auto moves = ItemMotion::create_item_physics_material(worn.back, Cosmetics::has_legendary_item(worn));
  return part(
      {.scale = back_out((now() - _came_at) / COMES_IN), .pivot = {0.5, GROUND / SIZE.y}},
      layer(_avatars.get_normalized_vehicle_chassis_ui_texture(mobile, worn), chassis),
      layer(_avatars.get_normalized_vehicle_back_ui_texture(mobile, worn), moves ? moves->on(back) : back),
      layer(_avatars.get_normalized_vehicle_pilot_fg_ui_texture(mobile, worn, face), pilot));
}

void PilotOnFoot::arrived() {
  const SharedImage image = _avatars.get_composed_pilot_preview_texture(_rider->worn);
  _pilot = {.region = image ? image->visible() : Rect(), .image = image};
}

Part PilotOnFoot::picture() {
  const Rect seen = _pilot.region;
  if (seen.empty()) return {};
  // The smaller ratio fits both ways: 100 by 200 seen in a room of 300 by 300 gives 1.5, so 150 by
  // 300, starting 75 from the left.
  const Vec room = size(), pilot = Vec(seen.w, seen.h) * std::min(room.x / seen.w, room.y / seen.h);
  return part(_pilot, exactly({(room.x - pilot.x) / 2, room.y - pilot.y, pilot.x, pilot.y}));
}

void Portrait::paint(Painter p) const {
  p.draw(frame);
  if (!picture) return;
  const Rect room = p.all().grown(-7);
  if (!room.empty()) p.draw(Picture{.region = picture->visible(), .image = picture}, room);
}
