#pragma once

#include "engine/core/geometry.h"
#include "world/rules/craters.h"

// Takes a crater out of the rock, smooths its edge and lets crumbs fall. Says whether it hit any rock.
bool cut_crater(std::vector<Outline>& rock, const CraterEntry& crater);
