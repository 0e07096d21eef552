#include "server/accounts.h"

#include "engine/core/system/system.h"
#include "network/account.h"
#include "server/nickname.h"
#include "server/secrets.h"

constexpr int64_t DAY = 86'400;
// The server's clock may be ahead as it starts. Sessions that it deleted then would be lost for good.
constexpr int64_t CLOCK_MAY_BE_AHEAD = 60 * DAY;
constexpr double CODE_LASTS = 15 * 60;
constexpr int MOST_HOMES = 10, MOST_SESSIONS = 20'000;  // of an account, with those that have ended
constexpr size_t LONGEST_EMAIL = 254;
constexpr const char* SOON_GUESSED = "Muita gente usa esta senha, e alguém a adivinharia. Escolha outra.";

// What the token of a session can do. One that somebody else has ended still proves whose account it was, so
// that its player can lock it.
enum Power : int64_t { NONE, LOCKS, OPENS };

constexpr const char* TABLES[] = {
    "CREATE TABLE IF NOT EXISTS players (id TEXT PRIMARY KEY, nickname TEXT, called TEXT UNIQUE, full_name "
    "TEXT, email TEXT UNIQUE, password TEXT, is_locked INTEGER DEFAULT 0, profile TEXT DEFAULT '')",
    "CREATE TABLE IF NOT EXISTS sessions (token TEXT PRIMARY KEY, player TEXT REFERENCES players(id) ON "
    "DELETE CASCADE, expires INTEGER, power INTEGER)",
    "CREATE INDEX IF NOT EXISTS open_sessions ON sessions (player, power)",  // or each sign-in would read all
    "CREATE INDEX IF NOT EXISTS sessions_until ON sessions (expires)",
    "CREATE TABLE IF NOT EXISTS homes (player TEXT REFERENCES players(id) ON DELETE CASCADE, address TEXT, "
    "at INTEGER, PRIMARY KEY (player, address))",
    "CREATE TABLE IF NOT EXISTS receipts (receipt TEXT PRIMARY KEY, player TEXT, product TEXT, at INTEGER)",
    "CREATE TABLE IF NOT EXISTS outbox (at INTEGER, email TEXT, text TEXT)"};

ServerAnswer refuse(int status, const std::string& reason) {
  return {status, Record().set("detail", reason)};
}

Accounts::Accounts(std::shared_ptr<Database> database, int password_cost, bool accepts_test_receipts)
    : _password_cost(password_cost),
      _accepts_test_receipts(accepts_test_receipts),
      _nobodys_password(hash_password(make_secret(), password_cost)),
      _secret(make_secret()),
      _database(std::move(database)) {
  for (const char* table : TABLES) _database->tell(table);
  // Other names may look alike by now.
  _database->tell("BEGIN");
  for (const auto& it : _database->ask("SELECT id, nickname, called FROM players"))
    if (const std::string called = look_of(it.text(1)); called != it.text(2))
      _database->tell("UPDATE OR IGNORE players SET called = ? WHERE id = ?", {called, it.text(0)});
  _database->tell("COMMIT");
}

using Lock = std::lock_guard<std::recursive_mutex>;

bool Accounts::knows(Route route) {
  return route <= Route::VERIFY_APPLE;
}

bool Accounts::tries_password(Route route) {
  constexpr Route ROUTES[] = {
      Route::REGISTER, Route::SIGN_IN, Route::RECOVER_PASSWORD, Route::DELETE_ACCOUNT};
  return std::ranges::count(ROUTES, route);
}

ServerAnswer Accounts::answer(Route route, const Record& question, const Asker& asker) {
  switch (route) {
    case Route::REGISTER:
      return register_account(question, asker);
    case Route::GUEST_ACCOUNT:
      return make_guest(question, asker);
    case Route::SIGN_IN:
      return login(question, asker);
    case Route::RECOVER_PASSWORD:
      return recover(question, asker);
    case Route::LOCK_ACCOUNT:
      return lock(question, asker);
    case Route::SIGN_OUT:
      return logout(asker);
    case Route::DELETE_ACCOUNT:
      return delete_account(question, asker);
    case Route::VERIFY_GOOGLE:
      return verify_purchase("google ", {"purchase_token"}, question, asker);
    case Route::VERIFY_APPLE:
      return verify_purchase("apple ", {"transaction_id", "receipt_data"}, question, asker);
    default:
      return sync(question, asker);
  }
}

