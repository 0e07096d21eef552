/*
 * Shows the chosen one of several texts on a button and, while it's open, the list of them on a
 * layer above. A press notes the touched part in Hands, and the tap after it records there which
 * drop-down is open, over which button, and how far the list is scrolled. When the drop-down is
 * built the next time it recognises itself in that record and adds the list to its content. The
 * record goes when a choice is made, on a press elsewhere, on the back key, or when
 * close_lost_choices() finds that the button has gone or moved.
 */
#include "engine/tree/touch.h"

namespace engine {

using namespace inside;

namespace {

constexpr float ROW_HEIGHT = 42, ROW_GAP = 2, PADDING = 7;
constexpr float MOST_ROWS = 7.5;  // a longer list scrolls, and shows that it does
constexpr int ABOVE_SCREENS = 5'000;
constexpr Edges BESIDE_TEXT = {14, 2, 12, 2};

struct Arrow {
  bool up = false;
  Vec least(Painter) const { return {16, 16}; }
  void paint(Painter p) const {
    const Vec middle = p.size() * 0.5;
    const float tip = up ? -4 : 4;
    const Painter dimmed = p.faded(p.enabled() ? 1 : 0.4);
    dimmed.line(
        {middle + Vec(-6, -tip * 0.8f), middle + Vec(0, tip), middle + Vec(6, -tip * 0.8f)},
        {.colour = 0xfde047, .width = 3.5, .round = true});
  }
};

struct Entry {
  bool chosen = false;
  void paint(Painter p) const {
    const bool lit = p.enabled() && (p.held() || p.pointed_at());
    if (chosen)
      p.draw(Box{.fill = {0xfde047, 0xeab308}, .corners = 8});
    else if (lit)
      p.draw(Box{.fill = {WHITE, 0.18}, .corners = 8});
  }
};

Text faded(Text text, bool enabled) {
  if (!enabled) text.colour.a *= 0.38f, text.outline_colour.a *= 0.38f, text.shadow = {};
  return text;
}

// Between n rows lie n - 1 gaps: 2 rows take 2 * 44 - 2 = 86, which is 42 + 2 + 42.
float height_of(float rows) {
  return rows * (ROW_HEIGHT + ROW_GAP) - ROW_GAP;
}

// Leaves out the node's own scrolling, which doesn't move the node itself. The sum is compared
// later, to tell whether the button has moved under its list.
Vec scrolled_around(const Node& node) {
  Vec sum;
  for (const Node* it = node.parent; it; it = it->parent) sum += it->scrolled;
  return sum;
}

// The same field may stand in several places at once.
DropDown next_drop_down(Theatre& theatre, const int* field) {
  // The count tells apart those with the same field: the first gets 0, the second 1. It starts
  // again with each picture, so they have to be built in the same order to be recognised.
  Hands& hands = hands_of(theatre);
  if (std::exchange(hands.drop_downs_in, picture_number()) != picture_number()) hands.drop_downs.clear();
  const DropDown drop_down = {field, theatre.asking, std::ranges::count(hands.drop_downs, field)};
  hands.drop_downs.push_back(field);
  return drop_down;
}

void open(Theatre& theatre, const DropDown& drop_down, size_t rows) {
  Hands& hands = hands_of(theatre);
  const auto button = hands.pressed_drop_down.lock();
  if (!button) return;
  hands.open_choices = {drop_down, button, scrolled_around(*button), theatre.pass};
  const float seen = height_of(std::min(float(rows), MOST_ROWS));
  // Puts the chosen row in the middle. With 20 rows, 328 are seen; for row 10 that gives 440 - 143
  // = 297, so it begins 143 below the upper edge. For the first rows the result is below 0.
  hands.choices_scrolled = {0, float(*drop_down.field) * (ROW_HEIGHT + ROW_GAP) - (seen - ROW_HEIGHT) / 2};
}

Part choices_of(
    Theatre& theatre,
    int* field,
    const Text& look,
    const std::vector<Choice>& choices,
    const std::function<void()>& chosen,
    Part sheet) {
  Hands& hands = hands_of(theatre);
  const auto button = hands.open_choices->button.lock();
  // Tells close_lost_choices() that the list was built in this pass. A drop-down that is no longer
  // built leaves an old number here, and its list closes.
  hands.open_choices->seen_in = theatre.pass;
  const auto close = [&hands] { hands.open_choices.reset(); };
  int count = 0;
  const auto entry = [&](const Choice& it) {
    // The number comes from the order of the calls, so the choices must be gone through once, from
    // first to last.
    const int number = count++;
    Text text = faded(look, it.enabled);
    text.text = it.text;
    if (number == *field) text.colour = 0x1e0f02, text.outline = 0, text.shadow = {};
    const auto choose = [field, number, close, chosen] {
      close();
      // Choosing what was chosen already closes the list and calls nothing.
      if (std::exchange(*field, number) != number && chosen) chosen();
    };
    return part(
        Entry{number == *field},
        {.least = {0, ROW_HEIGHT}, .across = WHOLE, .inside = {10, 0, 12, 0}, .enabled = it.enabled},
        on_tap(choose),
        std::move(text));
  };
  const float rows = std::min(float(choices.size()), MOST_ROWS);
  return part(
      {.down = END, .lay = POINT, .layer = ABOVE_SCREENS},
      part({}, everywhere(), key(KEY_BACK), on_press([close](Hold) { close(); })),
      part(
          {.at = {0, 5},
           .least = {button ? button->size.x : 0, height_of(rows) + 2 * PADDING},
           .across = BEGIN,
           .down = BEGIN,
           .solid = true},
          floats(),
          std::move(sheet),
          part(
              {.inside = PADDING},
              part(
                  {.lay = COLUMN, .gap = ROW_GAP},
                  scrolls(DOWN, &hands.choices_scrolled),
                  each(choices, entry)))));
}

}  // namespace

void inside::close_lost_choices(Theatre& theatre) {
  std::optional<OpenChoices>& choices = hands_of(theatre).open_choices;
  if (!choices) return;
  const auto button = choices->button.lock();
  if (button && choices->seen_in == theatre.pass && is_seen(*button) && is_enabled(*button) &&
      scrolled_around(*button) == choices->button_scrolled)
    return;
  choices.reset();
  theatre.pictures_stale = true;
}

Part drop_down(
    int* field,
    Text look,
    std::vector<Choice> choices,
    Place place,
    std::function<void()> chosen,
    Part behind,
    Part sheet) {
  Theatre* const theatre = settling_now;
  if (!theatre) return {};
  // Counted even while closed, or a later one with the same field would get another number and
  // lose its open list.
  const DropDown drop_down = next_drop_down(*theatre, field);
  const auto& open_choices = hands_of(*theatre).open_choices;
  const bool is_open = open_choices && open_choices->of == drop_down;
  // A field that points at no choice, such as -1, shows an empty text.
  const bool known = *field >= 0 && size_t(*field) < choices.size();
  if (look.across == CENTRE) look.across = BEGIN;
  Text seen = faded(look, place.enabled);
  seen.text = known ? choices[size_t(*field)].text : "";
  seen.yields = true;
  // The margin goes to the row with the text instead of the whole part, so that what lies behind
  // reaches the edges.
  const Edges inside = place.inside == Edges() ? BESIDE_TEXT : place.inside;
  place.inside = {};
  place.lay = STACK;
  const size_t rows = choices.size();
  return part(
      place,
      on_press([theatre](Hold hold) { hands_of(*theatre).pressed_drop_down = Backstage::touch(hold).part; }),
      on_tap([theatre, drop_down, rows] { open(*theatre, drop_down, rows); }),
      std::move(behind),
      part({.lay = ROW, .gap = 8, .inside = inside}, part(std::move(seen), {.share = 1}), Arrow{is_open}),
      !is_open ? Part() : choices_of(*theatre, field, look, choices, chosen, std::move(sheet)));
}

}  // namespace engine
