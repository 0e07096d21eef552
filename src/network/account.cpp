/*
 * Carries out registration, sign-in, recovery, deletion and locking by asking the server, or for
 * some of them on this phone when online play is off. Each public question wraps an ask_ coroutine
 * that checks the input, asks, changes the session and then answers. Registration and sign-in meet
 * in finish_sign_in(), which stores the session and takes over the profile. Where a signed-in
 * session ends or gives way to a new one from the server, leaves is told first. A count of
 * questions under way and a flag for doubtful outcomes keep the player's own doings apart from a
 * takeover.
 */
#include "network/account.h"

#include "network/characters.h"

constexpr Seconds IS_THE_SAME_SIGN_IN = 2.5;  // a takeover so soon after it is this phone's own
constexpr const char* NO_TOKEN = "Resposta do servidor sem token de autenticação válido. Tente novamente.";

// A refusal by the server is final. With any other failure it hasn't decided, and this phone may.
static bool has_decided(const Answer& answer) {
  // 401 / 100 is 4, so that refusal counts. 503 gives 5 and no reply at all gives 0: both leave it
  // open.
  return answer.ok || answer.status / 100 == 4;
}

static AccountAnswer refusal(const std::string& text) {
  return {.text = text};
}
// Status 0 means that no reply came: the player then reads NO_CONNECTION. Otherwise the server's
// own reason goes before the caller's text.
static AccountAnswer refusal(const Answer& answer, const std::string& otherwise) {
  return {
      .text = answer.status ? answer.reason(otherwise) : NO_CONNECTION,
      .is_locked = answer.data.flag("account_security_locked", false),
      .reached_server = answer.status != 0};
}
static AccountAnswer success(const std::string& text = "", bool reached_server = false) {
  return {.ok = true, .text = text, .reached_server = reached_server};
}

Account::Account(Surroundings around) : Living(around.schedule), _around(around) {
  listen(
      around.profile_link.taken_over, [this](const Record& notice) { session_kicked_other_device(notice); });
  listen(around.profile_link.forgotten, [this] { forgotten(); });
  // Stored at once and not by a coroutine, which might not get to its end while the game closes.
  listen(around.device.closing, [this] { _around.session.save_now(); });
}

// The request is captured by value, so nothing here depends on how long the caller keeps his own.
inside::Later<AccountAnswer> Account::register_account(Registration it) {
  return inside::Later<AccountAnswer>([this, it](Answering answer) { ask_to_register(it, answer); });
}
inside::Later<AccountAnswer> Account::login_account(SignIn it) {
  return inside::Later<AccountAnswer>([this, it](Answering answer) { ask_to_login(it, answer); });
}
inside::Later<AccountAnswer> Account::recover_password(PasswordRecovery it) {
  return inside::Later<AccountAnswer>([this, it](Answering answer) { ask_to_recover(it, answer); });
}
inside::Later<AccountAnswer> Account::delete_account(std::string password, std::string confirm_text) {
  return inside::Later<AccountAnswer>(
      [this, password, confirm_text](Answering answer) { ask_to_delete(password, confirm_text, answer); });
}
inside::Later<AccountAnswer> Account::lock_compromised_account() {
  return inside::Later<AccountAnswer>([this](Answering answer) { ask_to_lock(answer); });
}

// For refusals by this phone: those by the server are logged with its reply.
AccountAnswer Account::log_refusal(
    const std::string& what, const std::string& who, const std::string& why, int status) {
  // Only the identifier is logged with the reason, never the password.
  _around.log.failure("/api/v1/auth/" + what, Record().set("identifier", trimmed(who)), why, status);
  return refusal(why);
}

// Until what it returns is dropped. The server tells of a session's end before it answers the question that
// has ended it, and the player mustn't take that for an intruder.
Finally Account::expect_session_end() {
  // A count and not a flag, because questions can overlap: the first to finish mustn't end the
  // expectation of the others. Callers keep the returned object in a local of their coroutine, so
  // every early co_return lowers the count too.
  ++_expected_session_ends;
  return {[this] { --_expected_session_ends; }};
}

// Registration

static bool is_email(const std::string& text) {
  const size_t at = text.find('@'), dot = text.find('.', at);
  return at != text.npos && at > 0 && dot != text.npos && dot > at + 1 && count_characters(text) >= 5;
}

