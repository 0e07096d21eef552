#pragma once

#include "menu/daily_missions_overlay.h"
#include "menu/duel.h"
#include "menu/pilot_closet.h"
#include "menu/pilot_stage.h"
#include "menu/rooms_browser.h"
#include "menu/skin_show.h"

// Where players spend the time between two battles: what is theirs, what there is to collect, and a key to
// all else. Each key opens a window over the menu. To add one:
//
//   Maybe<RankingOverlay> _ranking;                                                  here, below its
//   neighbours key_above(TROPHY, "RANKING", [this] { open(_ranking, _services); }),           in top_bar(),
//   or in a column return covered(screen(), …, _ranking); in picture()
//
// Whatever leads to another screen goes through leave_for().
class MainMenuScreen : public Opener {
 public:
  // The number says who stands before the shop. It may be another one each time.
  MainMenuScreen(const OnlineServices&, MapLoader&, int number);

  // What it shows at once.
  static std::vector<std::string> pictures(const GlobalGame&, MapLoader&);
  static std::vector<PilotAvatarComposer::Seat> pilots(const GlobalGame&, int number);

 private:
  void open_missions(), open_rooms();
  void play();    // at once, against a bot
  Task arrive();  // looks whether a room of the server still waits for him
  void stop_arriving();
  void leave_for(Scene);  // the only way out

  void entered() override;
  Part picture() override;
  Part screen();
  Part top_bar();
  Part pilot_column(), battle_column(), shop_column();

  const OnlineServices _services;
  Own<PilotStage> _stage;
  Own<DuelScene> _duel;
  Own<SkinShow> _skins;

  Own<RoomEntry> _entry;
  Task _arriving, _patience;
  Own<Toast> _toast;

  Maybe<DailyMissionsOverlay> _missions;
  Maybe<RoomsBrowser> _rooms;
  Maybe<PilotCloset> _closet;
};
