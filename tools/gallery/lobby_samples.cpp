#include "app/orvalis.h"
#include "gallery.h"
#include "lobby/lobby_room_screen.h"

namespace {

// The room, some way into its life.
Sample::Opened lobby(
    App app, Seconds later, std::function<void(GlobalGame&)> set_up, std::vector<const char*> taps = {}) {
  const auto game = std::make_shared<Own<Orvalis>>(app);
  const auto maps = std::make_shared<MapLoader>(app.resources);
  const OnlineServices services = (*game)->services();
  services.game.player_nickname = "Capivara_Veloz";
  services.game.setup_lobby_roster(4, true);
  set_up(services.game);
  const auto screen = std::make_shared<Own<LobbyRoomScreen>>(services, *maps);
  const auto shown = [game, maps, screen] { return Part(*screen); };
  app.stage.shows(shown);
  for (Seconds time = 0; time < later; time += 0.05) app.stage.advance(0.05);
  for (const char* text : taps) app.stage.press(text), app.stage.release(), app.stage.advance(0.5);
  return shown;
}

const Sample FULL("lobby", [](App app) { return lobby(app, 26, [](GlobalGame&) {}); });
const Sample FILLING("lobby_filling", [](App app) {
  return lobby(app, 7, [](GlobalGame& game) {
    game.set_match_rule_mode(MatchRuleMode::TAG);
    game.next_match.selected_map = "random";
    game.setup_lobby_roster(3, true);
  });
});
const Sample PICKER("lobby_picker", [](App app) { return lobby(app, 1, [](GlobalGame&) {}, {"ESCOLHER"}); });
const Sample ITEMS("lobby_items", [](App app) { return lobby(app, 1, [](GlobalGame&) {}, {"ITENS DE"}); });

}  // namespace
