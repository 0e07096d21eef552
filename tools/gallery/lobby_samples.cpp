/*
 * Builds a lobby room, lets it live for a while and hands back a closure that draws it as it then
 * stands. A sample describes its room with a Scenery: a change to the game before the screen is
 * made, simulated seconds, a change after them, and texts to tap in order. All of this runs while
 * the sample opens, before its picture is taken.
 */
#include "app/orvalis.h"
#include "gallery.h"
#include "lobby/lobby_room_screen.h"

namespace {

using Change = std::function<void(GlobalGame&)>;

struct Scenery {
  Seconds later = 1;  // of the room's life
  Change before = nullptr, then = nullptr;
  std::vector<const char*> taps = {};
};

Sample::Opened lobby(App app, const Scenery& it) {
  const auto game = std::make_shared<Own<Orvalis>>(app);
  const auto maps = std::make_shared<MapLoader>(app.resources);
  const ShopServices services = (*game)->services();
  services.game.player_nickname = "Capivara_Veloz";
  services.game.setup_lobby_roster(4, true);
  if (it.before) it.before(services.game);
  const auto screen = std::make_shared<Own<LobbyRoomScreen>>(services, *maps);
  // Holds the game and the maps along with the screen built on them, so they last as long as it
  // can be drawn.
  const auto shown = [game, maps, screen] { return Part(*screen); };
  // The stage needs the room already, because the steps and taps below act on what it shows.
  app.stage.shows(shown);
  // Goes in small steps instead of one leap: 26 seconds make about 520 of them.
  for (Seconds time = 0; time < it.later; time += 0.05) app.stage.advance(0.05);
  if (it.then) it.then(services.game);
  for (const char* text : it.taps) app.stage.press(text), app.stage.release(), app.stage.advance(0.5);
  return shown;
}

void play_tag(GlobalGame& game) {
  game.set_match_rule_mode(MatchRuleMode::TAG);
  game.next_match.selected_map = "random";
  // Runs after lobby has set up its roster with 4, and sets it up anew with 3.
  game.setup_lobby_roster(3, true);
}

// Among people, in each state in both teams.
void become_guest(GlobalGame& game) {
  NextMatch& match = game.next_match;
  match.match_team_size = 3;
  match.room_host_slot_idx = Seat{4};
  constexpr int PEOPLE[] = {1, 4, 5};
  for (const int seat : PEOPLE) match.seats[Seat(seat)].is_bot = false;
  match.seats[Seat{1}].nickname = match.seats[Seat{1}].display_name = "Capitão_Relâmpago_da_Silva_Sauro_III";
  match.seats[Seat{5}].nickname = match.seats[Seat{5}].display_name = "Imperatriz_do_Canhão_de_Mel_e_Chuva";
  match.seats[Seat{5}].is_ready = match.local_player().is_ready = false;
  match.seats[Seat{2}].kicked_by_host = true;
  match.seats[Seat{6}].is_connected = false;
}

const Sample FULL("lobby", [](App app) { return lobby(app, {.later = 26}); });
const Sample FILLING("lobby_filling", [](App app) { return lobby(app, {.later = 7, .before = play_tag}); });
const Sample GUEST("lobby_guest", [](App app) {
  // The seats change after the 26 seconds, so nothing that happens in the room during them can
  // overwrite the guests.
  return lobby(app, {.later = 26, .then = become_guest, .taps = {"💬 Todos"}});
});
const Sample PICKER("lobby_picker", [](App app) { return lobby(app, {.taps = {"ESCOLHER", "◀"}}); });
const Sample SECOND("lobby_second_mobile", [](App app) {
  return lobby(app, {.before = play_tag, .taps = {"2º MOBILE (TAG)"}});
});
const Sample ITEMS("lobby_items", [](App app) { return lobby(app, {.taps = {"ITENS DE", "Mudar Vento"}}); });

}  // namespace
