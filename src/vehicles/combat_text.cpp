/*
 * Gathers hits into one number for each seat and keeps short-lived words, then draws both from the
 * time that has passed since they began. Places are chosen when something is added, so that it
 * doesn't cover what is already there; pills are moved once more whenever they are drawn, because
 * the view and the covered area may change. Entries past their time are hidden by the drawing and
 * removed only when the next hit or word comes in. Distances are multiplied by _writing(), as the
 * texts are.
 */
#include "vehicles/combat_text.h"

#include "world/rules/island_shape.h"

namespace {

constexpr Seconds JOINS = 1.45;  // a hit within it joins the number on screen
constexpr Seconds TOLD = 1.1, ANNOUNCED = 1.2;
constexpr float PILL_HEIGHT = 30, SAME_PLACE = 150;
constexpr double HALF_A_TEXT = 90, RISES = 45;
constexpr Vec NUMBER = {130, 150};  // what one covers while it rises
constexpr Colour HULL = 0xff3b30, STRONG = 0xffd60a, SHIELD = 0x22d3ee;

Text lettering(std::string text, double size, Colour colour, double outline) {
  return {
      .text = std::move(text),
      .size = size,
      .colour = colour,
      .outline = outline,
      .outline_colour = {0x0a0a12, 0.98},
      .shadow = {{BLACK, 0.85}, {0, size / 14}}};
}

// Keeps a small loss from being shown as zero: 0.3 gives 1, 12.4 gives 12.
int at_least_one(double amount) {
  return int(std::max(1l, std::lround(amount)));
}

}  // namespace

void CombatText::add_hit(Seat seat, Vec at, const Hit& hit, bool is_strong) {
  if (hit.shown <= 0) return;
  // Old salvos must go before the search, or a late hit would add to a finished number. It also
  // leaves beside_others only those that can still grow.
  std::erase_if(_salvos, [&](const Salvo& salvo) { return now() - salvo.last_hit > JOINS; });
  auto salvo = std::ranges::find(_salvos, seat, &Salvo::seat);
  if (salvo == _salvos.end()) salvo = _salvos.insert(salvo, {.seat = seat});
  salvo->hits += 1;
  salvo->damage += hit.shown;
  // Shield losses are rounded hit by hit, while damage is summed exactly and rounded when drawn:
  // two hits of 10.4 add 20 here, but 21 to the damage.
  salvo->shield += hit.shield_lost > 0 ? at_least_one(hit.shield_lost) : 0;
  salvo->is_strong |= is_strong;
  // Starts as true, so a single hit that reaches the hull turns it off for the whole salvo.
  salvo->is_shield_only &= hit.is_shield_only();
  salvo->at = beside_others(seat, at);
  salvo->last_hit = now();
}

// Mobiles that stand side by side are often hit by one shot. Their numbers don't cover each other.
Vec CombatText::beside_others(Seat seat, Vec at) const {
  // The height is halved: at a writing of 1, numbers count as covering each other within 129
  // across and 75 down. The 1 taken off the width keeps rounding from finding a number again that
  // has just been cleared by exactly 130.
  const Vec apart = Vec(NUMBER.x, NUMBER.y / 2) * _writing();
  const auto covers = [&](const Salvo& salvo) {
    return salvo.seat != seat && std::abs(salvo.at.x - at.x) < apart.x - 1 &&
           std::abs(salvo.at.y - at.y) < apart.y;
  };
  float way = 0;
  // The side is chosen once, at the first number in the way, so the place can't bounce between two
  // neighbours. With others at 500 and 700, a hit at 520 goes to 630, is still too near 700, and
  // ends at 830. Each step leads further the same way, so the loop ends.
  for (auto it = _salvos.begin(); (it = std::ranges::find_if(_salvos, covers)) != _salvos.end();) {
    if (way == 0) way = at.x < it->at.x ? -apart.x : apart.x;
    at.x = it->at.x + way;
  }
  return at;
}

void CombatText::tell(const std::string& text, Vec at, Colour colour, double size) {
  // The same text said again nearby replaces the earlier one instead of lying over it. The new
  // entry goes in last, and the callers rely on that when they change _words.back().
  std::erase_if(_words, [&](const Words& words) {
    return now() - words.since > ANNOUNCED ||
           (words.text.text == text && (words.at - at).length() < SAME_PLACE);
  });
  _words.push_back({lettering(text, size, colour, 6), at, now()});
}

Vec CombatText::beside_covered(Vec at) const {
  const Rect covered = _covered ? _covered() : Rect();
  // A text is centred on its place, so half its width is added to clear the edge. Below, 60 more
  // are kept free: the 45 that a pill rises and half its height. With a board from 100 to 300
  // across and 0 to 80 down, (250, 120) moves to (390, 120).
  const double end = covered.x + covered.w + HALF_A_TEXT * _writing();
  const bool is_below = at.x >= covered.x && at.x < end && at.y >= covered.y &&
                        at.y < covered.y + covered.h + (RISES + PILL_HEIGHT / 2) * _writing();
  return is_below ? Vec(end, at.y) : at;
}

void CombatText::announce(const std::string& text, Vec at, Colour colour) {
  at = beside_covered(at);
  // The place is corrected as the loop goes, so pills stack: with recent ones at 200 and 230, a
  // third meant for 200 goes to 230 and then to 260. The same text is passed over because tell()
  // will replace it.
  for (const Words& words : _words) {  // what has just been said there stays readable
    const Vec apart = words.at - at;
    const bool is_new = now() - words.since < 0.5 && words.text.text != text;
    if (words.has_pill && is_new && std::abs(apart.x) < 140 * _writing() &&
        std::abs(apart.y) < PILL_HEIGHT * _writing())
      at.y = float(words.at.y + PILL_HEIGHT * _writing());
  }
  tell(text, at, colour, 15);
  _words.back().text.outline = 4;
  _words.back().has_pill = true;
}

