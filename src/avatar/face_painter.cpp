/*
 * Paints heads and face items onto a pilot's canvas, telling by place and colour which pixels of a
 * head lie before the face. Altered heads and rims are asked of _pictures under a key, with a
 * painter that works on a picture of its own; the canvas itself is changed in place.
 * apply_face_item picks the way by the head's mode. Under a brim or in a slit the item goes on
 * first and the head's rim over it, and an expression is laid in the same order, so the head seems
 * to enclose the face.
 */
#include "avatar/face_painter.h"

#include "avatar/layers.h"

namespace {

// These cover the same pixels as the boxes from which the rim is cut: 140 with a width of 220 ends
// at 359. Change both together, or part of the rim won't be laid on.
constexpr Rect RIM_OF_BRIM = {140, 0, 220, 226}, RIM_OF_SLIT = {150, 0, 195, 236};

// In the order of PilotExpressionState, whose value is the index; each name is a part of a file
// name.
constexpr const char* NAMES_OF_STATES[] = {"idle", "blink", "fury_ss", "hurt", "victory"};

constexpr Colour rgb(double r, double g, double b) {
  Colour colour;
  colour.r = float(r), colour.g = float(g), colour.b = float(b);
  return colour;
}
Colour with_alpha(Colour colour, double alpha) {
  colour.a = float(alpha);
  return colour;
}

struct Box {  // of pixels, both ends included
  int left, right, top, bottom;
  bool holds(int x, int y) const { return x >= left && x <= right && y >= top && y <= bottom; }
};

// Calls for every pixel of the picture within the box that is at least so opaque.
void each_pixel(const Image& image, const Box& box, float least_alpha, auto do_pixel) {
  const int right = std::min(box.right, image.width() - 1), bottom = std::min(box.bottom, image.height() - 1);
  for (int y = std::max(box.top, 0); y <= bottom; ++y)
    for (int x = std::max(box.left, 0); x <= right; ++x)
      if (const Colour colour = image.pixel(x, y); colour.a >= least_alpha) do_pixel(x, y, colour);
}

// In the opening, columns from 236 and rows 162 to 194, colour decides; outside it the whole head
// lies before the face.
bool lies_before_face_in_slit(AvatarItemId head, int x, int y, Colour c) {
  if (x < 236 || y < 162 || y > 194) return true;
  if (head == "head_crimson_dragon") {
    const bool scale = c.r > c.g + .14f && c.r > c.b + .14f;
    const bool fang = c.r > .8f && c.g > .76f && c.b > .66f && (y < 174 || y > 188);
    return scale || fang;
  }
  // Red of .8 over blue of .6 passes for skin, and near-white for an eye; between columns 238 and
  // 290 neither goes into the rim.
  const bool skin_or_eye = c.r > c.b + .08f || (c.r > .85f && c.g > .85f && c.b > .85f);
  return x > 290 || x < 238 || !skin_or_eye;
}

bool lies_before_face_under_brim(AvatarItemId head, int x, int y, Colour c) {
  constexpr Box FACE = {228, 294, 150, 220}, CHEEK = {214, 233, 146, 216};
  constexpr Box SPARTAN_FRONT = {278, PILOT_CANVAS_SIZE, 146, 212};
  // Red .8, green .6 and blue .5 make skin, but only within FACE. So on a head with cheek guards,
  // columns 214 to 227 of CHEEK are kept whatever their colour.
  const bool skin = FACE.holds(x, y) && c.r > .58f && c.g > .36f && c.r > c.b + .11f && c.g < .87f * c.r;
  if (y < 146) return true;
  if (y < 164 && !skin) return true;
  if (x < 214 && y <= 218) return true;
  if (OcclusionRules::has_cheek_guards(head) && CHEEK.holds(x, y) && !skin) return true;
  // Returns here, so the crown adds just its bluish pixels of rows 164 to 170 to what the tests
  // above have kept.
  if (head == "head_cosmic_crown") return y < 171 && c.b >= c.r - .03f;
  return head == "head_spartan_crest" && SPARTAN_FRONT.holds(x, y) && c.r > .44f && c.b < .68f * c.r;
}

struct Hair {
  Colour dark, mid, highlight;
};
Hair hair_under(AvatarItemId head) {
  if (head == "head_crown" || head == "head_viking")
    return {rgb(.42, .24, .08), rgb(.78, .52, .16), rgb(.98, .82, .36)};
  if (head == "head_cyber_visor" || head == "head_halo")
    return {rgb(.12, .22, .46), rgb(.22, .56, .88), rgb(.56, .88, 1)};
  return {rgb(.24, .1, .22), rgb(.46, .18, .38), rgb(.76, .34, .62)};
}

// The four things that make a head a woman's. Numbers are item pixels, from and up to but not including;
// `s` is how many pixels of the picture one has.
struct FemaleFeatures {
  Image& head;
  const double s = head.width() / 220.0;
  // A head 440 wide gives 2 for both: s turns lengths and places into pixels, si keeps the loops
  // whole and is never 0.
  const int si = std::max(1, int(std::lround(s)));

