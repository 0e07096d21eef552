/*
 * Seats a pilot in his mobile and caches each layer as well as the finished vehicle. From back to
 * front lie the chassis, the back item, the pilot and the front of the cockpit. The mounted layers
 * are made on canvases of the chassis's size, so they can be blended at its corner without
 * offsets. Layers for menus and the whole vehicle then pass through normalized, which brings them
 * to a common frame.
 */
#include "avatar/vehicle_composer.h"

#include "avatar/layers.h"

namespace {

constexpr int FRAME_WIDTH = int(MOBILE_FRAME.x), FRAME_HEIGHT = int(MOBILE_FRAME.y);

struct Mount {
  int x, y, size;            // the pilot's square, in pixels of the chassis
  int cutoff_y, feather_px;  // where the cockpit hides him, in item pixels
  // Moves the back item away from the pilot's place, in pixels of the chassis, while its cutoff is
  // in item pixels. For toy_soldier it lands at (88 - 4, 14 - 10) = (84, 4).
  int back_dx, back_dy, back_cutoff_y;
  double mirror_offset_x = 0;
};
// Rows are looked up by the index of MobileId, so they must stand in that order. The assert below
// checks their number only.
constexpr Mount PILOT_MOUNT_CONFIG[] = {
    {88, 14, 236, 194, 7, -4, -10, 200},  // toy_soldier
    {56, 15, 236, 194, 7, -4, -10, 200},  // toy_engineer
    {76, 36, 238, 192, 7, -6, -14, 206},  // time_traveler
    {77, 37, 242, 188, 7, -8, -18, 208},  // noir_detective
    {77, 27, 236, 194, 7, -6, -12, 204},  // cosmic_goalie
    {78, 46, 236, 192, 6, -4, -12, 204},  // energy_monk
    {73, 38, 236, 194, 7, -2, -12, 146},  // light_dancer
    {83, 34, 238, 190, 7, -6, -14, 204},  // sky_diver
    {70, 19, 234, 192, 7, -4, -10, 202},  // plant_biologist
    {77, 12, 232, 186, 7, -6, -8, 198},   // shadow_hunter
};
static_assert(std::size(PILOT_MOUNT_CONFIG) == MobileId::COUNT);

std::string path_of(const char* folder, MobileId mobile, const char* ending = ".png") {
  return std::string("src/assets/vehicles/") + folder + mobile->id + ending;
}

bool is_frame(const Image& image) {
  return image.width() == FRAME_WIDTH && image.height() == FRAME_HEIGHT;
}

// Cuts first and shrinks afterwards, since the cut is reckoned on the full canvas. For
// toy_soldier's pilot, 194 item pixels are row 388 of 440 in the middle. At size 236 that is about
// row 208, and with y = 14 about row 222 of the chassis. The cut is made on a copy, because the
// cache shares the picture.
void seat(Image& canvas, const Image& pilot, int size, int cutoff_y, int feather_px, int x, int y) {
  Image seated = pilot;
  apply_cockpit_tuck_to_image(seated, cutoff_y, feather_px);
  canvas.blend(seated.resized(size, size), x, y);
}

// Brings what of a picture is used to the usual height, on the ground in the middle of the frame.
SharedImage in_frame(const Image& picture, Rect used) {
  constexpr double HEIGHT = 248, WIDEST = 360;
  // Height sets the scale unless the picture gets too wide: 200 by 310 shrinks to 160 by 248, but
  // 300 by 200 would become 372 wide, so it's held at 360 by 240.
  double scale = HEIGHT / used.h;
  if (used.w * scale > WIDEST) scale = WIDEST / used.w;
  const int width = std::clamp(int(std::lround(used.w * scale)), 1, 440);
  const int height = std::clamp(int(std::lround(used.h * scale)), 1, 300);
  const auto frame = std::make_shared<Image>(FRAME_WIDTH, FRAME_HEIGHT);
  frame->copy(
      picture.part(used).resized(width, height),
      std::clamp(FRAME_WIDTH / 2 - width / 2, 0, FRAME_WIDTH - width),
      std::clamp(MOBILE_GROUND - height, 0, FRAME_HEIGHT - height));
  return frame;
}

}  // namespace

double VehicleComposer::get_pilot_mirror_offset_x(MobileId mobile) {
  return PILOT_MOUNT_CONFIG[mobile.index()].mirror_offset_x;
}

