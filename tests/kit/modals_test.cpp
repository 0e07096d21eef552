/*
 * Opens dialogs over a small lobby on a Stage and checks what they cover, in which order they
 * close and where they fit. Lobby holds Options and Options holds Terms, each in a Maybe that
 * open() fills, and covered() lays the dialog over the rest. A dialog's own button calls closed(),
 * and its Maybe is emptied a little later.
 */
#include "kit/modals.h"

#include <gtest/gtest.h>

#include "engine/controls.h"
#include "engine/stage.h"
#include "kit/buttons.h"

namespace {

class Terms : public Modal {
  Part picture() override {
    return window(
        {.title = "TERMOS", .least = {600, 300}, .firm = true}, back_button("FECHAR", [this] { closed(); }));
  }
};

class Options : public Modal {
 public:
  // Public so that a test can ask where the button lies.
  Spot way_out;

 private:
  Part picture() override {
    return covered(
        window(
            {.title = "OPÇÕES", .least = {800, 500}},
            part(
                {.lay = COLUMN},
                input(&_name, {.size = 18}, "Apelido", {.least = {0, 46}}),
                button(BLUE, "LER", [this] { open(_terms); }),
                way_out = back_button("SAIR", [this] { closed(); }))),
        _terms);
  }
  Maybe<Terms> _terms;
  Typing _name;
};

struct Lobby : Opener {
  Maybe<Options> options;
  int left = 0, fired = 0;
  // Kept beyond the press, so that a test can see what becomes of it when a dialog opens.
  std::optional<Hold> holding;

  void choose() { open(options); }
  Part picture() override {
    return covered(
        part(
            {.lay = COLUMN},
            button(GOLD, "ABRIR", [this] { choose(); }),
            part(caption("SEGURAR", 18), {}, on_press([this](Hold hold) { holding = hold; })),
            part({}, key(KEY_SPACE), on_press([this](Hold) { ++fired; })),
            back_button("VOLTAR", [this] { ++left; })),
        options);
  }
};

struct Modals : testing::Test {
  Stage stage;
  Own<Lobby> lobby;
  Modals() {
    stage.shows([this] { return Part(lobby); });
  }
  // The 0.3 s let a dialog come or go before the next tap.
  void tap(const char* text) { stage.press(text), stage.release(), stage.advance(0.3); }
  // The lower left corner: a dialog 800 wide in the middle of 1280 leaves 240 free on either side.
  void tap_beside() { stage.press(Vec(20, 700)), stage.release(), stage.advance(0.1); }
  void press(Key key) { stage.press(key), stage.release(key), stage.advance(0.1); }
};

TEST_F(Modals, let_nothing_reach_what_they_cover) {
  stage.press("SEGURAR");
  ASSERT_TRUE(lobby->holding && lobby->holding->on());
  lobby->choose();
  stage.advance(0.3);
  // The hold is taken away, not let go: neither on nor released, so nothing that waits for a
  // release acts on it.
  EXPECT_FALSE(lobby->holding->on());
  EXPECT_FALSE(lobby->holding->released());
  press(KEY_SPACE);
  EXPECT_EQ(lobby->fired, 0);
}

TEST_F(Modals, close_one_by_one) {
  tap("ABRIR");
  tap("LER");
  tap_beside();
  EXPECT_TRUE(stage.sees("TERMOS"));  // firm: only its button and the back key close it
  press(KEY_BACK);
  EXPECT_FALSE(stage.sees("TERMOS"));
  tap("Apelido");
  press(KEY_BACK);  // ends typing
  EXPECT_TRUE(stage.sees("OPÇÕES"));
  tap_beside();
  EXPECT_FALSE(stage.sees("OPÇÕES"));
  // The back key was pressed twice, and neither press got through the dialogs to the lobby's own
  // button.
  EXPECT_EQ(lobby->left, 0);
  press(KEY_BACK);
  EXPECT_EQ(lobby->left, 1);
}

TEST_F(Modals, may_be_closed_before_their_first_frame) {
  lobby->choose();
  // No time passes between opening and closing, so the dialog has never been drawn.
  lobby->options.get()->closed();
  stage.advance(0.1);
  EXPECT_FALSE(stage.sees("OPÇÕES"));
  stage.advance(0.1);
  EXPECT_FALSE(lobby->options);
}

TEST_F(Modals, shrink_rather_than_lie_below_the_notch) {
  // Options asks for a height of 500, more than this glass has.
  stage.resize({1280, 400});
  stage.safe = {150, 0, 150, 0};
  tap("ABRIR");
  const Rect way_out = lobby->options.get()->way_out.on_glass(), free = {150, 0, 980, 400};
  // An empty rectangle could pass the next check without proving anything.
  EXPECT_FALSE(way_out.empty());
  // Joined with free, the button's rectangle changes nothing only if it lies within. The free
  // width is 1280 - 150 - 150 = 980.
  EXPECT_EQ(way_out.with(free), free);
}

}  // namespace
