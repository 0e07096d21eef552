/*
 * Shows the player's coins, gems and level as pills. Balances listens to the game and, when a
 * balance changes, counts from the number on display to the new one, while the pill that changed
 * swells. _before, _owned and _counted together give the number shown, so they have to be changed
 * in step.
 */
#include "kit/pills.h"

#include "kit/rank_badges.h"

namespace {

constexpr Seconds COUNTS = 0.6;
constexpr double SWELLS = 0.08;

Part balance_pill(const Picture& picture, int amount, Colour colour, Reaction<> get_more, const char* hint) {
  // Without a reaction there is no plus key, and the pill is 142 wide instead of 180.
  const bool has_more = bool(get_more);
  return part(
      Plate{.radius = 16},
      {.least = {has_more ? 180 : 142, 48}, .lay = ROW, .gap = 6, .inside = {7, 5, has_more ? 8 : 16, 6}},
      on_tap(get_more),
      part(picture, {.least = 37}),
      part(caption(with_dots(amount), 22, colour), {.share = 1}),
      has_more ? part(
                     Slab{GREEN, 10, 3.5},
                     {.least = 36, .across = CENTRE, .down = CENTRE},
                     tip(hint),
                     part(Icon{Icon::PLUS}, {.at = {0, -1.5}, .least = 24}))
               : Part());
}

}  // namespace

Part coins_pill(int coins, Reaction<> get_more) {
  return balance_pill(COIN, coins, 0xffdb47, get_more, "Como ganhar Gold");
}
Part gems_pill(int gems, Reaction<> get_more) {
  return balance_pill(GEM, gems, 0xffe05c, get_more, "Abrir Loja de Gemas");
}

// Both purses start equal, so nothing counts up when it first appears. Members are initialised in
// the order of their declaration, so _owned must be declared before _before.
Balances::Balances(GlobalGame& game, std::function<void(Currency)> get_more)
    : _get_more(std::move(get_more)), _owned{game.coins(), game.gems()}, _before(_owned) {
  listen(game.profile_stats_changed, [this](int coins, int gems, int, int) {
    const Purse now = {coins, gems};
    // The signal also carries other numbers; without this, a change in those alone would start the
    // count anew.
    if (now == _owned) return;
    // Must come before _owned changes, since shown() reads it. A change in the middle of a count
    // thus goes on from the number on display.
    _before = {shown(Currency::GOLD), shown(Currency::GEMS)};
    _owned = now;
    _counting = over(COUNTS, [this](double part) { _counted = part; }, REAL);
  });
}

int Balances::shown(Currency currency) const {
  const int before = _before[size_t(currency)];
  // Works upwards and downwards: with an eased part of 0.75, 100 to 200 shows 175 and 200 to 100
  // shows 125.
  return before + int(std::lround((_owned[size_t(currency)] - before) * double(quad_out(_counted))));
}

Part Balances::picture() {
  const auto one = [this](Currency currency, auto pill) {
    // As a factor this is 0 or 1, so an unchanged pill keeps its size. The other reaches 1.08
    // halfway and is back at 1 in the end.
    const bool changes = _owned[size_t(currency)] != _before[size_t(currency)];
    return part(
        {.down = CENTRE, .scale = 1 + changes * SWELLS * std::sin(PI * _counted)},
        pill(shown(currency), when(bool(_get_more), [this, currency] { _get_more(currency); })));
  };
  return part({.lay = ROW, .gap = 10}, one(Currency::GOLD, coins_pill), one(Currency::GEMS, gems_pill));
}

Part level_pill(const Progress& progress) {
  const int level = progress.level, needed = Levels::get_xp_required_for_level(level);
  const std::string title =
      format_text("Nv. {}/{} • {}", level, Ranks::MAX_LEVEL, Ranks::get_clean_rank_title(level));
  // The margin of 28 moves the plate to the right, and the medallion goes back by as much. Being
  // 60 wide, it covers 32 of the plate, whose own margin of 38 keeps the words clear of it.
  return part(
      {.inside = {28, 0, 0, 0}},
      part(
          Plate{.rim = 0xffc94a, .body = 0x1c2c6c, .border = 0x4a78d8, .radius = 24},
          {.least = {318, 52},
           .across = WHOLE,
           .down = CENTRE,
           .lay = COLUMN,
           .inside = {38, 6, 22, 9},
           .pack = CENTRE},
          caption_from_left(title, 17, Ranks::get_rank_accent_color(level)),
          part(
              {.lay = ROW, .gap = 6},
              caption("XP", 13, 0x6ee7b7),
              part(Gauge{double(progress.xp) / needed}, {.least = {0, 12}, .share = 1, .down = CENTRE}),
              caption(format_text("{}/{}", with_dots(progress.xp), with_dots(needed)), 13, 0xc7e6ff))),
      part(
          RankBadgeHelper::get_rank_medallion_texture(level),
          {.at = {-28, 0}, .least = 60, .across = BEGIN, .down = CENTRE}));
}
