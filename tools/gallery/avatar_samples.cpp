/*
 * Shows pilots, their mobiles and their items, as pictures to look through and as a room to try
 * them in. The composer supplies the images, and the motion materials change the place where an
 * image is drawn. In the room, the choosers write the outfit, mobile and face into the widget's
 * fields, and the stages read them for the next picture. The two sheets have no controls: one
 * draws its outfits by lot before the first frame, the other goes through the list of items.
 */
#include <cstdlib>

#include "avatar/item_motion.h"
#include "avatar/pilot_avatar_composer.h"
#include "gallery.h"
#include "kit/buttons.h"

namespace {

using Face = PilotExpressionState;

constexpr Colour SKY = 0x8fd0f4, NIGHT = 0x1d2036;

// A mobile as a battle shows it, layer by layer, with a pilot who breathes.
Part rig(
    PilotAvatarComposer& avatars,
    MobileId mobile,
    const AvatarLoadout& worn,
    Face face,
    Seconds now,
    double scale,
    bool to_left) {
  const bool legendary = Cosmetics::has_legendary_item(worn);
  // All layers but the barrel share one canvas of 460 by 340, so they fit over each other without
  // offsets. At a scale of 0.4 it measures 184 by 136.
  const Place whole = exactly({0, 0, 460 * scale, 340 * scale});
  // A layer without an image becomes an empty part, so callers need not check for one.
  const auto layer = [&](const SharedImage& image, Place place) {
    return image ? part(Picture{.fit = Picture::STRETCH, .image = image}, place) : Part();
  };
  // An item without a material of its own keeps the place it was given, with any breathing already
  // in it.
  const auto moved = [&](AvatarItemId item, Place place) {
    const auto material = ItemMotion::create_item_physics_material(item, legendary);
    return material ? material->on(place) : place;
  };
  Place pilot = whole, back = whole;
  // The pilot rises and sinks by 2 units of the canvas, once in about 2.6 seconds.
  pilot.at = Vec(0, std::sin(now * 2.4) * 2 * scale);
  // The item on the back shares the pilot's breath, or it would come loose from him, and also
  // sways by 0.03 either way.
  back.at = pilot.at, back.turn = std::sin(now * 3.8) * 0.03, back.pivot = {0.4, 0.5};
  // Hat and body are painted in one layer, which can follow only one material: the hat's if it
  // moves, otherwise the body's.
  const bool hat_moves = ItemMotion::get_item_motion_spec(worn.head).has_motion();

  Part barrel;
  if (const auto spec = avatars.get_articulable_barrel_spec(mobile)) {
    const Vec size = Vec(spec->texture->width(), spec->texture->height()) * scale;
    // Lays the barrel's pivot on the turret's. With the turret's at (200, 150) and the barrel's at
    // (10, 20), the corner comes to (190, 130) at full scale.
    const Vec corner = (spec->turret_pivot_460 - spec->barrel_pivot) * scale;
    Place turning = exactly({corner.x, corner.y, size.x, size.y});
    // A pivot is given as a share of the part's size: 10 in a texture 100 wide is 0.1, whatever
    // the scale.
    turning.pivot = {spec->barrel_pivot.x * scale / size.x, spec->barrel_pivot.y * scale / size.y};
    // Swings between -1.1 and 0.1.
    turning.turn = -0.5 + std::sin(now * 0.9) * 0.6;
    barrel = layer(spec->texture, turning);
  }
  // The order of these parts is the order of the layers: the item on the back before the pilot,
  // and the front of the cockpit after him. The negative scale mirrors them all together, barrel
  // included, so nothing above needs to know the direction.
  return part(
      {.least = {460 * scale, 340 * scale}, .across = CENTRE, .down = CENTRE, .scale = {to_left ? -1 : 1, 1}},
      layer(avatars.get_articulable_chassis_canvas_texture(mobile), whole),
      layer(avatars.get_pilot_mounted_back_layer_texture(mobile, worn), moved(worn.back, back)),
      layer(
          avatars.get_pilot_mounted_fg_layer_texture(mobile, worn, face),
          moved(hat_moves ? worn.head : worn.body, pilot)),
      layer(avatars.get_cockpit_foreground_layer_texture(mobile), whole),
      std::move(barrel));
}

// Dresses a pilot, and shows him as the shop and a battle do.
class DressingRoom : public Widget {
 public:
  explicit DressingRoom(const Files& resources) : _avatars(resources) {}

 private:
  Part picture() override {
    return part(
        {.lay = ROW},
        part(
            Box{.fill = {0x14213d, 0x0a1530}},
            {.least = {330, 720}, .lay = COLUMN, .gap = 8, .inside = 12, .pack = CENTRE},
            chooser(
                _worn.gender == Gender::MALE ? "Piloto" : "Pilota",
                [this](int) { _worn.gender = _worn.gender == Gender::MALE ? Gender::FEMALE : Gender::MALE; }),
            each(
                _worn.items(),
                [this](AvatarItemId item) {
                  return chooser(item->name, [this, item](int by) {
                    const auto items = Cosmetics::get_items_by_slot(item->slot);
                    // The item worn is looked up among those of its own slot, so the steps never
                    // leave that slot.
                    const int at = int(std::ranges::find(items, item) - items.begin()),
                              count = int(items.size());
                    // Adding count keeps the sum from going below zero: one step back from the
                    // first of 5 items gives (0 - 1 + 5) % 5, the last.
                    _worn.wear(items[size_t((at + by + count) % count)]);
                  });
                }),
            chooser(_mobile->name, [this](int by) { _mobile = _mobile.next(by); }),
            chooser(FACES[size_t(_face)], [this](int by) { _face = Face((int(_face) + by + 5) % 5); }),
            button(GOLD, "SORTEAR", [this] { draw_lots(); })),
        part({.share = 1, .lay = COLUMN}, stage(SKY, false), stage(NIGHT, true)));
  }

