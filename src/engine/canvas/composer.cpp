#include "engine/canvas/composer.h"

namespace engine::inside {

namespace {

// A frame remakes at most so much only because the scale has changed or something begins to fade; a letter
// counts as a drawing, and a text laid together as some more.
constexpr int MOST_REMAKES = 60, LAID_TOGETHER = 5;
// And so much of what is new and still faint. A window that fades in comes over some frames, from the lowest
// part up; its first one would take as long as all of them.
constexpr int MOST_ARRIVALS = 250;
constexpr float FAINT = 0.65f;
constexpr float RESTS = 1e-5f;  // a change of scale below it is rounding
constexpr double GLOW = 100;    // how far a part's shadows and lights may reach beyond it

// While the scale changes, drawings are made for steps of a quarter octave, which they share with each other
// and with what isn't scaled.
float stepped(float scale, float unscaled) {
  return unscaled * std::exp2(std::round(std::log2(scale / unscaled) * 4) / 4);
}
bool a_step_away(float scale, float made) {
  return std::abs(std::log2(scale / made)) > 0.13f;
}

Stretch::Kind drawn_as(Stretch::Kind kind) {
  if (kind == Stretch::COVERING_PICTURE) return Stretch::REPEATED;
  return kind == Stretch::GLYPHS ? Stretch::PLAIN : kind;
}

uint32_t tinted(uint32_t colour, const std::array<uint32_t, 4>& tint) {
  uint32_t tinted = 0;
  for (int i = 0; i < 4; ++i) tinted |= ((colour >> 8 * i & 255) * tint[size_t(i)] + 128) / 256 << 8 * i;
  return tinted;
}

}  // namespace

void Composer::compose(const Frame& frame, int width, int height) {
  corners.clear(), clips.clear();
  for (Pass* const it : {&_solid, &_others}) it->triangles.clear(), it->batches.clear();
  sheets.begin_frame();
  boxes.begin_frame();
  _ratio = {width / std::max(1.f, frame.glass.x), height / std::max(1.f, frame.glass.y)};
  _glass = {0, 0, width, height};
  _remakes_left = MOST_REMAKES, _arrivals_left = MOST_ARRIVALS, _unfinished = 0;
  for (const Clip& clip : frame.clips) clips.push_back(clip.scaled(_ratio));
  size_t first = frame.pieces.size();
  while (first > 0 && !hides_all(frame.pieces[--first])) continue;
  for (size_t i = 0; i < first; ++i) keep_sheets(frame.pieces[i]);
  for (size_t i = first; i < frame.pieces.size(); ++i) add(frame.pieces[i]);
  put_solid_first();
}

// What is solid hides only what is painted later: so it comes first, and of it the uppermost.
void Composer::put_solid_first() {
  triangles.swap(_others.triangles);
  triangles.insert(triangles.end(), _solid.triangles.rbegin(), _solid.triangles.rend());
  batches.assign(_solid.batches.rbegin(), _solid.batches.rend());
  for (Batch& it : batches) it.solid = true, it.first = uint32_t(triangles.size()) - it.first - it.count;
  batches.insert(batches.end(), _others.batches.begin(), _others.batches.end());
}

// A window over the whole glass, by what it was in the frame before.
bool Composer::hides_all(const Piece& piece) const {
  const Painting* const painting = piece.drawing->_painting.get();
  if (!painting || painting->made.scale == 0 || painting->made.solid.empty()) return false;
  if (piece.tint.a < 1 || piece.shader || !piece.place.upright()) return false;
  const auto holds_glass = [this](const Rect& it) {
    const Rect rounded = it.grown(0.01);
    return rounded.holds(0) && rounded.holds({_glass.w, _glass.h});
  };
  const Clip* const clip = piece.clip < 0 ? nullptr : &clips[size_t(piece.clip)];
  if (clip && (!clip->sides().empty() || !holds_glass(clip->box()))) return false;
  const Rect& solid = painting->made.solid;
  const Vec from = piece.place(Vec{solid.x, solid.y}) * _ratio;
  const Vec to = piece.place(Vec{solid.x + solid.w, solid.y + solid.h}) * _ratio;
  return holds_glass({from.x, from.y, to.x - from.x, to.y - from.y});
}

// Of what isn't drawn now, but will be seen again.
void Composer::keep_sheets(const Piece& piece) {
  const Painting* const painting = piece.drawing->_painting.get();
  if (!painting) return;
  sheets.mark_shown(painting->made);
  for (const Stretch& it : painting->made.stretches)
    if (it.sheet) sheets.mark_shown(it.sheet);
}

void Composer::forget() {
  sheets.forget();
  boxes.forget();
}

void Composer::add(const Piece& piece) {
  Painting* const painting = piece.drawing->_painting.get();
  if (!painting || painting->commands.empty() || piece.tint.a <= 0) return;
  const Affine place = {piece.place.right * _ratio, piece.place.down * _ratio, piece.place.origin * _ratio};
  const float scale = place.scale();
  const Made& made = painting->made;
  // Nothing may be left of it at a tiny scale, and that says nothing about where it lies at others.
  const bool known = made.scale > 0 && !made.lacks_letters && !made.corners.empty();
  // Before it's made, only its size tells where it may be seen. Strangers could fill a chat with more letters
  // than there's room for, and all would be made for the few lines that it shows.
  const bool is_listed = piece.clip >= 0 && piece.size.x > 0 && piece.size.y > 0;
  const Rect bounds = known ? made.bounds : Rect(0, 0, piece.size.x, piece.size.y).grown(GLOW);
  if (!(scale > 1e-4f) || ((known || is_listed) && !in_sight(bounds, place, piece.clip))) return;
  prepare(*painting, scale, piece);
  sheets.mark_shown(made);
  const Vertex* corner = made.corners.data();
  const uint32_t* triangle = made.triangles.data();
  for (const Stretch& stretch : made.stretches) {
    add(stretch, piece, place, made.scale, corner, triangle);
    corner += stretch.corners;
    triangle += stretch.triangles;
  }
}

bool Composer::in_sight(const Rect& bounds, const Affine& place, int clip) const {
  const Rect& window = clip >= 0 && size_t(clip) < clips.size() ? clips[size_t(clip)].box() : _glass;
  const Vec middle = place(Vec{bounds.x + bounds.w / 2, bounds.y + bounds.h / 2});
  const float wide = (std::abs(place.right.x) * bounds.w + std::abs(place.down.x) * bounds.h) / 2 + 1;
  const float high = (std::abs(place.right.y) * bounds.w + std::abs(place.down.y) * bounds.h) / 2 + 1;
  return middle.x + wide > window.x && middle.x - wide < window.x + window.w && middle.y + high > window.y &&
         middle.y - high < window.y + window.h;
}

bool Composer::valid(Made& made) const {
  if (made.lacks_letters || made.boxes_serial != boxes.serial() || !sheets.hold(made)) return false;
  made.sheets_serial = sheets.serial();  // spares the next frame the search
  return true;
}

// Sees to it that the drawing is made for this scale, or nearly so.
void Composer::prepare(Painting& painting, float scale, const Piece& piece) {
  const bool is_new = painting.last_scale == 0;
  if (is_new && piece.tint.a < FAINT && _arrivals_left <= 0) {
    ++_unfinished;
    return;
  }
  Made& made = painting.made;
  const bool shaded = piece.shader, fades = piece.tint.a < 1;
  const float last = std::exchange(painting.last_scale, scale);
  const bool moves = last > 0 && std::abs(scale / last - 1) > RESTS;
  const float wanted = moves ? stepped(scale, _ratio.x) : scale;
  const auto make = [&] {
    const int before = sheets.drawn();
    _maker.make(painting, wanted, shaded, fades);
    return 1 + sheets.drawn() - before;
  };
  const auto shows_through = [&] { return fades && !made.fades && made.layered; };
  const auto fits = [&] { return scale >= made.low && scale <= made.high; };
  if (made.scale == 0 || made.shaded != shaded || !valid(made)) {
    _arrivals_left -= make();
  } else if (shows_through()) {
    if (_remakes_left > 0) _remakes_left -= make() + LAID_TOGETHER;
  } else if (!fits()) {
    const bool waits = moves && !a_step_away(scale, made.scale);
    if (!waits && _remakes_left > 0) _remakes_left -= make();
  }
  if (made.lacks_letters || shows_through() || !fits()) ++_unfinished;
}

bool Composer::covers(const Stretch& stretch, const Piece& piece) const {
  const bool has_soft_edge = piece.clip >= 0 && !clips[size_t(piece.clip)].sides().empty();
  return stretch.kind >= Stretch::INSIDE && piece.tint.a >= 1 && !has_soft_edge;
}

Batch& Composer::batch(Pass& pass, const Stretch& stretch, const Piece& piece) {
  std::vector<Batch>& batches = pass.batches;
  const Stretch::Kind kind = drawn_as(stretch.kind);
  if (!batches.empty() && kind != Stretch::SHADED) {
    Batch& last = batches.back();
    const bool joins = last.sheet == stretch.sheet && (!last.sheet || last.kind == kind);
    if (joins && last.clip == piece.clip) {
      if (kind == Stretch::BOXED) last.kind = Stretch::BOXED;
      return last;
    }
  }
  Batch& fresh = batches.emplace_back();
  fresh.kind = kind;
  fresh.sheet = stretch.sheet;
  fresh.clip = piece.clip;
  sheets.mark_shown(stretch.sheet);
  fresh.first = uint32_t(pass.triangles.size());
  fresh.repeats = stretch.repeats || kind == Stretch::REPEATED;
  if (kind == Stretch::SHADED)
    fresh.shader = piece.shader, fresh.values = piece.values, fresh.size = stretch.size;
  return fresh;
}

void Composer::add(
    const Stretch& stretch,
    const Piece& piece,
    const Affine& place,
    float made_for,
    const Vertex* first_corner,
    const uint32_t* first_triangle) {
  const bool solid = covers(stretch, piece);
  if (stretch.kind == Stretch::INSIDE && !solid) return;
  Affine to = place;
  if (stretch.kind == Stretch::GLYPHS) {
    const float by = 1 / made_for;
    to = {place.right * by, place.down * by, place(stretch.origin)};
    const bool exact = std::abs(to.right.x - 1) < 1e-3f && std::abs(to.down.y - 1) < 1e-3f;
    if (place.upright() && exact) to = {{1, 0}, {0, 1}, {std::round(to.origin.x), std::round(to.origin.y)}};
  }

  const uint32_t base = uint32_t(corners.size());
  corners.insert(corners.end(), first_corner, first_corner + stretch.corners);
  Vertex* const out = &corners[base];
  for (uint32_t i = 0; i < stretch.corners; ++i) out[i].at = to(out[i].at);
  if (piece.tint != WHITE) {
    // Easing curves may swing beyond 0 and 1.
    const auto held = [](float part) { return std::min(1.f, std::max(0.f, part)); };
    const float alpha = held(piece.tint.a) * 256;
    const std::array<uint32_t, 4> tint = {
        uint32_t(held(piece.tint.r) * alpha),
        uint32_t(held(piece.tint.g) * alpha),
        uint32_t(held(piece.tint.b) * alpha),
        uint32_t(alpha)};
    for (uint32_t i = 0; i < stretch.corners; ++i) out[i].colour = tinted(out[i].colour, tint);
  }

  Pass& pass = solid ? _solid : _others;
  Batch& last = batch(pass, stretch, piece);
  std::vector<uint32_t>& triangles = pass.triangles;
  if (stretch.quads) {
    const size_t first = triangles.size();
    triangles.resize(first + stretch.corners / 4 * 6);
    uint32_t* it = &triangles[first];
    for (uint32_t quad = base; quad < base + stretch.corners; quad += 4)
      for (const uint32_t corner : {0, 1, 2, 0, 2, 3}) *it++ = quad + corner;
  } else {
    for (uint32_t i = 0; i < stretch.triangles; ++i) triangles.push_back(base + first_triangle[i]);
  }
  last.count = uint32_t(triangles.size()) - last.first;
}

}  // namespace engine::inside
