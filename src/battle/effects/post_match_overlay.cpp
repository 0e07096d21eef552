#include "battle/effects/post_match_overlay.h"

#include "kit/backdrops.h"
#include "kit/light.h"
#include "kit/notices.h"
#include "kit/ornaments.h"
#include "kit/pictures.h"
#include "kit/rank_badges.h"
#include "kit/safe_area.h"

namespace {

constexpr Vec STAGE = {1280, 720};  // on which all has its place; a smaller glass shrinks it
constexpr Vec POD = {364, 386}, CARD = {252, 336};
constexpr Seconds FANS_OUT = 0.3, POPS = 0.22;
constexpr const char* HOUSE = "src/assets/ui/options_hd/icon_btn_house.png";
constexpr const char *MEDAL = "src/assets/ui/tmx_clean/slot_medal_gold_crest.png",
                     *MEDAL_STAR = "src/assets/ui/tmx_clean/slot_medal_star.png";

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

struct ResultLook {  // of a victory, a defeat and a draw
  Surface surface;
  const char* crest;
  Colour subtitle, rays, veil;
  const char* gold;
  struct Tag {
    const char* text;
    const Theme& theme;
  } coins, trophies, xp;
};
#define PACK "src/assets/ui/currency_store/gold_pack_"
const ResultLook LOOKS[] = {
    {GOLD,
     "src/assets/ui/missions/emblem_cannon_win.png",
     0xfef08a,
     0xffd95c,
     0x06122e,
     PACK "3.png",
     {"★ ESPÓLIO REAL ★", RICH},
     {"★ DESTAQUE DE LIGA ★", RISES},
     {"★ PATENTE & XP ★", LEARNS}},
    {RED,
     "src/assets/ui/missions/emblem_shield_arena.png",
     0xfecdd3,
     0xf43f5e,
     0x1c060e,
     PACK "1.png",
     {"RECOMPENSA", POOR},
     {"PONTOS DE LIGA", SINKS},
     {"PROGRESSÃO", PRACTISES}},
    {SILVER,
     "src/assets/ui/tmx_clean/slot_rank_winged_crest.png",
     0xf1f5f9,
     0xbfdbfe,
     0x0a1228,
     PACK "1.png",
     {"RECOMPENSA", POOR},
     {"PONTOS DE LIGA", STAYS},
     {"PROGRESSÃO", PRACTISES}}};

struct Rays {  // of light, from behind the cards
  Colour colour;
  void paint(Painter p) const {
    const Vec middle = p.size() * Vec(0.5, 0.46);
    const Painter glows = p.glowing();
    for (int i = 0; i < 20; ++i) {
      const double angle = i * PI / 10, length = i % 2 ? 620 : 860;
      const Vec ray[] = {
          middle, middle + at_angle(angle - 0.075, length), middle + at_angle(angle + 0.075, length)};
      const Colour inks[] = {colour.faded(0.3), colour.faded(0), colour.faded(0)};
      glows.mesh(ray, inks, {}, {});
    }
    shine_around(glows, middle, {760, 420}, colour.faded(0.22));
  }
};

Part fitted(const Picture& picture) {  // as large as there's room
  return part(picture, {.least = 1, .across = WHOLE, .down = WHOLE});
}

struct Stat {
  Icon icon;
  std::string value;
  const char* what;
  Colour accent;
};
Part stat_slot(const Stat& it) {
  return part(
      Slot{.border = it.accent},
      {.share = 1, .lay = ROW, .gap = 5, .inside = {7, 4, 5, 5}},
      part(it.icon, {.least = 24, .down = CENTRE}),
      part(
          {.share = 1, .lay = COLUMN, .gap = -3, .pack = CENTRE},
          part(Shrinking{caption(it.value, 18, it.accent.mixed(WHITE, 0.4))}, {.least = {0, 22}}),
          caption(it.what, 13, 0xcbd5e1)));
}

}  // namespace

const ParticipantMatchStats& elect_match_mvp(const std::vector<ParticipantMatchStats>& rows) {
  const auto score = [](const ParticipantMatchStats& it) {
    return it.damage_dealt + 320 * it.kills + 220 * it.is_winner_team + 4 * it.is_local_player -
           0.05 * int(it.slot_idx);
  };
  return *std::ranges::max_element(rows, {}, score);  // the first of them
}

struct PostMatchOverlay::Reward {
  const char* title;
  ResultLook::Tag tag;
  Picture picture, small;
  std::string value;
  Colour colour;
  std::string line;
  Part more;
};

PostMatchOverlay::PostMatchOverlay(PilotAvatarComposer& avatars, const PostMatchConfig& config)
    : _config(config),
      _mvp(elect_match_mvp(_config.match_stats)),
      _pilot(
          avatars,
          [this] {
            return PilotInMobile::Rider{_mvp.vehicle_id, _mvp.loadout, PilotExpressionState::VICTORY};
          }),
      _has_room(config.is_online_rematch_available) {}

