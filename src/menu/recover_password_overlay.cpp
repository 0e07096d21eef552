/*
 * Lays out the password recovery window over a RecoveryForm. The fields type straight into the
 * form, the buttons start its two requests, and the status line reads back its tone and text, so
 * the window keeps no state of its own.
 */
#include "menu/recover_password_overlay.h"

#include "kit/buttons.h"
#include "kit/captions.h"
#include "menu/account_status.h"

// The four fields share this look; what differs is the Typing, which also decides whether the text
// is masked.
static Part field(Typing* text, const char* hint) {
  return input(text, {.size = 17, .across = BEGIN}, hint, {.least = {0, 48}});
}

Part RecoverPasswordOverlay::picture() {
  constexpr const char* WAYS =
      "Redefina sua senha pelo dispositivo proprietário registrado na conta ou informe um código de "
      "recuperação enviado por e-mail.";
  // Each button is barred only by its own request: while a code is being asked for, its button
  // waits and says so, yet a new password can be saved.
  return window(
      {.title = "🔑 RECUPERAR SENHA DA CONTA", .least = {700, 500}, .firm = true},
      part(
          {.lay = COLUMN, .gap = 9},
          part(
              {.lay = ROW, .gap = 12},
              part(Wrapped{caption_from_left(WAYS, 15, 0xc7e6ff), 560, 2}, {.share = 1, .down = CENTRE}),
              back_button(Sign(Icon::CROSS), [this] { closed(); })),
          field(&_form.identifier, "E-mail ou Apelido da Conta"),
          field(&_form.code, "Código de Recuperação (opcional no aparelho proprietário)"),
          field(&_form.new_password, "Nova Senha (mínimo 6 caracteres)"),
          field(&_form.confirm_password, "Confirmar Nova Senha"),
          part({.share = 1}, account_status(_form.tone(), _form.status())),
          part(
              {.lay = ROW, .gap = 12},
              part(
                  {.share = 1},
                  button(
                      BLUE,
                      _form.is_asking_for_code() ? "⏳ PEDINDO..." : "📧 PEDIR CÓDIGO",
                      when(!_form.is_asking_for_code(), [this] { _form.ask_for_code(); }))),
              part(
                  {.share = 1.4},
                  button(
                      GREEN,
                      _form.is_saving() ? "⏳ SALVANDO..." : "✅ SALVAR NOVA SENHA",
                      when(!_form.is_saving(), [this] { _form.save(); }))))));
}
