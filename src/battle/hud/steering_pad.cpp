/*
 * Lays out the four keys and turns presses into two signals. The keys that drive share one list of
 * holds and one running task, which reports a direction when it changes and 0 at the end. The keys
 * that turn the cannon start a task of their own at a press, which sends degrees for as long as
 * the hold lasts. Keyboard and fingers take the same path and differ in the turning speed.
 */
#include "battle/hud/steering_pad.h"

#include "kit/icons.h"

namespace {

constexpr Seconds TURNS_ON_AFTER = 0.2;
constexpr double BY_FINGER = 30, BY_KEY = 35;  // degrees a second

// The way is the sign that gets sent: -1 for left and up, 1 for right and down. It also tells on
// which side of the pad's middle the key lies.
struct SteeringKey {
  Icon::Kind sign;
  Key key;
  Rect HudPlaces::* place;
  int way;
  bool drives;
};
constexpr SteeringKey STEERING_KEYS[] = {
    {Icon::LEFT, KEY_LEFT, &HudPlaces::left, -1, true},
    {Icon::RIGHT, KEY_RIGHT, &HudPlaces::right, 1, true},
    {Icon::UP, KEY_UP, &HudPlaces::up, -1, false},
    {Icon::DOWN, KEY_DOWN, &HudPlaces::down, 1, false}};

// A key can be pressed further out and to its sides, too, so that a thumb finds it without a look. The middle
// between the four belongs to none.
Rect reach(const SteeringKey& it, Rect drawn) {
  constexpr float MORE = 14;
  // Grown on four sides, then cut back on the one that faces the middle. The left key loses 14 of
  // its width at the right; the right key loses as much, but its x moves along, so its left edge
  // is the drawn one again.
  Rect all = drawn.grown(MORE);
  (it.drives ? all.w : all.h) -= MORE;
  if (it.way > 0) (it.drives ? all.x : all.y) += MORE;
  return all;
}

struct PadKey {  // one that is off lets the battlefield shine through
  bool is_on;
  void paint(Painter p) const {
    if (is_on) return p.draw(BLUE_KEY);
    p.draw(
        Box{.fill = {{0x6f7d98, 0.42}, {0x232c40, 0.5}},
            .corners = 14,
            .border = 2,
            .border_colour = {0xc7d6f2, 0.45}});
  }
  double sinks() const { return BLUE_KEY.sinks(); }

 private:
  static constexpr Slab BLUE_KEY = {BLUE, 14, 5};
};

struct Ring {
  void paint(Painter p) const {
    const Vec middle = p.size() * 0.5;
    p.disc(middle, 55, {0x0a162a, 0.45});
    p.ring(middle, 54, {.colour = {0x2edaff, 0.4}, .width = 2});
  }
};

}  // namespace

Part SteeringPad::keys(const HudPlaces& places, bool may_steer) {
  // The places are on the glass, but the parts lie within the pad, so its corner is taken off. The
  // drawn key is then placed within its larger reach in the same way.
  const Vec corner = {places.pad.x, places.pad.y};
  return part(
      Ring{},
      at(places.pad, {.enabled = may_steer, .solid = true}),
      each(STEERING_KEYS, [&](const SteeringKey& it) {
        const Rect drawn = places.*it.place, room = reach(it, drawn);
        return part(
            at({room.x - corner.x, room.y - corner.y, room.w, room.h}),
            key(it.key),
            on_press([this, way = it.way, drives = it.drives](Hold hold) {
              if (drives)
                press(hold, way);
              else
                turn(hold, way);
            }),
            part(
                PadKey{may_steer},
                at({drawn.x - room.x, drawn.y - room.y, drawn.w, drawn.h}, {.inside = {14, 11, 14, 17}}),
                part(
                    Icon{it.sign, may_steer ? Colour(0xfff3b0) : Colour(0xc7d6f2)},
                    {.alpha = may_steer ? 1 : 0.55})));
      }));
}

// A second finger just joins the list while the task runs; a second task would send the same
// changes twice.
void SteeringPad::press(Hold hold, int way) {
  _held.push_back({hold, way});
  if (!_drive.running()) _drive = drive();
}

Task SteeringPad::drive() {
  for (int way = 0;;) {
    std::erase_if(_held, [](const Held& it) { return !it.hold.on(); });
    // With left held and then right, right counts. Once right is let go, left is last again and
    // the mobile turns back without a new press.
    const int now = _held.empty() ? 0 : _held.back().way;
    // Sends changes, not frames. It begins at 0, so if no hold is left at the first look, nothing
    // is sent.
    if (now != std::exchange(way, now)) driven(now);
    if (now == 0) co_return;
    co_await next_frame();
  }
}

// One aims finely by tapping.
Task SteeringPad::turn(Hold hold, int way) {
  // The first degree comes at once, and the steady turning after 0.2 seconds. It goes by the time
  // of a frame: a finger at 60 frames a second adds 30 / 60 = 0.5 degrees in each.
  turned(way);
  co_await seconds(TURNS_ON_AFTER);
  while (hold.on()) turned(way * (hold.by() == KEYBOARD ? BY_KEY : BY_FINGER) * co_await next_frame());
}
