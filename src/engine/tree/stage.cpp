/*
 * Drives a stage: time passes for steps, tasks and hands, then settle brings the pictures up to
 * date, and only then is it looked up what lies below the pointer. show does this once a frame and
 * skips settling when nothing has changed; Stage::advance does it tick by tick. Theatre holds the
 * state that all of them share, and Stage is the thin front to it.
 */
#include "engine/core/files.h"
#include "engine/core/runtime.h"
#include "engine/tree/show.h"
#include "engine/tree/touch.h"

// Time on the stage, and the stage itself.
namespace engine {

namespace inside {

namespace {

constexpr Seconds TICK = 1 / 60.0;
constexpr Seconds HAIR = 1e-9;  // 60 ticks, added up, aren't quite a second
constexpr Seconds LONGEST_FRAME = 1;

// Read once for all stages without resources of their own: a program has hundreds of them when it tests.
const std::shared_ptr<Palette>& common_palette() {
  static const std::unique_ptr<Files> files = resources_of_the_game();
  static const auto palette = std::make_shared<Palette>(*files);
  return palette;
}

// What is left over waits for the next call: 0.04 s of game time make two steps and leave about
// 0.0067 s, which between_steps tells as 0.4. The hair can leave it a trace below zero.
void take_steps(Theatre& theatre, Seconds game) {
  for (theatre.since_step += game; theatre.since_step >= TICK - HAIR; theatre.since_step -= TICK)
    theatre.stage.step();
}

// Steps and particles follow the game's speed, while hands go by real time, so a list glides on in
// a paused game.
void pass_time(Theatre& theatre, Seconds real) {
  const Seconds game = real * theatre.stage.speed;
  theatre.time += game;
  take_steps(theatre, game);
  advance(Runtime::timeline(theatre.stage), game, real);
  // A task may change the cast, so this goes through a copy, which also keeps the roots alive;
  // on_stage is asked just before each turn.
  for (const auto& root : std::vector(theatre.cast))
    if (root->on_stage && root->widget) advance(*life_of(*root->widget)->timeline, game, real);
  advance_hands(theatre, real);
}

}  // namespace

// Stands for the stage wherever something living is asked for.
struct Theatre::Usher : Living {
  explicit Usher(Stage& stage) : Living(stage) {}
};

Theatre::Theatre(Stage& stage, Vec glass, std::shared_ptr<Palette> palette)
    : stage(stage),
      shared_palette(std::move(palette)),
      usher(std::make_unique<Own<Usher>>(stage)),
      hands(std::make_shared<Hands>()) {
  root->theatre = this;
  frame.glass = glass;
  theatres.push_back(this);
}

// Widgets that leave may still use the stage, but none enters it any more.
void Theatre::close() {
  const Call call;
  closed = true;
  std::erase(theatres, this);
  for (const auto& root : std::exchange(cast, {})) leave(*root);
}

namespace {

// Nothing can have changed what the pictures say.
bool is_unchanged(const Theatre& theatre) {
  return theatre.happened == here.happened && !theatre.pictures_stale && !theatre.shows_time &&
         !theatre.parts_stale && !theatre.root->stale && theatre.safe == theatre.stage.safe;
}

// In real seconds: a timer 0.2 s of game time away is 0.4 s away at half speed. At speed 0 game
// timers don't come due, so they limit nothing.
Seconds until_a_task(const Timeline& timeline, double speed) {
  if (!timeline.frames.empty()) return 0;
  const Seconds game = timeline.timers[GAME].next() - timeline.now[GAME];
  return std::min(
      speed > 0 ? game / speed : LONGEST_FRAME, timeline.timers[REAL].next() - timeline.now[REAL]);
}

}  // namespace

const Frame& show(Stage& stage, Seconds real) {
  Theatre& theatre = Backstage::theatre(stage);
  const Seconds passed = std::min(real, LONGEST_FRAME);
  receive();
  pass_time(theatre, passed);
  const bool unchanged = is_unchanged(theatre);
  // Cleared before settling, not after: settle sets it again when its rounds run out, and the next
  // frame must see that.
  theatre.pictures_stale = false;
  if (!unchanged) settle(theatre);
  look_below_pointer(theatre);
  advance_particles(theatre, passed * stage.speed);
  return frame_of(theatre);
}

Seconds idle_time(Stage& stage) {
  Theatre& theatre = Backstage::theatre(stage);
  if (!is_unchanged(theatre) || !are_idle(hands_of(theatre)) || Runtime::is_heard(stage.step)) return 0;
  Seconds idle = std::min(LONGEST_FRAME, until_a_task(Runtime::timeline(stage), stage.speed));
  for (const auto& root : theatre.cast)
    if (root->widget) idle = std::min(idle, until_a_task(*life_of(*root->widget)->timeline, stage.speed));
  return idle;
}

// Neither receives nor settles; that is left to the next frame.
void pass_idle_time(Stage& stage, Seconds real) {
  pass_time(Backstage::theatre(stage), std::min(real, LONGEST_FRAME));
}

const Frame& show_now(Stage& stage) {
  Theatre& theatre = Backstage::theatre(stage);
  settle(theatre);
  return frame_of(theatre);
}

Palette& palette_of(Stage& stage) {
  return Backstage::theatre(stage).palette;
}

}  // namespace inside

using namespace inside;

Stage::Stage(Vec glass) : _theatre(std::make_shared<Theatre>(*this, glass, common_palette())) {}

Stage::Stage(Vec glass, const Files& resources)
    : _theatre(std::make_shared<Theatre>(*this, glass, std::make_shared<Palette>(resources))) {}

Stage::~Stage() {
  _theatre->close();
}

std::shared_ptr<Life> Stage::life() const {
  return life_of(**_theatre->usher);
}

void Stage::shows(std::function<Part()> picture) {
  _theatre->picture = std::move(picture);
  _theatre->pictures_stale = true;
}

// Counting the calls lets settle notice that a picture depends on time. It is then asked again
// each frame, even if nothing else happens.
double Stage::between_steps() const {
  ++here.times_asked;
  return _theatre->since_step / TICK;
}

// 0.05 s make three rounds, and the hair keeps a rounding error from adding a fourth. A rest
// shorter than a tick gets a round of its own, though it may not complete a step.
void Stage::advance(Seconds real) {
  for (; real > HAIR; real -= TICK) {
    receive();
    pass_time(*_theatre, std::min(real, TICK));
    settle(*_theatre);
    look_below_pointer(*_theatre);
    advance_particles(*_theatre, std::min(real, TICK) * speed);
  }
}

void Stage::resize(Vec glass) {
  _theatre->frame.glass = glass;
  make_stale(*_theatre->root);
}

Vec Stage::glass() const {
  return _theatre->frame.glass;
}

bool Stage::sees(std::string_view text) const {
  return part_that_says(*_theatre, text);
}

}  // namespace engine
