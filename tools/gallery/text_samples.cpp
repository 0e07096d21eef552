/*
 * Draws two sheets of text, one with sizes, weights, outlines and letters, the other with a chat,
 * paragraphs and sentences in tight boxes. Neither keeps any state: paint() fills the background,
 * centres a sheet of fixed size and draws everything in that sheet's coordinates. A panel has to
 * be drawn before its texts, because it is a filled box that would cover them.
 */
#include "gallery.h"

// How texts look: sizes, weights and outlines, paragraphs, coloured runs and emoji.
namespace {

constexpr Fill NIGHT = {0x18305f, 0x0a1331}, PANEL = {0x223d75, 0x14244b};
constexpr Colour PALE = 0x9db8ea, GOLD = 0xfcd34d, ROSE = 0xfb7185, MINT = 0x6ee7b7, SKY = 0x7dd3fc,
                 INK = 0x070d22;

void panel(Painter p, Rect box, const std::string& title) {
  const Shadow below = {{BLACK, 0.4}, {0, 5}, 12};
  p.draw(Box{.fill = PANEL, .corners = 18, .border = 2, .border_colour = 0x3c62ab, .shadow = below}, box);
  p.draw(
      Text{.text = title, .size = 13, .colour = PALE, .bold = 0.3, .across = BEGIN},
      {box.x + 20, box.y + 12, box.w - 40, 18});
}

struct TypeSheet {
  void paint(Painter p) const {
    p.draw(Box{.fill = NIGHT});
    // The panels fill these 1240 by 680 units with gaps of 20: 620 + 20 + 290 + 20 + 290 across,
    // 440 + 20 + 220 down.
    const Painter sheet = p.in(around(p.size() * 0.5, {1240, 680}));
    sizes(sheet);
    weights(sheet);
    outlines(sheet);
    alphabet(sheet);
  }

  static void sizes(Painter p) {
    panel(p, {0, 0, 620, 440}, "TAMANHOS");
    double y = 38;
    for (const int size : {42, 34, 28, 24, 20, 17, 15, 13, 12, 11, 10, 9, 8}) {
      // A row takes 1.26 times its size and a gap of 6, so the first needs 58.92 and the second
      // starts at 96.92. All thirteen end at about 416, inside the panel's 440.
      const double height = size * 1.26;
      const Text text = {.text = "Você quebrou o chão da vovó!", .size = double(size), .across = BEGIN};
      p.draw(text, {66, y, 540, height});
      p.draw(
          Text{.text = std::to_string(size), .size = 11, .colour = GOLD, .bold = 0.3, .across = END},
          {14, y, 34, height});
      y += height + 6;
    }
  }

  static void weights(Painter p) {
    panel(p, {640, 0, 290, 440}, "PESOS");
    double y = 44;
    for (const double bold : {0.0, 0.18, 0.28, 0.38, 0.48, 0.58}) {
      p.draw(Text{.text = "Campeões", .size = 36, .bold = bold, .across = BEGIN}, {660, y, 190, 48});
      p.draw(
          Text{.text = format_text("{:.2}", bold), .size = 13, .colour = GOLD, .across = END},
          {850, y, 58, 48});
      y += 64;
    }
  }

  static void outlines(Painter p) {
    panel(p, {950, 0, 290, 440}, "CONTORNOS");
    const Colour colours[] = {WHITE, GOLD, ROSE, MINT, SKY};
    // The number in the text is the width of its outline: 1, 3, 5, 7 and 9. The bound 5 must match
    // the length of colours.
    for (int i = 0; i < 5; ++i)
      p.draw(
          Text{
              .text = format_text("FOGO! {}", 1 + 2 * i),
              .size = 40,
              .colour = colours[i],
              .outline_colour = INK,
              .outline = 1.0 + 2 * i,
              .bold = 0.48},
          {950, 44 + 76 * i, 290, 68});
  }

