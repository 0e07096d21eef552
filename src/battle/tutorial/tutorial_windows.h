#pragma once

#include "battle/tutorial/lesson_cards.h"
#include "kit/modals.h"

// The windows before and after the lesson: three cards between two mascots, and the ways on. A tap beside
// them doesn't close them.
class TutorialWindow : public Modal {
 protected:
  struct Page {
    const char *title, *pitch;
    Lesson cards;
  };
  Part page(const Page&, Part keys);
};

// Offers the lesson to new players.
class TutorialWelcomePrompt : public TutorialWindow {
 public:
  static std::vector<std::string> pictures();
  Signal<> started, skipped;

 private:
  Part picture() override;
};

class TutorialCompletion : public TutorialWindow {  // `closed` leads into the arena
 private:
  Part picture() override;
};
