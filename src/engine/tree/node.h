#pragma once

#include "engine/canvas/canvas.h"
#include "engine/tree/backstage.h"

// How the stage keeps what the pictures describe. Whoever builds touch and controls needs this header and
// theatre.h.
//
// A part that stands at the same place in its picture as before is the same node; one that says who it is can
// change places with its neighbours. It keeps what belongs to it from frame to frame: its drawing, its flying
// particles, how far it's scrolled, who touches it. A widget's picture lies in a Root, which hangs in the
// node that mentions the widget, as its guest.
namespace engine::inside {

// A closure that a node keeps. It's handed in anew by every picture, into memory that is used again.
class KeptClosure {
 public:
  KeptClosure() = default;
  KeptClosure(const KeptClosure&) = delete;
  ~KeptClosure() { forget(); }
  void keep(Closure);  // moves it here
  void forget();
  explicit operator bool() const { return _kind; }

 protected:
  const Closure::Kind* _kind = nullptr;
  std::unique_ptr<std::byte[]> _memory;
  size_t _room = 0;
};

// It's only called as a copy, so it may change or drop the part that keeps it:
//   if (node.on->wheel) node.on->wheel.copy()(clicks);
template <class... Values>
struct KeptReaction : KeptClosure {
  std::function<void(Values...)> copy() const {
    std::function<void(Values...)> function;
    if (_kind) _kind->function(_memory.get(), &function);
    return function;
  }
};

// What a part does when it's touched. Each picture tells it anew (see Trait), beginning with nothing.
struct Reactions {
  KeptReaction<> tap;
  KeptReaction<Hold> press, any_press;
  KeptReaction<Hold> follows;  // told at the press, at each move and at the end
  KeptReaction<int> wheel;
  int key = -1;
  int scroll = -1;             // a Scroll
  Vec* scrolled_to = nullptr;  // the field that leads and follows the place
  Bars bars;
  std::shared_ptr<Node> thumbs;  // what paints them
  std::string tip;
  Typing* typing = nullptr;
  KeptReaction<> entered;   // by the key Enter
  bool floats = false;      // not cut by what it lies in, and moved so that all of it is on the glass
  Vec nudge;                // by so much
  bool everywhere = false;  // a touch anywhere is a touch on it

  void begin_anew();
  bool takes_presses() const { return tap || press || follows || scroll >= 0 || typing; }
};

// Makes a Trait of a function that is told the reactions and a value of its own:
//   trait([](Reactions& on, Key& key) { on.key = key; }, key)
template <class Value>
Trait trait(void (*tell)(Reactions&, Value&), Value value) {
  struct Telling {
    void (*tell)(Reactions&, Value&);
    Value value;
  };
  return {
      [](Reactions& on, void* it) { static_cast<Telling*>(it)->tell(on, static_cast<Telling*>(it)->value); },
      sketched<Telling>(tell, std::move(value))};
}

Trait follows(Reaction<Hold>), floats(), everywhere();

struct Shown {  // what a part's look has painted
  Drawing drawing;
  Vec size;
  Touched touched;
  bool current = false;
  std::unique_ptr<Swarm> swarm = {};  // of a look that is Particles
  Affine in_world = {};               // its place where its particles stay behind
  long seen_in = 0;                   // the theatre's `parts_made` when it was last seen
};

struct Node : std::enable_shared_from_this<Node> {
  Node() = default;
  Node(const Node&) = delete;
  virtual ~Node();

  Node* parent = nullptr;  // of a Root: the node in which it hangs; null while it's off the stage
  std::vector<std::shared_ptr<Node>> content;
  Root* guest = nullptr;
  size_t who = 0;  // 0: it's known by its place alone

  // As the picture says
  Place place;
  std::unique_ptr<AnyLook> look;
  std::unique_ptr<Reactions> on;  // null: it has never had any
  bool list = false;              // its content lies directly in its parent

  // As layout has found out
  Vec least_of_look;         // by itself
  float height_of_look = 0;  // in its present width
  Vec need, content_need;    // minimum sizes, the second without what is named
  Vec at, size, room;        // in its parent; the room is what it was given, and can be less than its size
  Node *first = nullptr, *next = nullptr;  // what lies in it and beside it: visible, and lists resolved
  bool stale = true;                       // it or something in it must be measured and arranged again

  // How it's touched. Whoever changes one of these sets the theatre's `parts_stale`
  int held = 0;  // by how many fingers and keys
  bool pointed_at = false, focused = false;
  Vec scrolled;           // how far its content is moved
  bool at_newest = true;  // and whether it follows what is added

  std::unique_ptr<Shown> shown;  // while it has a look
};

struct Name {  // what a Spot and the part that it names share
  std::weak_ptr<Node> node;
  std::weak_ptr<Theatre> theatre;
  long pass = 0;  // in which the part got it. It loses it when its picture is asked again without it
};

// In which a widget's picture lies, or the stage's own.
struct Root : Node {
  Widget* widget = nullptr;                  // null when it has ended, and for the stage's own
  Theatre* theatre = nullptr;                // only of the stage's own
  std::vector<Node*> slots;                  // the nodes of its picture that mention widgets, in order
  Node* claimed_by = nullptr;                // the last one that mentioned it
  long described = 0, described_before = 0;  // in which pass, and in which one the time before
  bool describing = false;
  bool on_stage = false;  // its widget has entered, and its time goes on
  long cast_in = 0;       // when it was last found on the stage
};

}  // namespace engine::inside
