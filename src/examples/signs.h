/*
 * Offers two shared pictures, and an Icon that draws the emoji of its kind at four fifths of the
 * height it's given.
 */
#pragma once

#include "kit/buttons.h"
#include "kit/pills.h"
#include "kit/rank_badges.h"

// Small signs that these widgets share.

inline const Picture TROPHY = {"src/assets/ui/menu_korva/icon_top_ranking.png"},
                     SHIELD = {"src/assets/ui/options_hd/emblem_shield_anticheat.png"};

struct Icon {
  enum Kind { CROWN, SEAL, GOLD_SEAL, PADLOCK, HOURGLASS, CALENDAR, GREEN_PULSE, CHECK } kind = CROWN;
  void paint(Painter p) const {
    // Indexed by kind, so the order must match Kind.
    constexpr const char* SIGNS[] = {"👑", "📛", "🏅", "🔒", "⏳", "📅", "🟢", "✅"};
    p.draw(Text{.text = SIGNS[kind], .size = p.size().y * 0.8});
  }
};
