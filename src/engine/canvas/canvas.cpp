/*
 * Draws frames with OpenGL, doing as little as it can when nothing has changed. show() lets the
 * composer turn a frame into batches, sends the sheets, box records, corners and triangles these
 * need, and then draws them. When only the time has moved on, it draws the same batches again from
 * buffers that are still filled. The objects of OpenGL are made at the first show(), and `layout`
 * being 0 means that they aren't there. forget() brings that state back, so the next show() starts
 * anew.
 */
#include "engine/canvas/canvas.h"

#include "engine/canvas/composer.h"
#include "engine/canvas/programs.h"
#include "engine/core/image.h"

namespace engine::inside {

namespace {

// It doesn't delete its texture when it ends; send_alone() does so when the size changes.
struct Texture {
  GLuint name = 0;
  int width = 0, height = 0;
};

void bind(const Texture& texture, bool repeats) {
  glBindTexture(GL_TEXTURE_2D, texture.name);
  // Wrapping is kept in the texture and not in the draw call, so it's set at each bind: one batch
  // may repeat a sheet that the next one clamps.
  for (const GLenum way : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
    glTexParameteri(GL_TEXTURE_2D, way, repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

template <class T>
void send(GLenum target, GLuint buffer, const std::vector<T>& values) {
  glBindBuffer(target, buffer);
  glBufferData(target, GLsizeiptr(values.size() * sizeof(T)), values.data(), GL_STREAM_DRAW);
}

// The pointers refer to whichever buffer is bound to GL_ARRAY_BUFFER at this moment, and the bound
// vertex array remembers them. So both must be bound before the call.
void describe_corners() {
  const auto part = [](GLuint place, GLint count, GLenum type, bool to_one, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, count, type, to_one, sizeof(Vertex), reinterpret_cast<const void*>(offset));
  };
  part(0, 2, GL_FLOAT, false, offsetof(Vertex, at));
  part(1, 2, GL_UNSIGNED_SHORT, false, offsetof(Vertex, u));
  part(2, 4, GL_UNSIGNED_BYTE, true, offsetof(Vertex, colour));
  part(4, 2, GL_SHORT, false, offsetof(Vertex, more));
  glEnableVertexAttribArray(3);
  const auto* more = reinterpret_cast<const void*>(offsetof(Vertex, more));
  glVertexAttribIPointer(3, 1, GL_UNSIGNED_INT, sizeof(Vertex), more);
}

}  // namespace

struct Canvas::Insides {
  Palette& palette;
  Composer composer;
  Programs programs;
  // Has the same indices as the composer's sheets. The first SHARED_SHEETS entries stay empty,
  // since those sheets live in `shared`.
  std::vector<Texture> textures;  // of sheets that aren't shared
  Texture shared;                 // of all others
  GLuint corners = 0, triangles = 0, layout = 0, boxes = 0, patches = 0, reader = 0;

  uint64_t number = 0;
  Seconds time = 0;
  int width = 0, height = 0;  // 0: nothing is shown yet

  explicit Insides(Palette& palette) : palette(palette), composer(palette), programs(palette.resources) {}

  void begin();
  void send_sheets();
  void send_shared(std::span<Sheet>), send_alone(Sheet&, Texture&);
  // A patch's place in the small texture and where it goes in the shared one. It points into
  // Sheet::fresh, which must not change until the copies are sent.
  struct Copy {
    const Patch* patch;
    int x, y, to_x, to_y;
  };
  void send(std::vector<Copy>&, int height);
  void send_boxes();
  void draw();
  void cut(int clip);
};

Canvas::Canvas(Palette& palette) : _insides(std::make_unique<Insides>(palette)) {}
Canvas::~Canvas() = default;

// Gives false when what is on the glass still holds and nothing was drawn.
bool Canvas::show(const Frame& frame, int width, int height) {
  const bool same =
      _insides->width == width && _insides->height == height && _insides->number == frame.number;
  // The batches are those of the last composed frame. Shaders get the time, so with one among them
  // even an unchanged frame must be drawn again.
  const auto shaded = [&] {
    return std::ranges::any_of(_insides->composer.batches, [](auto& it) { return it.shader; });
  };
  const bool moves = _insides->time != frame.time && shaded();
  std::vector<std::string>& expected = _insides->palette.shaders;
  // Waits until begin() has run. It stands before the early return, so the queue also gets shorter
  // while the picture rests.
  if (_insides->layout && !expected.empty()) {  // one a frame, since each takes long
    _insides->programs.prepare(expected.back());
    expected.pop_back();
  }
  if (same && _insides->composer.finished() && !moves) return false;

  _insides->number = frame.number, _insides->time = frame.time;
  _insides->width = width, _insides->height = height;
  if (!_insides->layout) _insides->begin();
  if (!same || !_insides->composer.finished()) {
    _insides->composer.compose(frame, width, height);
    _insides->send_sheets();
    _insides->send_boxes();
    inside::send(GL_ARRAY_BUFFER, _insides->corners, _insides->composer.corners);
    // The binding of the triangles' buffer is part of the vertex array, so that must be bound
    // first, or another one would take note of the buffer.
    glBindVertexArray(_insides->layout);
    inside::send(GL_ELEMENT_ARRAY_BUFFER, _insides->triangles, _insides->composer.triangles);
  }
  _insides->draw();
  return true;
}

Image Canvas::picture() const {
  Image image(std::max(1, _insides->width), std::max(1, _insides->height));
  if (!_insides->layout) return image;
  _insides->draw();  // what was shown may be gone from the buffer behind
  const size_t row = size_t(image.width()) * 4;
  std::vector<uint8_t> pixels(row * size_t(image.height()));
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glReadPixels(0, 0, image.width(), image.height(), GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  // Blending leaves alphas below 255 in the buffer, which would make the picture see-through.
  for (size_t i = 3; i < pixels.size(); i += 4) pixels[i] = 255;
  // OpenGL's first row is the lowest, an image's the topmost. Of 3 rows, y = 0 takes row 2.
  for (size_t y = 0; y < size_t(image.height()); ++y)
    std::copy_n(&pixels[(size_t(image.height()) - 1 - y) * row], row, &image.bytes()[y * row]);
  return image;
}

const Composer& Canvas::composed() const {
  return _insides->composer;
}

void Canvas::redraw() {
  // No real width equals 0, so the next show() composes and draws even the same frame.
  _insides->width = 0;
}

// Drops the names without deleting anything, which suits a context that has gone along with its
// objects. Called in a living one, it would leave their memory taken.
void Canvas::forget() {
  _insides->composer.forget();
  _insides->programs.forget();
  _insides->textures.clear();
  _insides->shared = {};
  _insides->corners = _insides->triangles = _insides->layout = _insides->boxes = _insides->patches =
      _insides->reader = 0;
  _insides->width = 0;
}

void Canvas::Insides::begin() {
  glGenVertexArrays(1, &layout);
  glGenBuffers(1, &corners);
  glGenBuffers(1, &triangles);
  glBindVertexArray(layout);
  // Must come before describe_corners(), which ties the places to this buffer.
  glBindBuffer(GL_ARRAY_BUFFER, corners);
  describe_corners();
  glGenTextures(1, &boxes);
  glActiveTexture(GL_TEXTURE0 + Programs::BOXES_UNIT);
  glBindTexture(GL_TEXTURE_2D, boxes);
  // Texels are numbers of records here, and smoothing would mix those of neighbours.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_NEAREST);

  // All of it at once: a texture can't grow, and moving to a larger one in the middle of a battle takes
  // several frames' time.
  shared = {0, Sheets::ACROSS, Sheets::DOWN};
  glActiveTexture(GL_TEXTURE0);
  glGenTextures(1, &shared.name);
  glBindTexture(GL_TEXTURE_2D, shared.name);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, shared.width, shared.height);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glGenTextures(1, &patches);
  glGenFramebuffers(1, &reader);
}

void Canvas::Insides::send_sheets() {
  glActiveTexture(GL_TEXTURE0);
  std::vector<Sheet>& sheets = composer.sheets.all();
  send_shared(std::span(sheets).first(SHARED_SHEETS));
  // Never gets shorter, so a texture's name isn't lost before send_alone() can delete it.
  textures.resize(std::max(textures.size(), sheets.size()));
  for (size_t i = SHARED_SHEETS; i < sheets.size(); ++i) send_alone(sheets[i], textures[i]);
}

// Patches get there by way of a small texture, from which the graphics processor copies them when it has
// drawn the frame before. If they were written into the large one while that frame still reads it, many
// phones would first make a copy of all of it.
void Canvas::Insides::send_shared(std::span<Sheet> sheets) {
  std::vector<Copy> copies;
  int left = 0, top = 0, bottom = 0;
  for (int i = 0; i < int(sheets.size()); ++i)
    for (const Patch& it : sheets[size_t(i)].fresh) {
      // Patches fill rows from the left. One that's too wide for the rest of its row starts the
      // next at `bottom`, below the tallest so far. If it's too high for what is left, the
      // gathered ones are sent and the small texture starts over.
      if (left + it.width > Sheets::SIDE) left = 0, top = bottom;
      if (top + it.height > Sheets::SIDE) {
        send(copies, bottom);
        left = top = bottom = 0;
      }
      const Vec to = Sheets::corner(i) + Vec(it.x, it.y);
      copies.push_back({&it, left, top, int(to.x), int(to.y)});
      left += it.width;
      bottom = std::max(bottom, top + it.height);
    }
  send(copies, bottom);
  // Only now, because the copies point at these patches until the last send().
  for (Sheet& sheet : sheets) sheet.fresh.clear();
}

void Canvas::Insides::send(std::vector<Copy>& copies, int height) {
  if (copies.empty()) return;
  glBindTexture(GL_TEXTURE_2D, patches);
  glTexImage2D(  // in new memory: the frame before may still be read from the old
      GL_TEXTURE_2D,
      0,
      GL_RGBA8,
      Sheets::SIDE,
      height,
      0,
      GL_RGBA,
      GL_UNSIGNED_BYTE,
      nullptr);
  for (const Copy& it : copies)
    glTexSubImage2D(
        GL_TEXTURE_2D,
        0,
        it.x,
        it.y,
        it.patch->width,
        it.patch->height,
        GL_RGBA,
        GL_UNSIGNED_BYTE,
        it.patch->pixels.data());
  GLint glass = 0;
  // The framebuffer bound for reading needn't be 0, so it's noted here and put back below.
  glGetIntegerv(GL_READ_FRAMEBUFFER_BINDING, &glass);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, reader);
  glFramebufferTexture2D(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, patches, 0);
  // glCopyTexSubImage2D() reads from the framebuffer bound for reading and writes into the texture
  // bound here.
  glBindTexture(GL_TEXTURE_2D, shared.name);
  for (const Copy& it : copies)
    glCopyTexSubImage2D(GL_TEXTURE_2D, 0, it.to_x, it.to_y, it.x, it.y, it.patch->width, it.patch->height);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, GLuint(glass));
  copies.clear();
}

void Canvas::Insides::send_alone(Sheet& sheet, Texture& texture) {
  // Storage made by glTexStorage2D() has a fixed size, so another size takes a new texture. A
  // sheet of width 0 just loses its own.
  if (texture.width != sheet.width || texture.height != sheet.height) {
    if (texture.name) glDeleteTextures(1, &texture.name);
    texture = {0, sheet.width, sheet.height};
    if (!sheet.width) return;
    glGenTextures(1, &texture.name);
    glBindTexture(GL_TEXTURE_2D, texture.name);
    // Enough levels to get down to one pixel: for 300 by 100, log2 gives 8.2, so there are 9, from
    // 300 to 1.
    const int levels = 1 + int(std::log2(std::max(sheet.width, sheet.height)));
    glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, sheet.width, sheet.height);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR_MIPMAP_LINEAR);
  }
  // Without news, the smaller levels needn't be made again either.
  if (sheet.fresh.empty() && !sheet.image) return;
  glBindTexture(GL_TEXTURE_2D, texture.name);
  constexpr int BAND = 64;  // rows; new memory for all of it would take longer than the work
  // A sheet of 150 rows goes in bands of 64, 64 and 22.
  for (int top = 0; sheet.image && top < sheet.height; top += BAND) {
    const int rows = std::min(BAND, sheet.height - top);
    const Rect band = {sheet.region.x, sheet.region.y + top, sheet.width, rows};
    const Pixels pixels = cut_out(*sheet.image, band);
    glTexSubImage2D(
        GL_TEXTURE_2D, 0, 0, top, sheet.width, rows, GL_RGBA, GL_UNSIGNED_BYTE, pixels.bytes.data());
  }
  // Let go once sent, so that it isn't sent again. Patches follow the image, or it would cover
  // them.
  sheet.image = nullptr;
  for (const Patch& it : sheet.fresh)
    glTexSubImage2D(
        GL_TEXTURE_2D, 0, it.x, it.y, it.width, it.height, GL_RGBA, GL_UNSIGNED_BYTE, it.pixels.data());
  // Smaller levels are made from the largest, so this waits until everything is in it.
  glGenerateMipmap(GL_TEXTURE_2D);
  sheet.fresh.clear();
}