std::string validate_registration_input(const Registration& it) {
  // Counted in characters and without the spaces around it, so " Al " has 2 and is too short. The
  // passwords below are compared and counted as typed, spaces included.
  const int name = count_characters(trimmed(it.display_name));
  const std::pair<bool, const char*> RULES[] = {
      {name >= 3 && name <= 24, "O Apelido no Jogo deve ter entre 3 e 24 caracteres."},
      {count_characters(trimmed(it.full_name)) <= 120,
       "O Nome Completo (opcional) deve ter no máximo 120 caracteres."},
      {is_email(trimmed(it.email)), "Informe um endereço de E-mail válido."},
      {count_characters(it.password) >= 6, "A Senha deve ter no mínimo 6 caracteres."},
      {it.password == it.confirm_password, "A Senha e a Confirmação de Senha não coincidem."},
      {it.accepted_terms,
       "Leia e aceite os Termos de Uso (EULA) e a Política de Privacidade (+13 anos) para criar sua conta."}};
  // The order of the table decides which text the player sees when several rules are broken.
  for (const auto& [is_kept, text] : RULES)
    if (!is_kept) return text;
  return "";
}

Task Account::ask_to_register(Registration it, Answering answer) {
  const std::string wrong = validate_registration_input(it);
  if (!wrong.empty()) co_return answer(refusal(wrong));
  // The same trimming as in the validation, so what was checked is what gets sent and stored.
  // Accepted terms can be plain true here, since the validation has refused everything else.
  Session::Holder holder = {
      .display_name = trimmed(it.display_name),
      .full_name = trimmed(it.full_name),
      .email = lower_case(trimmed(it.email)),
      .remember_me_30d = it.remember_me_30d,
      .accepted_terms = true,
      .terms_accepted_unix = int64_t(_around.device.wall_clock())};
  if (!_around.settings.plays_online()) {
    _around.session.begin_on_this_phone(holder, it.password);
    co_await finish_sign_in({});
    co_return answer(success());
  }

  // Must live until the coroutine ends: the new account may replace a session that is still open
  // on this phone.
  const Finally done = expect_session_end();
  const Answer reply = co_await _around.api.ask(
      Route::REGISTER,
      Record()
          .set("display_name", holder.display_name)
          .set("full_name", holder.full_name)
          .set("email", holder.email)
          .set("password", it.password)
          .set("confirm_password", it.confirm_password)
          .set("accepted_terms", true)
          .set("remember_me_30d", it.remember_me_30d));
  // Read before the reply is judged, but used only after both refusals below. A reply that is ok
  // but has no token changes nothing in the session.
  const std::string token = trimmed(reply.data.text("auth_token", "", LONGEST_TOKEN));
  // Unlike a sign-in, a registration has no way to go on without the server. A 502 is reported
  // here with its number; status 0 passes on to the next line, which says that there's no
  // connection.
  if (!has_decided(reply) && reply.status)
    co_return answer(refusal(format_text(
        "Não foi possível conectar ao servidor Orvalis para criar sua conta (HTTP {}). Verifique sua "
        "internet e tente novamente.",
        reply.status)));
  if (!reply.ok) co_return answer(refusal(reply, "Não foi possível concluir o cadastro."));
  if (token.empty()) co_return answer(log_refusal("register_account", it.email, NO_TOKEN, reply.status));
  holder.player_id = trimmed(reply.data.text("player_id"));
  holder.session_expires_unix = int64_t(reply.data.number("session_expires_unix", 0, 0, 1e12));
  // Told before begin() puts the new token in the place of the old one.
  if (is_signed_in()) leaves();
  // The e-mail belongs to the last holder here, yet the server sends no profile with the new
  // account. The local variable hides the method, so this-> is needed to reach the previous
  // holder's player_id, and that has to happen before begin() replaces him.
  if (_around.session.is_holder(holder.email) && !reply.data.has("profile"))
    _around.game.replace_account(this->holder().player_id + " " + _around.settings.api);
  _around.session.begin(holder, token, it.password);
  co_await finish_sign_in(reply.data);
  answer(success("", true));
}

