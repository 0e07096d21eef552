/*
 * Draws a single row of either list as a slab of cells. The cells have set widths, and one text in
 * each row, the name or the reason, takes what is left; that's how columns stay in line from row
 * to row. In the ranking, colours follow from the place and from whose row it is; among
 * punishments, from whether they are permanent.
 */
#include "social/ranking_rows.h"

#include "kit/icons.h"
#include "kit/pictures.h"
#include "kit/rank_badges.h"
#include "profile/seat_names.h"
#include "social/word_filter.h"

namespace {

struct Colours {
  // `row` and `badge` colour raised slabs, `cell` the sunken slots between them.
  Surface row, badge;
  Slot cell;
};
const Colours ORDINARY = {BLUE, NAVY, {0x0b1e42, 0x061229, 0x60a5fa}},
              OWN = {GREEN, GREEN, {0x06402f, 0x03241a, 0x6ee7b7}};
// In order of place: ranking rows find theirs at place - 1.
const Colours FIRST_THREE[] = {
    {GOLD, GOLD, {0x5c3006, 0x361a02, 0xfef08a}},
    {SILVER, SILVER, {0x1e293b, 0x0f172a, 0xcbd5e1}},
    {BRONZE, BRONZE, {0x4f1e09, 0x2d1004, 0xfdba74}}};

Colours colours_of(const RankingRow& row) {
  // Place 3 reads FIRST_THREE[2], bronze, and place 4 is ordinary. Places have to start at 1: a 0
  // would count as honoured and read before the array.
  const bool is_honoured = row.place <= int(std::size(FIRST_THREE));
  Colours look = is_honoured ? FIRST_THREE[row.place - 1] : ORDINARY;
  // The player's own row turns green but keeps a medal's badge: in place 2 the badge stays silver,
  // in place 7 it's green too.
  if (row.is_own) look = {OWN.row, is_honoured ? look.badge : OWN.badge, OWN.cell};
  return look;
}

std::string shown_name(const RankingRow& row) {
  const std::string name = sanitize_text(row.player.nickname);
  if (!row.is_own) return name;
  // "Ana" becomes "Ana (Você)". An own name that is empty gets words instead, and one that
  // is_nobodys_name() knows stays without the addition. Rows of others have returned above, even
  // with an empty name.
  return name.empty() ? "Você (Jogador Local)" : is_nobodys_name(name) ? name : name + " (Você)";
}

Part cell(const Slot& slot, double width, Part first, Part second = {}) {
  return part(
      slot,
      {.least = {width, 44}, .lay = ROW, .gap = 6, .inside = {10, 0, 10, 0}, .pack = CENTRE},
      std::move(first),
      std::move(second));
}

// A least width of 1 keeps a long text from widening its cell, which would put the columns out of
// line.
Part in_rest(Text text) {  // of its row, cut where that's too little
  return part(yielding(std::move(text)), {.least = {1, 0}, .share = 1});
}

}  // namespace

Part ranking_row(const RankingRow& row) {
  const Colours look = colours_of(row);
  const RankedPlayer& player = row.player;
  // The crown is in each row's badge and only made visible for place 1.
  return part(
      Slab{look.row},
      {.least = {0, 62}, .lay = ROW, .gap = 10, .inside = {10, 5, 12, 8}},
      who(row.place),
      part(
          Slab{look.badge, 10, 3},
          {.least = {92, 44}, .lay = ROW, .gap = 5, .inside = {4, 0, 4, 3}, .pack = CENTRE},
          part(Icon{Icon::CROWN}, {.least = 22, .visible = row.place == 1}),
          caption(format_text("#{}", row.place), 18, WHITE, look.badge.ink)),
      in_rest(caption_from_left(shown_name(row), 18, row.is_own ? Colour(0xfef08a) : WHITE)),
      cell(look.cell, 288, part({.share = 1}, RankBadgeHelper::rank_badge(player.level))),
      cell(
          look.cell,
          236,
          caption("Mobile:", 13, row.place == 1 && !row.is_own ? 0xfde047 : 0xbae6fd),
          in_rest(caption_from_left(player.mobile, 15))),
      part(
          Slab{{0xf59e0b, 0xb45309, 0x451a03, 0xfde047, 0x1c0a00}, 10, 3},
          {.least = {186, 44}, .lay = ROW, .gap = 8, .inside = {12, 0, 8, 2}},
          in_rest([&] {
            // Set against the right end, so that numbers of different length end at the same
            // place, beside the trophy.
            Text points = caption(with_dots(player.points) + " GP", 16, 0xfef08a);
            points.across = END;
            return points;
          }()),
          part(TROPHY, {.least = 28})));
}

Part punishment_row(const Punishment& it) {
  // Colours, lock or hourglass follow `is_permanent` alone; `term` is just shown, and its words
  // decide nothing.
  const Surface card = it.is_permanent ? Surface{0x23407a, 0x142a58, 0x0a1530, 0xfb7185}
                                       : Surface{0x6b4412, 0x3d280c, 0x140c02, 0xfbbf24, 0x1a0f02};
  Text reason = caption_from_left("Motivo: " + it.reason, 14);
  // The only text here that may run over several lines.
  reason.lines = 3;
  return part(
      Slab{card},
      {.least = {0, 79}, .lay = ROW, .gap = 10, .inside = {12, 6, 12, 10}},
      part(Icon{Icon::SEAL}, {.least = 32}),
      part({.least = {180, 0}, .lay = ROW}, in_rest(caption_from_left(sanitize_text(it.nickname), 17))),
      part(
          Slab{it.is_permanent ? RUBY : Surface{0xfbbf24, 0xb45309, 0x78350f, 0xfef08a, 0x241202}, 10, 3},
          {.least = {216, 44}, .lay = ROW, .gap = 6, .inside = {10, 0, 10, 3}, .pack = CENTRE},
          part(Icon{it.is_permanent ? Icon::LOCK : Icon::HOURGLASS}, {.least = 20}),
          in_rest(caption(it.term, 14))),
      part(
          Slot{.border = it.is_permanent ? 0x60a5fa : 0xfde047},
          {.least = {186, 44}, .lay = ROW, .gap = 6, .inside = {10, 0, 10, 0}},
          part(Icon{Icon::CALENDAR}, {.least = 20}),
          in_rest(caption(it.date, 14, 0xfde047))),
      part(reason, {.least = {1, 0}, .share = 1}),
      part(
          Slab{BLUE, 10, 3},
          {.least = {214, 44}, .lay = ROW, .gap = 6, .inside = {10, 0, 10, 3}},
          part(FAIR_PLAY, {.least = 24}),
          in_rest(caption(it.source, 14))));
}
