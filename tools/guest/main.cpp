#include <chrono>
#include <list>
#include <thread>

#include "catalogue/bots.h"
#include "engine/net/wired_net.h"
#include "social/online_player.h"

// Company for whoever tries lobby or chat by hand. Guests sign in, sit down, get ready, answer what is said,
// and print what they hear. When their room is gone they look for another.

namespace {

class Visitor : public Living {
 public:
  Visitor(Schedule& schedule, Net& net, const std::string& address, std::string name, std::string room)
      : Living(schedule),
        _random(std::hash<std::string>()(name)),
        _name(std::move(name)),
        _wish(room.empty() ? RoomWish{} : RoomWish{.kind = RoomWish::BY_NUMBER, .target = std::move(room)}),
        _player(schedule, *_files, *_resources, settled(address), _random, net) {
    listen(_player.social.chat->heard, [this](Chat::Place, const ChatLine& line) { hear(line); });
    live();
  }

 private:
  ScriptedDevice& settled(const std::string& address) {
    _device.settings = {{"ORVALIS_API_URL", address}};
    _device.id = _name;
    return _device;
  }
  void print(const std::string& what) const { log_line(_name + ": " + what); }

  Task live() {
    const std::string email = lower_case(_name) + "@guests.example", password = "visita-" + _name;
    while (!_player.account->is_signed_in()) {
      AccountAnswer answer = co_await _player.account->login_account({_name, password});
      if (!answer.ok)
        answer = co_await _player.account->register_account(
            {.display_name = _name,
             .email = email,
             .password = password,
             .confirm_password = password,
             .accepted_terms = true});
      print(answer.ok ? "signed in" : answer.text);
      if (!answer.ok) co_await seconds(5, REAL);
    }
    while (true) {
      const RoomAnswer answer = co_await _player.room->enter(_wish);
      if (answer.entered) {
        print("sits in " + _player.game->next_match.active_room_label);
        _player.room->send(RoomEvent::LOADOUT_UPDATE, Record().set("is_ready", true));
        while (_player.room->where() >= RoomLink::IN_ROOM) co_await seconds(0.5, REAL);
        print("the room is gone");
      } else if (!answer.refusal.empty()) {
        print(answer.refusal);
      }
      co_await seconds(3, REAL);
    }
  }

  void hear(const ChatLine& line) {
    if (line.is_own) return;
    print(format_text("hears {}: {}", line.nickname, line.text));
    if (line.text.ends_with('?'))
      _answers = after(
          1 + 2 * _random.between(0, 1), [this] { _player.social.chat->say("bora!"); }, REAL);
  }

  const std::unique_ptr<Files> _files = files_on(std::make_shared<MemoryDisk>()),
                               _resources = files_on(std::make_shared<MemoryDisk>());
  ScriptedDevice _device;
  Random _random;
  const std::string _name;
  const RoomWish _wish;
  OnlinePlayer _player;
  Task _answers;
};

}  // namespace

// ORVALIS_API_URL=http://… guest [--players 7] [--room 3]
int main(int count, char** words) {
  int players = 1;
  std::string room;
  for (int i = 1; i + 1 < count; i += 2) {
    if (std::string_view(words[i]) == "--players") players = std::clamp(std::atoi(words[i + 1]), 1, 100);
    if (std::string_view(words[i]) == "--room") room = words[i + 1];
  }
  const char* const address = std::getenv("ORVALIS_API_URL");
  if (!address) {
    log_line(
        "Guests need the address that the server has printed: ORVALIS_API_URL=http://… guest --players 7");
    return 1;
  }
  Schedule schedule;
  const auto net = make_net();
  Random random(1);
  std::list<Own<Visitor>> visitors;
  for (const std::string& name : Bots::pick_unique_nicknames(players, {}, random))
    visitors.emplace_back(schedule, *net, address, name, room);

  using Clock = std::chrono::steady_clock;
  for (auto before = Clock::now();;) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    const auto now = Clock::now();
    schedule.advance(std::chrono::duration<double>(now - before).count());
    before = now;
  }
}