std::vector<std::string> PostMatchOverlay::pictures(const PostMatchConfig& config) {
  const ResultLook& look = LOOKS[config.result];
  return {
      look.crest,
      look.gold,
      COIN.path,
      TROPHY.path,
      SWORDS.path,
      HOUSE,
      MEDAL,
      MEDAL_STAR,
      Ranks::get_medallion_res_path(config.new_lvl)};
}

PilotAvatarComposer::Seat PostMatchOverlay::seat_of(const ParticipantMatchStats& mvp) {
  return {mvp.vehicle_id, mvp.loadout, PilotAvatarComposer::MENU, {PilotExpressionState::VICTORY}};
}

void PostMatchOverlay::entered() {
  over(FANS_OUT, [this](double part) { _fanned = part; }, REAL);
}

void PostMatchOverlay::show_rematch_ready_notice(const std::string& text) {
  _has_room = true;
  _notice = trimmed(text).empty() ? "🔄 Sala pronta para revanche!" : trimmed(text);
  over(POPS, [this](double part) { _noticed = part; }, REAL);
}

Part PostMatchOverlay::picture() {
  const ResultLook& look = LOOKS[_config.result];
  const Rect free = SafeAreaHelper::get_safe_content_rect(size(), safe()).grown(12);
  return part(
      {.solid = true},
      part(Box{.fill = {look.veil, 0.8}}, {.alpha = _fanned}),
      part(Rays{look.rays}, {.alpha = _fanned}),
      part(
          exactly(free),
          part(
              {.least = STAGE,
               .across = CENTRE,
               .down = CENTRE,
               .scale = std::min({1.f, free.w / STAGE.x, free.h / STAGE.y})},
              mvp(),
              each(rewards(), [this, number = 0](const Reward& it) mutable { return card(it, number++); }),
              title(),
              part(
                  {.at = {0, -108}, .across = CENTRE, .down = END, .scale = mix(0.86, 1, back_out(_noticed))},
                  status(Tone::DONE, _notice)),
              keys())));
}

Part PostMatchOverlay::title() const {
  const ResultLook& look = LOOKS[_config.result];
  return part(
      {},
      part({.at = {0, 102}}, banner(look.surface, _config.title_text, 38)),
      part(
          Medallion{look.surface},
          {.at = {0, 2}, .least = 66, .across = CENTRE, .down = BEGIN, .inside = 10},
          fitted({look.crest})),
      part(
          Slot{.top = look.veil, .bottom = look.veil, .border = look.subtitle},
          {.at = {0, 146}, .across = CENTRE, .down = BEGIN, .inside = {18, 3, 18, 5}},
          caption(_config.subtitle_text, 15, look.subtitle)));
}

Part PostMatchOverlay::mvp() const {
  const int team_size = _config.team_size;
  const std::string mobile = upper_case(_mvp.vehicle_id->name), damage = with_dots(_mvp.damage_dealt);
  const std::string what = team_size > 1 ? format_text("{}  •  {}V{}", mobile, team_size, team_size) : mobile;
  const double hop = std::abs(std::sin(4.6 * now())) * 5.8;
  return part(
      Panel{.head = 0},
      {.at = {44, 178},
       .least = POD,
       .across = BEGIN,
       .down = BEGIN,
       .scale = mix(0.88, 1, back_out(_fanned))},
      part(
          {.lay = COLUMN, .gap = 6, .inside = {16, 26, 16, 16}},
          yielding(caption(what, 15, team_size > 1 ? 0xfde047 : 0xbae6fd)),
          part(
              {.share = 1},
              Podium{0xfde047},
              part(
                  {.at = {0, 4 - hop},
                   .least = PilotInMobile::SIZE * 0.57,
                   .across = CENTRE,
                   .down = END,
                   .turn = 0.02 * std::sin(2.3 * now())},
                  _pilot)),
          part(
              Slot{.border = 0xfacc15},
              {.least = {0, 38}, .lay = ROW, .gap = 8, .inside = {8, 3, 12, 4}},
              part(RankBadgeHelper::get_rank_medallion_texture(_mvp.rank_lvl), {.least = 30}),
              yielding(caption(
                  format_text("{}  •  {}", _mvp.player_name, Ranks::get_clean_rank_title(_mvp.rank_lvl)),
                  15))),
          yielding(caption(
              format_text(
                  "{}  •  {} DANO  •  {} {}",
                  _mvp.player_name,
                  damage,
                  _mvp.kills,
                  _mvp.kills == 1 ? "ABATE" : "ABATES"),
              13,
              0xfef08a)),
          part(
              {.lay = ROW, .gap = 6},
              stat_slot({{Icon::BURST}, damage, "DANO", 0xfb923c}),
              stat_slot({{Icon::SKULL}, std::to_string(_mvp.kills), "ABATES", 0x38bdf8}),
              stat_slot({{Icon::STAR}, format_text("+{}", _mvp.pop_pct) + "%", "POP", 0x34d399}))),
      banner(GOLD, "★ MVP DA PARTIDA ★", 17));
}

// What it brought

static Part note(std::string text) {
  return part(Shrinking{caption(std::move(text), 15, 0xc7d6f2)}, {.least = {0, 20}});
}

