/*
 * Connects the match with the controls and displays on the glass. Input from the fire control and
 * the steering pad becomes commands for the own seat, while the match's signals update what the
 * picture shows, such as the rival, the last angles, the bonuses and the banner. A refused command
 * is reported with its reason through a signal. The order of turns is computed from the delays on
 * demand, and its length goes into the layout.
 */
#include "battle/hud/battle_hud.h"

#include "battle/hud/names.h"
#include "kit/pictures.h"

namespace {

constexpr double WIND_TURNS = 8;  // the dial's needle, by so many times what is left, a second
constexpr double SOME_WIND = 0.05;
constexpr size_t MOST_BONUSES = 4;

}  // namespace

// The list can name a picture twice, since seats of equal level share a medallion.
std::vector<std::string> BattleHud::pictures(const MatchSetup& setup) {
  std::vector<std::string> all = pictures_of_items();
  for (const std::string& picture :
       {COIN.path, FireControl::PICTURE, std::string("src/shaders/marching_dashes.glsl")})
    all.push_back(picture);
  for (const Seat seat : ALL_SEATS)
    if (setup.plays(seat)) all.push_back(Ranks::get_medallion_res_path(setup.seats[seat].level));
  for (const MobileId mobile : setup.mobiles()) all.push_back(TurnBoard::picture_of(mobile));
  return all;
}

// The setup must have a local seat. As _own is initialised after _fire, the fire control may ask
// for permission only once this constructor's members are ready.
BattleHud::BattleHud(const Schedule& schedule, Match& match, const BattleCamera& camera, Around around)
    : _match(match),
      _camera(camera),
      _around(std::move(around)),
      _fire(schedule, [this] { return _match.may_act(_own); }),
      _pad(schedule),
      _own(*match.setup.local_seat) {
  for (const Seat seat : ALL_SEATS) {
    _names[seat] = shown_name(match.combatants[seat]);
    _decks[seat] = match.combatants[seat].deck;
  }
  // Chooses a rival before the first turn is announced.
  begin_turn(_own);

  listen(_fire->began, [this] {
    looks_home(_own);
    _match.charge(_own, 0);
  });
  listen(_fire->charged, [this](double force) { _match.charge(_own, force); });
  // The angle is read when the shot goes off, not when the charge began.
  listen(_fire->fired, [this](double force) {
    _match.fire({.seat = _own, .angle = mobile(_own).get_real_shoot_angle(), .force = force});
  });
  listen(_fire->ended, [this] { _match.end_charge(_own); });
  listen(_fire->marked, [this] { looks_home(_own); });
  listen(_pad->turned, [this](double degrees) {
    looks_home(_own);
    _match.turn_cannon(_own, degrees);
  });
  listen(_pad->driven, [this](int way) {
    looks_home(_own);
    _match.drive(_own, way);
  });

  // The banner appears only if its text differs from the last one. In SOLO and TAG the text is
  // constant, so it comes once; lessons show none.
  listen(match.rules.turn_started, [this](Seat seat) {
    begin_turn(seat);
    if (_match.setup.is_lesson || mode_in_short() == _shown_mode) return;
    _shown_mode = mode_in_short();  // in SCORE it changes with each death
    show_shot_skill_banner(_shown_mode);
  });
  listen(match.rules.participant_eliminated, [this](Seat, EliminationReason) { find_rival(); });
  listen(match.flow.shot_fired, [this](const Volley& shot) { note_shot(shot); });
  listen(match.shots.team_attacked, [this](Seat shooter, Seat) {
    // Compared with this device's player rather than _own, which can be an ally who is steered
    // here.
    if (shooter != _match.setup.local_seat) return;
    const int penalty = CombatBonuses::TEAM_ATTACK_PENALTY;
    add_bonus(format_text("⚠️ Team Attack Penalty! -{} Gold", penalty), 0xff4444, true);
  });
  listen(match.ledger.damage_done, [this](const Ledger::Damage& it) {
    if (_match.field.are_opponents(it.victim, _own)) _rival = it.victim;  // to show the remaining health
  });
  if (_around.bonuses)
    listen(_around.bonuses->awarded, [this](const CombatBonuses::Award& it) {
      add_bonus(it.feed_text, it.colour);
      if (!it.banner_text.empty()) show_shot_skill_banner(it.banner_text);
    });
  follow_wind();
}

