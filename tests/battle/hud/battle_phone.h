/*
 * Joins a match, a camera and the controls on one stage, where every step of the stage is also a
 * step of the match. Tests let time pass with stage.advance() and find the keys to touch through
 * places().
 */
#pragma once

#include "../flow/arena.h"
#include "battle/hud/battle_hud.h"

// A phone on which a match is played. Its screen shows the controls alone, and tests touch them.
struct BattlePhone {
  static constexpr Seat OWN{0}, RIVAL{4};

  // The order matters: members are built from top to bottom, and later ones need those above them.
  Stage stage;
  Random random{1};
  Arena arena;
  Match& match = *arena.match;
  Own<MatchRecord> record{match};
  Own<BattleCamera> camera{stage, random, [] { return CameraTarget(); }};
  Own<BattleHud> hud{
      stage,
      match,
      *camera,
      BattleHud::Around{.satellite = [] { return ""; }, .below_banners = [] { return 104; }}};

  explicit BattlePhone(MatchSetup setup = Arena::setup(MatchRuleMode::TAG, 1)) : arena(std::move(setup)) {
    arena.put(OWN, 1000);
    stage.shows([this] { return part({}, camera, hud); });
    stage.listen(stage.step, [this] { match.step(); });
    stage.advance(0.1);
  }
  void press(Rect where, int finger) { stage.press(where.centre(), finger); }
  // Always uses finger 1, so other fingers can keep holding something meanwhile.
  void tap(Rect where, Seconds time = 0.05) {
    press(where, 1);
    stage.advance(time);
    stage.release(1);
    stage.advance(0.05);
  }
  HudPlaces places() const { return hud->places(); }
  const Aim& aim() const { return match.mobiles[OWN]->aim(); }
};
