#pragma once

#include "battle/battle_arena.h"
#include "battle/battle_chat.h"
#include "battle/effects/post_match_overlay.h"
#include "battle/hud/aim_sight.h"
#include "battle/hud/battle_hud.h"
#include "battle/hud/battle_options.h"
#include "battle/online/battle_room.h"
#include "battle/online/reconnect_banner.h"
#include "battle/tutorial/beginner_tutorial_overlay.h"
#include "social/moderation_dialog.h"

// A battle of this device's player: the arena, and over it the controls, the chat, the lesson and the
// windows. At the end it shows the result, and leads on to the next screen.
class BattleScreen : public Opener {
 public:
  static std::vector<std::string> pictures(const MatchSetup&, const MapData&);  // to be loaded before

  BattleScreen(const OnlineServices&, const MatchSetup&, const MapData&);

  Match& match() { return _arena->match(); }
  const BattleHud& hud() const { return *_hud; }

 private:
  void open_options();
  void abandon();
  void begin_lesson(), leave_lesson();
  Task prepare_result();
  void show_result();
  void tell_ready_room();
  void go_to(Scene next) { _services.screens.change_scene_smooth(next); }

  void entered() override { _arena->start(); }
  Part picture() override;

  const Services _services;
  const Own<BattleArena> _arena;
  const Own<BattleRoom> _room;
  const Own<BattleHud> _hud;
  const Own<AimSight> _sight;
  const Own<BattleChat> _chat;
  Maybe<ReconnectBanner> _missing;
  Maybe<BeginnerTutorialOverlay> _lesson;
  Maybe<BattleOptions> _options;
  Maybe<ModerationDialog> _moderation;
  std::optional<PostMatchConfig> _paid;
  Maybe<PostMatchOverlay> _result;
};
