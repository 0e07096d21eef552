/*
 * Turns what the Door hears into work for Accounts, Register and Rooms, and what they say into
 * replies. A request goes through hear, waits in _questions and reaches answer, which finds out
 * who asks and chooses who is to deal with it; routes that try a password wait once more, in
 * _passwords, before ask_accounts. A socket goes through meet and the same queue to let_in, which
 * hands it to Rooms or closes it. Work for other threads takes along neither the server itself nor
 * its rooms, limits or queues. Each turn that a queue begins must be given back with end().
 */
#include "server/game_server.h"

#include <thread>

#include "engine/core/long_work.h"
#include "network/live_settings.h"

constexpr std::string_view SOCKETS = "/ws/room/";
constexpr size_t QUESTIONS_AT_ONCE = 32, MOST_QUESTIONS = 2000;
constexpr size_t MOST_WAITING = 25;  // for each password: about as long as a phone has patience

// Each takes long, so others have half the machine; and 128 MB, so even a large one tries only a few.
static size_t passwords_at_once() {
  // hardware_concurrency may return 0 when it can't tell, and the lower bound makes that 1. With 8
  // threads 4 passwords are tried at once, and with 64 still 4; then up to 25 * 4 = 100 may wait.
  return std::clamp(std::thread::hardware_concurrency() / 2, 1u, 4u);
}

static Record policy_of(const std::string& least_version) {
  Record policy = Record().set("force_update_enabled", !least_version.empty());
  policy.set("latest_version", GAME_VERSION);
  if (least_version.empty()) return policy;
  return policy.set("min_required_version", least_version)
      .set("message", "Há uma nova versão do jogo. Atualize para continuar jogando online.");
}

GameServer::GameServer(Schedule& schedule, const Device& device, Random& random, const Settings& settings)
    : GameServer(schedule, device, random, settings, std::make_shared<Database>(settings.database)) {}

// Accounts and Register share one database. The door's handlers use the rooms, limits and queues
// through this, so _door has to stay the last member: it is made after all of them and destroyed
// before them.
GameServer::GameServer(
    Schedule& schedule,
    const Device& device,
    Random& random,
    const Settings& settings,
    std::shared_ptr<Database> base)
    : Living(schedule),
      _device(device),
      _least_version(settings.least_version),
      _accounts(std::make_shared<Accounts>(base, settings.password_cost, settings.accepts_test_receipts)),
      _register(std::make_shared<Register>(base, policy_of(settings.least_version))),
      _rooms(schedule, random),
      _questions(QUESTIONS_AT_ONCE, MOST_QUESTIONS),
      _passwords(passwords_at_once(), MOST_WAITING * passwords_at_once()),
      _door(
          settings.port,
          {.asked = [this](const Door::Question& it, const Door::Answer& reply) { hear(it, reply); },
           .came =
               [this](const Door::Guest& line, const Door::Question& it, const Door::Answer& reply) {
                 meet(line, it, reply);
               },
           .said = [this](const Door::Guest& line, const std::string& frame) { _rooms->said(line, frame); },
           .left = [this](const Door::Guest& line) { _rooms->left(line); }}) {}

std::string GameServer::address() const {
  return port() ? format_text("http://127.0.0.1:{}/api/v1", port()) : "";
}

// A '%' counts as a code only if two more characters follow: "%41" becomes "A", while the sign in
// "50%" stays as it is.
static std::string from_url(const std::string& text) {
  std::string all;
  for (size_t i = 0; i < text.size(); ++i) {
    const bool is_code = text[i] == '%' && i + 2 < text.size();
    all += is_code ? char(std::strtol(text.substr(i + 1, 2).c_str(), nullptr, 16)) : text[i];
    i += is_code ? 2 : 0;
  }
  return all;
}

// In "a=1&b=2" the first round has sign 1 and end 3, which sets a to 1, and the next begins at 4.
// A part without '=' is passed over, since the sign found then belongs to a later part or is npos,
// and neither is below end.
static Record read_query(const std::string& query) {
  Record record;
  for (size_t at = 0; at < query.size();) {
    const size_t end = std::min(query.find('&', at), query.size()), sign = query.find('=', at);
    if (sign < end)
      record.set(
          from_url(query.substr(at, sign - at)).c_str(), from_url(query.substr(sign + 1, end - sign - 1)));
    at = end + 1;
  }
  return record;
}

static std::string worded(const ServerAnswer& answer, Message message) {
  return outwards(message, answer.record).written();
}
static void send(const Door::Answer& reply, const ServerAnswer& answer, Message message = Message::PLAIN) {
  reply(answer.status, worded(answer, message));
}

// What a player hears when somebody else's sign-in has ended his session. No token is in it: his own, which
// has just ended, lets him lock the account.
static Record takeover() {
  return Record().set("status", "kicked").set("session_kicked_other_device", true);
}

