/*
 * Runs a server and its players in one process and moves their time on by hand. Connections come
 * from net(), which picks the route by the meeting's Way, and each is wrapped in a FlakyNet that
 * can cut and mend it. In play() a tick passes for the schedule first, then for the rehearsals,
 * and settle() delivers what they sent before the next tick. Through until(), sign_up() and the
 * other waits repeat this till they have their answer.
 */
#include "server/meeting.h"

#include <unistd.h>

#include <cstdio>
#include <filesystem>
#include <fstream>
#include <thread>

#include "ballistics/flight.h"
#include "engine/core/runtime.h"
#include "engine/net/wired_net.h"
#include "server/short_cut.h"

constexpr int CHEAP = 1 << 4;  // a password's cost

// The number seeds both the net and the game's random source, so two guests need different numbers
// to behave differently.
Guest::Guest(Schedule& schedule, std::unique_ptr<Net> net, const std::string& address, int number)
    : net(schedule, std::move(net), uint64_t(number)),
      _schedule(schedule),
      _files(files_on(disk)),
      _resources(files_on(std::make_shared<MemoryDisk>())),
      _random(uint64_t(number)) {
  device.id = "phone-" + std::to_string(number);
  device.settings = {{"ORVALIS_API_URL", address}};
  start_game();
}

void Guest::start_game() {
  kill_game();
  _player.emplace(_schedule, *_files, *_resources, device, _random, net);
}

void Guest::kill_game() {
  _player.reset();
}

Registration registration_of(const std::string& name, const std::string& password) {
  return {
      .display_name = name,
      .email = name + "@x.com",
      .password = password,
      .confirm_password = password,
      .accepted_terms = true};
}

std::vector<std::string> tokens_in(const std::string& heard) {
  std::vector<std::string> tokens;
  const std::string key = "\"auth_token\":\"";
  // Repeated tokens stay in the list. A key found at 10 is 14 characters long, so its token is
  // taken from 24 to 66.
  for (size_t at = heard.find(key); at != heard.npos; at = heard.find(key, at + 1))
    tokens.push_back(heard.substr(at + key.size(), 43));
  return tokens;
}

static std::string new_file() {
  std::string name = std::filesystem::temp_directory_path() / "meeting-XXXXXX";
  // mkstemp writes the unique name over the Xs and creates the file. Only the name is needed
  // afterwards, so the descriptor is closed.
  if (const int file = mkstemp(name.data()); file >= 0) close(file);
  return name;
}

Meeting::Meeting(uint64_t seed, Way way)
    : _way(way),
      _seed(seed),
      _random(seed),
      _file(new_file()),
      _look(_file),
      _foreign(_schedule, way == ECHOING_SERVER) {
  settings = {.database = _file, .password_cost = CHEAP, .accepts_test_receipts = true};
  _server.emplace(_schedule, servers_device, _random, settings);
}

Meeting::~Meeting() {
  // Guests leave while the server still stands, and settle() lets it deal with that before it goes
  // too.
  _guests.clear();
  settle();
  _server.reset();
  settle();
  for (const char* end : {"", "-wal", "-shm"}) std::remove((_file + end).c_str());
}

void Meeting::restart_server() {
  settle();
  for (Guest& guest : _guests) guest.net.cut();
  _server.reset();
  settle();
  // The new server opens the same file, so what was stored outlives the restart. Changes to
  // settings take effect here.
  _server.emplace(_schedule, servers_device, _random, settings);
  for (Guest& guest : _guests) guest.net.mend();
}

std::unique_ptr<Net> Meeting::net() {
  if (_way == WIRES) return make_net();
  auto net = std::make_unique<ShortCut>(
      [this] { return _server ? (*_server)->events() : std::weak_ptr<const Door::Events>(); });
  if (_way == SHORT_CUT) return net;
  return _foreign->translating(std::move(net));
}

Guest& Meeting::guest() {
  // With seed 2 the first guest gets 2001, the next 2002. The list keeps earlier references valid
  // as it grows.
  return _guests.emplace_back(_schedule, net(), address(), int(_seed * 1000) + int(_guests.size()) + 1);
}

Guest& Meeting::guest(const std::string& name) {
  Guest& guest = this->guest();
  sign_up(guest, name);
  return guest;
}

void Meeting::sign_up(Guest& guest, const std::string& name) {
  answer(guest->account->register_account(registration_of(name)));
}

// Only a pointer to the rehearsal is kept, so it must live as long as play() may be called.
App Meeting::app(Rehearsal& rehearsal) {
  const App app = rehearsal.app();
  static_cast<ScriptedDevice&>(app.device).id = format_text("glass-{}", int(_rehearsals.size()));
  app.player_files.write(".env", "ORVALIS_API_URL=" + address());
  _rehearsals.push_back(&rehearsal);
  FlakyNet& net = _nets.emplace_back(app.stage, this->net(), _nets.size());
  return {app.stage, app.random, app.player_files, app.resources, app.sounds, net, app.device};
}

void Meeting::play(Seconds time) {
  // Rounds to the nearest tick: 2.6 ticks play three, 2.4 play two. Half a tick or less does
  // nothing.
  for (; time > TICK / 2; time -= TICK) {
    _schedule.advance(TICK);
    for (Rehearsal* const rehearsal : _rehearsals) rehearsal->play(TICK);
    settle();
  }
}

// Waits until nothing is on its way. A socket doesn't show that, so there it must be quiet for a while.
void Meeting::settle() {
  const auto is_busy = [](const Guest& guest) { return guest.net.is_busy(); };
  const int wanted = _way == WIRES ? 3 : 1;
  for (int quiet = 0; quiet < wanted;) {
    if (_way == WIRES) std::this_thread::sleep_for(std::chrono::microseconds(100));
    engine::inside::wait_for_workers();
    const uint64_t before = engine::inside::here.happened;
    engine::inside::receive();
    const bool is_quiet =
        engine::inside::here.happened == before && (_way != WIRES || std::ranges::none_of(_guests, is_busy));
    // Any activity starts the count again, so by wires three quiet rounds must follow one another.
    quiet = is_quiet ? quiet + 1 : 0;
  }
}

// Gives up after 3000 ticks. The condition is asked again at the end, so it must stay true once it
// is.
bool Meeting::until(const std::function<bool()>& happened) {
  for (int tick = 0; tick < 3000 && !happened(); ++tick) play(TICK);
  return happened();
}

std::string Meeting::stored() const {
  std::string all;
  // SQLite may keep recent writes in the -wal file, so the main file alone could lack them.
  for (const char* end : {"", "-wal"}) {
    std::ifstream file(_file + end, std::ios::binary);
    all.append(std::istreambuf_iterator<char>(file), {});
  }
  return all;
}

std::string Meeting::recovery_code() const {
  const auto rows = _look.ask("SELECT text FROM outbox ORDER BY rowid DESC LIMIT 1");
  const std::string letter = rows.empty() ? "" : rows[0].text(0);
  return letter.size() < 8 ? "" : letter.substr(letter.size() - 8);  // it ends with the code
}
