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
  using Face = PilotExpressionState;
  using Loadout = AvatarLoadout;

  enum Use : uint8_t {
    PORTRAIT,    // the pilot alone
    SHOP_STAGE,  // him and his back item, which moves by itself
    MENU,        // in his mobile, likewise
    BATTLE,      // all layers of the rig, and the portrait of his soul
  };
  struct Seat {
    MobileId mobile;
    Loadout loadout;
    Use use = MENU;
    std::vector<Face> faces = {Face::IDLE};  // of a pilot alone. A battle shows all
  };

  explicit PilotAvatarComposer(const Files& resources);
  ~PilotAvatarComposer();
  PilotAvatarComposer(const PilotAvatarComposer&) = delete;

  // On other threads.
  inside::Later<bool> prepare(std::vector<Seat>);
  inside::Later<bool> prepare_icons(std::vector<AvatarItemId>);

  // The pilot alone, on a square canvas.
  SharedImage get_composed_pilot_preview_texture(const Loadout& worn, Face face = Face::IDLE) {
    return _pilots.get_composed_pilot_preview_texture(worn, face);
  }
  // The same in two layers, for whoever lets the back item move. Null without one.
  SharedImage get_pilot_back_only_texture(const Loadout& worn) {
    return _pilots.get_pilot_back_only_texture(worn);
  }
  SharedImage get_pilot_foreground_without_back_texture(const Loadout& worn, Face face = Face::IDLE) {
    return _pilots.get_pilot_foreground_without_back_texture(worn, face);
  }

  PilotLayerBreakdown get_composed_pilot_layer_breakdown(const Loadout& worn) {
    return _pilots.get_composed_pilot_layer_breakdown(worn);
  }

  // Seated in his mobile, all in one picture.
  SharedImage get_composed_vehicle_texture(MobileId mobile, const Loadout& worn) {
    return _vehicles.get_composed_vehicle_texture(mobile, worn);
  }

  // The layers of a battle, from back to front: chassis, back item (null without one), pilot, cockpit,
  // barrel.
  SharedImage get_chassis_only_canvas_texture(MobileId mobile) {
    return _vehicles.get_chassis_only_canvas_texture(mobile);
  }
  SharedImage get_articulable_chassis_canvas_texture(MobileId mobile) {  // without a barrel that turns
    return _vehicles.get_articulable_chassis_canvas_texture(mobile);
  }
  SharedImage get_pilot_mounted_back_layer_texture(MobileId mobile, const Loadout& worn) {
    return _vehicles.get_pilot_mounted_back_layer_texture(mobile, worn);
  }
  SharedImage get_pilot_mounted_fg_layer_texture(
      MobileId mobile, const Loadout& worn, Face face = Face::IDLE) {
    return _vehicles.get_pilot_mounted_fg_layer_texture(mobile, worn, face);
  }
  SharedImage get_pilot_mounted_layer_texture(  // together with his back item
      MobileId mobile,
      const Loadout& worn,
      Face face = Face::IDLE) {
    return _vehicles.get_pilot_mounted_layer_texture(mobile, worn, face);
  }
  SharedImage get_cockpit_foreground_layer_texture(MobileId mobile) {
    return _vehicles.get_cockpit_foreground_layer_texture(mobile);
  }
  std::optional<BarrelSpec> get_articulable_barrel_spec(MobileId mobile) {  // nothing where none turns
    return _vehicles.get_articulable_barrel_spec(mobile);
  }

  // The layers of a menu, from back to front: chassis, back item (null without one), pilot with cockpit.
  SharedImage get_normalized_vehicle_chassis_ui_texture(MobileId mobile, const Loadout& worn) {
    return _vehicles.get_normalized_vehicle_chassis_ui_texture(mobile, worn);
  }
  SharedImage get_normalized_vehicle_back_ui_texture(MobileId mobile, const Loadout& worn) {
    return _vehicles.get_normalized_vehicle_back_ui_texture(mobile, worn);
  }
  SharedImage get_normalized_vehicle_pilot_fg_ui_texture(MobileId mobile, const Loadout& worn) {
    return _vehicles.get_normalized_vehicle_pilot_fg_ui_texture(mobile, worn);
  }

  SharedImage get_item_icon_texture(AvatarItemId item) { return _icons.get_item_icon_texture(item); }
  // The item on a pilot who wears nothing else, in two layers. The first is null unless it's a back item.
  SharedImage get_item_paperdoll_card_back_only_texture(AvatarItemId item, Gender gender = Gender::MALE) {
    return _icons.get_item_paperdoll_card_back_only_texture(item, gender);
  }
  SharedImage get_item_paperdoll_card_fg_texture(AvatarItemId item, Gender gender = Gender::MALE) {
    return _icons.get_item_paperdoll_card_fg_texture(item, gender);
  }
  SharedImage load_image_cached(const std::string& path) {
    return _pictures.load(path);
  }  // any of the game's

  static ItemWearInfo get_avatar_wear_info(AvatarItemId item) {
    return ItemFitter::get_avatar_wear_info(item);
  }
  static double get_pilot_mirror_offset_x(MobileId mobile) {
    return VehicleComposer::get_pilot_mirror_offset_x(mobile);
  }
  static FaceOcclusionMode get_head_face_occlusion_mode(AvatarItemId head) {
    return OcclusionRules::get_head_face_occlusion_mode(head);
  }
  static bool is_face_visually_occluded_by_head(AvatarItemId head, AvatarItemId face) {
    return OcclusionRules::is_face_visually_occluded_by_head(head, face);
  }
  static bool can_display_facial_expression(AvatarItemId head, AvatarItemId face) {
    return OcclusionRules::can_display_facial_expression(head, face);
  }
  static ItemMotionSpec get_item_motion_spec(AvatarItemId item) {
    return ItemMotion::get_item_motion_spec(item);
  }
  static std::optional<ItemMaterial> create_item_physics_material(AvatarItemId item, bool is_legendary) {
    return ItemMotion::create_item_physics_material(item, is_legendary);
  }
  static ItemMaterial create_standalone_showcase_material(AvatarItemId item, bool is_legendary) {
    return ItemMotion::create_standalone_showcase_material(item, is_legendary);
  }

  bool has_composed_pilots() const { return _pictures.holds_any(PictureGroup::PORTRAIT); }
  bool has_item_icons() const { return _pictures.holds_any(PictureGroup::ITEM_ICON); }
  void clear_static_caches() { _pictures.clear_outfits(); }  // keeps the art
  void clear_cache() { _pictures.clear(); }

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
