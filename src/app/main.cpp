#include <cstdlib>

#include "app/orvalis.h"
#include "engine/core/command_line.h"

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

int main(int count, char** words) {
  bool leaves = false;
  read_command_line(
      count,
      words,
      "orvalis is the game. With ORVALIS_API_URL=http://… in front of it, it plays on that server.",
      {{"--first-picture", "ends with it, to measure the start", into(leaves)}});
  return run_in_window("Orvalis", [leaves](App app) {
    const auto impatient = std::make_shared<Maybe<Impatient>>();
    if (leaves) impatient->make(app.stage);
    const auto game = std::make_shared<Own<Orvalis>>(app);
    (*game)->begin();
    app.stage.shows([impatient, game] { return Part(*game); });
  });
}
