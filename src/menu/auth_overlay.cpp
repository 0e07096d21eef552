/*
 * Signs the player in or makes him an account, in two views of one window that share the status
 * line and a single running task. A key, or Enter in the password field, starts that task; it
 * checks what has to be there, asks the account service and shows the refusal, or on success goes
 * on to lead_on(). The views are built from the fields, so the methods change just these. The
 * recovery of a password lies in a window above and reports back by signals.
 */
#include "menu/auth_overlay.h"

#include "kit/ornaments.h"
#include "kit/pictures.h"
#include "menu/account_status.h"

namespace {

constexpr double WIDEST = 1180;
constexpr const char* SAMPLE_EMAIL = "piloto@email.example";

Part title(const char* text) {
  return part(caption(text, 38, 0xfde047), {.least = {0, 50}});
}

// The text is typed straight into the caller's Typing, and `entered` runs on Enter. A field with
// an eye on it asks for 52 on the right, as the eye takes 50 and would cover the last letters
// otherwise.
Part field(
    Typing* text, const char* hint, std::function<void()> entered = nullptr, double free_on_the_right = 14) {
  return input(
      text,
      {.size = 18, .across = BEGIN},
      hint,
      {.least = {0, 50}, .inside = {14, 2, free_on_the_right, 2}},
      std::move(entered));
}

Part labelled(const char* label, Part content) {
  return part({.lay = COLUMN, .gap = 3}, caption_from_left(label, 15, 0xbae6fd), std::move(content));
}

// Over the right end of a field, whose letters it shows or hides.
Part eye(bool is_masked, Reaction<> tapped) {
  // Grey while the letters are hidden, yellow while they can be read. The icon is 28 wide, but the
  // whole 50 can be tapped.
  return part(
      {.least = {50, 0}, .across = END},
      on_tap(tapped),
      part(
          Icon{Icon::EYE, is_masked ? Colour(0x8ba3cc) : Colour(0xfde047)},
          {.least = 28, .across = CENTRE, .down = CENTRE}));
}

Part framed_check_box(bool* field, const char* text) {
  return part(
      Plate{.rim = 0xf59e0b, .body = 0x2b1a08, .border = 0x7a4a0c},
      {.least = {0, 50}, .inside = {16, 0, 16, 2}},
      check_box(field, text));
}

Part promise() {  // beside the title
  return part(
      Slot{},
      {.least = {500, 84}, .lay = COLUMN, .gap = 1, .inside = {14, 6, 14, 8}, .pack = CENTRE},
      caption("CRIAR CONTA OFICIAL ORVALIS", 16, 0xfde047),
      caption("Sincronização Segura em Nuvem • Proteção LGPD", 15, 0xbae6fd),
      caption("Minimização de Dados LGPD • Nome Opcional • Vínculo Seguro de Compras", 13, 0x86efac));
}

}  // namespace

AuthOverlay::AuthOverlay(const OnlineServices& services, bool may_go_back)
    : _services(services),
      _may_go_back(may_go_back),
      _may_log_out(services.account.holder().has_registered_account),
      _recovery(services.stage, services.account) {
  const Session::Holder& holder = services.account.holder();
  // The e-mail goes first and the display name stands in when there's none; the service takes
  // either as identifier.
  _identifier.text = trimmed(holder.email.empty() ? holder.display_name : holder.email);
  listen(_recovery->said, [this](Tone tone, const std::string& text) { say(tone, text); });
  // Name and password from the recovery replace what was typed, but the password stays hidden or
  // shown as the player had set it. He isn't signed in by this: he still has to press the key.
  listen(_recovery->has_opened, [this](const std::string& name, const std::string& password) {
    _identifier = {.text = name};
    _password = {.text = password, .masked = _password.masked};
    close(_recovery_window);
  });
}

// The latest message replaces the one before, and status_line() shows it in the next picture.
void AuthOverlay::say(Tone tone, std::string text) {
  _tone = tone;
  _status = std::move(text);
}

// What the player does

void AuthOverlay::press_login() {
  // A second tap or Enter does nothing while a request runs. Both requests share the one task, so
  // a login and a registration can't run side by side either.
  if (!_asking.running()) _asking = login();
}

void AuthOverlay::press_register() {
  if (!_asking.running()) _asking = register_account();
}

void AuthOverlay::show_login_view() {
  // The old message belonged to the other view, so it goes. What was typed stays, and a request
  // under way isn't stopped: its answer appears in whichever view is open then.
  _is_register_mode = false;
  _status.clear();
}

void AuthOverlay::show_register_view() {
  _is_register_mode = true;
  _status.clear();
}

