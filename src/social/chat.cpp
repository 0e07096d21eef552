/*
 * Keeps the histories of the room and of the menu's global chat, and carries lines between the
 * player, the bots and the server. Whoever speaks, the line goes through add(), which cleans, cuts
 * and screens it and returns nothing if it isn't to be shown. So say() and the bots' methods send
 * the cleaned line, and only if there is one. The signal heard tells of each line added, spoken
 * only of those that the player or a bot says on this phone.
 */
#include "social/chat.h"

#include "network/characters.h"
#include "profile/room.h"
#include "profile/seat_names.h"
#include "social/nicknames.h"
#include "social/word_filter.h"

// In the order of ChatChannel, since name_of() uses the value as index. The names also go to the
// server with each line, and receive() compares with them.
constexpr const char* CHANNELS[] = {"TODOS", "EQUIPE", "SISTEMA"};
constexpr int LONGEST_LINE = 280, LONGEST_NAME = 48;
constexpr size_t MOST_LINES = 300;
constexpr Seconds ECHO = 1.5;  // as long as some servers take to send a line back

const char* name_of(ChatChannel channel) {
  return CHANNELS[int(channel)];
}

Chat::Chat(Schedule& schedule, RoomLink& room, GlobalGame& game, const BlockList& blocks)
    : Living(schedule), _room(room), _game(game), _blocks(blocks) {
  listen(room.heard, [this](RoomEvent event, const Record& record) {
    if (event == RoomEvent::CHAT_MESSAGE) receive(record);
  });
  listen(room.changed, [this] { forget_closed_seats(); });
}

std::string Chat::nickname() const {
  const std::string name = trimmed(_game.player_nickname);
  return is_nobodys_name(name) ? SOMEBODY : name;
}

// Saying

void Chat::say(const std::string& text, ChatChannel channel, Place place) {
  const auto line =
      add(place,
          {.seat = place == ROOM ? std::optional(_game.next_match.local_player_slot_idx) : std::nullopt,
           .nickname = nickname(),
           .text = text,
           .channel = channel,
           .is_own = true});
  if (!line) return;
  // The cleaned line is kept, not the text: it's what goes out, and so what an echo brings back.
  // It's kept before send(), so that even a quick echo finds it.
  _last_said = line->text;
  _last_said_at = now(REAL);
  send(*line, place);
  spoken(*line);
  if (!reaches_others(place)) notice("Sem conexão: ninguém recebeu sua mensagem.", {}, place);
}

// Without a server, the bots of the player's own room listen.
bool Chat::reaches_others(Place place) const {
  return place == GLOBAL ? _room.where() == RoomLink::IN_CHAT : _room.where() != RoomLink::CUT_OFF;
}

std::optional<ChatLine> Chat::speak_for(Seat bot, const std::string& text, ChatChannel channel) {
  const RosterEntry& entry = _game.next_match.seats[bot];
  if (!entry.is_bot || !entry.is_connected) return {};
  const auto line = add(ROOM, {.seat = bot, .nickname = entry.nickname, .text = text, .channel = channel});
  if (line) spoken(*line);
  return line;
}
// Stays on this phone, unlike tell_all_for(), which also sends the bot's line to the room.
void Chat::say_for(Seat bot, const std::string& text, ChatChannel channel) {
  speak_for(bot, text, channel);
}
void Chat::tell_all_for(Seat bot, const std::string& text) {
  if (const auto line = speak_for(bot, text, ChatChannel::ALL)) send(*line, ROOM);
}

void Chat::notice(const std::string& text, std::optional<Seat> about, Place place) {
  add(place, {.seat = about, .text = text, .channel = ChatChannel::SYSTEM});
}

void Chat::send(const ChatLine& line, Place place) {
  // Either both are the menu's chat or neither is: a line for one place must not come out in the
  // other.
  const bool is_there = (_room.where() == RoomLink::IN_CHAT) == (place == GLOBAL);
  if (!is_there) return;
  const Team team = line.seat ? team_of(*line.seat) : Team::A;
  Record record;
  record.set(
      "sender_name", line.seat ? format_text("{}P {}", number_of(*line.seat), line.nickname) : line.nickname);
  record.set("text", line.text).set("channel", name_of(line.channel)).set("is_team_a", team == Team::A);
  if (line.seat) record.set("slot_idx", int(*line.seat));
  _room.send(RoomEvent::CHAT_MESSAGE, record);
}

