/*
 * Draws the fight that waits behind the menu, and writes the settings of the match it stands for.
 * follow() watches which mobile the player's side shows and swaps the arena once its background
 * has loaded; picture() lays both islets over that arena and asks shot() for whatever is in the
 * air. Nothing is simulated: a shot's shooter, place and flash all follow from the clock alone.
 */
#include "menu/duel.h"

#include "kit/light.h"
#include "menu/art_frame.h"
#include "menu/islet.h"
#include "world/backdrop.h"
#include "world/rules/themes.h"

namespace {

constexpr MobileId RIVAL = "toy_soldier";
constexpr Seat RIVALS_SEAT = first_seat(Team::B);

// A shot uses the end of its 4.5 s slot: 2.95 s of pause, 1.1 s of flight, then 0.45 s of flash.
constexpr Seconds BETWEEN_SHOTS = 4.5, FLIES = 1.1, FLASHES = 0.45;

struct Missile {  // on its way, with the light that it leaves behind
  Vec from, to;
  double part = 0;
  Colour colour;

  // A straight line lifted by half a sine wave, since y grows downwards. At 0 and 1 the lift is
  // zero, so the arc meets both ends; halfway it's 0.42 of the distance.
  Vec at(double part) const {
    const Vec line = from + (to - from) * part;
    return line - Vec(0, std::sin(part * PI) * (to - from).length() * 0.42);
  }
  void paint(Painter p) const {
    constexpr int TAIL = 12;
    const Painter glows = p.glowing();
    // From the oldest glow to the newest, so the brighter ones lie on top. The twelfth trails by
    // 0.264 of the way with an alpha of 0.068; those from before the start are left out.
    for (int i = TAIL; i > 0; --i) {
      const double before = part - i * 0.022;
      if (before > 0) shine_around(glows, at(before), 15 - i, {colour, 0.5 - i * 0.036});
    }
    shine_around(glows, at(part), 20, {colour, 0.9});
    p.disc(at(part), 5.5, {WHITE, colour.mixed(WHITE, 0.5)});
  }
};

struct Flash {
  double part = 0;
  Colour colour;
  void paint(Painter p) const {
    const double size = 20 + 40 * quad_out(part);
    shine_around(p.glowing(), p.size() * 0.5, size, {colour.mixed(WHITE, 0.4), 1.0 - part});
    p.ring(p.size() * 0.5, size * 0.8, {.colour = {WHITE, 0.7 * (1 - part)}, .width = 3});
  }
};

Islet ground_of(const MapData& arena) {
  const IslandLook look = design_island(arena).look;
  return {
      .turf = {look.border_color.mixed(WHITE, 0.25), look.border_color.mixed(BLACK, 0.3)},
      .rock = {look.terrain_color.mixed(WHITE, 0.2), look.terrain_color.mixed(INK, 0.6)}};
}

}  // namespace

// A character has to be selected, as its map is read without a check.
void set_up_duel(GlobalGame& game) {
  NextMatch& match = game.next_match;
  match.selected_map = game.profile().selected_character->exclusive_map;
  match.match_rule_mode = game.profile().match_rule_mode;        // not those of the last room
  match.is_tutorial_match = match.is_online_room_match = false;  // only a room makes it one
  match.local_player_slot_idx = first_seat(Team::A);
  match.seats[RIVALS_SEAT].character_id = RIVAL;
  match.ai_difficulty = AiDifficulty::MEDIO;
  game.set_opponent_target_level(0);
  game.setup_lobby_roster(1, true);
}

// The riders are passed as functions, so each call reads the profile as it is then. They reach the
// game through _services, which is declared before them.
DuelScene::DuelScene(const Services& services, MapLoader& maps)
    : _services(services),
      _maps(maps),
      _player(services.avatars, [this] { return player(_services.game); }),
      _rival(services.avatars, [this] { return rival(_services.game); }, BackSway{.ahead = 2}) {}

PilotInMobile::Rider DuelScene::player(const GlobalGame& game) {
  return {game.profile().selected_character, game.get_equipped_avatar()};
}
PilotInMobile::Rider DuelScene::rival(const GlobalGame& game) {
  return {RIVAL, Cosmetics::get_bot_loadout_for_slot(number_of(RIVALS_SEAT), game.player_level())};
}

// Empty when the map can't be loaded.
std::string DuelScene::arena(const GlobalGame& game, MapLoader& maps) {
  const MapData* const map = maps.load_map(game.profile().selected_character->exclusive_map);
  return map ? background_of(*map) : "";
}

// The arena changes together with the mobile.
Task DuelScene::follow() {
  // Maps are compared by address. _arena changes only after the load, so the old arena stays up
  // meanwhile; if the player picks another mobile during the wait, the next round notices.
  for (;; co_await next_frame()) {
    if (!_player->shown()) continue;
    const MapData* const wanted = _maps.load_map(_player->shown()->mobile->exclusive_map);
    if (!wanted || wanted == _arena) continue;
    co_await _services.load({background_of(*wanted)});
    _arena = wanted;
  }
}

Part DuelScene::picture() {
  const Vec room = size();
  // On 1280 x 720 that gives 1.125 and about 0.87, so the rival looks farther away.
  const double side = std::min(room.x, room.y), near = side / 640, far = side / 830;  // scales of the mobiles
  const Vec own = room * Vec(0.35, 0.83), other = room * Vec(0.7, 0.44);
  const Islet ground = _arena ? ground_of(*_arena) : Islet();
  // Multiplied by each mobile's scale, and flipped in x for the rival, who faces left.
  const Vec muzzle = {150, -95};  // seen from the wheels
  const Part sky = _arena ? part(
                                Picture{.path = background_of(*_arena), .fit = Picture::COVER},
                                exactly({0, 0, room.x, room.y}))
                          : Part();
  return part(
      Box{.fill = {0x0f5ac8, 0xa8e6ff}},
      {},
      scenery(
          sky,
          on_islet(ground, _rival, other, far, true),
          on_islet(ground, _player, own, near),
          shot(own + muzzle * near, other + muzzle * Vec(-1, 1) * far)));
}

// From alternate sides, at the end of each pause.
Part DuelScene::shot(Vec from, Vec to) const {
  // At 8 s the number is 1, so the rival fires, and since = 8 - 4.5 - 2.95 = 0.55: half of the
  // flight is over.
  const int number = int(now() / BETWEEN_SHOTS);
  const Seconds since = now() - number * BETWEEN_SHOTS - (BETWEEN_SHOTS - FLIES - FLASHES);
  const bool is_own = number % 2 == 0;
  // Until the player's mobile is shown, his shots borrow the rival's colour.
  const MobileId shooter = is_own && _player->shown() ? _player->shown()->mobile : RIVAL;
  const Colour colour = shooter->weapons[0].color;
  // From here on `to` is the target for both sides, and so the place of the flash.
  if (!is_own) std::swap(from, to);
  if (since < 0) return {};
  if (since < FLIES) return part(Missile{from, to, since / FLIES, colour}, {});
  return part(Flash{(since - FLIES) / FLASHES, colour}, exactly(around(to, 1)));
}
