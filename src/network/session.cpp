/*
 * Keeps the account of this phone's player: holder, token, password hash and expiry, stored in the
 * phone's vault. The constructor restores them and decides whether the session is still open.
 * After that begin(), end(), forget() and the like change only what's in memory, so a save() or
 * save_now() has to follow for the vault to keep it. token() gives the token out only while the
 * session is open, belongs to the present server and wasn't made on this phone.
 */
#include "network/session.h"

#include "network/config_file.h"

constexpr const char *SESSION_FILE = "cloud_auth.dat", *OLD_FILE = "cloud_auth.cfg";
constexpr const char* OLDEST_FILE = "orvalis_cloud_session.json";
constexpr const char* HASH_VERSION = "qexrtamo_kln_w7";
constexpr const char* MADE_HERE = "headless_session_";
constexpr const char* MADE_HERE_ONCE =
    "local30d_";  // by older versions of the game. It opens nothing any more
constexpr int64_t DAY = 86'400;

Session::Session(
    const NetworkSettings& settings, const Device& device, const PhoneIdentity& phone, Files& player_files)
    : _settings(settings),
      _device(device),
      _device_id(phone.device_id),
      _player_files(player_files),
      _file(phone.vault, SESSION_FILE) {
  std::string text;
  // A file that can't be read or understood counts as missing, and then the old one gets its turn.
  const auto record = _file.read(text) == READ ? Record::read(text) : std::nullopt;
  if (record)
    restore(*record), player_files.remove(OLD_FILE);
  else
    read_old_file(player_files);
  // Comes last, because the answer rests on the holder, token and server just restored.
  _is_open = has_valid_30_day_session();
}

void Session::read_old_file(Files& player_files) {
  std::string text;
  if (player_files.read(OLD_FILE, text) != READ) return;
  Record record;
  for (const auto& [key, value] : read_section(text, "auth")) {
    // Only keys that end in "_unix" become numbers: an expiry of "1700000000" does, while a
    // player_id of "123" stays text.
    const bool is_number = value.find_first_not_of("0123456789") == value.npos;
    if (value == "true" || value == "false")
      record.set(key.c_str(), value == "true");
    else if (is_number && key.ends_with("_unix"))
      record.set(key.c_str(), std::strtod(value.c_str(), nullptr));
    else
      record.set(key.c_str(), value);
  }
  restore(record);
  // The old file goes only once the new one is written, so after a failed write it can be read
  // again next time.
  if (save_now()) player_files.remove(OLD_FILE);
}

// The file

void Session::restore(const Record& record) {
  const auto text = [&](const char* key) { return trimmed(record.text(key, "", LONGEST_TOKEN)); };
  const auto time = [&](const char* key) { return int64_t(record.number(key, 0, 0, 1e12)); };
  _holder = {
      .player_id = text("player_id") == _device_id ? "" : text("player_id"),
      .display_name = text("display_name"),
      .full_name = text("full_name"),
      .email = lower_case(text("email")),
      .remember_me_30d = record.flag("remember_me_30d", true),
      .has_registered_account = record.flag("has_registered_account", false),
      .accepted_terms = record.flag("accepted_terms", false),
      .session_expires_unix = time("session_expires_unix"),
      .terms_accepted_unix = time("terms_accepted_unix")};
  _password_hash = text("password_hash_local");
  // Without this entry the session counts as one of the server that is set now.
  _server = record.has("server") ? text("server") : _settings.api;
  _token = text("auth_token");
  // With such a token the expiry and the account go too, so the session can't be valid. The names,
  // email and password hash stay.
  if (!_token.starts_with(MADE_HERE_ONCE)) return;
  _token.clear();
  _holder.session_expires_unix = 0;
  _holder.has_registered_account = false;
}

Record Session::written() const {
  return Record()
      .set("player_id", _holder.player_id.empty() ? _device_id : _holder.player_id)
      .set("device_id", _device_id)
      .set("display_name", _holder.display_name)
      .set("full_name", _holder.full_name)
      .set("email", _holder.email)
      .set("password_hash_local", _password_hash)
      .set("server", _server)
      .set("auth_token", _token)
      .set("remember_me_30d", _holder.remember_me_30d)
      .set("session_expires_unix", double(_holder.session_expires_unix))
      .set("has_registered_account", _holder.has_registered_account)
      .set("accepted_terms", _holder.accepted_terms)
      .set("terms_accepted_unix", double(_holder.terms_accepted_unix));
}

inside::Later<bool> Session::save() {
  // After forget() empty text is written, so not even the device's id stays in the file.
  return aside(_file.writing(_is_forgotten ? "" : written().written()));
}
bool Session::save_now() {
  return _file.write(_is_forgotten ? "" : written().written());
}

// Questions

bool Session::is_of_this_phone() const {
  return _token.starts_with(MADE_HERE);
}

// A session counts only where it began: another server's owner could let in anybody as this player.
bool Session::is_from_elsewhere() const {
  // A token made here belongs to no server, and without a server in the settings there's nothing
  // to compare with, so neither counts as foreign.
  return !is_of_this_phone() && !_settings.api.empty() && _server != _settings.api;
}

bool Session::had_token() const {
  return !_token.empty() && !is_from_elsewhere();
}