// Signing in

// The account's holder, as the server tells it. If he was the last one here, this phone fills the gaps.
static Session::Holder read_holder(const Record& reply, const SignIn& it, const Session& session) {
  // Must be read while the session still has its last holder. For somebody else only what he typed
  // is known: with an @ it's taken for the e-mail, without one for the nickname.
  const std::string identifier = trimmed(it.identifier);
  Session::Holder holder;
  if (session.is_holder(identifier))
    holder = session.holder();
  else
    (identifier.find('@') == identifier.npos ? holder.display_name : holder.email) = identifier;
  // A field that the server leaves out or sends blank keeps what this phone knew.
  const auto text = [&](const char* key, std::string& known) {
    if (const std::string told = trimmed(reply.text(key)); !told.empty()) known = told;
  };
  text("display_name", holder.display_name);
  text("full_name", holder.full_name);
  text("email", holder.email);
  text("player_id", holder.player_id);
  // Not filled from the last holder: without word from the server, the choice just made at sign-in
  // counts.
  holder.remember_me_30d = reply.flag("remember_me_30d", it.remember_me_30d);
  holder.session_expires_unix = int64_t(reply.number("session_expires_unix", 0, 0, 1e12));
  return holder;
}

Task Account::ask_to_login(SignIn it, Answering answer) {
  const std::string identifier = trimmed(it.identifier);
  // The password isn't trimmed, so one made of spaces is still sent.
  if (identifier.empty() || it.password.empty())
    co_return answer(refusal("Informe seu E-mail ou Apelido e sua Senha para entrar."));
  if (!_around.settings.plays_online()) co_return (void) login_offline(it, answer);

  const Finally done = expect_session_end();
  const Answer reply = co_await _around.api.ask(
      Route::SIGN_IN,
      Record()
          .set("identifier", identifier)
          .set("password", it.password)
          .set("remember_me_30d", it.remember_me_30d)
          .set("unlock_confirmed", it.unlock_confirmed));
  if (!has_decided(reply)) {
    // The server may have opened a new session and ended the old one, though its reply got lost.
    // Remembered here, so that session_kicked_other_device() later doesn't raise a takeover for
    // it.
    _may_have_ended_session |= reply.may_have_arrived;
    // Waited for, so that the expected session end above stays in force until the sign-in on this
    // phone is done.
    co_return co_await login_offline(it, answer);
  }
  if (!reply.ok) co_return answer(refusal(reply, "E-mail/Apelido ou Senha inválidos."));
  const std::string token = trimmed(reply.data.text("auth_token", "", LONGEST_TOKEN));
  if (token.empty()) co_return answer(log_refusal("login_account", identifier, NO_TOKEN, reply.status));
  // The old session is left alone until the reply has proved usable; then leaves gets its token
  // before begin() replaces it.
  if (is_signed_in()) leaves();
  _around.session.begin(read_holder(reply.data, it, _around.session), token, it.password);
  co_await finish_sign_in(reply.data);
  answer(success("", true));
}

// The account that was here last opens with its own password, though no server answers.
Task Account::login_offline(SignIn it, Answering answer) {
  Session& session = _around.session;
  // There are two ways in: online play is off, or the server was asked and didn't decide. The
  // second asks for more below, namely a session that once had a token and wasn't made on this
  // phone.
  const bool expects_server = _around.settings.plays_online();
  if (!session.holder().has_registered_account)
    co_return answer(
        refusal("Não foi possível conectar ao servidor Orvalis e nenhuma conta validada existe neste "
                "aparelho. Verifique sua internet!"));
  if (expects_server && (!session.had_token() || session.is_of_this_phone()))
    co_return answer(refusal(
        "Servidor Orvalis indisponível no momento. Conecte-se à internet para autenticar sua sessão."));
  // The status is set by this phone, not received: it logs a wrong password like a refusal by the
  // server.
  if (!session.opens_with(it.identifier, it.password))
    co_return answer(log_refusal(
        "login_account (offline_resume)", it.identifier, "E-mail/Apelido ou Senha incorretos.", 401));
  session.begin_again(it.remember_me_30d);
  co_await finish_sign_in({});
  answer(success());
}

