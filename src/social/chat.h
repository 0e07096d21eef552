#pragma once

#include "network/room_link.h"
#include "social/block_list.h"

enum class ChatChannel : uint8_t {
  ALL,     // "TODOS"
  TEAM,    // "EQUIPE"
  SYSTEM,  // "SISTEMA": nobody's words, but the room's
};
const char* name_of(ChatChannel);

// It tells no device id: a bot's lines come with that of its host.
struct ChatLine {
  std::optional<Seat> seat = {};  // the speaker's; nothing in the menu. Of a notice: whom it's about
  std::string nickname = {}, text = {};
  ChatChannel channel = ChatChannel::ALL;
  bool is_own = false;
};

// What is said in the menu, and what is said in the room and its battle. Both are remembered for as long as
// the game runs. Lines are shortened, filtered and freed of line breaks first; those of blocked players, of
// closed seats and of the other team's channel are left out. If nobody receives what the player writes, a
// notice says so.
class Chat : public Living {
 public:
  enum Place : uint8_t { GLOBAL, ROOM };
  Chat(Schedule&, RoomLink&, GlobalGame&, const BlockList&);

  void say(const std::string& text, ChatChannel = ChatChannel::ALL, Place = ROOM);
  void say_for(Seat bot, const std::string& text, ChatChannel = ChatChannel::ALL);  // on this phone only
  void tell_all_for(Seat bot, const std::string& text);  // on all phones: for the host, who leads the bots
  void notice(const std::string& text, std::optional<Seat> about = {}, Place = ROOM);
  bool reaches_others(Place) const;

  std::string nickname() const;  // the player's, by which others know him
  const std::vector<ChatLine>& lines(Place place) const {
    return _histories[place].lines;
  }  // the newest last
  int count(Place place) const { return _histories[place].count; }  // also of those that were forgotten
  void forget_closed_seats();                                       // the room has become smaller

  Signal<Place, ChatLine> heard;   // each line that enters, also this phone's own
  Signal<const ChatLine&> spoken;  // only those that begin here: the player's, and what bots say

 private:
  struct History {
    std::vector<ChatLine> lines;
    int count = 0;
  };
  void receive(const Record&);
  std::optional<ChatLine> add(Place, ChatLine);  // gives it as it has entered; nothing: it was left out
  std::optional<ChatLine> speak_for(Seat bot, const std::string& text, ChatChannel);
  void send(const ChatLine&, Place);
  bool is_echo(const ChatLine&) const;

  RoomLink& _room;
  GlobalGame& _game;
  const BlockList& _blocks;
  History _histories[2];
  std::string _last_said;         // by the player
  Seconds _last_said_at = -1000;  // long ago
};
