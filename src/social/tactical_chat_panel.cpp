/*
 * Draws a chat for one of three modes and passes on what the player says. Typed lines, shortcuts
 * and phrases all end in say(), which adds the channel and place chosen here. The panel itself
 * keeps only the draft, the channel and whether it's minimized or shows its phrases; picture() and
 * height() both follow from these, so a change to one usually needs the other. Lines are read from
 * the shared `Chat` at each drawing, and those of blocked players are skipped there.
 */
#include "social/tactical_chat_panel.h"

#include "kit/buttons.h"
#include "kit/teams.h"
#include "social/word_filter.h"

namespace {

constexpr double KEY = 44;           // high, in battle
// The 14 are the box's inner edge in picture(), 7 above the keys and 7 below.
constexpr double HEAD = KEY + 14;    // all that stays of a minimized panel
constexpr double MORE_PHRASES = 96;  // how much higher the panel is while they are shown
constexpr int LONGEST = 280;         // characters
constexpr Colour OWN = 0xffd700, NOTICE = 0xfde047, TO_TEAM = 0x38bdf8, TEXT = 0xf1f5f9;

struct QuickMessage {
  const char *label, *text;
};
// phrases() lays them out four in a row, so each kind fills a row. Their number is also written
// out in a tip in header().
constexpr QuickMessage QUICK_MESSAGES[] = {  // four of a kind: tactics, wind, company, reactions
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

// These take their texts by index: whoever moves a phrase above has to change the numbers here, or
// a key will say something other than its label.
constexpr QuickMessage SHORTCUTS[] = {
    {"🔥 Bom", QUICK_MESSAGES[12].text},
    {"⚡ Foca", QUICK_MESSAGES[0].text},
    {"😎 :D", QUICK_MESSAGES[13].text},
    {"🛡️ Ajuda", QUICK_MESSAGES[1].text}};

// Smaller than the kit's: many of them share the little room that a battle leaves.
Part small_key(
    Surface surface, std::string text, std::string tip_text, Reaction<> tapped, Colour colour = WHITE) {
  return part(
      Slab{surface, 10, 3.5},
      {.least = {KEY, KEY}, .across = WHOLE, .inside = {11, 1, 11, 5}},
      on_tap(tapped),
      tip(std::move(tip_text)),
      caption(std::move(text), 15, colour, surface.ink));
}

Colour colour_of(const ChatLine& line) {
  // Whoever has no seat gets the colour of team A. The player's own lines are gold in either team.
  return line.is_own ? OWN : TEAM_COLOURS[int(line.seat ? team_of(*line.seat) : Team::A)];
}

RichText written(const SpokenLine& it) {
  const ChatLine& line = it.line;
  const Text style = {.size = 15, .outline = 1.4, .across = BEGIN, .lines = 12};
  // Lines of the system have no name before them and leave here, before any name is filtered.
  if (line.channel == ChatChannel::SYSTEM) return {{{"📢 " + line.text, NOTICE}}, style};
  const std::string nickname = sanitize_text(line.nickname);
  // With a seat "[3P Ana] ", without one "[Ana] ".
  const std::string who =
      line.seat ? format_text("[{}P {}] ", number_of(*line.seat), nickname) : "[" + nickname + "] ";
  const std::string to = line.channel == ChatChannel::TEAM ? "[EQUIPE] " : "";
  return {{{to, TO_TEAM}, {who, colour_of(line), it.is_bold ? 0.3 : 0}, {line.text, TEXT}}, style};
}

}  // namespace

// Measured and painted from the same written() text, so that the room asked for in least() fits
// what is drawn.
void SpokenLine::paint(Painter p) const {
  written(*this).paint(p);
}
Vec SpokenLine::least(Painter p) const {
  return written(*this).least(p);
}

TacticalChatPanel::TacticalChatPanel(Social& social, Mode mode)
    : _social(social), _mode(mode), _draft{.most = LONGEST} {}

// What the player does

void TacticalChatPanel::submit() {
  // Taken out before the draft is emptied, which has to happen before the text is passed on.
  const std::string text = trimmed(_draft.text);
  _draft.text.clear();
  // With keep_writing(true), sending "oi" leaves the keyboard open, and sending nothing or just
  // blanks closes it.
  _draft.focused = _keeps_writing && !text.empty();
  // "/KICK 3p" is caught too, but handed over as it was typed. Where nobody has set an
  // interceptor, it's said like any other line.
  if (command_interceptor && lower_case(text).starts_with("/kick"))
    command_interceptor(text);
  else
    say(text);
}

void TacticalChatPanel::say(const std::string& text) {
  _social.chat->say(text, _channel, place());
}

// What he sees

double TacticalChatPanel::height() const {
  // In battle 204, or 204 + 96 = 300 with the phrases, and 44 + 14 = 58 when minimized.
  return _is_minimized ? HEAD : COMBAT_SIZE.y + (_is_quick_drawer_open ? MORE_PHRASES : 0);
}

Part TacticalChatPanel::picture() {
  // Without a header there's no key to change the channel, so here it stays at ALL.
  if (_mode == GLOBAL) return part({.lay = COLUMN, .gap = 8}, lines(), draft());
  const bool is_full = !_is_minimized;
  return part(
      Box{.fill = {{0x12264d, 0.94}, {0x0a1530, 0.94}},
          .corners = 14,
          .border = 2,
          .border_colour = 0x4a6cae},
      {.lay = COLUMN, .gap = 6, .inside = 7, .solid = true},
      header(),
      _is_quick_drawer_open ? phrases()
      : is_full             ? lines()
                            : Part(),
      is_full ? draft() : Part());
}

Part TacticalChatPanel::header() {
  const bool to_team = _channel == ChatChannel::TEAM;
  // Holds the channel as it was drawn: a tap sets the other one.
  const auto channel = [this, to_team] { _channel = to_team ? ChatChannel::ALL : ChatChannel::TEAM; };
  const Part channel_key = small_key(
      to_team ? NAVY : BLUE, to_team ? "🛡️ Equipe" : "💬 Todos", "", channel, to_team ? TO_TEAM : NOTICE);
  const auto moderate = [this] { moderation_asked(); };
  if (_mode == LOBBY)
    return part(
        {.lay = ROW, .gap = 6, .inside = {6, 0, 0, 0}},
        part(yielding(caption_from_left("CHAT DA SALA", 18)), {.least = {1, 0}, .share = 1}),
        channel_key,
        small_key(RED, "🛡️ Moderar", "Denunciar ou Bloquear Jogador na Sala", moderate));
  return part(
      {.lay = ROW, .gap = 5},
      channel_key,
      each(
          SHORTCUTS,
          [this](const QuickMessage& it) {
            return part(
                {.share = 1}, small_key(NAVY, it.label, it.text, [this, text = it.text] { say(text); }));
          }),
      small_key(
          BLUE,
          _is_quick_drawer_open ? "✖ Frases" : "💬 Frases",
          "Abrir/Fechar menu com 16 frases rápidas (Tático, Vento, Social, Reação)",
          [this] {
            // Opening the phrases unfolds the panel, and minimizing it below closes them. So the
            // two flags are never true together; otherwise picture() would draw phrases in a panel
            // that height() makes as low as its head.
            _is_quick_drawer_open = !_is_quick_drawer_open;
            _is_minimized = false;
          }),
      part(
          Slab{RED, 10, 3.5},
          {.least = KEY, .inside = {10, 8, 10, 12}},
          on_tap(moderate),
          tip("Denunciar ou Bloquear Jogador"),
          Icon{Icon::SHIELD, WHITE}),
      small_key(NAVY, _is_minimized ? "▲" : "—", "Minimizar / Expandir Chat", [this] {
        _is_minimized = !_is_minimized;
        _is_quick_drawer_open = false;
      }));
}

Part TacticalChatPanel::phrases() {
  constexpr int COLUMNS = 4;
  return part(
      {.lay = GRID, .columns = COLUMNS, .gap = 4}, each(int(std::size(QUICK_MESSAGES)), [this](int i) {
        // The first key of each row, 0, 4, 8 and 12, has its label in yellow, which marks where a
        // new kind begins. After a phrase is said, the lines come back.
        return small_key(
            NAVY,
            QUICK_MESSAGES[i].label,
            QUICK_MESSAGES[i].text,
            [this, i] {
              say(QUICK_MESSAGES[i].text);
              _is_quick_drawer_open = false;
            },
            i % COLUMNS ? Colour(0xe2e8f0) : Colour(NOTICE));
      }));
}

Part TacticalChatPanel::lines() const {
  const std::vector<ChatLine>& lines = _social.chat->lines(place());
  // The number of the first line still kept: with a count of 250 and 200 lines it's 50, and they
  // are known as 50 to 249. As the count grows while old lines drop out, a line keeps its number,
  // which its index alone wouldn't give.
  const int first = _social.chat->count(place()) - int(lines.size());
  return part(
      Slot{.border = 0x2f4f86},
      {.share = 1, .inside = {10, 5, 4, 5}},
      part({.lay = COLUMN, .gap = 2}, scrolls(NEWEST), each(int(lines.size()), [&](int i) {
             const ChatLine& line = lines[size_t(i)];
             // Asked anew at each drawing, so blocking someone also hides what he said before.
             // System lines and the player's own are never hidden.
             const bool is_hidden = line.channel != ChatChannel::SYSTEM && !line.is_own &&
                                    _social.blocks->is_blocked(line.nickname);
             // A hidden line leaves an empty part, and the numbers of the others don't shift.
             return is_hidden ? Part() : part(SpokenLine{line, _mode != COMBAT}, {}, who(first + i));
           })));
}

Part TacticalChatPanel::draft() {
  return part(
      {.lay = ROW, .gap = 6},
      input(
          &_draft,
          {.size = 15, .across = BEGIN},
          "Digite sua mensagem...",
          {.least = {0, KEY}, .share = 1},
          [this] { submit(); }),
      small_key(BLUE, "Enviar", "", [this] { submit(); }));
}
