/*
 * Paints a pilot on a square canvas from back to front and caches the result by outfit and
 * expression. The getters that show him fall through to compose, whose cached pictures they share.
 * There it's settled whether the expression can be seen, and draw does the painting with a head
 * made ready by head_of. The layer breakdown gathers similar pieces but measures them instead of
 * painting.
 */
#include "avatar/pilot_composer.h"

#include "avatar/layers.h"

namespace {

enum Side { INSIDE, OUTSIDE };
// Works on a blank layer as large as the picture, so the result keeps the picture's coordinates.
// INSIDE copies only the box onto it. OUTSIDE copies everything and then an empty patch over the
// box, which needs copy to replace pixels where blend would leave them. With an empty box, OUTSIDE
// measures the whole picture.
Rect used_rect(const SharedImage& picture, Side side, Rect box) {
  if (!picture) return {};
  Image layer(picture->width(), picture->height());
  if (side == OUTSIDE) layer.copy(*picture, 0, 0);
  const Image inside = side == INSIDE ? picture->part(box) : Image(int(box.w), int(box.h));
  layer.copy(inside, int(box.x), int(box.y));
  return layer.visible();
}

}  // namespace

SharedImage PilotComposer::get_composed_pilot_preview_texture(
    const AvatarLoadout& worn, PilotExpressionState state) {
  return _pictures.get({.group = PictureGroup::PORTRAIT, .loadout = worn, .face = state}, [&] {
    return compose_pilot_image(worn, state);
  });
}

SharedImage PilotComposer::get_pilot_back_only_texture(const AvatarLoadout& worn) {
  // The key holds only gender and back item, so pilots who differ in head, body or face share one
  // picture.
  const AvatarLoadout back = {.gender = worn.gender, .back = worn.back};
  return _pictures.get({.group = PictureGroup::BACK, .loadout = back}, [&] {
    return _items.get_fitted_item(worn.back, worn.gender);
  });
}

SharedImage PilotComposer::get_pilot_foreground_without_back_texture(
    const AvatarLoadout& worn, PilotExpressionState state) {
  return _pictures.get({.group = PictureGroup::PILOT_WITHOUT_BACK, .loadout = worn, .face = state}, [&] {
    return compose_pilot_without_back(worn, state);
  });
}

SharedImage PilotComposer::compose_pilot_image(const AvatarLoadout& worn, PilotExpressionState state) {
  return compose(worn, state, true);
}
SharedImage PilotComposer::compose_pilot_without_back(const AvatarLoadout& worn, PilotExpressionState state) {
  // Without a back item both ways of drawing give the same, so this asks for the whole pilot, who
  // may be in the cache already.
  const bool nothing_to_leave_out = worn.back == "back_none";
  return compose(worn, state, nothing_to_leave_out);
}

SharedImage PilotComposer::compose(const AvatarLoadout& worn, PilotExpressionState state, bool with_back) {
  return _pictures.get(
      {.group = PictureGroup::PILOT, .loadout = worn, .face = state, .variant = with_back}, [&] {
        const bool shows = OcclusionRules::can_display_facial_expression(worn.head, worn.face);
        // Where no expression can show, the picture at rest serves for every state. The inner call
        // has another key, as it must: asking for the key that is being made would wait forever.
        if (state != PilotExpressionState::IDLE && !shows)
          return compose(worn, PilotExpressionState::IDLE, with_back);
        return draw(worn, state, with_back);
      });
}

// From back to front. The head comes in three parts: his neck and long hair lie behind his shoulders.
SharedImage PilotComposer::draw(const AvatarLoadout& worn, PilotExpressionState state, bool with_back) {
  // The three parts fill the square without overlap: 168 + 272 = 440 across and 188 + 252 = 440
  // down. Where parts overlapped, half-transparent pixels would be blended twice and come out
  // denser.
  constexpr Rect NAPE = {0, 188, 168, 252}, UPPER = {0, 0, 440, 188}, LOWER_FRONT = {168, 188, 272, 252};
  const HeadPicture head = head_of(worn);
  const auto canvas = std::make_shared<Image>(PILOT_CANVAS_SIZE, PILOT_CANVAS_SIZE);

  if (with_back) blend_layer(*canvas, _items.get_fitted_item(worn.back, worn.gender));
  blend_subrect(*canvas, head.image, NAPE);
  blend_layer(*canvas, _items.get_fitted_item(worn.body, worn.gender));
  blend_layer(*canvas, _items.get_fitted_back_front(worn.back, worn.gender));
  blend_subrect(*canvas, head.image, UPPER);
  blend_subrect(*canvas, head.image, LOWER_FRONT);

  // The effect is held back until the end, so that it lies over the face item too.
  const SharedImage effect = _faces.apply_facial_expression_layers(*canvas, state, head, worn.face);
  if (!OcclusionRules::is_face_visually_occluded_by_head(worn.head, worn.face))
    _faces.apply_face_item(
        *canvas, _items.get_fitted_item(worn.face, worn.gender), worn.face, head, worn.body);
  else if (worn.head == "head_silver_knight")
    _faces.apply_silver_knight_slit_gleam(*canvas, worn.face);
  blend_layer(*canvas, effect);
  return canvas;
}

HeadPicture PilotComposer::head_of(const AvatarLoadout& worn) {
  const ItemPicture item = _items.get_fitted_head(worn.head, worn.face, worn.gender);
  HeadPicture head = {
      .id = worn.head,
      .gender = worn.gender,
      .image = item.image,
      .mode = OcclusionRules::get_head_face_occlusion_mode(worn.head),
      .brimless = item.brimless,
      .clean_tophat = OcclusionRules::wants_clean_tophat(worn.head, worn.face)};
  if (worn.gender == Gender::FEMALE && !item.is_dedicated_female)
    head.image = _faces.apply_distinct_female_head_features(head.image, worn.head);
  if (head.clean_tophat) head.image = _faces.suppress_steam_tophat_crown_goggles(head.image, worn.gender);
  return head;
}

PilotLayerBreakdown PilotComposer::get_composed_pilot_layer_breakdown(const AvatarLoadout& worn) {
  // The body is split here only to be measured, while draw lays it down whole. The head is cut at
  // the same NAPE as there, so the two must change together.
  constexpr Rect NAPE = {0, 188, 168, 252}, REAR = {0, 0, 176, 290}, NOTHING = {};
  const auto item = [&](AvatarItemId id) { return _items.get_fitted_item(id, worn.gender); };
  const SharedImage head = head_of(worn).image, body = item(worn.body);
  const auto info = [](AvatarItemId id) { return ItemFitter::get_avatar_wear_info(id); };
  return {
      .layers =
          {{{"flag_back", used_rect(item(worn.back), OUTSIDE, NOTHING)},
            {"head_back", used_rect(head, INSIDE, NAPE)},
            {"body_back", used_rect(body, INSIDE, REAR)},
            {"body_main", used_rect(body, OUTSIDE, REAR)},
            {"flag_front", used_rect(_items.load_back_front_image(worn.back), OUTSIDE, NOTHING)},
            {"head_main", used_rect(head, OUTSIDE, NAPE)},
            {"face_glass", used_rect(item(worn.face), OUTSIDE, NOTHING)}}},
      .wear_info = {info(worn.head), info(worn.body), info(worn.face), info(worn.back)}};
}
