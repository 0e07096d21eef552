#pragma once

#include "engine/widget.h"
#include "projectiles/rules/projectiles.h"

// What is seen where shots explode: a flash, a ball of fire, a ring of pressed air, sparks and smoke, each in
// the manner of the weapon's damage, and flying rock. It lies in the world.
class Explosions : public Widget {
 public:
  Explosions(const Projectiles& shots, Colour rock);

  struct Kind;
  static std::vector<std::string> pictures();

 private:
  struct Explosion {
    Vec at;
    double radius, crater;
    const Kind* kind;
    Colour weapon;
    bool flashes;  // only one of a salvo does
    Seconds since;
    int number;
  };

  Part picture() override;
  Part explosion(const Explosion&) const, rubble(const Explosion&) const;

  const Colour _rock;
  int _count = 0;
  std::vector<Explosion> _explosions;
};
