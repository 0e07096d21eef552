#include "engine/controls.h"

namespace engine {

// What flies has a past, which no look knows. A part that shows particles keeps them itself, and paints those
// that are under way.
void Particles::paint(Painter) const {}

}  // namespace engine
