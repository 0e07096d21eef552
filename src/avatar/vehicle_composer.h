#pragma once

#include "avatar/pilot_composer.h"

struct BarrelSpec {  // a cannon that turns with the aim
  SharedImage texture;
  Vec barrel_pivot;      // the point about which it turns, in the barrel's picture
  Vec turret_pivot_460;  // where that point sits, in the mobile's picture
  double muzzle_length_px;
};

// Every mobile is drawn in the middle of a frame of this size, and stands on this row.
inline constexpr Vec MOBILE_FRAME = {460, 340};
inline constexpr int MOBILE_GROUND = 314;

// Seats pilots in mobiles. Stacked from back to front, chassis, back item, pilot and cockpit make the whole
// picture, so menus and battles share the layers. Those for menus, and the whole picture, bring a chassis of
// another size into the frame.
class VehicleComposer {
 public:
  VehicleComposer(PictureCache& pictures, ItemFitter& items, PilotComposer& pilots)
      : _pictures(pictures), _items(items), _pilots(pilots) {}

  static double get_pilot_mirror_offset_x(MobileId);

  // All in one picture.
  SharedImage get_composed_vehicle_texture(MobileId, const AvatarLoadout&);

  // The layers of a battle, from back to front.
  using Face = PilotExpressionState;
  SharedImage get_chassis_only_canvas_texture(MobileId);
  SharedImage get_articulable_chassis_canvas_texture(MobileId);                      // without its barrel
  SharedImage get_pilot_mounted_back_layer_texture(MobileId, const AvatarLoadout&);  // null without one
  SharedImage get_pilot_mounted_fg_layer_texture(MobileId, const AvatarLoadout&, Face = Face::IDLE);
  SharedImage get_pilot_mounted_layer_texture(MobileId, const AvatarLoadout&, Face = Face::IDLE);  // both
  SharedImage get_cockpit_foreground_layer_texture(MobileId);
  std::optional<BarrelSpec> get_articulable_barrel_spec(MobileId);  // nothing where none turns

  // The layers of a menu, from back to front. The back item is null without one; the pilot's layer has the
  // cockpit, too.
  SharedImage get_normalized_vehicle_chassis_ui_texture(MobileId, const AvatarLoadout&);
  SharedImage get_normalized_vehicle_back_ui_texture(MobileId, const AvatarLoadout&);
  SharedImage get_normalized_vehicle_pilot_fg_ui_texture(MobileId, const AvatarLoadout&, Face = Face::IDLE);

 private:
  SharedImage load_chassis(MobileId);
  Image empty_canvas(MobileId);  // of the chassis' size
  SharedImage mounted_pilot(PictureGroup, MobileId, const AvatarLoadout&, PilotExpressionState);
  SharedImage normalized(const SharedImage& layer, MobileId, const AvatarLoadout&);

  PictureCache& _pictures;
  ItemFitter& _items;
  PilotComposer& _pilots;
};
