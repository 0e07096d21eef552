#pragma once

#include "battle/flow/combat_bonuses.h"
#include "battle/hud/fire_control.h"
#include "battle/hud/hud_places.h"
#include "battle/hud/steering_pad.h"
#include "battle/hud/turn_board.h"
#include "world/battle_camera.h"

// Everything on a battle's glass: what a player must know before a shot, and the controls. It commands the
// match, and signals what others have to do. Offline the player steers allies, too: then it shows theirs.
class BattleHud : public Widget {
 public:
  struct Around {
    std::function<std::string()> satellite;                  // its picture, as it looks now
    std::function<double()> below_banners;                   // where on the glass the arena's banners end
    std::function<bool()> is_cut_in = [] { return false; };  // a special shot is announced: no other banner
    const CombatBonuses* bonuses = nullptr;                  // of this device's player
  };
  static std::vector<std::string> pictures(const MatchSetup&);  // to be ready by then
  BattleHud(const Schedule&, Match&, const BattleCamera&, Around);

  HudPlaces places() const;
  const FireControl& fire() const { return *_fire; }
  const SteeringPad& pad() const { return *_pad; }

  void toggle_fire_mode();
  void update_last_shot_power_marker(double force) { _fire->update_last_shot_power_marker(force); }
  void show_shot_skill_banner(const std::string& text) { _showing_banner = show_banner_after_cut_in(text); }
  void trigger_top_wind_pulse() { _pulsed_at = now(); }

  Signal<> menu_pressed;
  Signal<> looks_around;                          // the player wants to see the whole island
  Signal<Seat> looks_home;                        // or the own mobile, as with each command
  Signal<Seat, const std::string&, Colour> told;  // to be shown over the mobile
  Signal<Seat, const std::string&> refused;       // likewise: why a command was refused

 private:
  static constexpr Seconds BONUS_ENDS = 3.3;
  struct Bonus {
    std::string text;
    Colour colour;
    Seconds since = 0;
    bool stays = false;  // until newer ones need its room
  };

  static std::vector<std::string> pictures_of_items();
  void begin_turn(Seat);
  void find_rival();
  void note_shot(const Volley&);
  void add_bonus(const std::string& text, Colour, bool stays = false);
  void show_refusal(const Refusal&);
  void choose(WeaponType), press(WeaponType);
  void choose_next();
  void use(BattleItemId);
  void swap_tag();
  Task follow_wind(), show_banner_after_cut_in(std::string text);

  Part picture() override;
  Part top_bar(const HudPlaces&) const, wind(const HudPlaces&) const, boards(const HudPlaces&) const;
  Part menu(const HudPlaces&), console(const HudPlaces&), ruler(const HudPlaces&);
  Part weapon(const HudPlaces&, WeaponType), fire_mode(const HudPlaces&), item(const HudPlaces&, int slot);
  Part tag(const HudPlaces&), weapon_keys(), angle(const HudPlaces&);
  Part banner(const HudPlaces&) const, special_light() const;
  Part status(Rect, Seat) const;

  bool may_charge() const;  // also during a pause of the own turn, so that it doesn't end a charge
  std::string mode_in_short() const;
  int living(Team) const, delay_now(Seat) const;
  std::vector<Seat> in_order() const;  // of turns, with the time that the current one has taken
  TurnPreview preview() const;
  const VehicleBase& mobile(Seat seat) const { return *_match.mobiles[seat]; }

  Match& _match;
  const BattleCamera& _camera;
  const Around _around;
  const Own<FireControl> _fire;
  const Own<SteeringPad> _pad;

  Seat _own, _rival{0};  // those shown on the console
  BySeat<std::string> _names;
  BySeat<BattleDeck> _decks;  // at the start, to show what is used up
  BySeat<std::optional<int>> _last_angles;

  double _wind_angle = 0;  // as the dial shows it
  bool _knows_wind = false;
  Seconds _pulsed_at = -10, _special_at = -10;
  std::string _banner, _shown_mode;
  Seconds _banner_at = -10;
  Task _showing_banner;
  std::vector<Bonus> _bonuses;
};
