#pragma once

#include "avatar/item_motion.h"
#include "avatar/pilot_avatar_composer.h"
#include "engine/widget.h"
#include "vehicles/rules/vehicle_base.h"
#include "vehicles/wreck.h"

// How a mobile looks in battle. Nothing in the rules reads it. It's drawn around the point on which the
// mobile stands. What happens to that pushes its values, which then fall back to rest.
class MobileLook : public Widget {
 public:
  // The mobile, the composer and the generator outlive it.
  MobileLook(const VehicleBase& mobile, const AvatarLoadout& worn, PilotAvatarComposer&, Random&);

  void make_face(PilotExpressionState face, Seconds duration = 0);  // 0: until the next
  static std::vector<std::string> pictures(MobileId mobile) { return wreck_pictures(mobile); }

  void cheer();
  Part burnt_hull() const;  // without its pilot; `picture` shows it where a mobile has ended
  Vec muzzle() const;       // from where it stands, on level ground

 private:
  using Face = PilotExpressionState;
  struct Rig {  // the layers of its picture. All have the same frame, so they fit over each other
    MobileId mobile;
    SharedImage chassis, back, cockpit;
    std::optional<BarrelSpec> barrel;
    std::optional<ItemMaterial> pilot_moves, back_moves;
    double scale;
  };
  struct Flash {
    Vec at;
    double direction;
    WeaponType weapon;
    Seconds since = 0;
  };

  Part picture() override;
  Part chassis() const, pilot() const, back_item() const, barrel() const, wreck() const;
  Place lit(Place) const;

  Rig make_rig() const;
  void show_face(Face);
  void take_hit(const Hit&);
  void take_shock(Seconds duration);
  void light_up(Colour, double part = 0.95);
  void choose_weapon(WeaponType);
  void shoot(double angle, double force_ratio, bool with_item);

  Task live();
  void animate(Seconds passed);
  void track_fall();
  double aim() const;                                                     // in radians, facing right
  double facing() const { return _mobile.aim().faces_right() ? 1 : -1; }  // 1 to the right
  Vec in_frame(Vec point) const;
  bool drives() const;

  const VehicleBase& _mobile;
  const AvatarLoadout _worn;
  PilotAvatarComposer& _composer;
  Random& _random;
  Rig _rig;
  SharedImage _pilot;

  static constexpr Seconds LAUNCH = 0.22, ITEM = 0.6;

  // Values that fall back to zero
  Vec _recoil;
  double _pitch = 0, _squash = 0, _pulse = 0, _shake = 0, _flash = 0, _dome_hit = 0;
  Seconds _launch = 0, _shock = 0, _cheer = 0, _tossed = 0, _dust = 0, _item = 0;  // that are left

  double _toss_height = 0;  // of the last hit
  double _fall_speed = 0;   // the greatest, until it lands
  Seconds _wrecked_at = -100, _shield_burst_at = -1;

  Vec _jitter;    // of the chassis, new each frame
  Vec _pilot_at;  // lags behind the chassis
  double _lean = 0, _tilt = 0;
  double _airstream = 1, _sway = 0;  // which stirs his wings or cape, and how far along their swing they are
  std::optional<double> _charge;
  Colour _flash_colour = WHITE;
  std::vector<Flash> _flashes;
  Face _face = Face::IDLE;
  Task _face_ends, _life;
};
