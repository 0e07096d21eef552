#pragma once

#include <optional>
#include <string>
#include <unordered_map>

#include "engine/core/values.h"

// What has its limits. How much of it, and who is counted, stands in limits.cpp.
enum class Deed : uint8_t {
  ASK,
  SPEAK,
  ENTER_ROOM,
  RETURN_TO_SEAT,
  SIT_DOWN,
  SHOW_AIM,
  CHANGE_ROOM,
  CHAT,
  GUESS_PASSWORD,
  GUESS_CODE,
  ASK_FOR_LETTER,
  TRY_STRANGERS_ACCOUNT,
  GUESS_PIN,
  OPEN_ACCOUNT,
  LEAVE_NOTE,
  QUEUE_PASSWORD,
  QUEUE_QUESTION,
  CHAT_WITH_ALL,
  KEEP_SERVER_BUSY,
  PING,
  BE_SENT,
  FILL_SERVERS_LINE,
};
inline constexpr int DEEDS = int(Deed::FILL_SERVERS_LINE) + 1;

// Each is counted for himself, and with all others who have something in common with him. An empty one isn't
// counted.
struct Whom {
  std::string each, all = {};
};

// Counts what somebody does, so that he leaves enough for others. Whoever has done too much may go on little
// by little. Each thread, and each clock, has counts of its own.
class Limits {
 public:
  bool allows(Deed, const Whom&, Seconds now);  // if so, it's counted
  void forgive(Deed, const std::string& each);
  void give_back(Deed deed, const Whom& whom, Seconds now) { wait(deed, whom, now, -1, 0); }  // one time

  // How long he has to wait for it. Nothing: longer than he may, and so it isn't counted.
  std::optional<Seconds> wait(Deed, const Whom&, Seconds now, double much, Seconds longest);

 private:
  void forget_the_past(Seconds now);

  std::unordered_map<std::string, Seconds> _busy_until;  // by then nothing of it counts any more
  size_t _most_known = 1000;
};
