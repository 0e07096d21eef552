/*
 * Builds the row of three cards for a lesson. lesson_cards() picks a row of CARDS by the lesson's
 * value and a Room by where the cards appear; shown() then lays out each card as head, scene,
 * title and text. A scene is made by a function that is called anew for each layout, and its
 * things are placed round the middle of the Limelight. The rows of CARDS have to follow the order
 * of Lesson.
 */
#include "battle/tutorial/lesson_cards.h"

#include "kit/light.h"
#include "kit/weapon_icons.h"

namespace {

// title and tag are tested by their first character, so a card without one needs an empty string,
// not null. scene is a plain function pointer, so the lambdas in CARDS can't capture anything.
struct LessonCard {
  const char* head;
  const char* title;  // empty: the head is one
  const char* text;
  Surface surface;
  Part (*scene)();
  const char* tag;  // across the scene's foot; may be empty
  // A card without a tag may leave this out, as nothing reads it then.
  Surface tag_surface = {};
};

constexpr Surface CARD_BLUE = {0x0ea5e9, 0x0369a1, 0x0c3a64, 0x7dd3fc},
                  CARD_GOLD = {0xf59e0b, 0xb45309, 0x6e2c08, 0xfef08a},
                  CARD_PURPLE = {0x9333ea, 0x581c87, 0x360e58, 0xd8b4fe},
                  CARD_RUBY = {0xd62447, 0x850d29, 0x4c0517, 0xffb8c7};

const Picture WIND = {"src/assets/ui/battle_hud_modern/item_wind.png"},
              DUAL = {"src/assets/ui/battle_hud_modern/item_dual.png"},
              BUNGEE = {"src/assets/ui/battle_hud_modern/item_bungee.png"},
              SATELLITE = {"src/assets/ui/satellite/satellite_lv5_hyper.png"},
              SOLDIER = {"src/assets/vehicles/default_composed/toy_soldier.png"},
              ENGINEER = {.path = "src/assets/vehicles/default_composed/toy_engineer.png", .mirrored = true};

// Around the scene's middle.
Part thing(auto look, Vec at, double size) {
  // at is the thing's middle. In the first card the weapon at -34 with size 62 spans -65 to -3,
  // and the wind at 34 with size 60 spans 4 to 64, which leaves 7 between them.
  return part(look, exactly(around(at, size)));
}
Part scene(auto... things) {
  return part({.lay = POINT}, std::move(things)...);
}

// A shot becomes stronger on its way through a column of light.
struct ForceBeam {
  void paint(Painter p) const {
    shine(p, {0, -42}, {0, 42}, 46, {0x38bdf8, 0.9}, {0x38bdf8, 0.5});
    shine(p, {0, -42}, {0, 42}, 18, {WHITE, 0.9}, {WHITE, 0.7});
    // The first line ends at -4 and the second begins at 4, so the shot changes its look inside
    // the beam, whose axis is 0.
    const std::vector<Vec> before = {{-62, 20}, {-44, 4}, {-24, -8}, {-4, -14}},
                           after = {{4, -14}, {24, -10}, {44, 2}};
    // Each line is drawn twice, the wider INK first: 7 under 3.5 leaves a rim of 1.75 on both
    // sides, 13 under 8.5 one of 2.25.
    p.line(before, {.colour = INK, .width = 7, .round = true});
    p.line(before, {.colour = 0xbae6fd, .width = 3.5, .round = true});
    p.line(after, {.colour = INK, .width = 13, .round = true});
    p.line(after, {.colour = 0xfde047, .width = 8.5, .round = true});
  }
};

struct Limelight {  // the dark spot on which a scene is played
  void paint(Painter p) const {
    // reach holds half the spot's width and height. In a part of 180 by 100 it's 82.8 and 48. From
    // a width of 200 on the limit of 92 holds, so the spot grows no broader on wider cards.
    const Vec middle = p.all().centre(), reach = {std::min(92.f, p.size().x * 0.46f), p.size().y * 0.48f};
    p.disc(middle, reach + Vec(2.5, 2.5), INK);
    p.disc(middle, reach, {{0x13295a, 0.95}, {0x081430, 0.95}});
  }
};

// clang-format off
const LessonCard CARDS[][3] = {
  {{"PASSOS 1–3", "Ângulo, Força & Vento (00–26)",
    "Mire no alvo, calibre as 4 barras com o pino LAST e use o vento a seu favor!", CARD_BLUE,
    [] { return scene(thing(WeaponIcon{ShotEffect::SPRING_BULLET}, {-34, -4}, 62), thing(WIND, {34, -4}, 60)); },
    "00-26", BLUE},
   {"PASSO 4", "Ordem de +Delay & Turno Duplo",
    "Tiros leves custam menos +Delay no quadro e ativam JOGA DE NOVO!", CARD_GOLD,
    [] { return scene(thing(Icon{Icon::HOURGLASS}, {-32, -6}, 56), thing(Icon{Icon::BOLT, 0xfde047}, {32, -6}, 58)); },
    "JOGA DE NOVO!", GREEN},
   {"PASSOS 5–6", "Itens, Thor & Climas da Arena",
    "Use Dual (+Delay), evolua o Satélite Thor e domine os Climas da Arena (Thor, Force +30% e Morte 2X)!", CARD_PURPLE,
    [] { return scene(thing(WeaponIcon{ShotEffect::MISSILE_BARRAGE}, {-58, 8}, 48), thing(DUAL, {58, 8}, 48),
                      thing(SATELLITE, {0, -2}, 84)); },
    ""}},

  {{"THOR (Lv.1–6)", "",
    "Todo dano carrega o Satélite! No clima THOR, cada tiro que acerta dispara um raio extra do céu!", CARD_GOLD,
    [] { return scene(thing(SATELLITE, {-22, -4}, 70), thing(Icon{Icon::BOLT, 0xfde047}, {40, -2}, 48)); },
    "RAIO ORBITAL EXTRA", GOLD},
   {"FORCE +30%", "",
    "Surge uma coluna vertical de luz na arena: todo tiro que atravessar o feixe ganha +30% de dano!", CARD_BLUE,
    [] { return scene(part(ForceBeam{}, {.lay = POINT}), thing(WeaponIcon{ShotEffect::SPRING_BULLET}, {54, 8}, 40)); },
    "FEIXE +30% DANO", BLUE},
   {"MORTE 2X", "",
    "Escalada decisiva: dobra em 2X o dano de todos os disparos na arena!", CARD_RUBY,
    [] { return scene(thing(Icon{Icon::BURST, 0xf23857}, {0, -4}, 84), thing(Icon{Icon::SKULL}, {0, -4}, 46)); },
    "2X DANO NOS TIROS", RED}},

  {{"REGRA #1", "Tiro 1 Aéreo vs S2 Subterrâneo",
    "Nos 3 escavadores, o Tiro 1 vai pelo ar e o S2 mergulha sob a rocha sem vento!", CARD_BLUE,
    [] { return scene(thing(SOLDIER, {-44, -6}, 92), thing(ENGINEER, {44, -6}, 92),
                      part(caption("VS", 20, 0xfde047), exactly(around({0, -8}, {40, 26})))); },
    "S2 SUBSOLO", GOLD},
   {"REGRA #2", "Controle o +Delay",
    "Confira sempre o aviso Pós-Tiro na Ordem de Turno para encaixar 2 turnos seguidos!", CARD_GOLD,
    [] { return scene(thing(Icon{Icon::HOURGLASS}, {-32, -6}, 56), thing(Icon{Icon::BOLT, 0xfde047}, {32, -6}, 58)); },
    "PÓS-TIRO: 2 TURNOS!", GREEN},
   {"REGRA #3", "Bungee (Abismo)",
    "Destruir o chão sob o rival derruba no abismo e elimina na hora!", CARD_PURPLE,
    [] { return scene(thing(BUNGEE, {0, -6}, 74)); },
    "QUEDA FATAL!", RED}},
};
// clang-format on

Text in_lines(Text text, int lines) {
  text.lines = lines;
  return yielding(std::move(text));
}

struct Room {  // over the battle there's less than in a window
  double scene, text, text_size;
};
// The first number scales the drawings, the second is the least height of the slot for the words.
// In a window, the satellite of size 84 comes out at 109.2.
constexpr Room IN_BATTLE = {1, 66, 14}, IN_WINDOW = {1.3, 92, 16};

// An empty tag or title gives an empty Part rather than a caption without words, so neither the
// tag's Slab nor the title's least height of 24 appears.
Part shown(const LessonCard& it, const Room& room) {
  return part(
      Slab{it.surface, 14, 6},
      {.share = 1, .lay = COLUMN, .gap = 5, .inside = {9, 9, 9, 14}},
      part(Slot{.border = it.surface.rim}, {.least = {0, 26}}, caption(it.head, 15, GOLD.rim)),
      part(
          Limelight{},
          {.share = 1},
          part({.across = CENTRE, .down = CENTRE, .lay = POINT, .scale = room.scene}, it.scene()),
          *it.tag
              ? part(
                    Slab{it.tag_surface, 8, 2},
                    {.at = {0, 3}, .least = {0, 22}, .across = CENTRE, .down = END, .inside = {8, 0, 8, 2}},
                    caption(it.tag, 13))
              : Part()),
      *it.title ? part({.least = {0, 24}}, Shrinking{caption(it.title, 16)}) : Part(),
      part(
          Slot{{0x060f26, 0.85}, {0x060f26, 0.7}, {it.surface.rim, 0.35}},
          {.least = {0, room.text}, .inside = {8, 4, 8, 5}},
          in_lines(caption(it.text, room.text_size, 0xf1f8ff), 5)));
}

}  // namespace

Part lesson_cards(Lesson lesson) {
  // The 3 is the length of a row in CARDS, and both have to change together. WEATHER gets the
  // smaller Room because its cards share the glass with the battle and the instruction card.
  return part({.share = 1, .lay = ROW, .gap = 12}, each(3, [&](int i) {
                return shown(CARDS[int(lesson)][i], lesson == Lesson::WEATHER ? IN_BATTLE : IN_WINDOW);
              }));
}

std::vector<std::string> pictures_of_lessons() {
  std::vector<std::string> all;
  // This list is kept by hand: a Picture added above has to be added here too, or its path is
  // missing from the result. What Icon and WeaponIcon draw isn't part of it.
  for (const Picture* it : {&WIND, &DUAL, &BUNGEE, &SATELLITE, &SOLDIER, &ENGINEER}) all.push_back(it->path);
  return all;
}
