#pragma once

#include "network/api.h"
#include "profile/services.h"

struct VersionPolicy {           // of a server that lets this version in no more
  std::string required_version;  // empty: it names none
  std::string message;           // empty: the window has its own
  std::string store_url;         // empty: as the game knows it
};

// What the server changes while the game runs: the weather of battles, and the version that it still lets in.
// The last weather it sent holds until the next, also after a new start.
class LiveSettings : public Living, public LiveConfig {
 public:
  LiveSettings(Schedule&, Device&, Files& player_files, const NetworkSettings&, Api&);

  WeatherConfig weather() const override { return _weather; }
  Signal<VersionPolicy> update_required;  // by the settings, or by any answer

 private:
  Task fetch();
  Task store(std::string weather);
  void fetch_again();
  void require_update(const Record& policy);

  Device& _device;
  Files& _player_files;
  const NetworkSettings& _settings;
  Api& _api;
  WeatherConfig _weather;
  Task _fetching;
  std::optional<Seconds> _asked_at;
};

// 1.0.9 is older than 1.0.10. A minimum that makes no sense shuts nobody out.
bool is_version_outdated(const std::string& current, const std::string& minimum);
