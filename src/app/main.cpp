#include <cstdlib>

#include "app/orvalis.h"

namespace {

// Ends the program with the second frame: the first picture is on the glass then.
struct Impatient : Living {
  explicit Impatient(Schedule& stage) : Living(stage) { leave(); }
  Task leave() {
    co_await next_frame(REAL);
    co_await next_frame(REAL);
    std::_Exit(0);
  }
};

}  // namespace

// orvalis --first-picture measures the start.
int main(int count, char** words) {
  const bool leaves = count > 1 && std::string_view(words[1]) == "--first-picture";
  return run_in_window("Orvalis", [leaves](App app) {
    const auto impatient = std::make_shared<Maybe<Impatient>>();
    if (leaves) impatient->make(app.stage);
    const auto game = std::make_shared<Own<Orvalis>>(app);
    (*game)->begin();
    app.stage.shows([impatient, game] { return Part(*game); });
  });
}
