/*
 * Wraps one font file for two libraries: HarfBuzz turns characters into placed glyphs, FreeType
 * turns glyphs into pictures. Each public call goes through opened(), which sets both up at the
 * first call and answers from then on whether that worked. Both read the mapped file in place, so
 * _file has to live as long as they do. Measures leave shape() as parts of the text's size, while
 * draw() takes device pixels.
 */
#include "engine/text/typeface.h"

#include <ft2build.h>
#include <hb-ot.h>
#include <hb.h>
#include FT_FREETYPE_H

#include "engine/core/files.h"
#include "engine/text/drawn_letters.h"

namespace engine::inside {

Typeface::Typeface(FT_Library library, const Files& resources, std::string name, uint16_t number)
    : _library(library), _name(std::move(name)), _number(number), _file(resources.mapped(_name)) {}

Typeface::~Typeface() {
  if (_buffer) hb_buffer_destroy(_buffer);
  if (_font) hb_font_destroy(_font);
  if (_face) FT_Done_Face(_face);
}

bool Typeface::opened() {
  // Only the first call gets past this line, so a file that failed is neither tried nor logged
  // again; _font tells how it went.
  if (std::exchange(_is_opened, true)) return _font;
  const std::string_view file = _file ? *_file : std::string_view();
  const auto* bytes = reinterpret_cast<const FT_Byte*>(file.data());
  if (FT_New_Memory_Face(_library, bytes, FT_Long(file.size()), 0, &_face)) {
    log_line(format_text("{} can't be read; texts do without it.", _name));
    return false;
  }
  hb_blob_t* blob =
      hb_blob_create(file.data(), unsigned(file.size()), HB_MEMORY_MODE_READONLY, nullptr, nullptr);
  hb_face_t* face = hb_face_create(blob, 0);
  _font = hb_font_create(face);
  _buffer = hb_buffer_create();
  _unit = 1 / float(hb_face_get_upem(face));
  // The font holds its own reference to the face, and the face to the blob, so both stay until
  // _font goes.
  hb_face_destroy(face);
  hb_blob_destroy(blob);
  return true;
}

uint32_t Typeface::glyph(uint32_t character) {
  hb_codepoint_t glyph = 0;
  return opened() && hb_font_get_nominal_glyph(_font, character, &glyph) ? glyph : 0;
}

void Typeface::shape(std::span<const Character> characters, std::vector<Letter>& letters) {
  if (!opened()) return;
  hb_buffer_clear_contents(_buffer);
  // The index becomes the glyph's cluster, which leads back from glyphs to characters below.
  for (size_t i = 0; i < characters.size(); ++i) hb_buffer_add(_buffer, characters[i].code, unsigned(i));
  hb_buffer_set_content_type(_buffer, HB_BUFFER_CONTENT_TYPE_UNICODE);
  hb_buffer_guess_segment_properties(_buffer);
  // A caret stands between any two letters, so none are joined for beauty.
  static const hb_feature_t APART[] = {
      {HB_TAG('l', 'i', 'g', 'a'), 0, 0, unsigned(-1)}, {HB_TAG('c', 'l', 'i', 'g'), 0, 0, unsigned(-1)}};
  hb_shape(_font, _buffer, APART, 2);

  unsigned count = 0;
  const hb_glyph_info_t* infos = hb_buffer_get_glyph_infos(_buffer, &count);
  const hb_glyph_position_t* places = hb_buffer_get_glyph_positions(_buffer, nullptr);
  const bool reversed = HB_DIRECTION_IS_BACKWARD(hb_buffer_get_direction(_buffer));
  for (unsigned i = 0; i < count; ++i) {
    Letter letter{.number = infos[i].codepoint, .face = _number, .reversed = reversed};
    letter.width = float(places[i].x_advance) * _unit;
    letter.direction = direction_of(characters[infos[i].cluster].code);
    letter.offset = {float(places[i].x_offset) * _unit, float(places[i].y_offset) * _unit};
    const size_t begin = infos[i].cluster;
    if (i == 0 || infos[i - 1].cluster != begin) {  // it stands for all characters up to the next glyph's
      // Glyphs shaped from right to left have falling clusters, so the next one is sought
      // backwards; from 0 it wraps round to a number above count, which ends the search.
      unsigned next = i;
      while (next < count && infos[next].cluster == begin) next += reversed ? -1u : 1;
      const size_t end = next < count ? infos[next].cluster : characters.size();
      for (size_t c = begin; c < end && letter.characters < 255; ++c)
        letter.characters += characters[c].begins;
      // Clusters rise here, so begin is at least 1 and characters[begin - 1] exists.
      if (i > 0 && !reversed)
        letters.back().may_break = may_break_between(characters[begin - 1].code, characters[begin].code);
    }
    letters.push_back(letter);
  }
}

GlyphPicture Typeface::draw(uint32_t glyph, float pixels, float bold, float outline, float shift) {
  if (!opened() || !(pixels > 0)) return {};
  if (FT_IS_SCALABLE(_face)) return drawn_letter(_face, glyph, pixels, bold, outline, shift);
  // An emoji gets no outline, just an empty picture.
  return outline > 0 ? GlyphPicture{.coloured = true} : drawn_emoji(_face, glyph, pixels, shift);
}

}  // namespace engine::inside
