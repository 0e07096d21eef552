#pragma once

#include "engine/controls.h"
#include "kit/light.h"
#include "projectiles/mark_figures.h"
#include "projectiles/rules/projectiles.h"
#include "world/sky_strikes.h"

// What shots leave for a moment: the mark by which a weapon is known where it hits, the cataclysm of a
// special one, what a burrowing shot throws up, and whatever else happens on the way. It lies in the world.
class ShotMarks : public Widget {
 public:
  explicit ShotMarks(const Projectiles& shots);

 private:
  struct Growth {
    Seconds lasts, grows;
    Vec from, to;
    float (*course)(double);
  };
  struct Mark {
    Vec at;
    Growth growth;
    std::optional<Figure> figure = {};
    Glow glow = {0, CLEAR};
    Particles sparks = {.amount = 0};
    Colour tint = WHITE;
    double turn = 0;
    int order = 0;
    bool is_mote = false;  // in the rock
    Seconds since = 0;
    int number = 0;
  };

  Part picture() override;
  Part mark(const Mark&) const;
  void add(Mark);

  void mark_blast(const ProjectileBase&, const Blast&);
  void mark_special(const ProjectileBase&);
  void raise_geyser(const ProjectileBase&, bool is_breach);
  void add_mote(const ProjectileBase&, bool is_entry);
  Task follow_diggers();

  const Projectiles& _shots;
  std::vector<Mark> _marks;
  int _count = 0;
  Seconds _special_at = -1;  // when the last special shot ended
  Task _digging;
};

// The light that a special shot calls down: one column in the colours of all that shine there. Nothing for
// others.
std::optional<LightPillar> pillar_of(const ShotSetup&, const Blast&);
