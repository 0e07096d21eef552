#pragma once

#include "battle/hud/battle_hud.h"
#include "battle/tutorial/beginner_tutorial.h"
#include "battle/tutorial/tutorial_windows.h"
#include "kit/services.h"

// The lesson over a beginner's first battle: light on the controls that come next, a card that says what to
// do, and a way out at any time. The battle below stays usable.
class BeginnerTutorialOverlay : public Opener {
 public:
  static std::vector<std::string> pictures();

  BeginnerTutorialOverlay(const Services&, Match&, BattleHud&);  // before the match starts

  Signal<> left;  // finished or skipped

  // Where the satellite is pinned while the lesson explains it. Nothing: it flies freely.
  std::optional<Rect> satellite() const;
  bool covers_all() const { return bool(_completion); }

 private:
  using Step = BeginnerTutorial::Step;
  struct Places {
    Rect card, skip, weather;
  };
  void begin_step(Step);
  Places places() const;
  Part picture() override;
  Part instruction() const, weather();

  const Services _services;
  const Match& _match;
  BattleHud& _hud;
  const Own<BeginnerTutorial> _tutorial;
  Maybe<TutorialCompletion> _completion;
};
