/*
 * Asks for three proofs before an account is deleted for good: a ticked box, the password and a
 * typed word. The red key starts delete_account(), which checks them in the order shown and then
 * waits for the server. say() sets the one status line that picture() shows. While _asking runs,
 * both keys are left without a handler, so the request can't be sent twice nor the window left by
 * its cancel key.
 */
#include "menu/delete_account_modal.h"

#include "kit/buttons.h"
#include "menu/account_names.h"
#include "menu/account_status.h"

// The status line starts with where to get help; the first say() replaces it.
DeleteAccountModal::DeleteAccountModal(const OnlineServices& services)
    : _services(services),
      _status(format_text(
          "Suporte LGPD: {}  •  Web: {}",
          services.network.support_email,
          services.network.delete_account_url)) {}

void DeleteAccountModal::say(Tone tone, std::string text) {
  _tone = tone;
  _status = std::move(text);
}

Task DeleteAccountModal::delete_account() {
  if (!_knows)
    co_return say(
        Tone::MIND_THIS, "⚠️ Marque a caixa de ciência (item 1) confirmando que a exclusão é irreversível.");
  if (_password.text.empty())
    co_return say(Tone::MIND_THIS, "⚠️ Informe a senha atual da sua conta no item 2.");
  // Spaces around the word and small letters are forgiven: " excluir " passes.
  if (upper_case(trimmed(_word.text)) != "EXCLUIR")
    co_return say(Tone::MIND_THIS, "⚠️ Digite exatamente EXCLUIR no item 3 para confirmar.");
  // Has to come before the wait, or the player would see no change until the answer is there.
  say(Tone::UNDER_WAY, "⏳ Excluindo permanentemente sua conta e dados nos servidores Orvalis...");
  // The password goes out as typed, without trimming, while the fixed word is sent in place of
  // what was typed.
  const AccountAnswer answer = co_await _services.account.delete_account(_password.text, "EXCLUIR");
  if (answer.ok) co_return deleted(answer.text);
  say(Tone::FAILED, "❌ " + answer.text);
}

Part DeleteAccountModal::picture() {
  const AccountNames names = names_of(_services.account);
  // Without a nickname it begins with "Conta Atual"; without an email the brackets go too.
  const std::string who = (names.nickname.empty() ? "Conta Atual" : names.nickname) +
                          (names.email.empty() ? "" : " (" + names.email + ")");
  const std::string warning = format_text(
      "Atenção ({}): esta ação apagará DEFINITIVAMENTE seu perfil na nuvem, progresso de nível, posição no "
      "ranking, saldos de Gold e Gemas e todos os itens desbloqueados ou comprados. Não será possível "
      "recuperar os dados após confirmar.",
      who);
  Text text = yielding(caption(warning, 15));
  text.lines = 5;
  const bool is_asking = _asking.running();
  const auto field = [](Typing* typed, const char* hint) {
    return input(
        typed, {.size = 17, .across = BEGIN}, hint, {.least = {0, 48}}, nullptr, Well{.border = 0xf87171});
  };
  return window(
      {.title = "⚠️ EXCLUSÃO PERMANENTE E IRREVERSÍVEL DE CONTA",
       .least = {860, 500},
       .panel = {.surface = RED},
       .firm = true},
      part(
          {.lay = COLUMN, .gap = 10},
          part(std::move(text), {.share = 1}),
          check_box(
              &_knows,
              "1. Estou ciente de que a exclusão é permanente e irreversível (apaga perfil, progresso, "
              "moedas "
              "e itens)."),
          field(&_password, "2. Digite a senha atual da sua conta para autenticar"),
          field(&_word, "3. Digite EXCLUIR em letras maiúsculas para confirmar"),
          account_status(_tone, _status),
          part(
              {.lay = ROW, .gap = 14},
              part(
                  {.share = 1},
                  is_asking ? button(BLUE, "❎ CANCELAR E MANTER CONTA", nullptr)
                            : back_button(
                                  "❎ CANCELAR E MANTER CONTA", [this] { closed(); }, BLUE)),
              part({.share = 1}, button(RED, {Icon::BIN, "EXCLUIR PERMANENTEMENTE"}, when(!is_asking, [this] {
                                          // Kept in _asking because its running() is what shuts
                                          // both keys.
                                          _asking = delete_account();
                                        }))))));
}
