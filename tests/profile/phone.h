/*
 * Simulates a player's phone whose disk can die and whose server can be out of reach or lose
 * messages, so that tests can stop and restart a GlobalGame around such failures. start() builds
 * the game upon the disk, device and random numbers kept here, which outlast it; live() and
 * until() then drive its schedule frame by frame. The game calls back through ProfileServer, where
 * the public switches decide what it hears, while the accounts keep what the server knows.
 */
#pragma once

#include <mutex>

#include "engine/core/runtime.h"
#include "profile/global_game.h"
#include "scripted_server.h"

struct MortalDisk : MemoryDisk {  // the game writes on it from another thread
  mutable std::mutex mutex;
  // Refuses puts and renames; what was stored before can still be read.
  bool dead = false;
  int writes = 0;

  void kill(bool dies) {
    const std::lock_guard lock(mutex);
    dead = dies;
  }
  Found read(const std::string& name, std::string& content) const override {
    const std::lock_guard lock(mutex);
    return MemoryDisk::read(name, content);
  }
  bool put(const std::string& name, std::string_view content) override {
    const std::lock_guard lock(mutex);
    // An attempt counts even if the dead disk refuses it.
    ++writes;
    return !dead && MemoryDisk::put(name, content);
  }
  bool rename(const std::string& from, const std::string& to) override {
    const std::lock_guard lock(mutex);
    return !dead && MemoryDisk::rename(from, to);
  }
};

// A phone with its disk, on which the game starts and ends at any time, and the server that it syncs with.
class Phone : public ProfileServer {
 public:
  std::shared_ptr<MortalDisk> disk = std::make_shared<MortalDisk>();
  // Made from the disk, so it must be declared after it.
  std::unique_ptr<Files> files = files_on(disk);
  ScriptedDevice device;
  Random random{1};

  std::string signed_in = "ana";
  // The profile of ana carries no revision and that of bia does, so both kinds of server are at
  // hand.
  std::map<std::string, ServerAccount> accounts = {
      {"ana", {.coins = 5000}}, {"bia", {.coins = 9000, .revision = 1}}};
  bool is_online = false, loses_requests = false, loses_replies = false;
  bool tells_no_balance = false;  // after a purchase
  int syncs = 0;
  Record last_upload;
  std::vector<AvatarItemId> bought;
  std::function<void()> on_sync = [] {};  // called before the server answers
  // At once, or when a test likes.
  std::function<void(std::function<void()>)> answers = [](auto answer) { answer(); };

  // A name not met before gets an account with the default numbers.
  ServerAccount& account_there() { return accounts[signed_in]; }
  void sign_in(const std::string& name) {
    signed_in = name;
    _game.get()->apply_cloud_sync_payload(account_there().profile());
  }

  GlobalGame& start(bool with_server = false) {
    // If a game is running, end() has to come first: that game was handed the schedule replaced
    // here.
    _schedule = std::make_unique<Schedule>();
    return _game.make(GlobalGame::Surroundings{
        *_schedule, *files, device, random, with_server ? static_cast<ProfileServer*>(this) : nullptr});
  }
  void end() { _game.drop(); }  // and waits for the disk
  GlobalGame& restart() {
    end();
    return start();
  }

  void live(Seconds time) {  // with the thread that writes on the disk
    for (; time > 0; time -= 1 / 60.0) {
      _schedule->advance(1 / 60.0);
      // What a frame has given to the workers is done before the next frame begins, which keeps
      // tests repeatable.
      engine::inside::wait_for_workers();
    }
  }
  bool until(const std::function<bool()>& happened) {
    // Gives up after 20,000 frames, about 333 seconds of game time. The condition is asked once
    // more at the end, so it must stay true once it is.
    for (int frame = 0; frame < 20'000 && !happened(); ++frame) live(1 / 60.0);
    return happened();
  }

 private:
  std::string account() const override { return signed_in; }
  bool syncs_by_itself() const override { return true; }
  void sync(const Record& profile, std::function<void(SyncAnswer)> answer) override {
    ++syncs;
    last_upload = profile;
    // Runs before the switches are looked at, so a test can still change them for this very sync.
    on_sync();
    if (!is_online) return answer({SyncAnswer::NOT_STORED});
    // The account has not seen the upload and stays as it was.
    if (loses_requests) return answers([answer] { answer({}); });
    // The account takes the upload now, even if the answer waits or gets lost. The reply holds the
    // numbers of this moment, but loses_replies is read only when the answer goes out.
    answers([this, answer, reply = account_there().take(profile)] {
      answer(loses_replies ? SyncAnswer{} : SyncAnswer{SyncAnswer::STORED, reply});
    });
  }
  void verify_purchase(const StoreReceipt& receipt, std::function<void(PurchaseAnswer)> answer) override {
    if (!is_online || loses_requests) return answers([answer] { answer({}); });
    Record reply = account_there().pay(receipt);
    // The account has been paid by now; it is the reply alone that claims zeros.
    if (tells_no_balance) reply = Record().set("coins", 0).set("gems", 0).set("new_gem_balance", 0);
    answers([this, answer, reply] {
      answer(loses_replies ? PurchaseAnswer{} : PurchaseAnswer{PurchaseAnswer::VERIFIED, reply});
    });
  }
  void item_bought(AvatarItemId item) override { bought.push_back(item); }
  void session_taken_over(const Record&) override { signed_in.clear(); }

  // Declared before the game so that it is destroyed after it.
  std::unique_ptr<Schedule> _schedule;
  Maybe<GlobalGame> _game;
};
