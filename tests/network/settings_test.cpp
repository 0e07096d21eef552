/*
 * Feeds made-up files and environment variables to the network settings and checks which
 * addresses, times and switches come out. Sources puts its texts on two disks in memory, one of
 * them the player's own, and its variables on a scripted device, then builds the settings from the
 * three. The last test checks one layer below, where the lines of such a file become names and
 * values.
 */
#include "network/settings.h"

#include <gtest/gtest.h>

#include "network/config_file.h"

namespace {

struct Sources {
  std::string resource, lines, player;  // the three files
  std::vector<std::pair<std::string, std::string>> environment;

  NetworkSettings read() const {
    const auto disk = std::make_shared<MemoryDisk>(), own = std::make_shared<MemoryDisk>();
    if (!resource.empty()) disk->files["config/network_public.cfg"] = "[network]\n" + resource;
    if (!lines.empty()) disk->files["config/network.env"] = lines;
    if (!player.empty()) own->files[".env"] = player;
    ScriptedDevice device;
    device.settings = environment;
    return {device, *files_on(disk), *files_on(own)};
  }
};

TEST(NetworkSettings, take_the_first_source_that_names_an_address) {
  const struct {
    Sources sources;
    const char *api, *socket;
  } CASES[] = {
      {{}, "", ""},
      {{.resource = "api_base_url=\"https://a.example/api/v1/\""},
       "https://a.example/api/v1",
       "wss://a.example/ws"},
      {{.resource = "api_base_url=\"https://a.example/api/v1\"",
        .lines = "ORVALIS_API_BASE_URL=https://b.example"},
       "https://a.example/api/v1",
       "wss://a.example/ws"},
      {{.player = "ORVALIS_API_URL='https://c.example/api/v1'",
        .environment = {{"ORVALIS_API_BASE_URL", "https://d.example"}}},
       "https://c.example/api/v1",
       "wss://c.example/ws"},
      {{.environment = {{"ORVALIS_API_URL", "http://192.168.0.5:8484/api/v1"}}},
       "http://192.168.0.5:8484/api/v1",
       "ws://192.168.0.5:8484/ws"},
      {{.environment = {{"ORVALIS_API_URL", "http://a.example/api/v1"}}},
       "",
       ""},  // everybody could read along
      {{.environment = {{"ORVALIS_API_URL", "http://10.0.0.1.example/api/v1"}}}, "", ""},
  };
  for (const auto& it : CASES) {
    const NetworkSettings settings = it.sources.read();
    EXPECT_EQ(settings.api, it.api);
    EXPECT_EQ(settings.socket, it.socket);
    EXPECT_EQ(settings.plays_online(), *it.api != 0);
  }
}

TEST(NetworkSettings, read_switches_and_times_as_people_write_them) {
  // A time is held between 1 and 30, so 0.5 gives 1 and 45 gives 30. Text that isn't a number to
  // its very end, such as 3s, gives the default of 8.
  for (const auto& [text, time] :
       {std::pair("0.5", 1.0),
        {"45", 30.0},
        {"12", 12.0},
        {"+2.5", 2.5},
        {"soon", 8.0},
        {"3s", 8.0},
        {"", 8.0}})
    EXPECT_EQ((Sources{.lines = "ORVALIS_TIMEOUT_SEC = " + std::string(text)}.read().patience), time) << text;
  for (const auto& [text, is_on] :
       {std::pair("YES", true), {"on", true}, {"1", true}, {"off", false}, {"?", false}})
    EXPECT_EQ((Sources{.resource = "enable_cloud_sync=" + std::string(text)}.read().is_switched_on), is_on)
        << text;
  EXPECT_EQ(
      (Sources{.lines = "ORVALIS_TERMS_URL=http://x"}.read().terms_url),
      "https://www.orvalis.example/termos");
}

// Quotes are taken off only in pairs, and the spaces within them stay. The later empty value takes
// gone=1 back.
TEST(ConfigFile, passes_over_what_it_cannot_understand) {
  const Settings lines =
      read_lines("# a\n=b\nno sign\n k = ' v ' \r\nopen=\"half'\nlone=\"\ngone=1\ngone=\n");
  EXPECT_EQ(lines, (Settings{{"k", " v "}, {"open", "\"half'"}}));
}

}  // namespace
