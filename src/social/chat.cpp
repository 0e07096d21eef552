#include "social/chat.h"

constexpr const char* CHANNELS[] = {"TODOS", "EQUIPE", "SISTEMA"};
constexpr int LONGEST_LINE = 400, LONGEST_NAME = 64;

const char* name_of(ChatChannel channel) {
  return CHANNELS[int(channel)];
}

Chat::Chat(Schedule& schedule, RoomLink& room, GlobalGame& game)
    : Living(schedule), _room(room), _game(game) {
  listen(room.heard, [this](RoomEvent event, const Record& record) {
    if (event == RoomEvent::CHAT_MESSAGE) take(record);
  });
}

void Chat::say(const std::string& text, ChatChannel channel) {
  const Seat seat = _game.next_match.local_player_slot_idx;
  const std::string& name = _game.player_nickname;
  tell(
      {.sender = name.empty() ? YOU : name,
       .text = trimmed(text),
       .channel = channel,
       .seat = place() == ROOM ? std::optional(seat) : std::nullopt,
       .team = team_of(seat),
       .is_own = true});
}

void Chat::say_for(Seat bot, const std::string& text, ChatChannel channel) {
  const RosterEntry& entry = _game.next_match.seats[bot];
  if (!entry.is_bot) return;
  tell(
      {.sender = entry.nickname,
       .text = trimmed(text),
       .channel = channel,
       .seat = bot,
       .team = team_of(bot)});
}

void Chat::tell(const ChatLine& line) {
  if (line.text.empty()) return;
  Record record;
  record.set("sender_name", line.sender).set("text", line.text).set("channel", name_of(line.channel));
  record.set("is_team_a", line.team == Team::A);
  if (line.seat) record.set("slot_idx", int(*line.seat));
  _room.send(RoomEvent::CHAT_MESSAGE, record);
  heard(place(), line);
}

static std::optional<Seat> seat_of(const NextMatch& match, const std::string& name) {
  for (const Seat seat : ALL_SEATS)
    if (!name.empty() && match.seats[seat].nickname == name) return seat;
  return {};
}

// Only the room itself speaks as "SISTEMA": a player's line names its sender.
void Chat::take(const Record& record) {
  const bool is_nobodys =
      trimmed(record.text("sender_id")).empty() || record.flag("is_system_broadcast", false);
  const std::string channel = upper_case(trimmed(record.text("channel", "TODOS")));
  ChatLine line = {
      .sender = trimmed(record.text("sender_name", "Piloto Remoto", LONGEST_NAME)),
      .text = trimmed(record.text("text", "", LONGEST_LINE)),
      .team = record.flag("is_team_a", true) ? Team::A : Team::B};
  if (channel == name_of(ChatChannel::TEAM)) line.channel = ChatChannel::TEAM;
  if (is_nobodys && (channel == name_of(ChatChannel::SYSTEM) || upper_case(line.sender) == "SISTEMA"))
    line.channel = ChatChannel::SYSTEM;
  if (place() == ROOM) line.seat = seat_of(_game.next_match, line.sender);
  if (!line.text.empty()) heard(place(), line);
}
