/*
 * Asks a player whose session has ended whether to lock the account. The lock key starts lock(),
 * whose Task is kept in _locking, and picture() reads that Task to show the progress. A lock that
 * worked and the plain way out both tell answered; a failed lock only changes the status text.
 */
#include "menu/security_kick_alert.h"

#include "kit/buttons.h"
#include "menu/account_status.h"

Task SecurityKickAlert::lock() {
  _tone = Tone::UNDER_WAY;
  _status = "⏳ Enviando comando de bloqueio imediato à VPS para desconectar o outro aparelho...";
  const AccountAnswer answer = co_await _services.account.lock_compromised_account();
  if (answer.ok) co_return answered();
  _tone = Tone::FAILED;
  _status = "❌ " + answer.text;
}

void SecurityKickAlert::leave() {
  // Drops the notice with its token first: after this ask_to_lock() refuses.
  _services.account.dismiss_takeover();
  answered();
}

Part SecurityKickAlert::picture() {
  constexpr const char* WHAT =
      "Detectamos que sua conta foi acessada em outro aparelho e sua sessão atual foi encerrada por "
      "segurança.";
  Text what = yielding(caption(WHAT, 18));
  what.lines = 3;
  // While the question is under way the red button has no action, so a second tap can't start
  // another lock.
  const bool is_locking = _locking.running();
  return window(
      {.title = "⚠️ CONTA ACESSADA EM OUTRO DISPOSITIVO!",
       .least = {760, 450},
       .panel = {.surface = RED},
       .firm = true},
      part(
          {.lay = COLUMN, .gap = 14, .pack = CENTRE},
          key(KEY_BACK),  // leads nowhere: he has to answer
          part(std::move(what), {.least = {0, 66}}),
          part(Slot{}, {.least = {0, 54}}, caption("Deseja bloquear sua conta?", 23, 0x67e8f9)),
          account_status(_tone, _status),
          is_locking ? button(RED, "⏳ BLOQUEANDO CONTA...", nullptr)
                     : button(RED, "🔒 SIM, BLOQUEAR MINHA CONTA", [this] { _locking = lock(); }),
          button(BLUE, "❎ NÃO, APENAS SAIR", [this] { leave(); })));
}
