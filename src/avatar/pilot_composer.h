#pragma once

#include "avatar/face_painter.h"
#include "avatar/item_fitter.h"

struct PilotLayerBreakdown {  // what each layer of a pilot holds, from back to front
  struct Layer {
    const char* name;
    Rect used_rect;  // empty when it has no pixels
    bool has_pixels() const { return !used_rect.empty(); }
  };
  std::array<Layer, 7> layers;
  std::array<ItemWearInfo, 4> wear_info;  // of head, body, face and back
};

// Draws one pilot, layer by layer, on his square canvas.
class PilotComposer {
 public:
  PilotComposer(PictureCache& pictures, ItemFitter& items, FacePainter& faces)
      : _pictures(pictures), _items(items), _faces(faces) {}

  // For screens: the whole pilot, or the back item and him apart, so that it can move. What of it lies over
  // his shoulders stays with him.
  using Face = PilotExpressionState;
  SharedImage get_composed_pilot_preview_texture(const AvatarLoadout&, Face = Face::IDLE);
  static constexpr Rect HEAD = {118, 62, 226, 226};  // in that picture
  SharedImage get_pilot_back_only_texture(const AvatarLoadout&);  // null without one
  SharedImage get_pilot_foreground_without_back_texture(const AvatarLoadout&, Face = Face::IDLE);

  PilotLayerBreakdown get_composed_pilot_layer_breakdown(const AvatarLoadout&);

  // For pictures in which pilots are only a part.
  SharedImage compose_pilot_image(const AvatarLoadout&, PilotExpressionState);
  SharedImage compose_pilot_without_back(const AvatarLoadout&, PilotExpressionState);

 private:
  SharedImage compose(const AvatarLoadout&, PilotExpressionState, bool with_back);
  SharedImage draw(const AvatarLoadout&, PilotExpressionState, bool with_back);
  HeadPicture head_of(const AvatarLoadout&);

  PictureCache& _pictures;
  ItemFitter& _items;
  FacePainter& _faces;
};
