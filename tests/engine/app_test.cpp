/*
 * Runs the app without a window and checks loading, drawing on several glasses and an end in the
 * middle of work. Rehearsal provides the app, while Screen and Writer are living things whose
 * tasks may still wait when they are destroyed. Worker threads can outlast both, so what they use
 * must not belong to the living thing itself.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/core/image.h"
#include "engine/core/runtime.h"
#include "engine/rehearsal.h"

namespace {

struct Screen : Living {
  explicit Screen(App app) : Living(app.stage), _app(app) {}
  // Takes the list by value, since a coroutine may go on after the caller's list is gone.
  Task load(std::vector<std::string> pictures) { told.push_back(co_await _app.load(std::move(pictures))); }
  std::vector<bool> told;

 private:
  const App _app;
};

TEST(App, loads_what_a_screen_names_and_says_whether_all_is_there) {
  Rehearsal rehearsal;
  const App app = rehearsal.app();
  Own<Screen> screen{app};
  screen->load({});
  screen->load({"missing.png", "../outside.png"});
  rehearsal.play(0.1);
  // An empty list counts as loaded, and one picture that cannot be had makes the whole answer
  // false.
  EXPECT_EQ(screen->told, (std::vector{true, false}));
}

TEST(App, may_end_while_pictures_are_being_loaded) {
  // Repeated, because how far the workers get before the end differs from run to run. The screen
  // is declared last and so dies before its stage.
  for (int i = 0; i < 10; ++i) {
    Rehearsal rehearsal;
    Own<Screen> screen{rehearsal.app()};
    screen->load({"src/assets/backgrounds/bg_ice.png", "src/assets/backgrounds/bg_ocean.png"});
    rehearsal.app().stage.advance(0.02);
  }
}

TEST(App, each_of_several_glasses_shows_what_is_its_own) {
  Rehearsal first({64, 36}), second({64, 36});
  first.app().stage.shows([] { return part(Text{"Oi"}, {}); });
  second.app().stage.shows([] { return part(Text{"##"}, {}); });
  const std::string before = first.picture().png();
  EXPECT_NE(second.picture().png(), before);
  // Drawn again after the other glass, so anything the two shared by mistake would show here.
  EXPECT_EQ(first.picture().png(), before);
}

TEST(App, a_picture_is_complete_though_a_window_would_take_some_frames_for_it) {
  Rehearsal rehearsal({64, 36});
  // 640 stripes of 2 units cover the glass of 1280. They are faint, and a window may spread faint
  // things over some frames; a picture has to wait for the rest.
  const auto stripe = [](int x) { return part(Box{.fill = WHITE}, exactly({2 * x, 0, 2, 720})); };
  rehearsal.app().stage.shows([=] { return part({.alpha = 0.3}, each(640, stripe)); });
  const std::string first = rehearsal.picture().png();
  EXPECT_EQ(first, rehearsal.picture().png());
}

TEST(App, keeps_its_files_until_nobody_writes_there_any_more) {
  struct Writer : Living {
    Files* const files;
    explicit Writer(App app) : Living(app.stage), files(&app.player_files) { write(); }
    Task write() {
      // The worker gets a copy of the pointer and not the Writer, which is gone before the 20
      // milliseconds are over. The files behind it have to live until the write is done.
      co_await aside<bool>([files = files] {
        std::this_thread::sleep_for(std::chrono::milliseconds(20));
        return files->write("last.txt", "words");
      });
    }
  };
  {
    Rehearsal rehearsal;
    Own<Writer> writer{rehearsal.app()};
  }
  // The write has to end within this test, so that a fault shows here and not in a later one.
  inside::wait_for_workers();
}

}  // namespace