// What happens

void BattleHud::begin_turn(Seat seat) {
  // The own seat must be settled first, because both following steps look for its opponents. On a
  // turn that isn't steered here it stays as it was.
  if (_match.combatants[seat].is_steered_here()) _own = seat;
  if (_match.field.are_opponents(seat, _own)) _rival = seat;
  find_rival();
}

// Keeps a rival who is alive, as long as there is any.
void BattleHud::find_rival() {
  const auto may_be = [this](Seat it) {
    return _match.field.lives(it) && _match.field.are_opponents(it, _own);
  };
  // If no living opponent is left, the old rival stays, so the console still has a seat to show.
  if (may_be(_rival)) return;
  if (const auto it = std::ranges::find_if(ALL_SEATS, may_be); it != ALL_SEATS.end()) _rival = *it;
}

// The mode with its number of lives.
std::string BattleHud::mode_in_short() const {
  const Team own = mobile(_own).team();
  switch (_match.setup.mode) {
    case MatchRuleMode::SOLO:
      return "💀 MODO SOLO (1 VIDA)";
    case MatchRuleMode::TAG:
      return "🔄 MODO TAG (2 MOBILES / PILOTO)";
    case MatchRuleMode::SCORE:
      return format_text(
          "🏆 SCORE: ALIADOS {} ❤️ vs {} ❤️ INIMIGOS",
          _match.rules.score_lives(own),
          _match.rules.score_lives(other(own)));
  }
  return "";
}

// Facing and tilt can change after the shot, so the elevation is worked out and rounded now
// instead of being derived later from the cannon's angle.
void BattleHud::note_shot(const Volley& shot) {
  const VehicleBase& shooter = mobile(shot.shooter);
  _last_angles[shot.shooter] =
      int(std::lround(Aim::elevation(shot.cannon, shooter.aim().faces_right(), shooter.chassis().tilt())));
  if (shot.is_ss_special()) _special_at = now();
}

// The text is taken by value, because the caller's string may be gone by the time the cut-in ends.
Task BattleHud::show_banner_after_cut_in(std::string text) {
  while (_around.is_cut_in()) co_await next_frame();
  _banner = std::move(text);
  _banner_at = now();
}

void BattleHud::add_bonus(const std::string& text, Colour colour, bool stays) {
  // Expired bonuses are removed only when a new one arrives, so until then the list can hold some
  // that are over.
  std::erase_if(_bonuses, [&](const Bonus& it) { return !it.stays && now() - it.since > BONUS_ENDS; });
  _bonuses.push_back({text, colour, now(), stays});
  // One removal is enough, as one was added. It takes the oldest, even if that one is marked to
  // stay.
  if (_bonuses.size() > MOST_BONUSES) _bonuses.erase(_bonuses.begin());
}

Task BattleHud::follow_wind() {
  for (;;) {
    const Seconds passed = co_await next_frame();
    const Vec wind = _match.field.effective_wind();
    // In a near calm the direction means little, so the needle keeps its last angle.
    if (wind.length() <= SOME_WIND) continue;
    // The first wind is shown at once. Later the needle covers a share of what is left, about 0.13
    // in a frame of 1/60 second; the cap keeps a long frame from carrying it past the goal.
    const double part = _knows_wind ? std::min(1.0, WIND_TURNS * passed) : 1;
    // The remainder picks the shorter way round: from 350 to 10 degrees it turns by +20, not by
    // -340.
    _wind_angle += part * std::remainder(wind.angle() - _wind_angle, 2 * PI);
    _knows_wind = true;
  }
}

// Commands

void BattleHud::show_refusal(const Refusal& refusal) {
  // A refusal with an empty text still means refused, but nothing is told to the player.
  if (refusal && !refusal->empty()) refused(_own, *refusal);
}