// Finding

std::optional<Accounts::Row> Accounts::find_account(const std::string& column, const std::string& value) {
  const Lock lock(_mutex);
  const auto rows = _database->ask(
      "SELECT id, nickname, full_name, email, password, profile, is_locked FROM players WHERE " + column +
          " = ?",
      {value});
  if (rows.empty()) return {};
  const auto& it = rows[0];
  return Row{it.text(0), it.text(1), it.text(2), it.text(3), it.text(4), it.text(5), it.number(6) != 0};
}

std::optional<Accounts::Row> Accounts::find_account_of(const std::string& identifier) {
  const std::string name = lower_case(trimmed(identifier));
  const auto by_email = find_account("email", name);
  return by_email ? by_email : find_account("called", look_of(identifier));
}

Accounts::Visitor Accounts::find(const std::string& token, double now) {
  if (token.empty()) return {};
  const Lock lock(_mutex);
  const auto rows = _database->ask(
      "SELECT id, nickname, power FROM players JOIN sessions ON id = player WHERE token = ? AND expires > "
      "?",
      {sha256(token), int64_t(now)});
  if (rows.empty()) return {};
  if (rows[0].number(2) != OPENS) return {.was_kicked = true};
  return {.player = Player{rows[0].text(0), rows[0].text(1)}};
}

// Sessions: one for each account

void Accounts::end_sessions(const std::string& player_id) {
  _database->tell("UPDATE sessions SET power = ? WHERE player = ? AND power = ?", {LOCKS, player_id, OPENS});
}

// Who has a new password can't be locked out any more by whoever once had one.
void Accounts::forget_ended_sessions(const std::string& player_id) {
  _database->tell("UPDATE sessions SET power = ? WHERE player = ? AND power = ?", {NONE, player_id, LOCKS});
}

// With what and where somebody signs in. Neither is kept itself.
static std::array<std::string, 2> homes_of(const std::string& player_id, const Accounts::Asker& asker) {
  const std::string phone = asker.phone.empty() ? asker.address : "phone " + asker.phone;
  return {sha256(player_id + " " + phone), sha256(player_id + " " + asker.address)};
}

Record Accounts::begin_session(const Row& known, bool remember_me_30d, const Asker& asker) {
  const Lock lock(_mutex);
  const Row row = find_account("id", known.id).value_or(known);  // he may have earned something since
  const int64_t expires = int64_t(asker.now) + (remember_me_30d ? 30 : 1) * DAY;
  _database->tell("DELETE FROM sessions WHERE expires < ?", {int64_t(asker.now) - CLOCK_MAY_BE_AHEAD});
  end_sessions(row.id);
  const std::string token = make_secret();
  // A day longer than his phone knows him: that asks for his password as it starts, not in a match.
  _database->tell("INSERT INTO sessions VALUES (?, ?, ?, ?)", {sha256(token), row.id, expires + DAY, OPENS});
  _database->tell(
      "DELETE FROM sessions WHERE player = ? AND rowid <= "
      "(SELECT rowid FROM sessions WHERE player = ? ORDER BY rowid DESC LIMIT 1 OFFSET ?)",
      {row.id, row.id, int64_t(MOST_SESSIONS)});
  for (const std::string& home : homes_of(row.id, asker))
    _database->tell("INSERT OR REPLACE INTO homes VALUES (?, ?, ?)", {row.id, home, int64_t(asker.now)});
  _database->tell(
      "DELETE FROM homes WHERE player = ? AND address NOT IN "
      "(SELECT address FROM homes WHERE player = ? ORDER BY at DESC LIMIT ?)",
      {row.id, row.id, int64_t(MOST_HOMES)});
  Record session;
  session.set("auth_token", token).set("session_expires_unix", double(expires));
  session.set("player_id", row.id).set("display_name", row.nickname).set("full_name", row.full_name);
  session.set("email", row.email).set("remember_me_30d", remember_me_30d);
  if (const auto profile = Record::read(row.profile)) session.set("profile", *profile);
  return session;
}

