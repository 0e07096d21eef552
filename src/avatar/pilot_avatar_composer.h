#pragma once

#include <shared_mutex>

#include "avatar/item_icons.h"
#include "avatar/vehicle_composer.h"
#include "engine/core/life.h"

struct AvatarWorkshop {  // what the composers share
  explicit AvatarWorkshop(const Files& resources) : pictures(resources) {}

  PictureCache pictures;
  ItemFitter items{pictures};
  FacePainter faces{pictures};
};

// Every picture of a pilot, of his mobile and of what he wears: see its three composers. There is one for the
// whole game, made before the first screen and handed down.
//
// Each operation answers at once, also in every frame: with the picture that is ready, or else it composes it
// on the spot, which costs a frame. So a screen first waits for what it's going to show:
//
//   co_await _avatars.prepare({{mobile, loadout, PilotAvatarComposer::BATTLE}});
//   … part(Picture{.image = _avatars.get_composed_vehicle_texture(mobile, loadout)}, {})
class PilotAvatarComposer : private AvatarWorkshop,
                            public PilotComposer,
                            public VehicleComposer,
                            public ItemIcons {
 public:
  using Face = PilotExpressionState;

  enum Use : uint8_t {
    PORTRAIT,    // the pilot alone
    SHOP_STAGE,  // the pilot and his back item apart, since it moves by itself
    MENU,        // the pilot in his mobile, likewise
    BATTLE,      // all layers of the rig, and the portrait of his soul
  };
  struct Seat {
    MobileId mobile;
    AvatarLoadout loadout;
    Use use = MENU;
    std::vector<Face> faces = {Face::IDLE};  // a battle shows all
  };

  explicit PilotAvatarComposer(const Files& resources);
  ~PilotAvatarComposer();
  PilotAvatarComposer(const PilotAvatarComposer&) = delete;

  // On other threads.
  inside::Later<bool> prepare(std::vector<Seat>);
  inside::Later<bool> prepare_icons(std::vector<AvatarItemId>);

  SharedImage load_image_cached(const std::string& path) { return pictures.load(path); }  // any of the game's
  bool has_composed_pilots() const { return pictures.holds_any(PictureGroup::PORTRAIT); }
  bool has_item_icons() const { return pictures.holds_any(PictureGroup::ITEM_ICON); }
  // For when no outfit will change for a while.
  void clear_intermediates() { pictures.clear_intermediates(); }
  void clear_static_caches() { pictures.clear_outfits(); }  // keeps the art
  void clear_cache() { pictures.clear(); }

 private:
  struct Door;  // through which workers learn whether this still lives
  inside::Later<bool> do_aside(std::vector<std::function<void()>> jobs);
  void make(const Seat&);

  std::shared_ptr<Door> _door;
};
