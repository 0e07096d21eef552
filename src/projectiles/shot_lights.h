#pragma once

#include "engine/stage.h"
#include "projectiles/rules/projectiles.h"

// Shots as glowing dots that draw a trail behind them. It lies in the world. What flew on is seen between two
// ticks too; a trail that nobody draws any more burns down from its old end.
class ShotLights : public Widget {
 public:
  ShotLights(const Projectiles& shots, const Stage& stage);

  void leaves(const ProjectileBase&, Vec mouth);  // of the drawn weapon. It's soon where it really flies
  void follow(double zoom);                       // after each tick. From afar a shot is drawn larger
  Vec place(const ProjectileBase&) const;

 private:
  struct Trail {
    int shot;
    Colour colour;
    double size;
    DamageType type;
    std::vector<Vec> points;  // the oldest first
    Vec aside = {};           // of its true way, from where it left
    int flown = 0;
    bool is_drawn = true;
  };

  struct Pause {  // of a shot for which time stands still at its highest point
    Vec at;
    Seconds since;
  };

  Trail& trail_of(const ProjectileBase&);
  Part picture() override;
  Part trail(const Trail&) const, light(const ProjectileBase&) const, ring(const Pause&) const;

  const Projectiles& _shots;
  const Stage& _stage;
  std::vector<Trail> _trails;
  std::vector<Pause> _pauses;
  double _larger = 1;
};

Colour light_of(const ShotSetup&);
