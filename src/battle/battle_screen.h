#pragma once

#include "battle/battle_arena.h"
#include "battle/hud/aim_sight.h"
#include "battle/hud/battle_hud.h"
#include "battle/hud/battle_options.h"

// A battle that this device's player fights: the arena, and over it what he sees and touches.
class BattleScreen : public Opener {
 public:
  static std::vector<std::string> pictures(const MatchSetup&, const MapData&);  // to be ready by then

  BattleScreen(const Services&, const MatchSetup&, const MapData&);

  Match& match() { return _arena->match(); }
  const BattleHud& hud() const { return *_hud; }

 private:
  Task follow();
  void open_options();
  void abandon();
  void leave() { _services.screens.change_scene_smooth(Scene::MAIN_MENU); }

  void entered() override;
  Part picture() override;
  Part result(const PostMatchConfig&);

  const Services _services;
  const Own<BattleArena> _arena;
  const Own<BattleHud> _hud;
  const Own<AimSight> _sight;
  Maybe<BattleOptions> _options;
  std::optional<PostMatchConfig> _result;
  std::optional<Seconds> _told_at;  // the result
};
