#pragma once

#include "shop/currency_store_modal.h"
#include "shop/fitting_stage.h"
#include "shop/item_grid.h"
#include "shop/purchase_confirm_dialog.h"
#include "shop/skin_purchase_spotlight_stage.h"

// Where players dress their pilot. One item at a time is tried on: a tap on its card shows it on the stage,
// and what it would change. Only the card's key buys it or puts it on for good.
class AvatarShopModal : public Modal {
 public:
  AvatarShopModal(const ShopServices&, std::string music);  // which plays again when it closes

 private:
  const AvatarLoadout& worn() const { return _services.game.get_equipped_avatar(); }
  AvatarLoadout shown() const;  // on the stage
  bool is_trying() const { return shown() != worn(); }

  void try_on(AvatarItemId);
  void restore();
  void wear_or_ask(AvatarItemId);
  void ask_to_buy(AvatarItemId);
  void buy(AvatarItemId);
  void choose(Gender);
  void put_on_set(int number);
  void save_set();
  void leave();

  Task load();
  void entered() override;
  Part picture() override;
  Part room(), header(), fitting_room(), worn_items(), sets();
  Part gender_key(Gender);

  const ShopServices _services;
  const std::string _music;
  bool _is_ready = false;

  std::optional<AvatarItemId> _tried;  // the card tapped last. It may be worn, too
  int _set = 0;                        // which one "Salvar" writes

  Own<Balances> _balances;
  Own<FittingStage> _stage;
  Own<ItemGrid> _items;
  Own<Toast> _toast;
  Maybe<PurchaseConfirmDialog> _question;
  Maybe<SkinPurchaseSpotlightStage> _reveal;
  Maybe<CurrencyStoreModal> _store;
};
