/*
 * Paints a plate with the health, shield and bonuses of one mobile. The side it's on picks the
 * colours and then one of two layouts; the rival's leaves out the fuel and the highest health.
 * Both layouts take their widths from the painter's size, while the heights are fixed numbers.
 */
#include "battle/hud/status_card.h"

#include "kit/captions.h"
#include "kit/icons.h"
#include "kit/ornaments.h"
#include "kit/rank_badges.h"

namespace {

constexpr Colour HEALTH = 0x2ee87c, SHIELD = 0x38bdf8, FUEL = 0xf0a020, RIVAL = 0xff4c5e;

void gauge(Painter p, Rect room, double part, Colour colour, int parts, const std::string& text = "") {
  p.draw(Gauge{.part = part, .colour = colour, .parts = parts}, room);
  if (!text.empty()) p.draw(caption(text, 13), room);
}

// 0.3 points read as 1, so a mobile with a trace of health isn't shown with 0.
int shown(double points) {  // at least 1, unless there's really nothing left
  return points > 0 ? std::max(1, int(std::lround(points))) : 0;
}

}  // namespace

void StatusCard::paint(Painter p) const {
  const Colour rim = is_rival ? RIVAL : Colour(0x2edaff);
  p.draw(Plate{
      .rim = rim, .body = is_rival ? 0x33101c : 0x14264a, .border = rim.mixed(BLACK, 0.4), .radius = 12});
  is_rival ? rival(p) : own(p);
}

void StatusCard::own(Painter p) const {
  // The shield's bar takes 62% of what the margins and the gap leave, the fuel's the rest. At a
  // width of 220 that's 124 and 76: the fuel begins at 136 and ends at 212, again 8 from the edge.
  const float width = p.size().x, shield_width = std::round((width - 20) * 0.62f);
  p.draw(RankBadgeHelper::get_rank_medallion_texture(level), {6, 5, 36, 36});
  const std::string whole = mobile.empty() ? name : name + " • " + mobile;
  p.draw(yielding(caption_from_left(whole, 15)), {45, 5, width - 52, 19});
  p.draw(
      caption_from_left(format_text("ATQ {:+}% DEF {:+}%", attack, defense), 13, 0xa9c8f0),
      {45, 24, width - 52, 16});
  // The highest health is a divisor here and in the rival's layout, so it has to be above 0.
  gauge(
      p,
      {8, 44, width - 16, 20},
      health / max_health,
      HEALTH,
      5,
      format_text("{} / {} HP", shown(health), shown(max_health)));
  // A mobile without a shield has a highest value of 0, which mustn't become a divisor.
  gauge(
      p,
      {8, 67, shield_width, 16},
      max_shield > 0 ? shield / max_shield : 0,
      SHIELD,
      1,
      format_text("ESC {}", shown(shield)));
  gauge(p, {12 + shield_width, 67, width - 20 - shield_width, 16}, fuel, FUEL, 1, "MOV");
  // The icons come after the bars because they lie on their left ends.
  p.draw(Icon{Icon::SHIELD, SHIELD}, {7, 66, 18, 18});
  p.draw(Icon{Icon::FUEL}, {10 + shield_width, 66, 18, 18});
}

void StatusCard::rival(Painter p) const {
  const float width = p.size().x;
  p.draw(RankBadgeHelper::get_rank_medallion_texture(level), {5, 6, 28, 28});
  p.draw(caption("ALVO RIVAL", 13, 0xffb3bd), {32, 4, width - 37, 15});
  p.draw(yielding(caption(name, 13)), {32, 19, width - 37, 16});
  gauge(p, {6, 38, width - 12, 20}, health / max_health, RIVAL, 4, format_text("{} HP", shown(health)));
  if (max_shield > 0 && shield > 0) gauge(p, {6, 61, width - 12, 5}, shield / max_shield, SHIELD, 1);
  p.draw(
      caption(format_text("Esc:{} {:+}%/{:+}%", shown(shield), attack, defense), 13, 0xf3c6cc),
      {4, 67, width - 8, 17});
}
