/*
 * Draws the lesson over the battle and ends it. picture() asks _tutorial for the step and builds
 * the light on the controls, the instruction card, the skip button and, in WEATHER, a panel of
 * cards, at rectangles that places() derives from the HUD's. Steps arrive through step_changed:
 * begin_step() plays a sound and, at COMPLETED, makes _completion, which then replaces the whole
 * picture. Skipping and closing the completion window both end in the signal left.
 */
#include "battle/tutorial/beginner_tutorial_overlay.h"

#include "battle/tutorial/rich_line.h"
#include "battle/tutorial/tutorial_spotlight.h"
#include "kit/ornaments.h"
#include "kit/safe_area.h"

namespace {

using enum BeginnerTutorial::Step;

// pill and header become plain captions, while the two lines go through RichLine, so only these
// may hold its marks. instruction() finds an entry by its position, so the order has to follow
// Step's values.
struct Instruction {
  const char *pill, *header, *first_line, *second_line;
};
// clang-format off
const Instruction INSTRUCTIONS[] = {
  {"1.MOV", "MOVER & COMBUSTÍVEL",
   "Use [◀] e [▶] para posicionar seu Mobile.",
   "Andar consome _MOV_ da rodada e soma leve *+Delay*."},
  {"2.VENTO", "ÂNGULO & VENTO (00–26)",
   "Ajuste a mira em [▲▼] e olhe o _Vento (00-26)_ no topo:",
   "Vento a favor leva longe; vento contra exige mais *Força*."},
  {"3.FORÇA", "FORÇA NAS 4 BARRAS & MARCA LAST",
   "Segure [DISPARAR] até a *Zona Ouro* e solte!",
   "O pino <LAST> grava sua força anterior para calibrar."},
  {"4.DELAY", "ARMAS (1•2•SS) & ORDEM DE DELAY",
   "Toque no [TIRO 2]! Olhe à esquerda a _Ordem de Turno_:",
   "Menor *+Delay* antecipa sua vez e ativa {⚡JOGA DE NOVO!}"},
  {"5.ITENS", "ITENS TÁTICOS (F1–F4) & THOR",
   "Ative [F1 DUAL] para disparar 2x no mesmo turno!",
   "Itens somam *+Delay* e cada dano evolui o _Satélite Thor (Lv.1-6)_."},
  {"6.CLIMAS", "CLIMAS DA ARENA (TROCA A CADA 3 TURNOS)",
   "A cada *3 turnos*, o Disco Lunar gira o clima ativo para toda a arena!",
   "Veja abaixo como aproveitar *THOR*, _FORCE +30%_ e [MORTE 2X]!"}};
// Takes the place of an entry's two lines once Dual is armed. pill and header are empty because
// instruction() reads those from INSTRUCTIONS in either case.
const Instruction DUAL_ARMED =
  {"", "",
   "~Dual ativo (2x)!~ Agora segure [DISPARAR] até a *Zona Ouro*!",
   "Solte na marca dourada para finalizar o alvo de treino!"};
// clang-format on

constexpr Vec SKIP = {180, 48}, SATELLITE = {150, 150};
constexpr float CARD_HEIGHT = 104, SATELLITE_FROM_RIGHT = 94, SATELLITE_TOP = 290;
constexpr double FIRST_LINE = 18, SECOND_LINE = 15;

struct Header {
  void paint(Painter p) const {
    p.draw(Box{.fill = INK, .corners = 8});
    p.draw(Box{.fill = {0xfbbf24, 0xd97706}, .corners = 6}, p.all().grown(-2));
  }
};

}  // namespace

std::vector<std::string> BeginnerTutorialOverlay::pictures() {
  return TutorialWelcomePrompt::pictures();
}

BeginnerTutorialOverlay::BeginnerTutorialOverlay(const Services& services, Match& match, BattleHud& hud)
    : _services(services), _match(match), _hud(hud), _tutorial(match) {
  listen(_tutorial->step_changed, [this](Step step) { begin_step(step); });
  listen(_tutorial->force_suggested, [this](double force) {
    // The suggestion is a part of the greatest force, but the marker takes the force itself.
    _hud.update_last_shot_power_marker(force * MAX_SHOOT_FORCE);
  });
}

void BeginnerTutorialOverlay::begin_step(Step step) {
  if (step != COMPLETED) return _services.sound.play_click();
  _services.sound.play_victory();
  listen(_completion.make().closed, [this] { left(); });
}

std::optional<Rect> BeginnerTutorialOverlay::satellite() const {
  // Relies on the order of Step's values. picture() hands the same rectangle to the spotlight, so
  // the ring lies round the pinned satellite. The constants lead to its centre: on a glass 1280
  // wide without margins it spans 1111 to 1261 across and 215 to 365 down.
  if (_tutorial->current_step() < WEATHER) return {};
  const float right = size().x - SafeAreaHelper::get_safe_margins(size(), safe()).right;
  return around(Vec(right - SATELLITE_FROM_RIGHT, SATELLITE_TOP), SATELLITE);
}