// The last step of each sign-in. An empty reply means that no server was involved. The order
// matters to listeners: signed_in comes last, when the session is stored and the profile applied.
Task Account::finish_sign_in(Record reply) {
  co_await _around.session.save();
  // Taken after the wait, so that time spent storing doesn't use up the 2.5 seconds in which a
  // takeover notice is ignored.
  _signed_in_at = now(REAL);
  if (!reply.keys().empty()) _may_have_ended_session = false;  // offline, the old session goes on
  GlobalGame& game = _around.game;
  game.player_nickname = _around.session.nickname();
  // The profile can come in a record of its own or spread over the reply itself.
  game.apply_cloud_sync_payload(reply.has("profile") ? reply.record("profile") : reply);
  game.setup_lobby_roster(game.next_match.match_team_size);
  game.save_progress(false);
  game.sync_local_progress_to_cloud(true);
  signed_in();
}

// Recovery

Task Account::ask_to_recover(PasswordRecovery it, Answering answer) {
  const std::string identifier = trimmed(it.identifier), email = lower_case(identifier);
  if (count_characters(identifier) < 3)
    co_return answer(refusal("Informe o E-mail ou Apelido cadastrado na conta."));
  // Asking for a code needs no new password, so these two rules hold only for the step that
  // changes it.
  if (!it.wants_code && count_characters(it.new_password) < 6)
    co_return answer(refusal("A nova senha deve ter no mínimo 6 caracteres."));
  if (!it.wants_code && it.new_password != it.confirm_password)
    co_return answer(refusal("A Nova Senha e a Confirmação não coincidem."));
  // Asks whether a server is known, not whether online play is on: recovery has no counterpart on
  // this phone.
  if (!_around.settings.knows_server())
    co_return answer(refusal("Recuperação de senha exige conexão ativa com o servidor Orvalis."));

  // The search starts at the second character: "ana@x" counts as an e-mail, "@ana" as a nickname,
  // and then the e-mail is sent empty.
  const bool has_at = email.find('@', 1) != email.npos;
  const Finally done = expect_session_end();
  const Answer reply = co_await _around.api.ask(
      Route::RECOVER_PASSWORD,
      Record()
          .set("email", has_at ? email : "")
          .set("identifier", identifier)
          .set("mode", it.wants_code ? "request_code" : "reset")
          .set("recovery_code", trimmed(it.recovery_code))
          .set("new_password", it.new_password)
          .set("confirm_password", it.confirm_password));
  const bool changes_own = !it.wants_code && _around.session.is_holder(identifier);
  // Set before the refusal below returns, since a change whose reply got lost may still have ended
  // the session. With |= an earlier doubt stays.
  _may_have_ended_session |= changes_own && (reply.ok || reply.may_have_arrived);
  if (!reply.ok) co_return answer(refusal(reply, "Não foi possível recuperar a senha no momento."));
  if (changes_own) {
    // Without this, the session on this phone would go on with the old password, and
    // login_offline() checks against the session.
    _around.session.set_password(it.new_password);
    co_await _around.session.save();
  }
  answer(success(
      reply.reason(
          it.wants_code ? "Código enviado com sucesso! Verifique seu e-mail."
                        : "Senha redefinida com sucesso! Faça login com sua nova senha."),
      true));
}

// Leaving

// A session that the player may have ended himself would look like an intruder's work after the next start.
void Account::close_session() {
  // With a doubtful session the player is signed out in full, so that none is left to be found
  // ended at the next start.
  _may_have_ended_session ? logout() : _around.session.close();
}

// leaves has to come first, as tell_of_logout() makes the session forget its token.
void Account::logout() {
  leaves();
  tell_of_logout();
  signed_out();
}

// The question is put together while there's a token, and sent once this phone has forgotten it.
Task Account::tell_of_logout() {
  auto question = _around.api.ask(Route::SIGN_OUT, Record().set("email", holder().email));
  // Read before end() changes the session. For an account that no server knows, the question is
  // dropped without being waited for.
  const bool knows_him = _around.settings.plays_online() && !_around.session.is_of_this_phone();
  _around.session.end();
  _around.game.save_progress(false);
  co_await _around.session.save();
  if (knows_him) co_await question;
}

