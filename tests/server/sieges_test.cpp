// Hostile clients attack the real server by real sockets, while two people play a match on it. As a test, all
// attack at once for a moment, and the match only has to go on. To measure how long players wait meanwhile:
//   ninja -C build meeting_tests
//   SIEGE_SECONDS=3 build/bin/meeting_tests --gtest_filter='Sieges*'
// SIEGE_BY=chat chooses attacks by a part of their names.
#include <gtest/gtest.h>
#include <unistd.h>

#include <atomic>
#include <chrono>
#include <cstring>
#include <filesystem>
#include <list>
#include <thread>

#include "profile/room.h"
#include "server/game_server.h"
#include "server/wire.h"

namespace {

constexpr Seconds PATIENCE = 30;  // of a busy machine
constexpr int ATTACKERS = 12;

Seconds clock_now() {
  return std::chrono::duration<Seconds>(std::chrono::steady_clock::now().time_since_epoch()).count();
}
void pause(int milliseconds) {
  std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds));
}

// As the program runs it.
class LiveServer {
 public:
  explicit LiveServer(const GameServer::Settings& settings)
      : _thread([this, settings] {
          Schedule schedule;
          ScriptedDevice device;
          Random random(1);
          const Own<GameServer> server(schedule, device, random, settings);
          _port = server->port();
          for (Seconds before = clock_now(); !_is_over; pause(5))
            schedule.advance(clock_now() - std::exchange(before, clock_now()));
        }) {
    while (!_port) pause(1);
  }
  ~LiveServer() {
    _is_over = true;
    _thread.join();
  }
  int port() const { return _port; }

 private:
  std::atomic<int> _port = 0;
  std::atomic<bool> _is_over = false;
  std::thread _thread;
};

struct Client {
  int port = 0;
  std::string address = {}, token = {}, room = "global_lobby";
  Seconds patience = PATIENCE;
  std::unique_ptr<Wire> line = {};

  Wire::Request request(const char* method, const std::string& path, const Record& body = {}) const {
    return {method, "/api/v1" + path, body.keys().empty() ? "" : body.written(), token, address};
  }
  Wire::Answer ask(const char* method, const std::string& path, const Record& body = {}) const {
    return Wire(port, request(method, path, body)).answer(patience);
  }
  bool register_as(const std::string& name) {
    const Wire::Answer answer =
        ask("POST",
            "/auth/register_account",
            Record()
                .set("display_name", name)
                .set("email", name + "@x.com")
                .set("password", "segredo")
                .set("confirm_password", "segredo")
                .set("accepted_terms", true));
    token = answer.record.text("auth_token");
    return answer.status == 200;
  }
  bool sign_in(const char* name) const {
    const Record who = Record().set("identifier", name).set("password", "segredo");
    return ask("POST", "/auth/login_account", who).status == 200;
  }
  bool sit(const Record& wish = {}) {
    const Wire::Answer answer = ask("POST", "/rooms/matchmake", Record(wish).set("rule_mode", "SOLO"));
    room = answer.record.text("room_id");
    return answer.status == 200 && come();
  }
  bool come() {
    line = std::make_unique<Wire>(port, Wire::Request{"WS", "/ws/room/" + room, "", token, address});
    return line->opens(patience);
  }
  void say(RoomEvent event, const Record& record, int64_t stamp = 0) const {
    line->say(written(event, room, record, stamp));
  }
};

// Asks and speaks without a pause. It leaves the answers unread, and keeps only so many sockets open.
struct Attacker : Client {
  int number = 0;
  std::list<Wire> unread = {};

  void ask_only(const char* method, const std::string& path, const std::string& body) {
    Wire::Request question = request(method, path);
    question.body = body;
    unread.emplace_back(port, question);
    if (unread.size() > 100) unread.pop_front();
  }
  void ask_only(const char* method, const std::string& path, const Record& body = {}) {
    ask_only(method, path, request(method, path, body).body);
  }
  void speak(const std::string& frame) {
    if (!line || line->is_closed()) come();
    line->say(frame);
    line->hear(0);
  }
  std::string new_name() { return format_text("mau{}", ++names); }
  static inline std::atomic<int> names = 0;
};

