/*
 * Records what a look paints as commands, from which the composer later has triangles made.
 * paint() hands the look a Painter tied to a Recorder; note() stores each command with the
 * placement, alpha and glow that the painter has at that moment.
 */
#include "engine/canvas/painting.h"

namespace engine::inside {

// Defaulted here because unique_ptr can't delete a Painting where the type is incomplete, as in
// the header.
Drawing::Drawing() = default;
Drawing::~Drawing() = default;
Drawing::Drawing(Drawing&&) noexcept = default;
Drawing& Drawing::operator=(Drawing&&) noexcept = default;

void Drawing::paint(Palette& palette, const AnyLook& look, Vec size, Touched touched) {
  if (!_painting) _painting = std::make_unique<Painting>();
  _painting->commands.clear();
  _painting->said.clear();
  // Scale 0 makes Composer::prepare() build the triangles anew. last_scale stays, so a repainted
  // drawing isn't put off like a new, faint one.
  _painting->made.scale = 0;
  Recorder recorder{palette, _painting.get(), touched};
  look.paint(recorder.painter(size));
}

void Drawing::paint(std::span<const Spark> sparks, const Particles& like) {
  if (!_painting) _painting = std::make_unique<Painting>();
  std::vector<Command>& commands = _painting->commands;
  // A drawing that already holds sparks keeps its command, so assign() can reuse the memory.
  if (commands.size() != 1 || !std::holds_alternative<Flying>(commands[0].what)) {
    commands.clear();
    commands.push_back({.what = Flying{}});
  }
  Flying& flying = std::get<Flying>(commands[0].what);
  flying.sparks.assign(sparks.begin(), sparks.end());
  flying.picture = like.picture;
  commands[0].glows = like.glowing;
  _painting->made.scale = 0;
}

bool Drawing::empty() const {
  return !_painting || _painting->commands.empty();
}

std::string Drawing::said() const {
  if (!_painting) return "";
  std::string all = _painting->said;
  for (const Command& command : _painting->commands)
    if (const Written* written = std::get_if<Written>(&command.what)) all += "\n" + written->style.text;
  return all;
}

Vec least_of(Palette& palette, const AnyLook& look, float width) {
  // Has no painting, so note() drops whatever is painted while measuring.
  Recorder recorder{palette};
  return look.least(recorder.painter({width, 0}));
}

Painter Recorder::painter(Vec size) {
  Painter painter;
  painter._recorder = this;
  painter._size = size;
  return painter;
}

void Recorder::note(const Painter& p, decltype(Command::what) what) {
  if (!p._recorder->painting || p._alpha <= 0) return;
  p._recorder->painting->commands.push_back(
      {{p._right, p._down, p._origin}, p._alpha, p._glows, std::move(what)});
}

}  // namespace engine::inside
