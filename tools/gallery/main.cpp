/*
 * Collects the samples that register themselves at startup, and shows, draws, lists or shakes them
 * as the command line asks. Listing comes first, then drawing all, then shaking; without these,
 * one sample goes into a picture file or the browser opens in a window. Pictures come from a
 * rehearsal, which plays a sample up to its drawing time without a display. The browser keeps one
 * opened sample and replaces it as the user moves on.
 */
#include <CLI/CLI.hpp>
#include <cstdio>
#include <filesystem>
#include <fstream>

#include "engine/rehearsal.h"
#include "gallery.h"
#include "shaking.h"

namespace {

// Samples register while the static objects of several files are built, in no order to rely on
// between files. A local static exists from the first call on, whichever file makes it.
std::vector<const Sample*>& registered() {
  static std::vector<const Sample*> samples;
  return samples;
}

const Sample* find(const std::string& name) {
  for (const Sample* sample : all_samples())
    if (sample->name == name) return sample;
  return nullptr;
}

Edges notch_at(const std::string& side) {
  return side == "left" ? Edges{59, 0, 0, 21} : side == "right" ? Edges{0, 0, 59, 21} : Edges{};
}

bool draw(const Sample& sample, const std::string& file, Vec pixels, const std::string& notch = "") {
  // Each picture gets a rehearsal of its own, so no sample inherits the stage of the one before
  // it.
  Rehearsal rehearsal(pixels);
  const App app = rehearsal.app();
  // Set before the sample opens, because opening may already run the stage for many seconds and
  // tap on it.
  app.stage.safe = notch_at(notch);
  app.stage.shows(sample.open(app));
  rehearsal.play(sample.drawn_at);
  const std::string png = rehearsal.picture().png();
  return bool(std::ofstream(file, std::ios::binary).write(png.data(), std::streamsize(png.size())));
}

// Shows one sample at a time. Opening the next one destroys whatever the last one had made.
class SampleBrowser {
 public:
  SampleBrowser(App app, const Sample* first) : _app(app) {
    const auto& all = all_samples();
    // Without a first sample the search stops at the end: of 40 samples that's 40 % 40 = 0, the
    // first one.
    open(int(std::ranges::find(all, first) - all.begin()) % int(all.size()));
  }

  Part picture() {
    return part(
        {},
        part({}, _opened()),
        part({.least = {90, 200}, .across = BEGIN}, key(KEY_LEFT), on_tap([this] { open(_index - 1); })),
        part({.least = {90, 200}, .across = END}, key(KEY_RIGHT), on_tap([this] { open(_index + 1); })),
        part(
            Text{.text = all_samples()[size_t(_index)]->name, .size = 15, .outline = 2},
            {.at = {0, -6}, .across = CENTRE, .down = END, .layer = 100}));
  }

 private:
  void open(int index) {
    const int count = int(all_samples().size());
    // Wraps around at both ends: of 40 samples, -1 becomes 39 and 40 becomes 0.
    _index = (index + count) % count;
    // The new sample is built while the old one still exists; the assignment then lets go of the
    // old closure.
    _opened = all_samples()[size_t(_index)]->open(_app);
  }

  const App _app;
  int _index = 0;
  Sample::Opened _opened;
};

}  // namespace

// The list keeps this object's address, so a sample has to stay where it was built for the whole
// run, as the static ones do.
Sample::Sample(std::string name, std::function<Opened(App)> open, Seconds drawn_at)
    : name(std::move(name)), open(std::move(open)), drawn_at(drawn_at) {
  registered().push_back(this);
}

// Sorts the shared list itself at each call. Names have to be unique, or a call inside a loop over
// the list might swap two equal ones.
const std::vector<const Sample*>& all_samples() {
  std::ranges::sort(registered(), {}, &Sample::name);
  return registered();
}

int main(int count, char** words) {
  bool lists = false;
  std::string name, file, notch, folder;
  std::array<int, 2> size = {1280, 720};
  double shakes_for = 0;
  uint64_t seed = 1;
  CLI::App program(
      "Shows all that the game can draw, a sample at a time. Arrow keys or taps at the sides lead to "
      "others.");
  CLI::Option* const first = program.add_option("name", name, "the sample to begin with");
  program.add_option(
      "picture", file, "draws the sample into this file instead, without a display: picture.png");
  program.add_option("size,--size", size, "of pictures: 2340x1080")
      ->delimiter('x')
      ->check(CLI::Range(64, 8192));
  program.add_option("notch", notch, "where the phone has one")->check(CLI::IsMember({"left", "right"}));
  program.add_flag("--list", lists, "prints the names of all samples");
  program.add_option("--all", folder, "draws all samples into this folder")->excludes(first);
  program
      .add_option(
          "--shake", shakes_for, "presses, drags and types at random in random samples, for so many seconds")
      ->excludes(first)
      ->check(CLI::Range(1.0, 1e6));
  program.add_option("--seed", seed, "of the random numbers of --shake");
  CLI11_PARSE(program, count, words);
  const Vec pixels(size[0], size[1]);
  // Logs the reason, then gives 1 as the exit code.
  const auto refuse = [](const std::string& why) { return log_line(why), 1; };

  if (lists) {
    for (const Sample* sample : all_samples()) std::puts(sample->name.c_str());
    return 0;
  }
  if (!folder.empty()) {
    std::error_code ignored;  // without the folder, the first picture can't be written
    std::filesystem::create_directories(folder, ignored);
    int drawn = 0;
    for (const Sample* sample : all_samples()) {
      std::printf("[%d/%zu] Drawing %s\n", ++drawn, all_samples().size(), sample->name.c_str());
      std::fflush(stdout);
      if (!draw(*sample, folder + "/" + sample->name + ".png", pixels))
        return refuse("No picture could be written into " + folder);
    }
    return 0;
  }
  if (shakes_for > 0) {
    shake(shakes_for, seed);
    return 0;
  }

  // An empty name finds nothing, which suits the window: the browser then begins with the first
  // sample.
  const Sample* const sample = find(name);
  if (!name.empty() && !sample)
    return refuse("There is no sample " + name + "; gallery --list names them all.");
  if (!file.empty())
    return draw(*sample, file, pixels, notch) ? 0 : refuse("No picture could be written: " + file);

  return run_in_window("Orvalis – gallery", [&](App app) {
    // The browser is built once, along with this closure, and lives as long as it; drawing only
    // asks it for a picture.
    app.stage.shows([browser = std::make_shared<SampleBrowser>(app, sample)] { return browser->picture(); });
  });
}
