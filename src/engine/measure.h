#pragma once

#include "engine/stage.h"

namespace engine {

// How large a text is in one line, before anybody sees it. A widget's own size is known once it's laid out,
// and asking for that outside a picture lays everything out.
Vec measure(Stage&, const Text&);

}  // namespace engine
