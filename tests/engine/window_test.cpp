/*
 * Puts touches, keys, typed text and system notices into SDL's own event queue and checks what has
 * reached a Stage once Window::frame() has taken them out. The fixture makes one offscreen GL
 * context, and a test that needs a window moves it into a local Window. Touches are given in the
 * units of a glass of 1280 by 720. The safe area is checked as plain arithmetic without a window,
 * and the last test counts frames to see whether frame() sleeps.
 */
#include "engine/window/window.h"

#include <SDL.h>
#include <gtest/gtest.h>

#include "engine/controls.h"

namespace {

// What the system reports, up to the stage.
struct WindowTest : testing::Test {
  ScriptedDevice device;
  Stage stage;
  Typing name;
  std::vector<Hold> holds;
  SDL_Window* const window_before = SDL_GL_GetCurrentWindow();  // other tests draw too
  const SDL_GLContext context_before = SDL_GL_GetCurrentContext();
  // Members are made in the order of their declaration, so the window and context noted above are
  // those from before this one. It is null where nothing can be drawn, and SetUp then skips the
  // test.
  std::unique_ptr<inside::GlContext> context = inside::GlContext::offscreen(1280, 720);

  void SetUp() override {
    if (!context) GTEST_SKIP() << "This machine can't draw.";
    // The input covers x 0 to 300 and y 600 to 640: a touch at (100, 620) lands in it, one at
    // (100, 100) on the part that notes holds.
    stage.shows([this] {
      return part(
          {},
          part({}, on_press([this](Hold hold) { holds.push_back(hold); })),
          input(&name, {.size = 20}, "", exactly({0, 600, 300, 40})));
    });
  }

  void TearDown() override {
    // The test's Window was a local of its body and is gone by now. This runs after a skipped test
    // as well.
    if (context_before) SDL_GL_MakeCurrent(window_before, context_before);
  }

