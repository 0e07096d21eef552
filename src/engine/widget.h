#pragma once

#include "engine/paint.h"

namespace engine {

// A widget says what is seen, as it is now, in one function. It's asked again in each frame in which it's
// seen, and only what differs is laid out or painted anew. So one changes a field, and the picture follows.
//
//   Part Purse::picture() {
//     return part(Slab{_open ? GOLD : NAVY}, {.least = {236, 58}, .lay = ROW, .gap = 8},
//         on_tap([this] { _open = !_open; }),
//         part(COIN, {.least = 40}),
//         caption(with_dots(_coins), 18));
//   }

enum Lay : uint8_t { STACK, ROW, COLUMN, GRID, POINT };

struct Place {                        // where a part lies, and how it stands there
  Vec at = {};                        // moved by this from where it would lie
  Vec least = {};                     // its smallest size. Its look and its content may need more
  Side across = USUAL, down = USUAL;  // where in its room. Usual: it fills it, or, with a `least`, the middle
  double share = 0;  // in a row or column: its weight among those that divide the room left by the others

  Lay lay =
      STACK;  // how its content lies. A POINT has no size: it lies in a corner, and its content around it
  int columns = 1;    // of a grid
  double gap = 0;     // between the content
  Edges inside = {};  // kept free around the content
  Side pack = BEGIN;  // where a row or column puts content that doesn't fill it

  bool visible = true;  // a hidden part takes no room
  bool enabled = true;
  bool solid = false;  // lets no touch through to what lies below
  bool ghost = false;  // is only seen: for fingers and keys it has gone already, with its content
  bool clips = false;
  bool behind = false;  // below the look of what it lies in
  int layer = 0;        // above all lower layers
  int order = 0;        // within its layer; added to that of what it lies in

  double turn = 0, alpha = 1;
  Vec scale = 1, pivot = 0.5;             // the point about which it turns and scales, in parts of its size
  bool world = false;                     // what flies in it is left behind in this part, not on the glass
  Colour tint = WHITE, own_tint = WHITE;  // the first colours its content too
  const char* shader = nullptr;           // from src/shaders: for its look
  std::array<float, 8> values = {};       // for the shader
  bool operator==(const Place&) const = default;
};
inline Place exactly(Rect room) {
  return {.at = {room.x, room.y}, .least = {room.w, room.h}, .across = BEGIN, .down = BEGIN};
}

// A look in a place, with what lies in it. It's good for one place in the picture that it was made for, and
// can't be kept.
class Part {
 public:
  Part() = default;  // nothing. It keeps the others in their places: _open ? part(…) : Part()
  template <class Bare>
    requires(!std::same_as<Bare, Part> && Look<Bare>)
  Part(Bare look) : Part(inside::sketch({}, inside::any_look(std::move(look)))) {}
  Part(const inside::Keeper& kept) : Part(inside::sketch(kept)) {}  // what an Own or a Maybe keeps
  explicit Part(inside::Sketch* sketch) : _sketch(sketch), _picture(inside::picture_number()) {}
  explicit operator bool() const { return _sketch; }

 private:
  friend struct inside::Backstage;
  inside::Sketch* _sketch = nullptr;
  unsigned _picture = 0;
};

// part(look, place, content…). The look can be missing. The content is parts, bare looks, widgets that are
// kept in an Own or a Maybe, and reactions (see below).
template <inside::Content... Things>
Part part(const Place& place, Things&&... content) {
  inside::Sketch* const it = inside::sketch(place);
  return (inside::put(it, std::forward<Things>(content)), ..., Part(it));
}
template <Look Shown, inside::Content... Things>
Part part(Shown look, const Place& place, Things&&... content) {
  inside::Sketch* const it = inside::sketch(place, inside::any_look(std::move(look)));
  return (inside::put(it, std::forward<Things>(content)), ..., Part(it));
}

// One part a record: each(_players, player_row). Or one a number, from 0: each(5, star)
Part each(const std::ranges::range auto& records, auto describe) {
  inside::Sketch* const list = inside::sketch_list();
  for (const auto& record : records)
    inside::put(list, Part(describe(record)), inside::kept_or_pointed_to(record));
  return Part(list);
}
Part each(std::integral auto count, auto describe) {
  return each(std::views::iota(decltype(count)(0), count), describe);
}

// Gives a part an identity: part(…, who(player.name), …). How far a part is scrolled, the finger on it and
// what flies there follow its identity from picture to picture, or else its place in them. Widgets and
// pointers in a list have one. Other rows that may come, go or change places need it, and so does a part that
// turns into another one: a list with who(_tab) begins each tab at its top.
template <class... Ids>
inside::Trait who(const Ids&... ids) {
  size_t all = 1;
  ((all = all * 0x9e3779b97f4a7c15 + std::hash<Ids>{}(ids)), ...);
  return {.who = all};
}

// A finger, mouse button or key on a part, from the press to its end. That comes exactly once: released by
// the player, or cancelled because the part went or was disabled, a list began to scroll, or the game went
// to the background.
enum PressedBy { FINGER, MOUSE, KEYBOARD };
class Hold {
 public:
  bool on() const, released() const;
  PressedBy by() const;  // a key has the place of the pointer
  Vec at() const;        // in the part
  Vec share() const;     // the same in parts of its size, held within 0 and 1
  Vec moved() const;     // on the glass, since the press
  void pass_on();        // leaves it to what lies below
  void keep();           // no list around it takes it over any more

