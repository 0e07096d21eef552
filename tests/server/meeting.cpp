#include "server/meeting.h"

#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <thread>

#include "engine/core/runtime.h"

constexpr Seconds TICK = 1 / 60.0;
constexpr int CHEAP = 1 << 4;  // a password's cost

Guest::Guest(Schedule& schedule, const std::string& address, int number)
    : net(schedule),
      _schedule(schedule),
      _files(files_on(std::make_shared<MemoryDisk>())),
      _resources(files_on(std::make_shared<MemoryDisk>())),
      _random(uint64_t(number)) {
  device.id = "phone-" + std::to_string(number);
  device.settings = {{"ORVALIS_API_URL", address}};
  start();
}

void Guest::start() {
  die();
  _player.emplace(_schedule, *_files, *_resources, device, _random, net);
}

void Guest::die() {
  _player.reset();
}

static std::string new_file() {
  std::string name = std::filesystem::temp_directory_path() / "meeting-XXXXXX";
  if (const int file = mkstemp(name.data()); file >= 0) close(file);
  return name;
}

Meeting::Meeting(uint64_t seed) : _random(seed), _file(new_file()), _look(_file) {
  _server.emplace(
      _schedule,
      servers_device,
      _random,
      GameServer::Settings{.database = _file, .password_cost = CHEAP, .accepts_test_receipts = true});
}

Meeting::~Meeting() {
  _guests.clear();
  for (const char* end : {"", "-wal", "-shm"}) std::remove((_file + end).c_str());
}

Guest& Meeting::guest() {
  return _guests.emplace_back(_schedule, (*_server)->address(), int(_guests.size()) + 1);
}

Guest& Meeting::guest(const std::string& name) {
  Guest& guest = this->guest();
  answer(guest->account->register_account(
      {.display_name = name,
       .email = name + "@x.com",
       .password = "segredo",
       .confirm_password = "segredo",
       .accepted_terms = true}));
  return guest;
}

void Meeting::play(Seconds time) {
  for (; time > 0; time -= TICK) {
    _schedule.advance(TICK);
    engine::inside::wait_for_workers();
    // A frame of a socket is no question, and takes a moment too.
    const auto is_busy = [](const Guest& guest) { return guest.net.is_busy(); };
    for (int quiet = 0; quiet < 3; std::ranges::any_of(_guests, is_busy) ? quiet = 0 : ++quiet) {
      std::this_thread::sleep_for(std::chrono::microseconds(100));
      engine::inside::receive();
      engine::inside::wait_for_workers();
    }
  }
}

bool Meeting::until(const std::function<bool()>& happened) {
  for (int tick = 0; tick < 3000 && !happened(); ++tick) play(TICK);
  return happened();
}

std::string Meeting::stored() const {
  std::string all;
  for (const char* end : {"", "-wal"}) {
    std::ifstream file(_file + end, std::ios::binary);
    all.append(std::istreambuf_iterator<char>(file), {});
  }
  return all;
}

std::string Meeting::outbox() const {
  const auto rows = _look.ask("SELECT text FROM outbox ORDER BY rowid DESC LIMIT 1");
  return rows.empty() ? "" : rows[0].text(0);
}
