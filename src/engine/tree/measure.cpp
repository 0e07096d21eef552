/*
 * Sets the text with a width of 0 in the stage's palette and returns its size.
 */
#include "engine/measure.h"

#include "engine/tree/show.h"

namespace engine {

Vec measure(Stage& stage, const Text& text) {
  return inside::palette_of(stage).type.set(text, 0)->size;
}

}  // namespace engine