constexpr const char* FAILED = "O servidor não conseguiu fazer isso. Tente de novo.";

// When the disk is full, say, nobody may hear that all is done, or that the password is wrong.
static ServerAnswer kept(const std::function<ServerAnswer()>& ask) {
  // A failure shows only in the count, not in the answer, so the count is compared before and
  // after. An answer that is already 503 keeps its own words.
  const int failures = Database::failures();
  const ServerAnswer answer = ask();
  return answer.status == 503 || Database::failures() == failures ? answer : refuse(503, FAILED);
}

// What fills the disk. A class that signs up at once tries again and again, so only its accounts count.
bool GameServer::has_had_enough(Route route, const Player& player) {
  if (route == Route::GUEST_ACCOUNT) return !_limits.allows(Deed::OPEN_ACCOUNT, {player.address}, now(REAL));
  // Only looks, with an amount of 0; ask_accounts adds the 1 once an account has really been made.
  // A guest account is counted above, as it is asked for.
  if (route == Route::REGISTER) return !_limits.wait(Deed::OPEN_ACCOUNT, {player.address}, now(REAL), 0, 0);
  return Register::takes_notes(route) &&
         !_limits.allows(Deed::LEAVE_NOTE, {player.id, player.address}, now(REAL));
}

bool GameServer::is_too_old(const std::string& version) const {
  return !_least_version.empty() && is_version_outdated(version, _least_version);
}

void GameServer::hear(const Door::Question& it, const Door::Answer& reply) {
  const FoundRoute found = find_route(it.method, it.path);
  if (!found.row) return send(reply, refuse(404, "Este servidor não conhece este pedido."));
  // The configuration is given to old versions too, whatever the least version is.
  if ((found.row->headers & VERSION) && found.row->route != Route::GAME_CONFIG && is_too_old(it.version))
    return send(reply, {426, policy_of(_least_version)}, Message::VERSION_POLICY);
  // Copies everything, because the door's references may be gone by the time the turn comes.
  line_up(_questions, Deed::QUEUE_QUESTION, it, reply, [=, this] { answer(found, it, reply); });
}

// First come those whose address has asked for less of late, however many wait.
void GameServer::line_up(
    Queue& queue,
    Deed deed,
    const Door::Question& it,
    const Door::Answer& reply,
    std::function<void()> begin) {
  // A class that signs in at once still goes before somebody who tries passwords all the time.
  const Seconds longest = deed == Deed::QUEUE_PASSWORD ? 500 : 30;
  // Each request adds 1 to what its address has asked for, and the wait that results is its rank
  // in the queue. If wait gives no value, he isn't refused here but ranked as if he had the
  // longest wait, 30 or 500.
  const auto before = _limits.wait(deed, {it.address}, now(REAL), 1, longest);
  const auto refusal = [reply] {
    send(reply, refuse(429, "Muita gente está entrando agora. Tente de novo em instantes."));
  };
  queue.add(before.value_or(longest), {it.asker, std::move(begin), refusal});
}

// All of a room's match may have to be told to whoever comes, and many may come back at once, again and
// again.
void GameServer::meet(const Door::Guest& line, const Door::Question& it, const Door::Answer& reply) {
  // A socket opens only with the answer, so a refusal needs both: the close, which tells him why,
  // and the reply, which lets it reach him.
  const auto refusal = [line, reply](int status, const std::string& body) {
    line->close(Goodbye::TOO_MUCH, "too many are coming");
    reply(status, body);
  };
  line_up(_questions, Deed::QUEUE_QUESTION, it, refusal, [=, this] { let_in(line, it, reply); });
}

// Strangers may ask at length, so it's read aside, too.
inside::Later<GameServer::Understood> GameServer::understand(Message asks, const Door::Question& it) const {
  // Holds its own share of the accounts and copies of the rest, so nothing here depends on the
  // server while another thread works.
  return aside<Understood>([accounts = _accounts, asks, it, now = _device.wall_clock()] {
    // Without a body the query is written out as a record and read back, so both kinds of question
    // are checked and translated in the same way.
    const auto body = Record::read(it.body.empty() ? read_query(it.query).written() : it.body);
    if (!body || body->kind(nullptr) != Record::RECORD) return Understood();
    const int failures = Database::failures();
    const Accounts::Visitor visitor = accounts->find(it.token, now);
    return Understood{inwards(asks, *body), visitor, Database::failures() == failures};
  });
}