Task AuthOverlay::login() {
  // Taken before the wait, so typing meanwhile doesn't change what is asked. Spaces around the
  // name are dropped, but those in a password may belong to it and are kept.
  const SignIn wish = {
      .identifier = trimmed(_identifier.text),
      .password = _password.text,
      .remember_me_30d = _remember_30d,
      .unlock_confirmed = _unlock_confirmed};
  if (wish.identifier.empty() || wish.password.empty())
    co_return say(Tone::FAILED, "⚠️ Informe seu E-mail/Apelido e sua Senha de Acesso.");
  say(Tone::UNDER_WAY, "🔄 Autenticando conta oficial na nuvem QUESSA...");
  const AccountAnswer answer = co_await _services.account.login_account(wish);
  if (answer.ok) co_return co_await lead_on();
  // A locked account is known by the flag or by the code in the answer's text. Any other refusal
  // ends here with the service's own words.
  if (!answer.is_locked && answer.text.find("CONTA_BLOQUEADA_SEGURANCA") == std::string::npos)
    co_return say(Tone::FAILED, "❌ " + answer.text);
  // The lock isn't lifted yet. This changes the key to the one for unlocking, and pressing it
  // sends the same login again, now with unlock_confirmed. The flag stays set when that try fails,
  // so the key keeps its unlocking text.
  _unlock_confirmed = true;
  say(Tone::MIND_THIS,
      "🔒 CONTA_BLOQUEADA_SEGURANCA: Clique em '🔓 DESBLOQUEAR CONTA E ENTRAR >' para confirmar seu "
      "desbloqueio com senha.");
}

Task AuthOverlay::register_account() {
  // Comes before anything is sent, which is why accepted_terms can simply be true below.
  if (!_accepts_terms)
    co_return say(
        Tone::MIND_THIS,
        "⚠️ Leia e marque o aceite dos Termos de Uso (EULA) e da Política de Privacidade para cadastrar.");
  // The other fields go out as they are, and the service's refusal is shown if it doesn't accept
  // them. The choice to stay logged in comes from the box in the login view, as this view has
  // none.
  const Registration wish = {
      .display_name = trimmed(_nickname.text),
      .full_name = trimmed(_full_name.text),
      .email = trimmed(_email.text),
      .password = _new_password.text,
      .confirm_password = _confirm_password.text,
      .accepted_terms = true,
      .remember_me_30d = _remember_30d};
  say(Tone::UNDER_WAY, "🔄 Criando Conta Oficial e vinculando proteção LGPD...");
  const AccountAnswer answer = co_await _services.account.register_account(wish);
  if (answer.ok) co_return co_await lead_on();
  say(Tone::FAILED, "❌ " + answer.text);
}

// Loading what comes next takes a moment. Until then the key still says that the player is signing in.
Task AuthOverlay::lead_on() {
  // The signal goes first, so that its listeners can begin loading. Both requests await this task,
  // so by waiting for `closed` it keeps _asking running, and no further request can start after a
  // success.
  signed_in();
  co_await closed;
}

void AuthOverlay::log_out() {
  // The name stays in its field for the next login, while the password is emptied. Clearing
  // _may_log_out takes the key for it out of welcome().
  _services.account.logout();
  _password.text.clear();
  _may_log_out = false;
  say(Tone::MIND_THIS, "🔒 Sessão encerrada com segurança. Faça login para entrar.");
}

void AuthOverlay::recover_password() {
  // Starts with the name already typed for the login, so he needn't type it twice. The recovery
  // belongs to this overlay, and its signals are connected once, in the constructor.
  _recovery->open(_identifier.text);
  open(_recovery_window, *_recovery);
}

void AuthOverlay::open_legal_document(LegalText::Kind kind) {
  open(_legal_document, _services, kind, LegalText::SIGN_IN);
}

// What he sees

Part AuthOverlay::picture() {
  return covered(
      full_screen(
          part({}, who(_is_register_mode), _is_register_mode ? register_view() : login_view()), WIDEST),
      _recovery_window,
      _legal_document);
}

Part AuthOverlay::status_line() const {
  return part({.least = {720, 0}, .across = CENTRE}, account_status(_tone, _status));
}

Part AuthOverlay::links() {
  return legal_links([this](LegalText::Kind kind) { open_legal_document(kind); });
}

Part AuthOverlay::login_view() {
  // The spare width is shared 1 to 1.15 in favour of the fields: of 1075, the welcome gets 500 and
  // they get 575.
  return part(
      {.lay = COLUMN, .gap = 8},
      title("LOGIN"),
      part(
          {.share = 1, .lay = ROW, .gap = 16},
          part(Panel{0}, {.share = 1, .inside = {24, 20, 24, 24}}, welcome()),
          part(Panel{0}, {.share = 1.15, .inside = {24, 20, 24, 24}}, login_fields())),
      status_line(),
      links());
}

