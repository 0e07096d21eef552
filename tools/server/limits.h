#pragma once

#include <string>
#include <unordered_map>

#include "engine/core/values.h"

// What has its limits. How much of it, and by whom it's counted, stands in limits.cpp.
enum class Deed : uint8_t {
  ASK,
  SPEAK,
  COME,
  SHOW,
  CHAT,
  CHAT_WITH_ALL,
  MISS_PASSWORD,
  MISS_CODE,
  ASK_FOR_LETTER,
  MISS_PIN,
  MAKE_GUEST,
  LEAVE_NOTE,
};

// Counts what somebody does, so that he leaves enough for others. Whoever has done too much may go on little
// by little. Each thread, and each clock, has counts of its own.
class Limits {
 public:
  bool allows(Deed, const std::string& whom, Seconds now, double much = 1);  // if so, it's counted

  // For tries at what is another's. One address has soon had enough, all together some tries later: so nobody
  // alone shuts the owner out, and a thousand don't get far either.
  bool allows_from(const std::string& address, Deed, const std::string& whose, Seconds now);
  void forgive(const std::string& address, Deed, const std::string& whose);

 private:
  Seconds& busy_until(Deed, const std::string& whom, Seconds now);

  std::unordered_map<std::string, Seconds> _busy_until;  // by then nothing of it counts any more
  size_t _most_known = 1000;
};
