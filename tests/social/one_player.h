/*
 * Gives the social tests one player, his phone and a scripted server, all moved by the same stage
 * clock. A test sets replies with server_says, acts, lets time pass with live or answer, and reads
 * the requests back with asked. Nothing happens by itself: replies and saving need the stage to
 * advance. A restart renews only the player, so disk, device and requests carry over.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/core/runtime.h"
#include "engine/net/scripted_net.h"
#include "engine/stage.h"
#include "social/online_player.h"

// A player with a phone, on which the game starts and ends, and a server that answers what a test says. What
// the test shows on the stage lives in the same time.
struct OnePlayer : testing::Test {
  static constexpr const char* SERVER = "http://localhost:1/api/v1";

  const std::shared_ptr<MemoryDisk> disk = std::make_shared<MemoryDisk>();
  const std::unique_ptr<Files> files = files_on(disk), resources = files_on(std::make_shared<MemoryDisk>());
  ScriptedDevice device;
  Random random{1};
  Stage stage;
  ScriptedNet net{stage};
  // Declared last so that it is destroyed first, since it is built on the members above.
  std::optional<OnlinePlayer> player;

  explicit OnePlayer(bool has_server = true) {
    if (has_server) device.settings = {{"ORVALIS_API_URL", SERVER}};
    start();
  }
  void start() {
    player.reset();
    player.emplace(stage, *files, *resources, device, random, net);
    live(0.5);
  }
  void live(Seconds time) {
    // Any time above zero gives at least one step. Waiting for the workers after each step keeps
    // the results from depending on the threads' speed.
    for (; time > 0; time -= 1 / 60.0) stage.advance(1 / 60.0), inside::wait_for_workers();
  }
  template <class T>
  T answer(inside::Later<T> asked) {
    // Shared with the callback, so a reply that comes after the wait is over still has somewhere
    // to go. The wait ends after 3000 steps, or 50 seconds of stage time, with a failed check and
    // an empty answer.
    const auto got = std::make_shared<std::optional<T>>();
    asked.start([got](T it) { *got = std::move(it); });
    for (int i = 0; i < 3000 && !*got; ++i) live(1 / 60.0);
    EXPECT_TRUE(*got);
    return got->value_or(T{});
  }
  void tap(const char* text) {
    stage.press(text), stage.release();
    live(0.1);
  }
  void server_says(const std::string& path, const char* answer, int status = 200) {
    net.answer(std::string(SERVER) + "/" + path, {Reply::ARRIVED, status, answer});
  }
  // Matches by the beginning of the path, so a query may follow it. A body that can't be read
  // still counts, as an empty record.
  std::vector<Record> asked(const char* path) const {  // what was sent there
    std::vector<Record> all;
    for (const Request& it : net.asked)
      if (it.url.starts_with(std::string(SERVER) + "/" + path))
        all.push_back(Record::read(it.body).value_or(Record()));
    return all;
  }

  Social& social() { return player->social; }
  NextMatch& match() { return player->game->next_match; }
  std::vector<std::string> said(Chat::Place place = Chat::ROOM) {
    std::vector<std::string> all;
    for (const ChatLine& it : social().chat->lines(place))
      all.push_back(
          (it.seat ? std::to_string(number_of(*it.seat)) + "P " : "") + it.nickname + ": " + it.text);
    return all;
  }
};
