#pragma once

#include "app/frame_cap.h"
#include "battle/battle_screen.h"
#include "menu/auth_overlay.h"
#include "menu/force_update_modal.h"
#include "menu/startup_intro.h"
#include "shop/services.h"
#include "social/online_player.h"

// The whole game, put together in the order in which its pieces need each other. It fills the stage.
class Orvalis : public Opener {
 public:
  explicit Orvalis(App, const StorePlugins& = {});

  // What comes before the menu, once a run: the maker's mark, a film, and the sign-in, unless the player's
  // last session still holds. If nobody calls it, the game begins in the menu.
  Task begin();

  ShopServices services() {
    return {_player.services({_app, *_player.game, *_sound, _avatars, *_screens}), *_billing};
  }
  BattleScreen* battle() const { return _shown_battle.get(); }  // null while there is none

 private:
  void tell_of_takeover();
  Task load(Scene), load_menu();
  inside::Later<bool> load_only(std::vector<std::string> pictures);
  Screens::Screen make(Scene);
  Part picture() override;

  const App _app;
  MapLoader _maps;
  MatchSetup _battle;  // the next one, or the one that is shown
  MapData _battle_map;
  int _menu_skins = 0;  // which ones the menu shows over the shop's key: others each time
  Handle<BattleScreen> _shown_battle;
  OnlinePlayer _player;
  Own<IAPBillingService> _billing;
  Own<SoundManager> _sound;
  PilotAvatarComposer _avatars;
  Own<Screens> _screens;
  Own<FrameCap> _frame_cap;
  Maybe<StartupIntro> _intro;
  Maybe<AuthOverlay> _sign_in;
  Maybe<ForceUpdateModal> _update;
};
