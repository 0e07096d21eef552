/*
 * Runs a number of guests on one schedule, driven by the wall clock until the process is stopped.
 * Each guest is a set of coroutines: live() signs in and enters rooms, sit() stays in one and
 * starts matches when the guest is host, and fight() runs beside sit() from match_started until
 * the battle is over. These two share _playing and _battle, so the end of the room has to stop the
 * fight before the battle goes.
 */
#include <CLI/CLI.hpp>
#include <chrono>
#include <list>
#include <thread>

#include "catalogue/bots.h"
#include "engine/net/wired_net.h"
#include "online/battle.h"

// Simulated players, for trying lobby, chat or battle by hand. They sign in, enter a room, get ready, talk,
// and start a match when all are ready. When their room has closed, they enter another one.

namespace {

constexpr Seconds WAITS_FOR_MORE = 40;  // how long a host leaves bots' seats open for other people
// hear() answers lines that end in a question mark. Two of these five do, and none of the ANSWERS
// does, so an answer can't set off another one.
constexpr const char* GREETINGS[] = {"Oi, gente!", "Bora jogar?", "Hoje tem!", "Cheguei.", "Quem começa?"};
constexpr const char* ANSWERS[] = {"Bora!", "Eu!", "Só se for agora.", "Podem vir!", "Hoje eu acerto todas."};

class Guest : public Living {
 public:
  struct Plan {
    std::string address, name;
    std::string room;  // its number, or empty for any
    int team_size = 1;
    Seconds comes_after = 0;
    bool reports = false;  // prints the room's chat and the match's turns. One guest is enough for that
  };
  Guest(Schedule& schedule, Net& net, MapLoader& maps, Plan plan)
      : Living(schedule),
        _schedule(schedule),
        _maps(maps),
        _plan(std::move(plan)),
        _random(std::hash<std::string>()(_plan.name)),
        _player(schedule, *_files, *_resources, set_up_device(), _random, net) {
    listen(_player.social.chat->heard, [this](Chat::Place, const ChatLine& line) { hear(line); });
    listen(_player.room->refused, [this](const std::string& why) { print(why); });
    // The fight is kept in _playing so that sit() can see whether it still runs, and can stop it
    // when the room goes.
    listen(_player.room->match_started, [this] { _playing = fight(); });
    _player.game->next_match.match_team_size = _plan.team_size;
    live();
  }

