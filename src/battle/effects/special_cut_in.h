#pragma once

#include "avatar/picture_cache.h"
#include "engine/widget.h"

// Announces who fires a special shot, and which. It takes half a second of real time. The next replaces it.
class SpecialCutIn : public Widget {
 public:
  struct Shot {
    SharedImage pilot = nullptr;
    std::string shooter = {}, weapon = {};
    int damage = 0;  // by the weapon's definition
    bool is_friends = true;
  };
  void show(Shot);
  bool is_showing() const;

 private:
  Part picture() override;

  Shot _shot;
  Seconds _since = -1;
};
