#pragma once

#include "kit/modals.h"
#include "kit/notices.h"
#include "kit/pills.h"
#include "shop/services.h"

// Where gems and gold are sold. It only shows what the billing is doing: closing it stops no purchase, and
// opened again it shows the same one under way.
class CurrencyStoreModal : public Modal {
 public:
  CurrencyStoreModal(const ShopServices&, Currency first);

  static std::vector<std::string> pictures();

 private:
  Part picture() override;
  Part balances_and_tabs();
  Part card(CurrencyPackId);
  void buy(CurrencyPackId);
  void refuse(const std::string& why);

  const ShopServices _services;
  Currency _tab;
  Own<Balances> _balances;
  Own<Toast> _toast;
};
