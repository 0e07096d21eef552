// What a battle's glass tells.
#include "battle/hud/battle_hud.h"
#include "battle/hud/status_card.h"
#include "battle/hud/top_bar.h"
#include "kit/captions.h"
#include "kit/teams.h"

namespace {

// Seconds. The wind's pulse and the special's light are measured from the moments kept in
// _pulsed_at and _special_at.
constexpr Seconds PULSE = 0.85, SPECIAL_LIGHT = 0.32;
// Counted from _banner_at: it grows for 0.18 s, stands until 2.08 s, and fades for the remaining
// 0.45 s.
constexpr Seconds BANNER_COMES = 0.18, BANNER_FADES_AT = 2.08, BANNER_ENDS = 2.53;
constexpr Seconds BONUS_FADES_AT = 2.5;

struct BonusLine {  // at the glass's edge, with a dark box, so that it can be read before any sky
  std::string text;
  Colour colour;
  void paint(Painter p) const {
    const Vec size = p.size();
    const Text line = yielding(caption(text, 13, colour.mixed(WHITE, 0.25)));
    // The box is as wide as its words and sits at the right edge. A text of 100 gets a box of 114,
    // and the words get 104 of it, 5 from either side. A longer text stops at the part's width,
    // and has to yield.
    const float width = std::min(size.x, p.measure(line).x + 14);
    p.draw(Box{.fill = {0x0a1228, 0.66}, .corners = 7}, {size.x - width, 0, width, size.y});
    p.draw(line, {size.x - width + 5, 0, width - 10, size.y - 1});
  }
  // Asks for height alone. The width comes from the column, and paint() uses as much of it as it
  // needs.
  Vec least(Painter) const { return {0, 20}; }
};

struct BannerLook {
  void paint(Painter p) const {
    p.draw(Plate{.rim = 0xfde047, .body = 0x14203f, .border = 0xb8860b, .radius = 14});
  }
};

}  // namespace

Part BattleHud::top_bar(const HudPlaces& places) const {
  // With no current player, the own seat stands in, so the sign and the order have someone to
  // name.
  const Seat active = _match.rules.current_player().value_or(_own);
  const CombatantState& combatant = _match.combatants[active];
  const WeatherPhase phase = _match.weather.get_current_phase();
  const int thor = _match.cannon.thor_level();
  const Team team = mobile(_own).team();
  // One's own team goes to the left whatever its colour, as the calls below pass team and then
  // other(team). In the SCORE mode the number is the lives left to the team, otherwise its living
  // players.
  const auto wing = [&](Team of, Rect room) {
    const bool by_lives = _match.setup.mode == MatchRuleMode::SCORE;
    const int count = by_lives ? _match.rules.score_lives(of) : living(of);
    return part(Wing{count, TEAM_COLOURS[size_t(of)], of == team}, at(room));
  };
  // The active player is put first by hand and skipped in the ranking, so that the seat doesn't
  // appear twice.
  TurnOrder order;
  const auto add = [&](Seat seat) {
    order.all.push_back({_match.combatants[seat].number, _names[seat], mobile(seat).delay()});
  };
  add(active);
  for (const DelayRankingEntry& it : _match.rules.get_delay_ranking())
    if (it.seat != active) add(it.seat);
  // The turn sign's last value is how much of its right side the weather lies on: for a sign 238
  // wide whose weather starts at 107, it is 131. The weather is added after the sign and so lies
  // above it.
  return part(
      {},
      part(
          TurnSign{
              combatant.is_steered_here() ? "▶ SEU TURNO!" : "▶ " + upper_case(_names[active]),
              combatant.is_steered_here(),
              places.turn.x + places.turn.w - places.weather.x},
          at(places.turn)),
      part(
          WeatherSign{
              _around.satellite(),
              phase == WeatherPhase::THOR && thor > 1 ? format_text("Thor Lv.{}", thor)
                                                      : info(phase).short_name,
              info(phase).color},
          at(places.weather)),
      wing(team, places.allies),
      wing(other(team), places.enemies),
      wind(places),
      part(order, at(places.order)),
      part(
          Gains{
              _around.bonuses ? _around.bonuses->match_gold() : 0,
              _around.bonuses ? _around.bonuses->match_gp() : 0},
          at(places.gains)));
}

Part BattleHud::wind(const HudPlaces& places) const {
  const WindClimate climate = wind_climate(_match.weather.get_current_phase());
  const Vec wind = _match.field.effective_wind();
  const int value = compute_display_wind_value(wind, _match.rules.wind().max_wind());
  // Runs from 0 to 1 within PULSE seconds of _pulsed_at. From 1 on, the dial is given 0, which is
  // no pulse.
  const double pulse = (now() - _pulsed_at) / PULSE;
  // One frame for both plaques and the gap between them, where the dial goes. It is 2 higher at
  // the top and at the foot, which makes it as tall as the teams' signs beside it.
  const Rect frame = {
      places.wind.x, places.wind.y - 2, places.time.x + places.time.w - places.wind.x, places.wind.h + 4};
  const bool changes = climate != WindClimate::CALM;
  // The time is rounded up, so 0.2 s left still reads 1, and 0 appears when the turn's time is
  // over. The dial comes last because it covers the middle of the frame. In calm weather its age
  // stays at 0 instead of following the clock.
  return part(
      {},
      part(
          WindAndTime{value, climate, int(std::ceil(_match.rules.turn_time_left())), places.wind.w},
          at(frame)),
      changes ? part(ClimateTag{climate}, at({frame.x + 8, frame.y + 41, 54, 20})) : Part(),
      part(
          WindDial{
              .angle = _wind_angle,
              .blows = value > 0,
              .climate = climate,
              .calm_angle = Vec(-wind.x, wind.y).angle(),
              .age = changes ? now() : 0,
              .pulse = pulse < 1 ? pulse : 0},
          at(places.dial)));
}