  static void send(SDL_Event event) { SDL_PushEvent(&event); }
  static void finger(uint32_t kind, int64_t id, double x, double y) {
    SDL_Event event = {};
    // SDL gives finger positions as fractions of the window: x = 640 goes out as 0.5.
    event.tfinger = {.type = kind, .fingerId = id, .x = float(x / 1280), .y = float(y / 720)};
    send(event);
  }
};

TEST_F(WindowTest, two_fingers_and_the_keyboard_reach_the_stage) {
  inside::Window window(std::move(context), stage, device);
  window.frame();
  EXPECT_FALSE(SDL_IsTextInputActive());
  // All of this waits in the queue for a single frame, which has to keep the order and the two
  // fingers apart. Finger 71 goes down, moves 5 times by 10 and lifts within it.
  finger(SDL_FINGERDOWN, 70, 100, 100);
  finger(SDL_FINGERDOWN, 71, 800, 100);
  for (int i = 1; i <= 5; ++i) finger(SDL_FINGERMOTION, 71, 800 + 10 * i, 100);
  finger(SDL_FINGERMOTION, 70, 100, 160);
  finger(SDL_FINGERUP, 71, 850, 100);
  window.frame();
  ASSERT_EQ(holds.size(), 2u);
  EXPECT_TRUE(holds[0].on());
  EXPECT_TRUE(holds[1].released());
  EXPECT_NEAR(holds[0].moved().y, 60, 0.01);
  EXPECT_NEAR(holds[1].moved().x, 50, 0.01);
  finger(SDL_FINGERUP, 70, 100, 160);

  // Down and up in the same frame must still count as a tap and give the input the focus.
  finger(SDL_FINGERDOWN, 72, 100, 620);
  finger(SDL_FINGERUP, 72, 100, 620);
  window.frame();
  EXPECT_TRUE(SDL_IsTextInputActive());
  SDL_Event typed = {.type = SDL_TEXTINPUT};
  std::ranges::copy(std::string("Zé"), typed.text.text);
  send(typed);
  device.keyboard_height = 300;
  for (int i = 0; i < 40; ++i) window.frame();
  SDL_Event proposed = {.type = SDL_TEXTEDITING};
  std::ranges::copy(std::string("ze"), proposed.edit.text);
  send(proposed);
  window.frame();
  // The proposal is drawn behind the typed text but doesn't belong to name.text yet.
  EXPECT_TRUE(stage.sees("Zéze"));
  EXPECT_EQ(name.text, "Zé");
  send({.type = SDL_TEXTEDITING});
  // The keyboard leaves 720 - 300 = 420 units. A field 40 high is whole above it with its top at
  // 380 or less; without a keyboard it is at 600.
  EXPECT_LT(inside::typed_at(stage).y, 380);
  SDL_SetClipboardText("Lu");
  // Home goes before the Z, Delete takes it away and Ctrl+V puts "Lu" before the "é" that is left.
  for (const SDL_Keysym key :
       {SDL_Keysym{.sym = SDLK_HOME}, {.sym = SDLK_DELETE}, {.sym = SDLK_v, .mod = KMOD_LCTRL}})
    send({.key = {.type = SDL_KEYDOWN, .keysym = key}});
  window.frame();
  EXPECT_EQ(name.text, "Lué");
  SDL_StopTextInput();  // as the system does when the player closes the keyboard
  window.frame();
  EXPECT_FALSE(name.focused);
}

TEST_F(WindowTest, a_call_takes_the_fingers_off_the_glass) {
  inside::Window window(std::move(context), stage, device);
  window.frame();
  finger(SDL_FINGERDOWN, 70, 100, 100);
  window.frame();
  ASSERT_EQ(holds.size(), 1u);
  // Both notices come before the next frame. The hold must end although the game is in front again
  // by then, and without counting as released.
  send({.type = SDL_APP_WILLENTERBACKGROUND});
  send({.type = SDL_APP_DIDENTERFOREGROUND});
  window.frame();
  EXPECT_FALSE(holds[0].on() || holds[0].released());
}

TEST(Window, ignores_a_safe_area_that_makes_no_sense) {
  const Vec pixels = {2400, 1080};
  // On the right -2 passes as 0, but -3 there or -1 on the left discards all four edges. 1200 +
  // 1200 would leave nothing of 2400 pixels.
  EXPECT_EQ(inside::believable({88, 0, 88, 20}, pixels), Edges(88, 0, 88, 20));
  EXPECT_EQ(inside::believable({88, 0, -2, 0}, pixels), Edges(88, 0, 0, 0));
  for (const Edges nonsense :
       {Edges(88, 0, -3, 0), Edges(88, 0, 0, -3), Edges(-1, 0, 88, 0), Edges(1200, 0, 1200, 0)})
    EXPECT_EQ(inside::believable(nonsense, pixels), Edges());
}

// It wakes for what comes from outside, and for what is due.
TEST_F(WindowTest, sleeps_while_nothing_happens) {
  struct Waiting : Living {
    explicit Waiting(Stage& stage) : Living(stage) {}
    Task wait_for_another_thread() {
      const Seconds began = now(REAL);
      co_await aside<int>([] {
        SDL_Delay(250);
        return 0;
      });
      answered = true;
      co_await over(0.2, [this](double part) { parts.push_back(part); });
      co_await seconds(0.3);
      took = now(REAL) - began;
    }
    bool answered = false;
    std::vector<double> parts;
    // Stays 0 until the task is through; the second loop below waits for that.
    Seconds took = 0;
  };
  inside::Window window(std::move(context), stage, device);
  const auto clock = [] { return double(SDL_GetTicks64()) / 1000; };
  const Seconds began = clock();
  window.frame();
  Own<Waiting> waiting{stage};
  waiting->wait_for_another_thread();
  int frames = 0;
  for (; !waiting->answered && frames < 1000; ++frames) window.frame();
  // At 60 frames a second, 250 ms would be 15 frames. The limit of 1000 ends the loop if the
  // answer never comes.
  EXPECT_LT(frames, 8);
  for (frames = 0; waiting->took == 0 && frames < 1000; ++frames) window.frame();
  ASSERT_GT(waiting->parts.size(), 1u);
  // If the 0.25 s of waiting counted towards over(0.2), the second part would already be 1.
  EXPECT_LT(waiting->parts[1], 1) << "What begins after a rest begins then";
  // 0.2 s of movement are 12 frames at 60 a second, and 0.3 s of rest would be 18 more if they
  // weren't slept through.
  EXPECT_LT(frames, 22);
  // 0.25 + 0.2 + 0.3 = 0.75 s.
  EXPECT_GT(waiting->took, 0.7);
  EXPECT_NEAR(waiting->took, clock() - began, 0.1) << "Rests are time, too";
}

}  // namespace
