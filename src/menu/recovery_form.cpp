/*
 * Asks the server for a recovery code or for a new password, and turns each answer into a status.
 * Both tasks copy what they need from the fields before they wait. A successful reset reports
 * through has_opened with the name and password that were sent.
 */
#include "menu/recovery_form.h"

#include "network/characters.h"

RecoveryForm::RecoveryForm(const Schedule& schedule, Account& account)
    : Living(schedule), _account(account) {}

void RecoveryForm::say(Tone tone, std::string text) {
  _tone = tone;
  _status = std::move(text);
  said(_tone, _status);
}

// The code stays: whoever looks it up in his mail comes back with it half typed.
void RecoveryForm::open(const std::string& typed_name) {
  const std::string typed = trimmed(typed_name), known = trimmed(_account.holder().email);
  // What was typed in the sign-in wins over the account's known e-mail; with neither, the
  // identifier from last time stays.
  const std::string& name = typed.empty() ? known : typed;
  if (!name.empty()) identifier = {.text = name};
  // Only the text is cleared: assigning a fresh Typing would lose the masking.
  new_password.text.clear();
  confirm_password.text.clear();
  _status.clear();
}

Task RecoveryForm::request_code() {
  const std::string name = trimmed(identifier.text);
  if (count_characters(name) < 3)
    co_return say(Tone::MIND_THIS, "⚠️ Informe seu E-mail ou Apelido cadastrado.");
  say(Tone::UNDER_WAY, "🔄 Solicitando código de recuperação ao servidor...");
  const AccountAnswer answer = co_await _account.recover_password({.identifier = name, .wants_code = true});
  if (answer.ok) co_return say(Tone::DONE, "✅ " + answer.text);
  say(answer.reached_server ? Tone::FAILED : Tone::MIND_THIS, "⚠️ " + answer.text);
}

// The new password is kept until the answer: he may type on meanwhile.
Task RecoveryForm::reset() {
  // The name and code are trimmed but the passwords are not, since a space may belong to them.
  const PasswordRecovery wish = {
      .identifier = trimmed(identifier.text),
      .recovery_code = trimmed(code.text),
      .new_password = new_password.text,
      .confirm_password = confirm_password.text};
  say(Tone::UNDER_WAY, "🔄 Validando titularidade e redefinindo senha na VPS...");
  const AccountAnswer answer = co_await _account.recover_password(wish);
  if (!answer.ok)
    co_return say(
        answer.reached_server ? Tone::FAILED : Tone::MIND_THIS,
        (answer.reached_server ? "❌ " : "⚠️ ") + answer.text);
  say(Tone::DONE, "✅ " + answer.text);
  // The copy is handed on, as the fields may hold something else by now.
  has_opened(wish.identifier, wish.new_password);
}
