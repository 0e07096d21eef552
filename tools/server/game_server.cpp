#include "server/game_server.h"

enum Goodbye { NO_SESSION = 4401 };
constexpr std::string_view SOCKETS = "/ws/room/";

GameServer::GameServer(Schedule& schedule, const Device& device, Random& random, const Settings& settings)
    : GameServer(schedule, device, random, settings, std::make_shared<Database>(settings.database)) {}

GameServer::GameServer(
    Schedule& schedule,
    const Device& device,
    Random& random,
    const Settings& settings,
    std::shared_ptr<Database> base)
    : Living(schedule),
      _device(device),
      _accounts(std::make_shared<Accounts>(base, settings.password_cost, settings.accepts_test_receipts)),
      _register(std::make_shared<Register>(base)),
      _rooms(schedule, random),
      _door(
          settings.port,
          {.asked = [this](
                        Door::Question it, Door::Answer reply) { answer(std::move(it), std::move(reply)); },
           .came = [this](
                       Door::Guest line, Door::Question it, Door::Answer reply) { let_in(line, it, reply); },
           .said = [this](const Door::Guest& line, const std::string& frame) { _rooms->said(line, frame); },
           .left = [this](const Door::Guest& line) { _rooms->left(line); }}) {}

std::string GameServer::address() const {
  return port() ? format_text("http://127.0.0.1:{}/api/v1", port()) : "";
}

inside::Later<Accounts::Visitor> GameServer::find(const std::string& token) const {
  return aside<Accounts::Visitor>(
      [accounts = _accounts, token, now = _device.wall_clock()] { return accounts->find(token, now); });
}

static std::string from_url(const std::string& text) {
  std::string all;
  for (size_t i = 0; i < text.size(); ++i) {
    const bool is_code = text[i] == '%' && i + 2 < text.size();
    all += is_code ? char(std::strtol(text.substr(i + 1, 2).c_str(), nullptr, 16)) : text[i];
    i += is_code ? 2 : 0;
  }
  return all;
}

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

static void send(const Door::Answer& reply, const ServerAnswer& answer, Message message = Message::PLAIN) {
  reply(answer.status, outwards(message, answer.record).written());
}

Task GameServer::answer(Door::Question it, Door::Answer reply) {
  const FoundRoute found = find_route(it.method, it.path);
  if (!found.row) co_return send(reply, refuse(404, "Este servidor não conhece este pedido."));
  const RouteRow& row = *found.row;
  const auto body = it.body.empty() ? read_query(it.query) : Record::read(it.body);
  if (!body || body->kind(nullptr) != Record::RECORD) co_return send(reply, refuse(400, "Pedido inválido."));
  const Record question = inwards(row.asks, *body);

  Accounts::Visitor visitor;
  if (row.needs_login) visitor = co_await find(it.token);
  if (row.needs_login && !visitor.player) {
    ServerAnswer answer = refuse(401, "Entre na sua conta para continuar.");
    if (!visitor.kicked_id.empty()) {
      answer.record = co_await aside<Record>(
          [accounts = _accounts, id = visitor.kicked_id] { return accounts->notice_for(id); });
      answer.record.set("detail", "Sua conta foi aberta em outro aparelho.");
    }
    co_return send(reply, answer);
  }

  if (_accounts->knows(row.route)) {
    const Accounts::Asker asker = {it.token, _device.wall_clock(), _device.local_day()};
    const ServerAnswer answer =
        co_await aside<ServerAnswer>([accounts = _accounts, route = row.route, question, asker] {
          return accounts->answer(route, question, asker);
        });
    const std::string id = answer.record.text("player_id");
    if (row.route == Route::SIGN_IN && answer.status == 200) {
      const Record notice =
          co_await aside<Record>([accounts = _accounts, id] { return accounts->notice_for(id); });
      _rooms->end_session(id, notice);
    }
    co_return send(reply, answer, row.answers);
  }
  const bool is_about_rooms = row.route >= Route::LIST_ROOMS && row.route <= Route::REMATCH;
  if (!is_about_rooms) {
    const Player player = visitor.player.value_or(Player());
    co_return send(
        reply,
        co_await aside<ServerAnswer>(
            [it = _register, route = row.route, question, player, now = _device.wall_clock()] {
              return it->answer(route, question, player, now);
            }),
        row.answers);
  }
  send(reply, _rooms->answer(row.route, found.room_id, question, *visitor.player, it.version), row.answers);
}

Task GameServer::let_in(Door::Guest line, Door::Question it, Door::Answer reply) {
  const Accounts::Visitor visitor = co_await find(it.token);
  if (visitor.player && it.path.starts_with(SOCKETS))
    _rooms->came(line, *visitor.player, from_url(it.path.substr(SOCKETS.size())));
  else
    line->close(NO_SESSION, "not signed in");
  reply(200, "");
}