Task GameServer::answer(FoundRoute found, Door::Question it, Door::Answer reply) {
  // Gives the turn back at whichever co_return ends this. A password that goes on to the second
  // queue no longer takes up one of the 32 places here.
  const Finally done([this] { _questions.end(); });
  // Refers to the row itself, not to the copy in found. The closure for a waiting password keeps
  // this reference after this coroutine has ended, so the rows must outlive it.
  const RouteRow& row = *found.row;
  const auto [asked, visitor, is_sure] = co_await understand(row.asks, it);
  if (!asked) co_return send(reply, refuse(400, "Pedido inválido."));
  // Has to come before the check of the login: a base that can't be read finds no player either,
  // and he would be told that he isn't signed in.
  if (!is_sure) co_return send(reply, refuse(503, FAILED));
  if (row.needs_login && !visitor.player) {
    if (!visitor.was_kicked) co_return send(reply, refuse(401, NOT_SIGNED_IN));
    const Record notice = takeover().set("detail", "Sua conta foi aberta em outro aparelho.");
    co_return send(reply, {401, notice});
  }

  const Record& question = *asked;
  Player player = visitor.player.value_or(Player());
  player.address = it.address;
  if (has_had_enough(row.route, player))
    co_return send(reply, refuse(429, "Muitos pedidos. Tente de novo mais tarde."));
  if (Rooms::knows(row.route)) {
    // Rooms are asked right here, since they belong to this thread; only putting the answer into
    // words goes aside.
    const ServerAnswer answer = _rooms->answer(row.route, found.room_id, question, player, it.version);
    co_await answer_aside(row.answers, [answer] { return answer; }, reply);
  } else if (!Accounts::knows(row.route)) {
    const auto work = [notes = _register, &row, question, player, now = _device.wall_clock()] {
      return kept([&] { return notes->answer(row.route, question, player, now); });
    };
    co_await answer_aside(row.answers, work, reply);
  } else {
    // Time and day are taken now, so a password that waits in the queue is still judged by the
    // moment at which it was asked.
    const Accounts::Asker asker = {
        it.token, _device.wall_clock(), _device.local_day(), it.address, question.text("device_id")};
    const auto ask = [=, this, &row] { return ask_accounts(row, question, asker, reply); };
    if (Accounts::tries_password(row.route))
      line_up(_passwords, Deed::QUEUE_PASSWORD, it, reply, ask);
    else
      co_await ask();
  }
}

// An answer may be long, and many may be due at once: so it's put into words there, too.
Task GameServer::answer_aside(Message message, std::function<ServerAnswer()> work, Door::Answer reply) {
  using Words = std::pair<int, std::string>;
  const auto [status, words] = co_await aside<Words>([message, work] {
    const ServerAnswer answer = work();
    return Words(answer.status, worded(answer, message));
  });
  reply(status, words);
}

Task GameServer::ask_accounts(RouteRow row, Record question, Accounts::Asker asker, Door::Answer reply) {
  const bool tries_password = Accounts::tries_password(row.route);
  // Routes without a password come here straight from answer and never had a turn in _passwords,
  // so they mustn't end one.
  const Finally done([this, tries_password] {
    if (tries_password) _passwords.end();
  });
  const auto work = [accounts = _accounts, route = row.route, question, asker] {
    return kept([&] { return accounts->answer(route, question, asker); });
  };
  const ServerAnswer answer =
      tries_password ? co_await aside_for_long<ServerAnswer>(work) : co_await aside<ServerAnswer>(work);
  // Counts only a sign-up that succeeded and ended no other session, so failed tries use up
  // nothing of what the address may open.
  if (row.route == Route::REGISTER && answer.status == 200 && answer.ended_for.empty())
    _limits.wait(Deed::OPEN_ACCOUNT, {asker.address}, now(REAL), 1, 1e9);
  // Rooms hears of the ended session before the new device gets its answer.
  if (!answer.ended_for.empty()) _rooms->end_session(answer.ended_for, takeover());
  send(reply, answer, row.answers);
}

Task GameServer::let_in(Door::Guest line, Door::Question it, Door::Answer reply) {
  const Finally done([this] { _questions.end(); });
  Understood who = co_await understand(Message::PLAIN, it);
  Accounts::Visitor& visitor = who.visitor;
  // He may have left while another thread looked him up. As left is told only once, Rooms would
  // never learn that he has gone if he were brought in now. Nothing below waits, so the check
  // holds until came.
  if (line->has_left()) co_return;
  // A socket gives its version in the query, not in it.version as requests do.
  if (is_too_old(read_query(it.query).text("app_version"))) {
    line->send(written(RoomEvent::FORCE_UPDATE_REQUIRED, "", policy_of(_least_version), 0));
    line->close(Goodbye::TOO_OLD, "too old");
  } else if (!who.is_sure) {
    line->close(Goodbye::TOO_MUCH, "try again");  // or he'd give up his match
  } else if (visitor.player && it.path.starts_with(SOCKETS)) {
    visitor.player->address = it.address;
    // What follows the prefix names the room: "/ws/room/A%42" leads to "AB".
    _rooms->came(line, *visitor.player, from_url(it.path.substr(SOCKETS.size())));
  } else {
    line->close(Goodbye::NO_SESSION, "not signed in");
  }
  // Those turned away above get 200 as well, because their socket must open before the message and
  // the closing code can reach them.
  reply(200, "");
}
