/*
 * Reads at most one option, then opens the window and keeps the game alive through the function
 * that shows it. An unknown option gets the same help as --help, but ends with 1.
 */
#include <cstdlib>

#include "app/orvalis.h"

namespace {

// Ends the program with the second frame: the first picture is on the glass then.
struct StartMeasurement : Living {
  explicit StartMeasurement(Schedule& stage) : Living(stage) { end(); }
  Task end() {
    co_await next_frame(REAL);
    co_await next_frame(REAL);
    // Ends at once, without destructors, so tidying up isn't part of the measured time.
    std::_Exit(0);
  }
};

}  // namespace

int main(int count, char** arguments) {
  const std::string option = count > 1 ? arguments[1] : "";
  const bool measures_start = option == "--first-picture";
  if (count > 1 && !measures_start) {
    if (option != "--help") log_line("The game doesn't understand " + option + ".");
    log_line(
        "orvalis is the game. With ORVALIS_API_URL=http://… in front of it, it plays on that server.\n"
        "  --first-picture   ends with it, to measure the start");
    return option == "--help" ? 0 : 1;
  }
  return run_in_window("Orvalis", [measures_start](App app) {
    // Shared, as it must outlive this function together with the game.
    const auto measurement = std::make_shared<Maybe<StartMeasurement>>();
    if (measures_start) measurement->make(app.stage);
    const auto game = std::make_shared<Own<Orvalis>>(app);
    (*game)->begin();
    app.stage.shows([measurement, game] { return Part(*game); });
  });
}
