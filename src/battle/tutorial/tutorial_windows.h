#pragma once

#include "battle/tutorial/lesson_cards.h"
#include "kit/modals.h"

// What opens and what closes the lesson: three cards between two mascots, and the way on. No tap beside them
// puts them away.
class TutorialWindow : public Modal {
 protected:
  struct Page {
    const char *title, *pitch;
    Lesson cards;
  };
  Part page(const Page&, Part keys);
};

// Offers it to new players.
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
