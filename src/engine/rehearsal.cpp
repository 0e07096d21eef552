#include "engine/rehearsal.h"

#include "engine/core/runtime.h"
#include "engine/net/scripted_net.h"
#include "engine/sound/speaker.h"
#include "engine/window/window.h"

namespace engine {

namespace {

struct Watch : Living {  // what lives on a stage knows its time
  explicit Watch(Schedule& schedule) : Living(schedule) {}
};

}  // namespace

struct Rehearsal::Insides {
  Vec pixels;
  std::unique_ptr<Files> resources = resources_of_the_game(),
                         player_files = files_on(std::make_shared<MemoryDisk>());
  Stage stage{pixels * (1 / inside::scale_of_glass(pixels)), *resources};
  Own<Watch> watch{stage};
  std::unique_ptr<Sounds> sounds = make_silent_sounds(*resources, [this] { return watch->now(REAL); });
  ScriptedNet net{stage};
  ScriptedDevice device;
  Random random{1};
  std::unique_ptr<inside::GlContext> context = {};
  std::unique_ptr<inside::Canvas> canvas = {};
};

Rehearsal::Rehearsal(Vec pixels) : _insides(new Insides{.pixels = pixels}) {}
Rehearsal::~Rehearsal() {
  _insides->stage.shows({});   // the screens end before the services that they use
  inside::wait_for_workers();  // and so does what they have begun on other threads
}

App Rehearsal::app() {
  Insides& it = *_insides;
  return {it.stage, it.random, *it.player_files, *it.resources, *it.sounds, it.net, it.device};
}

void Rehearsal::play(Seconds time) {
  constexpr Seconds FRAME = 1.0 / 60;
  for (; time > 0; time -= FRAME) {
    _insides->stage.advance(std::min(time, FRAME));
    inside::wait_for_workers();
  }
}

Image Rehearsal::picture() {
  Insides& it = *_insides;
  const int width = int(it.pixels.x), height = int(it.pixels.y);
  if (!it.context) {
    it.context = inside::GlContext::offscreen(width, height);
    if (!it.context) return {width, height};
    it.canvas = std::make_unique<inside::Canvas>(inside::palette_of(it.stage));
  }
  it.context->make_current();  // there may be several glasses
  for (int frame = 0; frame < 20 && it.canvas->show(inside::show_now(it.stage), width, height); ++frame)
    continue;  // what is new and faint, or could be sharper, comes over several frames
  return it.canvas->picture();
}

}  // namespace engine
