#include <chrono>
#include <list>
#include <thread>

#include "catalogue/bots.h"
#include "engine/net/wired_net.h"
#include "social/online_player.h"

// Company for whoever tries lobby, chat or battle by hand. Guests sign in, sit down, get ready, talk, and
// begin a match when all are ready. When their room is gone they look for another.

namespace {

constexpr const char* GREETINGS[] = {"Oi, gente!", "Bora jogar?", "Hoje tem!", "Cheguei.", "Quem começa?"};

class Visitor : public Living {
 public:
  struct Plan {
    std::string address, name, room;  // the last may be empty: any
    Seconds comes_after = 0;
    bool reports = false;  // what is said in the room. One is enough
  };
  Visitor(Schedule& schedule, Net& net, Plan plan)
      : Living(schedule),
        _plan(std::move(plan)),
        _random(std::hash<std::string>()(_plan.name)),
        _player(schedule, *_files, *_resources, settled(), _random, net) {
    listen(_player.social.chat->heard, [this](Chat::Place, const ChatLine& line) { hear(line); });
    listen(_player.room->refused, [this](const std::string& why) { print(why); });
    listen(_player.room->match_started, [this] { print("the match begins"); });
    live();
  }

 private:
  ScriptedDevice& settled() {
    _device.settings = {{"ORVALIS_API_URL", _plan.address}};
    _device.id = _plan.name;
    return _device;
  }
  void print(const std::string& what) const { log_line(_plan.name + ": " + what); }

  Task live() {
    co_await seconds(_plan.comes_after, REAL);
    while (!_player.account->is_signed_in()) {
      const AccountAnswer answer = co_await sign_in();
      print(answer.ok ? "signed in" : answer.text);
      if (!answer.ok) co_await seconds(5, REAL);
    }
    while (true) {
      const bool is_any = _plan.room.empty();
      const RoomAnswer answer = co_await _player.room->enter(
          is_any ? RoomWish{} : RoomWish{.kind = RoomWish::BY_NUMBER, .target = _plan.room});
      if (answer.entered) co_await sit();
      if (!answer.refusal.empty()) print(answer.refusal);
      co_await seconds(3, REAL);
    }
  }

  // He may have an account since last time.
  inside::Later<AccountAnswer> sign_in() {
    return inside::Later<AccountAnswer>([this](auto answer) { ask_to_sign_in(answer); });
  }
  Task ask_to_sign_in(std::function<void(AccountAnswer)> answer) {
    const std::string password = "visita-" + _plan.name;
    const AccountAnswer known = co_await _player.account->login_account({_plan.name, password});
    if (known.ok || !known.reached_server) co_return answer(known);
    answer(co_await _player.account->register_account(
        {.display_name = _plan.name,
         .email = lower_case(_plan.name) + "@guests.example",
         .password = password,
         .confirm_password = password,
         .accepted_terms = true}));
  }

  Task sit() {
    const NextMatch& match = _player.game->next_match;
    RoomLink& room = *_player.room;
    print("sits in " + match.active_room_label);
    room.send(RoomEvent::LOADOUT_UPDATE, Record().set("is_ready", true));
    co_await seconds(_random.between(1, 3), REAL);
    _player.social.chat->say(GREETINGS[_random.pick(std::size(GREETINGS))]);
    while (room.where() >= RoomLink::IN_ROOM) {
      const bool may_begin = match.is_local_player_room_host() && match.is_online_room_match;
      if (may_begin && !_has_begun && Rosters::are_all_active_players_ready(match)) {
        _has_begun = true;
        room.send(RoomEvent::START_MATCH, Record().set("map_id", match.selected_map));
      }
      co_await seconds(10, REAL);
    }
    _has_begun = false;
    print("the room is gone");
  }

  void hear(const ChatLine& line) {
    if (_plan.reports) log_line(format_text("  {}: {}", line.nickname, line.text));
    if (!line.is_own && line.text.ends_with('?') && _random.chance(0.3))
      _answers = after(_random.between(1, 3), [this] { _player.social.chat->say("Bora!"); }, REAL);
  }

  const Plan _plan;
  const std::unique_ptr<Files> _files = files_on(std::make_shared<MemoryDisk>()),
                               _resources = files_on(std::make_shared<MemoryDisk>());
  ScriptedDevice _device;
  Random _random;
  OnlinePlayer _player;
  Task _answers;
  bool _has_begun = false;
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
  for (const std::string& name : Bots::pick_unique_nicknames(players, {}, random)) {
    const Seconds comes_after = 0.7 * double(visitors.size());
    visitors.emplace_back(schedule, *net, Visitor::Plan{address, name, room, comes_after, visitors.empty()});
  }

  using Clock = std::chrono::steady_clock;
  for (auto before = Clock::now();;) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    const auto now = Clock::now();
    schedule.advance(std::chrono::duration<double>(now - before).count());
    before = now;
  }
}
