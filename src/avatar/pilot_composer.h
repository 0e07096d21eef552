#pragma once

#include "avatar/face_painter.h"
#include "avatar/item_fitter.h"

// Draws one whole pilot, layer by layer, on his canvas.
class PilotComposer {
 public:
  PilotComposer(PictureCache& pictures, ItemFitter& items, FacePainter& faces)
      : _pictures(pictures), _items(items), _faces(faces) {}

  SharedImage compose_pilot_image(const AvatarLoadout&, PilotExpressionState = PilotExpressionState::IDLE);
  // For whoever moves the back item by itself. What of it lies over the shoulders stays.
  SharedImage compose_pilot_without_back(
      const AvatarLoadout&, PilotExpressionState = PilotExpressionState::IDLE);

 private:
  SharedImage compose(const AvatarLoadout&, PilotExpressionState, bool with_back);
  SharedImage draw(const AvatarLoadout&, PilotExpressionState, bool with_back);
  HeadPicture head_of(const AvatarLoadout&);

  PictureCache& _pictures;
  ItemFitter& _items;
  FacePainter& _faces;
};
