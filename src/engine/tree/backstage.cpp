/*
 * Finds the root of the widget that a keeper holds, if it holds one.
 */
#include "engine/tree/backstage.h"

#include "engine/core/runtime.h"

namespace engine::inside {

Root* Backstage::root(const Keeper& keeper) {
  const auto* widget = dynamic_cast<const Widget*>(Runtime::kept(keeper));
  return widget ? widget->_root.get() : nullptr;
}

}  // namespace engine::inside
