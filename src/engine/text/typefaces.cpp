/*
 * Shares a text out among three typefaces. shape() first tries the short way, which looks up
 * glyphs and widths in tables and gives up at the first character they lack; then it reads the
 * text into characters, picks a face for each cluster and has each stretch of one face shaped in
 * one go. A typeface is made when it's first asked for, and both ways append the same kind of
 * letters.
 */
#include "engine/text/typefaces.h"

#include <ft2build.h>
#include FT_FREETYPE_H

#include "engine/core/files.h"
#include "engine/text/drawn_letters.h"

namespace engine::inside {

namespace {

// In the order of LETTERS, SYMBOLS and EMOJI, which index it and _faces.
constexpr const char* FILES[] = {
    "src/assets/fonts/Dosis-Bold.otf",
    "src/assets/fonts/DejaVuSans-Bold.ttf",
    "src/assets/fonts/NotoColorEmoji.ttf"};
constexpr int LETTERS = 0, SYMBOLS = 1;

// No stored width is below 0, as width() sees to, so this marks a pair not yet measured.
constexpr float UNKNOWN = -1;

}  // namespace

Typefaces::Typefaces(const Files& resources) : _resources(resources), _widths(256 * 256, UNKNOWN) {
  FT_Init_FreeType(&_library);
  for (uint32_t code = ' '; code < 256; ++code)
    if (!is_invisible(code)) _plain[code] = face(LETTERS).glyph(code);
}

Typefaces::~Typefaces() {
  // FreeType's library frees the faces that are still open, so they have to be closed before it.
  for (auto& face : _faces) face.reset();
  FT_Done_FreeType(_library);
}

Typeface& Typefaces::face(int number) {
  std::unique_ptr<Typeface>& face = _faces[size_t(number)];
  if (!face) face = std::make_unique<Typeface>(_library, _resources, FILES[number], uint16_t(number));
  return *face;
}

void Typefaces::expect_emoji() {
  // Making the Typeface asks for the mapped file; the libraries open it at its first glyph.
  face(EMOJI);
}

void Typefaces::shape(std::string_view text, std::vector<Letter>& letters) {
  if (shape_plainly(text, letters)) return;
  read_characters(text, _characters);
  const std::span<const Character> all = _characters;
  const auto cluster = [&](size_t begin) {
    size_t end = begin + 1;
    while (end < all.size() && !all[end].begins) ++end;
    return all.subspan(begin, end - begin);
  };
  for (size_t begin = 0, end = 0; begin < all.size(); begin = end) {
    const int face = face_for(cluster(begin));
    do end += cluster(end).size();
    while (end < all.size() && face_for(cluster(end)) == face);
    this->face(face).shape(all.subspan(begin, end - begin), letters);
    // Each face's shape() sees its own stretch alone, so the break between two stretches is
    // settled here.
    if (end < all.size() && !letters.empty())
      letters.back().may_break = may_break_between(all[end - 1].code, all[end].code);
  }
}

// Characters that are followed by U+FE0F, and the younger pictures, are sought among the emoji first, all
// others there last.
int Typefaces::face_for(std::span<const Character> cluster) {
  const uint32_t first = cluster[0].code;
  const auto holds = [&](uint32_t code) {
    return std::ranges::any_of(cluster, [&](const Character& it) { return it.code == code; });
  };
  const bool young = first == LIGHTNING || first >= FIRST_EMOJI;
  const bool picture = holds(SHOWN_AS_PICTURE) || (young && !holds(SHOWN_AS_LETTER));
  const auto order = picture ? std::array{EMOJI, LETTERS, SYMBOLS} : std::array{LETTERS, SYMBOLS, EMOJI};
  for (const int face : order)
    if (std::ranges::all_of(cluster, [&](const Character& it) {
          return is_invisible(it.code) || this->face(face).glyph(it.code);
        }))
      return face;
  for (const int face : order)  // at least the letter, without what modifies it
    if (this->face(face).glyph(first)) return face;
  return SYMBOLS;  // its sign for what is missing is a plain box
}

// Most texts consist of Western Europe's letters, whose places follow from each letter and its neighbour.
// HarfBuzz is asked once for each such pair; that makes a text that changes in each frame ten times cheaper.
bool Typefaces::shape_plainly(std::string_view text, std::vector<Letter>& letters) {
  const size_t before = letters.size();
  uint8_t last = 0;
  for (size_t at = 0; at < text.size();) {
    // Two bytes make one Latin-1 code: 0xc3 0xa9 gives 3 << 6 | 0x29, or 0xe9, which is é.
    // Whatever else lies above 0x7f becomes 0, for which _plain has no glyph.
    auto code = uint8_t(text[at++]);
    if ((code == 0xc2 || code == 0xc3) && at < text.size() && (text[at] & 0xc0) == 0x80)
      code = uint8_t((code & 3) << 6 | (text[at++] & 0x3f));
    else if (code >= 0x80)
      code = 0;
    if (_plain[code] == 0) {
      // The letters added so far go, so that shape() starts afresh without doubles.
      letters.resize(before);
      return false;
    }
    if (last) {
      // A letter's width depends on the next one, so it's filled in a step later.
      letters.back().width = width(last, code);
      letters.back().may_break = may_break_between(last, code);
    }
    letters.push_back(
        {.number = _plain[code],
         .face = LETTERS,
         .characters = 1,
         .direction = std::isalpha(code) || code >= 0xc0 ? LEFT_TO_RIGHT : NEUTRAL});
    last = code;
  }
  if (last) letters.back().width = width(last, 0);
  return true;
}

float Typefaces::width(uint8_t character, uint8_t next) {
  float& width = _widths[size_t(character) << 8 | next];
  if (width == UNKNOWN) {
    const Character pair[] = {{character}, {next}};
    std::vector<Letter> letters;
    // The distance between the pair shows in the first letter's advance; next 0 means that none
    // follows.
    face(LETTERS).shape(std::span(pair, next ? 2 : 1), letters);
    width = letters.empty() ? 0 : std::max(0.f, letters[0].width);
  }
  return width;
}

GlyphPicture Typefaces::draw(const Glyph& glyph, float pixels, float bold, float outline, float shift) {
  return face(glyph.face).draw(glyph.number, pixels, bold, outline, shift);
}

}  // namespace engine::inside
