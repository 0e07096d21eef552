#pragma once

#include "catalogue/seats.h"
#include "engine/widget.h"
#include "vehicles/rules/hull.h"

// The numbers and words that rise over a battle. They belong to the world, so they finish when the mobile
// that they tell of has gone.
class CombatText : public Widget {
 public:
  // How much larger than usual they are in the world: from afar they would be unreadable.
  explicit CombatText(std::function<double()> writing = [] { return 1.0; }) : _writing(std::move(writing)) {}

  // What lies behind a board on the glass, in the world. Announcements are made beside it.
  void keep_out_of(std::function<Rect()> covered) { _covered = std::move(covered); }

  // The part of the world that is seen, beside all controls.
  void call_out_within(std::function<Rect()> seen) { _seen = std::move(seen); }

  // Hits of one salvo add up; each lets the number rise anew.
  void add_hit(Seat seat, Vec at, const Hit& hit, bool is_strong);
  void tell(const std::string& text, Vec at, Colour colour, double size);
  void announce(const std::string& text, Vec at, Colour colour);  // on a dark pill
  void announce_beside(const std::string& text, Vec mobile, Colour colour);
  void call_out(const std::string& text, Vec from, Colour colour);  // seen wherever one looks

 private:
  struct Salvo {
    Seat seat{0};
    int hits = 0;
    double damage = 0;
    int shield = 0;
    bool is_strong = false, is_shield_only = true;
    Vec at = {};
    Seconds last_hit = 0;
  };
  struct Words {
    Text text = {};
    Vec at = {};
    Seconds since = 0;
    bool has_pill = false, is_called_out = false;
    Side across = USUAL;  // where its place lies in it
  };

  Vec beside_covered(Vec at) const, in_sight(Vec at) const, beside_numbers(Vec at) const;
  Vec beside_others(Seat, Vec at) const;
  Part picture() override;
  Part number(const Salvo&) const;
  Part risen(const Words&) const, pill(const Words&) const;

  const std::function<double()> _writing;
  std::function<Rect()> _covered, _seen;
  std::vector<Salvo> _salvos;
  std::vector<Words> _words;
};