// On the side where the island goes on, and the glass with it.
void CombatText::announce_beside(const std::string& text, Vec mobile, Colour colour) {
  constexpr Vec BEGINS = {72, 30};
  const bool is_right = mobile.x < ARENA_CENTER_X;
  announce(text, mobile + BEGINS * Vec(is_right ? 1 : -1, 1) * _writing(), colour);
  // The pill grows away from the mobile, whatever the length of its text.
  _words.back().across = is_right ? BEGIN : END;
}

void CombatText::call_out(const std::string& text, Vec from, Colour colour) {
  std::erase_if(_words, &Words::is_called_out);  // they may be held in the same place
  announce(text, from, colour);
  _words.back().is_called_out = true;
}

Vec CombatText::in_sight(Vec at) const {
  const Rect seen = _seen ? _seen() : Rect();
  const Vec half = Vec(HALF_A_TEXT, PILL_HEIGHT / 2) * _writing();
  // A view smaller than one text leaves no valid range, and std::clamp needs its lower bound not
  // to exceed the upper.
  if (seen.w < 2 * half.x || seen.h < 2 * half.y) return at;
  return {
      std::clamp(at.x, seen.x + half.x, seen.x + seen.w - half.x),
      std::clamp(at.y, seen.y + half.y, seen.y + seen.h - half.y)};
}

// A hit may call something out at once, and that be held where its number rises.
Vec CombatText::beside_numbers(Vec at) const {
  for (const Salvo& salvo : _salvos) {
    // Measured in unscaled units, like the limits below. A pill is in the way from 150 above the
    // number's place to 15 below, and within 155 to either side; it is then put 155 towards the
    // middle of the arena.
    const Vec apart = (at - salvo.at) * (1 / _writing());
    const double reach = HALF_A_TEXT + NUMBER.x / 2;
    if (now() - salvo.last_hit < JOINS && std::abs(apart.x) < reach && apart.y < PILL_HEIGHT / 2 &&
        apart.y > -NUMBER.y)
      at.x = float(salvo.at.x + (salvo.at.x < ARENA_CENTER_X ? reach : -reach) * _writing());
  }
  return at;
}

Part CombatText::picture() {
  return part(
      {.lay = POINT},
      each(_words, [this](const Words& words) { return words.has_pill ? pill(words) : risen(words); }),
      each(_salvos, [this](const Salvo& salvo) { return number(salvo); }));
}

Part CombatText::risen(const Words& words) const {
  // The word rises 28 in the first 0.65 seconds and 22 more while it fades for 0.45, which
  // together make up TOLD.
  const Seconds age = now() - words.since, late = (age - 0.65) / 0.45;
  const Vec up = {0, 28 * quad_out(age / 0.65) + 22 * straight(late)};
  return part(
      words.text,
      {.at = words.at - up * _writing(),
       .visible = age < TOLD,
       .order = 80,
       .alpha = 1 - quad_in(late),
       .scale = _writing()});
}

Part CombatText::pill(const Words& words) const {
  const double age = (now() - words.since) / ANNOUNCED;
  const Colour colour = words.text.colour;
  const Vec at = words.at - Vec(0, RISES * quad_out(age)) * _writing();
  // Scaling starts from the edge that is tied to the place, so a larger writing doesn't push the
  // pill over the mobile.
  const double begins = words.across == BEGIN ? 0 : words.across == END ? 1 : 0.5;
  // The order matters for what is called out: it rises, is brought into view, and then gives way
  // to the numbers. Keeping clear of the covered area comes last and so outweighs the others.
  return part(
      Box{.fill = {0x050a17, 0.9},
          .corners = 8,
          .border = 1,
          .border_colour = {colour, 0.92},
          .shadow = {{BLACK, 0.72}, {0, 2}, 3}},
      {.at = beside_covered(words.is_called_out ? beside_numbers(in_sight(at)) : at),
       .across = words.across,
       .inside = {10, 4, 10, 4},
       .visible = age < 1,
       .order = 50,
       .alpha = 1 - quad_in(age),
       .scale = _writing(),
       .pivot = {begins, 0.5}},
      words.text);
}

Part CombatText::number(const Salvo& salvo) const {
  // It lasts 0.95 + 0.6 = 1.55 seconds, a little longer than JOINS, so a hit that joins finds its
  // number still on screen.
  const Seconds age = now() - salvo.last_hit, late = (age - 0.95) / 0.6;
  const Vec up = {0, 24 * quad_out(age / 0.95) + 28 * straight(late)};
  const int total = at_least_one(salvo.damage);
  // A salvo that took only shield is coloured as such even when it was strong. Its separate shield
  // line is left out below, as the total already tells it.
  const Colour colour = salvo.is_shield_only ? SHIELD : salvo.is_strong ? STRONG : HULL;
  return part(
      {.at = salvo.at - up * _writing(),
       .down = END,
       .lay = COLUMN,
       .visible = late < 1,
       .order = 120,
       .alpha = 1 - quad_in(late),
       .scale = mix(salvo.hits > 1 ? 1.32 : 1.22, 1, back_out(age / 0.16)) * _writing(),
       .pivot = {0.5, 1}},
      lettering(format_text("-{}", total), salvo.is_strong || total >= 400 ? 42 : 38, colour, 8),
      part(lettering(format_text("{} HITS!", salvo.hits), 20, STRONG, 6), {.visible = salvo.hits > 1}),
      part(
          lettering(format_text("🛡️ -{}", salvo.shield), 16, SHIELD, 5),
          {.visible = salvo.shield > 0 && !salvo.is_shield_only}));
}
