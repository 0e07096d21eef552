#pragma once

#include "battle/battle_arena.h"
#include "battle/battle_chat.h"
#include "battle/effects/post_match_overlay.h"
#include "battle/hud/aim_sight.h"
#include "battle/hud/battle_hud.h"
#include "battle/hud/battle_options.h"
#include "social/moderation_dialog.h"

// A battle that this device's player fights: the arena, and over it what he sees and touches. At its end it
// shows him what it brought, and leads him on.
class BattleScreen : public Opener {
 public:
  static std::vector<std::string> pictures(const MatchSetup&, const MapData&);  // to be ready by then

  BattleScreen(const OnlineServices&, const MatchSetup&, const MapData&);

  Match& match() { return _arena->match(); }
  const BattleHud& hud() const { return *_hud; }

 private:
  void open_options();
  void abandon();
  Task prepare_result();
  void show_result();
  void go_to(Scene next) { _services.screens.change_scene_smooth(next); }

  void entered() override { _arena->start(); }
  Part picture() override;

  const Services _services;
  const Own<BattleArena> _arena;
  const Own<BattleHud> _hud;
  const Own<AimSight> _sight;
  const Own<BattleChat> _chat;
  Maybe<BattleOptions> _options;
  Maybe<ModerationDialog> _moderation;
  std::optional<PostMatchConfig> _paid;
  Maybe<PostMatchOverlay> _result;
};
