#pragma once

#include "engine/stage.h"
#include "world/rules/island_shape.h"

// Where something is that the camera looks at, and nothing once it has gone.
using CameraTarget = std::function<std::optional<Vec>()>;
using CameraGuide = std::function<CameraTarget()>;  // whose turn it is

// Looks at the mobile whose turn it is, and follows every shot. Between shots the player moves the view with
// one finger, and zooms with two or the wheel. It's shown behind whatever else is touched, and takes what the
// rest lets through.
class BattleCamera : public Widget {
 public:
  // Where it looks before anything happens. Seen from there, the backdrop isn't moved aside.
  static constexpr Vec REST = {ARENA_CENTER_X, 440};
  static constexpr double MIN_USER_ZOOM = 0.45, MAX_USER_ZOOM = 1.85;
  static double overview_zoom(Vec glass);  // the least there is: nothing beyond the world is seen

  BattleCamera(Stage& stage, Random& random, CameraGuide guide);

  // How far the battle's controls reach into the glass from each side. Below a high shot, the ground is shown
  // above them.
  void covered_by(std::function<Edges()> controls) { _controls = std::move(controls); }
  // How far above the glass's middle it shows the mobile that it looks at, when something lies over the lower
  // part.
  void raised_by(std::function<double()> pixels) { _raises = std::move(pixels); }
  Edges covered() const { return _controls ? _controls() : Edges(); }

  Camera view() const { return {_position + _offset, _zoom}; }  // as it's now, shaking
  // How large texts are in the world, to be read on a phone.
  double writing() const { return 1.2 * std::max(1.0, 1 / _zoom); }
  Place world() const { return view().place(_glass); }  // of the part in which the battlefield lies
  double top() const { return view().centre.y - _glass.y / 2 / _zoom; }  // of what is seen, in the world
  double free_top() const { return top() + _covered.top / _zoom; }       // likewise, below the controls
  double free_right() const { return view().centre.x + (_glass.x / 2 - _covered.right) / _zoom; }

  void focus_on_character(CameraTarget mobile);
  void track_projectile(CameraTarget projectile);
  void hand_back_to(CameraTarget mobile);  // after a shot; it glides there
  void recentre(CameraTarget mobile);      // jumps there, unless it follows a shot
  void hold_at(Vec place);                 // whatever it followed
  void trigger_cinematic_impact(Vec impact, bool is_ss_or_critical = false);
  void slow_down(double speed, Seconds time) { _slow_motion = play_at(speed, time); }  // all that is seen
  void add_shake(double intensity = 15);
  void calm_shake(double most) { _shake = std::min(_shake, most); }

  void pan_by_delta(Vec on_glass);
  void set_user_zoom(double zoom, bool smooth_transition = false);
  bool toggle_panoramic_overview();
  void set_panoramic_overview(bool enabled);
  void clear_manual_pan_lock();

  bool is_tracking_projectile() const { return _follows_shot; }
  bool is_in_panoramic_overview() const { return _overview; }
  bool has_manual_pan_lock() const { return _held; }
  bool is_manually_panned() const { return _held || _overview; }
  double user_zoom_scale() const { return _user_zoom; }

 private:
  struct Grip {  // how the fingers lie
    Vec at;      // one finger, or the middle between two
    double apart = 0, zoom = 1;
    Vec centre;
    bool moved = false;
  };

  Part picture() override;
  void entered() override { look_at_glass(); }
  Task live();
  void update(Seconds passed);
  void glide(Seconds passed);
  void approach(Vec place, double part);
  Task play_at(double speed, Seconds time);

  void touch(Hold);
  Grip grip() const;
  void follow_fingers();
  void drag(), pinch();

  void look_at_glass();
  double least_zoom() const;
  double default_zoom() const, combat_zoom() const;
  void aim_zoom(double zoom) { _user_zoom = _target_zoom = zoom; }
  void hold_here() { _held = true, _held_at = _position; }
  void jump_to(const CameraTarget& target);
  struct Bounds {  // of the view's centre
    Vec low, high;
    Vec clamped(Vec) const;
  };
  Bounds bounds() const;
  void clamp_position();

  Stage& _stage;
  Random& _random;
  const CameraGuide _guide;
  std::function<Edges()> _controls;
  Vec _glass = {1280, 720}, _whole_glass;  // its own room, and the stage's
  Edges _covered;                          // by the controls, when the glass or the overview last changed
  std::function<double()> _raises;

  CameraTarget _target;
  bool _follows_shot = false;
  double _hidden_below = 0;  // pixels of the glass behind the lower controls, when the shot left
  Vec _position, _offset;
  double _zoom = 1, _target_zoom = 1;       // as it's now, and where it goes
  double _user_zoom = 1, _combat_zoom = 1;  // the second outlasts the overview
  bool _overview = false;

  bool _held = false;  // the player moved the view, and there it stays
  Vec _held_at;
  std::vector<Hold> _fingers;  // on it, the first one first
  Grip _grip;                  // when the last one came or went

  double _shake = 0;
  Vec _impact;
  Seconds _impact_left = 0, _gliding_for = 0;  // the second: since it was handed back
  Task _slow_motion, _life;
};
