/*
 * Lists the packs of gems and gold on offer, and names their units for the player. Amounts must
 * come from the columns and not from the id: orvalis_gold_25000 has 22500 and a bonus of 2500,
 * which add up to its number, while orvalis_gems_500 has 500 and a bonus of 50.
 */
#include "catalogue/currency_packs.h"

using enum Currency;

// clang-format off
constexpr std::array<CurrencyPack, std::size(CURRENCY_PACK_IDS)> CURRENCY_PACKS = {{
    // id, title, currency, amount, bonus, price, picture, ribbon, tier
    {"orvalis_gems_100",    "Punhado de Gemas",       GEMS,     100,     0, "R$ 4,90",  "gem_pack_1",  "",                  1},
    {"orvalis_gems_500",    "Bolsa de Gemas",         GEMS,     500,    50, "R$ 19,90", "gem_pack_2",  "+10% BÔNUS",        2},
    {"orvalis_gems_1200",   "Baú Real de Gemas",      GEMS,    1200,   200, "R$ 44,90", "gem_pack_3",  "MAIS POPULAR",      3},
    {"orvalis_gems_2500",   "Cofre Imperial de Gemas",GEMS,    2500,   600, "R$ 89,90", "gem_pack_4",  "MELHOR VALOR +600", 4},
    {"orvalis_gold_5000",   "Bolsa de Ouro Cadete",   GOLD,    5000,     0, "R$ 4,90",  "gold_pack_1", "",                  1},
    {"orvalis_gold_25000",  "Carregamento Tático",    GOLD,   22500,  2500, "R$ 14,90", "gold_pack_2", "+10% BÔNUS",        2},
    {"orvalis_gold_65000",  "Baú Real de Ouro",       GOLD,   55000, 10000, "R$ 29,90", "gold_pack_3", "MAIS POPULAR",      3},
    {"orvalis_gold_160000", "Cofre Imperial de Ouro", GOLD,  130000, 30000, "R$ 59,90", "gold_pack_4", "MELHOR VALOR +30K", 4},
}};
// clang-format on
static_assert(in_order(CURRENCY_PACK_IDS, CURRENCY_PACKS));

// Whatever isn't GEMS is called gold, so a third currency would need its own case here.
const char* unit_of(Currency currency) {
  return currency == GEMS ? "Gemas" : "Gold";
}
