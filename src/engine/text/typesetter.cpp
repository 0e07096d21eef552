/*
 * Lays texts out in steps that share the lists in Insides: the callers fill stretches, put_all()
 * shapes them word by word into letters, break_lines() divides these into lines, cuts the last one
 * if need be and reorders each for reading from right to left, and place() makes the Paragraph.
 * set() keeps its results under a key of what they depend on; carets() and characters() compute
 * theirs anew. These two call count_characters() before any reordering, because it numbers letters
 * in the order in which they were shaped. The stretches merely point into the caller's text, so
 * each call fills them again.
 */
#include "engine/text/typesetter.h"

#include "engine/text/recent.h"
#include "engine/text/typefaces.h"

namespace engine::inside {

namespace {

// In parts of a text's size. Capitals stand in the middle of their line, so a caption in a button does too.
constexpr float LINE = 1.26f, CAPITALS = 0.7f, BASELINE = (LINE + CAPITALS) / 2;

constexpr size_t MOST_BYTES = 100'000;  // a whole evening's chat; more can only be an attack
constexpr std::string_view ELLIPSIS = "…";

struct Stretch {  // of a text, with one boldness
  std::string_view text;
  float wider = 0;  // each letter, in the text's units
};
Stretch stretch(std::string_view text, double bold, double size) {
  return {text, float(bold * size / 16)};  // as much as drawn_letter() thickens it
}

enum Kind : uint8_t { INK, SPACE, NEW_LINE };
struct Placed : Letter {  // in the text's units
  Kind kind = INK;
  uint16_t run = 0;
  size_t first = 0;  // of the text's characters that it stands for, when carets are asked for
};

// For "ab cd" broken at its space, the first line is begin 0, end 2, next 3.
struct Line {
  size_t begin = 0, end = 0, next = 0;  // letters; between end and next lies what the line's end swallows
  bool cut = false;
};

// Calls call(word, kind) for each word, space and line's end.
void each_word(std::string_view text, auto call) {
  // A \r parts words but is passed on as nothing, so \r\n makes one line end.
  for (size_t at = 0; at < text.size();) {
    const size_t end = std::min(text.size(), text.find_first_of(" \n\t\r", at));
    if (end > at) call(text.substr(at, end - at), INK);
    if (end < text.size() && text[end] != '\r')
      call(text.substr(end, 1), text[end] == '\n' ? NEW_LINE : SPACE);
    at = end + 1;
  }
}

}  // namespace

// One place more than there are characters: "é b" gives 0, 2, 3 and 4. Text beyond MOST_BYTES is
// left out, as in carets().
std::vector<size_t> characters_in(std::string_view text) {
  text = text.substr(0, MOST_BYTES);
  std::vector<size_t> places;
  std::vector<Character> characters;
  each_word(text, [&](std::string_view word, Kind) {
    read_characters(word, characters);
    for (const Character& it : characters)
      if (it.begins) places.push_back(size_t(word.data() - text.data()) + it.at);
  });
  places.push_back(text.size());
  return places;
}

struct Typesetter::Insides {
  Typefaces faces;
  Recent<std::shared_ptr<const Paragraph>> paragraphs{300'000};
  std::string key;  // of the paragraph that is asked for
  std::vector<Stretch> stretches;
  std::vector<Letter> shaped;
  std::vector<Placed> letters;
  std::vector<Line> lines;

  explicit Insides(const Files& resources) : faces(resources) {}

  std::shared_ptr<const Paragraph> paragraph(const Text& style, float width);  // of the stretches
  void write_key(const Text& style, float width);
  void put_all(float size);
  void put(std::string_view word, size_t run, float size, Kind);
  void break_lines(const Text&, float width);
  Line line_from(size_t begin, float width) const;
  void cut(Line&, float width, float size);
  float width_of(const Line&) const;
  void order_words(const Line&);
  void count_characters();
  void each_character(const Line&, auto call) const;
  Paragraph place(const Text&) const;
};

Typesetter::Typesetter(const Files& resources) : _insides(std::make_unique<Insides>(resources)) {}
Typesetter::~Typesetter() = default;

std::shared_ptr<const Paragraph> Typesetter::set(const Text& text, float width) {
  _insides->stretches.assign(1, stretch(text.text, text.bold, text.size));
  return _insides->paragraph(text, width);
}

std::shared_ptr<const Paragraph> Typesetter::set(
    std::span<const RichText::Run> runs, const Text& style, float width) {
  _insides->stretches.clear();
  for (const RichText::Run& run : runs)
    _insides->stretches.push_back(stretch(run.text, run.bold, style.size));
  return _insides->paragraph(style, width);
}

std::vector<float> Typesetter::carets(const Text& text) {
  _insides->stretches.assign(
      1, stretch(std::string_view(text.text).substr(0, MOST_BYTES), text.bold, text.size));
  _insides->put_all(float(text.size));
  _insides->count_characters();
  _insides->order_words({0, _insides->letters.size()});
  std::vector<float> carets(characters_in(text.text).size());
  _insides->each_character({0, _insides->letters.size()}, [&](size_t number, float from, float to) {
    // A character's end is the next one's beginning, so only the last needs `to`: two letters 10
    // wide give 0, 10 and 20.
    if (number + 1 < carets.size()) carets[number] = from;
    if (number + 2 == carets.size()) carets.back() = to;
  });
  return carets;
}

std::vector<Typesetter::CharacterBox> Typesetter::characters(
    std::span<const RichText::Run> runs, const Text& style, float width) {
  std::vector<CharacterBox> characters;
  _insides->stretches.clear();
  size_t begin = 0;
  for (const RichText::Run& run : runs) {
    const std::vector<size_t> begins = characters_in(run.text);
    // Places count over all runs, and so do the numbers from count_characters(), which thus index
    // this list.
    for (size_t i = 0; i + 1 < begins.size(); ++i) characters.push_back({begin + begins[i], {}});
    _insides->stretches.push_back(stretch(run.text, run.bold, style.size));
    begin += run.text.size();
  }
  _insides->put_all(float(style.size));
  _insides->count_characters();
  _insides->break_lines(style, width);
  float top = 0;
  for (const Line& line : _insides->lines) {
    _insides->each_character(line, [&](size_t number, float from, float to) {
      if (number < characters.size())
        characters[number].box = {std::min(from, to), top, std::abs(to - from), LINE * float(style.size)};
    });
    top += LINE * float(style.size) + float(style.line_gap);
  }
  return characters;
}

GlyphPicture Typesetter::draw(const Glyph& glyph, float pixels, float bold, float outline, float shift) {
  return _insides->faces.draw(glyph, pixels, bold, outline, shift);
}

std::shared_ptr<const Paragraph> Typesetter::Insides::paragraph(const Text& style, float width) {
  // This also shortens the stretches, so it has to come before put_all().
  write_key(style, width);
  if (const auto* known = paragraphs.find(key)) return *known;
  put_all(float(style.size));
  break_lines(style, width);
  auto paragraph = std::make_shared<const Paragraph>(place(style));
  return paragraphs.add(key, paragraph, paragraph->glyphs.size() + 10);
}

// All that the paragraph depends on, as one text.
void Typesetter::Insides::write_key(const Text& style, float width) {
  key.clear();
  const auto add = [&](auto value) { key.append(reinterpret_cast<const char*>(&value), sizeof value); };
  add(float(style.size)), add(float(style.line_gap)), add(width);
  add(style.lines), add(style.across), add(style.yields);
  size_t left = MOST_BYTES;
  for (Stretch& it : stretches) {
    it.text = it.text.substr(0, left);
    left -= it.text.size();
    // The length goes first, so that "ab" and "c" don't get the key of "a" and "bc". Of stretches
    // with 60'000 and 50'000 bytes the second keeps 40'000.
    add(it.wider), add(uint32_t(it.text.size()));
    key += it.text;
  }
}

void Typesetter::Insides::put_all(float size) {
  letters.clear();
  for (size_t run = 0; run < stretches.size(); ++run)
    each_word(stretches[run].text, [&](std::string_view word, Kind kind) { put(word, run, size, kind); });
}

void Typesetter::Insides::put(std::string_view word, size_t run, float size, Kind kind) {
  shaped.clear();
  // Tabs and line ends are shaped as a space, which gives them a letter to count and to put a
  // caret at.
  faces.shape(kind == INK ? word : " ", shaped);
  for (const Letter& letter : shaped) {
    Placed& it = letters.emplace_back(Placed{letter, kind, uint16_t(run)});
    // A mark without a width of its own isn't widened, or it would push the following letters
    // away.
    const float wider = it.width > 0 ? stretches[run].wider : 0;
    it.width = kind == NEW_LINE ? 0 : it.width * size + wider;
    it.offset = {it.offset.x * size + wider / 2, it.offset.y * size};
  }
}

void Typesetter::Insides::break_lines(const Text& style, float width) {
  constexpr float NO_END = 1e9f;
  const size_t most = size_t(std::max(1, style.lines));
  const float slack = 0.01f + width * 1e-4f;  // what was measured fits into its own measure
  const float room = width > 0 ? width + slack : NO_END;
  // A single line isn't wrapped; unless the style yields, it may also run past its width without
  // being cut for that. A width of 0 sets no limit.
  const float wraps = most > 1 ? room : NO_END, yields = most > 1 || style.yields ? room : NO_END;

  lines.clear();
  for (size_t at = 0;;) {
    Line line = line_from(at, wraps);
    // A text that ends in a line end gets one more, empty line: for "a\n" the first line swallows
    // the last letter, and the next is {2, 2, 2}. An empty text has one line too, so lines.back()
    // exists in place().
    const bool last =
        line.next >= letters.size() && (line.next == line.end || letters.back().kind != NEW_LINE);
    const auto ends_with_space = [&] { return line.end > line.begin && letters[line.end - 1].kind == SPACE; };
    // Spaces at the end don't get a line cut: they're dropped before it's measured again.
    if (width_of(line) > yields)
      while (ends_with_space()) --line.end;
    if (lines.size() + 1 == most && (!last || width_of(line) > yields)) cut(line, yields, float(style.size));
    // Only now, since lines are broken in the order in which words are read.
    order_words(line);
    lines.push_back(line);
    if (last || lines.size() == most) return;
    at = line.next;
  }
}

// Where letters are left, next lies beyond begin, so break_lines() always gets on.
Line Typesetter::Insides::line_from(size_t begin, float width) const {
  float x = 0;
  size_t end = begin, next = begin;  // where it may end
  for (size_t i = begin; i < letters.size(); ++i) {
    const Placed& it = letters[i];
    if (it.kind == NEW_LINE) return {begin, i, i + 1};
    x += it.width;
    if (it.kind == SPACE) {
      // The end stays before the first of several spaces while next passes the last: two spaces
      // between "ab" and "cd" give 2 and 4.
      if (i == begin || letters[i - 1].kind != SPACE) end = i;
      next = i + 1;
    } else if (x > width && i > begin) {
      if (next > begin) return {begin, end, next};
      // Glyphs with 0 characters belong to the one before, so the break moves back to where a
      // character begins. If that is the line's first, it stays whole and sticks out.
      size_t whole = i;  // a word wider than the line breaks before any character but its first
      while (letters[whole].characters == 0 && whole > begin) --whole;
      if (whole > begin) return {begin, whole, whole};
    } else if (it.may_break) {
      end = next = i + 1;
    }
  }
  return {begin, letters.size(), letters.size()};
}

float Typesetter::Insides::width_of(const Line& line) const {
  float width = 0;
  for (size_t i = line.begin; i < line.end; ++i) width += letters[i].width;
  return width;
}

// Leaves as much of the line as stands before the … that ends it.
void Typesetter::Insides::cut(Line& line, float width, float size) {
  while (line.end < letters.size() && letters[line.end].kind != NEW_LINE) ++line.end;
  const size_t run = letters.empty() ? 0 : letters[std::min(line.end, letters.size() - 1)].run;
  const size_t dots = letters.size();
  put(ELLIPSIS, run, size, INK);
  for (size_t i = dots; i < letters.size(); ++i) width -= letters[i].width;
  float x = 0;
  size_t fits = line.begin;
  // `x` is what stands before letter i. With letters 10 wide, a … of 8 and a width of 30, 22 are
  // left: fits stops at 2, and the line is 28 wide.
  for (size_t i = line.begin; i < line.end && x <= width; x += letters[i++].width)
    if (letters[i].characters > 0) fits = i;
  if (x <= width) fits = line.end;
  while (fits > line.begin && letters[fits - 1].kind == SPACE) --fits;
  for (size_t i = dots; i < letters.size() && fits > line.begin; ++i) letters[i].run = letters[fits - 1].run;
  // The … takes the place of what is cut off.
  letters.erase(letters.begin() + ptrdiff_t(fits), letters.begin() + ptrdiff_t(dots));
  // Everything behind the cut was erased, later lines' letters too, so only the last line allowed
  // may come here.
  line = {line.begin, letters.size(), letters.size(), true};
}

// Puts words that are read from right to left into that order. The letters of each were shaped in it.
void Typesetter::Insides::order_words(const Line& line) {
  const auto direction = [this](size_t i) { return letters[i].kind == INK ? letters[i].direction : NEUTRAL; };
  const auto is_word = [&](size_t i) { return letters[i].kind == INK; };
  for (size_t begin = line.begin; begin < line.end; ++begin) {
    if (direction(begin) != RIGHT_TO_LEFT) continue;
    size_t end = begin;  // after the last such letter before one that is read from left to right
    for (size_t i = begin; i < line.end && direction(i) != LEFT_TO_RIGHT; ++i)
      if (direction(i) == RIGHT_TO_LEFT) end = i + 1;
    // This swaps the words but also flips each one's letters, so the loop below turns each word
    // back: "ab cd" becomes "dc ba", then "cd ab".
    std::reverse(letters.begin() + ptrdiff_t(begin), letters.begin() + ptrdiff_t(end));
    for (size_t i = begin; i < end; ++i) letters[i].reversed |= letters[i].kind == SPACE;
    for (size_t word = begin; word < end; ++word) {
      size_t next = word + 1;
      while (next < end && is_word(next) && is_word(word) && direction(next) == direction(word)) ++next;
      std::reverse(letters.begin() + ptrdiff_t(word), letters.begin() + ptrdiff_t(next));
      word = next - 1;
    }
    // Whatever stands at end isn't read from right to left, so the loop's step may pass over it.
    begin = end;
  }
}

// Numbers the characters as they're read: where that is from right to left, the first stands last.
void Typesetter::Insides::count_characters() {
  size_t count = 0;
  for (size_t begin = 0, end; begin < letters.size(); begin = end) {
    // Letters go on while one shaping from right to left lasts; any other letter is a group of its
    // own, numbered as it stands.
    const auto goes_on = [&](const Placed& it) {
      return it.reversed && letters[begin].reversed && it.kind == INK && it.face == letters[begin].face;
    };
    size_t whole = 0;
    for (end = begin; end < letters.size() && (end == begin || goes_on(letters[end])); ++end)
      whole += letters[end].characters;
    // Of three letters with one character each, the first gets count + 2, the last count + 0.
    size_t left = whole;
    for (size_t i = begin; i < end; ++i) left -= letters[i].characters, letters[i].first = count + left;
    count += whole;
  }
}

// Calls call(number, from, to) for each character that a reader counts. Where one reads from right to left,
// `from` is its right side.
void Typesetter::Insides::each_character(const Line& line, auto call) const {
  float begin = 0, end = 0;
  for (size_t i = line.begin, next; i < line.end; i = next, begin = end) {
    for (next = i; next < line.end && (next == i || letters[next].characters == 0); ++next)
      end += letters[next].width;
    const Placed& it = letters[i];
    const float from = it.reversed ? end : begin, to = it.reversed ? begin : end;
    // Several characters in one glyph share it evenly: three in one from 10 to 40 get 10 each.
    // Read from right to left, `each` is negative and the steps lead from 40 down.
    const float each = (to - from) / float(std::max<int>(1, it.characters));
    for (size_t c = 0; c < it.characters; ++c)
      call(it.first + c, from + each * float(c), from + each * float(c + 1));
  }
}

Paragraph Typesetter::Insides::place(const Text& style) const {
  const float size = float(style.size), height = LINE * size;
  Paragraph all;
  all.cut = lines.back().cut;
  all.glyphs.reserve(letters.size());
  for (const Line& line : lines) all.size.x = std::max(all.size.x, width_of(line));
  float top = 0;
  for (const Line& line : lines) {
    const float left = all.size.x - width_of(line);
    // With a widest line of 100, one of 60 starts at 40 for END and at 20 for CENTRE.
    float x = style.across == END ? left : style.across == CENTRE ? left / 2 : 0;
    // At size 20 a line is 25.2 high and its baseline lies at 19.6; capitals, 14 high, leave 5.6
    // above and below.
    const float baseline = top + BASELINE * size;
    for (size_t i = line.begin; i < line.end; ++i) {
      const Placed& it = letters[i];
      // Spaces and line ends make no glyph, they only move x. Offsets point up, places down, hence
      // the minus.
      if (it.kind == INK)
        all.glyphs.push_back({it.face, it.run, it.number, Vec(x + it.offset.x, baseline - it.offset.y)});
      x += it.width;
    }
    all.baselines.push_back(baseline);
    // Taken before line_gap is added, so no gap follows the last line.
    all.size.y = top + height;
    top += height + float(style.line_gap);
  }
  return all;
}

void Typesetter::expect_emoji() {
  _insides->faces.expect_emoji();
}

}  // namespace engine::inside
