#pragma once

#include "battle/tutorial/tutorial_windows.h"
#include "kit/pills.h"
#include "menu/auth_overlay.h"
#include "menu/daily_missions_overlay.h"
#include "menu/duel.h"
#include "menu/options_overlay.h"
#include "menu/pilot_stage.h"
#include "menu/rooms_browser.h"
#include "menu/security_kick_alert.h"
#include "menu/skin_show.h"
#include "shop/avatar_shop_modal.h"
#include "shop/garage_modal.h"
#include "social/global_chat.h"
#include "social/moderation_dialog.h"
#include "social/ranking_overlay.h"

// Where players spend the time between two battles: what is theirs, what there is to collect, and a key to
// all else. Most keys open a window over the menu. To add one, with the example of the ranking:
//
//   in the fields below    Maybe<RankingOverlay> _ranking;
//   in top_bar()           key_above(TROPHY, "RANKING", [this] { open(_ranking, _services); })
//   in picture()           covered(screen(), …, _ranking)
//
// A key within a column is a button there. Whatever leads into a match asks may_go() first.
class MainMenuScreen : public Opener {
 public:
  // `skins` says which ones are shown over the shop's key: see SkinShow. They may be others each time.
  MainMenuScreen(const ShopServices&, MapLoader&, int skins);

  // What it shows at once.
  static std::vector<std::string> pictures(const GlobalGame&, MapLoader&);
  static std::vector<PilotAvatarComposer::Seat> pilots(const GlobalGame&, int skins);

 private:
  void open_missions(), open_rooms(), open_options();
  void open_account();  // to change it
  void tell_of_takeover(), ask_to_sign_in();
  bool is_beginner() const;
  void offer_lesson(), begin_lesson();
  void play();                 // against a bot, unless the lobby finds somebody
  void arrive();               // after each sign-in, too
  Task return_to_last_room();  // if the server still keeps the player's seat there
  bool may_go();               // into a match, or to another account

  void entered() override;
  Part picture() override;
  Part screen();
  Part top_bar();
  Part pilot_column(), battle_column(), shop_column();

  const ShopServices _services;
  Own<Balances> _balances;
  Own<PilotStage> _stage;
  Own<DuelScene> _duel;
  Own<SkinShow> _skins;
  Own<GlobalChat> _chat;

  Own<RoomEntry> _entry;
  Own<Toast> _toast;

  Maybe<DailyMissionsOverlay> _missions;
  Maybe<RankingOverlay> _ranking;
  Maybe<RoomsBrowser> _rooms;
  Maybe<GarageModal> _garage;
  Maybe<AvatarShopModal> _shop;
  Maybe<ModerationDialog> _moderation;
  Maybe<CurrencyStoreModal> _store;
  Maybe<OptionsOverlay> _options;
  Maybe<TutorialWelcomePrompt> _welcome;
  Maybe<AuthOverlay> _sign_in;
  Maybe<SecurityKickAlert> _takeover;
};
