#pragma once

#include "menu/island_scene.h"

// Ten seconds in which the player's own pilot wins a fight. They aren't shown but played, with the battle's
// own looks, so they're sharp on every glass, and as beautiful as the game is. All cuts lie on beats of their
// music: see TAKES.
class IntroFilm : public Widget {
 public:
  static constexpr Seconds LENGTH = 10;

  IntroFilm(const Services&, MapLoader&);  // and loads it, island by island

  bool is_ready() const { return bool(_islands[0]); }  // to begin. What follows comes in time, or is left out
  bool is_loaded() const { return !_loading.running(); }
  void start();  // as soon as it's ready
  bool is_won() const { return _won.has_value(); }
  Signal<> ended;

 private:
  static constexpr int ISLANDS = 5;  // on the first one the hero fights. The others have one mobile each
  struct Take;
  static const Take TAKES[];

  std::vector<Actor> cast(int island) const;
  Task load();
  Task play();
  Task slow_down();
  void begin(const Take&);
  void step();
  void leaving() override { _services.sounds.stop(_music); }

  Seconds time() const { return now(REAL) - _began; }
  Camera view(int island) const, view_of_shot() const;
  Part picture() override;
  Part island(int number) const, logo();

  const Services _services;
  MapLoader& _maps;
  const MobileId _hero;
  std::array<Maybe<IslandScene>, ISLANDS> _islands;
  int _fresh = -1;              // an island that has just been made
  const Take* _take = nullptr;  // that is seen
  bool _has_fired = false;      // in this take
  Seconds _began = 0;
  std::optional<Seconds> _won;  // when
  Voice _music = {};
  Task _loading, _playing, _slow;
};
