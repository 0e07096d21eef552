/*
 * Gives the network tests a whole game on a scripted device, disk and server, in which time passes
 * only when a test lets it. A test scripts answers with server_says(), acts through the arrow, and
 * then calls play() or wait_for() so that the answers arrive. start() replaces the game but keeps
 * its surroundings.
 */
#pragma once

#include "engine/core/runtime.h"
#include "engine/net/scripted_net.h"
#include "network/online_game.h"

inline constexpr const char* SERVER = "http://localhost:1/api/v1";

// A phone whose server is a script. What lies on it stays when the game starts again.
class Phone {
 public:
  explicit Phone(const char* system = "Test") : device(system) {
    disk->files["orvalis_device_id.txt"] = "phone";
    device.settings = {{"ORVALIS_API_URL", SERVER}};
    start();
  }
  OnlineGame* operator->() { return &*_game; }
  void start() {  // the game, or again if it's running
    _game.reset();
    _game.emplace(OnlineGame::Surroundings{schedule, *files, *resources, device, random, net, true, &push});
  }

  // Goes in whole steps of a sixtieth of a second, so even play(0.001) takes one. Waiting for the
  // workers after each makes their results come at the same step in every run.
  void play(Seconds time) {
    for (; time > 0; time -= 1 / 60.0) schedule.advance(1 / 60.0), engine::inside::wait_for_workers();
  }
  template <class T>
  T wait_for(inside::Later<T> asked, Seconds patience = 60) {
    // Shared with the callback, which may still come after patience has run out and this function
    // has returned. Then the caller got an empty T.
    const auto got = std::make_shared<std::optional<T>>();
    asked.start([got](T it) { *got = std::move(it); });
    for (; !*got && patience > 0; patience -= 1 / 60.0) play(1 / 60.0);
    return got->value_or(T{});
  }

  void server_says(const std::string& path, const std::string& body, int status = 200, Seconds delay = 0) {
    net.answer(SERVER + path, {Reply::ARRIVED, status, body}, delay);
  }
  void sign_in() {
    server_says("/auth/login_account", R"({"auth_token": "secret", "player_id": "7", "display_name": "Ana",
        "email": "ana@x.com"})");
    wait_for(_game->account->login_account({.identifier = "Ana", .password = "123456"}));
    play(0.1);
  }
  // All that was asked at an address that ends with this path.
  std::vector<Request> asked(const std::string& path) const {
    std::vector<Request> found;
    for (const Request& it : net.asked)
      if (it.url.ends_with(path)) found.push_back(it);
    return found;
  }

  struct System : ScriptedDevice {
    explicit System(const char* name) : name(name) {}
    const char* name;
    std::string system_name() const override { return name; }
  };
  std::shared_ptr<MemoryDisk> disk = std::make_shared<MemoryDisk>();
  std::unique_ptr<Files> files = files_on(disk), resources = files_on(std::make_shared<MemoryDisk>());
  System device;
  Random random{1};
  Schedule schedule;
  ScriptedNet net{schedule};
  ScriptedPushPlugin push;

 private:
  // Declared last, so it's destroyed before the disk, schedule and net that it was given.
  std::optional<OnlineGame> _game;
};

// Lets a test listen to signals.
struct Listener : Living {
  explicit Listener(Schedule& schedule) : Living(schedule) {}
  using Living::listen;
};
