// gallery                                 leafs through all samples: arrow keys, or a tap at the sides
// gallery NAME                            begins with that one
// gallery NAME picture.png [2340x1080]    draws it without a display
// gallery NAME picture.png 2340x1080 left     on a phone whose notch is there; or on the right
// gallery --all FOLDER [1280x720]         draws every one
// gallery --list                          names them all
// gallery --shake SECONDS [SEED]          does to them whatever a player might, at random
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/rehearsal.h"
#include "gallery.h"
#include "shaking.h"

namespace {

std::vector<const Sample*>& known() {
  static std::vector<const Sample*> samples;
  return samples;
}

const Sample* find(const std::string& name) {
  for (const Sample* sample : all_samples())
    if (sample->name == name) return sample;
  return nullptr;
}

int refuse(const std::string& why) {
  std::fprintf(stderr, "%s\n", why.c_str());
  return 2;
}

Edges notch_at(const std::string& side) {
  return side == "left" ? Edges{59, 0, 0, 21} : side == "right" ? Edges{0, 0, 59, 21} : Edges{};
}

bool draw(const Sample& sample, const std::string& file, Vec pixels, const std::string& notch = "") {
  Rehearsal rehearsal(pixels);
  const App app = rehearsal.app();
  app.stage.safe = notch_at(notch);
  app.stage.shows(sample.open(app));
  rehearsal.play(sample.from);
  const std::string png = rehearsal.picture().png();
  return bool(std::ofstream(file, std::ios::binary).write(png.data(), std::streamsize(png.size())));
}

// One sample at a time. The next one takes the place of the one before, with all that it had made.
class Leafing {
 public:
  Leafing(App app, const Sample* first) : _app(app) {
    const auto& all = all_samples();
    turn(int(std::ranges::find(all, first) - all.begin()) % int(all.size()));
  }

  Part picture() {
    return part(
        {},
        part({}, _seen()),
        part({.least = {90, 200}, .across = BEGIN}, key(KEY_LEFT), on_tap([this] { turn(_at - 1); })),
        part({.least = {90, 200}, .across = END}, key(KEY_RIGHT), on_tap([this] { turn(_at + 1); })),
        part(
            Text{.text = all_samples()[size_t(_at)]->name, .size = 15, .outline = 2},
            {.at = {0, -6}, .across = CENTRE, .down = END, .layer = 100}));
  }

 private:
  void turn(int to) {
    const int count = int(all_samples().size());
    _at = (to + count) % count;
    _seen = all_samples()[size_t(_at)]->open(_app);
  }

  const App _app;
  int _at = 0;
  Sample::Opened _seen;
};

}  // namespace

Sample::Sample(std::string name, std::function<Opened(App)> open, Seconds from)
    : name(std::move(name)), open(std::move(open)), from(from) {
  known().push_back(this);
}

const std::vector<const Sample*>& all_samples() {
  std::ranges::sort(known(), {}, &Sample::name);
  return known();
}

int main(int count, char** words) {
  const std::string name = count > 1 ? words[1] : "", file = count > 2 ? words[2] : "";
  int width = 1280, height = 720;
  if (count > 3 && name != "--shake" &&
      (std::sscanf(words[3], "%dx%d", &width, &height) != 2 || width < 64 || height < 64 || width > 8192 ||
       height > 8192))
    return refuse("A size looks like 2340x1080.");

  if (name == "--list") {
    for (const Sample* sample : all_samples()) std::puts(sample->name.c_str());
    return 0;
  }
  if (name == "--all") {
    const std::string folder = file.empty() ? "." : file;
    std::filesystem::create_directories(folder);
    int drawn = 0;
    for (const Sample* sample : all_samples()) {
      std::printf("[%d/%zu] Drawing %s\n", ++drawn, all_samples().size(), sample->name.c_str());
      std::fflush(stdout);
      if (!draw(*sample, folder + "/" + sample->name + ".png", {width, height}))
        return refuse("No picture could be written into " + folder);
    }
    return 0;
  }
  if (name == "--shake") {
    shake(std::atof(file.c_str()), count > 3 ? std::strtoull(words[3], nullptr, 10) : 1);
    return 0;
  }
  const Sample* const sample = find(name);
  if (!name.empty() && !sample)
    return refuse("There is no sample " + name + "; gallery --list names them all.");
  if (!file.empty())
    return draw(*sample, file, {width, height}, count > 4 ? words[4] : "")
               ? 0
               : refuse("No picture could be written: " + file);

  return run_in_window("Orvalis – gallery", [&](App app) {
    app.stage.shows([leafing = std::make_shared<Leafing>(app, sample)] { return leafing->picture(); });
  });
}
