#include "app/orvalis.h"

int main() {
  return run_in_window("Orvalis", [](App app) {
    app.stage.shows([game = std::make_shared<Own<Orvalis>>(app)] { return Part(*game); });
  });
}
