/*
 * Plays somebody who asks, guesses, speaks or stores far too much, and checks two things: how much
 * of it gets through, and that others are still served. Most tests send requests through a
 * Meeting's net under addresses of their choice. Others open Wires to a CountingDoor, where real
 * time passes, so most of their bounds grow with the time the run took. Two ask Limits alone and
 * hand it the time themselves. The figures in the table of Tries also explain many numbers of
 * tries in the other tests.
 */
#include <gtest/gtest.h>

#include <thread>

#include "engine/core/runtime.h"
#include "engine/core/system/system.h"
#include "server/meeting.h"
#include "server/wire.h"

namespace {

using engine::system::stopwatch;

struct Attackers : testing::Test {
  Meeting meeting;
  Guest& ana = meeting.guest("Ana");
  const std::unique_ptr<Net> net = meeting.net();
  // One record for several routes: signing in, recovering a password and joining a room each find
  // their keys in it, all with wrong values.
  const Record guess = Record()
                           .set("identifier", "ana")
                           .set("password", "123456")
                           .set("room_target", "1")
                           .set("recovery_code", "000000")
                           .set("new_password", "roubada")
                           .set("confirm_password", "roubada");

  Request request(
      const char* path, const Record& question, const std::string& address, const std::string& token) const {
    return {
        .url = meeting.address() + path,
        .method = "POST",
        .body = question.written(),
        .headers = {
            {"Authorization", "Bearer " + token},
            {"X-Forwarded-For", address},
            {"X-App-Version", GAME_VERSION}}};
  }
  Reply ask(const char* path, const Record& question, const std::string& address, const std::string& token) {
    return meeting.answer(net->ask(request(path, question, address, token)));
  }
  std::string new_guest(const std::string& address) {
    return Record::read(ask("/auth/device", {}, address, "").body)->text("auth_token");
  }
  // Asks so many times at once. How often it wasn't refused as too much.
  int accepted(
      const char* path,
      const Record& question,
      const std::string& address,
      const std::string& token,
      int times) {
    int answered = 0, refused = 0;
    // All questions are started before any answer is awaited, so the limit meets them as one
    // burst.
    for (int time = 0; time < times; ++time)
      net->ask(request(path, question, address, token)).start([&](const Reply& reply) {
        ++answered;
        refused += reply.status == 429;
      });
    // The callbacks write to local variables, so the function may return only when all of them
    // have run.
    EXPECT_TRUE(meeting.until([&] { return answered == times; }));
    return answered - refused;
  }
  int accepted_by_door(
      const char* method, const std::string& address, int times, int sockets = 1, const char* frame = "x");
  // Stays 0 for whatever doesn't go through accepted_by_door, and so tells the table's test which
  // kind of bound to use.
  Seconds door_took = 0;                        // for the last of these
  void make_account(const std::string& name) {  // from an address of its own
    Record account = Record().set("display_name", name).set("email", name + "@x.com");
    account.set("password", "segredo").set("confirm_password", "segredo").set("accepted_terms", true);
    // The name serves as the address too, so making accounts uses up nothing of the address that
    // is being tested.
    ask("/auth/register_account", account, name, "");
  }
  size_t letters() const { return Database(meeting.settings.database).ask("SELECT 1 FROM outbox").size(); }
};

constexpr const char *JOIN = "/rooms/join", *LOBBY = "global_lobby", *ANY_ROOM = "";

struct Visitor : Living {
  std::unique_ptr<Socket> socket;
  int heard = 0, closed_with = 0;

  Visitor(Attackers& test, const std::string& address, std::string room, std::string token = "")
      : Living(test.meeting.time()) {
    if (token.empty()) token = test.new_guest(address);
    // For ANY_ROOM the visitor takes the room that a quick match gives him. Tests rely on it that
    // two visitors who come one after the other get the same one.
    if (room == ANY_ROOM)
      room = Record::read(test.ask("/rooms/matchmake", Record().set("team_size", 4), address, token).body)
                 ->text("room_id");
    socket = test.net->connect(
        {.url = "ws://x/ws/room/" + room,
         .headers = {{"Authorization", "Bearer " + token}, {"X-Forwarded-For", address}}});
    listen(socket->received, [this](const std::string&) { ++heard; });
    // Stays 0 while the socket is open, so a test can tell from it whether and why the server
    // closed it.
    listen(socket->closed, [this](int code, const std::string&) { closed_with = code; });
  }
};

// Counts what gets through. It lives in real time, so on a busy machine more gets through: whoever had to
// wait may go on meanwhile.
struct CountingDoor {
  int heard = 0;
  int place_of_token = 0;  // among all that was heard, of the last question with a token
  Seconds frame_cost = 0;  // of the server's time, for each frame
  // Port 0 lets the system choose a free one, and the wires ask for it with port().
  const Door door{
      0,
      {.asked =
           [this](const Door::Question& it, const Door::Answer&) {
             ++heard;
             if (!it.token.empty()) place_of_token = heard;
           },
       .came = [](const Door::Guest&, const Door::Question&, const Door::Answer& reply) { reply(200, ""); },
       .said =
           [this](const Door::Guest&, const std::string&) {
             ++heard;
             // Spins until so much time has been worked. Sleeping wouldn't do, since a sleeping
             // thread does no work that could be charged to the speaker.
             for (const Seconds begin = engine::system::time_worked();
                  engine::system::time_worked() - begin < frame_cost;) {
             }
           },
       .left = [](const Door::Guest&) {}}};

