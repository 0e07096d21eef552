#pragma once

#include "avatar/pilot_avatar_composer.h"
#include "gallery.h"
#include "world/backdrop.h"
#include "world/battle_camera.h"
#include "world/climate.h"
#include "world/sky_strikes.h"
#include "world/terrain_view.h"

// A world without a match. A tap blows a hole, a drag moves the camera, and so on: see BattleCamera. The
// mobiles only stand around, and fall when their ground goes.
class Battlefield : public Widget {
 public:
  Battlefield(App app, int map);  // 1 to 10

  struct Sound {
    Own<GlobalGame> game;
    Own<SoundManager> manager;
    explicit Sound(App app)
        : game(GlobalGame::Surroundings{app.stage, app.player_files, app.device, app.random}),
          manager(app, *game) {}
  };

  Vec ground(double x) const { return {x, terrain.columns().get_surface_y_at(x)}; }

  DestructibleTerrain terrain;
  SatelliteSystem weather;
  OrbitalCannon cannon;
  const std::shared_ptr<Sound> sound;  // all battlefields of a sample share it
  Own<BattleCamera> camera;
  Own<SkyStrikes> strikes;

 private:
  struct Standing {
    SharedImage picture;
    Vec at;
    double tilt;
    bool to_left;
  };

  Part picture() override;
  void blow_where_tapped();
  void step();

  const MapData _map;
  Own<Climate> _climate;
  Own<TerrainView> _view;
  std::vector<Standing> _mobiles;
  std::vector<Hold> _touches;
};
