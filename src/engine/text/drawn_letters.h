/*
 * Declares how one glyph of an opened face becomes a picture: one function for letters, another
 * for emoji.
 */
#pragma once

#include "engine/text/typesetter.h"

struct FT_FaceRec_;

namespace engine::inside {

// Lengths in device pixels.
GlyphPicture drawn_letter(
    FT_FaceRec_* face, uint32_t number, float pixels, float bold, float outline, float shift);
GlyphPicture drawn_emoji(FT_FaceRec_* face, uint32_t number, float pixels, float shift);

}  // namespace engine::inside
