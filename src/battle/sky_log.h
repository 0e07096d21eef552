#pragma once

#include "battle/flow/match.h"

// Writes to the console what sky and satellite do. Only a match with a screen has one: thousands without
// would say the same.
class SkyLog : public Living {
 public:
  SkyLog(Schedule&, const Match&);
};
