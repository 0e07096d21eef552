/*
 * Lays out a chat panel and sends what is typed or picked from ready phrases. picture() builds it
 * from the mode and a few switches; its buttons flip those switches, ask for moderation or call
 * send(), and the next picture() shows the result. Typed lines, shortcuts and phrases go through
 * send(), which adds the line here and then passes it to sent().
 */
#include "examples/chat_panel.h"

namespace {

struct Phrase {
  const char *caption, *text;
};
constexpr Phrase PHRASES[] = {
    {"⚡ Foca nele!", "⚡ Foca no alvo da frente!"},
    {"🛡️ Ajuda!", "🛡️ Preciso de cobertura aqui!"},
    {"🕳️ Bungee!", "🕳️ Quebra o chão dele pro Bungee!"},
    {"⏳ Delay!", "⏳ Administra o delay pra gente puxar turno duplo!"},
    {"🌪️ Olha o vento!", "🌪️ Cuidado! Olha a força do vento antes de atirar!"},
    {"📐 High Angle!", "📐 Vou mandar um High Angle calibrado agora!"},
    {"☄️ Vai de SS!", "☄️ Solta o Tiro Especial (SS) nele agora!"},
    {"⚡ Usa Dual!", "⚡ Ativa o Dual que esse turno é nosso!"},
    {"👋 Salve!", "👋 Salve rapaziada! Bom jogo pra todo mundo!"},
    {"😄 Tudo bem?", "😄 Opa, tudo bem aí galera? Bora jogar!"},
    {"👕 Bela roupa!", "👕 Caraca, que avatar lendário estiloso demais!"},
    {"🤝 Tamo junto!", "🤝 Tamo junto parceiro, confia na call!"},
    {"🔥 Bom tiro!", "🔥 Bom tiro! Mandou muito bem!"},
    {"😎 :D", "😎 :D Bora vencer essa!"},
    {"😂 KKKK", "😂 KKKK essa passou raspando demais!"},
    {"🏆 GG WP!", "🏆 GG WP! Partida insana demais!"}};

// The texts are taken by place in PHRASES, so a new phrase goes at its end, or these numbers must
// move too.
constexpr Phrase SHORTCUTS[] = {
    {"🔥 Bom", PHRASES[12].text},
    {"⚡ Foca", PHRASES[0].text},
    {"😎 :D", PHRASES[13].text},
    {"🛡️ Ajuda", PHRASES[1].text}};

}  // namespace

Part ChatPanel::picture() {
  // GLOBAL has no header and so no button to close the phrases or to unfold the panel; appear_as()
  // resets both.
  return part(
      Box{.fill = {0x0a1628, 0.9}, .corners = 10, .border = 1, .border_colour = 0x60a5fa},
      {.lay = COLUMN, .gap = 4, .inside = 6},
      _mode == GLOBAL ? Part() : header(),
      _phrases_open ? phrases() : Part(),
      _minimised ? Part() : body());
}

Part ChatPanel::header() {
  const bool combat = _mode == COMBAT;
  return part(
      {.lay = ROW, .gap = 4},
      button(BLUE, _to_team ? "🛡️ Equipe" : "💬 Todos", [this] { _to_team = !_to_team; }),
      !combat
          ? part({.share = 1})
          : each(
                SHORTCUTS,
                [this](const Phrase& it) { return button(NAVY, it.caption, [this, it] { send(it.text); }); }),
      !combat
          ? Part()
          : button(
                BLUE, _phrases_open ? "✖ Frases" : "💬 Frases", [this] { _phrases_open = !_phrases_open; }),
      button(RED, "🛡️", [this] { moderation_asked(); }),
      !combat ? Part() : button(NAVY, _minimised ? "▲" : "—", [this] {
        _minimised = !_minimised;
        // Phrases show even while the body is hidden, so minimising closes them as well.
        _phrases_open = false;
      }));
}

Part ChatPanel::phrases() {
  return part({.lay = GRID, .columns = 4, .gap = 4}, each(PHRASES, [this](const Phrase& it) {
                return button(NAVY, it.caption, [this, it] {
                  send(it.text);
                  _phrases_open = false;
                });
              }));
}

Part ChatPanel::body() {
  return part(
      {.share = 1, .lay = COLUMN, .gap = 4},
      part(
          {.share = 1, .lay = COLUMN, .gap = 2},
          scrolls(NEWEST),
          each(
              _lines,
              [this](const ChatLine& line) {
                const double bold = _mode == COMBAT ? 0 : 0.4;
                return RichText{
                    {{line.sender + ": ", line.to_team ? 0x38bdf8 : 0xfde047, bold}, {line.text}},
                    {.size = 13, .across = BEGIN, .lines = 4}};
              })),
      part(
          {.lay = ROW, .gap = 4},
          input(
              &_draft,
              {.size = 14, .across = BEGIN},
              "Digite sua mensagem...",
              {.least = {0, 36}, .share = 1},
              [this] { send(_draft.text); }),
          button(BLUE, "Enviar", [this] { send(_draft.text); })));
}

void ChatPanel::appear_as(Mode mode) {
  _mode = mode;
  // GLOBAL has no button for the team, so it's switched off there, and stays off on the way back
  // to COMBAT.
  _to_team = _to_team && mode != GLOBAL;
  _minimised = _phrases_open = false;
}

void ChatPanel::send(const std::string& text) {
  // Made before the draft is cleared: text may be _draft.text itself, which would then be empty.
  const ChatLine line = {_nickname, trimmed(text), _to_team};
  // A phrase leaves a half-typed draft alone. A draft of mere spaces is cleared but not sent.
  if (text == _draft.text) _draft.text.clear();
  if (line.text.empty()) return;
  add(line);
  sent(line);
}
