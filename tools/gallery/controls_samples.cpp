/*
 * Puts the kit's controls and lists into small working widgets that can be pressed, typed into and
 * scrolled. The widgets own what the controls change and pass them pointers or callbacks, so the
 * next picture shows the new state. Samples keep a widget in a shared_ptr for that reason. Some
 * also send input to the stage beforehand, to open with a menu, a tip or a half-typed word.
 * Ranking and Chatting change by themselves through endless tasks that their constructors start.
 */
#include "engine/tree/show.h"
#include "gallery.h"
#include "kit/buttons.h"
#include "kit/light.h"

// What players press, drag, choose from and type into.
namespace {

constexpr Fill DAWN = {0x16294f, 0x3a2f66};

// The least width of 130 makes the controls to the right of short labels begin on one line.
Part label(std::string text) {
  return part(caption_from_left(std::move(text), 17, 0xc7e4ff), {.least = {130, 0}});
}

// A list passes below the title's edge.
Part titled(std::string title, Vec size, Part content, Edges inside = {20, 20, 20, 8}) {
  return part(
      Panel{},
      {.least = size},
      part(
          {.lay = COLUMN, .inside = {7, 7, 7, 12}},
          part({.least = {0, 44}}, caption(std::move(title), 23)),
          part({.share = 1, .inside = inside}, std::move(content))));
}

class Settings : public Widget {
 public:
  // Typing goes to the name from the start. The sample with proposed text relies on this, as it
  // presses no field first.
  Settings() { _name.focused = true; }

 private:
  static inline const Text WRITTEN = {.size = 18, .bold = 0.1, .across = BEGIN};

  Part line(const char* name, Part control) {
    return part({.lay = ROW, .gap = 12}, label(name), part({.share = 1}, std::move(control)));
  }

  Part picture() override {
    const std::vector<Choice> modes = {
        {"1 contra 1"}, {"2 contra 2"}, {"3 contra 3", false}, {"Todos contra todos"}};
    const Place field = {.least = {0, 44}, .across = WHOLE};
    // The controls get the addresses of this widget's fields and write to them directly, so the
    // widget has to outlive the picture.
    return titled(
        "OPÇÕES",
        {620, 560},
        part(
            {.lay = COLUMN, .gap = 14},
            line("Apelido", input(&_name, WRITTEN, "Como te chamam?", field)),
            line("Senha", input(&_word, WRITTEN, "Pelo menos 6 letras", field)),
            line("Recado", input(&_note, WRITTEN, "Escreva algo…", field)),
            line("Música", slider(&_music, field)),
            line(
                "Efeitos",
                slider(
                    &_effects,
                    field,
                    nullptr,
                    {.fill = {0xfff3a0, 0xe08c12}, .track = 0x2a1606, .corner = 6})),
            line("Modo", drop_down(&_mode, WRITTEN, modes, {.least = {300, 44}, .across = BEGIN})),
            part({.share = 1}),
            part(
                {.lay = ROW, .gap = 12, .pack = END},
                button(RED, "APAGAR", nullptr),
                part({}, tip("Guarda tudo neste aparelho"), button(GREEN, "SALVAR", [this] {
                       _name.focused = false;
                     })))));
  }

  // most limits the length of the text; masked hides the letters of the second field.
  Typing _name = {.text = "Capivara", .most = 16}, _word = {.text = "segredo", .masked = true}, _note;
  double _music = 0.7, _effects = 0.35;
  int _mode = 1;
};

const Sample CONTROLS("controls", [](App) {
  const auto settings = std::make_shared<Own<Settings>>();
  return [settings] { return part(Box{DAWN}, {}, *settings); };
});

const Sample DROP_DOWN("controls_open", [](App app) {
  const auto settings = std::make_shared<Own<Settings>>();
  const auto opened = [settings] { return part(Box{DAWN}, {}, *settings); };
  // The stage must show the controls before input can reach them. Returning the same function
  // afterwards keeps the same settings, and with them the effect of the input.
  app.stage.shows(opened);
  // Found by the text that the closed menu shows, which is the choice at _mode = 1. Another
  // initial mode needs another text here.
  app.stage.press("2 contra 2");
  app.stage.release();
  return opened;
});

const Sample PROPOSED("controls_proposed", [](App app) {
  const auto settings = std::make_shared<Own<Settings>>();
  const auto opened = [settings] { return part(Box{DAWN}, {}, *settings); };
  app.stage.shows(opened);
  inside::propose(app.stage, " valente");  // as a desktop's input method does
  return opened;
});

// place counts from 1, since place - 1 is the index: 1 gives gold, 3 bronze, and 4 or more navy.
// Zero would read before the array.
Part medal(int place) {
  constexpr Surface FIRST[] = {GOLD, SILVER, BRONZE};
  return part(
      Slab{place <= 3 ? FIRST[place - 1] : NAVY, 10, 3},
      {.least = {46, 40}, .inside = {0, 0, 0, 3}},
      caption(std::to_string(place), 18));
}

const Sample TIP("tip", [](App app) {
  // The tip needs a pointer resting on its button, so this point has to follow if the layout moves
  // the button.
  app.stage.point({700, 360});
  return [] {
    return part(
        Box{DAWN},
        {},
        part(
            {},
            tip("Os itens que você escolhe aqui vão com você para a próxima batalha."),
            part({.least = {220, 52}}, button(GOLD, "ARSENAL", [] {}))));
  };
});

// Its players overtake each other. The chosen one keeps his sparks, and the finger on a row goes with it.
class Ranking : public Widget {
 public:
  Ranking() {
    // Points fall by 1777 a place, from 182473 to 6550, so the list starts in order and stays
    // above zero.
    for (int i = 1; i <= 100; ++i) _players.push_back({format_text("Jogador {}", i), 184'250 - i * 1'777});
    // A name and not an index, because players change their index while they compete.
    _chosen = _players[4].name;
    // Comes last because the task swaps entries of _players, which must be filled by then.
    compete();
  }

