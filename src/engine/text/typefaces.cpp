#include "engine/text/typefaces.h"

#include <ft2build.h>
#include <hb-ot.h>
#include <hb.h>
#include <utf8proc.h>
#include FT_FREETYPE_H

#include "engine/core/files.h"
#include "engine/core/image.h"
#include "engine/text/drawn_letters.h"

namespace engine::inside {

namespace {

constexpr const char* FACES[] = {"Dosis-Bold.otf", "DejaVuSans-Bold.ttf", "NotoColorEmoji.ttf"};
constexpr int LETTERS = 0, SYMBOLS = 1, EMOJI = 2, OUR_OWN = 3;

constexpr uint32_t UNREADABLE = 0xfffd, AS_EMOJI = 0xfe0f, AS_TEXT = 0xfe0e, LIGHTNING = 0x26a1;
constexpr uint32_t FIRST_EMOJI = 0x1f000, SOFT_HYPHEN = 0xad, NO_SPACE = 0x200b, NOTHING = 0x2060;

// The one picture that the emoji lack, in their size.
constexpr uint32_t SHOVEL = 0x1fa8f;
constexpr const char* SHOVEL_PICTURE = "src/assets/emoji/shovel.png";
constexpr float EMOJI_WIDTH = 1.245f, EMOJI_UNIT = 109, EMOJI_TOP = 101;

// These say how their neighbours look, and have no glyph of their own.
bool guides(uint32_t it) {
  return it == AS_EMOJI || it == AS_TEXT || (it >= 0x200b && it <= 0x200f) || it == SOFT_HYPHEN ||
         it == 0xfeff;
}

bool ideograph(uint32_t it) {
  return (it >= 0x2e80 && it < 0xd7b0) || (it >= 0xf900 && it < 0xfb00) || it >= FIRST_EMOJI;
}

// Unicode's rules for the ends of lines, as far as a game's texts need them.
bool may_part(uint32_t before, uint32_t after) {
  if (std::max(before, after) < 0x2000 && before != '-' && before != '/' && before != SOFT_HYPHEN)
    return false;
  if (before == NO_SPACE || before == SOFT_HYPHEN || before == 0x2013 || before == 0x2014) return true;
  if (before == '-' || before == '/' || before == 0x2010)
    return utf8proc_category(after) <= UTF8PROC_CATEGORY_LO;
  if (guides(before)) return ideograph(after);
  if (utf8proc_category(after) >= UTF8PROC_CATEGORY_PC && !ideograph(after)) return false;
  return ideograph(before) || ideograph(after);
}

// An accent that follows its letter becomes a part of it, if there is such a letter.
bool composed(uint32_t& letter, uint32_t accent) {
  utf8proc_int32_t pair[] = {utf8proc_int32_t(letter), utf8proc_int32_t(accent)};
  if (utf8proc_normalize_utf32(pair, 2, UTF8PROC_COMPOSE) != 1) return false;
  letter = uint32_t(pair[0]);
  return true;
}

}  // namespace

struct Typefaces::Character {
  uint32_t code = 0;
  bool begins = true;  // what a reader calls a character; accents and modifiers don't
};

struct Typefaces::Face {
  std::string file;
  FT_Face drawn = nullptr;
  hb_font_t* shaped = nullptr;
  float unit = 0;  // in parts of the text's size