Part BattleHud::boards(const HudPlaces& places) const {
  // The local name hides the method of the same name, so the call needs this->.
  const TurnPreview preview = this->preview();
  // How much the layout enlarged the board: 1.15 or 1. The board is laid out at its plain WIDTH
  // and the height is divided by the same number, so that scaling it up fills places.delays
  // exactly. Change one of the two and the board no longer fits its place.
  const float larger = places.delays.w / TurnBoard::WIDTH;
  TurnBoard board = {.preview = preview.text, .is_double_turn = preview.is_double_turn};
  for (const Seat seat : in_order())
    board.rows.push_back(
        {.name = _names[seat],
         .mobile = mobile(seat).mobile(),
         .team = TEAM_COLOURS[size_t(mobile(seat).team())],
         .delay = delay_now(seat),
         .has_turn = _match.rules.current_player() == seat,
         .is_own = seat == _own});
  return part(
      {},
      part(
          std::move(board),
          at({places.delays.x, places.delays.y, TurnBoard::WIDTH, places.delays.h / larger},
             {.scale = larger, .pivot = 0})),
      part(at(places.bonuses, {.lay = COLUMN, .gap = 2}), each(_bonuses, [this](const Bonus& it) {
             // A line that stays is fully visible at any age. For the others the fraction is below
             // 0 until 2.5 s and reaches 1 at BONUS_ENDS, when the line is hidden too. The moment
             // and the text together tell the lines apart.
             const Seconds age = now() - it.since;
             return part(
                 BonusLine{it.text, it.colour},
                 {.visible = it.stays || age < BONUS_ENDS,
                  .alpha =
                      it.stays ? 1 : 1 - straight((age - BONUS_FADES_AT) / (BONUS_ENDS - BONUS_FADES_AT))},
                 who(it.since, it.text));
           })));
}

Part BattleHud::status(Rect room, Seat seat) const {
  const VehicleBase& it = mobile(seat);
  // Attack and defence come from what the seat wears in the match's setup, while health, shield
  // and fuel are read from the live mobile.
  const LoadoutStats worn = Cosmetics::calculate_loadout_stats(_match.setup.seats[seat].avatar_loadout);
  // The card has room for the first word. Without a space, find() gives npos and substr() takes
  // the whole name.
  const std::string name = it.mobile()->name;
  const bool is_rival = seat == _rival;
  return part(
      StatusCard{
          .name = _names[seat],
          .mobile = is_rival ? "" : name.substr(0, name.find(' ')),
          .level = _match.combatants[seat].level,
          .health = it.hull().health(),
          .max_health = it.hull().max_health(),
          .shield = it.hull().shield_hp(),
          .max_shield = it.hull().max_shield(),
          .fuel = it.fuel() / it.mobile()->fuel,
          .attack = worn.attack_pct,
          .defense = worn.defense_pct,
          .is_rival = is_rival},
      at(room));
}

Part BattleHud::banner(const HudPlaces& places) const {
  const Seconds age = now() - _banner_at;
  // Nothing is built once the time is over or while a cut-in is shown. The clock runs on during a
  // cut-in, so a banner may return for what is left of its time, or not at all.
  if (age >= BANNER_ENDS || _around.is_cut_in()) return {};
  // The place is as wide as the glass and starts half that width left of banners.x, so the centred
  // banner follows the dial even where a notch has moved it from the glass's middle. Its height
  // comes from _around, not from the layout.
  return part(
      BannerLook{},
      {.at = {places.banners.x - size().x / 2, _around.below_banners()},
       .least = {0, 46},
       .across = CENTRE,
       .down = BEGIN,
       .inside = {22, 4, 22, 7},
       .alpha = 1 - straight((age - BANNER_FADES_AT) / (BANNER_ENDS - BANNER_FADES_AT)),
       .scale = mix(0.88, 1, back_out(age / BANNER_COMES))},
      caption(_banner, 18, 0xfde047));
}

Part BattleHud::special_light() const {
  const double part_of_it = (now() - _special_at) / SPECIAL_LIGHT;
  // Gone after 0.32 s. Until then it fades evenly from 0.22: halfway, at 0.16 s, the alpha is
  // 0.11.
  if (part_of_it >= 1) return {};
  return part(Box{.fill = 0xffb347}, {.alpha = 0.22 * (1 - part_of_it)});
}
