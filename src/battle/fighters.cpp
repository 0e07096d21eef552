/*
 * Draws the mobiles of a match between two ticks, with their signs, confetti and flung hulls.
 * remember_places() must run before each tick: it saves where the mobiles stood, and place() and
 * fighter() mix that with where they stand now. Moves from other devices go through glide(), which
 * adds a lag that dies away over a few ticks. Beside this, a task started by the constructor moves
 * names and turn signs apart frame by frame, and status() passes its results to the overhead
 * displays.
 */
#include "battle/fighters.h"

#include "battle/free_place.h"
#include "battle/hud/aim_sight.h"
#include "engine/controls.h"
#include "kit/light.h"
#include "world/passing.h"

constexpr float JUMPS = 60;    // a longer way in one tick is no driving, and isn't smoothed
constexpr int CATCHES_UP = 5;  // ticks: somewhat more than between two messages of a driving mobile
constexpr Seconds CELEBRATES = 3.5;

// A mobile that was hit is drawn before the blast until its smoke has gone.
constexpr Seconds BLAST = 1.1;
constexpr int ABOVE_BLAST = 47, NAME_ABOVE_BLAST = 9;

// A mobile that dies and comes back leaves a hull that is thrown up and vanishes.
constexpr Seconds FLUNG = 0.95, GOES = 0.2;
constexpr double RISES = 500, FALLS = 1080, DRIFTS = 70, TUMBLES = 5.2;  // a second
// The point a flung hull spins about. flung_hull() moves there, turns, and shifts the hull back by
// the same vector; otherwise it would spin about its foot.
constexpr Vec MIDDLE = {0, -38};

constexpr Colour CONFETTI[] = {0xfde047, 0x38bdf8, 0xff6b9a, 0x6ee76b};
constexpr Seconds CHEERS_AGAIN = 0.75;

constexpr Vec BETWEEN_NAMES = {4, 3};
constexpr double MAKES_WAY = 9;  // a second

Fighters::Fighters(const Services& services, const Match& match, const BattleCamera& camera)
    : _services(services), _match(match), _camera(camera) {
  for (const Seat seat : ALL_SEATS) {
    // An empty seat keeps an empty look and overhead, which is why say() and cheer() test for
    // them.
    if (!mobile(seat)) continue;
    Fighter& fighter = _fighters[seat];
    fighter.look.make(*mobile(seat), worn(seat), services.avatars, services.random);
    // The display gets a function instead of a status, so it can ask for the present values
    // whenever it needs them.
    fighter.overhead.make([this, seat] { return status(seat); });
    listen(mobile(seat)->hit, [this, seat](const Hit&) { _fighters[seat].hit_at = now(); });
  }
  // Gives the saved places and tilts real values for frames drawn before the first tick.
  remember_places();
  prepare_partners();
  keep_names_apart();
}

// The partner wears the same outfit as the seat's first mobile. Where no mobile has a partner, the
// list is empty. The constructor doesn't wait for this task.
Task Fighters::prepare_partners() {
  std::vector<PilotAvatarComposer::Seat> partners;
  for (const Seat seat : ALL_SEATS)
    if (mobile(seat) && mobile(seat)->tag_partner())
      partners.push_back({mobile(seat)->tag_partner()->mobile, worn(seat), PilotAvatarComposer::BATTLE});
  co_await _services.avatars.prepare(std::move(partners));
}

void Fighters::remember_places() {
  for (const Seat seat : ALL_SEATS)
    if (const VehicleBase* vehicle = mobile(seat)) {
      Fighter& fighter = _fighters[seat];
      fighter.before = vehicle->place();
      fighter.tilt_before = vehicle->chassis().tilt();
      fighter.lag_before = fighter.lag;
      // Takes the lag away in equal steps: with 5 ticks to go, a lag of 10 becomes 8, 6, 4, 2 and
      // 0. The count is lowered after its use, so the last factor is exactly 0.
      fighter.lag = fighter.catches_up_in > 0 ? fighter.lag * (1 - 1.0 / fighter.catches_up_in--) : Lag();
    }
}

void Fighters::glide(Seat seat, Vec way, double turned) {
  if (way.length() > JUMPS) return;
  Fighter& fighter = _fighters[seat];
  // The saved place moves along, so that place() doesn't glide over the same way a second time;
  // the lag takes the move back. For a mobile moved from 100 to 110, `before` rises by 10 and the
  // lag falls by 10, so at first it's still drawn where it was. A move that comes during the
  // catching up adds to the lag that's left and restarts the count.
  fighter.before += way;
  fighter.tilt_before += turned;
  for (Lag* lag : {&fighter.lag, &fighter.lag_before}) *lag = *lag + Lag{way, turned} * -1;
  fighter.catches_up_in = CATCHES_UP;
}

