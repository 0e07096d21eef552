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

int main(int count, char** words) {
  const std::string wish = count > 1 ? words[1] : "";
  const bool leaves = wish == "--first-picture";
  if (count > 1 && !leaves) {
    if (wish != "--help") log_line("The game doesn't understand " + wish + ".");
    log_line(
        "orvalis is the game. With ORVALIS_API_URL=http://… in front of it, it plays on that server.\n"
        "  --first-picture   ends with it, to measure the start");
    return wish == "--help" ? 0 : 1;
  }
  return run_in_window("Orvalis", [leaves](App app) {
    const auto impatient = std::make_shared<Maybe<Impatient>>();
    if (leaves) impatient->make(app.stage);
    const auto game = std::make_shared<Own<Orvalis>>(app);
    (*game)->begin();
    app.stage.shows([impatient, game] { return Part(*game); });
  });
}
