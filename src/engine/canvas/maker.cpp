/*
 * Goes through the commands of a painting in order and appends corners, triangles and stretches to
 * its Made. A command takes stamps from the sheets or builds a mesh, asks for a stretch to add to,
 * and then adds its corners. The counts in a stretch must grow with what is appended, since
 * corners are found by counting through the stretches. The present command and its scale are kept
 * in members that the helpers read. On the way, commands narrow the range of scales for which the
 * result will do.
 */
#include "engine/canvas/maker.h"

#include "engine/canvas/shapes.h"
#include "engine/canvas/shapes_inside.h"

namespace engine::inside {

namespace {

constexpr float SMOOTH = 0.04f;  // an edge may be drawn larger by this part before anybody sees it

// Corners of all stretches lie in one row, so the pointer runs on from one stretch to the next.
// Those of glyphs are in device pixels from the origin of their stretch, hence the division by the
// scale. Without corners, width and height come out negative.
Rect bounds_of(const Made& made) {
  Vec least = 1e9f, most = -1e9f;
  const Vertex* corner = made.corners.data();
  for (const Stretch& stretch : made.stretches) {
    const bool glyphs = stretch.kind == Stretch::GLYPHS;
    const float by = glyphs ? 1 / made.scale : 1;
    for (const Vertex* end = corner + stretch.corners; corner < end; ++corner) {
      const float x = stretch.origin.x + corner->at.x * by, y = stretch.origin.y + corner->at.y * by;
      least = {std::min(least.x, x), std::min(least.y, y)};
      most = {std::max(most.x, x), std::max(most.y, y)};
    }
  }
  return {least.x, least.y, most.x - least.x, most.y - least.y};
}

}  // namespace

void Maker::make(Painting& painting, float scale, bool shaded, bool fades) {
  _made = &painting.made;
  _made->clear();
  _made->scale = scale;
  _made->low = 0, _made->high = 1e9f;
  _made->boxes_serial = _boxes.serial();
  _made->shaded = shaded;
  _made->fades = fades;
  const int postponed = _sheets.letters_postponed();
  for (const Command& command : painting.commands) {
    _command = &command;
    const float own = command.frame.scale();
    _scale = own * scale;
    // Such a command leaves no corners, but it still narrows the range, as it might be seen at a
    // larger scale.
    if (_scale > 1e-4f)
      std::visit([this](const auto& what) { make(what); }, command.what);
    else
      good_between(1 - SMOOTH, 1 + SMOOTH);  // too small to be seen
  }
  _made->lacks_letters = _sheets.letters_postponed() > postponed;
  _made->sheets_serial = _sheets.serial();
  _made->bounds = bounds_of(*_made);
}

// Made for a scale of 2, the parts 0.96 and 1.04 become 1.92 and 2.08. The range only shrinks, so
// the strictest command decides.
void Maker::good_between(float low, float high) {
  _made->low = std::max(_made->low, low * _made->scale);
  _made->high = std::min(_made->high, high * _made->scale);
}

uint32_t Maker::inked(uint32_t colour) const {
  if (_command->alpha < 1) {
    const uint32_t alpha = uint32_t(std::max(0.f, _command->alpha) * 256);
    // Two channels are multiplied at once: the eight free bits above each take up the product, as
    // alpha is at most 255 here. Half alpha is 128 and turns 255 into 127.
    colour = ((colour & 0xff00ff) * alpha >> 8 & 0xff00ff) | ((colour >> 8 & 0xff00ff) * alpha & 0xff00ff00);
  }
  return _command->glows ? colour & 0xffffff : colour;  // what covers nothing adds its light
}

// The stretch to which the next corners belong: the last one, or a new one if that is of another kind.
Stretch& Maker::stretch(Stretch::Kind kind, const Stamp* stamp, bool quads, Vec origin) {
  // Shared sheets all count as 0 here, so stamps from different ones can join one stretch; which
  // ones are needed is noted as bits. The sheet of a stamp must not be negative, or the shift is
  // undefined. The reference returned holds only until another stretch is added.
  const Stretch wanted = {
      .kind = kind,
      .quads = quads,
      .sheet = stamp && stamp->sheet >= SHARED_SHEETS ? stamp->sheet : 0,
      .origin = origin};
  if (!wanted.sheet) _made->shared |= 1u << (stamp ? stamp->sheet : 0);
  std::vector<Stretch>& all = _made->stretches;
  const auto joins = [&](const Stretch& it) {
    return it.kind == kind && kind != Stretch::SHADED && it.quads == quads && it.sheet == wanted.sheet &&
           it.origin == origin;
  };
  return !all.empty() && joins(all.back()) ? all.back() : all.emplace_back(wanted);
}

// The corners go to the last stretch, so stretch() must be called before, with quads.
void Maker::quad(Vec at, Vec right, Vec down, Rect uv, uint32_t colour, uint32_t more) {
  const uint16_t left = on_sheet(uv.x), top = on_sheet(uv.y), to_right = on_sheet(uv.x + uv.w),
                 below = on_sheet(uv.y + uv.h);
  const Vertex corners[] = {
      {at, left, top, colour, more},
      {at + right, to_right, top, colour, more},
      {at + right + down, to_right, below, colour, more},
      {at + down, left, below, colour, more}};
  _made->corners.insert(_made->corners.end(), std::begin(corners), std::end(corners));
  _made->stretches.back().corners += 4;
}

// What lies at `texels` of a sheet.
void Maker::quad(const Stamp& stamp, Rect texels, Vec at, Vec right, Vec down, uint32_t colour) {
  const Vec from = _sheets.place(stamp, {texels.x, texels.y});
  const Vec to = _sheets.place(stamp, {texels.x + texels.w, texels.y + texels.h});
  quad(at, right, down, {from.x, from.y, to.x - from.x, to.y - from.y}, colour, 0);
}

// What is clear around a picture needn't be painted. `part` of it lies at `to`. Both shrink to what is seen
// and `beyond` texels around that, up to whole ones. False: nothing is seen.
bool Maker::trim(const Stamp& stamp, Vec beyond, Rect& to, Rect& part) {
  const Rect& seen = stamp.seen;
  const Vec size = {stamp.width, stamp.height};
  // For a picture 100 texels wide, seen from 0.203 on, with 3 texels beyond, this is floor(17.3) /
  // 100 = 0.17.
  const float left = std::max(part.x, std::floor(seen.x * size.x - beyond.x) / size.x),
              top = std::max(part.y, std::floor(seen.y * size.y - beyond.y) / size.y);
  const float right = std::min(part.x + part.w, std::ceil((seen.x + seen.w) * size.x + beyond.x) / size.x),
              below = std::min(part.y + part.h, std::ceil((seen.y + seen.h) * size.y + beyond.y) / size.y);
  // Taken before either rectangle changes, so that both shrink in proportion. For a mirrored
  // picture it's negative across, which moves the left end of the part inwards from the right.
  const Vec by = {to.w / part.w, to.h / part.h};
  to = {
      to.x + (left - part.x) * by.x,
      to.y + (top - part.y) * by.y,
      (right - left) * by.x,
      (below - top) * by.y};
  part = {left, top, right - left, below - top};
  return part.w > 0 && part.h > 0;
}

// `part` of the picture, in parts of its size.
void Maker::stamped(const Stamp& stamp, Rect to, Rect part, uint32_t colour) {
  const Affine& frame = _command->frame;
  const Vec size = {stamp.width, stamp.height};
  if (!stamp.solid) {
    // Texels are smoothed together with their neighbours: the more, the smaller the picture is shown.
    good_between(0.5f, 1e9f);
    // If 200 texels are shown on 100 device pixels, two fall on each, and 5 texels are kept around
    // what is seen. The height is used because the width is negative when mirrored.
    if (!trim(stamp, 1 + 2 * part.h * size.y / (to.h * _scale), to, part)) return;
  }
  const Rect from = {stamp.x + part.x * size.x, stamp.y + part.y * size.y, part.w * size.x, part.h * size.y};
  if (!stamp.solid) {
    stretch(Stretch::PLAIN, &stamp);
    return quad(stamp, from, frame(Vec{to.x, to.y}), frame.right * to.w, frame.down * to.h, colour);
  }

  // A strip one device pixel wide around it, whose outer corners are clear.
  good_between(0.7f, 1.4f);
  // At a scale of 2 this is 0.25 units: a side from 0 to 10 gets lines at -0.25, 0.25, 9.75 and
  // 10.25. Half the side is the limit, lest the inner lines cross. The width keeps its sign for
  // mirrored pictures.
  const Vec inset = {
      std::copysign(std::min(0.5f / _scale, std::abs(to.w) / 2), to.w), std::min(0.5f / _scale, to.h / 2)};
  const Vec by = {from.w / to.w, from.h / to.h};
  const float x[] = {to.x - inset.x, to.x + inset.x, to.x + to.w - inset.x, to.x + to.w + inset.x};
  const float y[] = {to.y - inset.y, to.y + inset.y, to.y + to.h - inset.y, to.y + to.h + inset.y};
  Stretch& strips = stretch(Stretch::PLAIN, &stamp, false);
  for (int i = 0; i < 16; ++i) {
    const int column = i % 4, row = i / 4;
    // Clamped, the outer corners take the texels at the picture's own edge and not those of its
    // neighbours on the sheet.
    const Vec place = _sheets.place(
        stamp,
        {from.x + std::clamp((x[column] - to.x) * by.x, 0.f, from.w),
         from.y + std::clamp((y[row] - to.y) * by.y, 0.f, from.h)});
    const bool clear = column % 3 == 0 || row % 3 == 0;
    _made->corners.push_back(
        {frame(Vec{x[column], y[row]}), on_sheet(place.x), on_sheet(place.y), clear ? 0 : colour});
    // Sixteen corners make nine cells; the last column and row begin none. Corner 5, for example,
    // gives the triangles 5, 6, 10 and 5, 10, 9.
    if (column == 3 || row == 3) continue;
    for (const int corner : {0, 1, 5, 0, 5, 4})
      _made->triangles.push_back(strips.corners + uint32_t(i + corner));
    strips.triangles += 6;
  }
  // Raised only now, since the triangles above count from the first of these corners.
  strips.corners += 16;
}

void Maker::make(const Pictured& it) {
  const Picture& picture = it.picture;
  const Vec size = _sheets.size(picture);
  if (size.x <= 0 || size.y <= 0 || it.size.x <= 0 || it.size.y <= 0) return;

  Rect to = {0, 0, it.size.x, it.size.y}, part = ALL;
  const Vec by = {to.w / size.x, to.h / size.y};
  // A picture of 100 by 100 in a room of 200 by 100 has the ratios 2 and 1. INSIDE shrinks the
  // place to 100 by 100; COVER keeps the place and shows half of the picture's height.
  if (picture.fit == Picture::INSIDE) to = around(to.centre(), size * std::min(by.x, by.y));
  if (picture.fit == Picture::COVER) part = around(0.5, by * (1 / std::max(by.x, by.y)));
  const float shown = (picture.fit == Picture::INSIDE ? std::min(by.x, by.y) : std::max(by.x, by.y)) * _scale;
  // It begins at the right edge and has a negative width, which the steps after this must bear.
  if (picture.mirrored) to = {to.x + to.w, to.y, -to.w, to.h};
  if (_made->shaded) return shaded(_sheets.picture_alone(picture), to, part);

  const Stamp stamp = _sheets.picture(picture, shown);
  if (stamp.sheet < 0) return;
  // The limits of the stamp are scales of the picture. If it's good from 0.5 to 1 and shown at
  // 0.8, the parts are 0.625 and 1.25.
  good_between(stamp.low / shown, stamp.high / shown);
  stamped(stamp, to, part, inked(0xffffffff));
}

// Adds a corner. Its place may lie beyond the picture, which repeats there: whole repetitions are kept apart.
void Maker::corner(Vec at, Vec on_picture, uint32_t colour) {
  if (!usable(on_picture)) on_picture = {};
  const Vec whole = {std::floor(on_picture.x), std::floor(on_picture.y)};
  const auto number = [](float it) { return uint32_t(uint16_t(int16_t(std::clamp(it, -32768.f, 32767.f)))); };
  const Vec rest = on_picture - whole;
  _made->corners.push_back(
      {at, on_sheet(rest.x), on_sheet(rest.y), colour, number(whole.x) | number(whole.y) << 16});
  _made->stretches.back().corners += 1;
}

void Maker::make(const Filled& it) {
  // Here and in the other shapes, 1 / _scale is the size of a device pixel in the command's units.
  // The mesh must be empty before; put_mesh clears it after use.
  fill_outlines(_mesh, it.outlines, it.fill, 1 / _scale);
  put_mesh();
}

void Maker::make(const Cornered& it) {
  fill_corners(_mesh, it.outline, it.colours, 1 / _scale);
  put_mesh();
}

void Maker::make(const Disc& it) {
  fill_disc(_mesh, it.centre, it.radius, it.fill, 1 / _scale);
  put_mesh();
}

void Maker::make(const Lined& it) {
  const std::string& path = it.stroke.picture;
  Stamp stamp;
  if (!path.empty())
    stamp = _sheets.picture_alone({.path = path});
  else if (_made->shaded)
    stamp = white_alone();
  const float tile = stamp.sheet < 0 ? 0 : float(it.stroke.width) * float(stamp.width) / float(stamp.height);
  stroke_line(_mesh, it.points, it.stroke, 1 / _scale, tile);
  put_mesh(stamp.sheet < 0 ? nullptr : &stamp, {tile, it.stroke.width});
}

void Maker::make(const Arced& it) {
  stroke_arc(_mesh, it.centre, it.radius, it.from, it.to, it.stroke, 1 / _scale);
  put_mesh();
}

void Maker::make(const Meshed& it) {
  const auto colour = [&](size_t i) {
    // Corners beyond the last colour take that one.
    return it.colours.empty() ? WHITE : it.colours[std::min(i, it.colours.size() - 1)];
  };
  const bool pictured =
      (it.picture.image || !it.picture.path.empty()) && it.on_picture.size() == it.corners.size();
  const Stamp stamp = pictured ? _sheets.picture_alone(it.picture) : Stamp{};
  if (pictured && stamp.sheet < 0) return;
  // Three corners make a triangle, and what is left over is dropped: of 8 corners, 6 are used.
  for (size_t i = 0; i < it.corners.size() / 3 * 3; ++i) {
    _mesh.corners.push_back({it.corners[i], pictured ? it.on_picture[i] : Vec{}, Ink(colour(i)).packed()});
    _mesh.triangles.push_back(uint32_t(i));
  }
  put_mesh(pictured ? &stamp : nullptr, {stamp.width, stamp.height});
}

void Maker::put_mesh(const Stamp* repeated, Vec size) {
  good_between(1 - SMOOTH, 1 + SMOOTH);
  if (_mesh.corners.empty()) return;  // too small to be seen
  if (_made->shaded) {
    put_shaded_mesh(repeated, size);
  } else {
    const auto is_solid = [this](const Mesh::Corner& it) { return inked(it.colour) >> 24 == 255; };
    // The picture hides what lies below only if each corner is still opaque once inked. Glowing
    // commands never are, as their alpha is cleared.
    const bool covers = repeated && repeated->covers && std::ranges::all_of(_mesh.corners, is_solid);
    const Stretch::Kind pictured = covers ? Stretch::COVERING_PICTURE : Stretch::REPEATED;
    Stretch& it = stretch(repeated ? pictured : Stretch::PLAIN, repeated, false);
    // This must come before the corners are added: the triangles count from the number the stretch
    // has so far.
    add_triangles(it);
    constexpr uint16_t WHITE_PLACE = uint16_t(Sheets::WHITE_AT.x * ON_SHEET / Sheets::ACROSS);
    for (const Mesh::Corner& from : _mesh.corners) {
      const Vec at = _command->frame(from.at);
      if (repeated) {
        corner(at, from.on_picture, inked(from.colour));
      } else {
        // All corners share one place on the sheet, so the colour alone varies across the mesh.
        _made->corners.push_back({at, WHITE_PLACE, WHITE_PLACE, inked(from.colour)});
        it.corners += 1;
      }
    }
  }
  _mesh.clear();
}

void Maker::add_triangles(Stretch& to) {
  for (const uint32_t corner : _mesh.triangles) _made->triangles.push_back(to.corners + corner);
  to.triangles += uint32_t(_mesh.triangles.size());
}

// Sparks share one stamp, chosen for the largest of them, and smaller ones show it shrunk. The
// size of a spark is that of the longer side: at 10, a picture of 64 by 32 becomes 10 by 5.
void Maker::make(const Flying& it) {
  const Picture& picture = it.picture;
  const bool pictured = picture.image || !picture.path.empty();
  const Vec whole = pictured ? _sheets.size(picture) : Vec(1);
  const float longest = std::max(whole.x, whole.y);
  if (longest <= 0) return;
  float largest = 0;
  for (const Spark& spark : it.sparks) largest = std::max(largest, spark.size);
  const Stamp shown = pictured ? _sheets.picture(picture, largest * _scale / longest) : Stamp{};
  for (const Spark& spark : it.sparks) {
    const float pixels = spark.size * _scale;
    // Written this way round, the test also drops a size that is not a number.
    if (!(pixels > 0.05f) || spark.colour.a <= 0) continue;
    const Stamp stamp = pictured ? shown : _sheets.square(int(pixels + 0.5f));
    if (stamp.sheet < 0) continue;
    stretch(Stretch::PLAIN, &stamp);
    const float soft = pictured ? 0 : 1;  // texels of the clear border
    const Vec texels = {stamp.width + soft, stamp.height + soft};
    // The quad grows along with its texels: 8 texels with the border are 9, so it becomes 9/8 as
    // large and the square itself keeps its size.
    const Vec size =
        whole * (spark.size / longest) * texels * Vec{1 / float(stamp.width), 1 / float(stamp.height)};
    const Vec way = at_angle(spark.turn, 1), right = way * size.x, down = Vec{-way.y, way.x} * size.y;
    // Half of both sides back from the spark's place, so that it turns about its centre.
    const Vec corner = spark.at - (right + down) * 0.5;
    const Rect from = {stamp.x - soft / 2, stamp.y - soft / 2, texels.x, texels.y};
    quad(stamp, from, corner, right, down, inked(Ink(spark.colour).packed()));
  }
}

}  // namespace engine::inside
