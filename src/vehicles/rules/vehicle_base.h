#pragma once

#include <list>

#include "catalogue/battle_items.h"
#include "catalogue/seats.h"
#include "engine/core/life.h"
#include "vehicles/rules/aim.h"
#include "vehicles/rules/chassis.h"
#include "vehicles/rules/hull.h"
#include "world/rules/orbital_cannon.h"

// What a mobile's last shot to end was like. It's written before that shot does any damage, so that it can be
// read when `hit` or `died` is heard.
struct LastShotReport {
  Seconds flight_time = 0;
  bool backshot = false;      // the wind turned it back
  double peak_drop = 0;       // from its highest point
  double true_elevation = 0;  // at which it was fired
};

// The second mobile of a player, which waits.
struct TagPartner {
  MobileId mobile;
  double health_ratio = 1;
  bool is_alive = true;
  bool operator==(const TagPartner&) const = default;
};

// One mobile in battle. It acts for a seat: when a partner comes in or a dead one comes back, that is a new
// life of the same object. It never removes itself, and what dies has no health until the match has decided
// what follows, at the tick's end.
class VehicleBase : public StrikeTarget {
 public:
  struct Setup {
    Seat seat{0};
    Team team = Team::A;
    MobileId mobile = "toy_soldier";
    LoadoutStats pilot;
    Vec place;  // team A faces right, B left
  };
  explicit VehicleBase(const Setup&);
  VehicleBase(const VehicleBase&) = delete;

  Signal<double, double> health_changed, shield_changed, fuel_changed;  // now, and at most
  Signal<int> delay_added;
  Signal<Vec> teleported;
  Signal<VehicleBase&> died;                      // once a life
  Signal<MobileId, MobileId> tag_mobile_swapped;  // who came, who left
  // For looks and statistics.
  Signal<Hit> hit;                  // every one, also where it cost nothing; before `died`
  Signal<double> healed;            // the amount asked for
  Signal<Hull::Regained> regained;  // at its turn's start
  Signal<Seconds> shocked;
  Signal<std::optional<double>> charging;  // how far, 0 to 1; nothing: no longer
  Signal<double, double, bool> launched;   // angle, part of the greatest force, whether with an item
  Signal<> armed;                          // an item for the next shot
  Signal<> guarded;                        // by a bungee, until his next turn
  Signal<WeaponType> weapon_changed;
  Signal<Vec, bool> soul_ascended;  // from where, and whether out of the abyss
  Signal<> wrecked;

  Seat seat() const { return _seat; }
  Team team() const { return _team; }
  MobileId mobile() const { return _mobile; }
  int life() const override { return _life; }  // from 1; see StrikeTarget
  const PilotStats& pilot() const { return _pilot; }
  const Hull& hull() const { return _hull; }
  const Aim& aim() const { return _aim; }
  const Chassis& chassis() const { return _chassis; }
  Vec place() const override { return _chassis.place(); }
  int delay() const { return _delay; }
  double fuel() const { return _fuel; }
  bool is_alive() const { return _hull.is_alive() && !_is_defeated_wreck; }
  bool can_be_struck() const override { return is_alive(); }
  bool is_defeated_wreck() const { return _is_defeated_wreck; }
  bool is_bungee_guarded() const { return _hull.is_bungee_guarded(); }
  bool is_dropping() const { return _drop_ticks_left > 0; }  // from the sky
  bool at_rest(const Island&) const;
  bool has_left_the_world() const;  // a wreck that nobody will see again
  double get_real_shoot_angle() const { return _aim.get_real_shoot_angle(_chassis.tilt()); }
  int get_true_elevation_angle() const { return _aim.get_true_elevation_angle(_chassis.tilt()); }

  // Its tick. Whoever drives it has called move_vehicle before; if nobody did, it falls or stands.
  void step(const Island&, double gravity);
  Chassis::Moved move_vehicle(const Island&, double dir_x, double gravity);  // -1 to 1

  // Its turn.
  void reset_turn_fuel();
  void regenerate_turn_passives();
  void add_delay(int points);
  void set_delay_authoritative(int delay) { _delay = delay; }

