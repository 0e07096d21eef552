#include "battle/hud/fire_control.h"

#include "kit/captions.h"

namespace {

constexpr double RISE_PER_SECOND = MAX_SHOOT_FORCE / 1.6;
constexpr double FULL_PULL = 280;   // units of the glass
constexpr double POINTER_REST = 2;  // a pointer that moved further takes over from the Space key
constexpr int BARS = 4;

// The ruler lies in layers, so that a growing force paints nothing but itself.

struct Trough {
  void paint(Painter p) const {
    const Rect all = p.all();
    p.draw(Box{.fill = {BLACK, 0.45}, .corners = 10}, {0, 2, all.w, all.h});
    p.draw(Box{.fill = {0xffe9a8, 0x9a5b12}, .corners = 9}, all);
    p.draw(Box{.fill = INK, .corners = 7.5}, all.grown(-2));
    p.draw(Box{.fill = {0x0a1734, 0x16305e}, .corners = 6}, all.grown(-3));
  }
};

struct Flame {
  double force = 0;  // as a part of the greatest
  void paint(Painter p) const {
    const float width = p.size().x * float(force), height = p.size().y;
    if (width < 2) return;
    const Colour cold = 0xff9818, hot = cold.mixed(0xffe040, force);
    const Colour colours[] = {cold, hot, hot.mixed(0xff3d1f, force * 0.5), Colour(0xd9480f)};
    p.fill({{0, 0}, {width, 0}, {width, height}, {0, height}}, colours);
    p.draw(Box{.fill = {WHITE, 0.3}, .corners = 3}, {2, 1.5, std::max(0.f, width - 4), height * 0.3});
    p.draw(Box{.fill = {0xfffbe6, 0.95}}, {width - 2, 0, 2, height});
  }
};

struct Scale {
  void paint(Painter p) const {
    const Vec size = p.size();
    for (int i = 1; i < BARS * 4; ++i) {
      const double x = size.x * i / (BARS * 4);
      const bool is_whole = i % 4 == 0;
      if (is_whole) p.draw(Box{.fill = {INK, 0.85}}, {x - 1.8, 0, 3.6, size.y});
      p.draw(
          Box{.fill = is_whole ? Colour(0xfff3c4) : Colour(0xbfe0ff, 0.5)},
          is_whole ? Rect(x - 0.9, 0, 1.8, size.y) : Rect(x - 0.6, size.y * 0.62, 1.2, size.y * 0.38));
    }
    for (int bar = 0; bar < BARS; ++bar)
      p.draw(
          caption(format_text("{:.1f} BAR", bar + 1.0), 13, 0xfff6d6),
          {size.x * bar / BARS, -1, size.x / BARS, size.y});
  }
};

struct LastMark {  // a pin in the ruler, with its name on the upper edge
  void paint(Painter p) const {
    constexpr Colour CYAN = 0x40f4ff;
    const double height = p.size().y;
    p.draw(Box{.fill = INK}, {-2.4, -FireControl::RULER_RIM, 4.8, height + 2 * FireControl::RULER_RIM});
    p.draw(Box{.fill = CYAN}, {-1.2, -FireControl::RULER_RIM, 2.4, height + 2 * FireControl::RULER_RIM});
    const Rect name = {-19, -13, 38, 16};
    p.draw(Box{.fill = {0x12356b, 0x0a1f45}, .corners = 5, .border = 1.5, .border_colour = CYAN}, name);
    p.draw(caption("LAST", 13, 0xd5fbff), name);
  }
};

struct FireKey {
  bool is_charging = false;

  void paint(Painter p) const {
    const Slab slab = {p.enabled() ? FIRE : GREY, 20, 7, p.enabled(), is_charging ? Colour(0xfde047) : CLEAR};
    p.draw(slab);
    const Vec size = p.size();
    const Painter face = p.at({0, p.held() ? slab.sinks() : 0}).faded(p.enabled() ? 1 : 0.6);
    face.draw(Picture{FireControl::PICTURE}, {14, 4, size.x - 28, 56});
    face.draw(caption("DISPARAR", 23, 0xfffcee, slab.surface.ink), {4, 56, size.x - 8, 28});
  }
  double sinks() const { return 6; }
};

}  // namespace

const std::string FireControl::PICTURE = "src/assets/ui/battle_hud_modern/btn_fire_cannon.png";

FireControl::FireControl(const Schedule& schedule, std::function<bool()> may_charge)
    : Living(schedule), _may_charge(std::move(may_charge)) {}

Part FireControl::key(Place place) {
  place.solid = true;
  return part(
      FireKey{is_charging()}, place, ::key(KEY_SPACE), on_press([this](Hold hold) { press(hold, KEY); }));
}

Part FireControl::ruler(Place place) {
  place.solid = true;
  const double last = std::clamp(_last.value_or(0) / MAX_SHOOT_FORCE, 0.01, 0.99);
  return part(
      place,
      on_press([this](Hold hold) {
        if (_mode == DRAG)
          press(hold, RULER);
        else
          mark(hold);
      }),
      part(
          Trough{},
          {.inside = RULER_RIM},
          Flame{_force / MAX_SHOOT_FORCE},
          Scale{},
          part(
              {.lay = ROW, .visible = _last.has_value()},
              part({.share = last}),
              part(LastMark{}, {.across = BEGIN, .down = WHOLE}),
              part({.share = 1 - last}))));
}

void FireControl::toggle_fire_mode() {
  _charge.stop();
  _mode = _mode == SLICE ? DRAG : SLICE;
}

void FireControl::press(Hold hold, Steering steering) {
  const bool is_taken = hold.by() == KEYBOARD && is_charging();
  if (_may_charge() && !is_taken) _charge = charge(hold, steering);
}

// From the press to the shot. However it ends, the force falls back to zero.
Task FireControl::charge(Hold hold, Steering steering) {
  const Finally end{[this] {
    _force = 0;
    ended();
  }};
  began();
  bool rises = _mode == SLICE || hold.by() == KEYBOARD;
  while (hold.on()) {
    const Seconds passed = co_await next_frame();
    if (!_may_charge()) continue;
    const double pull = std::abs(hold.moved().x);
    if (_mode == DRAG && steering == KEY && pull > POINTER_REST) rises = false;
    const double force = rises               ? _force + RISE_PER_SECOND * passed
                         : steering == RULER ? hold.share().x * MAX_SHOOT_FORCE
                                             : pull / FULL_PULL * MAX_SHOOT_FORCE;
    _force = std::min(force, MAX_SHOOT_FORCE);
    if (!rises) _last = _force;
    charged(_force);
  }
  if (!hold.released() || !_may_charge()) co_return;
  if (_mode == DRAG && _force < MIN_SHOOT_FORCE) co_return;  // too short for a shot; the turn goes on
  fired(*(_last = std::max(_force, MIN_SHOOT_FORCE)));
}

Task FireControl::mark(Hold hold) {
  while (hold.on() && _may_charge()) {
    _last = hold.share().x * MAX_SHOOT_FORCE;
    marked();
    co_await next_frame();
  }
}
