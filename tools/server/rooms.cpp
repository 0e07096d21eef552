#include "server/rooms.h"

constexpr std::string_view ID = "room_";  // before its number
constexpr size_t MOST_LISTED = 50;        // a slow line takes them in 5 s
constexpr int HIGHEST_NUMBER = 999'999;   // friends tell it to each other
constexpr int MOST_OF_ONE_ADDRESS = 300;  // rooms: each question goes through all that there are
constexpr const char* TOO_OFTEN = "Muitos pedidos. Tente de novo em instantes.";

Rooms::Rooms(Schedule& schedule, Random& random) : Living(schedule), _schedule(schedule), _random(random) {}

// Finding

Room* Rooms::find(const std::string& target) {
  std::string wanted = trimmed(target);
  if (wanted.starts_with('#')) wanted.erase(0, 1);
  const size_t digits = wanted.starts_with(ID) ? ID.size() : 0;
  if (wanted.size() == digits || wanted.find_first_not_of("0123456789", digits) != wanted.npos)
    return nullptr;
  const auto it = _rooms.find(std::atoi(wanted.substr(digits, 9).c_str()));
  return it != _rooms.end() && it->second->people() ? &*it->second : nullptr;
}

Room* Rooms::room_of(const std::string& player_id) {
  for (const auto& [number, room] : _rooms)
    if (room->has(player_id)) return &*room;
  return nullptr;
}

// First the rooms into which the player may come now. Of each address one after the other, or a single one
// could fill the list. The others refuse him and say why, but an empty list would say that nobody plays.
ServerAnswer Rooms::list(const std::string& mode, const Player& player, const std::string& version) {
  const Homes homes = this->homes();
  const auto is_open = [&](const Room& it) {
    return it.has_seat_for(player) && (!it.facts.pin.empty() || it.may_meet(player, homes));
  };
  std::map<std::string, int> listed_of;  // each address
  std::multimap<std::pair<bool, int>, const Room*> in_order;
  for (const auto& [number, room] : _rooms) {
    const int size = room->setup().match_team_size;
    const bool fits = mode.empty() || mode == format_text("{}v{}", size, size);
    if (room->is_anybody_here() && room->facts.version == version && fits)
      in_order.emplace(std::pair(!is_open(*room), listed_of[room->longest_here().address]++), &*room);
  }
  std::vector<Record> rooms;
  for (const auto& [place, room] : in_order)
    if (rooms.size() < MOST_LISTED) rooms.push_back(room->listed());
  return {200, Record().set("rooms", rooms)};
}

static Room::Kind kind_in(const Record& wish) {
  return {
      int(wish.number("team_size", 1, 1, TEAM_SEATS)),
      find_rule_mode(wish.text("rule_mode")).value_or(MatchRuleMode::SCORE)};
}

// Who plays with whom in private rooms is friends' own affair.
Homes Rooms::homes() const {
  Homes all;
  for (const auto& [number, room] : _rooms)
    if (room->facts.pin.empty()) room->count_homes(all);
  for (const KeptPlace& it : _kept_places)
    if (it.until > now(REAL)) all.keep_place(it.home);
  return all;
}

// Where a quick match may lead him. First back to where he still sits or has just played, then to a room with
// the rules that he has chosen last, but rather to others than to nobody. Of those to where most people are,
// and to the oldest; last to the one where he sits alone.
Rooms::BestFirst Rooms::find_matches(const Record& wish, const Player& player, const std::string& version) {
  const Room* const current = room_of(player.id);
  const Room::Kind kind = kind_in(wish);
  const std::string preferred = wish.text("preferred_room_id");  // read once: it may be long, and rooms many
  BestFirst found;
  for (const auto& [number, room] : _rooms) {
    const bool sits_here = &*room == current;
    const bool comes_back = room->facts.id == preferred || (sits_here && room->is_playing());
    const bool fits = room->kind().team_size == kind.team_size && room->is_waiting();
    if (!comes_back && !fits) continue;
    if (!sits_here && !room->invites(player)) continue;
    if (room->facts.version != version || !room->has_seat_for(player)) continue;
    const bool is_alone = sits_here && fits && room->people() == 1 && room->facts.pin.empty();
    const bool has_his_rules = room->kind().mode == kind.mode;
    found.emplace(std::tuple(is_alone ? -1 : int(comes_back), has_his_rules, room->people()), &*room);
  }
  return found;
}

// Entering