// Hearing

static std::optional<Seat> seat_of(const NextMatch& match, const std::string& name) {
  for (const Seat seat : ALL_SEATS)
    if (!name.empty() && match.seats[seat].nickname == name) return seat;
  return {};
}

// A player may call himself "3P Ana". So a name tells a seat only where the server tells the same or none,
// and never in the menu, where nobody has a seat.
static Sender sender_of(const Record& record, Chat::Place place) {
  const std::string name = trimmed(in_one_line(record.text("sender_name", "", LONGEST_NAME)));
  if (place == Chat::GLOBAL) return {{}, name};
  const std::optional<Seat> seat = read_seat(record, "slot_idx");
  const Sender named = read_sender(name);
  // If the name tells no seat, or another one, the server's seat holds and the name is shown
  // whole: "3P Ana" from a different seat keeps its "3P".
  return !seat || named.seat == seat ? named : Sender{seat, name};
}

// Only the room itself speaks as "SISTEMA": a player's line names its sender.
void Chat::receive(const Record& record) {
  const Place place = _room.where() == RoomLink::IN_CHAT ? GLOBAL : ROOM;
  const bool is_from_no_player =
      trimmed(record.text("sender_id")).empty() || record.flag("is_system_broadcast", false);
  const std::string channel = upper_case(trimmed(record.text("channel", "TODOS")));
  const Sender sender = sender_of(record, place);
  ChatLine line = {
      .nickname = sender.nickname.empty() ? "Piloto Remoto" : sender.nickname, .text = record.text("text")};
  if (is_from_no_player &&
      (channel == name_of(ChatChannel::SYSTEM) || upper_case(line.nickname) == "SISTEMA"))
    return void(add(place, {.text = line.text, .channel = ChatChannel::SYSTEM}));

  if (channel == name_of(ChatChannel::TEAM)) line.channel = ChatChannel::TEAM;
  if (place == ROOM) {
    line.seat = sender.seat ? sender.seat : seat_of(_game.next_match, line.nickname);
    const Team team = record.flag("is_team_a", true) ? Team::A : Team::B;
    const Team own = team_of(_game.next_match.local_player_slot_idx);
    if (line.channel == ChatChannel::TEAM && team != own) return;
  }
  if (!is_echo(line)) add(place, line);
}

// Name and text must both match within 1.5 seconds of the player's last line. The text goes
// through the word filter here as well, since _last_said was kept filtered.
bool Chat::is_echo(const ChatLine& line) const {
  return now(REAL) - _last_said_at < ECHO && lower_case(line.nickname) == lower_case(nickname()) &&
         sanitize_text(trimmed(line.text)) == _last_said;
}

// The histories

std::optional<ChatLine> Chat::add(Place place, ChatLine line) {
  const bool is_notice = line.channel == ChatChannel::SYSTEM;
  // Trimmed again after the cut, which may leave a blank at the end.
  line.text = trimmed(first_characters(trimmed(in_one_line(line.text)), LONGEST_LINE));
  if (!says_something(line.text)) return {};
  if (place == ROOM && line.seat && !_game.next_match.plays(*line.seat)) return {};
  // A bot can be blocked by its nickname as well. Then speak_for() returns nothing, and its line
  // isn't sent either.
  if (!is_notice && !line.is_own && _blocks.is_blocked(line.nickname)) return {};
  if (!is_notice) line.text = sanitize_text(line.text);

  History& history = _histories[place];
  // Lines come one at a time, so at most one has to go. count keeps rising when the oldest falls
  // out, and so still tells of a new line while the size stays at 300.
  if (history.lines.size() == MOST_LINES) history.lines.erase(history.lines.begin());
  history.lines.push_back(line);
  ++history.count;
  heard(place, line);
  return line;
}

void Chat::forget_closed_seats() {
  const NextMatch& match = _game.next_match;
  // Lines without a seat stay, and count isn't lowered.
  std::erase_if(
      _histories[ROOM].lines, [&](const ChatLine& it) { return it.seat && !match.plays(*it.seat); });
}
