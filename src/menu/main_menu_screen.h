#pragma once

#include "menu/day_missions.h"
#include "menu/duel.h"
#include "menu/pilot_closet.h"
#include "menu/pilot_stage.h"
#include "menu/skin_show.h"
#include "social/services.h"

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
  void play();  // at once, against a bot
  void leave_for(Scene);

  void entered() override;
  Part picture() override;
  Part screen();
  Part top_bar();
  Part pilot_column(), battle_column(), shop_column();

  const OnlineServices _services;
  Own<PilotStage> _stage;
  Own<DuelScene> _duel;
  Own<SkinShow> _skins;

  Maybe<DayMissions> _missions;
  Maybe<PilotCloset> _closet;
};
