#pragma once

#include "battle/flow/match.h"

// Logs what weather and satellite do. Only matches with a screen have one: tools play thousands without.
class SkyLog : public Living {
 public:
  SkyLog(Schedule&, const Match&);
};
