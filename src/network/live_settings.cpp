/*
 * Asks the server for the game's configuration at start, and again when the app gains focus or
 * leaves the background. An answer goes through fetch(): its weather replaces the current one, is
 * cached and announced, and its version policy is held against the running version. A policy that
 * comes by the Api's own signal ends in the same require_update(). The constructor reads the cache
 * before it asks, so that the last weather holds until an answer comes, or if none does.
 */
#include "network/live_settings.h"

#include <charconv>
#include <sstream>

constexpr const char* CACHE_FILE = "live_game_config.json";
constexpr const char* USUAL_MINIMUM = "1.0.46";  // of a policy that names none
constexpr Seconds BETWEEN_QUESTIONS = 3;

using Version = std::array<int, 3>;

static Version read_version(std::string text) {
  text = trimmed(text);
  if (text.starts_with('v') || text.starts_with('V')) text = trimmed(text.substr(1));
  text = text.substr(0, text.find_first_of("-+"));
  Version version = {};
  const char *at = text.data(), *const end = at + text.size();
  for (int i = 0; i < 3; ++i) {
    const auto [stopped, failed] = std::from_chars(at, end, version[size_t(i)]);
    const bool goes_on = stopped != end && *stopped == '.';
    if (failed != std::errc() || (i < 2 ? !goes_on : stopped != end)) return {};
    at = stopped + goes_on;
  }
  return version;
}

bool is_version_outdated(const std::string& current, const std::string& minimum) {
  const Version least = read_version(minimum);
  // An unreadable current version is all zeros, and so older than any minimum that can be read.
  return least != Version() && read_version(current) < least;
}

LiveSettings::LiveSettings(
    Schedule& schedule, Device& device, Files& player_files, const NetworkSettings& settings, Api& api)
    : Living(schedule), _device(device), _player_files(player_files), _settings(settings), _api(api) {
  std::string text;
  // A cache without a `weather` key is taken as the weather record itself.
  if (player_files.read(CACHE_FILE, text) == READ)
    if (const auto cache = Record::read(text))
      _weather = read_weather_config(cache->has("weather") ? cache->record("weather") : *cache);

  listen(api.update_required, [this](const Record& policy) { require_update(policy); });
  listen(device.focused, [this](bool is_focused) {
    if (is_focused) fetch_again();
  });
  listen(device.background, [this](bool is_away) {
    if (!is_away) fetch_again();
  });
  fetch_again();
}

void LiveSettings::fetch_again() {
  // The time is noted when a question is asked, not when it's answered, so a failed one holds back
  // the next, too.
  const bool is_recent = _asked_at && now(REAL) - *_asked_at < BETWEEN_QUESTIONS;
  if (!_settings.plays_online() || _fetching.running() || is_recent) return;
  _asked_at = now(REAL);
  _fetching = fetch();
}

Task LiveSettings::fetch() {
  const Answer reply = co_await _api.ask(Route::GAME_CONFIG);
  if (!reply.ok) co_return;
  if (reply.data.kind("weather") == Record::RECORD) {
    _weather = read_weather_config(reply.data.record("weather"));
    store(Record()
              .set("weather", written(_weather))
              .set("saved_at", std::floor(_device.wall_clock()))
              .written());
    weather_changed(_weather);
  }
  if (reply.data.kind("version_policy") != Record::RECORD) co_return;
  const Record policy = reply.data.record("version_policy");
  const bool is_enabled = policy.flag("force_update_enabled", true);
  if (is_enabled && is_version_outdated(GAME_VERSION, policy.text("min_required_version", USUAL_MINIMUM)))
    require_update(inwards(Message::VERSION_POLICY, policy));
}

Task LiveSettings::store(std::string text) {
  // The lambda takes this pointer and its own copy of the text, and so needs nothing of `this`.
  Files* const files = &_player_files;
  co_await aside<bool>([files, text] { return files->write(CACHE_FILE, text); });
}

void LiveSettings::require_update(const Record& policy) {
  const bool is_apples = lower_case(_device.system_name()) == "ios";
  const std::string store = trimmed(policy.text(is_apples ? "app_store_url" : "play_store_url"));
  update_required(
      {.required_version = trimmed(policy.text("min_required_version", "", 40)),
       .message = trimmed(policy.text("message")),
       .store_url = store.starts_with("https://") ? store : ""});
}
