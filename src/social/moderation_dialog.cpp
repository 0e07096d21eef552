/*
 * Collects the players who may be meant once, on opening, and then goes by the name in the field.
 * Choosing from the list merely copies a nickname there; block() and report() read the field, and
 * target() looks for a candidate of the same key, who adds his device id and what he said. Both
 * first pass names_somebody_else(). Whatever happens ends in tell(), whose tone and text picture()
 * shows at the bottom.
 */
#include "social/moderation_dialog.h"

#include "kit/buttons.h"
#include "profile/seat_names.h"
#include "social/nicknames.h"
#include "social/word_filter.h"

namespace {

constexpr Vec LEAST = {940, 540}, MOST = {1040, 570};

Part label(std::string text) {
  return caption_from_left(std::move(text), 15, 0xbae6fd);
}

Part excerpt_line(const std::string& excerpt) {
  Text text = {
      .text = "Trecho recente: \"" + excerpt + "\"",
      .size = 14,
      .colour = 0xc7d6f2,
      .across = BEGIN,
      .lines = 2};
  // accusation() keeps the same 36 free when there's no excerpt, so that the fields below don't
  // move. Change both together.
  return part(text, {.least = {0, 36}});
}

}  // namespace

ModerationDialog::ModerationDialog(Social& social, const GlobalGame& game, ModerationContext context)
    : _social(social), _context(context) {
  const bool is_global = context == ModerationContext::GLOBAL_CHAT;
  const NextMatch& match = game.next_match;
  // From the newest line back, so that each player's excerpt is the last thing he said.
  for (const ChatLine& line :
       std::views::reverse(social.chat->lines(is_global ? Chat::GLOBAL : Chat::ROOM))) {
    if (line.is_own || line.channel == ChatChannel::SYSTEM) continue;
    Candidate it = {line.nickname, line.nickname, "", line.text};
    if (line.seat) {
      const RosterEntry& entry = match.seats[*line.seat];
      it.label = format_text("{}P {}", number_of(*line.seat), line.nickname);
      // Lines are remembered longer than seats are held. The device id is taken only if the seat
      // still belongs to the same nickname, or a block would hit whoever sat down there later. A
      // bot gets none.
      if (!entry.is_bot && nickname_key(entry.nickname) == nickname_key(line.nickname))
        it.device_id = entry.device_id;
    }
    add_candidate(it);
  }
  if (context == ModerationContext::ROOM_CHAT)  // also players who have said nothing
    for (const Seat seat : ALL_SEATS) {
      // Those who have spoken are listed already and keep their excerpt, since add_candidate()
      // refuses a second entry.
      const RosterEntry& entry = match.seats[seat];
      const bool is_here = match.plays(seat) && entry.is_connected && !entry.kicked_by_host;
      if (!is_here || seat == match.local_player_slot_idx) continue;
      add_candidate(
          {entry.nickname,
           format_text("{}P {}", number_of(seat), entry.nickname),
           entry.is_bot ? "" : entry.device_id});
    }
  // The last speaker is preselected. With nobody to choose, _chosen stays 0 and the field empty.
  if (!_candidates.empty()) _chosen = 1, choose();
  social.blocks->sync_from_server();
}

// Leaves out the player himself and names that belong to nobody, and keeps the first entry of each
// key: "Ana" after "3P ANA" adds nothing. So target() finds at most one match. Only the
// constructor calls this, which keeps pointers into the list valid afterwards.
void ModerationDialog::add_candidate(const Candidate& candidate) {
  const std::string key = nickname_key(candidate.nickname);
  const auto is_he = [&](const Candidate& it) { return nickname_key(it.nickname) == key; };
  const bool is_nobody =
      is_nobodys_name(key) || key == "sistema" || key == nickname_key(_social.chat->nickname());
  if (is_nobody || std::ranges::any_of(_candidates, is_he)) return;
  _candidates.push_back(candidate);
  _candidates.back().label = sanitize_text(candidate.label);  // once: there may be hundreds
}

// Goes by the field and not by _chosen: typing "[3P] ana" also finds the candidate Ana, with
// device id and excerpt.
const ModerationDialog::Candidate* ModerationDialog::target() const {
  const std::string key = nickname_key(_name.text);
  const auto it = std::ranges::find_if(
      _candidates, [&](const Candidate& it) { return nickname_key(it.nickname) == key; });
  return it != _candidates.end() ? &*it : nullptr;
}

// What the player does

void ModerationDialog::choose() {
  // Entry 0 leaves the field as it is. Otherwise the field is rebuilt whole, so its length limit
  // has to be carried over.
  if (_chosen > 0) _name = {.text = _candidates[size_t(_chosen) - 1].nickname, .most = _name.most};
}

void ModerationDialog::tell(Tone tone, std::string text) {
  _tone = tone;
  _status = std::move(text);
}

// Compares keys, so that the player's own name is recognised with a seat before it or in capitals
// too. When it returns false, the status already says why.
bool ModerationDialog::names_somebody_else(const char* if_nobody, const char* if_himself) {
  const std::string key = nickname_key(_name.text);
  const bool is_himself = key == nickname_key(_social.chat->nickname());
  if (key.empty() || is_himself) tell(Tone::MIND_THIS, is_himself ? if_himself : if_nobody);
  return !key.empty() && !is_himself;
}

void ModerationDialog::block() {
  if (!names_somebody_else(
          "⚠️ Selecione ou digite o apelido do jogador para bloquear.",
          "⚠️ Você não pode bloquear o próprio perfil."))
    return;
  // The seat is cut off: "3P Ana" is blocked as "Ana". For a name that fits no candidate there's
  // no device id to give, and the block rests on the name alone.
  const std::string name = extract_clean_nickname(_name.text);
  const Candidate* const known = target();
  if (_social.blocks->block_player(name, known ? known->device_id : ""))
    tell(Tone::DONE, format_text("🚫 '{}' foi bloqueado! Todas as mensagens dele foram ocultadas.", name));
  else
    tell(Tone::FAILED, "⚠️ Apelido inválido para bloqueio.");
}

