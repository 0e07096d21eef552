/*
 * Carries each new description over to the nodes that are kept from pass to pass. describe() opens
 * a pass and asks the root's picture; ask() walks its sketches beside the old nodes, then asks the
 * widgets that were mentioned on the way. Differences are written into the nodes and leave stale
 * marks, which tell layout and glass later what to redo. Guests are hung last, when it's settled
 * which mention of a widget counts.
 */
#include "engine/tree/sketch.h"
#include "engine/tree/touch.h"

// From sketches to nodes. Of the game only the pictures themselves run meanwhile.
namespace engine::inside {

namespace {

#if __has_feature(address_sanitizer) || __has_feature(thread_sanitizer)
constexpr bool ASKS_TWICE = true;  // the tests' builds
#else
constexpr bool ASKS_TWICE = false;
#endif

// What isn't compared here, such as turn, scale, tint or layer, is read when the parts are
// gathered and needs no new layout.
bool lays_out_alike(const Place& a, const Place& b) {
  return a.least == b.least && a.across == b.across && a.down == b.down && a.share == b.share &&
         a.lay == b.lay && a.columns == b.columns && a.gap == b.gap && a.inside == b.inside &&
         a.pack == b.pack && a.visible == b.visible;
}

class Describing {
 public:
  explicit Describing(Theatre& theatre) : _theatre(theatre) {}

  void ask(Root& root);

 private:
  void follow(Node& node, const Sketch& sketch, bool shown);
  void follow_place(Node& node, const Place& place);
  void follow_look(Node& node, AnyLook* look);
  void follow_particles(Node& node);
  void follow_reactions(Node& node, Trait* traits);
  void name(Node& node, const Spot& spot);
  void follow_content(Node& node, const Sketch* first, bool shown);
  void find_again(Node& node, size_t from, const Sketch* first);
  void mention(Node& slot, Root& widget, bool shown);

