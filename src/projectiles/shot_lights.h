#pragma once

#include "engine/stage.h"
#include "projectiles/rules/projectiles.h"
#include "projectiles/warheads.h"

// Shots as they fly, each with the ribbons that it draws behind itself. They lie in the world. Between two
// ticks a shot is seen on its way from one place to the next. Once it has gone, its ribbons burn down from
// their old end.
class ShotLights : public Widget {
 public:
  ShotLights(const Projectiles& shots, const Stage& stage) : _shots(shots), _stage(stage) {}

  void start_from(const ProjectileBase&, Vec mouth);  // of the drawn weapon. It's soon where it really flies
  void follow(double zoom);                           // after each tick. From afar a shot is drawn larger
  Vec place(const ProjectileBase&) const;

  static std::vector<std::string> pictures(MobileId);  // of its weapons

 private:
  struct Flying {
    int shot;
    ShotSetup setup;  // as it was in the last tick
    Vec before, at, velocity, aside;
    int ticks_seen = 0, ticks_gone = 0;  // when it has gone, its light still hangs in the air for a while
    bool burrows = false, tumbles = false, rests = false;
    std::vector<Vec> trail;  // where it was, the oldest first. None below ground
  };

  Flying& find(const ProjectileBase&);
  static void move(Flying&, const ProjectileBase&);
  static void burn_down(Flying&);
  Vec between(const Flying& it) const { return it.before + (it.at - it.before) * _stage.between_steps(); }

  Part picture() override;
  Part flying(const Flying&) const, weapon(const Flying&) const, item(const Flying&) const;
  static Vec sway(const Flying&);

  const Projectiles& _shots;
  const Stage& _stage;
  std::vector<Flying> _flying;
  double _larger = 1;
};