// All records afresh, into memory of their own: the frame before may still be read. They're few.
void Canvas::Insides::send_boxes() {
  // Comparing counts is enough: between two calls of Boxes::forget() records are only added, and
  // forget() sets `sent` to 0 while one record stays.
  if (composer.boxes.sent == composer.boxes.records().size()) return;
  std::vector<Boxes::Record> rows = composer.boxes.records();
  composer.boxes.sent = rows.size();
  // The texture needs whole rows of ACROSS records: 130 are filled up to 256, which makes 2 rows.
  rows.resize((rows.size() + Boxes::ACROSS - 1) / Boxes::ACROSS * Boxes::ACROSS);
  glActiveTexture(GL_TEXTURE0 + Programs::BOXES_UNIT);
  glTexImage2D(
      GL_TEXTURE_2D,
      0,
      GL_RGBA32F,
      Boxes::ACROSS * Boxes::TEXELS,
      GLsizei(rows.size() / Boxes::ACROSS),
      0,
      GL_RGBA,
      GL_FLOAT,
      rows.data());
}

// A clip of -1, or one out of range, lifts all cutting. Otherwise the programs get its sides and
// the scissor its box.
void Canvas::Insides::cut(int clip) {
  const bool cuts = clip >= 0 && size_t(clip) < composer.clips.size();
  programs.cut(cuts ? composer.clips[size_t(clip)].sides() : std::span<const Clip::Side>(), float(height));
  if (!cuts) return glDisable(GL_SCISSOR_TEST);
  const Rect& it = composer.clips[size_t(clip)].box();
  // Rounds the edges and not the size, so boxes that share an edge meet without a gap. From 10.4
  // and 5.2 wide, it goes from 10 to 16.
  const int left = int(std::round(it.x)), top = int(std::round(it.y));
  const int right = int(std::round(it.x + it.w)), bottom = int(std::round(it.y + it.h));
  glEnable(GL_SCISSOR_TEST);
  // The scissor counts from below: with a height of 100, rows 10 to 30 start at 70.
  glScissor(left, height - bottom, std::max(0, right - left), std::max(0, bottom - top));
}

