#pragma once

#include "battle/battle_arena.h"

// A battle of bots to look at, in which one of them drives the player's own mobile. It pays nothing.
class BattleWatch : public Widget {
 public:
  static MatchSetup draw_setup(const GlobalGame&, Random&, const std::string& map);

  BattleWatch(const Services&, const MatchSetup&, const MapData&);

 private:
  Task follow();
  void leave() { _services.screens.change_scene_smooth(Scene::MAIN_MENU); }
  std::string result() const;

  void entered() override;
  Part picture() override;

  const Services _services;
  Own<BattleArena> _arena;
  std::optional<Seconds> _told_at;  // who has won
};
