#pragma once

#include <shared_mutex>

#include "avatar/item_icons.h"
#include "avatar/item_motion.h"
#include "avatar/vehicle_composer.h"

// Every picture of a pilot, of his mobile and of what he wears. There is one for the whole game, made before
// the first screen and handed down.
//
// Each operation answers at once, also in every frame: with the picture that is ready, or else it composes it
// on the spot, which costs a frame. So a screen first waits for what it's going to show:
//
//   co_await _avatars.prepare({{mobile, loadout, PilotAvatarComposer::BATTLE}});
//   … part(Picture{.image = _avatars.get_composed_vehicle_texture(mobile, loadout)}, {})
class PilotAvatarComposer {
 public:
  enum Use : uint8_t {
    PORTRAIT,    // the pilot alone
    SHOP_STAGE,  // him and his back item, which moves by itself
    MENU,        // in his mobile, likewise
    BATTLE,      // all layers of the rig, and the portrait of his soul
  };
  struct Seat {
    MobileId mobile;
    AvatarLoadout loadout;
    Use use = MENU;
    std::vector<PilotExpressionState> faces = {PilotExpressionState::IDLE};  // a battle shows all
  };

  explicit PilotAvatarComposer(const Files& resources);
  ~PilotAvatarComposer();
  PilotAvatarComposer(const PilotAvatarComposer&) = delete;

  // On other threads.
  inside::Later<bool> prepare(std::vector<Seat>);
  inside::Later<bool> prepare_icons(std::vector<AvatarItemId>);

  using Face = PilotExpressionState;

  // The pilot alone, on a square canvas.
  SharedImage get_composed_pilot_preview_texture(const AvatarLoadout&, Face = Face::IDLE);
  SharedImage get_pilot_back_only_texture(const AvatarLoadout&);  // null without a back item
  SharedImage get_pilot_foreground_without_back_texture(const AvatarLoadout&, Face = Face::IDLE);

  // Seated in his mobile, all in one.
  SharedImage get_composed_vehicle_texture(MobileId, const AvatarLoadout&);

  // In layers, for a battle. From back to front: chassis, back item, pilot, cockpit, barrel.
  SharedImage get_chassis_only_canvas_texture(MobileId);
  SharedImage get_articulable_chassis_canvas_texture(MobileId);     // without the barrel, if that turns
  std::optional<BarrelSpec> get_articulable_barrel_spec(MobileId);  // nothing where none turns
  SharedImage get_pilot_mounted_back_layer_texture(
      MobileId, const AvatarLoadout&);  // null without a back item
  SharedImage get_pilot_mounted_layer_texture(MobileId, const AvatarLoadout&, Face = Face::IDLE);  // with it
  SharedImage get_pilot_mounted_fg_layer_texture(MobileId, const AvatarLoadout&, Face = Face::IDLE);
  SharedImage get_cockpit_foreground_layer_texture(MobileId);

  // In layers, for menus. From back to front.
  SharedImage get_normalized_vehicle_chassis_ui_texture(MobileId, const AvatarLoadout&);
  SharedImage get_normalized_vehicle_back_ui_texture(
      MobileId, const AvatarLoadout&);  // null without a back item
  SharedImage get_normalized_vehicle_pilot_fg_ui_texture(MobileId, const AvatarLoadout&);

  SharedImage get_item_icon_texture(AvatarItemId);
  SharedImage load_image_cached(const std::string& path);  // any of the game's pictures

  static ItemWearInfo get_avatar_wear_info(AvatarItemId);
  static double get_pilot_mirror_offset_x(MobileId);
  static FaceOcclusionMode get_head_face_occlusion_mode(AvatarItemId head);
  static bool is_face_visually_occluded_by_head(AvatarItemId head, AvatarItemId face);
  static bool can_display_facial_expression(AvatarItemId head, AvatarItemId face);
  static ItemMotionSpec get_item_motion_spec(AvatarItemId);
  static std::optional<ItemMaterial> create_item_physics_material(AvatarItemId, bool is_legendary = false);
  static ItemMaterial create_standalone_showcase_material(AvatarItemId, bool is_legendary = false);

  bool has_composed_pilots() const, has_item_icons() const;
  void clear_static_caches();  // what is derived from outfits
  void clear_cache();

 private:
  struct Door;  // at which workers ask whether there is still something to do
  inside::Later<bool> do_aside(std::vector<std::function<void()>> jobs);
  void make(const Seat&);

  PictureCache _pictures;
  ItemFitter _items{_pictures};
  FacePainter _faces{_pictures};
  PilotComposer _pilots{_pictures, _items, _faces};
  VehicleComposer _vehicles{_pictures, _items, _pilots};
  ItemIcons _icons{_pictures, _items, _pilots};
  std::shared_ptr<Door> _door;
};
