#include "engine/canvas/swarm.h"

#include "engine/canvas/shapes_inside.h"

namespace engine::inside {

namespace {

constexpr int MOST = 20000;
constexpr float JUMP = 200;  // a part that moves further in one frame leaves no trail between

Colour colour_at(const std::vector<Colour>& course, float part) {
  if (course.empty()) return WHITE;
  const float place = part * float(course.size() - 1);
  const size_t from = std::min(size_t(place), course.size() - 1), to = std::min(from + 1, course.size() - 1);
  if (course[from] == course[to]) return course[from];
  const Ink ink = Ink(course[from]).mixed(Ink(course[to]), place - float(from));
  Colour colour = CLEAR;
  if (ink.a > 0)
    colour.r = ink.r / ink.a, colour.g = ink.g / ink.a, colour.b = ink.b / ink.a, colour.a = ink.a;
  return colour;
}

}  // namespace

void Swarm::follow(const Particles& like) {
  if (_like.amount <= 0) _begun = _done = false;
  const bool recoloured = _courses.empty() || _like.colours != like.colours;
  _like = like;
  _like.amount = std::min(_like.amount, MOST);
  if (recoloured) choose_course();
}

// Particles under way keep their colours, so each set of these stays as long as one has it.
void Swarm::choose_course() {
  const auto free = std::ranges::find(_courses, 0, &Course::flying);
  _course = uint16_t(free - _courses.begin());
  if (free == _courses.end()) _courses.emplace_back();
  _courses[_course].colours = _like.colours;
}

void Swarm::advance(Seconds passed, const Affine& part, Vec size) {
  if (!(passed > 0)) passed = 0;
  move(float(passed));
  if (!emits()) return;
  if (!_begun) {
    begin(part);
    passed += std::max(0.0, _like.already);
  }
  emit(passed, part, size);
  _last_origin = part.origin;
}

void Swarm::begin(const Affine& part) {
  _begun = true, _done = false;
  _round = _owed = 0;
  _last_origin = part.origin;
  if (_random_state != 0) return;
  // Neighbours differ, and so do those of other colours, and yet each picture can be made again.
  const auto add_to_seed = [this](float by) {
    _random_state = _random_state * 31 + std::bit_cast<uint32_t>(by) + 1;
  };
  add_to_seed(part.origin.x), add_to_seed(part.origin.y);
  for (const Colour& colour : _like.colours)
    add_to_seed(colour.r), add_to_seed(colour.g), add_to_seed(colour.b);
}

void Swarm::move_one(Flying& it, float passed) {
  it.age += passed;
  it.at.x += (it.speed.x + it.pull.x * passed / 2) * passed;
  it.at.y += (it.speed.y + it.pull.y * passed / 2) * passed;
  it.speed.x += it.pull.x * passed, it.speed.y += it.pull.y * passed;
  it.turn += it.spin * passed;
}

void Swarm::move(float passed) {
  size_t left = 0;
  for (Flying& it : _flying) {
    if (it.age + passed >= it.life) {
      --_courses[it.course].flying;
      continue;
    }
    move_one(it, passed);
    _flying[left++] = it;
  }
  _flying.resize(left);
}

// A particle emitted between two frames has flown since then, so a stream is even at any frame rate.
void Swarm::emit(Seconds passed, const Affine& part, Vec size) {
  constexpr double ROUNDING = 1e-6;
  const double life = _like.life, emitting = 1 - std::clamp(_like.burst, 0.0, 1.0);  // so much of a round
  const auto emitted = [emitting](double round) {  // by then, in parts of the amount
    return round <= 0 ? 0.0 : round >= emitting ? 1.0 : round / emitting;
  };
  const Vec moved = part.origin - _last_origin;
  const double trail = moved.length() < JUMP && passed > 0 ? life / passed : 0;

  double left = passed / life;                                // in rounds
  if (_like.again && left > 2) left -= std::floor(left - 1);  // those of earlier rounds are gone by now
  while (left > 1e-9 && emits()) {
    const double from = _round, to = std::min(1.0, from + left);
    const double more = _like.amount * (emitted(to) - emitted(from)), stretch = std::min(to, emitting) - from;
    left -= to - from;
    for (double next = -_owed; next < more - ROUNDING; ++next, --_owed) {
      const double age = to - (from + stretch * next / more) + left;
      if (age >= 1) continue;
      Affine then = part;
      then.origin = part.origin - moved * std::min(1.0, age * trail);
      emit_one(float(age * life), then, size);
    }
    _owed += more;
    _round = to < 1 - ROUNDING ? to : 0;
    _done = _round == 0;
  }
}

void Swarm::emit_one(float age, const Affine& part, Vec size) {
  const Vec spread = {_like.area.x * (chance() - 0.5f), _like.area.y * (chance() - 0.5f)};
  const float way = between(_like.direction - _like.spread, _like.direction + _like.spread);
  const float speed = between(_like.speed.x, _like.speed.y);
  Flying it = {.at = size * 0.5 + spread, .speed = {std::cos(way) * speed, std::sin(way) * speed}};
  it.pull = _like.pull;
  it.life = float(_like.life);
  it.size = between(_like.size.x, _like.size.y);
  it.spin = between(-_like.spin, _like.spin);
  if (_like.spin != 0) it.turn = between(0, 2 * PI);
  it.course = _course;
  it.stays = _like.stay;
  if (it.stays) {
    const float scale = part.scale();
    it.at = part(it.at);
    it.speed = part(it.speed) - part.origin;
    it.pull = it.pull * scale;  // it pulls the same way, however the part is turned
    it.size *= scale;
    it.turn += std::atan2(part.right.y, part.right.x);
  }
  ++_courses[_course].flying;
  _flying.push_back(it);
  move_one(_flying.back(), age);
}

std::span<const Spark> Swarm::sparks(const Affine& part) {
  const Affine inverse = part.inverse();
  const float scale = inverse.scale(), turned = std::atan2(part.right.y, part.right.x);
  const float mirrored = cross(part.right, part.down) < 0 ? -1 : 1;
  _sparks.clear();
  for (const Flying& it : _flying) {
    Spark spark = {it.at, it.size, it.turn, colour_at(_courses[it.course].colours, it.age / it.life)};
    if (it.stays) {
      spark.at = inverse(it.at);
      spark.size *= scale;
      spark.turn = (it.turn - turned) * mirrored;
    }
    _sparks.push_back(spark);
  }
  return _sparks;
}

// Cheap, and as good as the eye asks for.
float Swarm::chance() {
  uint32_t bits = _random_state += 0x9e3779b9;
  bits = (bits ^ bits >> 16) * 0x21f0aaad;
  bits = (bits ^ bits >> 15) * 0x735a2d97;
  return float((bits ^ bits >> 15) >> 8) * 0x1p-24f;
}

}  // namespace engine::inside

namespace engine {

void Particles::paint(Painter) const {}  // each part keeps a swarm that flies

}  // namespace engine
