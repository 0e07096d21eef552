/*
 * Reports each start of the game to the server and keeps the server's knowledge of the push token
 * up to date. Signing in, coming back to the game, a signal from the plugin and a few timed looks
 * all lead to `sync_push_token`, which lets one registration run at a time. What the server has
 * accepted is kept in a file, so that an unchanged state isn't sent again. When the player leaves,
 * `unregister_token` removes that file and counts up `_removals`, by which a registration still
 * under way notices it.
 */
#include "network/installation.h"

#include "network/characters.h"

constexpr const char *STARTED_FILE = "orvalis_install_ping_v1.json",
                     *TOLD_FILE = "push_token_sync_state.json";
constexpr Seconds AFTER_START = 1.2;
// Counted from the first look, not from one look to the next.
constexpr Seconds LOOKS_AT[] = {2, 6, 15, 30, 60};  // a new phone's token takes its time
// In characters; anything shorter is treated as no token.
constexpr int SHORTEST_TOKEN = 12;

Installation::Installation(Surroundings around) : Living(around.schedule), _around(around) {
  // Stands before the check of the platform, because starts on a desktop are told as well.
  if (around.settings.plays_online()) tell_of_start();
  listen(around.account.leaves, [this] { unregister_token(); });
  // From here on it's about pushing, which a desktop has none of.
  if (platform().empty()) return;
  // Forced, since the server has to hear of a sign-in even if the file says that it knows this
  // token. The other occasions send only what has changed.
  listen(around.account.signed_in, [this] { sync_push_token(true); });
  listen(around.device.focused, [this](bool is_focused) {
    if (is_focused) sync_push_token(false);
  });
  listen(around.device.background, [this](bool is_away) {
    if (!is_away) sync_push_token(false);
  });
  if (around.push)
    listen(around.push->push_token_received, [this](const std::string& token) {
      // Stored first, because `push_token` looks here when the plugin's getter has nothing usable.
      _plugin_token = trimmed(token);
      sync_push_token(false);
    });
  _looking = look_for_token();
}

// A file that is missing or damaged gives an empty record, which reads as "nothing told yet".
Record Installation::read(const char* file) const {
  std::string text;
  const auto record = _around.player_files.read(file, text) == READ ? Record::read(text) : std::nullopt;
  return record.value_or(Record());
}

// Takes its arguments by value, since a coroutine may run on after its caller's variables are
// gone. The job holds the Files and not `this`.
Task Installation::store(std::string file, Record record) {
  Files* const files = &_around.player_files;
  co_await aside<bool>([files, file, text = record.written()] { return files->write(file, text); });
}

// Starts

std::string Installation::platform() const {
  const std::string system = lower_case(trimmed(_around.device.system_name()));
  return system == "android" || system == "ios" ? system : "";
}

// The plugin's own word goes first, then the installer's package. Google Play's package gets a
// readable name, another goes as it is, and without one it's "android_app".
std::string Installation::install_source() const {
  if (platform() == "ios") return "app_store";
  if (platform().empty()) return "desktop";
  const std::string source = _around.push ? trimmed(_around.push->get_install_source()) : "";
  const std::string installer = _around.push ? trimmed(_around.push->get_installer_package_name()) : "";
  if (!source.empty()) return source;
  if (installer == "com.android.vending") return "google_play";
  return installer.empty() ? "android_app" : installer;
}

Task Installation::tell_of_start() {
  co_await seconds(AFTER_START, REAL);
  // Stays true from start to start until the server has confirmed one.
  const bool is_first = !read(STARTED_FILE).flag("acked", false);
  const Answer answer = co_await _around.api.ask(
      Route::APP_OPEN,
      Record()
          .set("platform", platform().empty() ? "desktop" : platform())
          .set("install_source", install_source())
          .set("app_version", GAME_VERSION)
          .set("device_model", _around.device.model())
          .set("locale", _around.device.locale())
          .set("is_first_open", is_first));
  // Only a plain 200 counts. After anything else nothing is stored, and the next start is told as
  // the first again.
  if (answer.status != 200 || !is_first) co_return;  // no other counts as heard
  store(
      STARTED_FILE,
      Record()
          .set("acked", true)
          .set("version", GAME_VERSION)
          .set("acked_at", std::floor(_around.device.wall_clock())));
}

// News

