#include "lobby/rules/lobby_room.h"

#include "battle/setup/rules/battle_map.h"
#include "profile/seat_names.h"
#include "world/rules/spawn_list.h"

namespace {

constexpr Seconds BETWEEN_TRIES = 3;  // to find a room
constexpr Seconds IS_LONG = 20;       // to sit there alone
constexpr Seconds START_IS_SLOW = 5;

}  // namespace

LobbyRoom::LobbyRoom(const Surroundings& around)
    : Living(around.schedule),
      _around(around),
      _arrivals(around.schedule, around.random, around.game.next_match) {
  const RoomLink& link = around.link;
  listen(link.changed, [this] { update(); });
  listen(link.match_started, [this] { begin(); });
  listen(link.refused, [this](const std::string& why) {
    _starting.stop();
    said(why.find("[Sala]") == why.npos ? "[Sala] " + why : why, {});
  });
  listen(link.kicked, [this] { finish(), thrown_out(); });
  listen(_arrivals->arrived, [this](const Arrivals::Arrival& it) {
    if (it.is_new) said(format_text("[Sala] {} entrou na sala.", name_in_room(match(), it.seat)), it.seat);
    arrived(it);
  });
  if (!is_in_room()) play_among_bots();
  update_seats();
  after(0, [this] { announce_real_players(); }, REAL);  // by then somebody listens to `said`
  _looking = look_for_room();
  // The match began while the player's game was still loading this lobby.
  if (link.is_missed()) _starting = after(0, [this] { begin(); }, REAL);
}

// Whose room it is

// Finds a room of the server, and another one when the player has sat alone for long: others may wait as he
// does, each in a room of his own. Once he's cut off, he has some time to come back to a room where others
// are, and more to a private one, whose PIN his friends may know. Any other he leaves at once.
Task LobbyRoom::look_for_room() {
  for (Seconds alone_for = 0;; alone_for += co_await next_frame(REAL)) {
    const Seconds patience = _around.link.is_private()      ? PRIVATE_ROOM_IS_KEPT
                             : match().is_online_room_match ? SEAT_IS_KEPT
                                                            : 0;
    if (is_cut_off() && _around.link.cut_off_for() >= patience) _around.link.leave();
    const bool is_alone = Rosters::people(match()) == 1 && _around.link.is_by_quick_match() && !is_cut_off();
    if (!is_alone) alone_for = 0;
    if (is_in_room() && alone_for < IS_LONG) continue;
    alone_for = 0;
    const RoomAnswer answer = co_await _around.link.enter({RoomWish::QUICK_MATCH});
    if (!answer.entered) co_await seconds(BETWEEN_TRIES, REAL);
  }
}

// Bots take the seats of those who were with him in the last room.
void LobbyRoom::play_among_bots() {
  next().is_online_room_match = false;
  for (const Seat seat : ALL_SEATS)
    if (RosterEntry& entry = next().seats[seat]; !entry.is_bot && !is_own(seat))
      entry = {.character_id = entry.character_id};
  next().local_player().kicked_by_host = false;
  _around.game.setup_lobby_roster(match().match_team_size);
  draw_seed();
}

void LobbyRoom::update() {
  if (_is_over) return;
  update_seats();
  announce_real_players();
}

void LobbyRoom::update_seats() {
  if (std::exchange(_was_in_room, is_in_room()) && !is_in_room()) {
    _starting.stop();
    play_among_bots();
  }
  if (match().is_online_room_match)
    _arrivals->seat_all();
  else
    _arrivals->update();
}

void LobbyRoom::announce_real_players() {
  const std::string& room = _around.link.room_id();
  if (std::exchange(_announced_room, room) != room) _announced_people = 1;
  const int people = Rosters::people(match()), before = std::exchange(_announced_people, people);
  if (people == before || people < 2 || !is_in_room()) return;
  said(
      format_text(
          "[Sala Online] Jogadores reais conectados na SALA #{:03} ({})!",
          std::max(match().active_room_number, 1),
          room),
      {});
}

// What is asked for

// A room is found by its size and rules, and only its host can change them. So another choice begins another
// search.
void LobbyRoom::choose(const RoomChoices& choices) {
  if (!can_change()) return;
  _around.link.choose(choices);
  if (!is_in_room() && (choices.team_size || choices.rule_mode)) _looking = look_for_room();
}

void LobbyRoom::set_rule_mode(MatchRuleMode mode) {
  choose({.rule_mode = mode});
  if (is_host()) _around.game.set_match_rule_mode(match().match_rule_mode);  // and keeps it for the next time
}

