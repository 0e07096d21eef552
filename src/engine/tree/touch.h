#pragma once

#include "engine/tree/theatre.h"

// Fingers, mouse and keys on a stage. touch.cpp says who gets a press and keeps it, scroll.cpp moves lists,
// pointer.cpp is for mice, controls/input.cpp for the field in which one types.
namespace engine::inside {

constexpr float DEAD_ZONE = 8;  // so far a finger may tremble before it drags

// What a Hold looks at: one part's share of a finger.
struct Touch {
  PressedBy by = FINGER;
  std::weak_ptr<Node> part;
  bool on = true, released = false;
  bool passed_on = false, kept = false;
  Vec start, now;  // on the glass
  Vec in_part, share;
  std::optional<double> before = {};  // what a slider showed at the press
};

// A finger, a mouse button or a key, from its press to its end.
struct Finger {
  int number = 0;
  int key = -1;  // when it's a key
  PressedBy by = FINGER;
  Vec start, now;
  std::shared_ptr<Touch> taker;  // null: nobody took the press, or a list has taken the finger over
  std::function<void()> tap;     // as it was at the press
  std::vector<std::shared_ptr<Touch>> watchers;

  std::weak_ptr<Node> list;  // which it scrolls
  bool scrolls = false;
  Vec bar;            // when it drags a scroll bar: so far the content moves for each unit of the finger
  Vec before, speed;  // where it was in the frame before, and how fast it moves
};

struct Glide {  // of a list that was flicked
  std::weak_ptr<Node> list;
  Vec speed;       // of its content, a second
  Vec place = {};  // where it left the content. If that is elsewhere now, the game has scrolled it
};

struct DropDown {  // as its picture knows it
  const int* field = nullptr;
  const Root* in = nullptr;  // whose picture
  ptrdiff_t number = 0;      // among those there that have the same field
  bool operator==(const DropDown&) const = default;
};

struct OpenChoices {  // of a drop-down
  DropDown of;
  std::weak_ptr<Node> button;  // below which they hang
  Vec button_scrolled;         // how far, by all lists around it
  long seen_in = 0;            // the last pass in which a picture mentioned them
};

struct Pressed {  // what took the last press
  std::weak_ptr<Node> part;
  Vec at;             // on the glass
  Seconds since = 0;  // it was pressed
};

struct Hands {  // all of them on one stage
  Hands() = default;
  Hands(const Hands&) = delete;
  ~Hands();  // ends all holds

  std::vector<std::shared_ptr<Finger>> fingers;
  std::optional<Pressed> last;
  std::vector<Glide> glides;
  std::vector<std::weak_ptr<Node>> lists;  // that scroll, in this pass

  bool has_mouse = false;
  Vec pointer;
  std::weak_ptr<Node> pointed_at;
  long parts_made = 0;   // the theatre's when that was found out,
  Vec pointed_from;      // and where the pointer was then
  Seconds pointing = 0;  // at the same part
  std::string tip;       // which is seen
  Rect told_of;          // by it, on the glass

  std::optional<OpenChoices> open_choices;
  Vec choices_scrolled;
  std::weak_ptr<Node> pressed_drop_down;  // the last one
  std::vector<const int*> drop_downs;     // the fields of those in one picture so far
  unsigned drop_downs_in = 0;             // and in which

  std::weak_ptr<Node> field;                 // in which one types, or did
  std::vector<std::weak_ptr<Node>> focused;  // fields that say so, in this pass
  Seconds since_typed = 0;                   // by which the caret blinks
  int erased_along = 0;                      // letters that the last backspace took beside its own
  std::string proposed;                      // what may be typed next, seen in the field already
};

inline Hands& hands_of(const Theatre& theatre) {
  return *theatre.hands;
}

// In each frame: the first before the pictures are asked, the second when all is laid out.
void advance_hands(Theatre&, Seconds real);
void look_below_pointer(Theatre&);
bool are_idle(const Hands&);  // nothing of what they began goes on by itself

bool hits(const Theatre&, const SeenPart&, Vec on_glass);
Vec within(const Node&, Vec way_on_glass);  // a way, in the part's own units

// Lists
bool scroll_with(Theatre&, Finger&, Vec by);  // false: there is none to scroll
bool clamp_lists(Theatre&);  // to what there is to see; false: a field pointed beyond it, and is corrected
bool grab_bar(Theatre&, Finger&, Node& below_pointer);  // false: there's none
void let_glide(Theatre&, const Finger&);
std::shared_ptr<Node> stop_gliding(Theatre&, const Node& below_finger);  // null: nothing around it did
void glide(Theatre&, Seconds real);
void turn_wheel(Theatre&, Node& below_pointer, int clicks);
Node* bars_of(Node& list);  // null: all of it is seen

// Drop-downs
void close_lost_choices(Theatre&);  // whose button went, was hidden, disabled or scrolled

// Mice
Part with_tip(const Theatre&, const Part& picture);

// Typing
void note_focus(Theatre&, Node& field);  // as its picture has just said
bool focus_one_field(Theatre&);          // the newest; false: it has changed what a picture may have shown
void type_here(Theatre&, Node& field, Vec on_glass);
void stop_typing(Theatre&);
bool type_key(Theatre&, Key);  // false: no field is in use, so the key presses a part
bool caret_shown(const Theatre&);
void blink_caret(Theatre&, Seconds real);
void lift_above_keyboard(Theatre&, Seconds real);  // the field in use, with all that is seen

}  // namespace engine::inside