// Ways in

ServerAnswer Accounts::register_account(const Record& question, const Asker& asker) {
  const Registration form = {
      .display_name = question.text("display_name"),
      .full_name = question.text("full_name"),
      .email = question.text("email"),
      .password = question.text("password"),
      .confirm_password = question.text("confirm_password"),
      .accepted_terms = question.flag("accepted_terms", false)};
  if (const std::string wrong = validate_registration_input(form); !wrong.empty()) return refuse(422, wrong);
  const std::string email = lower_case(trimmed(form.email));
  if (is_soon_guessed(form.password, form.display_name)) return refuse(422, SOON_GUESSED);
  const bool names_others = email.find_first_of("\r\n,;<>") != email.npos;  // letters would go to them, too
  if (names_others || email.size() > LONGEST_EMAIL)
    return refuse(422, "Informe um endereço de E-mail válido.");
  const bool remember_me_30d = question.flag("remember_me_30d", true);
  const ServerAnswer taken = refuse(409, "Este e-mail já tem uma conta. Entre com ela.");
  if (const auto known = find_account("email", email)) {
    // He may have asked before, and lost patience just as it was made.
    const bool is_his = !refuse_password(*known, form.password, asker) && !known->is_locked &&
                        known->nickname == trimmed(form.display_name);
    return is_his ? ServerAnswer{200, begin_session(*known, remember_me_30d, asker), known->id} : taken;
  }
  Row row = {
      .id = make_secret(16),
      .nickname = trimmed(form.display_name),
      .full_name = trimmed(form.full_name),
      .email = email,
      .password = hash_password(form.password, _password_cost)};
  const Lock lock(_mutex);
  if (find_account("email", row.email)) return taken;
  const std::string called = look_of(row.nickname);
  if (!may_be_called(row.nickname) || find_account("called", called))
    return refuse(409, "Este apelido já é de outro piloto. Escolha outro.");
  const bool is_kept =
      !row.password.empty() &&
      _database->tell(
          "INSERT INTO players (id, nickname, called, full_name, email, password) VALUES (?, ?, ?, ?, ?, ?)",
          {row.id, row.nickname, called, row.full_name, row.email, row.password});
  if (!is_kept) return refuse(503, "O servidor não conseguiu criar a conta. Tente de novo.");
  return {200, begin_session(row, remember_me_30d, asker)};
}

// A player without e-mail or password, for as long as his phone keeps the token.
ServerAnswer Accounts::make_guest(const Record& question, const Asker& asker) {
  Row row = {.id = make_secret(16), .nickname = trimmed(question.text("nickname", "", 24))};
  if (!may_be_called(row.nickname)) row.nickname = SOMEBODY;
  const Lock lock(_mutex);
  const std::string wanted = row.nickname;
  while (row.nickname == SOMEBODY || find_account("called", look_of(row.nickname)))
    row.nickname = wanted + "_" + make_code();
  const bool is_kept = _database->tell(
      "INSERT INTO players (id, nickname, called) VALUES (?, ?, ?)",
      {row.id, row.nickname, look_of(row.nickname)});
  if (!is_kept) return refuse(503, "O servidor não conseguiu criar um visitante. Tente de novo.");
  return {200, begin_session(row, true, asker)};
}

// Strangers' tries at an account count together, and soon it hears none of them. Its player is no stranger at
// an address where he has signed in before: only his neighbours there could use up his tries. Nor with a
// phone by which he has: an address may be a whole school's, and a phone may get another each hour. Others
// may know its id, so it has tries of its own at each address.
Accounts::CountedAs Accounts::counted_as(const Row& row, const Asker& asker) {
  const Lock lock(_mutex);
  const auto [phone, address] = homes_of(row.id, asker);
  const auto is_his = [&](const std::string& home) {
    return !_database->ask("SELECT 1 FROM homes WHERE player = ? AND address = ?", {row.id, home}).empty();
  };
  if (is_his(phone)) return {{phone + address}, {phone + address}};
  if (is_his(address)) return {{address}, {}};
  return {{address, row.id}, {asker.address}};
}

