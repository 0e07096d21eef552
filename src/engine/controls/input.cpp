/*
 * Shows a line of text that one edits, and carries out what the keyboard and the finger do to it.
 * The caller's Typing is what counts: input() makes a picture of it, while keys and touches change
 * it directly through the pointer kept in the node, then slide the text until the caret is seen.
 * Hands holds what the fields share: which one is in use, the text the keyboard only proposes, and
 * the time since the last change. note_focus() collects the fields that want the keyboard, and
 * focus_one_field() then leaves it to one.
 */
#include "engine/canvas/painting.h"
#include "engine/controls/typing.h"
#include "engine/tree/show.h"
#include "engine/tree/touch.h"

// A field in which one types, on one line.
namespace engine {

namespace inside {

namespace {

constexpr float SLACK = 3;  // so far an outline or the caret may stand out at the text's ends
constexpr Edges BESIDE_TEXT = {10, 2, 10, 2};
constexpr Seconds BLINKS = 0.45;
constexpr float ABOVE_KEYBOARD = 14;
constexpr double LIFTS = 14;       // a second
constexpr Seconds AT_ONCE = 0.02;  // faster than any finger

struct Letters {
  Text text = {};
  std::string hint = {};
  int caret = -1;  // -1: not seen now
  double slid = 0;
  int from = 0, till = 0;  // what is only proposed

  // No width is asked for, so a field doesn't grow while one types, and the height is that of a
  // letter, so an empty one is as tall as a full one.
  Vec least(Painter p) const {
    Text any = text;
    any.text = "A";
    return {0, p.measure(any).y};
  }

  // Where the text begins, when it takes so much room.
  float left(float taken, Vec size) const {
    // Of 300 in a field of 200, 106 are too many: slid 0 begins at 3, and slid 106 at -103, where
    // the text ends at 197. A text of 100 leaves 94 over, and centred it begins at 3 + 47 = 50.
    const float more = taken + 2 * SLACK - size.x;
    if (more > 0) return SLACK - std::clamp(float(slid), 0.f, more);
    return SLACK - more * (text.across == CENTRE ? 0.5f : text.across == END ? 1 : 0);
  }

