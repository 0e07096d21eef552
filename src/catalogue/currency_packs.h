#pragma once

#include "catalogue/cosmetics.h"
#include "catalogue/id.h"

// What the phones' stores sell for money: gems and gold, in four packs each.
struct CurrencyPack {
  const char* id;  // the stores' name for it
  const char* title;
  Currency currency;
  int base, bonus;
  const char* price;  // where no store tells one
  const char* picture;
  const char* ribbon;  // across its card; may be empty
  int tier;            // from 1 to 4

  constexpr int total() const { return base + bonus; }
};

inline constexpr std::string_view CURRENCY_PACK_IDS[] = {  // in the order in which the store shows them
    "orvalis_gems_100",
    "orvalis_gems_500",
    "orvalis_gems_1200",
    "orvalis_gems_2500",
    "orvalis_gold_5000",
    "orvalis_gold_25000",
    "orvalis_gold_65000",
    "orvalis_gold_160000"};
extern const std::array<CurrencyPack, std::size(CURRENCY_PACK_IDS)> CURRENCY_PACKS;
using CurrencyPackId = Id<CURRENCY_PACK_IDS, CURRENCY_PACKS>;

const char* unit_of(Currency);  // "Gemas"