// Somebody may also try one password with everybody's account, or sign up with others' e-mail addresses and
// have letters sent there. Whoever has done that too often isn't heard, and the account doesn't count him.
bool Accounts::allows(Deed deed, const CountedAs& counted, const Asker& asker) {
  const Lock lock(_mutex);
  const Seconds now = system::stopwatch();
  const Whom all = deed == Deed::ASK_FOR_LETTER ? Whom{asker.address} : counted.by_all_accounts;
  return _limits.allows(Deed::TRY_STRANGERS_ACCOUNT, all, now) &&
         _limits.allows(deed, counted.by_account, now);
}

// It came to nothing, and not by his fault.
ServerAnswer Accounts::give_back(Deed deed, const CountedAs& counted) {
  const Lock lock(_mutex);
  _limits.give_back(deed, counted.by_account, system::stopwatch());
  _limits.give_back(Deed::TRY_STRANGERS_ACCOUNT, counted.by_all_accounts, system::stopwatch());
  return refuse(503, "O servidor não conseguiu verificar a senha. Tente de novo.");
}

// Each try counts before it's known to be right: somebody may try many at once.
std::optional<ServerAnswer> Accounts::refuse_password(
    const Row& row, const std::string& password, const Asker& asker) {
  const CountedAs counted = counted_as(row, asker);
  if (!allows(Deed::GUESS_PASSWORD, counted, asker))
    return refuse(429, "Muitas tentativas. Aguarde um minuto e tente de novo.");
  const ServerAnswer wrong = refuse(401, "E-mail/Apelido ou Senha inválidos.");
  const std::optional<bool> is_right = is_password(password, row.password);
  if (!is_right) return give_back(Deed::GUESS_PASSWORD, counted);
  if (!*is_right) return wrong;
  const Lock lock(_mutex);
  const auto now = find_account("id", row.id);  // that took a while
  if (!now || now->password != row.password) return wrong;
  _limits.forgive(Deed::GUESS_PASSWORD, counted.by_account.each);
  _limits.give_back(Deed::TRY_STRANGERS_ACCOUNT, counted.by_all_accounts, system::stopwatch());
  return {};
}

ServerAnswer Accounts::login(const Record& question, const Asker& asker) {
  const auto row = find_account_of(question.text("identifier"));
  if (!row) {  // takes as long as a wrong password, or one could find out who has an account
    is_password(question.text("password"), _nobodys_password);
    return refuse(401, "E-mail/Apelido ou Senha inválidos.");
  }
  if (const auto refusal = refuse_password(*row, question.text("password"), asker)) return *refusal;
  if (row->is_locked && !question.flag("unlock_confirmed", false)) {
    ServerAnswer locked = refuse(423, "Esta conta foi bloqueada por segurança. Confirme para desbloquear.");
    locked.record.set("account_security_locked", true);
    return locked;
  }
  const Lock lock(_mutex);
  _database->tell("UPDATE players SET is_locked = 0 WHERE id = ?", {row->id});
  return {200, begin_session(*row, question.flag("remember_me_30d", true), asker), row->id};
}

// By letter. It's the same for a while, whoever asks, and no longer once there's a new password. Nobody can
// read it in the base.
std::string Accounts::recovery_code(const Row& row, double now) const {
  const std::string hashed =
      sha256(_secret + row.id + row.password + std::to_string(int64_t(now / CODE_LASTS)));
  return format_text("{:08}", std::stoull(hashed.substr(0, 15), nullptr, 16) % 100'000'000);
}