  static void wait() {
    // At least a millisecond each time, so the loops that call this up to 5000 times give up after
    // five seconds at the earliest.
    std::this_thread::sleep_for(std::chrono::milliseconds(1));
    engine::inside::receive();
  }
};

int Attackers::accepted_by_door(
    const char* method, const std::string& address, int times, int sockets, const char* frame) {
  CountingDoor counting;
  const Wire::Request request = {.method = method, .path = "/x", .address = address};
  const bool is_socket = request.method == "WS";
  std::list<Wire> wires;
  // Sockets are opened before the clock starts, so only what is said on them counts. Questions
  // that aren't for a socket get a new wire each instead.
  for (int i = 0; is_socket && i < sockets; ++i) wires.emplace_back(counting.door.port(), request);
  for (Wire& it : wires)
    while (!it.opens(0)) counting.wait();
  const Seconds begin = stopwatch();
  for (int time = 0; time < times; ++time)
    if (is_socket) {
      wires.front().say(frame);
      // Moves the first wire to the end without copying it. With 100 sockets and 100 frames, each
      // socket says just one.
      wires.splice(wires.end(), wires, wires.begin());  // the next one's turn
    } else {
      wires.emplace_back(counting.door.port(), request);
    }
  // Goes on for at least 50 rounds, so that what is allowed can arrive, and then until something
  // was heard, but for no more than 5000 rounds. This time is part of door_took, as more may get
  // through during it.
  for (int time = 0; time < 5000 && (time < 50 || !counting.heard); ++time) counting.wait();
  door_took = stopwatch() - begin;
  return counting.heard;
}

// What somebody does again and again. It gets through only so often, but whoever does it from another address
// isn't kept out by that.
struct Tries {
  Deed deed;
  int most;  // that get through at once
  std::function<int(const std::string& address, int times)> accepted;
};

TEST_F(Attackers, get_through_only_so_often_and_shut_nobody_out) {
  EXPECT_TRUE(meeting.answer(ana->room->enter({.kind = RoomWish::NEW_ROOM, .pin = "4711"})).entered);
  const auto asking = [&](const char* path) {
    return [&, path](const std::string& address, int times) {
      // Joining needs a signed-in guest, the other paths don't. This compares pointers and not
      // text, so a caller has to pass JOIN itself.
      return accepted(path, guess, address, path == JOIN ? new_guest(address) : "", times);
    };
  };
  const auto at_the_door = [&](const char* method) {
    return [&, method](const std::string& address, int times) {
      return accepted_by_door(method, address, times);
    };
  };
  const auto saying = [&](const char* event, const char* room) {
    return [&, event, room](const std::string& address, int times) {
      meeting.play(4);  // until quick matches forget the players of earlier tries
      const Own<Visitor> one(*this, address, room), other(*this, address, room);
      meeting.play(0.1);
      // Forgets what the two heard on entering. From here on only the effects of the words count.
      one->heard = other->heard = 0;
      const Record words = Record().set("event", event).set("text", "compre");
      for (int time = 0; time < times; ++time) one->socket->send(words.written());
      meeting.play(0.1);
      // Each word that gets through must be heard once among the two, whether it's answered to the
      // speaker or passed on to the other. So the sum is the number accepted.
      return one->heard + other->heard;
    };
  };
  const auto coming = [&](bool has_seat) {
    return [&, has_seat](const std::string& address, int times) {
      const std::string token = new_guest(address);
      const auto seat = Record::read(ask("/rooms/create", {}, address, token).body);
      // Whoever made the room has a seat in it, and coming there is a return. The same guest in
      // the lobby has none, and that counts as entering.
      const std::string room = has_seat ? seat->text("room_id") : LOBBY;
      std::list<Own<Visitor>> visitors;
      for (int time = 0; time < times; ++time) visitors.emplace_back(*this, address, room, token);
      meeting.play(0.1);
      const auto closed_with = [](const auto& it) { return it->closed_with; };
      // Only sockets closed with TOO_MUCH count as refused. One that was closed for another reason
      // did get through the limit.
      return times - int(std::ranges::count(visitors, Goodbye::TOO_MUCH, closed_with));
    };
  };
  // The rows stand in the order of Deed, since the loop below compares each row's place with its
  // deed. The middle number is what one address may do at once.
  const Tries all[] = {
      {Deed::ASK, 200, at_the_door("GET")},  // in the first second
      {Deed::SPEAK, 150, at_the_door("WS")},
      {Deed::ENTER_ROOM, 40, coming(false)},
      {Deed::RETURN_TO_SEAT, 30, coming(true)},
      {Deed::SIT_DOWN,
       20,
       [&](const std::string& address, int times) {
         // The host has an address of his own, so that his room isn't counted against the one who
         // is tested.
         const std::string host = new_guest("host");
         const Record wish = Record().set("team_size", 4).set("pin", "1");
         const auto room = Record::read(ask("/rooms/create", wish, "host", host).body);
         const std::string door = "/rooms/" + room->text("room_id") + "/leave";
         const Record target = Record().set("room_target", room->text("room_id")).set("password", "1");
         int seated = 0;
         for (int time = 0; time < times; ++time) {
           // A new guest each time, who leaves again at once. Otherwise the room would be full
           // after a few, and joins would fail for that and not for the limit.
           const std::string token = new_guest(address);
           seated += ask(JOIN, target, address, token).status == 200;
           ask(door.c_str(), {}, address, token);
         }
         ask(door.c_str(), {}, "host", host);
         return seated;
       }},
      {Deed::SHOW_AIM,
       60,
       [&](const std::string& address, int times) {
         const Own<Visitor> host(*this, address, ANY_ROOM), other(*this, address, ANY_ROOM);
         meeting.play(0.1);
         // Both have to be ready before the match can start. The host came first and so has slot
         // 0, which he then aims with.
         for (const auto* it : {&other, &host})
           (*it)->socket->send(R"({"event": "loadout_update", "is_ready": true})");
         meeting.play(0.1);
         host->socket->send(R"({"event": "start_match"})");
         meeting.play(0.1);
         other->heard = 0;
         for (int time = 0; time < times; ++time)  // it's his turn
           host->socket->send(R"({"event": "aim_update", "slot_idx": 0})");
         meeting.play(0.1);
         return other->heard;
       }},
      {Deed::CHANGE_ROOM, 10, saying("start_match", ANY_ROOM)},
      {Deed::CHAT, 5, saying("chat_message", ANY_ROOM)},
      {Deed::GUESS_PASSWORD, 10, asking("/auth/login_account")},
      {Deed::GUESS_CODE, 10, asking("/auth/recover-password")},
      {Deed::ASK_FOR_LETTER,
       5,
       [&](const std::string& address, int times) {
         // Counts the letters that were stored and not the answers, since it's the letters that
         // are limited here.
         const size_t before = letters();
         accepted("/auth/recover-password", Record(guess).set("mode", "request_code"), address, "", times);
         return int(letters() - before);
       }},
      {Deed::TRY_STRANGERS_ACCOUNT,
       50,
       [&](const std::string& address, int times) {
         int heard_of = 0;
         // For 150 tries this makes 30 accounts with five tries each. Five is less than the ten
         // that GUESS_PASSWORD allows, so that limit isn't reached first.
         for (int time = 0; time < times; time += 5) {  // one thing with each account
           const std::string name = "Alvo" + std::to_string(time);
           make_account(name);
           heard_of += accepted(
               "/auth/login_account", Record(guess).set("identifier", name), address, "", std::min(times, 5));
         }
         return heard_of;
       }},
      {Deed::GUESS_PIN, 10, asking(JOIN)},
      {Deed::OPEN_ACCOUNT, 200, asking("/auth/device")},
      {Deed::LEAVE_NOTE, 1000, asking("/analytics/app-open")},
  };
  ASSERT_EQ(std::size(all), size_t(Deed::QUEUE_PASSWORD))  // for which one only waits
      << "Each Deed before QUEUE_PASSWORD needs a row here, in the same order: how somebody does it too "
         "often.";
  for (const Tries& it : all) {
    SCOPED_TRACE(int(it.deed));
    EXPECT_EQ(&it - all, int(it.deed));
    door_took = 0;
    // Three times the limit is tried, from an address that only this deed uses. In a Meeting,
    // door_took is 0: with a limit of 5, between 4 and 6 of 15 must get through. At the door the
    // limit refills meanwhile: 200 in half a second allow 200 * 1.5 + 11 = 311. There the lower
    // bound is just 1, since a slow machine may deliver late.
    const int accepted = it.accepted(format_text("{}", int(it.deed)), 3 * it.most), about = 1 + it.most / 20;
    EXPECT_LE(accepted, it.most * (1 + door_took) + about);
    EXPECT_GE(accepted, door_took > 0 ? 1 : it.most - about);
    EXPECT_EQ(it.accepted("elsewhere", 1), 1);
  }
}

// He comes and goes until his school may hardly join rooms any more. Others there still find each other.
TEST_F(Attackers, keep_no_neighbour_from_a_quick_match) {
  // The same team size as in the wishes below, or a quick match wouldn't lead to her room.
  ana->game->next_match.match_team_size = 4;
  EXPECT_TRUE(meeting.answer(ana->room->enter({})).entered);
  const std::string door = "/rooms/" + ana->room->room_id() + "/leave", attacker = new_guest("school");
  const auto play = [&](const std::string& token) {
    return Record::read(ask("/rooms/matchmake", Record().set("team_size", 4), "school", token).body)
        ->text("room_id");
  };
  // He comes 25 times, more than the 20 that SIT_DOWN allows an address at once. Three neighbours
  // ask after that from the same address, and the last two of them must still be given one room.
  for (int time = 0; time < 25; ++time) play(attacker), ask(door.c_str(), {}, "school", attacker);
  play(new_guest("school"));
  const std::string room = play(new_guest("school"));
  EXPECT_NE(room, "");
  EXPECT_EQ(room, play(new_guest("school")));
}

// Wrong guesses from all addresses are counted together, and then nobody may guess any more. But the owner's
// own phone is counted apart, even if attackers ask from her address, "", or know the phone's id.
TEST_F(Attackers, do_not_keep_the_owner_from_signing_in) {
  ana->account->logout();
  // 21 addresses try twelve times each, and ten of these get through for each address, which makes
  // 210. Recovery reaches that, while signing in stops near 100 for all of them together.
  constexpr std::pair<const char*, int> WAYS[] = {
      {"/auth/login_account", 100}, {"/auth/recover-password", 210}};
  for (const auto& [path, most] : WAYS) {
    int tries = accepted(path, guess, "", "", 12);
    for (int i = 0; i < 20; ++i) tries += accepted(path, guess, format_text("{}", i), "", 12);
    EXPECT_NEAR(tries, most, 10) << path;
    // Sends the id of her phone from elsewhere. If that were enough to be counted as her phone,
    // these tries would use up what is kept for her.
    accepted(
        path,
        Record(guess).set("device_id", ana.disk->files.at("orvalis_device_id.txt")),
        "elsewhere",
        "",
        12);
  }
  EXPECT_TRUE(meeting.answer(ana->account->login_account({"ana", "segredo"})).ok);
  EXPECT_TRUE(meeting.answer(ana->account->recover_password({"ana", true})).ok);
  const std::string code = meeting.recovery_code();
  // Somebody else asks for a code too, and so there are two letters. Her older code must still
  // work afterwards, or anybody could make it worthless.
  ask("/auth/recover-password", Record(guess).set("mode", "request_code"), "1", "");  // another code
  EXPECT_EQ(letters(), 2u);
  EXPECT_TRUE(meeting.answer(ana->account->recover_password({"ana", false, code, "novo123", "novo123"})).ok);
}

// With a session of old, somebody can lock her account, but not again after she has opened it.
TEST_F(Attackers, lock_an_account_once_at_most) {
  const Record login = Record(guess).set("password", "segredo");
  const std::string old = Record::read(ask("/auth/login_account", login, "1", "").body)->text("auth_token");
  // In the first round her sign-in outdoes the old session, which may then lock the account, with
  // 200 both times it asks. She opens it with the confirmed login as the second round begins, and
  // from then on the same session gets 403.
  for (const int status : {200, 403}) {
    EXPECT_TRUE(meeting.answer(ana->account->login_account({"ana", "segredo", true, true})).ok);
    const std::string told =
        Record::read(ask("/profile/sync", {}, "1", old).body)->text("security_lock_token");
    // If the sync tells no lock token, the old session's own token is tried in its place.
    const Record key = Record().set("security_lock_token", told.empty() ? old : told);
    for (int time = 0; time < 2; ++time)  // the answer may be lost
      EXPECT_EQ(ask("/auth/lock-account", key, "1", "").status, status);
  }
}

// Somebody who knows her password locks the account and opens it again before her phone hears of him.
TEST_F(Attackers, do_not_keep_the_owner_from_locking_her_account) {
  const Record login = Record(guess).set("password", "segredo").set("unlock_confirmed", true);
  const auto enter = [&] {
    return Record::read(ask("/auth/login_account", login, "1", "").body)->text("auth_token");
  };
  meeting.play(3);
  // The first enter() gives a session that locks the account, the second opens it again and keeps
  // the token. The order matters, for only the later token is still good when she acts.
  ask("/auth/lock-account", Record().set("security_lock_token", enter()), "1", "");
  const std::string attackers_token = enter();
  // Her change makes her phone turn to the server and hear that it was signed out. Her lock must
  // then end the other session as well, hence the 401.
  ana->game->add_coins(50);
  EXPECT_TRUE(meeting.until([&] { return ana->account->takeover().has_value(); }));
  EXPECT_TRUE(meeting.answer(ana->account->lock_compromised_account()).ok);
  EXPECT_EQ(ask("/profile/sync", {}, "1", attackers_token).status, 401);
}

// Otherwise players' mail boxes would fill up, and mail services would take the game for a spammer.
TEST_F(Attackers, have_few_letters_sent) {
  // 15 accounts with five wishes each make 75. Each account stays within the five of
  // ASK_FOR_LETTER, so it's a limit across accounts that stops this address at 50.
  for (int number = 0; number < 15; ++number) {
    const std::string name = "Alvo" + std::to_string(number);
    make_account(name);
    const Record wish = Record().set("identifier", name).set("mode", "request_code");
    accepted("/auth/recover-password", wish, "far away", "", 5);
  }
  EXPECT_EQ(letters(), 50u);
}

// Many addresses ask, each again and again. The question of a newcomer doesn't wait for all of theirs.
TEST_F(Attackers, let_others_go_first) {
  // Returns how many answers were given from the moment the newcomer asked until his own came, his
  // included.
  const auto stand_between = [&](int addresses, int questions, const char* path) {
    int asked = 0, answers = 0, before = 0, after = 0;
    const auto ask = [&](const std::string& address, std::function<void()> then) {
      ++asked;
      net->ask(request(path, Record().set("identifier", "x"), address, ""))
          .start([&answers, then](const Reply&) { ++answers, then(); });
    };
    // Each answer brings the next question from the same address, so as many stay open as there
    // were at the start. When twice that number have been answered, the newcomer asks. His answer
    // sets `after`, and that ends the chain.
    const std::function<void(int)> attack = [&](int number) {
      ask(std::to_string(number % addresses), [&, number] {
        if (answers == 2 * questions) ask("elsewhere", [&] { after = answers; }), before = answers;
        if (!after) attack(number);
      });
    };
    for (int number = 0; number < questions; ++number) attack(number);
    // Waiting for all that was asked is necessary, since late callbacks would use local variables
    // that are gone.
    EXPECT_TRUE(meeting.until([&] { return after > 0 && answers == asked; }));
    return after - before;
  };
  // If all simply stood in line, 50 would go before him here and 1000 in the next line, where each
  // of 25 addresses has 40 questions open. He must pass most of them in both cases.
  EXPECT_LT(stand_between(50, 50, "/auth/login_account"), 25);
  EXPECT_LT(stand_between(25, 1000, "/profile/sync"), 100);
}

// One thread reads all sockets. So frames that take it long count for more: those full of lists, or of
// letters that are written as codes.
TEST_F(Attackers, are_read_little_by_little) {
  const std::string lists(8000, '[');
  // Each of the 100 sockets sends one frame, so a limit for each socket alone would let all of
  // them through. They have to be counted together by their address.
  const int heard = accepted_by_door("WS", "far away", 100, 100, lists.c_str());
  // 15 at once and 15 more for each tenth of a second: after 0.2 seconds that's 45.
  EXPECT_LE(heard, 15 * (1 + door_took / 0.1));
  std::string letters;
  // Six characters for one letter, 3600 in all. Of such frames only 20 pass at once, while 150 of
  // the short ones do.
  for (int i = 0; i < 600; ++i) letters += "\\u0001";
  EXPECT_LE(accepted_by_door("WS", "farther", 100, 1, letters.c_str()), 20 * (1 + door_took));
}

// Each line of the menu's chat is sent to everybody there while turns wait, and nobody could read so many.
TEST_F(Attackers, do_not_fill_the_menus_chat) {
  // 100 visitors from five addresses say 500 lines in all. Bia and Caio come from two others.
  std::list<Own<Visitor>> all;
  for (int i = 0; i < 100; ++i) all.emplace_back(*this, std::to_string(i % 5), LOBBY);
  const Own<Visitor> bia(*this, "hers", LOBBY), caio(*this, "his", LOBBY);
  meeting.play(0.1);
  for (int time = 0; time < 5; ++time)
    for (const auto& it : all) it->socket->send(R"({"event": "chat_message", "text": "compre"})");
  meeting.play(5);
  EXPECT_LT(caio->heard, 100);
  // For a whole second nothing more may come. This shows that no old lines are still waiting, so
  // the one heard next can only be Bia's.
  const int before = caio->heard;
  meeting.play(1);
  EXPECT_EQ(caio->heard, before);
  bia->socket->send(R"({"event": "chat_message", "text": "Alguém joga?"})");
  meeting.play(1);
  EXPECT_EQ(caio->heard, before + 1);
}

// A quick match compares its wish with all open rooms.
TEST_F(Attackers, gain_nothing_by_long_wishes) {
  for (int i = 0; i < 250; ++i) {
    const std::string address = std::to_string(i);
    EXPECT_EQ(ask("/rooms/create", {}, address, new_guest(address)).status, 200);
  }
  // Measures the processor time this program used, and takes the least of three runs. 15 questions
  // stay below the 20 of SIT_DOWN, so none is refused and all are compared with the rooms.
  const auto cost = [&](int letters) {
    const Record wish = Record().set("preferred_room_id", std::string(size_t(letters), 'x'));
    double least = 1e9;  // a busy machine may need longer
    for (const char* address : {"1", "2", "3"}) {
      const std::string token = new_guest(address);
      const std::clock_t begin = std::clock();
      EXPECT_EQ(accepted("/rooms/matchmake", wish, address, token, 15), 15);
      least = std::min(least, double(std::clock() - begin) / CLOCKS_PER_SEC);
    }
    return least;
  };
  const double before = cost(1);
  // A wish a thousand times as long may not even double the cost, so the work for each room must
  // hardly depend on its length.
  EXPECT_LT(cost(1000), 2 * before);
}

// The server finds an entry without reading all others.
TEST_F(Attackers, gain_nothing_by_filling_the_base) {
  Database base(meeting.settings.database);
  const std::string token = tokens_in(*ana.net.heard).at(0);
  const Record question = Record().set("device_id", "x").set("security_lock_token", token);
  const Record block = Record().set("blocked_nickname", "x").set("blocked_device_id", "x");
  const auto cost = [&] {
    const std::clock_t begin = std::clock();
    EXPECT_EQ(accepted("/moderation/block", block, "1", new_guest("1"), 50), 50);
    for (const char* path : {"/auth/device", "/notifications/unregister-token", "/auth/lock-account"})
      EXPECT_EQ(accepted(path, question, "1", "", 50), 50);
    // Counts the time for deleting guests as well, who have no password. It also takes away the
    // guests of this run, so that the next one starts with as few players.
    EXPECT_TRUE(base.tell("DELETE FROM players WHERE password IS NULL"));
    return double(std::clock() - begin) / CLOCKS_PER_SEC;
  };
  const double before = cost();
  // Nothing but LIMIT ends this recursion, at 100,000 rows. They go into four tables, and all the
  // sessions belong to one player.
  const std::string numbers =
      "WITH RECURSIVE all_of(i) AS (SELECT 1 UNION ALL SELECT i + 1 FROM all_of LIMIT 100000) ";
  EXPECT_TRUE(
      base.tell(numbers + "INSERT INTO sessions SELECT i, (SELECT id FROM players), 9e9, 1 FROM all_of"));
  for (const char* told : {"push_tokens (push_token, device_id)", "reports (player, reason)"})
    EXPECT_TRUE(base.tell(numbers + "INSERT INTO " + told + " SELECT i, i FROM all_of"));
  EXPECT_TRUE(
      base.tell(numbers + "INSERT INTO blocks (player, nickname, target) SELECT i, i, 'x' FROM all_of"));
  // Reading through 100,000 rows for each question would cost far more than three times as much,
  // so this fails when a lookup has no index to use.
  EXPECT_LT(cost(), 3 * before);
}

// Others only need to know their last outfit and team.
TEST_F(Attackers, are_told_of_once_however_often_they_change) {
  const Own<Visitor> one(*this, "1", ANY_ROOM), two(*this, "2", ANY_ROOM), other(*this, "3", ANY_ROOM);
  meeting.play(0.1);
  other->heard = 0;
  // 20 changes in one go: five times two players with two changes each. The third player hears a
  // single message that stands for all of them.
  for (int time = 0; time < 5; ++time)
    for (const auto* it : {&one, &two})
      for (const char* change :
           {R"({"event": "loadout_update", "is_ready": true})", R"({"event": "switch_team"})"})
        (*it)->socket->send(change);
  meeting.play(0.2);
  EXPECT_EQ(other->heard, 1);
}

// He floods by a hundred sockets from one school. A neighbour there who says little is heard at once.
TEST(Neighbours, wait_for_nobody_who_floods) {
  Limits limits;
  // Asks Limits directly and hands it the time, so these 20 seconds pass at once. Where it gives
  // no wait, 30 seconds are taken.
  const auto wait = [&](const std::string& socket, double much, Seconds now) {
    return limits.wait(Deed::SPEAK, {socket, "school"}, now, much, 30).value_or(30);
  };
  std::vector<Seconds> free(100);  // from when on each socket may speak again
  Seconds longest = 0;
  for (Seconds now = 0; now < 20; now += 0.05) {
    for (size_t i = 0; i < free.size(); ++i)
      if (free[i] <= now) free[i] = now + wait(std::to_string(i), 140, now);
    longest = std::max(longest, wait("ana", 1, now));
  }
  EXPECT_LT(longest, 0.1);
  // The last step is just before 20, so some socket was put off by more than a second. Without
  // this, the test might pass because there was no crowd at all.
  EXPECT_GT(std::ranges::max(free), 21);
}

// Five homes say as much as they may. Together that's more than anybody could read.
TEST(Neighbours, are_heard_in_the_chat_though_strangers_fill_it) {
  Limits limits;
  const auto wait = [&](const std::string& home, Seconds now) {
    return limits.wait(Deed::CHAT_WITH_ALL, {home, "all"}, now, 1, 5).value_or(30);
  };
  Seconds longest = 0;
  int heard = 0;
  for (int time = 0; time < 6000; ++time) {  // tenths of a second
    // A missing wait becomes 30, more than the 5 allowed, and so that line isn't counted as heard.
    for (const char* home : {"1", "2", "3", "4", "5"}) heard += wait(home, 0.1 * time) <= 5;
    if (time % 100 == 99) longest = std::max(longest, wait("ana", 0.1 * time));
  }
  EXPECT_LT(longest, 0.1);
  // Ten minutes with five lines in each tenth of a second make 30,000. Fewer than 3000 may pass,
  // which is under five a second, and Ana, who speaks every ten seconds, still doesn't wait.
  EXPECT_LT(heard, 3000);
}

// Strangers ask more than their address may. A neighbour whose socket is open goes first.
TEST(Neighbours, are_heard_before_strangers) {
  CountingDoor counting;
  // This open socket is what makes Ana known at her address. Her question below carries the same
  // token.
  Wire line(counting.door.port(), {.method = "WS", .path = "/x", .token = "ana", .address = "school"});
  while (!line.opens(0)) counting.wait();
  const std::string long_path = "/x?" + std::string(7000, '&');
  std::list<Wire> wires;
  for (int i = 0; i < 15; ++i)
    wires.emplace_back(counting.door.port(), Wire::Request{.path = long_path, .address = "school"});
  wires.emplace_back(counting.door.port(), Wire::Request{.path = "/x", .token = "ana", .address = "school"});
  while (!counting.place_of_token) counting.wait();
  // Her question was sent last, after 15 long ones. Its place counts itself, so at most six of the
  // strangers may be heard before it.
  EXPECT_LT(counting.place_of_token, 8);
}

// Behind a proxy, all players share one address. Somebody there opens hundreds of questions and ends none.
TEST(Neighbours, lose_no_sockets_to_whoever_never_ends_his_questions) {
  CountingDoor counting;
  // The path brings its own end of line and headers with it, which promise one byte of body. What
  // the wire writes after the path becomes the value of X, and as the byte never comes, the
  // question stays open.
  const Wire::Request endless = {.method = "POST", .path = "/x HTTP/1.1\r\nContent-Length: 1\r\nX:"};
  std::list<Wire> wires;
  for (int i = 0; i < 520; ++i) wires.emplace_back(counting.door.port(), endless);
  // The newest of 520 is turned away while the oldest stays open, so the limit lies below that
  // number and refuses whoever comes too late. The neighbour must get in all the same, and only
  // his question counts as heard, since the others never ended.
  wires.back().answer(10);
  EXPECT_TRUE(wires.back().is_closed());
  wires.front().answer(0);
  EXPECT_FALSE(wires.front().is_closed());
  const Wire neighbour(counting.door.port(), {.method = "POST", .path = "/x", .body = "{}"});
  for (int time = 0; time < 5000 && !counting.heard; ++time) counting.wait();
  EXPECT_EQ(counting.heard, 1);
}

// Results of matches against bots, say, sent as quickly as the server takes them.
TEST(Neighbours, wait_for_nobody_who_keeps_the_server_busy) {
  CountingDoor counting{.frame_cost = 0.008};
  Wire line(counting.door.port(), {.method = "WS", .path = "/x"});
  while (!line.opens(0)) counting.wait();
  const Seconds begin = stopwatch();
  for (int time = 0; time < 60; ++time) {
    line.say("x");
    // Ten rounds are at least 10 ms, so the 60 frames take 0.6 seconds or more. If that's all they
    // take, the bound is 25 + 10 * 0.6 = 31, about half of them.
    for (int i = 0; i < 10; ++i) counting.wait();  // or the system would send many at once
  }
  EXPECT_LE(counting.heard, 25 + 10 * (stopwatch() - begin));
}

TEST(Neighbours, wait_for_nobody_who_comes_anew_for_each_word) {
  CountingDoor counting{.frame_cost = 0.03};
  const Seconds begin = stopwatch();
  for (int time = 0; time < 6; ++time) {
    // A new wire for each word, closed at the end of its round. The cost must be remembered beyond
    // a single socket, or he would begin afresh each time.
    Wire line(counting.door.port(), {.method = "WS", .path = "/x"});
    while (!line.opens(0)) counting.wait();
    line.say("x");
    while (counting.heard == time) counting.wait();
  }
  // Six words cost 0.18 seconds of work. That it takes five times as long shows that he was made
  // to wait.
  EXPECT_GE(stopwatch() - begin, 0.9);
}

// Otherwise all would wait while the server reads, stores and sends it again and again.
TEST_F(Attackers, have_no_profile_larger_than_a_player_needs) {
  const std::string token = new_guest("1");
  // The answer to a sync brings the profile back, so its size tells how much of what was sent has
  // been kept.
  const auto size_with = [&](const char* key, const auto& values) {
    return ask("/profile/sync", Record().set(key, values), "1", token).body.size();
  };
  const size_t usual = size_with("avatar_presets", std::vector<Record>{Record().set("gender", "female")});
  // A key that outfits don't use, with 10,000 numbers in it. If it were stored, the answer would
  // be many times the usual size.
  const Record fat_outfit = Record().set("head", "head_crown").set("x", std::vector<double>(10'000));
  EXPECT_LT(size_with("avatar_presets", std::vector<Record>{fat_outfit}), 2 * usual);
  std::vector<std::string> items;
  // Each name is the number filled up with zeros to 60 digits, so all differ. Together they have
  // 120,000 characters, and the whole answer must stay under 16,384.
  for (int i = 0; i < 2000; ++i) items.push_back(format_text("{:060}", i));
  EXPECT_LT(size_with("owned_avatar_items", items), 16'384);
}

// Accounts cost nothing. But an address has only its part of the menu's chat and of the list of rooms.
TEST_F(Attackers, gain_nothing_by_many_accounts) {
  EXPECT_TRUE(meeting.answer(ana->room->enter({.kind = RoomWish::CHAT})).entered);
  std::list<std::unique_ptr<Socket>> sockets;
  for (int number = 1; number <= 210; ++number) {
    // Each account is made from another address, so that OPEN_ACCOUNT doesn't stop this. The rooms
    // and sockets below all come from address 1.
    const std::string token = new_guest(format_text("{}", number));
    EXPECT_EQ(ask("/rooms/create", Record(), "1", token).status, 200);
    for (const std::string& room : {format_text("room_{}", number), std::string("global_lobby")})
      sockets.push_back(net->connect(
          {.url = "ws://x/ws/room/" + room,
           .headers = {{"Authorization", "Bearer " + token}, {"X-Forwarded-For", "1"}}}));
  }
  for (const auto& it : sockets) it->send(R"({"event": "chat_message", "payload": {"text": "compre"}})");
  meeting.play(0.5);
  const std::string& heard = *ana.net.heard;
  int lines = 0;
  // Looks through everything that reached Ana's phone for lines of chat. 25 at most may be there,
  // though 420 sockets spoke.
  for (size_t at = 0; (at = heard.find("chat_message", at)) != heard.npos; ++at) ++lines;
  EXPECT_LE(lines, 25);
  EXPECT_TRUE(meeting.answer(ana->room->enter({.kind = RoomWish::NEW_ROOM, .name = "Sala da Ana"})).entered);
  const RoomList list = meeting.answer(ana->room->list_open_rooms());
  // 210 rooms came from one address, and the list ends at 50. Ana's room is the newest and must be
  // among them, so that address can't have the whole list.
  EXPECT_EQ(list.rooms.size(), 50u);
  EXPECT_TRUE(std::ranges::count(list.rooms, "Sala da Ana", &ListedRoom::name));
}

TEST(Nicknames, look_like_nobody_elses) {
  Meeting meeting;
  meeting.guest("Ana");
  meeting.guest("Ana Lu");
  // A refused name shows in that the guest isn't signed in. Among these are names that differ only
  // in case or spaces, that hold characters nobody sees, that use a Cyrillic or a wide A, or that
  // swap l and I.
  for (const char* name :
       {"ANA",        "1P Ana",        "[3P] Ana",
        "3P 3P Ana",  // phones would take him for Ana
        "Ana\u200b",  "Ana\u2800",     "\u0410na",  "A\u202ena", "A\U000e0fffna",  "Ａｎａ",
        "1P SISTEMA", "Sistema\u00ad", "[SISTEMA]", "sistema.",  "Equipe_Orvalis", "SISTEMA OFICIAL",
        "Moderação",  "Supórte",       "M0derador", "Você (1P)", "Bia\nAna",       "Ana  Lu",
        "Ana Iu",     "SlSTEMA",       "OrvaIis"})
    EXPECT_FALSE(meeting.guest(name)->account->is_signed_in()) << name;
  // It's the whole name that counts: "Ana Clara" only begins like Ana. The family is drawn with
  // invisible joiners between its people, and these must be allowed there, although an invisible
  // character after Ana is not.
  for (const char* name : {"Ana Clara", "João_PRO", "👨‍👩‍👧 Silva", "Vocêzinha"})
    EXPECT_TRUE(meeting.guest(name)->account->is_signed_in()) << name;
}

}  // namespace
