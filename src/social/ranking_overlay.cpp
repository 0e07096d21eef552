/*
 * Builds the full-screen window in which either the season's ranking or the punishments are seen.
 * A tap on a tab changes what is drawn and asks the shared `Ranking` for news in the same step;
 * picture() then draws whatever lists that object holds at the time, so nothing here waits for the
 * server. Only the pictures are waited for: until load() is through, the header stands above an
 * empty body.
 */
#include "social/ranking_overlay.h"

#include "kit/backdrops.h"
#include "kit/notices.h"
#include "kit/ornaments.h"
#include "kit/pictures.h"
#include "social/ranking_rows.h"

namespace {

constexpr Edges BESIDE_BAR = {0, 0, 10, 0};
constexpr const char* NONE_YET = "Nenhuma punição registrada no período — Sistema de integridade ativo 24h";
constexpr const char* ONLY_REAL_ONES =
    "Apenas registros reais confirmados pela auditoria do servidor e pela moderação são exibidos nesta "
    "lista.";

// The title takes all the width that's left, which pushes `aside` to the right end.
Part head(Picture sign, const char* title, Part aside) {
  return part(
      {.least = {0, 46}, .lay = ROW, .gap = 10, .inside = {18, 0, 18, 0}},
      part(sign, {.least = 32}),
      part(caption_from_left(title, 18), {.share = 1}),
      std::move(aside));
}

// The panel's 46 for its head is the least height that head() gives itself: the two have to change
// together.
Part column(Surface surface, Part head, Part rows) {
  return part(
      Panel{.head = 46, .surface = surface},
      {.share = 1, .lay = COLUMN, .gap = 8, .inside = {7, 7, 7, 12}},
      std::move(head),
      part({.share = 1, .inside = {9, 4, 9, 2}}, std::move(rows)));
}

}  // namespace

RankingOverlay::RankingOverlay(const OnlineServices& services) : _services(services) {
  show(RANKING);
  // show() has asked only for the ranking. The punishments are asked for here, so that they are on
  // their way before the player turns to them.
  services.social.ranking->refresh_punishments();
  load();
}

// Asks again at each tap, even on the tab that's already open. The old list stays in sight
// meanwhile.
void RankingOverlay::show(Tab tab) {
  _tab = tab;
  Ranking& ranking = *_services.social.ranking;
  tab == RANKING ? ranking.refresh_ranking() : ranking.refresh_punishments();
}

Task RankingOverlay::load() {
  std::vector<std::string> pictures = {Sky::CLOUD, TROPHY.path, FAIR_PLAY.path};
  // Both ends count: one medallion for each level.
  for (int level = Ranks::MIN_LEVEL; level <= Ranks::MAX_LEVEL; ++level)
    pictures.push_back(Ranks::get_medallion_res_path(level));
  co_await _services.load(pictures);
  // Comes last, since picture() draws rows as soon as it's true.
  _is_ready = true;
}

Part RankingOverlay::picture() {
  const Part shown = !_is_ready ? Part() : _tab == RANKING ? ranking() : punishments();
  return full_screen(
      part({.lay = COLUMN, .gap = 10}, header(), part({.share = 1, .lay = COLUMN}, who(_tab), shown)));
}

Part RankingOverlay::header() {
  const bool is_ranking = _tab == RANKING;
  const Surface plaque = is_ranking ? BLUE : RUBY;
  // Two empty parts share the spare width, one on each side of the tab keys, and so hold the keys
  // between the plaque and the way back.
  return part(
      {.least = {0, 64}, .lay = ROW, .gap = 12},
      part(
          Slab{.surface = plaque, .precious = true},
          {.least = {0, 60}, .lay = ROW, .gap = 12, .inside = {16, 4, 20, 8}},
          part(is_ranking ? TROPHY : FAIR_PLAY, {.least = 44}),
          caption(is_ranking ? "RANKING GLOBAL" : "LISTA DE PUNIÇÕES", 23, WHITE, plaque.ink)),
      part({.share = 1}),
      part({.down = CENTRE}, choice(GOLD, {TROPHY, "TOP RANKING"}, is_ranking, [this] { show(RANKING); })),
      part(
          {.down = CENTRE},
          choice(RUBY, {Icon::SEAL, "LISTA DE PUNIÇÕES"}, !is_ranking, [this] { show(PUNISHMENTS); })),
      part({.share = 1}),
      part({.down = CENTRE}, back_button("VOLTAR AO MENU", [this] { closed(); })));
}

// A player who isn't among the best stays in sight below them.
Part RankingOverlay::ranking() const {
  constexpr size_t IN_SIGHT = 8;
  const std::vector<RankingRow> rows = _services.social.ranking->rows();
  // True counts as 1 in the subtraction below: of 9 rows that end with the player's own, 8 scroll
  // and the ninth is drawn beneath them. With 8 rows or fewer all of them scroll, and back() isn't
  // read, so an empty list does no harm.
  const bool comes_after = rows.size() > IN_SIGHT && rows.back().is_own;
  return column(
      BLUE,
      head(
          TROPHY,
          "CLASSIFICAÇÃO DA TEMPORADA",
          caption("PATENTE  •  MOBILE  •  PONTUAÇÃO (GP)", 15, 0xfde047)),
      part(
          {.lay = COLUMN, .gap = 7},
          part(
              {.share = 1, .lay = COLUMN, .gap = 7, .inside = BESIDE_BAR},
              scrolls(DOWN),
              each(std::span(rows).first(rows.size() - comes_after), ranking_row)),
          comes_after ? part({.inside = BESIDE_BAR}, ranking_row(rows.back())) : Part()));
}

Part RankingOverlay::punishments() const {
  // Empty both before the first answer and when nobody is listed: the player reads the same words
  // in either case.
  const std::vector<Punishment>& all = _services.social.ranking->punishments();
  return column(
      NAVY,
      head(
          FAIR_PLAY,
          "LISTA DE PUNIÇÕES — ESCUDO ANTI-CHEAT",
          badge(GREEN, Words{Icon::DOT, "MONITORAMENTO 24/7 ATIVO"})),
      all.empty()
          ? part(
                {.lay = COLUMN, .pack = CENTRE},
                part({.least = {0, 130}}, empty_list(Icon::SHIELD, NONE_YET)),
                caption(ONLY_REAL_ONES, 14, 0xc7d6f2))
          : part({.lay = COLUMN, .gap = 11, .inside = BESIDE_BAR}, scrolls(DOWN), each(all, punishment_row)));
}