 private:
  friend struct inside::Backstage;
  std::shared_ptr<inside::Touch> _touch;
};

// What a part does when it's touched: anything that can be called. Let it capture `this` and copies. Like a
// part it's good for one picture, where it costs no memory of its own; so a function that makes parts takes a
// Reaction<>, and a widget that keeps something to do has a std::function.
template <class... Values>
class Reaction {
 public:
  Reaction(std::nullptr_t = nullptr) {}  // nothing
  template <class Call>
    requires(std::invocable<Call&, Values...> && !std::same_as<Call, Reaction>)
  Reaction(Call call) {
    if constexpr (std::same_as<Call, std::function<void(Values...)>>)
      if (!call) return;
    _closure = {&inside::KIND<Call, Values...>, inside::sketched<Call>(std::move(call))};
  }
  explicit operator bool() const { return _closure.kind; }

 private:
  friend struct inside::Backstage;
  inside::Closure _closure;
};

// A part that has a reaction stops touches; others let them through.
inside::Trait on_tap(Reaction<>);  // as it was at the press, even if the picture has changed since
inside::Trait on_press(Reaction<Hold>);
inside::Trait on_wheel(Reaction<int> clicks);
inside::Trait on_any_press(Reaction<Hold>);  // watches all, wherever they are, and takes none
// clang-format off
enum Key {
  KEY_BACK, KEY_ENTER, KEY_SPACE, KEY_TAB, KEY_UP, KEY_DOWN, KEY_LEFT, KEY_RIGHT,
  KEY_1, KEY_2, KEY_3, KEY_F1, KEY_F2, KEY_F3, KEY_F4,
  KEY_COPY, NO_KEY
};
// clang-format on
inside::Trait key(Key);                      // presses the topmost part with this key, and none below it
inside::Trait tip(std::string text);         // for a mouse pointer
enum Scroll { DOWN, ACROSS, BOTH, NEWEST };  // the last: down, following what is added
struct Bars {  // along the edges of what is longer than its room. A mouse can pull them
  Colour thumb = {0x8fd0ff, 0.75}, track = {0x050d1f, 0.35};
  double width = 5, gap = 2;
};
// Cuts off what lies outside. `place` follows the finger, and the game may change it, too.
inside::Trait scrolls(Scroll, Vec* place = nullptr, Bars = {});

// Names a part, to ask where it is: _ruler = part(…) within a picture. When the part has gone or is hidden,
// it's nowhere: the rectangle is empty.
class Spot {
 public:
  Spot();
  Spot(Spot&&) noexcept = default;
  Spot& operator=(Spot&&) noexcept = default;
  Part operator=(Part named);
  Rect on_glass() const;

 private:
  friend struct inside::Backstage;
  std::shared_ptr<inside::Name> _name;
};

// Whatever is drawn and has a will of its own: a screen, a control, a mobile in battle. It's kept in an Own
// or a Maybe, and seen where another's picture mentions it. When another picture does, it moves there with
// all its state. While none does, it's off the stage, and its time stands still.
class Widget : public Living {
 public:
  Vec size() const;  // the room that it has, true at any time: what is pending is laid out first
  bool seen() const;

 protected:
  Widget();
  ~Widget() override;
  virtual Part picture() = 0;  // only looks and answers; it changes nothing
  Edges safe() const;          // how far the phone's notch and corners reach into the glass
  virtual void entered() {}    // the stage, after the widgets that lie in it
  virtual void leaving() {}    // the stage, before them; everything is still alive

 private:
  friend struct inside::Backstage;
  std::shared_ptr<inside::Root> _root;
};

}  // namespace engine
