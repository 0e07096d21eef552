/*
 * Runs the server as one process until SIGINT or SIGTERM. Options come first, then the folder and
 * a trial write to the database, and then the server is built on a schedule, a device and a random
 * source. After that the main thread sleeps and wakes, and moves the schedule on by the time that
 * has really passed.
 */
#include <arpa/inet.h>
#include <ifaddrs.h>
#include <netinet/in.h>
#include <sys/resource.h>
#include <sys/stat.h>

#include <CLI/CLI.hpp>
#include <csignal>
#include <filesystem>
#include <thread>

#include "engine/core/system/system.h"
#include "network/settings.h"
#include "server/game_server.h"

namespace {

// A signal handler may safely write this type; the main loop looks at it between ticks, so a turn
// that has begun is finished first.
volatile std::sig_atomic_t is_over = 0;

struct ServersDevice : ScriptedDevice {
  double wall_clock() const override { return double(std::time(nullptr)); }
  Day local_day() const override {
    const std::time_t now = std::time(nullptr);
    // Years count from 1900 and months from 0: 125 and 0 become January 2025.
    std::tm day;
    localtime_r(&now, &day);
    return {day.tm_year + 1900, day.tm_mon + 1, day.tm_mday};
  }
};

// A thousand sockets, as Debian has it, are soon used up by somebody who only opens them.
void allow_many_sockets() {
  // A process may raise its soft limit up to the hard one without special rights.
  rlimit files;
  getrlimit(RLIMIT_NOFILE, &files);
  files.rlim_cur = files.rlim_max;
  setrlimit(RLIMIT_NOFILE, &files);
}

// As others in the house reach this machine: later ones are of containers and tunnels. Without any, it's for
// whoever plays on this one.
std::string own_address() {
  std::string address = "127.0.0.1";
  ifaddrs* all = nullptr;
  if (getifaddrs(&all) != 0) return address;
  // Ends at the first address that is_in_house() accepts; if none is, the loopback address stays.
  for (const ifaddrs* it = all; it && address == "127.0.0.1"; it = it->ifa_next) {
    // An interface without an address has a null pointer here.
    if (!it->ifa_addr || it->ifa_addr->sa_family != AF_INET) continue;
    char text[INET_ADDRSTRLEN];
    inet_ntop(AF_INET, &reinterpret_cast<sockaddr_in*>(it->ifa_addr)->sin_addr, text, sizeof text);
    if (is_in_house(text)) address = text;
  }
  freeifaddrs(all);
  return address;
}

}  // namespace

int main(int count, char** words) {
  GameServer::Settings settings = {.port = 8484};
  std::string folder;
  CLI::App program("Lets players meet, and keeps their accounts.");
  program.add_option("--port", settings.port, "where it listens, if not at 8484")
      ->check(CLI::Range(1, 65535));
  program.add_option("--data", folder, "where accounts lie, if not in ~/.local/share/orvalis-server");
  program.add_option("--least-version", settings.least_version, "lets in no older game: 1.0.51");
  program.add_flag("--test-receipts", settings.accepts_test_receipts, "believes every purchase");
  CLI11_PARSE(program, count, words);
  // Must come before the folder and database are made: new files then get no rights for group or
  // others.
  umask(077);  // letters with recovery codes lie there
  if (folder.empty()) folder = engine::system::player_folder("orvalis-server");
  // A failure here shows in the trial write below, which ends the program.
  std::error_code ignored;
  std::filesystem::create_directories(folder, ignored);
  settings.database = folder + "/players.db";
  if (!Database(settings.database).tell("PRAGMA user_version = 1")) {
    log_line(format_text("Accounts can't be kept in {}. Try --data with another folder.", folder));
    return 1;
  }
  allow_many_sockets();
  Schedule schedule;
  ServersDevice device;
  Random random(uint64_t(std::time(nullptr)));
  const Own<GameServer> server(schedule, device, random, settings);
  if (!server->port()) {
    log_line(format_text("Port {} is somebody else's. Try --port with another.", settings.port));
    return 1;
  }
  log_line("The server is up. On any computer in this house, type:");
  log_line(format_text("  ORVALIS_API_URL=http://{}:{}/api/v1 ./play", own_address(), server->port()));
  log_line(format_text("Its accounts lie in {}.", folder));
  for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { is_over = 1; });

  using Clock = std::chrono::steady_clock;
  constexpr auto TICK = std::chrono::milliseconds(5);
  // The time is measured, since a sleep may last longer than 5 ms: after 12 ms the schedule gets
  // 0.012 s. A steady clock doesn't jump when the date is set.
  for (auto before = Clock::now(); !is_over;) {
    std::this_thread::sleep_for(TICK);
    const auto now = Clock::now();
    schedule.advance(std::chrono::duration<double>(now - before).count());
    before = now;
  }
}