 private:
  // Called while _player is being initialized, so the address and the id are in the device before
  // the player gets it. It needs _plan and _device to be built by then.
  ScriptedDevice& set_up_device() {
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
      // A failed sign-in is tried again after five seconds, without limit. Nothing below this loop
      // runs without an account.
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

  // The account may exist since an earlier run.
  inside::Later<AccountAnswer> sign_in() {
    return inside::Later<AccountAnswer>([this](auto answer) { ask_to_sign_in(answer); });
  }
  // The password follows from the name alone, so a later run with the same name can log in to the
  // account that an earlier one registered.
  Task ask_to_sign_in(std::function<void(AccountAnswer)> answer) {
    const std::string password = "visita-" + _plan.name;
    const AccountAnswer known = co_await _player.account->login_account({_plan.name, password});
    // Only a server that was reached and said no leads to a registration. If it wasn't reached,
    // the answer goes back as it is, and live() tries the login again later.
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
    room.choose({.is_ready = true});
    co_await seconds(_random.between(1, 3), REAL);
    say_one(GREETINGS);
    // seconds() returns the time that went by, so waited adds up real waiting and not a count of
    // rounds. With a check about every two seconds, a host whose room still has bots starts at the
    // first check past WAITS_FOR_MORE, if all are ready.
    for (Seconds waited = 0; room.where() >= RoomLink::IN_ROOM; waited += co_await seconds(2, REAL)) {
      // While fight() runs the guest doesn't count as host, which keeps START_MATCH from being
      // sent during a match or in the pause after it.
      const bool is_host = match.is_local_player_room_host() && !_playing.running();
      const bool is_full = std::ranges::none_of(
          ALL_SEATS, [&](Seat seat) { return match.plays(seat) && match.seats[seat].is_bot; });
      if (is_host && (is_full || waited > WAITS_FOR_MORE) && Rosters::are_all_active_players_ready(match))
        room.send(RoomEvent::START_MATCH);
    }
    // fight() holds a reference to the battle and waits for its signal, so it has to stop before
    // the battle is destroyed.
    _playing.stop();
    _battle.drop();
    print("the room is gone");
  }

  // Afterwards the guest is ready for the next match in the same room.
  Task fight() {
    print("the match begins");
    // Puts off building the battle to a later frame, so that it doesn't happen inside the handling
    // of match_started.
    co_await next_frame();
    Battle& battle = _battle.make(_schedule, _player, _random, _maps, Battle::Setup{});
    if (_plan.reports)
      listen(battle.match().rules.turn_started, [this](Seat seat) {
        log_line(format_text("  it's the turn of {}", _player.game->next_match.label(seat)));
      });
    co_await battle.over;
    print("the match is over");
    // Destroying the battle ends the match in the player's game. This comes before the room is
    // asked to return to the lobby.
    _battle.drop();
    co_await seconds(_random.between(3, 6), REAL);
    _player.room->send(RoomEvent::RETURN_TO_LOBBY);
    co_await seconds(1, REAL);
    _player.room->choose({.is_ready = true});
  }

  void say_one(std::span<const char* const> lines) {
    _player.social.chat->say(lines[_random.pick(int(lines.size()))]);
  }
  void hear(const ChatLine& line) {
    if (_plan.reports) log_line(format_text("  {}: {}", line.nickname, line.text));
    // A guest leaves his own questions alone and answers about three in ten of the others', so a
    // question doesn't make all guests speak at once.
    if (!line.is_own && line.text.ends_with('?') && _random.chance(0.3))
      _answers = after(_random.between(1, 3), [this] { say_one(ANSWERS); }, REAL);
  }

  Schedule& _schedule;
  MapLoader& _maps;
  // Members are built in the order in which they stand here. _random takes its seed from
  // _plan.name, and _player takes the files, the device and _random, so all of these have to stay
  // above _player.
  const Plan _plan;
  // In memory and separate for each guest: guests share no saved state, and none of it outlives
  // the run.
  const std::unique_ptr<Files> _files = files_on(std::make_shared<MemoryDisk>()),
                               _resources = files_on(std::make_shared<MemoryDisk>());
  ScriptedDevice _device;
  Random _random;
  OnlinePlayer _player;
  Maybe<Battle> _battle;
  Task _answers, _playing;
};

}  // namespace

int main(int count, char** words) {
  int players = 1;
  std::string address, room;
  CLI::App program("Sends simulated players to a server, to try lobby, chat or battle with them.");
  program.add_option("--address", address, "of the server, as it has printed it")
      ->envname("ORVALIS_API_URL")
      ->required();
  program.add_option("--players", players, "how many come")->check(CLI::Range(1, 100));
  program.add_option("--room", room, "the number of the room that they enter, instead of any");
  CLI11_PARSE(program, count, words);
  Schedule schedule;
  const auto net = make_net();
  const auto resources = resources_of_the_game();
  MapLoader maps(*resources);
  // The seed is fixed, so each run draws nicknames from the same start, and guests may meet their
  // accounts from an earlier run.
  Random random(1);
  std::list<Own<Guest>> guests;
  // Five players ask for teams of (5 + 1) / 2 = 3, as far as TEAM_SEATS allows. The list is still
  // empty when the first plan is made, so the first guest is the one that reports.
  for (const std::string& name : Bots::pick_unique_nicknames(players, {}, random)) {
    // Spreads the arrivals: the first guest comes at once, the fourth after 3 * 0.7 = 2.1 seconds.
    const Seconds comes_after = 0.7 * double(guests.size());
    guests.emplace_back(
        schedule,
        *net,
        maps,
        Guest::Plan{
            .address = address,
            .name = name,
            .room = room,
            .team_size = std::clamp((players + 1) / 2, 1, TEAM_SEATS),
            .comes_after = comes_after,
            .reports = guests.empty()});
  }

  using Clock = std::chrono::steady_clock;
  for (auto before = Clock::now();;) {
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
    const auto now = Clock::now();
    // Advances by the time measured, not by the 10 ms asked for, because a sleep may last longer
    // and the guests' clocks would fall behind.
    schedule.advance(std::chrono::duration<double>(now - before).count());
    before = now;
  }
}
