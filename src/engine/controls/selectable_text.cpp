/*
 * Shows text of which a range can be marked and copied. picture() gives the look the text and the
 * range, and leads presses and drags back here. below() turns a hold's place into a byte offset in
 * _letters; drag() and rest() store such offsets as _from and _till, and copy() hands the bytes
 * between them to the device. A mouse drag marks, a resting finger marks a word and copies it at
 * once, and the keyboard copies what is marked.
 */
#include "engine/selectable_text.h"

#include "engine/canvas/painting.h"
#include "engine/tree/touch.h"

namespace engine {

using namespace inside;

namespace {

constexpr Seconds RESTS = 0.5;
constexpr Colour MARKED = {0x38bdf8, 0.45};
constexpr std::string_view BLANKS = " \n", AROUND_WORDS = ".,;:!?()\"";

struct Marked {
  RichText text;
  size_t from = 0, till = 0;

  Vec least(Painter p) const { return text.least(p); }
  void paint(Painter p) const {
    if (from < till)
      for (const auto& it : Recorder::of(p).palette.type.characters(text.runs, text.style, p.size().x))
        if (it.begin >= from && it.begin < till) p.draw(Box{.fill = MARKED}, it.box);
    p.draw(text);
  }
};

std::string letters_of(const RichText& text) {
  std::string letters;
  for (const RichText::Run& run : text.runs) letters += run.text;
  return letters;
}

}  // namespace

// _letters is made from _text, which must be declared before it, since the argument has been moved
// away by then.
SelectableText::SelectableText(Device& device, RichText text)
    : _device(device), _text(std::move(text)), _letters(letters_of(_text)) {}

// The nearest place between two characters, first of all on the nearest line.
size_t SelectableText::below(const Hold& hold) const {
  constexpr float WIDER_THAN_ANY_LINE = 10'000;
  const auto part = Backstage::touch(hold).part.lock();
  const Theatre* const theatre = part ? theatre_of(*part) : nullptr;
  if (!theatre) return 0;
  const auto characters = theatre->palette.type.characters(_text.runs, _text.style, part->size.x);
  const Vec at = hold.at();
  size_t nearest = 0;
  float least = std::numeric_limits<float>::max();
  for (size_t i = 0; i < characters.size(); ++i) {
    const Rect& box = characters[i].box;
    if (box.empty()) continue;
    // One pixel above or below a line costs 10,000, more than any way along it, so the line
    // decides first and the nearest edge of a character second.
    const float aside = std::max({0.f, box.y - at.y, at.y - box.y - box.h}) * WIDER_THAN_ANY_LINE;
    const size_t next = i + 1 < characters.size() ? characters[i + 1].begin : _letters.size();
    for (const auto& [x, place] : {std::pair(box.x, characters[i].begin), {box.x + box.w, next}})
      if (const float away = aside + std::abs(at.x - x); away < least) least = away, nearest = place;
  }
  return nearest;
}

void SelectableText::press(const Hold& hold) {
  if (hold.by() == KEYBOARD) copy();
  if (hold.by() == FINGER) _rests = rest(hold);
}

void SelectableText::drag(Hold hold) {
  if (hold.by() != MOUSE) return;
  hold.keep();
  const size_t here = below(hold);
  // Until the mouse moves, the place under it becomes the fixed end. Pressed at 9 and dragged to
  // 4, the range is 4 to 9.
  if (hold.moved() == Vec()) _pressed = here;
  std::tie(_from, _till) = std::minmax(_pressed, here);
}

Task SelectableText::rest(Hold finger) {
  co_await seconds(RESTS, REAL);
  if (!finger.on()) co_return;
  const size_t here = below(finger);
  const std::string_view all = _letters;
  const size_t begin = all.substr(0, here).find_last_of(BLANKS) + 1;  // 0: there is none
  const std::string_view word = all.substr(begin, all.find_first_of(BLANKS, here) - begin);
  // In "(ab)," these two give 1 and 3. A word of nothing but such signs puts _from at its end and
  // _till at its beginning, so copy() does nothing.
  _from = begin + std::min(word.size(), word.find_first_not_of(AROUND_WORDS));
  _till = begin + word.find_last_not_of(AROUND_WORDS) + 1;
  copy();
}

void SelectableText::copy() {
  if (_from >= _till) return;
  _device.copy(_letters.substr(_from, _till - _from));
  copied();
}

Part SelectableText::picture() {
  return part(
      Marked{_text, _from, _till},
      {},
      key(KEY_COPY),
      on_press([this](const Hold& hold) { press(hold); }),
      inside::follows([this](const Hold& hold) { drag(hold); }));
}

}  // namespace engine