std::string often(const char* text, int times) {
  std::string all;
  while (times--) all += text;
  return all;
}

// Written once. Real attackers would write them on machines of their own.
const std::string MANY_ITEMS = Record().set("owned_avatar_items", std::vector<double>(50'000)).written();
const std::string MANY_LISTS = "{\"a\":{\"b\":[" + often("0,", 99'999) + "0]}}";
const std::string MANY_KEYS = "/leaderboard?" + often("a=&b=&c&", 900);
const std::string FRAME_OF_LISTS = "{\"a\":[" + often("[],", 20'000) + "0]}";

struct Attack {
  const char* name;
  void (*step)(Attacker&);
};
constexpr Attack ATTACKS[] = {
    {"nobody attacks", [](Attacker&) { pause(10); }},
    {"shots that are refused",
     [](Attacker& it) {
       if (!it.line && it.sit(Record().set("force_new", true).set("team_size", 4)))
         it.say(RoomEvent::START_MATCH, {});
       if (it.line) it.say(RoomEvent::SHOT_FIRED, Record().set("slot_idx", 3), ++it.number);
     }},
    {"changes of outfit",
     [](Attacker& it) {
       if (it.line && it.room != "global_lobby")
         it.say(RoomEvent::LOADOUT_UPDATE, Record().set("is_ready", false));
       else
         it.sit(Record().set("team_size", 4));
     }},
    {"long frames", [](Attacker& it) { it.speak(std::string(61'000, ' ')); }},
    {"frames full of lists", [](Attacker& it) { it.speak(FRAME_OF_LISTS); }},
    {"chat", [](Attacker& it) { it.speak(R"({"event": "chat_message", "payload": {"text": "compre"}})"); }},
    {"new sockets", [](Attacker& it) { it.come(); }},
    {"half-sent requests",
     [](Attacker& it) {
       it.unread.emplace_back(it.port, Wire::Request{.path = "/x HTTP/1.1\r\nContent-Length: 9\r\nX:"});
       if (it.unread.size() > 100) pause(10);
     }},
    {"the ranking", [](Attacker& it) { it.ask_only("GET", "/leaderboard?limit=100"); }},
    {"the list of rooms", [](Attacker& it) { it.ask_only("GET", "/rooms"); }},
    {"new rooms", [](Attacker& it) { it.ask_only("POST", "/rooms/create", Record().set("name", "x")); }},
    {"PINs", [](Attacker& it) { it.ask_only("POST", "/rooms/join", Record().set("room_target", "1")); }},
    {"wrong passwords",
     [](Attacker& it) {
       const Record guess = Record().set("identifier", "ana").set("password", "123456");
       it.ask_only("POST", "/auth/login_account", guess);
     }},
    {"sign-ins by callers who hang up",
     [](Attacker& it) {
       it.ask_only("POST", "/auth/login_account", Record().set("identifier", "x").set("password", "x"));
       it.unread.clear();
     }},
    {"recovery codes",
     [](Attacker& it) {
       const Record guess = Record().set("identifier", "ana").set("recovery_code", "000000");
       it.ask_only(
           "POST",
           "/auth/recover-password",
           Record(guess).set("new_password", "roubada").set("confirm_password", "roubada"));
     }},
    {"accounts",
     [](Attacker& it) {
       Client other = {.port = it.port, .address = it.address, .patience = it.patience};
       other.register_as(it.new_name());
     }},
    {"notes",
     [](Attacker& it) {
       it.ask_only("POST", "/analytics/app-open", Record().set("device_id", std::string(20'000, 'x')));
     }},
    {"blocks",
     [](Attacker& it) {
       it.ask_only("POST", "/moderation/block", Record().set("blocked_nickname", it.new_name()));
       it.ask_only("GET", "/moderation/blocks");
     }},
    {"invented items", [](Attacker& it) { it.ask_only("POST", "/profile/sync", MANY_ITEMS); }},
    {"questions full of lists", [](Attacker& it) { it.ask_only("POST", "/rooms", MANY_LISTS); }},
    {"keys in the address", [](Attacker& it) { it.ask_only("GET", MANY_KEYS); }},
};

// Two people in a match, and what they notice.
class Siege {
 public:
  explicit Siege(const GameServer::Settings& settings) : _server(settings) {
    for (const auto& [it, name] : {std::pair(&_ana, "Ana"), {&_bia, "Bia"}}) {
      *it = client("home");
      EXPECT_TRUE(it->register_as(name) && it->sit());
      it->say(RoomEvent::LOADOUT_UPDATE, Record().set("is_ready", true));
    }
    EXPECT_TRUE(client("home").register_as("Caio"));
    while (_ana.line->hear(PATIENCE).find("\"is_ready\":true,\"level\":1,\"slot_idx\":4") ==
           std::string::npos) {
    }
    _ana.say(RoomEvent::START_MATCH, {});
    EXPECT_TRUE(hear_of_turn());
  }
  Client client(const std::string& address) const { return {.port = _server.port(), .address = address}; }

  struct Longest {
    Seconds answer = 0, turn = 0, sign_in = 0;
  };
  Longest play(Seconds time) {
    Longest longest;
    const auto measure = [](Seconds& most, auto happens) {
      const Seconds begin = clock_now();
      EXPECT_TRUE(happens());
      most = std::max(most, clock_now() - begin);
    };
    const Seconds end = clock_now() + time;
    std::atomic<bool> is_over = false;
    std::thread other([&] {  // signs in meanwhile, from several places: at one he'd soon have to wait
      do {
        const std::string place = format_text("place {}", ++_sign_ins % 5);
        measure(longest.sign_in, [&] { return client(place).sign_in("caio"); });
        pause(1000);
      } while (clock_now() < end);
      is_over = true;
    });
    do {
      measure(longest.answer, [&] { return _ana.ask("GET", "/rooms").status == 200; });
      measure(longest.turn, [&] { return take_turn(); });
      pause(100);
    } while (!is_over);
    other.join();
    return longest;
  }

 private:
  bool take_turn() {
    const Seat mine = _active;
    const Record by = Record().set("slot_idx", int(mine));
    const Client& active = mine == Seat{0} ? _ana : _bia;
    active.say(RoomEvent::SHOT_FIRED, by, ++_stamp);
    const Record player = Record(by).set("delay", 900).set("alive", true);
    active.say(RoomEvent::SHOT_RESOLUTION, Record(by).set("players", std::vector<Record>{player}), ++_stamp);
    return hear_of_turn() && _active != mine;
  }
  bool hear_of_turn() {
    for (const Client* it : {&_ana, &_bia})
      for (std::string frame; frame.find("\"turn_changed\"") == frame.npos;) {
        frame = it->line->hear(PATIENCE);
        if (frame.empty()) return false;
        const auto news = read_news(frame, TO_GAME);
        if (!news || news->event != RoomEvent::TURN_CHANGED) continue;
        _active = *read_seat(news->record, "next_slot_idx");
        _stamp = std::max(_stamp, news->timestamp_ms);
      }
    return true;
  }

  const LiveServer _server;
  Client _ana, _bia;
  Seat _active{0};
  int64_t _stamp = 0;
  int _sign_ins = 0;
};

struct Attackers {
  std::list<Attacker> all;
  Attackers(const Siege& siege, bool is_everywhere, int attack) {
    for (int i = 0; i < ATTACKERS; ++i) {
      Attacker& it = all.emplace_back();
      static_cast<Client&>(it) =
          siege.client(is_everywhere ? format_text("{}.{}", attack, i) : std::to_string(attack));
      it.token = it.ask("POST", "/auth/device").record.text("auth_token");
      EXPECT_FALSE(it.token.empty());
      it.patience = 0.3;
    }
  }
  Siege::Longest besiege(Siege& siege, Seconds time, std::span<const Attack> attacks) {
    std::list<std::thread> threads;
    for (Attacker& it : all)
      threads.emplace_back([&it, attacks, end = clock_now() + time, next = threads.size()]() mutable {
        // Thousands come each second all the same. Without a pause they'd fill the system's queue before the
        // door, and take the server's cores.
        for (; clock_now() < end; pause(1)) attacks[next++ % attacks.size()].step(it);
      });
    const Siege::Longest longest = siege.play(time);
    for (std::thread& it : threads) it.join();
    return longest;
  }
};

// Passwords take as long as on a real server only if that's measured.
struct Data {
  const std::string file = std::filesystem::temp_directory_path() / format_text("siege-{}", int(getpid()));
  const char* const wish = std::getenv("SIEGE_SECONDS");
  const GameServer::Settings settings = {.database = file, .password_cost = wish ? 1 << 17 : 1 << 4};

  ~Data() {
    for (const char* end : {"", "-wal", "-shm"}) std::remove((file + end).c_str());
  }
};

// Accounts of players who aren't there now.
void add_profiles(const std::string& file, int count) {
  Database base(file);
  const Record profile = Record().set("player_level", 3).set("trophies", 5).set("x", std::string(3000, 'x'));
  base.tell("BEGIN");
  for (int i = 0; i < count; ++i) {
    const std::string name = format_text("velho{}", i);
    base.tell(
        "INSERT INTO players (id, nickname, called, profile) VALUES (?, ?, ?, ?)",
        {name, name, name, profile.written()});
  }
  base.tell("COMMIT");
}

TEST(Sieges, cost_players_nothing) {
  const Data data;
  Siege siege(data.settings);
  add_profiles(data.file, data.wish ? 20'000 : 1000);
  for (const bool is_everywhere : {false, true}) {
    if (!data.wish) {
      Attackers(siege, is_everywhere, 0).besiege(siege, 1, ATTACKS);
      continue;
    }
    std::printf("%s\n", is_everywhere ? "From many addresses" : "From one address, by many accounts");
    const char* const by = std::getenv("SIEGE_BY");
    for (const Attack& attack : ATTACKS) {
      if (by && !std::strstr(attack.name, by)) continue;
      const int number = int(&attack - ATTACKS);
      const auto longest =
          Attackers(siege, is_everywhere, number).besiege(siege, std::atof(data.wish), {&attack, 1});
      std::printf(
          "  answer %.3f s, turn %.3f s, sign-in %.3f s: %s\n",
          longest.answer,
          longest.turn,
          longest.sign_in,
          attack.name);
      std::fflush(stdout);
    }
  }
}

// A class begins to play: all of them behind one address, and at once.
TEST(Sieges, are_not_suspected_when_forty_come_at_once) {
  const Data data;
  const LiveServer server(data.settings);
  std::list<Client> all;
  std::list<std::thread> threads;
  const Seconds begin = clock_now();
  for (int i = 0; i < 40; ++i)
    threads.emplace_back([&it = all.emplace_back(Client{.port = server.port(), .address = "school"}), i] {
      EXPECT_TRUE(it.register_as(format_text("aluno{}", i)));
      for (const char* path : {"/game-config", "/rooms", "/moderation/blocks", "/leaderboard", "/bans"})
        EXPECT_EQ(it.ask("GET", path).status, 200) << path;
      for (const char* path : {"/analytics/app-open", "/notifications/register-token", "/profile/sync"})
        EXPECT_EQ(
            it.ask("POST", path, Record().set("device_id", i).set("coins", std::string(4000, ' '))).status,
            200);
      EXPECT_TRUE(it.sit(Record().set("team_size", 4)));
      it.say(RoomEvent::CHAT_MESSAGE, Record().set("text", "oi"));
    });
  for (std::thread& it : threads) it.join();
  if (data.wish) std::printf("Forty people were in after %.3f s\n", clock_now() - begin);
  for (Client& it : all) EXPECT_FALSE(it.line->hear(PATIENCE).empty());
}

}  // namespace