ServerAnswer Rooms::find_seat(const Record& wish, const Player& player, const std::string& version) {
  const Homes homes = this->homes();
  if (!wish.flag("force_new", false))
    for (const auto& [rank, room] : find_matches(wish, player, version))
      if (room->has(player.id) || room->may_meet(player, homes))
        if (const ServerAnswer seat = enter(room, wish, player, version); seat.status == 200) {
          room->note_quick_match(player.id);
          return seat;
        }
  return enter(&open(wish, version, true), wish, player, version);
}

// Phones would show such a name in the place of the room's number.
static std::string name_in(const Record& wish) {
  const std::string name = trimmed(wish.text("name", "", 32));
  return upper_case(name).starts_with("SALA #") ? "" : name;
}

Room& Rooms::open(const Record& wish, const std::string& version, bool is_from_quick_match) {
  do _last_number = _last_number % HIGHEST_NUMBER + 1;
  while (_rooms.contains(_last_number));
  const int number = _last_number;
  const auto [place, is_new] = _rooms.try_emplace(
      number,
      _schedule,
      _random,
      _maps,
      [this](Deed deed, const Player& player) {
        return _limits.allows(deed, {player.id, player.address}, now(REAL));
      },
      Room::Facts{
          .number = number,
          .id = format_text("{}{}", ID, number),
          .name = name_in(wish),
          .pin = trimmed(wish.text("pin", "", 8)),
          .version = version,
          .is_from_quick_match = is_from_quick_match},
      wish);
  const Own<Room>& room = place->second;
  if (room->facts.pin.empty()) {
    listen(room->left_strangers, [this](const std::string& home, Seconds time) {
      std::erase_if(_kept_places, [this](const KeptPlace& it) { return it.until <= now(REAL); });
      _kept_places.push_back({home, now(REAL) + time});
    });
  }
  listen(room->abandoned, [this, &room = *room](const std::string& player_id) {
    _abandoned[player_id] = room.setup().online_match_seed;
  });
  return *room;
}

// Each room counts for the address of whoever has been there longest.
bool Rooms::may_open_room(const std::string& address) const {
  const auto counts = [&](const auto& it) {
    return it.second->people() && it.second->longest_here().address == address;
  };
  return std::ranges::count_if(_rooms, counts) < MOST_OF_ONE_ADDRESS;
}

// Whoever goes elsewhere gives up his seat, and a match as well.
ServerAnswer Rooms::enter(Room* room, const Record& wish, const Player& player, const std::string& version) {
  if (!room) return refuse(404, "Sala não encontrada.");
  if (room->facts.version != version) return refuse(409, "Esta sala usa outra versão do jogo.");
  if (room->was_kicked(player)) return refuse(403, "O líder desta sala expulsou você ou alguém da sua rede.");
  if (!room->has_seat_for(player))
    return refuse(409, room->is_playing() ? "A partida desta sala já começou." : "A sala está cheia.");
  const std::string address_here = room->facts.id + " " + player.address;
  if (!room->has(player.id) && !_limits.allows(Deed::SIT_DOWN, {address_here}, now(REAL)))
    return refuse(429, TOO_OFTEN);
  if (!room->people() && !may_open_room(player.address)) return refuse(429, TOO_OFTEN);
  Room* const before = room_of(player.id);
  if (before && before != room) {
    if (before->is_playing() && before->is_shared())
      _abandoned[player.id] = before->setup().online_match_seed;
    before->leave(player.id);
  }
  if (!room->is_playing()) room->return_to_lobby(player.id);  // whoever comes now wants the next match
  room->seat(player, wish);
  const Record record = room->record_for(player.id);
  return {
      200,
      Record()
          .set("room_id", room->facts.id)
          .set("room", record)
          .set("assigned_slot_idx", record.value("assigned_slot_idx"))
          .set("has_remote_human", room->is_shared())};
}

// A PIN has four digits, and is soon guessed by whoever may try them all.
ServerAnswer Rooms::join(const Record& wish, const Player& player, const std::string& version) {
  Room* const room = find(wish.text("room_target"));
  if (room && !room->facts.pin.empty() && !room->has(player.id)) {
    const std::string address_here = room->facts.id + " " + player.address;
    if (!_limits.allows(Deed::GUESS_PIN, {address_here, room->facts.id}, now(REAL)))
      return refuse(429, "Muitas tentativas. Aguarde um minuto.");
    if (trimmed(wish.text("password")) != room->facts.pin) return refuse(403, "A senha da sala está errada.");
    _limits.forgive(Deed::GUESS_PIN, address_here);
    _limits.give_back(Deed::GUESS_PIN, {"", room->facts.id}, now(REAL));
  }
  if (room && room->facts.pin.empty() && !room->has(player.id) && !room->may_meet(player, homes()))
    return refuse(403, "Você não pode entrar nesta sala agora. Amigos podem criar uma sala com PIN.");
  return enter(room, wish, player, version);
}

