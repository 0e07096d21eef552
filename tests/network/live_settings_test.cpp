/*
 * Checks how version texts are compared, and what the game takes from the server's configuration
 * at a start. RestartingPhone scripts the answer, starts the game anew and collects the demands
 * for an update, while its disk outlives the restarts. So one test can see what an earlier start
 * left behind.
 */
#include <gtest/gtest.h>

#include "phone.h"

namespace {

TEST(Versions, are_compared_as_numbers) {
  // As texts, "1.0.9" would stand behind "1.0.10", but 9 is less than 10. A minimum that can't be
  // read demands nothing, while a current version that can't be read is outdated.
  const struct {
    const char *current, *minimum;
    bool is_outdated;
  } CASES[] = {
      {"1.0.9", "1.0.10", true},
      {"1.0.10", "v1.0.10-beta+7", false},
      {"1.0.51", "1.0", false},  // that's no version
      {"1.0.51", "1.0.51.1", false},
      {"1.0.51", "", false},
      {"new", "0.0.1", true},
  };
  for (const auto& it : CASES)
    EXPECT_EQ(is_version_outdated(it.current, it.minimum), it.is_outdated) << it.current << " " << it.minimum;
}

struct RestartingPhone : Phone {
  std::vector<VersionPolicy> updates;

  WeatherConfig start_on(int status, const char* body) {
    server_says("/game-config", body, status);
    start();
    // It lives for this call only, so it's gone before the next start() destroys the game it
    // listens to.
    const Own<Listener> menu(schedule);
    menu->listen(
        (*this)->live_settings->update_required, [this](const VersionPolicy& it) { updates.push_back(it); });
    play(0.1);
    return (*this)->live_settings->weather();
  }
};

TEST(LiveSettings, keep_the_servers_last_weather) {
  RestartingPhone phone;
  // The server's 9 is brought down to 6.
  EXPECT_EQ(
      phone.start_on(200, R"({"weather": {"mirror_enabled": true, "solar_wind_cycle_mult": 9}})"),
      (WeatherConfig{.mirror_enabled = true, .solar_wind_cycle_mult = 6}));
  EXPECT_TRUE(phone.start_on(500, "").mirror_enabled);
  // What it leaves out is as usual again.
  EXPECT_EQ(
      phone.start_on(200, R"({"weather": {"solar_wind_enabled": false}})"),
      WeatherConfig{.solar_wind_enabled = false});
  EXPECT_TRUE(phone.updates.empty());
}

TEST(LiveSettings, tell_when_the_server_wants_a_newer_game) {
  const struct {
    int status;
    const char *body, *required = nullptr, *store = nullptr;
  } CASES[] = {
      {426, R"({"detail": {"latest_version": "2.0.0", "play_store_url": "http://x"}})", "2.0.0", ""},
      {200,
       R"({"app_version_policy": {"min_required_version": "1.1.0", "store_url": "https://x"}})",
       "1.1.0",
       "https://x"},
      {426, "<html>"},  // not from the server, but from a machine on the way
      {200, R"({"version_policy": {"force_update_enabled": false, "min_required_version": "9.0.0"}})"},
      {200, R"({"version_policy": {"latest_version": "9.0.0"}})"},  // a newer one, but nobody needs it
  };
  for (const auto& it : CASES) {
    RestartingPhone phone;
    phone.start_on(it.status, it.body);
    // This has to be an ASSERT, as updates[0] is read below.
    ASSERT_EQ(phone.updates.size(), it.required ? 1u : 0u) << it.body;
    if (!it.required) continue;
    EXPECT_EQ(phone.updates[0].required_version, it.required);
    EXPECT_EQ(phone.updates[0].store_url, it.store);
  }
}

}  // namespace