 private:
  struct Player {
    std::string name;
    int points;
  };

  Task compete() {
    // The index runs through 3, 4, 9, 6, 5, 7 and back to 3. i + 1 is therefore at most 10, well
    // inside the hundred players.
    for (size_t i = 3;; i = 3 + i * 5 % 7) {
      co_await seconds(0.8);
      std::swap(_players[i], _players[i + 1]);
      // Swaps the points back after the whole players were swapped. The points so stay with the
      // place, and the list remains sorted while the names move.
      std::swap(_players[i].points, _players[i + 1].points);
    }
  }

  Part row(const Player& it, int place) {
    const bool chosen = it.name == _chosen;
    // who() ties the row to the player's name instead of its position, so what belongs to a row
    // moves along with it. The tap keeps its own copy of the name, because the entry behind the
    // reference may hold another player by then.
    return part(
        Slab{chosen ? BLUE : NAVY, 12, 4},
        {.least = {0, 58}, .across = WHOLE, .lay = ROW, .gap = 12, .inside = {10, 5, 18, 9}},
        who(it.name),
        on_tap([this, name = it.name] { _chosen = name; }),
        medal(place),
        part(caption_from_left(it.name, 19), {.share = 1}),
        !chosen ? Part()
                : part(
                      Particles{
                          .amount = 24,
                          .life = 1.4,
                          .already = 1.4,
                          .stay = false,
                          .area = {120, 26},
                          .spread = PI,
                          .speed = {4, 18},
                          .size = {7, 15},
                          .colours = {{0xfff3a0, 0.0}, 0xfde047, {0xfde047, 0.0}},
                          .picture = puff(),
                          .glowing = true},
                      {.least = {120, 0}}),
        caption(with_dots(it.points), 18, 0xfde047));
  }

  Part picture() override {
    // Starts at zero for each picture and is raised before use, so the first row gets place 1. The
    // rows have to be made in the list's order.
    int place = 0;
    return titled(
        "RANKING",
        {560, 600},
        part(
            {.lay = COLUMN, .gap = 6, .inside = {2, 14, 14, 12}},
            scrolls(DOWN, &_place),
            each(_players, [&](const Player& it) { return row(it, ++place); })),
        {20, 3, 14, -3});
  }

