#include "app/orvalis.h"
#include "engine/net/scripted_net.h"
#include "gallery.h"
#include "menu/main_menu_screen.h"
#include "menu/rooms_browser.h"
#include "with_keyboard.h"

namespace {

void dress(GlobalGame& game, std::initializer_list<AvatarItemId> items) {
  for (const AvatarItemId item : items) game.buy_avatar_item(item);
}

const Sample MARSHAL("menu_marshal", [](App app) {
  const auto orvalis = std::make_shared<Own<Orvalis>>(app);
  GlobalGame& game = (*orvalis)->services().game;
  // The money comes first, since the clothes below are bought with it.
  game.add_coins(1'000'000'000), game.add_gems(1'000'000);
  game.apply_xp_delta_with_demotion(100'000'000);
  dress(game, {"head_cosmic_crown", "body_galaxy_armor", "face_cosmic_visor", "back_nebula_wings"});
  // Brings the coins back to exactly a billion after the purchases: if those took 300,000, it adds
  // 300,000.
  game.add_coins(1'000'000'000 - game.coins());
  game.select_character("shadow_hunter");
  for (const MissionId mission : MissionId::all()) game.record_mission_progress(mission, 2);
  return [orvalis] { return Part(*orvalis); };
});

// The menu's stage with each mobile.
const Sample STAGES("menu_stages", [](App app) {
  // One player for each mobile, with a game of its own. The other services are those of the one
  // app, which the closure below therefore keeps alive too.
  struct Player {
    // Kept in memory, so the choices made here reach neither the app's player files nor the other
    // players. It comes before the game, which is built on it, as the game comes before the stage.
    std::unique_ptr<Files> files = files_on(std::make_shared<MemoryDisk>());
    Own<GlobalGame> game;
    Own<PilotStage> stage;
    Player(const Services& all, App app, MobileId mobile)
        : game(GlobalGame::Surroundings{app.stage, *files, app.device, app.random}),
          stage(Services{all, *game, all.sound, all.avatars, all.screens}) {
      game->select_character(mobile);
      // Mobiles with an odd index get the female pilot, the others keep the gender a new game
      // starts with, so the grid shows both.
      if (mobile.index() % 2) game->set_avatar_gender(Gender::FEMALE);
    }
  };
  const auto orvalis = std::make_shared<Own<Orvalis>>(app);
  // Holds pointers, so a player stays at its address while the list grows.
  const auto players = std::make_shared<std::vector<std::unique_ptr<Player>>>();
  for (const MobileId mobile : MobileId::all())
    players->push_back(std::make_unique<Player>((*orvalis)->services(), app, mobile));
  return [orvalis, players] {
    return part(
        Box{.fill = INK},
        {.lay = GRID, .columns = 5, .gap = 6, .inside = 6},
        each(*players, [](const auto& player) {
          return part({.least = {248, 350}, .clips = true}, player->stage);
        }));
  };
});

// The daily missions of a player at the end of the last of these days. The first one is a Monday.
struct Week {
  // What the player does on a day. CHEST: fulfils a mission, and opens the day's chest.
  enum Deed { NOTHING, MISSION, CHEST };
  // The app below is given this device, so it has to be built before it and destroyed after it.
  ScriptedDevice device;
  Own<Orvalis> orvalis;
  Own<DailyMissionsOverlay> missions;

  Week(App app, std::initializer_list<Deed> days)
      : orvalis(App{app.stage, app.random, app.player_files, app.resources, app.sounds, app.net, device}),
        missions(orvalis->services()) {
    GlobalGame& game = orvalis->services().game;
    int day = 0;
    for (const Deed deed : days) {
      // Date and clock move on together, a day or 86,400 seconds at a time. The date simply adds
      // to 21, so a list may have ten days before it runs past the 30th.
      device.day = {2026, 9, 21 + day};
      device.clock = 1'790'000'000 + day * 86'400;
      // Called for its effect alone, as the result is dropped: the game gets to see the new day
      // before progress is recorded on it.
      game.missions();
      // CHEST passes both tests: the mission is fulfilled first, then the chest is claimed. Days
      // count from 0, so Thursday's chest is number 3.
      if (deed != NOTHING) game.record_mission_progress("mission_win_match");
      if (deed == CHEST) game.claim_weekly_login_day(day);
      ++day;
    }
  }
};
const Sample FRIDAY("missions", [](App app) {
  using enum Week::Deed;
  // Monday and Thursday have their chests opened, Tuesday and Wednesday are missed, and on Friday
  // a mission is fulfilled but the chest left closed.
  const auto week =
      std::make_shared<Week>(app, std::initializer_list{CHEST, NOTHING, NOTHING, CHEST, MISSION});
  GlobalGame& game = week->orvalis->services().game;
  // Progress has to come before the claim. The mission recorded after it stays unclaimed.
  game.record_mission_progress("mission_skill_shots", 2);
  game.claim_mission_reward("mission_skill_shots");
  game.record_mission_progress("mission_play_matches");
  return [week] { return Part(week->missions); };
});
const Sample SUNDAY("missions_whole_week", [](App app) {
  using enum Week::Deed;
  const auto week =
      std::make_shared<Week>(app, std::initializer_list{CHEST, CHEST, CHEST, CHEST, CHEST, CHEST, CHEST});
  return [week] { return Part(week->missions); };
});
// The message that follows a tap.
Sample::Opened tapped(App app, const std::shared_ptr<Week>& week, const char* text) {
  const auto shown = [week] { return Part(week->missions); };
  app.stage.shows(shown);
  // Gives the overlay a moment on the stage, so that the text is there to be pressed.
  app.stage.advance(0.2);
  app.stage.press(text), app.stage.release();
  return shown;
}
const Sample COLLECTED("missions_collected", [](App app) {
  using enum Week::Deed;
  const auto week =
      std::make_shared<Week>(app, std::initializer_list{CHEST, CHEST, CHEST, CHEST, CHEST, CHEST, CHEST});
  return tapped(app, week, "TOQUE PARA RESGATAR!");
});
const Sample LOST("missions_lost_week", [](App app) {
  using enum Week::Deed;
  // It's Tuesday and Monday was missed, so seven days out of seven are out of reach this week.
  return tapped(app, std::make_shared<Week>(app, std::initializer_list{NOTHING, CHEST}), "BAÚ SEMANAL 7/7");
});
const Sample MONDAY("missions_first_day", [](App app) {
  const auto week = std::make_shared<Week>(app, std::initializer_list{Week::NOTHING});
  return [week] { return Part(week->missions); };
});

// The list of rooms as a server's reply fills it.
struct Server {
  // The device and the net come before the app that uses them, and the entry before the browser
  // that's built on it.
  ScriptedDevice device;
  ScriptedNet net;
  Own<Orvalis> orvalis;
  MapLoader maps;
  Own<RoomEntry> entry;
  Own<RoomsBrowser> browser;

  Server(App app, const std::string& rooms, int status = 200, Seconds delay = 0)
      : net(app.stage),
        orvalis(App{
            app.stage, app.random, app.player_files, app.resources, app.sounds, net, with_server(device)}),
        maps(app.resources),
        entry(orvalis->services(), maps),
        browser(orvalis->services(), *entry) {
    // The reply has to be in place before refresh asks for the rooms.
    net.answer("https://salas.example", {Reply::ARRIVED, status, rooms}, delay);
    entry->refresh();
  }
  // Puts the setting in while the app's arguments are being put together, so the app finds it from
  // the start. It's static because it needs nothing of the half-built Server.
  static Device& with_server(ScriptedDevice& device) {
    device.settings = {{"ORVALIS_API_URL", "https://salas.example/api/v1"}};
    return device;
  }
  Part picture() { return part({}, orvalis, browser); }
};

Sample::Opened shows(const std::shared_ptr<Server>& server) {
  return [server] { return server->picture(); };
}

const Sample ROOMS("rooms", [](App app) {
  // Goes from a plain room to a broken one. The third has no name, the fourth has texts too long
  // for a line, and the last has no id, a negative number, a line break and tab in its name, and
  // 3e9 players, more than a 32-bit int can hold.
  return shows(std::make_shared<Server>(app, R"({"rooms": [
    {"room_id": "a", "room_number": 1, "name": "Duelo Orvalis", "host_nickname": "Malu_Tornado", "map_id": "mapa_03"},
    {"room_id": "b", "room_number": 7, "name": "Só amigos", "team_size": 2, "player_count": 2, "is_private": true,
     "rule_mode": "TAG", "host_nickname": "Beto", "map_id": "mapa_05"},
    {"room_id": "c", "room_number": 12, "player_count": 2, "rule_mode": "SOLO", "host_nickname": "Ana"},
    {"room_id": "d", "room_number": 40, "team_size": 4, "player_count": 5, "status": "IN_PROGRESS",
     "name": "Um nome que não acaba nunca mais, porque quem o escreveu achou que cabia tudo {aqui} [mesmo] sem fim",
     "host_nickname": "Outro_Nome_Que_Tambem_Nao_Acaba_De_Jeito_Nenhum_Na_Linha_Em_Que_Ele_Está"},
    {"room_number": -5, "name": "a\nb\tc <b>d</b>", "player_count": 99999999, "max_players": 3e9, "host": ""}]})"));
});
const Sample NO_ROOMS("rooms_empty", [](App app) {
  return shows(std::make_shared<Server>(app, R"({"rooms": []})"));
});
const Sample REFUSED("rooms_refused", [](App app) {
  return shows(
      std::make_shared<Server>(app, R"({"detail": "O servidor está em manutenção até as 18h."})", 503));
});
const Sample WAITING("rooms_waiting", [](App app) {
  // The reply takes 60 seconds, so until then the list is still waiting for it.
  return shows(std::make_shared<Server>(app, "{}", 200, 60));
});
const Sample PIN("room_pin", [](App app) {
  const auto prompt = std::make_shared<Own<RoomPinPrompt>>("SALA #007");
  const auto shown = std::make_shared<Own<WithKeyboard>>(app.stage, [prompt] { return Part(*prompt); });
  return [shown] { return Part(*shown); };
});

}  // namespace