SharedImage VehicleComposer::get_composed_vehicle_texture(MobileId mobile, const AvatarLoadout& worn) {
  return _pictures.get(
      {.group = PictureGroup::VEHICLE, .mobile = mobile, .loadout = worn}, [&]() -> SharedImage {
        const SharedImage chassis = load_chassis(mobile);
        // Without a chassis there is nothing to seat a pilot in, so the mobile's fallback picture
        // is returned as it is, unscaled and without him.
        if (!chassis) return get_chassis_only_canvas_texture(mobile);
        const auto canvas = std::make_shared<Image>(*chassis);
        blend_layer(*canvas, get_pilot_mounted_back_layer_texture(mobile, worn));
        blend_layer(*canvas, get_pilot_mounted_fg_layer_texture(mobile, worn, PilotExpressionState::IDLE));
        blend_layer(*canvas, get_cockpit_foreground_layer_texture(mobile));
        return normalized(canvas, mobile, worn);
      });
}

SharedImage VehicleComposer::load_chassis(MobileId mobile) {
  return _pictures.load(path_of("chassis/", mobile));
}

SharedImage VehicleComposer::get_chassis_only_canvas_texture(MobileId mobile) {
  return _pictures.get({.group = PictureGroup::CHASSIS, .mobile = mobile}, [&] {
    const SharedImage chassis = load_chassis(mobile);
    return chassis ? chassis : _pictures.load(path_of("", mobile));
  });
}

SharedImage VehicleComposer::get_articulable_chassis_canvas_texture(MobileId mobile) {
  if (mobile != "toy_soldier") return get_chassis_only_canvas_texture(mobile);
  // Variant 1 keeps this picture apart from the plain one of the same group. The fallback asks for
  // that one, and under the same key it would wait for itself.
  return _pictures.get({.group = PictureGroup::CHASSIS, .mobile = mobile, .variant = 1}, [&] {
    const SharedImage chassis = _pictures.load(path_of("chassis/", mobile, "_chassis.png"));
    return chassis ? chassis : get_chassis_only_canvas_texture(mobile);
  });
}

std::optional<BarrelSpec> VehicleComposer::get_articulable_barrel_spec(MobileId mobile) {
  if (mobile != "toy_soldier") return std::nullopt;
  const SharedImage barrel = _pictures.get(
      {.group = PictureGroup::CHASSIS, .mobile = mobile, .variant = 2},
      [&] { return _pictures.load(path_of("chassis/", mobile, "_barrel.png")); });
  if (!barrel) return std::nullopt;
  return BarrelSpec{
      .texture = barrel,
      .barrel_pivot = {16.14, 39.14},
      .turret_pivot_460 = {309.63, 201.56},
      .muzzle_length_px = 52.86};
}

Image VehicleComposer::empty_canvas(MobileId mobile) {
  const SharedImage chassis = load_chassis(mobile);
  return chassis ? Image(chassis->width(), chassis->height()) : Image(FRAME_WIDTH, FRAME_HEIGHT);
}

SharedImage VehicleComposer::get_pilot_mounted_layer_texture(
    MobileId mobile, const AvatarLoadout& worn, PilotExpressionState state) {
  return mounted_pilot(PictureGroup::MOUNTED_PILOT, mobile, worn, state);
}
SharedImage VehicleComposer::get_pilot_mounted_fg_layer_texture(
    MobileId mobile, const AvatarLoadout& worn, PilotExpressionState state) {
  // Without a back item both groups would hold the same picture, so the one of the whole pilot
  // serves for both.
  const bool whole = worn.back == "back_none";
  return mounted_pilot(
      whole ? PictureGroup::MOUNTED_PILOT : PictureGroup::MOUNTED_PILOT_WITHOUT_BACK, mobile, worn, state);
}

SharedImage VehicleComposer::mounted_pilot(
    PictureGroup group, MobileId mobile, const AvatarLoadout& worn, PilotExpressionState state) {
  const PictureKey key = {.group = group, .mobile = mobile, .loadout = worn, .face = state};
  return _pictures.get(key, [&]() -> SharedImage {
    const bool shows = OcclusionRules::can_display_facial_expression(worn.head, worn.face);
    // Goes back to the resting picture under another key, so that seating and shrinking aren't
    // repeated for expressions that can't be seen.
    if (state != PilotExpressionState::IDLE && !shows)
      return mounted_pilot(group, mobile, worn, PilotExpressionState::IDLE);
    const SharedImage pilot = group == PictureGroup::MOUNTED_PILOT
                                  ? _pilots.compose_pilot_image(worn, state)
                                  : _pilots.compose_pilot_without_back(worn, state);
    const Mount& mount = PILOT_MOUNT_CONFIG[mobile.index()];
    const auto canvas = std::make_shared<Image>(empty_canvas(mobile));
    seat(*canvas, *pilot, mount.size, mount.cutoff_y, mount.feather_px, mount.x, mount.y);
    return canvas;
  });
}