// The card lies in the middle, between the order of turns and the way out. In the step that explains the
// wind, it leaves room for the words below the dial.
BeginnerTutorialOverlay::Places BeginnerTutorialOverlay::places() const {
  const HudPlaces hud = _hud.places();
  const SafeMargins safe = SafeAreaHelper::get_safe_margins(size(), this->safe());
  const Step step = _tutorial->current_step();
  const float top = hud.top_bar.y + hud.top_bar.h + 8, dial = hud.dial.y + hud.dial.h + 2;
  const Rect skip = {size().x - safe.right - SKIP.x - 4, top, SKIP.x, SKIP.y};
  const auto centred = [&](float width, float left, float right) {
    // The inner max keeps the upper bound from falling below the lower one, which std::clamp
    // forbids. On a glass 1280 wide, a width of 736 would start at 272; with left 300 and right
    // 1082 it starts at 300.
    return std::clamp(std::round((size().x - width) / 2), left, std::max(left, right - width));
  };

  const float left = hud.delays.x + hud.delays.w + 14, right = skip.x - 14;
  // With the same 300 and 1082, only 782 of the 844 fit in WEATHER, and the card fills the whole
  // gap.
  const float width = std::min(step == WEATHER ? 844.f : 736.f, right - left);
  const float y = std::max(top, dial) + (step == ANGLE ? 44 : 0);
  const Rect card = {centred(width, left, right), y, width, CARD_HEIGHT};

  // The 160 is more than the 12 and 140 that the bounds below take away, so the panel's width fits
  // between them. Its height is cut so that it ends at least 8 above the console.
  const float below = card.y + card.h + 10, wide = std::min(830.f, size().x - safe.left - safe.right - 160);
  const Rect weather = {
      centred(wide, safe.left + 12, size().x - safe.right - 140),
      below,
      wide,
      std::min(304.f, hud.console.y - 8 - below)};
  return {card, skip, weather};
}

Part BeginnerTutorialOverlay::picture() {
  // Has to come first: INSTRUCTIONS has entries for six steps and none for COMPLETED, so
  // instruction() must not run then.
  if (_completion) return part({}, _completion);
  const Places places = this->places();
  const Step step = _tutorial->current_step();
  const double last = _hud.fire().last_force().value_or(0) / MAX_SHOOT_FORCE;
  // The spotlight uses the ideal force only in these cases, so the 0 passed otherwise never shows.
  const bool needs_force = step == SHOOT || _tutorial->was_dual_armed();
  const LessonNow now = {
      .step = step,
      .is_dual_armed = _tutorial->was_dual_armed(),
      .ideal_force = needs_force ? _tutorial->ideal_force() : 0,
      .last_force = last,
      .satellite = satellite().value_or(Rect())};
  // The skip button stays outside this choice, so the way out remains while a shot is open.
  return part(
      {},
      _match.flow.is_shot_open()  // nothing covers it
          ? Part()
          : part(
                {},
                TutorialSpotlight(now, _hud.places(), size(), safe(), _services.stage).shown(this->now(REAL)),
                part(at(places.card), instruction())),
      part(at(places.skip), button(BLUE, {Icon::SKIP, "PULAR TREINO"}, [this] { left(); })),
      step == WEATHER ? part(at(places.weather), weather()) : Part());
}

Part BeginnerTutorialOverlay::instruction() const {
  const Step step = _tutorial->current_step();
  const Instruction& it = INSTRUCTIONS[step - 1];
  const Instruction& lines = _tutorial->was_dual_armed() ? DUAL_ARMED : it;
  return part(
      Slab{NAVY, 15, 6, true},
      {.lay = ROW, .gap = 8, .inside = {10, 6, 12, 12}},
      part(
          Medallion{GOLD},
          {.least = 78, .down = CENTRE, .lay = COLUMN, .gap = -6, .pack = CENTRE},
          caption(format_text("{:02}", int(step)), 28),
          caption("DE 06", 13, 0xfef08a)),
      part(
          {.share = 1, .lay = COLUMN, .gap = 3},
          part(
              {.least = {0, 24}, .lay = ROW, .gap = 3},
              part(Header{}, {.share = 1, .inside = {6, 0, 6, 1}}, Shrinking{caption(it.header, 14)}),
              each(
                  std::size(INSTRUCTIONS),
                  [&](size_t i) {
                    // In step 3, pills 1 and 2 are green, 3 is gold, and 4 to 6 are navy with pale
                    // letters.
                    const int number = int(i) + 1;
                    return part(
                        Slab{
                            number < step    ? GREEN
                            : number == step ? GOLD
                                             : NAVY,
                            6,
                            2},
                        {.inside = {4, 0, 4, 2}},
                        caption(INSTRUCTIONS[i].pill, 13, number > step ? 0x93c5fd : WHITE));
                  })),
          part({.share = 1}, RichLine{lines.first_line, FIRST_LINE}),
          part({.share = 1}, RichLine{lines.second_line, SECOND_LINE})));
}

// The button doesn't emit left: it asks _tutorial for the completion card, and _completion is made
// in begin_step() when COMPLETED arrives.
Part BeginnerTutorialOverlay::weather() {
  return part(
      Slab{NAVY, 18, 7, true},
      {.solid = true, .lay = COLUMN, .gap = 7, .inside = {14, 12, 14, 14}},
      lesson_cards(Lesson::WEATHER),
      part(
          Slot{},
          {.least = {0, 24}, .inside = {8, 0, 8, 0}},
          Shrinking{caption(
              "A arena gira automaticamente entre os climas (Thor, Force, Lua, Vento Solar, Espelho e Morte "
              "2X) a "
              "cada 3 turnos!",
              14,
              0xfef08a)}),
      part({.across = CENTRE}, button(GREEN, {Icon::PLAY, "ENTENDI! IR P/ GRADUAÇÃO"}, [this] {
             _tutorial->show_completion_card();
           })));
}