  Theatre& _theatre;
};

Part picture_of(const Root& root, const Theatre& theatre) {
  if (root.theatre) return with_tip(theatre, theatre.picture());
  return root.widget ? Backstage::picture(*root.widget) : Part();  // it may end in its own picture
}

// Alike only if both chains end together: the last line then compares null with null. Traits,
// names and guests aren't looked at.
bool alike(const Sketch* one, const Sketch* other) {
  for (; one && other; one = one->next, other = other->next) {
    if (!(one->place == other->place) || one->who != other->who || !one->look != !other->look) return false;
    if (one->look && !one->look->same(*other->look)) return false;
    if (!alike(one->first, other->first)) return false;
  }
  return one == other;
}

// Its own picture, then those of the widgets that are seen in it. One that is hidden is asked once, so that
// whatever lies in it lives too.
void Describing::ask(Root& root) {
  // The earlier pass is kept because a picture may ask for the box of something that it named last
  // time; box_of() accepts that pass while `describing` is set.
  root.described_before = std::exchange(root.described, _theatre.pass);
  root.describing = true;
  ++_theatre.asked;
  const size_t first = _theatre.mentions.size();
  _theatre.asking = &root;
  {
    const Picturing picturing;
    const Sketch* const seen = picturing.picture(picture_of(root, _theatre));
    if (ASKS_TWICE) {
      const Picturing again;
      if (!alike(seen, again.picture(picture_of(root, _theatre))))
        complain("A picture changes something, or differs by chance.");
    }
    follow_content(root, seen, true);
  }
  // Taken before any widget is asked, since each nested ask() appends its own mentions behind
  // these.
  const size_t last = _theatre.mentions.size();
  root.slots.clear();
  for (size_t i = first; i < last; ++i) root.slots.push_back(_theatre.mentions[i].slot);
  for (size_t i = first; i < last; ++i) {
    // A copy, as the nested ask() may make the vector grow and move.
    const auto [slot, widget, shown] = _theatre.mentions[i];
    // `described` is this pass if another mention has had it asked already, and 0 if it never was.
    if (widget->described != _theatre.pass && widget->widget && (shown || !widget->described)) ask(*widget);
  }
  root.describing = false;
}

void Describing::follow_content(Node& node, const Sketch* first, bool shown) {
  size_t count = 0;
  for (const Sketch* it = first; it; it = it->next, ++count) {
    // Say the nodes were 1, 2, 3 and the sketches are 1, 3. At count 1 they differ, so
    // find_again() rebuilds from there: 3 is taken over, 2 is gone, and the loop goes on with
    // matching nodes.
    if (count == node.content.size() || node.content[count]->who != it->who) find_again(node, count, it);
    follow(*node.content[count], *it, shown);
  }
  if (count < node.content.size()) find_again(node, count, nullptr);
}

// From here on others are described than before. Those that stay keep their nodes, wherever they stand now.
void Describing::find_again(Node& node, size_t from, const Sketch* first) {
  // Several may share a `who`, as those with 0 do. Equal keys keep their order and extract() takes
  // the first, so they are matched in the order in which they stood.
  std::multimap<size_t, std::shared_ptr<Node>> before;
  for (size_t i = from; i < node.content.size(); ++i) before.emplace(node.content[i]->who, node.content[i]);
  node.content.resize(from);
  for (const Sketch* it = first; it; it = it->next) {
    const auto known = before.extract(it->who);
    Node& child = *node.content.emplace_back(known ? known.mapped() : std::make_shared<Node>());
    child.parent = &node;
    child.who = it->who;
  }
  _theatre.cast_stale |= !before.empty();
  for (const auto& [who, gone] : before) {
    gone->parent = nullptr;
    _theatre.gone.push_back(gone);
  }
  make_stale(node);
}

void Describing::follow(Node& node, const Sketch& sketch, bool shown) {
  if (node.list != sketch.list) node.list = sketch.list, make_neighbours_stale(node);
  // Different bytes can still be equal values, as 0.0 and -0.0 are, and then nothing is to be
  // done.
  if (!same_bytes(node.place, sketch.place) && !(node.place == sketch.place))
    follow_place(node, sketch.place);
  if (sketch.look || node.look) follow_look(node, sketch.look);
  // Reactions once made are told anew even without traits, else the old ones would stay.
  if (sketch.traits || node.on) follow_reactions(node, sketch.traits);
  for (const Naming* it = sketch.names; it; it = it->next) name(node, *it->spot);
  // After follow_place(), so that it's the new visibility that is handed down.
  shown &= node.place.visible;
  if (sketch.guest)
    mention(node, *sketch.guest, shown);
  else if (node.guest)
    unhang(node);
  if (sketch.first || !node.content.empty()) follow_content(node, sketch.first, shown);
}

void Describing::follow_place(Node& node, const Place& place) {
  if (!lays_out_alike(node.place, place)) make_neighbours_stale(node);
  const bool other_size = node.place.least != place.least;
  node.place = place;
  _theatre.parts_stale = true;
  // After the new place is stored, since a picture's least size depends on the size that the place
  // names.
  if (other_size && node.look) measure_look(node, _theatre.palette);
}

void Describing::follow_look(Node& node, AnyLook* look) {
  if (look && node.look && node.look->same(*look)) return;
  node.look.reset(look ? look->kept() : nullptr);
  if (!look) node.shown.reset();
  if (look && !node.shown) node.shown = std::make_unique<Shown>();
  if (look) node.shown->current = false;
  if (look) follow_particles(node);
  _theatre.parts_stale = true;
  measure_look(node, _theatre.palette);
}

// Those under way go on when the description changes.
void Describing::follow_particles(Node& node) {
  std::unique_ptr<Swarm>& swarm = node.shown->swarm;
  if (!dynamic_cast<const LookOf<Particles>*>(node.look.get())) return swarm.reset();
  if (!swarm) swarm = std::make_unique<Swarm>();
  _theatre.has_particles = true;
}

void Describing::follow_reactions(Node& node, Trait* traits) {
  if (!node.on) node.on = std::make_unique<Reactions>();
  const int scrolled = node.on->scroll;
  node.on->begin_anew();
  for (Trait* it = traits; it; it = it->next) it->tell(*node.on, it->it);
  if (node.on->scroll != scrolled) make_neighbours_stale(node);
  if (node.on->typing || node.focused) note_focus(_theatre, node);
  if (node.on->scroll >= 0) hands_of(_theatre).lists.push_back(node.weak_from_this());
  if (node.on->scrolled_to && *node.on->scrolled_to != node.scrolled) _theatre.parts_stale = true;
}

void Describing::name(Node& node, const Spot& spot) {
  Name& name = *Backstage::name(spot);
  // Renewed even if the node is the same: box_of() takes a name with an older pass for one that
  // was dropped.
  name.pass = _theatre.pass;
  if (name.node.lock().get() == &node) return;
  name.node = node.weak_from_this();
  name.theatre = _theatre.weak_from_this();
}

void Describing::mention(Node& slot, Root& widget, bool shown) {
  // `describing` stays set while the widgets inside are asked, so this also catches a circle
  // through several widgets and ends the recursion.
  if (widget.describing) return complain("A widget can't lie in itself.");
  widget.claimed_by = &slot;
  _theatre.mentions.push_back({&slot, &widget, shown});
}

void leave_for(Theatre& theatre, Root& widget) {
  Theatre* const before = theatre_of(widget);
  if (before && before != &theatre)  // it goes straight from one stage to another
    std::erase_if(before->cast, [&](const auto& it) { return it.get() == &widget; });
  unhang(*widget.parent);
}

void hang(Node& slot, Root& widget) {
  slot.guest = &widget;
  widget.parent = &slot;
  make_stale(slot);
}

}  // namespace

// Where several pictures mention a widget, the last one has it. All that move are taken out before any is put
// anywhere, since one may move into another in which it lay before.
void describe(Theatre& theatre) {
  ++theatre.pass;
  theatre.mentions.clear();
  theatre.answers.clear();
  hands_of(theatre).lists.clear();
  hands_of(theatre).focused.clear();
  if (!theatre.picture) return;
  Describing(theatre).ask(*theatre.root);
  // What stays in the list are the widgets still to be hung. If slots 1 and 2 swap their guests,
  // both are emptied here before either is filled.
  std::erase_if(theatre.mentions, [](const Theatre::Mention& it) {
    const bool has_it = it.widget->claimed_by == it.slot && it.widget->widget;
    if (it.slot->guest && (!has_it || it.slot->guest != it.widget)) unhang(*it.slot);
    return !has_it || it.slot->guest;
  });
  // Such a one still hangs in a slot that this pass hasn't emptied, for example on another stage.
  for (const auto& it : theatre.mentions)
    if (it.widget->parent) leave_for(theatre, *it.widget);
  if (!theatre.mentions.empty()) theatre.cast_stale = theatre.parts_stale = true;
  for (const auto& it : theatre.mentions) hang(*it.slot, *it.widget);
}

void unhang(Node& slot) {
  if (Theatre* const theatre = theatre_of(slot)) theatre->cast_stale = theatre->parts_stale = true;
  // The slot must have a guest: the pointer is followed unchecked.
  std::exchange(slot.guest, nullptr)->parent = nullptr;
  make_stale(slot);
}

Node::~Node() {
  // The node doesn't own its guest, which can outlive it and mustn't point back to it.
  if (guest) guest->parent = nullptr;
  for (const auto& it : content) it->parent = nullptr;  // somebody may still look at it
}

}  // namespace engine::inside
