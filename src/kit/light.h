#pragma once

#include "engine/paint.h"

// Light without an edge, for beams, glows and halos. On a glowing() painter it adds to what lies below.

// A line whose light fades to both sides.
void shine(Painter p, Vec from, Vec to, double width, Colour from_colour, Colour to_colour);
// An ellipse that fades from its centre to its edge. `reach`: half its size.
void shine_around(Painter p, Vec centre, Vec reach, Colour colour);

struct Glow {  // the same as a look, for a part that is a POINT
  Vec reach;
  Colour colour;
  void paint(Painter p) const { shine_around(p.glowing(), 0, reach, colour); }
};

Picture puff();  // a soft white ball, for particles that are smoke, dust or light
