#pragma once

#include "network/room_link.h"
#include "social/block_list.h"

enum class ChatChannel : uint8_t {
  ALL,     // "TODOS"
  TEAM,    // "EQUIPE"
  SYSTEM,  // "SISTEMA": nobody's words, but the room's
};
const char* name_of(ChatChannel);

// It has no id, though the network knows one: a bot's line comes under that of its host.
struct ChatLine {
  std::optional<Seat> seat = {};  // nothing: he sits in no room. Of a notice: whom it's about
  std::string nickname = {}, text = {};
  ChatChannel channel = ChatChannel::ALL;
  bool is_own = false;
};

// What is said in the menu, and what is said in the room and its battle. Both are remembered for as long as
// the game runs. What enters has been cut, filtered and freed of line breaks; lines of blocked players, of
// closed seats and of the other team's channel don't. What nobody has received is said to be so.
class Chat : public Living {
 public:
  enum Place : uint8_t { GLOBAL, ROOM };
  Chat(Schedule&, RoomLink&, GlobalGame&, const BlockList&);

  void say(const std::string& text, ChatChannel = ChatChannel::ALL, Place = ROOM);
  void say_for(Seat bot, const std::string& text, ChatChannel = ChatChannel::ALL);  // on this phone
  void tell_all_for(Seat bot, const std::string& text);  // the host, whose bots speak to everybody
  void notice(const std::string& text, std::optional<Seat> about = {}, Place = ROOM);
  bool reaches_others(Place) const;

  std::string nickname() const;  // the player's, by which others know him
  const std::vector<ChatLine>& lines(Place place) const {
    return _histories[place].lines;
  }  // the newest last
  int count(Place place) const { return _histories[place].count; }  // also of those that were forgotten
  void forget_closed_seats();                                       // the room has become smaller

  Signal<Place, ChatLine> heard;   // all of them
  Signal<const ChatLine&> spoken;  // on this phone: the player's own, and its bots'

 private:
  struct History {
    std::vector<ChatLine> lines;
    int count = 0;
  };
  void take(const Record&);
  std::optional<ChatLine> add(Place, ChatLine);  // as it has entered; nothing: it may not
  std::optional<ChatLine> speak_for(Seat bot, const std::string& text, ChatChannel);
  void send(const ChatLine&, Place);
  bool is_echo(const ChatLine&) const;

  RoomLink& _room;
  GlobalGame& _game;
  const BlockList& _blocks;
  History _histories[2];
  std::string _said;  // the player's last line
  Seconds _said_at = -10;
};
