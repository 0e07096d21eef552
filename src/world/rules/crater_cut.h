#pragma once

#include "engine/core/geometry.h"
#include "world/rules/craters.h"

// Takes a crater out of the rock and smooths its edge. Crumbs don't stay in the air: they are added to those
// that fall. Says whether it hit any rock.
bool cut_crater(std::vector<Outline>& rock, const CraterEntry& crater, std::vector<Outline>& crumbs);