  void each(int left, int right, int top, int bottom, auto do_pixel) const {
    for (int y = top * si; y < bottom * si; ++y)
      for (int x = left * si; x < right * si; ++x) do_pixel(x, y, Vec(x / s, y / s));
  }

  void paint_strand(const Hair& hair) {
    for (int y = 64 * si; y < 139 * si; ++y) {
      // t runs from 0 at the top to nearly 1 at the tip. The strand drifts 12 to the left with a
      // sway, and is 8 to each side at the top, 14.5 at about t = .43, and 8 again from .87.
      const double t = (y / s - 64) / 74;
      const double centre = (76 - 12 * t) * s + std::sin(t * PI * 1.65) * 6.5 * s;
      const double half = std::lerp(8 * s, 14.5 * s, std::sin(std::clamp(1.15 * t, 0.0, 1.0) * PI));
      const int last = std::min(94 * si, int(std::ceil(centre + half)));
      for (int x = std::max(50 * si, int(std::floor(centre - half))); x <= last; ++x) {
        const double aside = std::abs(x - centre) / std::max(1.0, half);
        const Colour old = head.pixel(x, y);
        if (aside > 1 || (x > 90 * si && old.a > .75f)) continue;
        Colour colour = hair.mid.mixed(hair.dark, .85 * aside);
        if (aside < .38 && .5 + .5 * std::sin(.65 * x / s + .25 * y / s) > .55)
          colour = colour.mixed(hair.highlight, .55);
        // Fades towards the sides, and along the last 18 % of the length: at t = .91 half is left.
        const double alpha =
            std::clamp((1 - std::pow(aside, 1.6)) * (1 - std::max(0.0, (t - .82) / .18)), 0.0, 1.0);
        if (alpha <= .05) continue;
        // On the head the hair tints what is there; beside it, it brings its own colour. The old
        // opacity is never lowered.
        const bool on_head = old.a > .35f && x > 82 * si;
        head.set(x, y, with_alpha(on_head ? old.mixed(colour, .72) : colour, std::max(double(old.a), alpha)));
      }
    }
  }

  void paint_bow() {
    each(78, 91, 72, 85, [this](int x, int y, Vec at) {
      const Vec off = at - Vec(84, 78);
      const double far = off.length(), across = std::abs(off.x), down = std::abs(off.y);
      // The knot comes first, since its middle would pass the test for the loops too. Those widen
      // outwards: 2 from the centre they reach 3.7 up and down, and 5.5 at most.
      if (far <= 2.6)
        head.set(x, y, rgb(1, .86, .24));
      else if (down <= .95 * across + 1.8 && across <= 6.2 && down <= 5.5)
        head.set(x, y, rgb(1, .28, .64).mixed(rgb(.72, .1, .42), .6 * std::clamp(far / 7.5, 0.0, 1.0)));
    });
  }

