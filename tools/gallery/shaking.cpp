/*
 * Runs rounds of random input against one stage until the time is up. Each round has its own seed,
 * opens one sample into one of three places and then sends 150 actions from do_anything(). The
 * other places keep what earlier rounds left there, so samples also meet each other's leftovers.
 */
#include "shaking.h"

#include <cstdio>
#include <ctime>

#include "engine/rehearsal.h"
#include "gallery.h"

namespace {

// Among them are an emoji of two code points, a control character, an empty text and a byte that
// is not valid UTF-8.
constexpr const char* TYPED[] = {"a", "Zé", "❤️", "\b", "", "\xff", "um texto que não acaba mais"};

// One random thing that a player or the phone can do.
void do_anything(Stage& stage, Random& random) {
  const Vec glass = stage.glass();
  // Reaches 20 beyond every edge, so some touches miss the glass.
  const Vec at = {random.between(-20, glass.x + 20), random.between(-20, glass.y + 20)};
  const int finger = random.pick(3);
  const auto key = Key(random.pick(NO_KEY));
  // Numbers 15 to 19 fall to the default, so a quarter of all actions are drags.
  switch (random.pick(20)) {
    case 0:
      return stage.resize({random.between(1, 3000), random.between(1, 1600)});
    case 1:
      return stage.cancel_all();
    case 2:
      return stage.press(key);
    case 3:
      return stage.release(key);
    case 4:
      return stage.type(TYPED[random.pick(std::size(TYPED))]);
    case 5:
      return stage.wheel(random.pick(9) - 4, at);
    case 6:
      return stage.point(at);
    case 7:
      stage.keyboard = random.pick(2) * 300;
      stage.safe = random.between(0, 80);
      stage.speed = random.chance(0.7) ? 1 : random.between(0, 2);
      return;
    case 8:
      return stage.advance(random.between(0, 1));
    case 9:
    case 10:
    case 11:
      return stage.press(at, finger, random.chance(0.5) ? FINGER : MOUSE);
    case 12:
    case 13:
      return stage.release(finger);
    case 14:
      return stage.advance(random.between(0, 0.1));
    default:
      return stage.drag({random.between(-60, 60), random.between(-60, 60)}, finger);
  }
}

}  // namespace

void shake(double seconds, uint64_t seed) {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  const double end = double(std::time(nullptr)) + seconds;
  std::vector<Sample::Opened> open(3);
  app.stage.shows(
      [&] { return each(open, [](const Sample::Opened& it) { return it ? part({}, it()) : Part(); }); });
  // Starting from a printed seed repeats that round's choices, but not the samples still open from
  // earlier rounds.
  for (; double(std::time(nullptr)) < end; ++seed) {
    Random random(seed);
    const Sample& sample = *all_samples()[size_t(random.pick(int(all_samples().size())))];
    std::printf("%llu: %s\n", static_cast<unsigned long long>(seed), sample.name.c_str());
    // Flushed before the sample opens, so a crash cannot swallow the line that names it.
    std::fflush(stdout);
    open[size_t(random.pick(int(open.size())))] = sample.open(app);
    for (int i = 0; i < 150; ++i) do_anything(app.stage, random);
    if (random.chance(0.2)) rehearsal.picture();
    if (random.chance(0.2)) open[size_t(random.pick(int(open.size())))] = nullptr;
  }
  // The stage's function refers to the local list of open samples, so it must go before that list
  // does.
  app.stage.shows({});
}
