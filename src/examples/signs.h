#pragma once

#include "catalogue/ranks.h"
#include "kit/buttons.h"

// Small signs that these widgets share.

inline const Picture TROPHY = {"src/assets/ui/menu_korva/icon_top_ranking.png"},
                     SHIELD = {"src/assets/ui/options_hd/emblem_shield_anticheat.png"},
                     COIN = {"src/assets/ui/currency_store/icon_coin_gold.png"},
                     GEM = {"src/assets/ui/currency_store/icon_gem_blue.png"};

struct Icon {
  enum Kind { CROWN, SEAL, GOLD_SEAL, PADLOCK, HOURGLASS, CALENDAR, GREEN_PULSE, CHECK } kind = CROWN;
  void paint(Painter p) const {
    constexpr const char* SIGNS[] = {"👑", "📛", "🏅", "🔒", "⏳", "📅", "🟢", "✅"};
    p.draw(Text{.text = SIGNS[kind], .size = p.size().y * 0.8});
  }
};