const std::string& Session::token() const {
  // The answer is a reference, so the empty one needs a string that outlives the call. Otherwise
  // it refers to _token itself and changes with it, for example in end().
  static const std::string NONE;
  return _is_open && had_token() && !is_of_this_phone() ? _token : NONE;
}

Session::OldLogin Session::old_login() const {
  std::string text;
  const bool is_there = token().empty() && _player_files.read(OLDEST_FILE, text) == READ;
  const auto record = is_there ? Record::read(text) : std::nullopt;
  if (!record) return {};
  const char* key = "token";
  // The last key found wins: auth_token goes before access_token, and "token" is used only if both
  // are missing.
  for (const char* each : {"access_token", "auth_token"})
    if (record->has(each)) key = each;
  return {trimmed(record->text(key)), trimmed(record->text("device_id"))};
}

// One made on this phone ends as soon as there's a server, which knows nothing of it.
bool Session::has_valid_30_day_session() const {
  // Without remember_me_30d this is false however much time is left. Such a session lasts only
  // while _is_open stays set, and is closed after the next start.
  return _holder.has_registered_account && _holder.remember_me_30d && had_token() &&
         !(is_of_this_phone() && _settings.plays_online()) && _holder.session_expires_unix > now();
}

int Session::get_session_remaining_days() const {
  // Rounded up, so a day that has begun counts in full: 90'000 seconds left give (90'000 + 86'399)
  // / 86'400 = 2.
  return has_valid_30_day_session() ? int((_holder.session_expires_unix - now() + DAY - 1) / DAY) : 0;
}

std::string Session::nickname() const {
  if (!is_signed_in()) return "";
  return !_holder.display_name.empty() ? _holder.display_name
                                       : _holder.email.substr(0, _holder.email.find('@'));
}

bool Session::is_holder(const std::string& identifier) const {
  const std::string name = lower_case(trimmed(identifier));
  // The stored email is already in lower case, thanks to restore() and begin(), but the display
  // name isn't. An empty identifier is refused first, as it would equal a missing email.
  return !name.empty() && (name == _holder.email || name == lower_case(_holder.display_name));
}

bool Session::opens_with(const std::string& identifier, const std::string& password) const {
  // Without a stored hash nothing matches, not even an empty password, whose hash is empty too.
  return is_holder(identifier) && !_password_hash.empty() && hash(password) == _password_hash;
}

std::string Session::hash(const std::string& password) const {
  // The holder's email goes into the hash, so it has to be final before this is called. A changed
  // email or HASH_VERSION makes the stored hash useless until the password is set again.
  return password.empty() ? "" : sha256(std::string(HASH_VERSION) + ":" + _holder.email + ":" + password);
}

std::string Session::fingerprint() const {
  return token().empty() ? "" : sha256(token());
}

// Changes

void Session::set_expiry(bool remember_me_30d, int64_t server_says) {
  _holder.remember_me_30d = remember_me_30d;
  // The server's time counts only if it lies ahead. With 0 or a past one the session gets 30 days
  // from now, or 1 day if he isn't to be remembered.
  _holder.session_expires_unix = server_says > now() ? server_says : now() + (remember_me_30d ? 30 : 1) * DAY;
}

void Session::begin(Holder holder, const std::string& token, const std::string& password) {
  _holder = std::move(holder);
  // Has to come before hash() below, which takes in the email as it's stored.
  _holder.email = lower_case(trimmed(_holder.email));
  _holder.has_registered_account = true;
  // The holder brings the server's expiry in the same field that this fills, so it's passed on as
  // what the server says.
  set_expiry(_holder.remember_me_30d, _holder.session_expires_unix);
  _server = _settings.api;
  _token = token;
  _password_hash = hash(password);
  _is_open = true;
  // Otherwise a save after forget() would go on writing an empty file.
  _is_forgotten = false;
}

void Session::begin_on_this_phone(Holder holder, const std::string& password) {
  begin(std::move(holder), MADE_HERE + _device_id, password);
}

void Session::begin_again(bool remember_me_30d) {
  // A token that is still there is kept, so a new one is made only after end() or forget() has
  // taken the old one away.
  if (_token.empty()) _token = MADE_HERE + _device_id;
  set_expiry(remember_me_30d, 0);
  _is_open = true;
}

// A token that was made here stays. It opens nothing, but tells that no server knows of this account.
void Session::end() {
  _ended_token = is_of_this_phone() ? "" : std::exchange(_token, {});
  _holder.session_expires_unix = 0;
  _holder.remember_me_30d = false;
  _is_open = false;
  // Without a token old_login() reads this file, and would bring back the login that has just
  // ended.
  _player_files.remove(OLDEST_FILE);
}

void Session::forget() {
  // Comes first because it may fill _ended_token, which is then cleared with the rest.
  end();
  _token.clear();
  _holder = {.remember_me_30d = false};
  _password_hash.clear();
  _ended_token.clear();
  _is_forgotten = true;
}

void Session::set_password(const std::string& password) {
  _password_hash = hash(password);
  // The token stays, but the session is closed until begin() or begin_again() opens it and sets a
  // new expiry.
  _holder.session_expires_unix = 0;
  _is_open = false;
}
