#include <cstdlib>

#include "app/orvalis.h"

// orvalis --first-picture ends once it has shown one, to measure the start.
int main(int count, char** words) {
  const bool leaves = count > 1 && std::string_view(words[1]) == "--first-picture";
  return run_in_window("Orvalis", [leaves](App app) {
    const auto is_shown = std::make_shared<bool>(false);
    if (leaves)
      app.stage.listen(app.stage.step, [is_shown] {
        if (*is_shown) std::_Exit(0);
      });
    app.stage.shows([is_shown, game = std::make_shared<Own<Orvalis>>(app)] {
      *is_shown = true;
      return Part(*game);
    });
  });
}
