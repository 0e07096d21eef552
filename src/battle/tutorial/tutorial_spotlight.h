#pragma once

#include "battle/hud/fire_control.h"
#include "battle/hud/hud_places.h"
#include "battle/tutorial/beginner_tutorial.h"
#include "engine/measure.h"
#include "kit/surfaces.h"

// What the spotlight shows of the lesson.
struct LessonNow {
  BeginnerTutorial::Step step = BeginnerTutorial::MOVE;
  bool is_dual_armed = false;
  double ideal_force = 0, last_force = 0;
  Rect satellite = {};  // on the glass
};

// Darkens the battle except for what a step is about, and points at that. All of it follows from the step and
// the places of the controls.
struct TutorialSpotlight {
  struct Ring {
    Rect around;
    Colour colour;
  };
  struct Callout {
    const char* text;
    Surface surface;
    Vec centre, size, tip;  // the tip lies on what it points at
    Rect room() const { return around(centre, size); }
  };

  Vec glass;
  std::vector<Rect> holes, shades;  // shades darken controls that lie over the arena, which stays light
  std::vector<Ring> rings;
  std::vector<Callout> callouts;
  Rect ideal_zone = {};  // on the ruler; empty: there is none
  Rect last_mark = {};   // the ruler's pin, drawn again above the ring that would cover its name

  TutorialSpotlight(const LessonNow&, const HudPlaces&, Vec glass, Edges notch, Stage&);
  Part shown(Seconds now) const;  // lets touches through
};

// Moves boxes apart that overlap, and keeps all within the room. Their tips stay.
void spread(std::vector<TutorialSpotlight::Callout>&, Rect room);

// The glass without its holes, in pieces that don't overlap.
std::vector<Rect> veil(Vec glass, const std::vector<Rect>& holes);
