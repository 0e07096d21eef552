#pragma once

#include "engine/paint.h"

// Those that several screens show.
inline const Picture COIN = {"src/assets/ui/currency_store/icon_coin_gold.png"},
                     GEM = {"src/assets/ui/currency_store/icon_gem_blue.png"},
                     TROPHY = {"src/assets/ui/menu_korva/icon_top_ranking.png"},
                     SWORDS = {"src/assets/ui/menu_korva/icon_cta_swords.png"},
                     SKINS = {"src/assets/ui/menu_korva/icon_cta_skins.png"},
                     GLOBE = {"src/assets/ui/menu_korva/icon_cta_globe.png"},
                     FAIR_PLAY = {"src/assets/ui/options_hd/emblem_shield_anticheat.png"},
                     LOGO = {"src/assets/ui/hd_theme/tmx_orvalis_winged_logo.png"};
