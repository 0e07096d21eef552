#pragma once

#include "engine/paint.h"

// How the banner looks for one kill, and for two, three and more with the same shot: its title and colours,
// the ornament around its plate, and the sign on its medal.
struct KillTier {
  const char* title;
  float title_size;
  Vec plate;
  Colour flash, top, bottom, border, rim, accent;
  void (*ornament)(Painter, Vec plate);
  void (*icon)(Painter);
};
int tier_of(int kills);  // 1 to 4
const KillTier& look_of(int kills);

inline constexpr float PLATE_TOP = -40;
std::vector<Vec> chamfered(Rect box, float cut);
void star(Painter p, Vec centre, float outer, float inner, Colour colour);