void BattleHud::choose(WeaponType weapon) {
  show_refusal(_match.choose_weapon(_own, weapon));
}

void BattleHud::choose_next() {
  // Goes round the values 1, 2 and 3: from 3 it gives 1 + 3 % 3 = 1.
  choose(WeaponType(1 + int(mobile(_own).aim().weapon()) % 3));
}

void BattleHud::use(BattleItemId item) {
  show_refusal(_match.use_item(_own, item));
}

void BattleHud::swap_tag() {
  const Refusal refusal = _match.swap_tag(_own);
  show_refusal(refusal);
  if (!refusal) told(_own, "🔄 TAG SWAP! (+150 DLY)", 0x4ade80);
}

void BattleHud::toggle_fire_mode() {
  _fire->toggle_fire_mode();
  const bool drags = _fire->mode() == FireControl::DRAG;
  told(_own, drags ? "Modo DRAG (Arrastar e Soltar)" : "Modo SLICE (Carregar Barra)", 0x00e5ff);
}

bool BattleHud::may_charge() const {
  return _match.may_act(_own) || (_match.rules.is_paused() && _match.rules.is_turn_of(_own));
}

// The order of turns

int BattleHud::living(Team team) const {
  int count = 0;
  for (const Seat seat : ALL_SEATS) {
    if (!_match.combatants[seat].is_in_play() || mobile(seat).team() != team) continue;
    const auto& partner = mobile(seat).tag_partner();
    // A living tag partner counts as well, so a seat adds 0, 1 or 2.
    count += mobile(seat).is_alive() + (partner && partner->is_alive);
  }
  return count;
}

// The thinking time is added only until the shot is open, so this value grows while the player on
// turn hesitates.
int BattleHud::delay_now(Seat seat) const {
  const bool thinks = _match.rules.is_turn_of(seat) && !_match.flow.is_shot_open();
  return mobile(seat).delay() + (thinks ? _match.rules.get_turn_thinking_delay(seat) : 0);
}

std::vector<Seat> BattleHud::in_order() const {
  std::vector<Seat> seats;
  for (const DelayRankingEntry& it : _match.rules.get_delay_ranking()) {
    const auto& partner = mobile(it.seat).tag_partner();
    if (mobile(it.seat).is_alive() || (partner && partner->is_alive)) seats.push_back(it.seat);
  }
  // Sorted again because the time of the current turn is added here. Equal delays keep their
  // places from the ranking.
  std::ranges::stable_sort(seats, {}, [this](Seat seat) { return delay_now(seat); });
  return seats;
}

// Once a shot is fired, its cost is in the shooter's delay already.
TurnPreview BattleHud::preview() const {
  const Seat active = _match.rules.current_player().value_or(_own);
  const ShotFlow& flow = _match.flow;
  // The cost is booked if the active seat fired last and its shot is still open or the turn is
  // over.
  const bool is_booked = flow.shooter() == active && (flow.is_shot_open() || !_match.rules.is_turn_active());
  const Volley& shot = flow.last_volley();
  const int cost = is_booked ? flow.shot_cost(active, shot.weapon, shot.item) : _match.shot_cost(active);
  std::vector<int> others;
  for (const Seat seat : in_order())
    if (seat != active) others.push_back(delay_now(seat));
  // A booked cost is taken out again, or it would count twice. With a delay of 700 that includes
  // 200 for the shot, the preview gets 500 and 200, the same as before firing.
  return compute_post_shot_turn_preview(delay_now(active) - (is_booked ? cost : 0), cost, others);
}

HudPlaces BattleHud::places() const {
  return hud_places(size(), safe(), int(in_order().size()));
}

Part BattleHud::picture() {
  const HudPlaces places = this->places();
  return part(
      {},
      special_light(),
      top_bar(places),
      menu(places),
      boards(places),
      _pad->keys(places, _match.may_act(_own)),
      tag(places),
      weapon_keys(),
      console(places),
      banner(places));
}