ServerAnswer Rooms::find_last_room(const Player& player) {
  const auto abandoned = _abandoned.extract(player.id);
  Room* const room = room_of(player.id);
  // His game has died on its result, or in a match against bots, of which only his phone knew how it stood.
  if (room && (!room->is_playing() || !room->is_shared())) room->return_to_lobby(player.id);
  Record answer = Record().set("found", room != nullptr).set("abandoned", !abandoned.empty());
  if (!abandoned.empty()) answer.set("match_seed", double(abandoned.mapped()));
  if (room) answer.set("room", room->record_for(player.id));
  return {200, answer};
}

bool Rooms::knows(Route route) {
  return route >= Route::LIST_ROOMS && route <= Route::REMATCH;
}

ServerAnswer Rooms::answer(
    Route route,
    const std::string& room_id,
    const Record& question,
    const Player& player,
    const std::string& version) {
  const bool enters = route >= Route::ANY_ROOM && route <= Route::JOIN_ROOM;
  if (enters && !_limits.allows(Deed::ENTER_ROOM, {player.id, player.address}, now(REAL)))
    return refuse(429, TOO_OFTEN);
  std::erase_if(_rooms, [](const auto& it) { return it.second->people() == 0; });
  Room* const room = find(room_id);
  switch (route) {
    case Route::LIST_ROOMS:
      return list(question.text("mode"), player, version);
    case Route::ANY_ROOM:
    case Route::MATCHMAKE:
      return find_seat(question, player, version);
    case Route::CREATE_ROOM:
      return enter(&open(question, version, false), question, player, version);
    case Route::JOIN_ROOM:
      return join(question, player, version);
    case Route::LAST_ROOM:
      return find_last_room(player);
    case Route::LEAVE_ROOM:
      _abandoned.erase(player.id);  // his game has taken what that costs
      if (room) room->leave(player.id);
      return {};
    default:
      break;
  }
  if (!room || !room->has(player.id)) return refuse(404, "Você não está nesta sala.");
  if (route == Route::KICK_PLAYER) {  // all there are told
    if (!_limits.allows(Deed::CHANGE_ROOM, {player.id, player.address}, now(REAL)))
      return refuse(429, TOO_OFTEN);
    return room->kick(player, question.text("target_player_id"));
  }
  // His socket has said the same before, and the next match may have begun since.
  if (route == Route::REMATCH && !room->is_playing()) room->return_to_lobby(player.id);
  return {200, Record().set("room", room->record_for(player.id))};
}

// Sockets

void Rooms::came(Door::Guest line, const Player& player, const std::string& room_id) {
  Room* const room = find(room_id);
  const bool has_seat = room && room->has(player.id);
  const Whom whom = {player.id, has_seat ? "" : player.address};  // or his neighbours could keep him out
  if (!_limits.allows(has_seat ? Deed::RETURN_TO_SEAT : Deed::ENTER_ROOM, whom, now(REAL)))
    return line->close(Goodbye::TOO_MUCH, "comes too often");
  if (room_id == GLOBAL_CHAT) return _menu_chat->connect(player, line);
  if (!has_seat) return line->close(Goodbye::NO_SEAT, "no seat there");
  _room_ids[line] = room_id;
  room->connect(player.id, line);
}

void Rooms::left(const Door::Guest& line) {
  _menu_chat->disconnect(line);
  const auto place = _room_ids.extract(line);
  if (Room* const room = place ? find(place.mapped()) : nullptr) room->disconnect(line);
}

void Rooms::said(const Door::Guest& line, const std::string& frame) {
  const auto place = _room_ids.find(line);
  if (place == _room_ids.end()) return _menu_chat->hear(line, frame);
  if (Room* const room = find(place->second)) room->hear(line, frame);
}

void Rooms::end_session(const std::string& player_id, const Record& notice) {
  _menu_chat->end_session(player_id, notice);
  if (Room* const room = room_of(player_id)) room->end_session(player_id, notice);
}
