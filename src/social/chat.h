#pragma once

#include "network/room_link.h"

enum class ChatChannel : uint8_t {
  ALL,     // "TODOS"
  TEAM,    // "EQUIPE"
  SYSTEM,  // "SISTEMA": nobody's words, but the room's
};
const char* name_of(ChatChannel);

struct ChatLine {
  std::string sender, text;
  ChatChannel channel = ChatChannel::ALL;
  std::optional<Seat> seat = {};  // of who said it, if he sits in the room
  Team team = Team::A;
  bool is_own = false;
};

// What is said in the menu, in a room and in battle. One's own lines are heard here like all others, also
// when nobody is far away.
class Chat : public Living {
 public:
  enum Place : uint8_t { GLOBAL, ROOM };
  Chat(Schedule&, RoomLink&, GlobalGame&);

  void say(const std::string& text, ChatChannel = ChatChannel::ALL);
  void say_for(
      Seat bot, const std::string& text, ChatChannel = ChatChannel::ALL);  // the host, for his room's bots
  Signal<Place, ChatLine> heard;

 private:
  Place place() const { return _room.where() == RoomLink::IN_CHAT ? GLOBAL : ROOM; }
  void take(const Record&);
  void tell(const ChatLine&);

  RoomLink& _room;
  GlobalGame& _game;
};