  // Calls choose with -1 for the left button and 1 for the right. A choice between two, like the
  // gender, can ignore the number and just switch.
  Part chooser(std::string text, std::function<void(int by)> choose) {
    return part(
        {.lay = ROW, .gap = 6},
        button(BLUE, "◀", [choose] { choose(-1); }),
        part(caption(std::move(text), 15), {.least = {170, 44}, .share = 1}),
        button(BLUE, "▶", [choose] { choose(1); }));
  }

  // Puts the pilot alone beside his mobile in two sizes, the small one facing the other way. The
  // front layer of the lone pilot takes the head's material in every case, where rig may fall back
  // on the body's.
  Part stage(Colour behind, bool to_left) {
    // Read once and handed to both rigs, so they move in step.
    const Seconds time = now();
    const bool legendary = Cosmetics::has_legendary_item(_worn);
    Place square = exactly({0, 0, 320, 320});
    const auto of_item = [&](AvatarItemId item) {
      const auto material = ItemMotion::create_item_physics_material(item, legendary);
      return material ? material->on(square) : square;
    };
    return part(
        Box{.fill = behind},
        {.share = 1, .lay = ROW, .pack = CENTRE, .clips = true},
        part(
            {.least = 320, .scale = {to_left ? -1 : 1, 1}},
            part(Picture{.image = _avatars.get_pilot_back_only_texture(_worn)}, of_item(_worn.back)),
            part(
                Picture{.image = _avatars.get_pilot_foreground_without_back_texture(_worn, _face)},
                of_item(_worn.head))),
        rig(_avatars, _mobile, _worn, _face, time, 0.95, to_left),
        rig(_avatars, _mobile, _worn, _face, time, 0.4, !to_left));
  }

  // Replaces each item by one of the same slot; gender, mobile and face stay as chosen.
  void draw_lots() {
    for (const AvatarItemId item : _worn.items()) {
      const auto items = Cosmetics::get_items_by_slot(item->slot);
      _worn.wear(items[size_t(_dice.pick(int(items.size())))]);
    }
  }

  // Looked up by the number of the face, so the order must match PilotExpressionState. The chooser
  // wraps at a written 5, which has to change along with this list.
  static constexpr const char* FACES[] = {"Calmo", "Pisca", "Fúria", "Ferido", "Vitória"};

  PilotAvatarComposer _avatars;
  // A fixed seed: a newly opened room deals the same outfits in the same order.
  Random _dice{7};
  MobileId _mobile = "toy_soldier";
  AvatarLoadout _worn = {
      .head = "head_valkyrie_gold", .body = "body_celestial_tunic", .back = "back_seraph_wings"};
  Face _face = Face::IDLE;
};

const Sample DRESSING_ROOM("dressing_room", [](App app) {
  const auto room = std::make_shared<Own<DressingRoom>>(app.resources);
  return [room] { return Part(*room); };
});

// Twenty random outfits. SEED=8 gallery outfits sheet.png draws others.
const Sample OUTFITS("outfits", [](App app) {
  struct Seat {
    MobileId mobile;
    AvatarLoadout worn;
  };
  const char* const seed = std::getenv("SEED");
  // A SEED that does not begin with a number is read as 0; the 7 is used only when the variable is
  // not set.
  Random dice(seed ? std::strtoull(seed, nullptr, 10) : 7);
  std::vector<Seat> seats;
  for (int i = 0; i < 20; ++i) {
    // Mobiles are taken in turn, starting over after the last; only gender and items are left to
    // the dice.
    Seat seat = {MobileId::all()[size_t(i % MobileId::COUNT)], {.gender = Gender(dice.pick(2))}};
    for (const AvatarItemId item : seat.worn.items()) {
      const auto items = Cosmetics::get_items_by_slot(item->slot);
      seat.worn.wear(items[size_t(dice.pick(int(items.size())))]);
    }
    seats.push_back(seat);
  }
  // Made once, outside the function, so all frames use the same composer and the same twenty
  // outfits.
  const auto avatars = std::make_shared<PilotAvatarComposer>(app.resources);
  return [avatars, seats] {
    return part(
        Box{.fill = {SKY, NIGHT}, .fold = 0.5},
        {.lay = GRID, .columns = 5},
        each(seats, [&avatars](const Seat& seat) {
          const SharedImage image = avatars->get_composed_vehicle_texture(seat.mobile, seat.worn);
          return part(Picture{.image = image}, {.least = {244, 180}});
        }));
  };
});

// Each item is seen alone, so its own rarity decides whether it counts as legendary; in rig the
// whole outfit decides.
const Sample ITEMS("items", [](App app) {
  const auto avatars = std::make_shared<PilotAvatarComposer>(app.resources);
  return [avatars] {
    return part(
        Box{.fill = {0x2b4a8c, 0x14213d}},
        {.lay = GRID, .columns = 15, .gap = 4, .inside = 10},
        each(AvatarItemId::all(), [&avatars](AvatarItemId item) {
          const bool legendary = item->rarity == Rarity::LEGENDARY;
          return part(
              Picture{.image = avatars->get_item_icon_texture(item)},
              ItemMotion::create_standalone_showcase_material(item, legendary).on({.least = 78}));
        }));
  };
});

}  // namespace
