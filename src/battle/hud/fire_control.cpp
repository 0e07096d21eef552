/*
 * Turns a hold on the fire key or the ruler into a force, and paints both. A press starts the
 * coroutine charge(), which reads the hold once a frame, keeps the force in _force and signals
 * began, charged, perhaps fired, and then ended. In the SLICE mode the ruler doesn't charge but
 * moves the mark of the last force, through mark(). The structs above the class's methods hold
 * just the values they paint, so key() and ruler() pass them the state anew.
 */
#include "battle/hud/fire_control.h"

#include "kit/captions.h"
#include "kit/light.h"

namespace {

// From nothing to the greatest force in 1.6 s, so 0.8 s of holding gives half.
constexpr double RISE_PER_SECOND = MAX_SHOOT_FORCE / 1.6;
// A drag from the key by 140 is half the force. More than 280 adds nothing, as charge() caps it.
constexpr double FULL_PULL = 280;   // units of the glass
constexpr double POINTER_REST = 2;  // a pointer that moved further takes over from the Space key
constexpr int BARS = 4;

// The ruler lies in layers, so that a growing force paints nothing but itself.

struct Trough {  // gold around a dark well, like the medallions
  void paint(Painter scale) const {
    // Paints outside its own place by the rim, so that the part itself is exactly the scale and
    // shares of its width are shares of the force.
    const Painter p = scale.in(scale.all().grown(FireControl::RULER_RIM));
    const Rect all = p.all();
    p.draw(Box{.fill = {BLACK, 0.45}, .corners = 11}, {0, 2.5, all.w, all.h});
    p.draw(Box{.fill = INK, .corners = 11}, all.grown(1));
    p.draw(Box{.fill = {0xfff3b0, 0x9a5b12}, .fold = 0.5, .corners = 10}, all);
    p.draw(Box{.fill = {0x854d0e, 0xeab308}, .corners = 8}, all.grown(-1.8));
    p.draw(Box{.fill = INK, .corners = 7}, all.grown(-2.8));
    p.draw(Box{.fill = {0x081430, 0x1d3f7c}, .corners = 6}, all.grown(-FireControl::RULER_RIM));
    p.draw(Box{.fill = {WHITE, 0.75}, .corners = 1}, {14, 0.7, all.w - 28, 1.1});
  }
};

struct Flame {       // from red to white heat
  double force = 0;  // as a part of the greatest
  void paint(Painter p) const {
    // The left corners are cut by up to 4 to fit the trough's round end. While the flame is
    // narrower than 8, the cut is half its width, so the outline doesn't cross itself.
    const float width = p.size().x * float(force), height = p.size().y, cut = std::min(4.f, width / 2);
    if (width < 2) return;
    // The tip's colour moves with the force and is at its hottest from 0.75 on. The colours below
    // belong to the outline's points in the same order: the two right ones are hot.
    const Colour cold = 0xf4511e, hot = cold.mixed(0xffd633, std::min(1.0, 0.25 + force));
    const Vec outline[] = {{cut, 0}, {width, 0}, {width, height}, {cut, height}, {0, height - cut}, {0, cut}};
    const Colour colours[] = {cold, hot, hot, cold, cold, cold};
    p.fill(outline, colours);
    p.draw(Box{.fill = {{0x7c0c20, 0.0}, {0x7c0c20, 0.6}}}, {cut, height * 0.5f, width - cut, height * 0.5f});
    p.draw(Box{.fill = {{WHITE, 0.65}, {WHITE, 0.15}}, .corners = 3}, {3, 1.5, std::max(0.f, width - 6), 7});
    shine_around(p.glowing(), {width, height / 2}, {16, height * 0.8}, {0xffb03a, 0.6});
    p.draw(Box{.fill = {0xfffdf0, 0xffe98a}, .corners = 1.5}, {width - 3, 0, 3, height});
  }
};

struct Scale {
  std::optional<double> last;  // the pin, which its numbers make way for
  void paint(Painter p) const {
    const Vec size = p.size();
    // Sixteenths of the scale without its ends. The 4th, 8th and 12th part the bars and run the
    // full height; the others are short, along the foot.
    for (int i = 1; i < BARS * 4; ++i) {
      const double x = size.x * i / (BARS * 4);
      const bool is_whole = i % 4 == 0;
      if (is_whole) p.draw(Box{.fill = {INK, 0.85}}, {x - 2, 0, 4, size.y});
      p.draw(
          Box{.fill = is_whole ? Fill{0xfff3b0, 0xd9a520} : Fill{Colour(0xcfe6ff, 0.6)}, .corners = 0.6},
          is_whole ? Rect(x - 1, 0, 2, size.y) : Rect(x - 0.7, size.y * 0.66, 1.4, size.y * 0.34));
    }
    for (int bar = 0; bar < BARS; ++bar) {
      const Text number = caption(format_text("{:.1f} BAR", bar + 1.0), 13, 0xfff6d6);
      // Half the number's width and 4 to spare. With no pin, -1 puts it a whole scale to the left,
      // too far away to push a number.
      const double needs = p.measure(number).x / 2 + 4, pin = size.x * last.value_or(-1);
      double middle = size.x * (bar + 0.5) / BARS;
      // Moves a number that the pin would cover to the side it is already on: with its middle at
      // 50, the pin at 60 and needs of 30, it goes to 30.
      if (std::abs(middle - pin) < needs) middle = pin + (middle < pin ? -needs : needs);
      p.draw(number, around(Vec(middle, size.y / 2), {2 * needs, size.y}));
    }
  }
};

struct FireKey {
  FireControl::Mode mode = FireControl::SLICE;
  bool is_charging = false, has_force = false;