  std::vector<Player> _players;
  std::string _chosen;
  // The list opens scrolled down past its first row. It is kept here so that the place lasts
  // between pictures.
  Vec _place = {0, 96};
};

const Sample LONG_LIST("long_list", [](App) {
  const auto ranking = std::make_shared<Own<Ranking>>();
  return [ranking] { return part(Box{DAWN}, {}, *ranking); };
});

// The whole widget is turned by about 8 degrees and made smaller, so its clipping and its touches
// have to follow the same turn.
const Sample TURNED_LIST("turned_list", [](App) {
  const auto ranking = std::make_shared<Own<Ranking>>();
  return [ranking] { return part(Box{DAWN}, {}, part({.turn = 0.14, .scale = 0.9}, *ranking)); };
});

struct Shelf {
  const char* name;
  Colour light;
};
constexpr Shelf SHELVES[] = {
    {"OFERTAS DO DIA", 0xfacc15},
    {"CHAPÉUS", 0x38bdf8},
    {"ROUPAS", 0xa855f7},
    {"ÓCULOS", 0x4ade80},
    {"MOCHILAS", 0xfb7185}};

// The empty tap makes the card something to press, so a drag along the shelf begins on a pressable
// part. Prices rise with the number: ware 12 costs 10800.
Part ware(int number, Colour light) {
  return part(
      Card{light, 0x23316b, 0x121a40, light},
      {.least = {128, 0}, .inside = {8, 10, 8, 10}},
      on_tap([] {}),
      part(caption(std::to_string(number), 40, light.mixed(WHITE, 0.6)), {.at = {0, -14}}),
      part(caption(with_dots(900 * number), 16, 0xfde047), {.down = END}));
}

// Scrolls across inside a list that scrolls down, so the direction of a drag matters. It passes no
// variable for its place, unlike Ranking.
Part shelf(const Shelf& it) {
  constexpr int NUMBERS[] = {1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12};
  return part(
      {.lay = COLUMN, .gap = 6},
      part({.inside = {4, 0, 0, 0}}, caption_from_left(it.name, 20)),
      part(
          {.least = {0, 176}, .across = WHOLE, .lay = ROW, .gap = 12, .inside = {4, 2, 4, 16}},
          scrolls(ACROSS, nullptr, {.thumb = {it.light, 0.8}}),
          each(NUMBERS, [&](int number) { return ware(number, it.light); })));
}

const Sample NESTED_LISTS("nested_lists", [](App) {
  return [] {
    return part(
        Box{DAWN},
        {},
        titled(
            "LOJA",
            {760, 620},
            part({.lay = COLUMN, .gap = 14, .inside = {0, 14, 14, 10}}, scrolls(DOWN), each(SHELVES, shelf)),
            {20, 3, 14, -3}));
  };
});

class Chatting : public Widget {
 public:
  Chatting() { talk(); }

 private:
  struct Line {
    std::string who, text;
    Colour colour;
  };

  Task talk() {
    static constexpr std::pair<const char*, const char*> SAID[] = {
        {"Ana", "Salve rapaziada! Bom jogo pra todo mundo!"},
        {"Rui", "Opa, tudo bem aí galera?"},
        {"Eva", "Cuidado com o vento antes de atirar, ele virou agora mesmo e está bem mais forte! 🌪️"},
        {"Ana", "Foca no alvo da frente ⚡"},
        {"Leo", "KKKK essa passou raspando 😂"}};
    // The first 16 lines come at once and fill the chat; the wait starts at i = 15 and then
    // follows each line.
    for (int i = 0;; ++i) {
      const auto& [who, text] = SAID[i % 5];
      _lines.push_back({who, text, Colour(i % 2 ? 0x38bdf8 : 0xfde047)});
      if (i > 14) co_await seconds(1.5);
    }
  }

  Part picture() override {
    // The tap copies the name because _lines grows, and growing can move the line that the
    // reference points to.
    const auto line = [this](const Line& it) {
      return part(
          RichText{
              {{it.who + ": ", it.colour, 0.4}, {it.text, 0xe6f1ff}},
              {.size = 17, .across = BEGIN, .lines = 5}},
          {},
          on_tap([this, who = it.who] { _draft.text = "@" + who + " ", _draft.focused = true; }));
    };
    // Given to both the field and the button, so the two ways of sending behave alike.
    const auto send = [this] {
      // A draft of nothing but spaces adds no line, yet it is cleared below like the others.
      if (!trimmed(_draft.text).empty()) _lines.push_back({"Você", trimmed(_draft.text), 0x4ade80});
      // Replaces the whole Typing, so the limit of 120 has to be given again.
      _draft = {.most = 120};
    };
    return titled(
        "CONVERSA",
        {560, 560},
        part(
            {.lay = COLUMN, .gap = 12},
            part(
                Slot{},
                {.share = 1},
                part(
                    {.inside = 10},
                    part(
                        {.lay = COLUMN, .gap = 5, .inside = {0, 0, 12, 0}},
                        scrolls(NEWEST),
                        each(_lines, line)))),
            part(
                {.lay = ROW, .gap = 10},
                part(
                    {.share = 1},
                    input(
                        &_draft,
                        {.size = 17, .across = BEGIN},
                        "Digite sua mensagem…",
                        {.least = {0, 46}, .across = WHOLE},
                        send)),
                button(BLUE, "ENVIAR", send))));
  }

  std::vector<Line> _lines;
  Typing _draft = {.most = 120};
};

const Sample CHAT("chat", [](App) {
  const auto chat = std::make_shared<Own<Chatting>>();
  return [chat] { return part(Box{DAWN}, {}, *chat); };
});

}  // namespace
