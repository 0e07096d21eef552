#pragma once

#include "kit/surfaces.h"
#include "social/ranking.h"

// How the ranking and the list of punishments look. Whatever is written there, all rows have their cells in
// line.
Part ranking_row(const RankingRow&);
Part punishment_row(const Punishment&);
