#pragma once

#include "engine/widget.h"
#include "projectiles/rules/projectiles.h"

// What is seen where shots explode: a flash, a ball of fire, a ring of pressed air, sparks and smoke, each in
// the manner of the weapon's damage. It lies in the world.
class Explosions : public Widget {
 public:
  explicit Explosions(const Projectiles& shots);

  struct Kind;
  static std::vector<std::string> pictures();

 private:
  struct Explosion {
    Vec at;
    double radius;
    const Kind* kind;
    Seconds since;
  };

  Part picture() override;
  Part explosion(const Explosion&) const;

  std::vector<Explosion> _explosions;
};