Task ModerationDialog::report() {
  if (!names_somebody_else(
          "⚠️ Selecione ou digite o apelido do jogador que deseja denunciar.",
          "⚠️ Você não pode denunciar o próprio perfil."))
    co_return;
  tell(Tone::MIND_THIS, "⏳ Registrando denúncia no servidor...");
  // What the candidate knows goes into the request before the wait; nothing reads him afterwards.
  const Candidate* const known = target();
  const std::string refusal = co_await _social.reports->report_player(
      {.nickname = _name.text,
       .device_id = known ? known->device_id : "",
       .message_excerpt = known ? known->excerpt : "",
       .reason = REPORT_REASONS[_reason],
       .context = _context});
  // An empty refusal means success; any other text is shown as the cause.
  if (refusal.empty())
    tell(Tone::DONE, "✅ Denúncia registrada! Nossa equipe analisará em até 24h.");
  else
    tell(
        Tone::FAILED,
        format_text(
            "⚠️ Falha ao registrar denúncia ({}). Você pode bloquear o jogador imediatamente.", refusal));
}

void ModerationDialog::unblock(const std::string& nickname) {
  _social.blocks->unblock_player(nickname);
  tell(Tone::UNDER_WAY, format_text("🔓 Jogador '{}' desbloqueado.", nickname));
}

// What he sees

Part ModerationDialog::picture() {
  return window(
      {.title = "🛡️ CENTRAL DE MODERAÇÃO E CHAT SEGURO", .least = LEAST, .most = MOST},
      part(
          {.lay = COLUMN, .gap = 10},
          part(
              {.lay = ROW, .gap = 12},
              part(
                  Text{
                      .text =
                          "Denuncie condutas abusivas ou silencie jogadores indesejados com efeito imediato.",
                      .size = 15,
                      .colour = 0xc7d6f2,
                      .across = BEGIN,
                      .lines = 2},
                  {.share = 1}),
              back_button(Sign(Icon::CROSS), [this] { closed(); })),
          part(
              {.share = 1, .lay = ROW, .gap = 16},
              part({.share = 1.18}, accusation()),
              part({.share = 0.95}, blocked())),
          part({.least = {0, 56}}, status(_tone, _status))));
}

Part ModerationDialog::accusation() {
  // The entry for typing comes first, which is why _chosen counts candidates from 1. The reasons
  // must keep the order of REPORT_REASONS, as report() uses the index.
  std::vector<Choice> players = {{"✍️ Digitar apelido manualmente..."}}, reasons;
  for (const Candidate& it : _candidates) players.push_back({"👤 " + it.label});
  for (const ReportReason& it : REPORT_REASONS) reasons.push_back({it.label});
  const Text written = {.size = 16, .across = BEGIN};
  const Candidate* const known = target();
  // Becomes false when another name is typed over the chosen one, so that no excerpt stands beside
  // a name it doesn't belong to.
  const bool is_chosen = known && _chosen > 0 && known == &_candidates[size_t(_chosen) - 1];
  // Keeps a second report from replacing the task of the first. Blocking stays possible meanwhile.
  const bool is_sending = _report.running();
  return part(
      {.lay = COLUMN, .gap = 8},
      label("1. JOGADOR DA CONVERSA OU APELIDO:"),
      drop_down(&_chosen, written, players, {.least = {0, 48}}, [this] { choose(); }),
      input(&_name, written, "Digite o apelido do jogador...", {.least = {0, 48}}),
      is_chosen && !known->excerpt.empty() ? excerpt_line(known->excerpt) : part({.least = {0, 36}}),
      label("2. MOTIVO DA DENÚNCIA:"),
      drop_down(&_reason, written, reasons, {.least = {0, 48}}),
      part(
          {.share = 1, .lay = ROW, .gap = 10},
          part(
              {.share = 1, .down = END},
              button(
                  GOLD,
                  is_sending ? "⏳ ENVIANDO DENÚNCIA..." : "🚩 DENUNCIAR JOGADOR",
                  when(!is_sending, [this] { _report = report(); }))),
          part({.share = 1, .down = END}, button(RED, {Icon::SEAL, "BLOQUEAR / SILENCIAR"}, [this] {
                 block();
               }))));
}

Part ModerationDialog::blocked() {
  // Read anew for each picture, so blocking and unblocking need not update anything here.
  const std::vector<BlockEntry> entries = _social.blocks->get_blocked_entries();
  return part(
      {.lay = COLUMN, .gap = 8},
      label(format_text("🚫 JOGADORES BLOQUEADOS ({})", int(entries.size()))),
      part(
          Slot{},
          {.share = 1, .inside = 8},
          entries.empty()
              ? empty_list(Icon::USERS, "Nenhum jogador bloqueado no momento.")
              : part({.lay = COLUMN, .gap = 6}, scrolls(DOWN), each(entries, [this](const BlockEntry& it) {
                       return blocked_row(it);
                     }))));
}

// The button holds its own copy of the name: the entries belong to blocked() and are gone by the
// time it's tapped, and unblock() needs the name for its message even after the entry is removed.
Part ModerationDialog::blocked_row(const BlockEntry& it) {
  return part(
      {.least = {0, 48}, .lay = ROW, .gap = 8, .inside = {6, 0, 8, 0}},
      who(it.nickname),
      part(yielding(caption_from_left(sanitize_text(it.nickname), 16)), {.share = 1}),
      button(BLUE, "Desbloquear", [this, name = it.nickname] { unblock(name); }));
}