Fighters::Lag Fighters::lag(Seat seat) const {
  const double part = _services.stage.between_steps();
  return _fighters[seat].lag_before * (1 - part) + _fighters[seat].lag * part;
}

std::optional<Vec> Fighters::place(Seat seat) const {
  const VehicleBase* it = mobile(seat);
  const std::optional<EliminationReason> ended = _match.combatants[seat].ended;
  // A mobile that was eliminated stays visible, unless the reason means that it left.
  if (!it || it->has_left_the_world() || (ended && has_left(*ended))) return {};
  const Vec before = _fighters[seat].before, way = it->place() - before;
  // A mobile set down elsewhere appears there at once; mixing would draw it racing across the
  // field.
  if (way.length() > JUMPS) return it->place();
  return before + way * _services.stage.between_steps() + lag(seat).way;
}

// Uses the place and tilt of the tick, not the smoothed ones of the drawing. The seat must have a
// mobile.
Vec Fighters::muzzle(Seat seat) const {
  const VehicleBase& it = *mobile(seat);
  return it.place() + _fighters[seat].look.get()->muzzle().turned(it.chassis().tilt());
}

SharedImage Fighters::portrait(Seat seat) const {
  // A copy, so that taking off the back piece doesn't change the outfit in the match's setup.
  AvatarLoadout outfit = worn(seat);
  outfit.back = "back_none";
  return _services.avatars.get_composed_pilot_preview_texture(outfit);
}

void Fighters::burst(Seat seat) {
  pass_by(_bursts, {seat, _fighters[seat].before, now()}, FLUNG + 1);
}

void Fighters::say(Seat seat, const std::string& text) {
  if (OverheadDisplay* overhead = _fighters[seat].overhead.get()) overhead->say(text);
}

void Fighters::cheer(Seat seat) {
  if (MobileLook* look = _fighters[seat].look.get()) look->cheer();
}

void Fighters::celebrate(Seat seat) {
  // Dead mobiles are passed over silently, so rejoice() can go on calling this without a check of
  // its own.
  if (!mobile(seat) || !mobile(seat)->is_alive()) return;
  cheer(seat);
  _fighters[seat].look.get()->make_face(PilotExpressionState::VICTORY, CELEBRATES);
}

// A steep needle, and the angle beside its tip, would lie behind the sign above the mobile on turn.
double Fighters::room_for_needle(Seat seat) const {
  constexpr double FOOT_OF_SIGN = 123, APART = 12, BEGINS = 85, NEEDS_ALL = 55;
  const bool aims = _match.rules.is_turn_of(seat) && !_match.flow.is_shot_open() &&
                    _match.combatants[seat].is_steered_here();
  if (!aims) return 0;
  // The tip is measured from the mobile, with y negative above it.
  const Vec tip = AimSight::needle_tip(*mobile(seat));
  // The room grows as the needle gets steeper: none from 85 to the side, all within 55. A tip at
  // (70, -131) gives a part of 0.5 and 12 + 131 - 123 = 20, so the sign rises by 10.
  const double part = straight((BEGINS - std::abs(tip.x)) / (BEGINS - NEEDS_ALL));
  return part * std::max(0.0, APART - tip.y - FOOT_OF_SIGN);
}

Task Fighters::keep_names_apart() {
  for (;;) {
    const Seconds passed = co_await next_frame();
    // Rebuilt each frame in the order of the seats. A name gives way only to those placed before
    // it, so the first seat's name stays where it is.
    _names.clear();
    for (const Seat seat : ALL_SEATS) {
      const VehicleBase* vehicle = mobile(seat);
      if (!vehicle || !vehicle->is_alive()) continue;
      const MobileStatus shown = status(seat);
      const Vec size = name_size(_services.stage, shown) * _camera.writing() + BETWEEN_NAMES;
      const Rect name = {
          vehicle->place().x - size.x / 2, vehicle->place().y + name_below(shown), size.x, size.y};
      _names.push_back(free_place(name, _names));
      float& lowered = _fighters[seat].name_lowered;
      // `_names` holds the final place at once, while the drawn name closes a share of the gap
      // each frame: 15% at 60 frames a second. The limit of 1 keeps a long frame from
      // overshooting.
      lowered = float(mix(lowered, _names.back().y - name.y, std::min(1.0, MAKES_WAY * passed)));
      float& raised = _fighters[seat].sign_raised;
      raised = float(mix(raised, room_for_needle(seat), std::min(1.0, MAKES_WAY * passed)));
    }
  }
}

void Fighters::triumph(Seat seat) {
  // The flag is set as it's read, so a second call doesn't start a second endless task.
  if (!std::exchange(_fighters[seat].has_won, true)) rejoice(seat);
}

Task Fighters::rejoice(Seat seat) {
  // The wait stands in the loop's last clause, so the first celebration comes at once.
  for (;; co_await seconds(CHEERS_AGAIN, REAL)) celebrate(seat);
}

