/*
 * Builds the three reward cards of a finished match as a tree of parts, and lists the image files
 * they draw. A table gives each card its title, its place, a function that turns the config into
 * texts and pictures, and one look for each result. reward_cards() hands the table's rows to
 * card(), which fills in a common layout and places it by how far the stack has opened. No state
 * is kept here between calls, so an animation just asks again with another `fanned`.
 */
#include "battle/effects/reward_cards.h"

#include "kit/ornaments.h"
#include "kit/pictures.h"
#include "kit/rank_badges.h"

namespace {

// STACK_AT and the places in CARDS are centres of cards; card() takes half of SIZE off. The outer
// cards travel 266 to the side, the middle one only rises by 14.
constexpr Vec SIZE = {252, 336}, STACK_AT = {822, 382};
constexpr const char *MEDAL = "src/assets/ui/tmx_clean/slot_medal_gold_crest.png",
                     *MEDAL_STAR = "src/assets/ui/tmx_clean/slot_medal_star.png";
constexpr Colour GAIN = 0x6ee7b7, LOSS = 0xff8a9a;

struct Theme {
  Card card;
  Surface tag;
};
const Theme RICH = {{0xfacc15, 0x4a2f0a, 0x1a1205, 0xfbbf24}, GOLD},
            POOR = {{0xd97706, 0x2c1f33, 0x17111c, 0xf59e0b}, BROWN},
            RISES = {{0xfde047, 0x10408f, 0x071f4a, 0x38bdf8}, BLUE},
            SINKS = {{0xfb7185, 0x4c0d22, 0x260712, 0xf43f5e}, RED},
            STAYS = {{0xfde68a, 0x1e3d6b, 0x0f213d, 0x93c5fd}, SILVER},
            LEARNS = {{0x34d399, 0x2e1a6e, 0x160d36, 0x34d399}, GREEN},
            PRACTISES = {{0xa78bfa, 0x27174f, 0x140c29, 0xa78bfa}, PURPLE};

// What differs between the cards. `small` lies in the corner of `picture`, and `more` is the
// bottom row: a note, or the gauge of progress().
struct Content {
  Picture picture, small;
  std::string value;
  Colour colour;
  std::string line;
  Part more;
};

Part note(std::string text) {
  return part(Shrinking{caption(std::move(text), 15, 0xc7d6f2)}, {.least = {0, 20}});
}

Part progress(const PostMatchConfig& it) {
  constexpr double LOST = 0.08;  // the same for any loss
  // After a level-up the bar is full whatever cur_xp says. Otherwise 150 of 600 XP gives 0.25,
  // written as 25%, and the clamp keeps negative or surplus XP within the bar.
  const double part_of_it = it.leveled_up ? 1 : std::clamp(double(it.cur_xp) / it.req_xp, 0.0, 1.0);
  const std::string text =
      it.leveled_up
          ? "LEVEL UP! 100%"
          : format_text("{} / {} XP ({}%)", it.cur_xp, it.req_xp, int(std::round(part_of_it * 100)));
  // The level-up is tested first here and for the words below, so it wins if both flags are set.
  const Surface surface = it.leveled_up ? GREEN : it.leveled_down ? RED : NAVY;
  const char* const word = it.leveled_up     ? "★ SUBIU DE NÍVEL! ★"
                           : it.leveled_down ? "▼ CAIU DE NÍVEL"
                                             : "Patente Mantida";
  // The bar shows at least 0.04, so a sliver stays visible at 0 XP while the text still says 0%. A
  // loss adds a red piece of fixed length, which doesn't measure the XP lost.
  return part(
      {.lay = COLUMN, .gap = 5},
      part(
          Gauge{
              .part = std::max(part_of_it, 0.04),
              .colour = it.leveled_up ? 0x34d399 : 0x8b5cf6,
              .parts = 8,
              .more = it.xp_delta < 0 ? LOST : 0,
              .more_colour = 0xf43f5e},
          {.least = {0, 22}},
          part(Shrinking{caption(text, 13)}, {.inside = {8, 0, 8, 0}})),
      part({.across = CENTRE}, badge(surface, word)));
}

// Shared by coins() and pictures_of_rewards(), so that the file loaded is the file drawn. A draw
// gets the same pack as a defeat.
std::string pack_of(const PostMatchConfig& it) {
  const bool won = it.result == PostMatchConfig::VICTORY;
  return format_text("src/assets/ui/currency_store/gold_pack_{}.png", won ? 3 : 1);
}

Content coins(const PostMatchConfig& it) {
  // The line needs both the percentage and a bonus, the note below only the percentage. With 5%
  // and a bonus of 0, the line is the general one, but the note still shows +5%.
  const bool has_popularity = it.pop_pct > 0 && it.pop_gold_bonus > 0;
  return {
      .picture = {pack_of(it)},
      .small = COIN,
      .value = format_text("{:+} GOLD", it.reward_coins),
      .colour = 0xffe55c,
      .line = has_popularity ? format_text("Base +{} • Pop +{}", it.base_coins, it.pop_gold_bonus)
                             : "Recompensa de Combate",
      .more = note(
          it.pop_pct > 0 ? format_text("Bônus Popularidade +{}%", it.pop_pct)
                         : format_text("Total: {} Gold", with_dots(it.total_coins)))};
}

// No change counts as a gain: 0 is written "+0" in green.
Content trophies(const PostMatchConfig& it) {
  return {
      .picture = TROPHY,
      .small = {MEDAL},
      .value = format_text("{:+} TROFÉUS", it.reward_trophies),
      .colour = it.reward_trophies >= 0 ? GAIN : LOSS,
      .line = format_text("Total: {} GP", with_dots(it.total_trophies)),
      .more = note("Ranking Oficial GP")};
}

Content experience(const PostMatchConfig& it) {
  return {
      .picture = RankBadgeHelper::get_rank_medallion_texture(it.new_lvl),
      .small = {MEDAL_STAR},
      .value = format_text("{:+} XP", it.xp_delta),
      .colour = it.xp_delta >= 0 ? GAIN : LOSS,
      .line = format_text("Nv. {} • {}", it.new_lvl, Ranks::get_clean_rank_title(it.new_lvl)),
      .more = progress(it)};
}

struct RewardCard {
  const char* title;
  Content (*content)(const PostMatchConfig&);
  struct {
    const char* tag;
    const Theme& theme;
  } looks[3];  // of a victory, a defeat and a draw
  Vec at;
  double turn;
};
// The left and right cards lean by opposite angles, like a hand of cards; the middle one stays
// upright.
const RewardCard CARDS[] = {
    {"MOEDAS",
     coins,
     {{"★ ESPÓLIO REAL ★", RICH}, {"RECOMPENSA", POOR}, {"RECOMPENSA", POOR}},
     {556, 380},
     -0.05},
    {"TROFÉUS",
     trophies,
     {{"★ DESTAQUE DE LIGA ★", RISES}, {"PONTOS DE LIGA", SINKS}, {"PONTOS DE LIGA", STAYS}},
     {822, 368},
     0},
    {"EXPERIÊNCIA (XP)",
     experience,
     {{"★ PATENTE & XP ★", LEARNS}, {"PROGRESSÃO", PRACTISES}, {"PROGRESSÃO", PRACTISES}},
     {1088, 380},
     0.05}};

Part card(const RewardCard& reward, const PostMatchConfig& config, double fanned) {
  const Content content = reward.content(config);
  // The result is used as the index, so the looks must stand in the order of the enum's values,
  // and a further result would need a further look in every row.
  const auto& [tag, usual] = reward.looks[config.result];
  // Cards are told apart by their content function. After a level-up the experience card is green
  // even on a defeat, but its tag keeps the words of the table.
  const bool has_risen = config.leveled_up && reward.content == experience;
  const Theme& theme = has_risen ? LEARNS : usual;
  // At 0 each card lies on the stack, upright and at 0.82 of its size; at 1 it has its own place,
  // turn and full size. At 0.5 the left card's centre is at x = 822 + (556 - 822) * 0.5 = 689.
  return part(
      theme.card,
      {.at = STACK_AT + (reward.at - STACK_AT) * fanned - SIZE * 0.5,
       .least = SIZE,
       .across = BEGIN,
       .down = BEGIN,
       .turn = reward.turn * fanned,
       .scale = mix(0.82, 1, fanned)},
      part(
          {.lay = COLUMN, .gap = 5, .inside = {18, 22, 18, 14}},
          caption(reward.title, 18),
          part(
              {.share = 1},
              part(content.picture, {.least = 1, .across = WHOLE, .down = WHOLE}),
              part(content.small, {.least = 40, .across = END, .down = END})),
          part(
              Slot{.border = theme.card.border},
              {.least = {0, 44}, .inside = {8, 0, 8, 3}},
              Shrinking{caption(content.value, 27, content.colour)}),
          part(Shrinking{caption(content.line, 15, 0xfef9c3)}, {.least = {0, 20}}),
          content.more),
      banner(theme.tag, tag, 13));
}

}  // namespace

// Has to name what the content functions draw: a picture added to a card must be added here too.
// The medallion goes by new_lvl, as in experience().
std::vector<std::string> pictures_of_rewards(const PostMatchConfig& config) {
  return {
      pack_of(config),
      COIN.path,
      TROPHY.path,
      MEDAL,
      MEDAL_STAR,
      Ranks::get_medallion_res_path(config.new_lvl)};
}

Part reward_cards(const PostMatchConfig& config, double fanned) {
  // The easing is applied here, once for all cards, so callers pass plain progress and card()
  // works with the eased value.
  return part({}, each(CARDS, [&](const RewardCard& it) { return card(it, config, back_out(fanned)); }));
}