  void paint(Painter p) const {
    const Slab slab = {p.enabled() ? FIRE : GREY, 20, 7, p.enabled(), is_charging ? Colour(0xfde047) : CLEAR};
    p.draw(slab);
    const Vec size = p.size();
    // The picture and words go down with the slab while it is held.
    const Painter face = p.at({0, p.held() ? slab.sinks() : 0}).faded(p.enabled() ? 1 : 0.6);
    face.draw(Picture{FireControl::PICTURE}, {14, 3, size.x - 28, 48});
    face.draw(caption("DISPARAR", 23, 0xfffcee, slab.surface.ink), {4, 45, size.x - 8, 28});
    const char* const what_to_do = has_force ? "SOLTE!" : mode == FireControl::SLICE ? "SEGURE" : "ARRASTE";
    face.draw(caption(what_to_do, 13, 0xffe470, slab.surface.ink), {4, 70, size.x - 8, 15});
  }
  double sinks() const { return 6; }
};

}  // namespace

void LastMark::paint(Painter p) const {
  constexpr Colour CYAN = 0x40f4ff;
  const double height = p.size().y;
  // Drawn around x = 0, because ruler() puts this part between two stretches whose shares place
  // it. It reaches over the rim above and below.
  p.draw(Box{.fill = INK}, {-2.4, -FireControl::RULER_RIM, 4.8, height + 2 * FireControl::RULER_RIM});
  p.draw(Box{.fill = CYAN}, {-1.2, -FireControl::RULER_RIM, 2.4, height + 2 * FireControl::RULER_RIM});
  const Rect name = {-19, -12, 38, 15};
  p.draw(Box{.fill = {0x12356b, 0x0a1f45}, .corners = 5, .border = 1.5, .border_colour = CYAN}, name);
  p.draw(caption("LAST", 13, 0xd5fbff), name);
}

const std::string FireControl::PICTURE = "src/assets/ui/battle_hud_modern/btn_fire_cannon.png";

FireControl::FireControl(const Schedule& schedule, std::function<bool()> may_charge)
    : Living(schedule), _may_charge(std::move(may_charge)) {}