std::string Installation::push_token() const {
  const auto usable = [](const std::string& token) { return count_characters(token) >= SHORTEST_TOKEN; };
  if (platform().empty()) return "";
  for (const std::string& token :
       {_around.push ? trimmed(_around.push->get_push_token()) : "", _plugin_token})
    if (usable(token)) return token;
  std::string text;
  _around.player_files.read(platform() == "ios" ? "apns_push_token.txt" : "fcm_push_token.txt", text);
  return usable(trimmed(text)) ? trimmed(text) : "";
}

Task Installation::look_for_token() {
  sync_push_token(false);
  Seconds passed = 0;
  for (const Seconds time : LOOKS_AT) {
    // `exchange` gives the time of the previous look, so the waits are 2, 4, 9, 15 and 30 seconds.
    co_await seconds(time - std::exchange(passed, time), REAL);
    sync_push_token(false);
  }
}

// Calls during a registration add up to a single further round. If one of them was forced, that
// round is, even when unforced calls follow.
void Installation::sync_push_token(bool is_forced) {
  if (_registering.running())
    _is_due = true, _is_due_by_force |= is_forced;
  else
    _registering = register_tokens(is_forced);
}

Task Installation::register_tokens(bool is_forced) {
  do {
    // Cleared before the wait, so that a call made during it is noticed and brings another round.
    _is_due = false;
    co_await register_token(is_forced);
    is_forced = std::exchange(_is_due_by_force, false);
  } while (_is_due);
}

Task Installation::register_token(bool is_forced) {
  const std::string token = push_token(), nickname = trimmed(_around.game.player_nickname);
  if (token.empty()) co_return;
  Record state;
  // These five are what is compared with the file: a new token, device, version, nickname or login
  // means telling the server again.
  state.set("push_token", token).set("device_id", _around.game.device_id()).set("app_version", GAME_VERSION);
  state.set("nickname", nickname.empty() ? SOMEBODY : nickname).set("auth_fp", _around.session.fingerprint());
  const Record told = read(TOLD_FILE);
  const auto is_known = [&](const std::string& key) {
    return told.text(key.c_str()) == state.text(key.c_str());
  };
  if (!is_forced && std::ranges::all_of(state.keys(), is_known)) co_return;

  // Remembered before the question, to see afterwards whether the player has left while it was on
  // its way.
  const int removals = _removals;
  const Answer answer = co_await _around.api.ask(
      Route::REGISTER_PUSH,
      Record()
          .set("platform", platform())
          .set("push_token", token)
          .set("nickname", state.text("nickname"))
          .set("app_version", GAME_VERSION)
          .set("locale", _around.device.locale()));
  // The report isn't waited for, so it doesn't hold up the next round.
  if (answer.status / 100 != 2) co_return (void) tell_of_trouble(answer);
  if (removals != _removals) co_return;  // he has left meanwhile
  // Added after the comparison: `synced_at` differs each time and would make every state look new.
  state.set("platform", platform()).set("synced_at", std::floor(_around.device.wall_clock()));
  co_await store(TOLD_FILE, state);
  // If he left during the writing, the file may have landed after `unregister_token` removed it,
  // so it's removed once more.
  if (removals != _removals) _around.player_files.remove(TOLD_FILE);
}

Task Installation::unregister_token() {
  // Tells a registration under way that its result no longer counts; the next line drops the round
  // that would have followed.
  ++_removals;
  _is_due = _is_due_by_force = false;
  // Read before the file is removed below: if there's no token at hand now, the one last told is
  // the one to take back.
  const Record told = read(TOLD_FILE);
  const std::string token = push_token();
  Record question;
  for (const auto& [key, value] : {std::pair("push_token", token), {"platform", platform()}})
    if (const std::string known = value.empty() ? trimmed(told.text(key)) : value; !known.empty())
      question.set(key, known);
  _around.player_files.remove(TOLD_FILE);
  if (_around.settings.plays_online()) co_await _around.api.ask(Route::UNREGISTER_PUSH, question);
}

// Its own answer is ignored, so a failing report doesn't bring forth another.
Task Installation::tell_of_trouble(Answer answer) {
  if (!_around.settings.plays_online()) co_return;
  const std::string said = first_characters(answer.server_message, 240);
  // `result` is 1 when no answer came at all, which reads "result=1 http=0 body="; a refusal with
  // status 503 begins with "result=0 http=503".
  co_await _around.api.ask(
      Route::CLIENT_LOG,
      Record()
          .set("platform", platform())
          .set("stage", "register_token_http_error")
          .set("error", format_text("result={} http={} body={}", answer.status ? 0 : 1, answer.status, said))
          .set("status_code", answer.status)
          .set("app_version", GAME_VERSION));
}
