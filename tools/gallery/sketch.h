#pragma once

#include "gallery.h"

// A part of the battlefield in plain lines, to see what the rules do. All places are in the world.
struct Sketch {
  struct Line {
    std::vector<Vec> points;
    Colour colour = WHITE;
    double width = 1.5;  // on the picture
    bool dots = false;   // only its points
  };
  struct Mark {
    Vec place;
    double radius;
    Colour colour = WHITE;
  };
  struct Note {
    Vec place;
    std::string text;
    Colour colour = WHITE;
  };

  Rect view = {0, 20, 2840, 1060};
  std::vector<Outline> rock;
  std::vector<Line> lines = {};
  std::vector<Mark> marks = {};
  std::vector<Note> notes = {};
  std::string title = {};

  void paint(Painter p) const;
};