// Whoever asks never learns whether there is such an account.
ServerAnswer Accounts::recover(const Record& question, const Asker& asker) {
  const auto row = find_account_of(question.text("identifier"));
  if (question.text("mode") == "request_code") {
    const Lock lock(_mutex);
    if (row && allows(Deed::ASK_FOR_LETTER, counted_as(*row, asker), asker)) {
      _database->tell(
          "INSERT INTO outbox (at, email, text) VALUES (?, ?, ?)",
          {int64_t(asker.now),
           row->email,
           "Seu código para criar uma nova senha: " + recovery_code(*row, asker.now)});
    }
    return {200, Record().set("message", "Se esta conta existe, o código está a caminho do e-mail dela.")};
  }
  const std::string password = question.text("new_password");
  if (password.size() < 6 || password != question.text("confirm_password"))
    return refuse(422, "A nova senha deve ter no mínimo 6 caracteres, e a confirmação deve ser igual.");
  const ServerAnswer wrong = refuse(403, "Código inválido ou vencido. Peça um novo.");
  if (!row) return wrong;
  const CountedAs counted = counted_as(*row, asker);
  {
    const Lock lock(_mutex);
    if (!allows(Deed::GUESS_CODE, counted, asker))
      return refuse(429, "Muitos códigos errados. Tente de novo amanhã.");
    const std::string code = trimmed(question.text("recovery_code"));
    if (code != recovery_code(*row, asker.now) && code != recovery_code(*row, asker.now - CODE_LASTS))
      return wrong;
    if (is_soon_guessed(password, row->nickname)) {  // not before, or anybody could learn whose e-mail it is
      give_back(Deed::GUESS_CODE, counted);
      return refuse(422, SOON_GUESSED);
    }
  }
  const std::string hashed = hash_password(password, _password_cost);
  if (hashed.empty()) return give_back(Deed::GUESS_CODE, counted);
  const Lock lock(_mutex);
  _database->tell("UPDATE players SET password = ? WHERE id = ?", {hashed, row->id});
  end_sessions(row->id);
  forget_ended_sessions(row->id);
  return {200, Record().set("email", row->email), row->id};
}

// Ways out

// Any session of this account proves whose it is, also one that has just been ended by somebody else. But
// only once, or whoever once had one could lock him out again and again.
ServerAnswer Accounts::lock(const Record& question, const Asker&) {
  const Lock lock(_mutex);
  const std::string token = sha256(trimmed(question.text("security_lock_token")));
  const auto rows = _database->ask(
      "SELECT player, power, is_locked FROM sessions JOIN players ON id = player WHERE token = ?", {token});
  const bool asks_again = !rows.empty() && rows[0].number(2);  // no answer may have reached him
  if (rows.empty() || (rows[0].number(1) == NONE && !asks_again))
    return refuse(403, "Não foi possível confirmar que esta conta é sua.");
  const std::string id = rows[0].text(0);
  _database->tell("UPDATE players SET is_locked = 1 WHERE id = ?", {id});
  end_sessions(id);
  _database->tell("UPDATE sessions SET power = ? WHERE token = ?", {NONE, token});
  return {200, Record().set("message", "Conta bloqueada com sucesso!"), id};
}

ServerAnswer Accounts::logout(const Asker& asker) {
  const Lock lock(_mutex);
  const std::string id = find(asker.token, asker.now).player.value_or(Player()).id;
  _database->tell("DELETE FROM sessions WHERE token = ?", {sha256(asker.token)});
  return {.ended_for = id};
}

ServerAnswer Accounts::delete_account(const Record& question, const Asker& asker) {
  const Visitor visitor = find(asker.token, asker.now);
  const auto row = visitor.player ? find_account("id", visitor.player->id) : std::nullopt;
  if (!row || !question.flag("confirm_delete", false))
    return refuse(403, "Não foi possível excluir esta conta.");
  if (const auto refusal = refuse_password(*row, question.text("password"), asker))
    return refusal->status == 401 ? refuse(403, "Senha incorreta.") : *refusal;
  const Lock lock(_mutex);
  _database->tell("DELETE FROM players WHERE id = ?", {row->id});
  return {.ended_for = row->id};
}
