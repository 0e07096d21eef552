#include "network/live_settings.h"

#include <gtest/gtest.h>

#include "engine/core/runtime.h"
#include "engine/net/scripted_net.h"

namespace {

TEST(Versions, are_compared_as_numbers) {
  const struct {
    const char *current, *minimum;
    bool is_outdated;
  } CASES[] = {
      {"1.0.9", "1.0.10", true},
      {"1.0.10", "v1.0.10-beta+7", false},
      {"1.0.51", "1.0", false},  // makes no sense
      {"1.0.51", "1.0.51.1", false},
      {"1.0.51", "", false},
      {"new", "0.0.1", true},
  };
  for (const auto& it : CASES)
    EXPECT_EQ(is_version_outdated(it.current, it.minimum), it.is_outdated) << it.current << " " << it.minimum;
}

struct Phone {
  std::unique_ptr<Files> files = files_on(std::make_shared<MemoryDisk>()),
                         resources = files_on(std::make_shared<MemoryDisk>());
  ScriptedDevice device;
  Random random{1};
  Schedule schedule;
  ScriptedNet net{schedule};
  std::vector<VersionPolicy> updates;

  struct Run {
    Phone& phone;
    NetworkSettings settings{phone.device, *phone.resources, *phone.files};
    NetworkLog log{phone.device};
    PhoneIdentity identity = get_or_create_identity(*phone.files, phone.device, phone.random);
    Session session{settings, phone.device, identity, *phone.files};
    Api api{phone.net, phone.device, settings, session, log, identity.device_id};
    Own<LiveSettings> live{phone.schedule, phone.device, *phone.files, settings, api};
    struct Ears : Living {
      explicit Ears(Phone& phone, LiveSettings& live) : Living(phone.schedule) {
        listen(
            live.update_required, [&phone](const VersionPolicy& policy) { phone.updates.push_back(policy); });
      }
    };
    Own<Ears> ears{phone, *live};
  };
  void answer(int status, const char* body) {
    device.settings = {{"ORVALIS_API_URL", "http://localhost:1/api/v1"}};
    net.answer("http://localhost:1/api/v1/game-config", {Reply::ARRIVED, status, body});
  }
  WeatherConfig start() {
    const Run run{*this};
    for (int frame = 0; frame < 5; ++frame) schedule.advance(1 / 60.0), engine::inside::wait_for_workers();
    return run.live->weather();
  }
};

TEST(LiveSettings, keep_the_servers_last_weather) {
  Phone phone;
  phone.answer(200, R"({"weather": {"mirror_enabled": true, "solar_wind_cycle_mult": 9}})");
  EXPECT_EQ(phone.start(), (WeatherConfig{.mirror_enabled = true, .solar_wind_cycle_mult = 6}));
  phone.answer(500, "");
  EXPECT_TRUE(phone.start().mirror_enabled);
  phone.answer(200, R"({"weather": {"solar_wind_enabled": false}})");  // what it leaves out is as usual again
  EXPECT_EQ(phone.start(), WeatherConfig{.solar_wind_enabled = false});
  EXPECT_TRUE(phone.updates.empty());
}

TEST(LiveSettings, tell_when_the_server_wants_a_newer_game) {
  const struct {
    int status;
    const char *body, *required, *store;
  } CASES[] = {
      {426, R"({"detail": {"latest_version": "2.0.0", "play_store_url": "http://x"}})", "2.0.0", ""},
      {200,
       R"({"app_version_policy": {"min_required_version": "1.1.0", "store_url": "https://x"}})",
       "1.1.0",
       "https://x"},
  };
  for (const auto& it : CASES) {
    Phone phone;
    phone.answer(it.status, it.body);
    phone.start();
    ASSERT_EQ(phone.updates.size(), 1u) << it.body;
    EXPECT_EQ(phone.updates[0].required_version, it.required);
    EXPECT_EQ(phone.updates[0].store_url, it.store);
  }
  Phone phone;
  phone.answer(
      200, R"({"version_policy": {"force_update_enabled": false, "min_required_version": "9.0.0"}})");
  phone.start();
  EXPECT_TRUE(phone.updates.empty());
}

}  // namespace