  void paint_blush_and_lips() {
    each(93, 150, 75, 117, [this](int x, int y, Vec at) {
      const Colour old = head.pixel(x, y);
      if (old.a < .45f) return;
      // Lips are done first and leave at once, so the tests for skin and the blush don't touch
      // them.
      if (x >= 122 * si && x <= 138 * si && y >= 104 * si && y <= 111 * si && old.r > .38f &&
          old.g < .82f * old.r)
        return head.set(x, y, with_alpha(old.mixed(rgb(.95, .18, .46), .68), old.a));
      if (old.r <= .55f || old.g <= .34f || old.r <= old.g + .06f) return;
      constexpr Colour PINK = rgb(1, .36, .58);
      Colour skin = old.mixed(rgb(1, .84, .78), .22);
      const double near = (at - Vec(114, 98)).length(), far = (at - Vec(138, 98)).length();
      if (near <= 6.8)
        skin = skin.mixed(PINK, .42 * (1 - near / 6.8));
      else if (far <= 5.2)
        skin = skin.mixed(PINK, .35 * (1 - far / 5.2));
      head.set(x, y, with_alpha(skin, old.a));
    });
  }

  void paint_earring() {
    each(92, 98, 94, 101, [this](int x, int y, Vec at) {
      const double far = (at - Vec(94.5, 97)).length();
      if (far <= 2.8) head.set(x, y, far <= 1.4 ? rgb(.45, .96, 1) : rgb(1, .86, .28));
    });
  }
};

// The variant keeps pictures of one head apart. A woman's steam top hat has two in the group HEAD:
// 0 with her features and 1 without goggles.
PictureKey key_of_head(PictureGroup group, AvatarItemId head, Gender gender, int variant) {
  PictureKey key = {.group = group, .variant = variant};
  key.loadout.gender = gender, key.loadout.head = head;
  return key;
}

}  // namespace

SharedImage FacePainter::apply_distinct_female_head_features(const SharedImage& head, AvatarItemId id) {
  if (!head) return nullptr;
  return _pictures.get(key_of_head(PictureGroup::HEAD, id, Gender::FEMALE, 0), [&] {
    const auto painted = std::make_shared<Image>(*head);
    FemaleFeatures features = {*painted};
    // Later ones lie over earlier ones: the bow on the strand, and the earring on the blush, which
    // would take its gold for skin and tint it.
    features.paint_strand(hair_under(id));
    features.paint_bow();
    features.paint_blush_and_lips();
    features.paint_earring();
    return painted;
  });
}

SharedImage FacePainter::suppress_steam_tophat_crown_goggles(const SharedImage& head, Gender gender) {
  if (!head) return nullptr;
  return _pictures.get(key_of_head(PictureGroup::HEAD, "head_steam_tophat", gender, 1), [&] {
    constexpr Box CROWN = {228, 315, 90, 145}, FRAME = {236, 312, 90, 142};
    const auto clean = std::make_shared<Image>(*head);
    each_pixel(*head, CROWN, .25f, [&](int x, int y, Colour c) {
      // Glass is known by a blue or pale tone anywhere in CROWN, brass only within FRAME.
      const bool lens = c.b > c.r + .04f || (c.g > .96f * c.r && c.b > .42f);
      const bool brass = FRAME.holds(x, y) && c.r > .56f && c.g > .36f && c.b < .32f;
      if (!lens && !brass) return;
      const Colour band = rgb(.42, .24, .12).mixed(rgb(.24, .13, .06), std::clamp((y - 92) / 48.0, 0.0, 1.0));
      clean->set(x, y, with_alpha(band, c.a));
    });
    return clean;
  });
}

SharedImage FacePainter::get_cached_head_rim_fg_image(const HeadPicture& head) {
  if (!head.image) return nullptr;
  // Gives 0 to 3, one for each pair of flags, so that rims with different flags don't share a key.
  const int variant = head.clean_tophat * 2 + head.brimless;
  return _pictures.get(key_of_head(PictureGroup::HEAD_RIM, head.id, head.gender, variant), [&] {
    const auto rim = std::make_shared<Image>(head.image->width(), head.image->height());
    const auto keep = [&](const Box& box, auto lies_before_face) {
      each_pixel(*head.image, box, .08f, [&](int x, int y, Colour colour) {
        if (lies_before_face(head.id, x, y, colour)) rim->set(x, y, colour);
      });
    };
    // In any other mode nothing is kept, and the rim comes back empty, not null.
    if (head.mode == FaceOcclusionMode::SEMI_FECHADO_FENDA)
      keep({150, 344, 0, 235}, lies_before_face_in_slit);
    else if (head.mode == FaceOcclusionMode::SOB_ABA_COROA)
      keep({140, 359, 0, 225}, lies_before_face_under_brim);
    return rim;
  });
}