  void paint(Painter p) const {
    Text line = text;
    // left() has already placed the line, so it mustn't be aligned a second time.
    line.across = BEGIN;
    line.lines = 1;
    line.yields = false;
    if (text.text.empty()) line.text = hint, line.colour.a *= 0.5f, line.outline = 0, line.shadow = {};
    const std::vector<float> carets = Recorder::of(p).palette.type.carets(line);
    // The largest rather than the last, since places go down where the text is read from right to
    // left.
    const float width = std::ranges::max(carets), x = left(width, p.size());
    p.faded(p.enabled() ? 1 : 0.5).draw(line, {x, 0, width + 1, p.size().y});
    if (from < till) {
      const auto [left, right] = std::minmax(carets[size_t(from)], carets[size_t(till)]);
      p.draw(Box{.fill = text.colour}, {x + left, p.size().y / 2 + text.size * 0.55, right - left, 1.5});
    }
    if (caret < 0 || !p.enabled()) return;
    // In an empty field the places are those of the hint, so only the first one counts.
    // Typing::AT_THE_END is cut to the last place.
    const size_t at = text.text.empty() ? 0 : std::min(size_t(caret), carets.size() - 1);
    const double height = text.size * 1.15;
    p.draw(Box{.fill = 0xfde047, .corners = 1}, {x + carets[at] - 1, (p.size().y - height) / 2, 2, height});
  }
};

// Looks through the whole part, depth first, because the letters lie some levels below the node
// that has the Typing.
Node* node_of_letters(Node& node) {
  if (node.look && dynamic_cast<const LookOf<Letters>*>(node.look.get())) return &node;
  for (const auto& it : node.content)
    if (Node* const found = node_of_letters(*it)) return found;
  return nullptr;
}

// Works on a copy: what is proposed is seen and measured, but stays out of the caller's text until
// it's typed.
Typing with_proposed(const Theatre& theatre, Typing field) {
  if (field.focused) add(field, hands_of(theatre).proposed);
  return field;
}

// As the field stands now: its picture may not know yet what was typed.
Letters letters_of(const Theatre& theatre, const Node& node, const Typing& field) {
  // The cast isn't checked, so the node has to come from node_of_letters().
  Letters letters = static_cast<const LookOf<Letters>&>(*node.look).look;
  letters.text.text = shown_text(with_proposed(theatre, field));
  letters.slid = field.slid;
  return letters;
}

// Moves the text as little as shows the caret.
void show_caret(Theatre& theatre, Node& node, Typing& field) {
  // Starts the blinking anew, so the caret is seen right after a change. edit() also measures from
  // here how fast backspaces follow each other.
  hands_of(theatre).since_typed = 0;
  theatre.pictures_stale = true;
  const Node* const text_node = node_of_letters(node);
  if (!text_node) return;
  const std::vector<float> carets = theatre.palette.type.carets(letters_of(theatre, *text_node, field).text);
  const int caret = with_proposed(theatre, field).caret;
  const float x = carets[std::min(size_t(std::max(0, caret)), carets.size() - 1)];
  const float room = std::max(0.f, text_node->size.x - 2 * SLACK);
  // With room for 200 and the caret at 250, a text not yet slid moves by 50; with the caret back
  // at 30 it moves to 30. The second clamp takes back what would leave a gap behind the text's
  // end, as after erasing.
  field.slid = std::clamp(float(field.slid), x - room, x);
  field.slid = std::clamp(float(field.slid), 0.f, std::max(0.f, std::ranges::max(carets) - room));
}

// As the player sees it: in a text that is read from right to left, the next character lies on the left.
void step_caret(Theatre& theatre, Node& node, Typing& field, int by) {
  if (const Node* const text_node = node_of_letters(node)) {
    const std::vector<float> carets =
        theatre.palette.type.carets(letters_of(theatre, *text_node, field).text);
    // At the end of the text it compares the last two places. Where there is just one, the step
    // keeps its direction.
    const size_t next = std::min(size_t(std::max(0, field.caret)) + 1, carets.size() - 1);
    if (next > 0 && carets[next] < carets[next - 1]) by = -by;
  }
  move_caret(field, by);
  show_caret(theatre, node, field);
}

// Null: there is none, or it isn't seen.
std::shared_ptr<Node> focused_field(Theatre& theatre) {
  settle(theatre);
  const auto node = hands_of(theatre).field.lock();
  // Asks the Typing itself and not node->focused, which is only as new as the last note_focus().
  const bool focused = node && is_seen(*node) && node->on && node->on->typing && node->on->typing->focused;
  return focused ? node : nullptr;
}

// One that is disabled keeps the focus for later, and takes nothing.
std::shared_ptr<Node> field_in_use(Theatre& theatre) {
  const auto node = focused_field(theatre);
  return node && is_enabled(*node) ? node : nullptr;
}

// To erase an emoji that is made of several letters, a phone's keyboard sends a backspace for each.
void edit(Hands& hands, Typing& field, std::string_view text) {
  // If one backspace erased 3 characters, the next 2 are swallowed as long as each comes within
  // AT_ONCE of the one before. Any other key ends that.
  const int erased_along = std::exchange(hands.erased_along, 0);
  if (text == BACKSPACE && erased_along > 0 && hands.since_typed < AT_ONCE)
    hands.erased_along = erased_along - 1;
  else if (text == BACKSPACE)
    hands.erased_along = erase_before_caret(field) - 1;
  else if (text == DELETE)
    erase_after_caret(field);
  else if (text == TO_BEGIN)
    set_caret(field, 0);
  else if (text == TO_END)
    field.caret = Typing::AT_THE_END;
  else
    add(field, text);
}

// Of all that are seen and enabled; after the last comes the first.
void focus_next_field(Theatre& theatre, const Node& from, ptrdiff_t by) {
  std::vector<Node*> fields;
  for (const SeenPart& it : parts_seen(theatre))
    if (it.enabled && !it.ghost && it.node->on && it.node->on->typing) fields.push_back(it.node);
  const ptrdiff_t count = std::ssize(fields), at = std::ranges::find(fields, &from) - fields.begin();
  // The field before keeps its focus for now. focus_one_field() takes it away, since it prefers
  // one that didn't have the keyboard. Adding count keeps the index from going below 0: from the
  // first of 3 backwards, (0 - 1 + 3) % 3 is 2.
  fields[size_t((at + by + count) % count)]->on->typing->focused = true;
  theatre.pictures_stale = true;
}

void type(Theatre& theatre, std::string_view text) {
  const Call call;
  const auto node = field_in_use(theatre);
  if (!node) return;
  Typing& field = *node->on->typing;
  hands_of(theatre).proposed.clear();
  if (text == "\n") {
    theatre.pictures_stale = true;
    // Given up before entered() is called, so that a focus set in there stays.
    field.focused = false;
    if (const auto entered = node->on->entered.copy()) entered();
    return;
  }
  if (text == TO_NEXT_FIELD || text == TO_FIELD_BEFORE)
    return focus_next_field(theatre, *node, text == TO_NEXT_FIELD ? 1 : -1);
  edit(hands_of(theatre), field, text);
  show_caret(theatre, *node, field);
}

// Without asking the pictures: a frame's end is no time for it.
Rect box_of_field(Theatre& theatre) {
  // An empty box stands for no field in use, and that is what blink_caret() and
  // lift_above_keyboard() go by.
  const auto node = hands_of(theatre).field.lock();
  return node && node->focused && is_seen(*node) && is_enabled(*node) ? box_of(place_of(*node), node->size)
                                                                      : Rect();
}

}  // namespace

void note_focus(Theatre& theatre, Node& node) {
  const bool focused = node.on->typing && node.on->typing->focused;
  Hands& hands = hands_of(theatre);
  if (focused) hands.focused.push_back(node.weak_from_this());
  // The rest is for a change only; otherwise the blinking would start anew and the proposed text
  // vanish each time.
  if (node.focused == focused) return;
  node.focused = focused;
  hands.since_typed = 0;
  hands.proposed.clear();
  theatre.parts_stale = true;
}

// False when a focus was taken away or the text slid, so that what was built with the old values
// no longer fits.
bool focus_one_field(Theatre& theatre) {
  Hands& hands = hands_of(theatre);
  const auto before = hands.field.lock();
  std::vector<std::shared_ptr<Node>> fields;
  for (const auto& it : hands.focused)
    if (const auto node = it.lock(); node && is_seen(*node)) fields.push_back(node);
  if (fields.empty()) return true;
  // The search leaves out the first of them, which is what it returns when it finds no other. So
  // with A and B, where B had the keyboard, A gets it, and a field that is alone keeps it.
  const auto newest =
      std::ranges::find_if(fields.rbegin(), fields.rend() - 1, [&](const auto& it) { return it != before; });
  hands.field = *newest;
  Typing& field = *(*newest)->on->typing;
  bool holds = true;
  // Compares the Typings and not the nodes: one that stands in several places must not lose its
  // own focus.
  for (const auto& it : fields)
    if (it->on->typing != &field) it->on->typing->focused = holds = false;
  const double slid = field.slid;
  if (*newest != before) show_caret(theatre, **newest, field);
  return holds && field.slid == slid;
}

void type_here(Theatre& theatre, Node& node, Vec on_glass) {
  if (const auto before = focused_field(theatre); before && before.get() != &node) stop_typing(theatre);
  Typing& field = *node.on->typing;
  field.focused = true;
  Node* const text_node = node_of_letters(node);
  if (!text_node) return;
  const Letters letters = letters_of(theatre, *text_node, field);
  const std::vector<float> carets = theatre.palette.type.carets(letters.text);
  // From the glass into the text's own frame, then from where the line begins, which is how the
  // carets are measured.
  const float x =
      place_of(*text_node).inverse()(on_glass).x - letters.left(std::ranges::max(carets), text_node->size);
  // Goes through all of them, as they needn't ascend. Of two equally near the earlier one wins.
  size_t nearest = 0;
  for (size_t i = 1; i < carets.size(); ++i)
    if (std::abs(carets[i] - x) < std::abs(carets[nearest] - x)) nearest = i;
  set_caret(field, nearest);
  show_caret(theatre, node, field);
}

// Unlike Enter, this doesn't call entered().
void stop_typing(Theatre& theatre) {
  const auto node = focused_field(theatre);
  if (!node) return;
  node->on->typing->focused = false;
  theatre.pictures_stale = true;
}

// True for any key while a field is in use, even for one that does nothing here.
bool type_key(Theatre& theatre, Key key) {
  const auto node = field_in_use(theatre);
  if (!node) return false;
  Typing& field = *node->on->typing;
  if (key == KEY_ENTER) type(theatre, "\n");
  if (key == KEY_BACK) stop_typing(theatre);
  if (key == KEY_LEFT) step_caret(theatre, *node, field, -1);
  if (key == KEY_RIGHT) step_caret(theatre, *node, field, 1);
  return true;
}

bool caret_shown(const Theatre& theatre) {
  // Seen from 0 to 0.45 s, hidden until 0.9 s, then seen again.
  return int(hands_of(theatre).since_typed / BLINKS) % 2 == 0;
}

void blink_caret(Theatre& theatre, Seconds real) {
  if (box_of_field(theatre).empty()) return;
  const bool shown = caret_shown(theatre);
  hands_of(theatre).since_typed += real;
  // New pictures only when the caret appears or vanishes, not in each frame.
  if (shown != caret_shown(theatre)) theatre.pictures_stale = true;
}

void lift_above_keyboard(Theatre& theatre, Seconds real) {
  Node& root = *theatre.root;
  const Rect field = box_of_field(theatre);
  const float lifted = -root.place.at.y;
  const float keyboard = float(theatre.stage.keyboard), free = theatre.frame.glass.y - keyboard;
  // The box is measured as already lifted, so that is added back, or the goal would shift with
  // each step. With 500 free above a keyboard of 300, a field that ends at 600 asks for 600 + 14 -
  // 500 = 114.
  const float wanted =
      field.empty() ? 0 : std::clamp(field.y + field.h + lifted + ABOVE_KEYBOARD - free, 0.f, keyboard);
  if (wanted == lifted) return;
  // The part of the way depends on the time passed, about a fifth in 1/60 s, so the speed is the
  // same at any frame rate. The last half is skipped, since it would otherwise only come closer
  // and make the parts stale for long.
  const float next = mix(lifted, wanted, 1 - std::exp(-LIFTS * real));
  root.place.at.y = -(std::abs(next - wanted) < 0.5f ? wanted : next);
  theatre.parts_stale = true;
}

Rect typed_at(Stage& stage) {
  return box_of_field(Backstage::theatre(stage));
}

void stop_typing(Stage& stage) {
  stop_typing(Backstage::theatre(stage));
}

void propose(Stage& stage, std::string_view text) {
  Theatre& theatre = Backstage::theatre(stage);
  const auto node = field_in_use(theatre);
  if (!node) return;
  // Replaces what was proposed before; an empty text takes it back.
  hands_of(theatre).proposed = text;
  show_caret(theatre, *node, *node->on->typing);
}

}  // namespace inside

using namespace inside;

void Stage::type(std::string_view text) {
  used();
  inside::type(*_theatre, text);
}

Part input(
    Typing* field, Text look, std::string hint, Place place, std::function<void()> entered, Part behind) {
  // Keeps the pointer, not a copy, so the Typing has to live as long as the part does.
  struct Typed {
    Typing* field;
    Closure entered;
  };
  const bool has_caret = field->focused && (!settling_now || caret_shown(*settling_now));
  const Typing seen = settling_now ? with_proposed(*settling_now, *field) : *field;
  look.text = shown_text(seen);
  Letters letters = {
      .text = std::move(look),
      .hint = std::move(hint),
      .caret = has_caret ? std::max(0, seen.caret) : -1,
      .slid = seen.slid};
  // With the caret behind "ab" and "cd" proposed, the line goes under characters 2 to 4.
  if (seen.text.size() > field->text.size())
    letters.from = characters_before_caret(*field), letters.till = characters_before_caret(seen);
  const Edges inside = place.inside == Edges() ? BESIDE_TEXT : place.inside;
  place.inside = {};
  place.lay = STACK;
  // Only the inner part clips, so a text that has slid is cut at the margin while what lies behind
  // still fills the whole field.
  return part(
      place,
      trait<Typed>(
          [](Reactions& on, Typed& it) { on.typing = it.field, on.entered.keep(it.entered); },
          {field, Backstage::closure(Reaction<>(std::move(entered)))}),
      std::move(behind),
      part({.inside = inside}, part({.clips = true}, std::move(letters))));
}

}  // namespace engine
