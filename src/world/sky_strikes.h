#pragma once

#include "sound/sound_manager.h"
#include "world/battle_camera.h"
#include "world/rules/orbital_cannon.h"

// Light that stands on the ground around a white core. What shines in one place is one pillar, with all its
// colours in each other: added up, they'd be plain white.
struct LightPillar {
  std::vector<Colour> colours = {0x0088ff, 0x66ddff};  // the outermost first
  double width = 128, height = 0;                      // 0: from the sky
};

// Draws what falls from the sky: the beam of the satellite's cannon, lightning, and the pillars of light that
// mark some impacts. The first two shake the camera, and the beam thunders. It lies in the world, above all
// that can be struck.
class SkyStrikes : public Widget {
 public:
  // `sight` tells where the satellite is drawn.
  SkyStrikes(
      const OrbitalCannon& cannon,
      std::function<SatelliteSight()> sight,
      BattleCamera& camera,
      SoundManager& sounds,
      Random& random);

  void spawn_celestial_sky_pillar(Vec target, LightPillar = {});
  void strike_lightning(Vec target);

 private:
  struct Beam {
    Vec from, to;
    int level;
    Seconds since;
  };
  struct Pillar {
    Vec target;
    LightPillar light;
    Seconds since;
  };
  struct Bolt {
    std::vector<Vec> points;
    Seconds since;
  };

  Part picture() override;
  Part beam(const Beam&) const, pillar(const Pillar&) const, bolt(const Bolt&) const;
  void strike(Vec impact, int level);

  const std::function<SatelliteSight()> _sight;
  const Handle<BattleCamera> _camera;
  SoundManager& _sounds;
  Random& _random;
  std::vector<Beam> _beams;
  std::vector<Pillar> _pillars;
  std::vector<Bolt> _bolts;
};
