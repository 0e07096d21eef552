// Only what has changed is laid out again. Whatever changes, it must come out as if all of it were new.
#include <gtest/gtest.h>

#include "engine/tree/theatre.h"

namespace {

struct Tree {  // a part, and those that lie in it
  Place place = {};
  std::string text = {};
  std::vector<Tree> content = {};

  // lines goes from 0 to 3 with the length of the text, so a new text may change this setting
  // along with the words: 10 characters give 2.
  Part picture() const {
    return part(
        Text{.text = text, .size = 14, .lines = int(text.size() % 4)},
        place,
        each(content, [](const Tree& it) { return it.picture(); }));
  }
};

// An entry copies one field and leaves the rest, so a relayout that overlooks that field has no
// other change to hide it. turn and scale have no entry: a part keeps those it was made with.
constexpr void (*FIELDS[])(Place&, const Place&) = {
    [](Place& it, const Place& other) { it.at = other.at; },
    [](Place& it, const Place& other) { it.least = other.least; },
    [](Place& it, const Place& other) { it.across = other.across; },
    [](Place& it, const Place& other) { it.down = other.down; },
    [](Place& it, const Place& other) { it.share = other.share; },
    [](Place& it, const Place& other) { it.lay = other.lay; },
    [](Place& it, const Place& other) { it.columns = other.columns; },
    [](Place& it, const Place& other) { it.gap = other.gap; },
    [](Place& it, const Place& other) { it.inside = other.inside; },
    [](Place& it, const Place& other) { it.pack = other.pack; },
    [](Place& it, const Place& other) { it.visible = other.visible; }};

struct RandomTrees {
  Random random;

  double maybe(int most) { return random.chance(0.4) ? random.pick(most) : 0; }
  Place place() {
    // Initializers in braces run from left to right, so a seed draws the same values in the same
    // order on any compiler. pick() stays below its argument, hence WHOLE + 1 and POINT + 1 where
    // the last value may come out too.
    Place place = {
        .at = {maybe(40), maybe(40)},
        .least = {maybe(120), maybe(80)},
        .across = Side(int(maybe(WHOLE + 1))),
        .down = Side(int(maybe(WHOLE + 1))),
        .share = random.chance(0.1) ? random.between(1, 4) : 0,
        .lay = Lay(random.pick(POINT + 1)),
        .columns = 1 + random.pick(4),
        .gap = maybe(12),
        .inside = {maybe(9), maybe(9), maybe(9), maybe(9)},
        .pack = Side(random.pick(WHOLE)),
        .visible = !random.chance(0.1)};
    if (random.chance(0.1)) place.turn = 1, place.scale = {0.5, 2};
    return place;
  }
  std::string text() {
    std::string text;
    for (int words = random.pick(12); words > 0; --words)
      text += std::string(size_t(1 + random.pick(9)), 'o') + ' ';
    return text;
  }
  Tree make(int depth) {
    Tree it = {place(), text()};
    // At depth 0 there is no content, and elsewhere four parts at most, so make(4) goes no more
    // than five levels deep.
    for (int i = depth > 0 ? random.pick(5) : 0; i > 0; --i) it.content.push_back(make(depth - 1));
    return it;
  }
  void change(Tree& all) {  // something, somewhere in it
    Tree* it = &all;
    // Stops at a leaf, or with a chance of one in four at a part with content, so changes strike
    // near the root as well as deep down.
    while (!it->content.empty() && random.chance(0.75))
      it = &it->content[size_t(random.pick(int(it->content.size())))];
    switch (random.pick(4)) {
      case 0:
        FIELDS[random.pick(std::size(FIELDS))](it->place, place());
        break;
      case 1:
        it->text = text();
        break;
      case 2:
        it->content.push_back(make(1));
        break;
      case 3:
        // Taking the first moves those after it to a lower index. If there is none, nothing
        // changes, and the old places have to come out again.
        if (!it->content.empty()) it->content.erase(it->content.begin());
        break;
    }
  }
};

std::vector<Rect> places(Stage& stage) {
  std::vector<Rect> all;
  // The boxes are compared as one list, so a part too many, too few or in another order fails just
  // as a wrong box does.
  for (const inside::SeenPart& it : parts_seen(inside::Backstage::theatre(stage)))
    all.push_back(inside::box_of(it.place, it.node->size));
  return all;
}

TEST(Layout, of_what_has_changed_is_as_if_all_were_new) {
  for (uint64_t seed = 1; seed <= 500; ++seed) {
    RandomTrees trees{Random(seed)};
    Tree tree = trees.make(4);
    Stage stage;
    // The tree is held by reference, so its changes reach this stage without another shows(). They
    // pile up on it, and what one leaves stale may still show after a later one.
    stage.shows([&] { return tree.picture(); });
    for (int change = 0; change < 8; ++change) {
      // Lays out the tree before the change. Without this the first comparison would be between
      // two new layouts and prove nothing.
      places(stage);
      trees.change(tree);
      const std::vector<Rect> now = places(stage);
      const long arranged = inside::Backstage::theatre(stage).arranged;
      places(stage);
      ASSERT_EQ(inside::Backstage::theatre(stage).arranged, arranged)
          << "laid out again without a change, seed " << seed;
      Stage fresh;
      fresh.shows([&] { return tree.picture(); });
      ASSERT_EQ(now, places(fresh)) << "seed " << seed << ", change " << change;
    }
  }
}

}  // namespace