Part AuthOverlay::welcome() {
  // An empty Part counts as false, so the row below is left out when neither key is needed, and a
  // single key fills it alone. This variable hides the method of the same name, hence `this->` in
  // the call.
  const Part log_out =
      _may_log_out
          ? part({.share = 1}, button(RED, {Icon::DOOR, "SAIR DA CONTA"}, [this] { this->log_out(); }))
          : Part();
  const Part back =
      _may_go_back ? part({.share = 1}, back_button("VOLTAR AO MENU", [this] { closed(); }, BLUE)) : Part();
  return part(
      {.lay = COLUMN, .gap = 12},
      part({.share = 1}, part(LOGO, {.least = {430, 200}, .across = CENTRE, .down = CENTRE})),
      part(
          Plate{.rim = 0xf59e0b, .body = 0x2b1a08, .border = 0x7a4a0c, .radius = 10},
          {.least = {0, 32}, .across = CENTRE, .inside = {14, 0, 14, 2}},
          caption("🛡️ ESCUDO ANTI-CHEAT ATIVO", 14, 0xfde68a)),
      part({.lay = ROW, .gap = 10, .visible = log_out || back}, log_out, back),
      action(BLUE, "+ CRIAR NOVA CONTA", [this] { show_register_view(); }));
}

Part AuthOverlay::login_fields() {
  const bool is_asking = _asking.running();
  // Only the key is switched off by this. Enter in the password field calls press_login()
  // directly, which turns a second request away by itself.
  const auto enter = when(!is_asking, [this] { press_login(); });
  // Enter in the first field moves on to the password, and there it signs in. For the main key a
  // running request counts before a confirmed unlock, so while waiting it says so in both cases
  // and can't be pressed.
  return part(
      {.lay = COLUMN, .gap = 10, .pack = CENTRE},
      labelled(
          "E-MAIL OU APELIDO NO JOGO",
          field(&_identifier, SAMPLE_EMAIL, [this] { _password.focused = true; })),
      labelled(
          "SENHA DE ACESSO",
          part(
              {},
              field(
                  &_password, "••••••••••••", [this] { press_login(); }, 52),
              eye(_password.masked, [this] { _password.masked = !_password.masked; }))),
      framed_check_box(&_remember_30d, "Manter logado"),
      is_asking           ? action(GREEN, "⏳ ENTRANDO...", nullptr)
      : _unlock_confirmed ? button(GREEN, "🔓 DESBLOQUEAR CONTA E ENTRAR >", enter)
                          : action(GREEN, "ENTRAR NO JOGO >", enter),
      button(BLUE, "RECUPERAR SENHA", [this] { recover_password(); }));
}

Part AuthOverlay::register_view() {
  const bool is_asking = _asking.running();
  // While an account is being made, the key changes its text and loses its action, but the way
  // back to the login stays open.
  return part(
      {.lay = COLUMN, .gap = 8},
      part(
          {.lay = ROW, .gap = 16},
          part(LOGO, {.least = {220, 92}}),
          part({.share = 1}, title("CRIAR CONTA")),
          promise()),
      part(Panel{0}, {.share = 1, .inside = {24, 16, 24, 20}}, register_fields()),
      status_line(),
      part(
          {.lay = ROW, .gap = 14},
          part(
              {.share = 1, .down = CENTRE},
              back_button(
                  "< VOLTAR AO LOGIN", [this] { show_login_view(); }, BLUE)),
          part(
              {.share = 2.4},
              action(
                  GREEN,
                  is_asking ? "⏳ CRIANDO CONTA..." : "CADASTRAR E ENTRAR NO JOGO >",
                  when(!is_asking, [this] { press_register(); })))));
}

Part AuthOverlay::register_fields() {
  constexpr const char* TERMS =
      "5. Declaro ter +13 anos e li e aceito os Termos de Uso (EULA) e a Política de Privacidade";
  // Leads Enter from field to field: nickname, full name, e-mail, password, confirmation. There it
  // ends, as the last field has no action and the terms below still have to be ticked. The
  // pointers lead to members of this overlay, so they stay valid as long as it lives.
  const auto go_to = [](Typing* next) { return [next] { next->focused = true; }; };
  // One eye serves both passwords. Both take the opposite of the first field's state, so they
  // can't drift apart: if the first is hidden, both are shown.
  const auto show_both = [this] { _new_password.masked = _confirm_password.masked = !_new_password.masked; };
  return part(
      {.lay = COLUMN, .gap = 16, .pack = CENTRE},
      part(
          {.lay = ROW, .gap = 20},
          part(
              {.share = 1},
              labelled(
                  "1. Apelido no Jogo (Único no Ranking/Salas):",
                  field(&_nickname, "PilotoOrvalis", go_to(&_full_name)))),
          part(
              {.share = 1},
              labelled(
                  "2. Nome Completo (Opcional):",
                  field(&_full_name, "Nome Completo (Opcional)", go_to(&_email))))),
      part(
          {.lay = ROW, .gap = 20},
          part(
              {.share = 1},
              labelled(
                  "3. E-mail (Login + Recuperação de Senha):",
                  field(&_email, SAMPLE_EMAIL, go_to(&_new_password)))),
          part(
              {.share = 1},
              labelled(
                  "4. Senha + Confirmar Senha (Mín. 6 chars):",
                  part(
                      {.lay = ROW, .gap = 8},
                      part({.share = 1}, field(&_new_password, "Senha", go_to(&_confirm_password))),
                      part({.share = 1}, field(&_confirm_password, "Confirmar")),
                      part({.least = 50}, eye(_new_password.masked, show_both)))))),
      framed_check_box(&_accepts_terms, TERMS),
      links());
}