void Canvas::Insides::draw() {
  glViewport(0, 0, width, height);
  // The scissor also limits glClear(), so a clip left on would keep old pixels outside it.
  cut(-1);
  glClearColor(0, 0, 0, 1);
  // glClear() leaves depth alone while its mask is off, as it is after see-through batches of the
  // frame before.
  glDepthMask(true);
  glClear(GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT);
  glEnable(GL_DEPTH_TEST);
  glDisable(GL_BLEND);
  // Expects colours already multiplied by their alpha.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  glBindVertexArray(layout);
  glActiveTexture(GL_TEXTURE0);
  int clip = -1;
  programs.begin_frame({width, height}, composer.corners.size());
  bool solid = true;  // these come first, and by their depth hide from the others what nobody would see
  for (const Batch& it : composer.batches) {
    // Happens once at most: from the first see-through batch on, depth is tested but no longer
    // written, and colours blend.
    if (solid && !it.solid) {
      solid = false;
      glDepthMask(false);
      glEnable(GL_BLEND);
    }
    // `clip` follows what cut() last set, so neighbouring batches with the same clip don't set it
    // again.
    if (it.clip != clip) cut(clip = it.clip);
    bind(it.sheet ? textures[size_t(it.sheet)] : shared, it.repeats);
    const Vec room = it.sheet ? Vec(1) : Vec{1, float(Sheets::ACROSS) / Sheets::DOWN};
    // A batch's own shader goes before its kind.
    if (it.shader)
      programs.use(it, time);
    else if (it.kind == Stretch::INSIDE)
      programs.use_inside();
    else if (it.kind == Stretch::BOXED)
      programs.use_boxed(room);
    else
      programs.use_plain(room);
    // With a buffer bound, the pointer is an offset in bytes: triangles from index 6 start at 24.
    const auto* first = reinterpret_cast<const void*>(size_t(it.first) * sizeof(uint32_t));
    glDrawElements(GL_TRIANGLES, GLsizei(it.count), GL_UNSIGNED_INT, first);
  }
  cut(-1);
  constexpr GLenum DEPTH = GL_DEPTH;
  glInvalidateFramebuffer(GL_FRAMEBUFFER, 1, &DEPTH);  // or phones would write it to memory
}

}  // namespace engine::inside
