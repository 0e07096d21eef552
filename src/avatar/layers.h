#pragma once

#include "avatar/picture_cache.h"

// A pilot's canvas: a square of 440 pixels, on which he sits facing right, with the middle of his head at
// (230, 192). Items are drawn, and tables written, in item pixels, which are twice as large.
inline constexpr int PILOT_CANVAS_SIZE = 440, PILOT_COORD_SCALE = 2;

// Lays a picture over the canvas, or only a part of it, where it lies in the picture. A missing one changes
// nothing.
void blend_layer(Image& canvas, const SharedImage& layer);
void blend_subrect(Image& canvas, const SharedImage& layer, Rect part);

// Cuts a pilot off where the cockpit hides him, with a soft edge. Both in item pixels.
void apply_cockpit_tuck_to_image(Image& canvas, int cockpit_cutoff_y, int cockpit_feather_px);