SharedImage FacePainter::apply_facial_expression_layers(
    Image& canvas, PilotExpressionState state, const HeadPicture& head, AvatarItemId face) {
  using enum PilotExpressionState;
  if (state == IDLE || !OcclusionRules::can_display_facial_expression(head.id, face)) return nullptr;
  const std::string start = std::string("src/assets/avatars/expressions/expr_") + NAMES_OF_STATES[int(state)];
  const char* const gender = head.gender == Gender::FEMALE ? "_female.png" : "_male.png";
  if (const SharedImage patch = _pictures.load(start + gender)) {
    constexpr Rect EYES = {228, 150, 74, 46}, EYES_AND_MOUTH = {228, 150, 74, 72};
    // An item over the lower jaw must stay visible, so the patch ends with row 195 instead of 221.
    blend_subrect(canvas, patch, OcclusionRules::covers_lower_jaw(face) ? EYES : EYES_AND_MOUTH);
    blend_subrect(canvas, get_cached_head_rim_fg_image(head), RIM_OF_BRIM);
  }
  return state == BLINK ? nullptr : _pictures.load(start + "_fx.png");
}

void FacePainter::apply_face_item(
    Image& canvas,
    const SharedImage& picture,
    AvatarItemId face,
    const HeadPicture& head,
    AvatarItemId body) {
  if (!picture) return;
  // Dome and slit are asked first, so a beard there is drawn their way and not as a hanging one.
  if (head.mode == FaceOcclusionMode::CUPULA_VIDRO) return apply_cupula_vidro_face(canvas, picture, face);
  if (head.mode == FaceOcclusionMode::SEMI_FECHADO_FENDA)
    return apply_semi_closed_slit_face(canvas, picture, head);
  if (OcclusionRules::is_beard(face)) return apply_beard(canvas, picture, body);
  apply_sob_aba_coroa_face(canvas, picture, head);
}

void FacePainter::apply_silver_knight_slit_gleam(Image& canvas, AvatarItemId face) {
  const Colour accent = face->accent;
  // Recolours what is already on the canvas, so the gleam has to come after the layers it should
  // tint. Red of .8 with an accent of .5 gives .685.
  each_pixel(canvas, {245, 329, 125, 184}, .78f, [&](int x, int y, Colour c) {
    if (c.r <= .55f || c.g <= .4f || c.r <= c.b + .11f) return;
    canvas.set(
        x,
        y,
        with_alpha(
            rgb(.45 * c.r + .65 * accent.r, .4 * c.g + .65 * accent.g, .35 * c.b + .78 * accent.b), c.a));
  });
}

void FacePainter::apply_cupula_vidro_face(Image& canvas, const SharedImage& picture, AvatarItemId face) {
  const SharedImage aperture =
      _pictures.load("src/assets/avatars/dome_glass_fg/head_astro_dome_aperture.png");
  const SharedImage glass = _pictures.load("src/assets/avatars/dome_glass_fg/head_astro_dome_glass.png");
  if (!aperture || !glass) return blend_layer(canvas, picture);

  const Rect content = picture->visible();
  if (content.w <= 2 || content.h <= 2) return;
  const bool beard = OcclusionRules::is_beard(face);
  const double scale = beard ? .88 : .96;
  const auto smaller = [scale](double length) { return std::max(1, int(std::lround(length * scale))); };
  Image inside = picture->part(content).resized(smaller(content.w), smaller(content.h));
  const Vec centre = content.centre();
  const int left = int(std::lround(centre.x - inside.width() / 2.0)) + (beard ? 10 : 15);
  const int top = int(std::lround(centre.y - inside.height() / 2.0)) - (beard ? 18 : 23);
  each_pixel(inside, {0, inside.width(), 0, inside.height()}, .004f, [&](int x, int y, Colour c) {
    // The aperture is read at the item's place on the canvas. Its red shades the item and its
    // opacity cuts it: .8 and .5 leave 80 % of the colour and half the opacity.
    const Colour hole = aperture->pixel(left + x, top + y);
    const bool open = hole.a > .004f;
    inside.set(x, y, open ? with_alpha(rgb(c.r * hole.r, c.g * hole.r, c.b * hole.r), c.a * hole.a) : CLEAR);
  });
  canvas.blend(inside, left, top);
  blend_layer(canvas, glass);
}