  // Its cannon.
  void set_facing(bool right) { _aim.set_facing(right); }
  void set_current_angle(double angle) { _aim.set_current_angle(angle); }
  void choose_weapon(WeaponType, bool force_aerial = false);  // see Aim
  void set_charging_power(bool charging, double ratio = 0);
  void trigger_energy_out_launch(double shoot_angle, double force_ratio, bool with_item = false);
  void trigger_item_fire_state() { armed(); }

  // Damage and healing. Nothing reaches a wreck, or whoever has just died.
  void take_damage(double amount, DamageType = DamageType::EXPLOSION, std::optional<Seat> by = {}) override;
  void heal_hp(double amount);
  void activate_bungee_guard();
  void end_bungee_guard() { _hull.set_bungee_guard(false); }  // it saved him from the abyss
  void trigger_electric_shock(Seconds duration = 0.55) override;

  // Other places. A push, or ground that changes, does nothing to a mobile that is still dropping from the
  // sky.
  void teleport_to(Vec target, const Island&);
  void push(double by, const Island&);
  int recalculate_slope_and_true_angle_from_terrain(const Island&);  // after a crater near him
  void set_down(Vec place, const Island&);                           // to spawn, or rescued
  void drop_from_sky(Vec landing);                                   // takes 0.42 s

  // Deaths and lives.
  bool trigger_death_soul_ascension(bool out_of_abyss);  // once a life
  void enter_defeated_wreck_state();
  void revive_for_score_respawn();
  void set_tag_partner(std::optional<TagPartner>);
  const std::optional<TagPartner>& tag_partner() const { return _partner; }
  bool tag_swapped_this_turn() const { return _tag_swapped_this_turn; }
  bool perform_tag_swap(bool preserve_current_alive = true);

  // What another player's phone says about his mobile. NaN leaves what was there. Nothing here counts as
  // damage, and nobody hears that it `died`.
  void set_health_authoritative(double health, double max_health = -1, double shield_hp = -1);
  void set_place_authoritative(Vec place, double tilt, bool faces_right);
  void rest_at(Vec place, double tilt, bool faces_right, const Island&);  // where a turn's end left it
  // Where it fired while it still moved. It moves on, but has lost its speed.
  void go_on_from(Vec place, double tilt, bool faces_right);
  void set_fuel_authoritative(double fuel);

  LastShotReport last_shot;  // his shots write it

 private:
  void begin_life();
  void drop(const Island&);
  void set_fuel(double);  // and tells it
  void tell_health() { health_changed(_hull.health(), _hull.max_health()); }
  void tell_shield() { shield_changed(_hull.shield_hp(), _hull.max_shield()); }

  const Seat _seat;
  const Team _team;
  MobileId _mobile;
  const PilotStats _pilot;
  Hull _hull;
  Aim _aim;
  Chassis _chassis;

  int _life = 1, _delay = 0;
  double _fuel, _movement_delay = 0;  // the latter: for driving, and not yet a whole point
  bool _was_moved = false;            // in this tick
  int _ticks_held = 0;                // that it still stays where another phone has put it
  bool _is_defeated_wreck = false, _soul_ascended = false;
  int _drop_ticks_left = 0;
  Vec _landing;
  std::optional<TagPartner> _partner;
  bool _tag_swapped_this_turn = false;
};

// By seat; some are empty. Where these are const, so is each mobile.
class Mobiles {
 public:
  VehicleBase& add(const VehicleBase::Setup& setup) {  // in the place of whoever was there
    remove(setup.seat);
    return *(_by_seat[setup.seat] = &_all.emplace_back(setup));
  }
  void remove(Seat seat) {
    _by_seat[seat] = nullptr;
    std::erase_if(_all, [&](const VehicleBase& it) { return it.seat() == seat; });
  }
  VehicleBase* operator[](Seat seat) { return _by_seat[seat]; }
  const VehicleBase* operator[](Seat seat) const { return _by_seat[seat]; }
  auto begin() { return _all.begin(); }
  auto end() { return _all.end(); }
  auto begin() const { return _all.begin(); }
  auto end() const { return _all.end(); }

 private:
  std::list<VehicleBase> _all;
  BySeat<VehicleBase*> _by_seat = {};
};