SharedImage VehicleComposer::get_pilot_mounted_back_layer_texture(
    MobileId mobile, const AvatarLoadout& worn) {
  // Only gender and back item matter here, so a new hat doesn't cause this layer to be made again.
  const AvatarLoadout back = {.gender = worn.gender, .back = worn.back};
  return _pictures.get(
      {.group = PictureGroup::MOUNTED_BACK, .mobile = mobile, .loadout = back}, [&]() -> SharedImage {
        const SharedImage item = _items.get_fitted_item(worn.back, worn.gender);
        // Null needs no canvas: blend_layer passes over it, and normalized hands it on.
        if (!item) return nullptr;
        const Mount& mount = PILOT_MOUNT_CONFIG[mobile.index()];
        const auto canvas = std::make_shared<Image>(empty_canvas(mobile));
        seat(
            *canvas,
            *item,
            mount.size,
            mount.back_cutoff_y,
            mount.feather_px,
            mount.x + mount.back_dx,
            mount.y + mount.back_dy);
        return canvas;
      });
}

SharedImage VehicleComposer::get_cockpit_foreground_layer_texture(MobileId mobile) {
  return _pictures.get({.group = PictureGroup::COCKPIT, .mobile = mobile}, [&] {
    const auto canvas = std::make_shared<Image>(empty_canvas(mobile));
    // If there is no such picture, nothing is logged and the layer stays empty.
    blend_layer(*canvas, _pictures.load_if_any(path_of("chassis/", mobile, "_fg.png")));
    return canvas;
  });
}

SharedImage VehicleComposer::get_normalized_vehicle_chassis_ui_texture(
    MobileId mobile, const AvatarLoadout& worn) {
  // The outfit is in the key although only the chassis is seen, since the pilot's outline helps to
  // set the scale.
  return _pictures.get({.group = PictureGroup::UI_CHASSIS, .mobile = mobile, .loadout = worn}, [&] {
    const SharedImage chassis = load_chassis(mobile);
    // Without a chassis this layer shows the fallback picture of the whole mobile, and the other
    // two menu layers are null.
    return chassis ? normalized(chassis, mobile, worn) : get_composed_vehicle_texture(mobile, worn);
  });
}

SharedImage VehicleComposer::get_normalized_vehicle_back_ui_texture(
    MobileId mobile, const AvatarLoadout& worn) {
  return _pictures.get(
      {.group = PictureGroup::UI_BACK, .mobile = mobile, .loadout = worn}, [&]() -> SharedImage {
        if (!load_chassis(mobile)) return nullptr;
        return normalized(get_pilot_mounted_back_layer_texture(mobile, worn), mobile, worn);
      });
}

SharedImage VehicleComposer::get_normalized_vehicle_pilot_fg_ui_texture(
    MobileId mobile, const AvatarLoadout& worn, PilotExpressionState state) {
  const PictureKey key = {.group = PictureGroup::UI_PILOT, .mobile = mobile, .loadout = worn, .face = state};
  return _pictures.get(key, [&]() -> SharedImage {
    if (!load_chassis(mobile)) return nullptr;
    // Copied, because the cockpit is laid onto it, and the mounted layer in the cache must stay
    // without.
    const auto canvas = std::make_shared<Image>(*get_pilot_mounted_fg_layer_texture(mobile, worn, state));
    blend_layer(*canvas, get_cockpit_foreground_layer_texture(mobile));
    return normalized(canvas, mobile, worn);
  });
}

// All layers of one mobile and outfit move alike, so they still lie on each other: what counts is the chassis
// and the pilot with all that he wears.
SharedImage VehicleComposer::normalized(
    const SharedImage& layer, MobileId mobile, const AvatarLoadout& worn) {
  // Callers must have made sure that the chassis exists. If it already has the size of the frame,
  // its layers stay as they are.
  const SharedImage chassis = load_chassis(mobile);
  if (!layer || is_frame(*chassis)) return layer;
  // Measured with the pilot at rest, whatever state the layer shows, so that the mobile doesn't
  // change its size with his expression.
  const SharedImage pilot = get_pilot_mounted_layer_texture(mobile, worn, PilotExpressionState::IDLE);
  const Rect used = chassis->visible().with(pilot->visible());
  // An area of 10 pixels or less either way is left alone: a height of 10 would be blown up 24.8
  // times.
  return used.w <= 10 || used.h <= 10 ? layer : in_frame(*layer, used);
}