  static void alphabet(Painter p) {
    panel(p, {0, 460, 1240, 220}, "LETRAS, NÚMEROS E FIGURAS");
    // Only the second and fourth runs end in a line break, so five runs make three lines, as many
    // as the style allows: letters, then figures and signs, then emoji.
    const RichText all = {
        .runs =
            {{"AÁÂÃÀBCÇDEÉÊFGHIÍJKLMNOÓÔÕPQRSTUÚVWXYZ ", WHITE, 0.3},
             {"aáâãàbcçdeéêfghiíjklmnoóôõpqrstuúvwxyz\n", PALE},
             {"0123456789 R$ 1.250,00 +15% −3 45° 2º 4ª ", GOLD, 0.3},
             {"“olá” ‘oi’ … — ?! #&* ★ ♥ ✔ → ▲\n", MINT},
             {"🔥💣🚀🏆🎯⚡❤️💎🛡️🌪️🕳️⛏️👍🏽🇧🇷😀😎🤖👻"}},
        .style = {.size = 28, .across = CENTRE, .lines = 3, .line_gap = 8}};
    p.draw(all, {24, 494, 1192, 176});
  }
};

struct Chat {
  void paint(Painter p) const {
    p.draw(Box{.fill = NIGHT});
    const Painter sheet = p.in(around(p.size() * 0.5, {1180, 640}));
    panel(sheet, {0, 0, 560, 640}, "CONVERSA DA SALA");
    sheet.draw(talk(), {24, 44, 512, 580});
    panel(sheet, {590, 0, 590, 300}, "PARÁGRAFOS");
    // Each side brings its own x, so the order in which the map goes through its keys doesn't
    // matter.
    for (const auto& [side, x] : std::map<Side, int>{{BEGIN, 610}, {CENTRE, 800}, {END, 990}})
      sheet.draw(
          Text{
              .text = "O vento virou: mire mais alto, segure a força e solte no guarda-chuva vermelho.",
              .size = 20,
              .across = side,
              .down = BEGIN,
              .lines = 9,
              .line_gap = 2},
          {x, 48, 170, 240});
    panel(sheet, {590, 330, 590, 310}, "QUANDO NÃO CABE");
    cut(sheet, {610, 372, 550, 37}, 1);
    cut(sheet, {610, 421, 340, 60}, 2);
    cut(sheet, {610, 493, 340, 129}, 3, 28);
    cut(sheet, {970, 421, 190, 201}, 8);
  }

  // Puts the same long sentence into each box, so that only the room, the number of lines and the
  // size differ between calls. The text keeps 12 units free on either side.
  static void cut(Painter p, Rect box, int lines, double size = 18) {
    p.draw(Box{.fill = {BLACK, 0.25}, .corners = 8}, box);
    p.draw(
        Text{
            .text =
                "Quem cair no buraco volta na próxima rodada com metade da vida, sem escudo, sem bônus de "
                "vento e com a torcida inteira da ilha rindo até o fim da partida, e mais um pouco.",
            .size = size,
            .across = BEGIN,
            .lines = lines,
            .yields = true},
        {box.x + 12, box.y, box.w - 24, box.h});
  }

  static RichText talk() {
    RichText all = {.style = {.size = 24, .across = BEGIN, .down = BEGIN, .lines = 30, .line_gap = 8}};
    // Adds two runs per message: the name in its colour, then the words with the line break at
    // their end. It writes into all by reference, so the order of the calls is the order of the
    // talk.
    const auto says = [&](const char* name, Colour colour, const char* text) {
      all.runs.push_back({std::string(name) + ": ", colour, 0.4});
      all.runs.push_back({std::string(text) + "\n", 0xe8f0ff});
    };
    says("Zé da Lua", GOLD, "🕳️ Quebra o chão dele pro Bungee!");
    says("Marília", ROSE, "calma 😅 o vento tá contra, 12 pra esquerda");
    says("Tião", MINT, "Deixa comigo… ângulo 63°, força 78% 🎯");
    says("Zé da Lua", GOLD, "BOOOOOOA! 💥💥💥 −1.250 de uma vez só, nem precisou do especial");
    says("Marília", ROSE, "❤️ você é o melhor 👏🏽👏🏽");
    says("Robô Cauã", SKY, "🤖 Minha vez. Recomendo que saiam de perto da ponte.");
    says("Tião", MINT, "⚡ corre!! 🏃🏽‍♂️");
    all.runs.push_back({"A equipe azul venceu em 14 rodadas. 🏆", GOLD, 0.3});
    return all;
  }
};

const Sample SHEET("text_sheet", [](App) { return [] { return part(TypeSheet{}, {}); }; });
const Sample CHAT("text_chat", [](App) { return [] { return part(Chat{}, {}); }; });

}  // namespace
