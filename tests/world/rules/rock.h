/*
 * Builds rectangular outlines, and column tables from outlines, for tests that need simple rock.
 */
#pragma once

#include "world/rules/column_table.h"

inline Outline block(double left, double top, double right, double bottom) {
  return {{left, top}, {right, top}, {right, bottom}, {left, bottom}};
}
inline ColumnTable table(const std::vector<Outline>& rock) {
  return {std::make_shared<IslandShape>(), rock};
}
