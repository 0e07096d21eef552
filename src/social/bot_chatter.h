#pragma once

#include "social/social.h"

// Decides which bot of the room says something, and when: an answer to the player takes as long as it takes
// to type. Lobby and battle keep one each beside their chat panel, since a panel that isn't seen has no time.
class BotChatter : public Living {
 public:
  enum Room : uint8_t { LOBBY, BATTLE };
  BotChatter(const Schedule&, Social&, const GlobalGame&, Room);

  void greet(Seat bot);  // a bot that has just sat down says hello

  // What has happened in the match, and which bots could say something to it.
  struct Event {
    MatchEventType type;
    Seat actor;
    std::optional<Seat> victim = {};
    SeatSet witnesses = {};
  };
  void remark(const Event&);

 private:
  Task answer(std::string text, ChatChannel);
  Task tell_greeting(Seat bot);
  Task tell_remark(Event, Seat bot);

  std::optional<Seat> pick_responder(ChatIntent, ChatChannel);
  std::optional<Seat> any_of(const std::vector<Seat>&);
  bool may_talk(Seat) const;
  BotSpeaker speaker(Seat bot, Seat to) const;
  std::string name_of_victim(const Event&, Seat bot) const;

  Social& _social;
  const GlobalGame& _game;
  const Room _room;
  std::vector<std::string> _remarks;  // of this match
  Seconds _remarked_at = -1000;       // long ago
};
