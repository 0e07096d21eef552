#pragma once

#include "avatar/occlusion_rules.h"
#include "avatar/picture_cache.h"

struct HeadPicture {  // fitted, with all that decides how a face lies on it
  AvatarItemId id;
  Gender gender = Gender::MALE;
  SharedImage image = nullptr;
  FaceOcclusionMode mode = FaceOcclusionMode::SOB_ABA_COROA;
  bool brimless = false, clean_tophat = false;
};

// Brings heads and faces together: what of a head lies before the face, how each kind of head shows a face
// item, and the expressions. Boxes are in pixels of the pilot's canvas; colours tell skin, scales and brass
// apart, so the art keeps to them.
class FacePainter {
 public:
  explicit FacePainter(PictureCache& pictures) : _pictures(pictures) {}

  // For a woman who wears a head without art for women: hair, a bow, lips and an earring.
  SharedImage apply_distinct_female_head_features(const SharedImage& head, AvatarItemId id);
  // Paints over the goggles on the top hat's crown, since its wearer has something else on his nose.
  SharedImage suppress_steam_tophat_crown_goggles(const SharedImage& head, Gender);

  // Only the pixels that lie before the face: a brim, cheek guards, the frame of a slit.
  SharedImage get_cached_head_rim_fg_image(const HeadPicture&);

  // Paints the expression, and returns its effect around the head: that lies over the face item, too.
  SharedImage apply_facial_expression_layers(
      Image& canvas, PilotExpressionState, const HeadPicture&, AvatarItemId face);

  // An item that the head doesn't hide.
  void apply_face_item(
      Image& canvas, const SharedImage& picture, AvatarItemId face, const HeadPicture&, AvatarItemId body);
  // One in a closed helmet: nobody sees it, but the eyes in the slit take on its colour.
  void apply_silver_knight_slit_gleam(Image& canvas, AvatarItemId face);

 private:
  void apply_cupula_vidro_face(Image& canvas, const SharedImage& picture, AvatarItemId face);
  void apply_semi_closed_slit_face(Image& canvas, const SharedImage& picture, const HeadPicture&);
  void apply_sob_aba_coroa_face(Image& canvas, const SharedImage& picture, const HeadPicture&);
  void apply_beard(Image& canvas, const SharedImage& picture, AvatarItemId body);

  PictureCache& _pictures;
};
