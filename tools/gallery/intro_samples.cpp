/*
 * Shows the intro in two ways: as the whole game runs it from its beginning, and as the film
 * alone, stopped at one scene after another. Each sample starts its own run, and only the drawing
 * moment differs.
 */
#include "app/orvalis.h"
#include "gallery.h"

namespace {

Sample::Opened start(App app) {
  const auto orvalis = std::make_shared<Own<Orvalis>>(app);
  (*orvalis)->begin();
  return [orvalis] { return Part(*orvalis); };
}
const Sample MARK("intro", start), SKIP("intro_skip", start, 4.6);

struct Cinema {
  // The film is built from the two members above it, so it has to stay last.
  Own<Orvalis> orvalis;
  MapLoader maps;
  Own<IntroFilm> film;
  explicit Cinema(App app) : orvalis(app), maps(app.resources), film(orvalis->services(), maps) {
    film->start();
  }
};
Sample::Opened film(App app) {
  return [cinema = std::make_shared<Cinema>(app)] { return Part(cinema->film); };
}
const Sample FILM[] = {
    {"film_1_sky", film, 0.9},
    {"film_2_rivals", film, 2.3},
    {"film_3_fire", film, 2.95},
    {"film_4_ice", film, 3.45},
    {"film_5_sea", film, 4.1},
    {"film_6_night", film, 4.75},
    {"film_7_shot", film, 5.25},
    {"film_8_flight", film, 6},
    {"film_9_hit", film, 6.6},
    {"film_name", film, 9}};

}  // namespace