static Part progress(const PostMatchConfig& it) {
  constexpr double LOST = 0.08;  // a sign of it, not how much
  const double part_of_it = it.leveled_up ? 1 : std::clamp(double(it.cur_xp) / it.req_xp, 0.04, 1.0);
  const std::string text =
      it.leveled_up
          ? "LEVEL UP! 100%"
          : format_text("{} / {} XP ({}%)", it.cur_xp, it.req_xp, int(std::round(part_of_it * 100)));
  const Surface surface = it.leveled_up ? GREEN : it.leveled_down ? RED : NAVY;
  const char* const word = it.leveled_up     ? "★ SUBIU DE NÍVEL! ★"
                           : it.leveled_down ? "▼ CAIU DE NÍVEL"
                                             : "Patente Mantida";
  return part(
      {.lay = COLUMN, .gap = 5},
      part(
          Gauge{
              .part = part_of_it,
              .colour = it.leveled_up ? 0x34d399 : 0x8b5cf6,
              .parts = 8,
              .more = it.xp_delta < 0 ? LOST : 0,
              .more_colour = 0xf43f5e},
          {.least = {0, 22}},
          part(Shrinking{caption(text, 13)}, {.inside = {8, 0, 8, 0}})),
      part({.across = CENTRE}, badge(surface, word)));
}

std::vector<PostMatchOverlay::Reward> PostMatchOverlay::rewards() const {
  const PostMatchConfig& it = _config;
  const ResultLook& look = LOOKS[it.result];
  const bool has_popularity = it.pop_pct > 0 && it.pop_gold_bonus > 0;
  const Colour gain = 0x6ee7b7, loss = 0xff8a9a;
  return {
      {.title = "MOEDAS",
       .tag = look.coins,
       .picture = {look.gold},
       .small = COIN,
       .value = format_text("{:+} GOLD", it.reward_coins),
       .colour = 0xffe55c,
       .line = has_popularity ? format_text("Base +{} • Pop +{}", it.base_coins, it.pop_gold_bonus)
                              : "Recompensa de Combate",
       .more = note(
           it.pop_pct > 0 ? format_text("Bônus Popularidade +{}", it.pop_pct) + "%"
                          : format_text("Total: {} Gold", with_dots(it.total_coins)))},
      {.title = "TROFÉUS",
       .tag = look.trophies,
       .picture = TROPHY,
       .small = {MEDAL},
       .value = format_text("{:+} TROFÉUS", it.reward_trophies),
       .colour = it.reward_trophies >= 0 ? gain : loss,
       .line = format_text("Total: {} GP", with_dots(it.total_trophies)),
       .more = note("Ranking Oficial GP")},
      {.title = "EXPERIÊNCIA (XP)",
       .tag = {look.xp.text, it.leveled_up ? LEARNS : look.xp.theme},
       .picture = RankBadgeHelper::get_rank_medallion_texture(it.new_lvl),
       .small = {MEDAL_STAR},
       .value = format_text("{:+} XP", it.xp_delta),
       .colour = it.xp_delta >= 0 ? gain : loss,
       .line = format_text("Nv. {} • {}", it.new_lvl, Ranks::get_clean_rank_title(it.new_lvl)),
       .more = progress(it)}};
}

// They come out of one stack, in the middle.
Part PostMatchOverlay::card(const Reward& it, int number) const {
  constexpr double TURNS[] = {-0.05, 0, 0.05};
  const Vec stack = {822, 382}, place = {556 + 266 * number, number == 1 ? 368 : 380};
  const double fanned = back_out(_fanned);
  return part(
      it.tag.theme.card,
      {.at = stack + (place - stack) * fanned - CARD * 0.5,
       .least = CARD,
       .across = BEGIN,
       .down = BEGIN,
       .turn = TURNS[number] * fanned,
       .scale = mix(0.82, 1, fanned)},
      part(
          {.lay = COLUMN, .gap = 5, .inside = {18, 22, 18, 14}},
          caption(it.title, 18),
          part({.share = 1}, fitted(it.picture), part(it.small, {.least = 40, .across = END, .down = END})),
          part(
              Slot{.border = it.tag.theme.card.border},
              {.least = {0, 44}, .inside = {8, 0, 8, 3}},
              Shrinking{caption(it.value, 27, it.colour)}),
          part(Shrinking{caption(it.line, 15, 0xfef9c3)}, {.least = {0, 20}}),
          it.more),
      banner(it.tag.theme.tag, it.tag.text, 13));
}

Part PostMatchOverlay::keys() {
  const char* const again = _has_room ? "VOLTAR À SALA" : "JOGAR NOVAMENTE";
  return part(
      {.at = {0, -26}, .across = CENTRE, .down = END, .lay = ROW, .gap = 22},
      part(
          {.least = {250, 0}, .down = CENTRE},
          back_button(
              {Picture{HOUSE}, "IR PRO MENU"}, [this] { back_to_menu_pressed(); }, BLUE)),
      part({.least = {420, 0}}, action(GOLD, {SWORDS, again}, [this] { rematch_pressed(); })));
}