void LobbyRoom::select_map(const std::string& map) {
  if (map == RANDOM_MAP && is_host() && !is_in_room()) draw_seed();
  choose({.map = map});
}

void LobbyRoom::select_next_map() {
  std::vector<std::string> maps = _around.maps.get_available_map_files();
  maps.push_back(RANDOM_MAP);
  const auto at = std::ranges::find(maps, is_map_random() ? RANDOM_MAP : map());
  select_map(maps[size_t(at - maps.begin() + 1) % maps.size()]);
}

void LobbyRoom::switch_team() {
  if (!can_change()) return;
  if (is_in_room()) return _around.link.send(RoomEvent::SWITCH_TEAM);
  if (!_around.game.switch_local_player_team_offline().ok) said("[Sala] ⚠️ Time oposto já está completo!", {});
  _arrivals->update();
}

KickResult LobbyRoom::execute_host_kick_command(const std::string& who) {
  const std::string target = trimmed(who);
  const KickResult result = Rosters::kick(next(), match().local_player_slot_idx, target);
  switch (result.reason) {
    case KickResult::NOT_HOST:
      said("[Sala] ⚠️ Somente o Host da sala pode executar o comando /kick.", {});
      return result;
    case KickResult::EMPTY_TARGET:
      said("[Sala] ⚠️ Informe o nome do jogador. Exemplo: /kick Piloto_2P", {});
      return result;
    case KickResult::NOT_FOUND:
      said(format_text("[Sala] ⚠️ Jogador '{}' não encontrado na sala.", target), {});
      return result;
    case KickResult::OK:
      break;
  }
  said(format_text("[Sala] 🚫 O jogador {} foi expulso da sala pelo Host.", result.nickname), {});
  const std::string id = trimmed(match().seats[*result.seat].device_id);
  if (is_in_room())
    _around.link.send(
        RoomEvent::KICK_PLAYER,
        Record().set("target_player_id", id.empty() ? std::to_string(int(*result.seat)) : id));
  _arrivals->update();
  return result;
}

// What is seen

bool LobbyRoom::are_all_active_players_ready() const {
  return Rosters::are_all_active_players_ready(match());
}

SeatState LobbyRoom::state(Seat seat) const {
  const RosterEntry& entry = match().seats[seat];
  if (!match().plays(seat)) return SeatState::CLOSED;
  if (entry.kicked_by_host) return SeatState::KICKED;
  if (!entry.is_connected && !is_own(seat)) return SeatState::WAITING;
  if (entry.is_bot) return SeatState::BOT;
  if (seat == match().room_host_slot_idx) return SeatState::HOST;
  return entry.is_ready ? SeatState::READY : SeatState::NOT_READY;
}

bool LobbyRoom::is_map_random() const {
  constexpr const char* NAMES[] = {RANDOM_MAP, "aleatorio", "aleatório", "mapa_aleatorio"};
  return std::ranges::count(NAMES, lower_case(trimmed(match().selected_map))) > 0;
}

std::string LobbyRoom::map() const {
  const std::vector<std::string>& all = _around.maps.get_available_map_files();
  const std::string wanted = trimmed(match().selected_map);
  if (all.empty()) return "mapa_01";
  if (is_map_random()) return random_battle_map(all, match().online_match_seed);
  return std::ranges::count(all, wanted) ? wanted : all.front();
}

void LobbyRoom::draw_seed() {
  next().online_match_seed = 1001 + int64_t(_around.random.bits() >> 32);
}

// Out of here

void LobbyRoom::start() {
  if (!is_host()) return toggle_ready();
  if (!can_change() || is_starting()) return;
  if (!are_all_active_players_ready())
    return said(
        "[Sala] ⚠️ Todos os jogadores ativos precisam estar conectados e com status PRONTO antes de iniciar!",
        {});
  const std::string shown = map();
  if (is_in_room()) {
    _starting = after(START_IS_SLOW, [] {}, REAL);
    return _around.link.send(RoomEvent::START_MATCH, Record().set("map_id", shown));
  }
  finish();
  _around.link.leave();  // or a room that is found now would wait for him
  next().selected_map = shown;
  draw_seed();
  next().online_spawn_x_list = generate_spawn_x_list(2 * match().match_team_size, match().online_match_seed);
  _around.game.save_progress();
  begins();
}

// The room's match, as the server has told it to all.
void LobbyRoom::begin() {
  finish();
  next().selected_map = map();
  begins();
}

void LobbyRoom::leave() {
  finish();
  _around.link.leave();
  _around.game.clear_active_online_room();
}

void LobbyRoom::finish() {
  _is_over = true;
  _looking.stop();
}