// One shower for one colour; fighter() starts one for each in CONFETTI. They shoot upwards, are
// pulled down again, and fade out through the last colour.
static Part confetti(Colour colour) {
  return part(
      Particles{
          .amount = 22,
          .life = 2.2,
          .area = {150, 10},
          .pull = {0, 330},
          .direction = -PI / 2,
          .spread = 0.5,
          .spin = 9,
          .speed = {260, 480},
          .size = {8, 14},
          .colours = {colour, colour, colour.faded(0)}},
      {.at = {0, -30}, .lay = POINT, .order = 30});
}

MobileStatus Fighters::status(Seat seat) const {
  const VehicleBase& it = *mobile(seat);
  const Hull& hull = it.hull();
  return {
      .name = _match.combatants[seat].name,
      .delay = it.delay(),
      .health = float(hull.health()),
      .most_health = float(hull.max_health()),
      .shield = float(hull.shield_hp()),
      .most_shield = float(hull.max_shield()),
      .team = TEAM_COLOURS[size_t(it.team())],
      .is_own = _own == seat,
      .has_turn = _match.rules.is_turn_of(seat),
      .wrecked = it.is_defeated_wreck(),
      .slope = float(it.chassis().tilt()),
      .lowered = _fighters[seat].name_lowered,
      .raised = _fighters[seat].sign_raised,
      .writing = float(_camera.writing()),
      .room_above = float(it.place().y - _camera.free_top()),
      .room_right = float(_camera.free_right() - it.place().x),
      .room_left = [this, &it] {
        // Without a board, one far to the left stands in for it, which leaves over 10000 of room
        // at any x above 0.
        const Rect board = _board ? _board() : Rect(-1e4, 0, 0, 0);
        return it.place().x - board.x - board.w;
      }};
}

Part Fighters::fighter(Seat seat) const {
  const Fighter& fighter = _fighters[seat];
  const std::optional<Vec> at = place(seat);
  if (!at) return {};
  const VehicleBase& vehicle = *mobile(seat);
  const double tilt =
      mix(fighter.tilt_before, vehicle.chassis().tilt(), _services.stage.between_steps()) + lag(seat).turned;
  const bool is_hit = now() - fighter.hit_at < BLAST;
  // Wrecks lie behind the others, and the mobile on turn in front. A recent hit adds the same
  // amount to each, so this order holds among mobiles that were hit together.
  const int order = vehicle.is_defeated_wreck() ? 1 : _match.rules.current_player() == seat ? 3 : 2;
  // Only the look turns with the ground. The signs and the confetti are its siblings, so they stay
  // upright on a slope.
  return part(
      {.at = *at, .lay = POINT},
      part({.lay = POINT, .order = order + (is_hit ? ABOVE_BLAST : 0), .turn = tilt}, fighter.look),
      part({.lay = POINT, .order = is_hit ? NAME_ABOVE_BLAST : 0}, fighter.overhead),
      fighter.has_won ? part({.lay = POINT}, each(CONFETTI, confetti)) : Part());
}

Part Fighters::flung_hull(const Burst& it) const {
  const Seconds age = now() - it.since;
  if (age > FLUNG + 1) return {};
  const double side = int(it.seat) % 2 ? 1 : -1;
  // Thrown up and pulled back: it's highest after 500 / 1080 = 0.46 s, about 116 up, and nearly
  // back at its height when FLUNG is over. Odd seats drift to the right, even ones to the left.
  const Vec at = it.at + MIDDLE + Vec(side * DRIFTS * age, (FALLS / 2 * age - RISES) * age);
  // From here on no more smoke is asked for, but the part stays for another second, so that puffs
  // with a life of 0.7 s can fade.
  const bool flies = age < FLUNG;
  // The hull is opaque until 0.75 s and then fades: at 0.85 s its alpha is 0.5.
  return part(
      {.at = at, .lay = POINT, .order = 46},
      who(it.since),
      part(
          Particles{
              .amount = flies ? 26 : 0,
              .life = 0.7,
              .pull = {0, -80},
              .spread = PI,
              .speed = {5, 40},
              .size = {14, 38},
              .colours = {{0xffb648, 0.9}, {0x4a3f4c, 0.7}, {0x2b2730, 0.0}},
              .picture = puff()},
          {}),
      part(
          {.lay = POINT,
           .visible = flies,
           .turn = side * TUMBLES * age,
           .alpha = 1 - straight((age - FLUNG + GOES) / GOES)},
          part({.at = MIDDLE * -1, .lay = POINT}, _fighters[it.seat].look.get()->burnt_hull())));
}

Part Fighters::picture() {
  return part(
      {.lay = POINT},
      each(SEATS, [this](int seat) { return fighter(Seat(seat)); }),
      each(_bursts, [this](const Burst& it) { return flung_hull(it); }));
}