  Face(FT_Library library, std::string content) : file(std::move(content)) {
    const auto* bytes = reinterpret_cast<const FT_Byte*>(file.data());
    if (FT_New_Memory_Face(library, bytes, FT_Long(file.size()), 0, &drawn)) return;
    hb_blob_t* blob =
        hb_blob_create(file.data(), unsigned(file.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
    hb_face_t* face = hb_face_create(blob, 0);
    shaped = hb_font_create(face);
    unit = 1.f / float(std::max(16u, hb_face_get_upem(face)));
    hb_face_destroy(face);
    hb_blob_destroy(blob);
  }
  Face(const Face&) = delete;
  ~Face() {
    if (shaped) hb_font_destroy(shaped);
    if (drawn) FT_Done_Face(drawn);
  }
  uint32_t glyph(uint32_t character) const {  // 0: it has none
    hb_codepoint_t glyph = 0;
    return shaped && hb_font_get_nominal_glyph(shaped, character, &glyph) ? glyph : 0;
  }
};

Typefaces::Typefaces(const Files& resources) : _buffer(hb_buffer_create()) {
  FT_Init_FreeType(&_library);
  for (const char* name : FACES) open(resources, name);
  open_shovel(resources);
  for (uint32_t code = ' '; code < 256; ++code)
    if (!guides(code)) _plain[code] = uint16_t(_faces[LETTERS]->glyph(code));
}

Typefaces::~Typefaces() {
  _faces.clear();
  hb_buffer_destroy(_buffer);
  FT_Done_FreeType(_library);
}

void Typefaces::open(const Files& resources, const char* name) {
  std::string content;
  resources.read(std::string("src/assets/fonts/") + name, content);
  _faces.push_back(std::make_unique<Face>(_library, std::move(content)));
  if (!_faces.back()->shaped)
    log_line(format_text("The typeface {} can't be read; texts do without it.", name));
}

void Typefaces::open_shovel(const Files& resources) {
  std::string content;
  resources.read(SHOVEL_PICTURE, content);
  const auto image = Image::read({reinterpret_cast<const uint8_t*>(content.data()), content.size()});
  if (!image) return log_line(format_text("{} can't be read; texts do without it.", SHOVEL_PICTURE));
  _shovel = {.width = image->width(), .height = image->height(), .offset = {0, -EMOJI_TOP}, .coloured = true};
  const std::span<const uint8_t> bytes = image->bytes();
  for (size_t i = 0; i < bytes.size(); ++i)
    _shovel.pixels.push_back(i % 4 == 3 ? bytes[i] : uint8_t((bytes[i] * bytes[i | 3] + 127) / 255));
}

void Typefaces::shape(std::string_view text, std::vector<Letter>& letters) {
  if (shape_plainly(text, letters)) return;
  _characters.clear();
  utf8proc_int32_t state = 0, before = 0;
  for (size_t at = 0; at < text.size();) {
    utf8proc_int32_t code = 0;
    const auto length = utf8proc_iterate(
        reinterpret_cast<const uint8_t*>(text.data()) + at, utf8proc_ssize_t(text.size() - at), &code);
    if (length <= 0)
      code = UNREADABLE;
    else if (utf8proc_category(code) == UTF8PROC_CATEGORY_CC)
      code = NOTHING;
    at += size_t(std::max<utf8proc_ssize_t>(1, length));
    const bool begins = _characters.empty() || utf8proc_grapheme_break_stateful(before, code, &state);
    before = code;
    if (!begins && composed(_characters.back().code, uint32_t(code))) continue;
    _characters.push_back({uint32_t(code), begins});
  }

  const auto next = [&](size_t from) {
    do ++from;
    while (from < _characters.size() && !_characters[from].begins);
    return from;
  };
  const std::span<const Character> all = _characters;
  for (size_t begin = 0; begin < all.size();) {
    size_t end = next(begin);
    const int face = face_for(all.subspan(begin, end - begin));
    for (size_t more; end < all.size(); end = more) {
      more = next(end);
      if (face_for(all.subspan(end, more - end)) != face) break;
    }
    shape(all.subspan(begin, end - begin), face, letters);
    if (end < all.size() && !letters.empty())
      letters.back().ends_line = may_part(all[end - 1].code, all[end].code);
    begin = end;
  }
}

// Most texts consist of Western Europe's letters, whose places follow from each letter and its neighbour.
// HarfBuzz is asked once for each such pair; that makes a text that changes in each frame ten times cheaper.
bool Typefaces::shape_plainly(std::string_view text, std::vector<Letter>& letters) {
  const size_t before = letters.size();
  uint8_t last = 0;
  for (size_t at = 0; at < text.size();) {
    auto code = uint8_t(text[at++]);
    if ((code == 0xc2 || code == 0xc3) && at < text.size() && (text[at] & 0xc0) == 0x80)
      code = uint8_t((code & 3) << 6 | (text[at++] & 0x3f));
    else if (code >= 0x80)
      code = 0;
    if (_plain[code] == 0) {
      letters.resize(before);
      return false;
    }
    if (last) {
      letters.back().width = width(last, code);
      letters.back().ends_line = may_part(last, code);
    }
    letters.push_back({.number = _plain[code], .face = LETTERS, .characters = 1});
    last = code;
  }
  if (last) letters.back().width = width(last, 0);
  return true;
}

float Typefaces::width(uint8_t character, uint8_t next) {
  float& width = _widths[size_t(character) << 8 | next];
  if (width < 0) {
    const Character pair[] = {{character}, {next}};
    std::vector<Letter> letters;
    shape(std::span(pair, next ? 2 : 1), LETTERS, letters);
    width = letters.empty() ? 0 : std::max(0.f, letters[0].width);
  }
  return width;
}

// Characters that are followed by U+FE0F, and the younger pictures, are sought among the emoji first, all
// others there last. An accent for which a face has no glyph may still be there as a part of a letter.
int Typefaces::face_for(std::span<const Character> cluster) const {
  const uint32_t first = cluster[0].code;
  if (first < 0x80 && cluster.size() == 1) return LETTERS;
  const auto follows = [&](uint32_t code) {
    return std::ranges::any_of(cluster, [&](const Character& it) { return it.code == code; });
  };
  const bool picture =
      follows(AS_EMOJI) || ((first == LIGHTNING || first >= FIRST_EMOJI) && !follows(AS_TEXT));
  const auto order = picture ? std::array{EMOJI, LETTERS, SYMBOLS} : std::array{LETTERS, SYMBOLS, EMOJI};
  if (first == SHOVEL && !_shovel.pixels.empty() && !_faces[EMOJI]->glyph(SHOVEL)) return OUR_OWN;
  for (const bool whole : {true, false})
    for (const int face : order) {
      const auto known = [&](const Character& it) {
        return guides(it.code) || _faces[size_t(face)]->glyph(it.code);
      };
      if (whole ? std::ranges::all_of(cluster, known) : _faces[size_t(face)]->glyph(first)) return face;
    }
  return SYMBOLS;  // its sign for what is missing is a plain box
}

void Typefaces::shape(std::span<const Character> characters, int face, std::vector<Letter>& letters) {
  if (face == OUR_OWN) {
    letters.push_back({.face = OUR_OWN, .characters = 1, .width = EMOJI_WIDTH});
    return;
  }
  const Face& its = *_faces[size_t(face)];
  if (!its.shaped) return;
  hb_buffer_clear_contents(_buffer);
  for (size_t i = 0; i < characters.size(); ++i) hb_buffer_add(_buffer, characters[i].code, unsigned(i));
  hb_buffer_set_content_type(_buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
  hb_buffer_guess_segment_properties(_buffer);
  // A caret stands between any two letters, so none are joined for beauty.
  static const hb_feature_t PLAIN[] = {
      {HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)}, {HB_TAG('c', 'l', 'i', 'g'), 0, 0, unsigned(-1)}};
  hb_shape(its.shaped, _buffer, PLAIN, 2);

  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(_buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(_buffer, nullptr);
  const unsigned step = HB_DIRECTION_IS_BACKWARD(hb_buffer_get_direction(_buffer)) ? -1u : 1;
  for (unsigned i = 0; i < count; ++i) {
    Letter letter{.number = infos[i].codepoint, .face = uint16_t(face)};
    letter.width = float(places[i].x_advance) * its.unit;
    letter.offset = {float(places[i].x_offset) * its.unit, float(places[i].y_offset) * its.unit};
    const size_t begin = infos[i].cluster;
    if (i == 0 || infos[i - 1].cluster != begin) {  // it stands for all characters up to the next glyph's
      unsigned next = i;
      while (next < count && infos[next].cluster == begin) next += step;
      const size_t end = next < count ? infos[next].cluster : characters.size();
      for (size_t c = begin; c < end && letter.characters < 255; ++c)
        letter.characters += characters[c].begins;
      if (i > 0 && step == 1)
        letters.back().ends_line = may_part(characters[begin - 1].code, characters[begin].code);
    }
    letters.push_back(letter);
  }
}

GlyphPicture Typefaces::draw(const Glyph& glyph, float pixels, float bold, float outline, float shift) {
  if (glyph.face == OUR_OWN && outline <= 0) return reduced(_shovel, pixels / EMOJI_UNIT, shift);
  if (glyph.face >= _faces.size() || !_faces[glyph.face]->drawn || !(pixels > 0)) return {};
  const FT_Face face = _faces[glyph.face]->drawn;
  if (FT_IS_SCALABLE(face)) return drawn_letter(face, glyph.number, pixels, bold, outline, shift);
  return outline > 0 ? GlyphPicture{.coloured = true} : drawn_emoji(face, glyph.number, pixels, shift);
}

}  // namespace engine::inside