void FacePainter::apply_semi_closed_slit_face(
    Image& canvas, const SharedImage& picture, const HeadPicture& head) {
  constexpr Rect WINDOW = {208, 152, 90, 50};
  constexpr double SOFT = 5;
  Image seen = picture->part(WINDOW);
  each_pixel(seen, {0, int(WINDOW.w) - 1, 0, int(WINDOW.h) - 1}, .001f, [&](int column, int row, Colour c) {
    const double x = column + WINDOW.x, y = row + WINDOW.y;
    // Opacity rises over the outer pixels: column 208 gets .2, column 212 the whole. Both
    // directions multiply, so the corner at 208, 152 gets .04.
    const double across = std::clamp(std::min(x - 207, 299 - x) / SOFT, 0.0, 1.0);
    const double down = std::clamp(std::min(y - 151, 203 - y) / SOFT, 0.0, 1.0);
    if (across * down < .999)
      seen.set(column, row, with_alpha(rgb(c.r * .9, c.g * .9, c.b * .9), c.a * across * down));
  });
  canvas.blend(seen, int(WINDOW.x), int(WINDOW.y));
  blend_subrect(canvas, get_cached_head_rim_fg_image(head), RIM_OF_SLIT);
}

// The brim throws its shadow on the item, and lies over it.
void FacePainter::apply_sob_aba_coroa_face(
    Image& canvas, const SharedImage& picture, const HeadPicture& head) {
  const SharedImage rim = get_cached_head_rim_fg_image(head);
  const int top = int(picture->visible().y);
  if (!rim || top >= 174) {
    blend_layer(canvas, picture);
  } else {
    Image face = *picture;
    each_pixel(*picture, {0, face.width(), top, 177}, .05f, [&](int x, int y, Colour c) {
      // The shadow reaches 4 rows further down than the rim itself.
      if (rim->pixel(x, std::max(0, y - 4)).a > .25f || rim->pixel(x, y).a > .25f)
        face.set(x, y, with_alpha(rgb(c.r * .62, c.g * .62, c.b * .68), c.a));
    });
    canvas.blend(face, 0, 0);
  }
  blend_subrect(canvas, rim, RIM_OF_BRIM);
}

// It hangs before everything, tucked behind a stiff collar, and throws a shadow on the chest.
void FacePainter::apply_beard(Image& canvas, const SharedImage& picture, AvatarItemId body) {
  Image beard = *picture;
  const Box below_collar = {0, beard.width(), 254, beard.height()};
  if (OcclusionRules::has_rigid_high_collar(body))
    each_pixel(*picture, below_collar, .01f, [&](int x, int y, Colour c) {
      // Whole at row 254, half at 260, gone from 266.
      beard.set(x, y, with_alpha(c, c.a * std::clamp((266 - y) / 12.0, 0.0, 1.0)));
    });
  constexpr Rect CHEST = {180, 210, 150, 70};
  Image shadow(int(CHEST.w), int(CHEST.h));
  // Drawn from the faded beard, so what the collar hides throws nothing. The shadow falls 1 to the
  // left and 5 down, with 36 % of the beard's opacity.
  each_pixel(beard, {2, beard.width(), 214, PILOT_CANVAS_SIZE - 6}, .05f, [&](int x, int y, Colour c) {
    shadow.set(x - 1 - int(CHEST.x), y + 5 - int(CHEST.y), with_alpha(rgb(.02, .03, .08), .36 * c.a));
  });
  canvas.blend(shadow, int(CHEST.x), int(CHEST.y));
  canvas.blend(beard, 0, 0);
}