Part FireControl::key(Place place) {
  place.solid = true;
  return part(
      FireKey{_mode, is_charging(), _force >= MIN_SHOOT_FORCE},
      place,
      ::key(KEY_SPACE),
      on_press([this](Hold hold) { press(hold, KEY); }));
}

Part FireControl::ruler(Place place) {
  place.solid = true;
  // Kept between 0.01 and 0.99, so the pin stays on the scale at no force and at full force. With
  // no last force the 0 merely fills the layout, which is invisible then.
  const double last = LastMark::clamped(_last.value_or(0) / MAX_SHOOT_FORCE);
  return part(
      place,
      on_press([this](Hold hold) {
        // The mode is read at the press, not when the part is built.
        if (_mode == DRAG)
          press(hold, RULER);
        else
          mark(hold);
      }),
      part(
          Trough{},
          {},
          Flame{_force / MAX_SHOOT_FORCE},
          Scale{_last ? std::optional(last) : std::nullopt},
          part(
              {.lay = ROW, .visible = _last.has_value()},
              part({.share = last}),
              part(LastMark{}, {.across = BEGIN, .down = WHOLE}),
              part({.share = 1 - last}))));
}

void FireControl::toggle_fire_mode() {
  // Before the mode changes, because a running charge looks at _mode in each frame and at its end.
  _charge.stop();
  _mode = _mode == SLICE ? DRAG : SLICE;
}

void FireControl::press(Hold hold, Steering steering) {
  // The Space key doesn't restart a charge that is already running. A press by a pointer does
  // replace it.
  const bool is_taken = hold.by() == KEYBOARD && is_charging();
  if (_may_charge() && !is_taken) _charge = charge(hold, steering);
}

// From the press to the shot. However it ends, the force falls back to zero.
Task FireControl::charge(Hold hold, Steering steering) {
  // Set up before began(), so that whichever way the coroutine is left, ended() follows. It comes
  // after fired(), which is called while _force still has its value.
  const Finally end{[this] {
    _force = 0;
    ended();
  }};
  began();
  // Space has nothing to drag at first, so it lets the force rise in the DRAG mode too, until the
  // pointer takes over. There is no way back within the same hold.
  bool rises = _mode == SLICE || hold.by() == KEYBOARD;
  while (hold.on()) {
    const Seconds passed = co_await next_frame();
    // Skips the frame but keeps the hold, so after a pause the charge goes on from the force it
    // had.
    if (!_may_charge()) continue;
    // The distance sideways, so pulling left or right counts the same.
    const double pull = std::abs(hold.moved().x);
    if (_mode == DRAG && steering == KEY && pull > POINTER_REST) rises = false;
    const double force = rises               ? _force + RISE_PER_SECOND * passed
                         : steering == RULER ? hold.share().x * MAX_SHOOT_FORCE
                                             : pull / FULL_PULL * MAX_SHOOT_FORCE;
    _force = std::min(force, MAX_SHOOT_FORCE);
    // Dragging moves the mark along with the force. A rising force leaves it alone until the shot,
    // so the player can aim for the last one, and a press that hasn't moved yet doesn't set it to
    // 0.
    if (steering == RULER || (!rises && pull > 0)) _last = _force;
    charged(_force);
  }
  // A hold that was broken off rather than released fires nothing.
  if (!hold.released() || !_may_charge()) co_return;
  if (_mode == DRAG && _force < MIN_SHOOT_FORCE) co_return;  // too short for a shot; the turn goes on
  // A short tap in the SLICE mode still shoots, with MIN_SHOOT_FORCE. The mark is set before the
  // signal, so listeners find the new value in last_force().
  fired(*(_last = std::max(_force, MIN_SHOOT_FORCE)));
}

Task FireControl::mark(Hold hold) {
  // Ends for good when charging is not allowed, where charge() would wait. The first mark is made
  // at once, before a frame has passed.
  while (hold.on() && _may_charge()) {
    _last = hold.share().x * MAX_SHOOT_FORCE;
    marked();
    co_await next_frame();
  }
}
