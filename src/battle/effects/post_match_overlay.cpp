/*
 * Builds the screen after a match: veil and rays, the result's title, the best player on a podium,
 * the reward cards and two keys. The config and the elected player are settled in the constructor;
 * what changes later are _fanned, _noticed, _notice and _has_room, which picture() and its helpers
 * read. entered() runs the opening, and show_rematch_ready_notice() adds the notice when a room is
 * ready. The keys just send signals, so what follows is up to the listeners.
 */
#include "battle/effects/post_match_overlay.h"

#include "battle/effects/reward_cards.h"
#include "kit/backdrops.h"
#include "kit/light.h"
#include "kit/notices.h"
#include "kit/ornaments.h"
#include "kit/pictures.h"
#include "kit/rank_badges.h"
#include "kit/safe_area.h"

namespace {

constexpr Vec STAGE = {1280, 720};  // on which all has its place; a smaller glass shrinks it
constexpr Vec POD = {364, 386};
constexpr Seconds FANS_OUT = 0.3, POPS = 0.22;
constexpr const char* HOUSE = "src/assets/ui/options_hd/icon_btn_house.png";

struct ResultLook {
  Surface surface;
  const char* crest;
  Colour subtitle, rays, veil;
};
// Indexed by the config's result, so the rows must stay in the order of its values.
const ResultLook LOOKS[] = {  // of a victory, a defeat and a draw
    {GOLD, "src/assets/ui/missions/emblem_cannon_win.png", 0xfef08a, 0xffd95c, 0x06122e},
    {RED, "src/assets/ui/missions/emblem_shield_arena.png", 0xfecdd3, 0xf43f5e, 0x1c060e},
    {SILVER, "src/assets/ui/tmx_clean/slot_rank_winged_crest.png", 0xf1f5f9, 0xbfdbfe, 0x0a1228}};

struct Rays {  // of light, from behind the cards
  Colour colour;
  void paint(Painter p) const {
    const Vec middle = p.size() * Vec(0.5, 0.46);
    const Painter glows = p.glowing();
    for (int i = 0; i < 20; ++i) {
      // Long and short rays take turns, 18 degrees apart. A ray is 0.15 rad wide, less than half
      // of the 0.314 from one to the next, so gaps remain.
      const double angle = i * PI / 10, length = i % 2 ? 620 : 860;
      const Vec ray[] = {
          middle, middle + at_angle(angle - 0.075, length), middle + at_angle(angle + 0.075, length)};
      // Strongest at the middle and clear at both outer corners, so the ray fades out along its
      // length without a hard end.
      const Colour inks[] = {colour.faded(0.3), colour.faded(0), colour.faded(0)};
      glows.mesh(ray, inks, {}, {});
    }
    shine_around(glows, middle, {760, 420}, colour.faded(0.22));
  }
};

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

// A kill is worth 320 damage and the winning team 220: 1000 damage and two kills in the losing
// team give 1640, less than 1500 damage in the winning one, 1720. The 4 for the local player and
// the 0.05 off per slot settle near ties. rows must not be empty, and the result refers into rows,
// so it is valid no longer than they are.
const ParticipantMatchStats& elect_match_mvp(const std::vector<ParticipantMatchStats>& rows) {
  const auto score = [](const ParticipantMatchStats& it) {
    return it.damage_dealt + 320 * it.kills + 220 * it.is_winner_team + 4 * it.is_local_player -
           0.05 * int(it.slot_idx);
  };
  return *std::ranges::max_element(rows, {}, score);  // the first of them
}

// Members are initialised in the order of their declaration: _config has to come before _mvp,
// which is elected from it, and _mvp before _pilot, whose function reads it.
PostMatchOverlay::PostMatchOverlay(PilotAvatarComposer& avatars, const PostMatchConfig& config)
    : _config(config),
      _mvp(elect_match_mvp(_config.match_stats)),
      _pilot(
          avatars,
          [this] {
            return PilotInMobile::Rider{_mvp.vehicle_id, _mvp.loadout, PilotExpressionState::VICTORY};
          }),
      _has_room(config.is_online_rematch_available) {}

// Elects the player again, as it has just a config to go by; the same rows give the same player,
// so the medallion is for the rank that mvp() shows.
std::vector<std::string> PostMatchOverlay::pictures(const PostMatchConfig& config) {
  std::vector<std::string> all = pictures_of_rewards(config);
  for (const std::string& it :
       {std::string(LOOKS[config.result].crest),
        std::string(HOUSE),
        SWORDS.path,
        Ranks::get_medallion_res_path(elect_match_mvp(config.match_stats).rank_lvl)})
    all.push_back(it);
  return all;
}

// Names the same mobile, loadout and expression as the rider in the constructor; keep the two
// alike.
PilotAvatarComposer::Seat PostMatchOverlay::seat_of(const ParticipantMatchStats& mvp) {
  return {mvp.vehicle_id, mvp.loadout, PilotAvatarComposer::MENU, {PilotExpressionState::VICTORY}};
}

void PostMatchOverlay::entered() {
  // Runs on the REAL clock, so slow motion doesn't stretch the opening.
  over(FANS_OUT, [this](double part) { _fanned = part; }, REAL);
}

// Blank text gets a stock sentence, so the notice isn't empty. _has_room also changes the words on
// the key. A second call replaces the text and starts the pop again.
void PostMatchOverlay::show_rematch_ready_notice(const std::string& text) {
  _has_room = true;
  _notice = trimmed(text).empty() ? "🔄 Sala pronta para revanche!" : trimmed(text);
  over(POPS, [this](double part) { _noticed = part; }, REAL);
}

Part PostMatchOverlay::picture() {
  const ResultLook& look = LOOKS[_config.result];
  // The stage is fitted into this area but not enlarged beyond 1: with 960 by 600 free, min(1,
  // 0.75, 0.83) gives 0.75. Veil and rays lie outside the stage and aren't scaled with it.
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
               .alpha = mix(0.1, 1, _fanned),
               .scale = std::min({1.f, free.w / STAGE.x, free.h / STAGE.y})},
              mvp(),
              reward_cards(_config, _fanned),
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
          part(Picture{look.crest}, {.least = 1, .across = WHOLE, .down = WHOLE})),
      part(
          Slot{.top = look.veil, .bottom = look.veil, .border = look.subtitle},
          {.at = {0, 146}, .across = CENTRE, .down = BEGIN, .inside = {18, 3, 18, 5}},
          caption(_config.subtitle_text, 15, look.subtitle)));
}

Part PostMatchOverlay::mvp() const {
  const int team_size = _config.team_size;
  const std::string mobile = upper_case(_mvp.vehicle_id->name), damage = with_dots(_mvp.damage_dealt);
  // The team size is added from two players on, as in 2V2; a duel shows the mobile alone.
  const std::string what = team_size > 1 ? format_text("{}  •  {}V{}", mobile, team_size, team_size) : mobile;
  // abs() turns the sine into hops of up to 5.8, one in about 0.68 s, so the mobile bounces off
  // the podium rather than sinking into it.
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

// _has_room changes the words alone: both forms send rematch_pressed, so its listener has to tell
// a return to the room from a new match.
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