Task Account::ask_to_delete(std::string password, std::string confirm_text, Answering answer) {
  if (password.empty())
    co_return answer(refusal("Informe a senha atual da sua conta para confirmar a exclusão permanente."));
  // Small letters and spaces around the word are accepted: " excluir " passes.
  if (upper_case(trimmed(confirm_text)) != "EXCLUIR")
    co_return answer(refusal("Digite exatamente EXCLUIR para confirmar a remoção irreversível da conta."));
  // An account without an e-mail is named by its nickname.
  const std::string email = holder().email, identifier = email.empty() ? holder().display_name : email;
  const bool is_made_here = !_around.settings.plays_online() && _around.session.is_of_this_phone();
  if (is_made_here) {
    // With no server to judge the password, this phone has to do it before anything is removed.
    if (!_around.session.opens_with(identifier, password))
      co_return answer(refusal("E-mail/Apelido ou Senha incorretos."));
    leaves();
    forget_account();
    co_return answer(success("Conta e dados locais excluídos permanentemente."));
  }

  const Finally done = expect_session_end();
  const Answer reply = co_await _around.api.ask(
      Route::DELETE_ACCOUNT,
      Record()
          .set("email", email)
          .set("identifier", identifier)
          .set("password", password)
          .set("confirm_text", "EXCLUIR")
          .set("confirm_delete", true));
  // Whatever the reason for the failure, the account stays on this phone, and the player stays
  // signed in.
  if (!reply.ok) co_return answer(refusal(reply, "Não foi possível concluir a exclusão da conta."));
  leaves();
  forget_account();
  answer(success(reply.reason("Sua conta e todos os seus dados foram excluídos permanentemente."), true));
}

// Callers tell leaves before this, while there's still a session to speak of.
void Account::forget_account() {
  _around.session.forget();
  _around.session.save_now();  // nothing of it may be left, even if the game ends now
  _around.game.forget_account();
  signed_out();
}

// Takeover

void Account::session_kicked_other_device(const Record& record) {
  Record notice = inwards(Message::TAKEOVER, record);
  const std::string device = trimmed(notice.text("kicking_device_id"));
  // Four signs that the notice stems from the player himself; one is enough. For instance, after a
  // sign-in at 100 s a notice at 102 s is his own, while one at 103 s needs another of the signs.
  const bool is_about_himself =
      _expected_session_ends || (_signed_in_at && now(REAL) - *_signed_in_at < IS_THE_SAME_SIGN_IN) ||
      _around.session.is_own_token(trimmed(notice.text("security_lock_token", "", LONGEST_TOKEN))) ||
      is_same_device(device, _around.api.ids().account);
  // The override outweighs those signs, but not a missing session. So a notice that comes by both
  // the room's socket and the profile link has an effect only once: the first has ended the
  // session.
  if (!is_signed_in() || (is_about_himself && !notice.flag("force_kick_override", false))) return;
  if (_may_have_ended_session) return forgotten();

  // ask_to_lock() sends this field later, so a gap is filled now, before the session ends.
  if (trimmed(notice.text("account_id")).empty())
    notice.set("account_id", holder().email.empty() ? holder().player_id : holder().email);
  leaves();
  _around.session.end();
  _around.session.save_now();
  _around.game.end_match();
  _around.game.save_progress(false);
  // Kept before the signal, so that listeners find it in takeover(). It holds what a lock needs,
  // because the session has no token any more.
  _takeover = notice;
  taken_over();
}

Task Account::ask_to_lock(Answering answer) {
  if (!_takeover) co_return answer(refusal("Esta conta não precisa ser bloqueada."));
  // Both values are read before the wait. If the player dismisses the notice meanwhile, the
  // question isn't harmed.
  const Answer reply = co_await _around.api.ask(
      Route::LOCK_ACCOUNT,
      Record()
          .set("account_id", _takeover->text("account_id"))
          .set("security_lock_token", _takeover->text("security_lock_token", "", LONGEST_TOKEN)));
  // The notice is kept after a refusal, so the player can try again with the same token.
  if (!reply.ok) co_return answer(refusal(reply, "Não foi possível bloquear a conta agora."));
  dismiss_takeover();
  answer(success(reply.reason("Conta bloqueada com sucesso!"), true));
}
