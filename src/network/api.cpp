/*
 * Turns a route and a record into an HTTP question, and the reply into an Answer. `ask` takes the
 * route's row, lets `complete` add who asks and `address_of` build the URL from that completed
 * record, and returns a Later that runs `read` on the reply. `read` logs the outcome, sorts it
 * into success, refusal or no answer, and signals `update_required` where a refusal says so.
 * `open_room` goes beside this path: it only joins an address and a bearer token and hands back
 * the socket.
 */
#include "network/api.h"

constexpr std::string_view VERSIONED = "/api/v1";

// The order of the keys is their rank. A text of nothing but white space counts as missing, so the
// next key gets its turn.
static std::string first_text(const Record& record, std::initializer_list<const char*> keys) {
  for (const char* key : keys)
    if (const std::string text = trimmed(record.text(key)); !text.empty()) return text;
  return "";
}

// After a refusal whose reason was a record, `data` may also hold keys that `read_reason` copied
// up from it, so this finds them too.
std::string Answer::reason(const std::string& otherwise) const {
  const std::string said = first_text(data, {"detail", "message"});
  return !said.empty() ? said : !server_message.empty() ? server_message : otherwise;
}

// All but the device id are kept as references, so they have to outlive the Api.
Api::Api(
    Net& net,
    const Device& device,
    const NetworkSettings& settings,
    const Session& session,
    NetworkLog& log,
    std::string device_id)
    : _net(net),
      _device(device),
      _settings(settings),
      _session(session),
      _log(log),
      _device_id(std::move(device_id)) {}

// Without a token the holder's id and email are left out, whatever the session still has of them;
// the device id is given either way.
PlayerIds Api::ids() const {
  const bool is_known = !_session.token().empty();
  const Session::Holder& holder = _session.holder();
  return player_ids(_device_id, is_known ? holder.player_id : "", is_known ? holder.email : "");
}

// Asking

static std::string text_of(const Record& value) {
  return value.kind(nullptr) == Record::TEXT ? value.text(nullptr) : value.written();
}

std::string Api::address_of(const RouteRow& row, const Record& record) const {
  std::string path = row.path;
  // Base and path may both carry the version. With a base ending in "/api/v1", the path
  // "/api/v1/rooms" is cut to "/rooms", so that the prefix stands in the address once.
  if (_settings.api.ends_with(VERSIONED) && path.starts_with(VERSIONED)) path.erase(0, VERSIONED.size());
  if (const size_t room = path.find("{}"); room != path.npos)
    path.replace(room, 2, in_url(trimmed(record.text("room_id"))));
  // A GET is sent without a body, so its record becomes the query: {a: 1, b: 2} gives "?a=1&b=2".
  // `sign` is '?' for the first key written and '&' from then on; a skipped key doesn't use it up.
  if (row.method == std::string_view("GET"))
    for (char sign = '?'; const std::string& key : record.keys()) {
      if (key == "room_id") continue;
      path += sign + key + "=" + in_url(text_of(record.value(key.c_str())));
      sign = '&';
    }
  return _settings.api + path;
}

// Compares places in the enum: a route that is put between REPORT and BLOCKS counts as one of
// these, with all that follows for its ids, its token and its plain answers.
static bool is_about_others(Route route) {  // whom one reports or blocks
  return route >= Route::REPORT && route <= Route::BLOCKS;
}

// As it's sent, with all that the server wants to know of who asks.
Record Api::complete(const RouteRow& row, const Record& record) const {
  PlayerIds ids = this->ids();
  // A report or a block goes out under the old login's device id, if there is one, in place of the
  // current account.
  const std::string old_id = is_about_others(row.route) ? _session.old_login().device_id : "";
  if (!old_id.empty()) ids.account = old_id;
  Record question = signed_by(row.asker, ids, record);
  if (row.repeats_token) question.set("auth_token", _session.token());
  // The caller's own lock token goes first. Without one, the token of the session that has ended
  // takes its place.
  if (row.route == Route::LOCK_ACCOUNT && trimmed(record.text("security_lock_token")).empty())
    question.set("security_lock_token", _session.ended_token());
  // Comes last, so that the tokens set above pass through it as well.
  return outwards(row.asks, question);
}

// `wanted` is a set of bits. BEARER with an empty token adds no header at all, rather than an
// empty "Bearer ".
std::vector<std::pair<std::string, std::string>> Api::headers(int wanted, const std::string& token) const {
  std::vector<std::pair<std::string, std::string>> all;
  if (wanted & CONTENT_TYPE) all.push_back({"Content-Type", "application/json"});
  if (wanted & ACCEPT) all.push_back({"Accept", "application/json"});
  if (wanted & USER_AGENT) all.push_back({"User-Agent", "Orvalis-Tavor46/1.0"});
  if (wanted & MODERATION_AGENT) all.push_back({"User-Agent", "Orvalis-Tavor46-UGC/1.0"});
  if (wanted & VERSION) {
    all.push_back({"X-App-Version", GAME_VERSION});
    all.push_back({"X-Platform", lower_case(trimmed(_device.system_name()))});
  }
  if ((wanted & BEARER) && !token.empty()) all.push_back({"Authorization", "Bearer " + token});
  return all;
}

inside::Later<Answer> Api::ask(Route route, const Record& record) {
  const RouteRow& row = row_of(route);
  const Record question = complete(row, record);
  const std::string address = address_of(row, question);
  // No server is set up: the caller gets a default Answer, with status 0 and ok false, and nothing
  // is sent or logged.
  if (!_settings.knows_server()) return inside::Later<Answer>([](auto bring) { bring({}); });

  const bool is_get = row.method == std::string_view("GET");
  // Signed out, one can still report or block: the old login's token then speaks for the player.
  // Other routes go without a token.
  const bool is_nobody = _session.token().empty() && is_about_others(route);
  const std::string token = is_nobody ? _session.old_login().token : _session.token();
  const auto asked = _net.ask(
      {.url = address,
       .method = row.method,
       .body = is_get ? "" : question.written(),
       .headers = headers(row.headers, token),
       .patience = row.patience > 0 ? row.patience : _settings.patience});
  // Address and question are copied in, since this function has returned by the time the reply
  // comes. `this` is held bare, so the Api must outlive the waiting.
  return inside::Later<Answer>([this, &row, address, question, start = asked.start](auto bring) {
    start([=, this, &row](const Reply& reply) { bring(read(row, address, question, reply)); });
  });
}

std::unique_ptr<Socket> Api::open_room(const std::string& room_id) {
  constexpr Seconds PATIENCE = 12, SILENCE = 10;
  // Version and platform stand in the address here, because the BEARER bit alone brings no version
  // headers.
  const std::string asks = format_text(
      "?app_version={}&platform={}",
      in_url(GAME_VERSION),
      in_url(lower_case(trimmed(_device.system_name()))));
  return _net.connect(
      {.url = _settings.socket + "/room/" + in_url(room_id) + asks,
       .headers = headers(BEARER, _session.token()),
       .patience = PATIENCE,
       .silence = SILENCE});
}

// Reading

static std::string description_of(const Reply& reply) {
  switch (reply.outcome) {
    case Reply::ARRIVED:
      return "Sucesso";
    case Reply::UNREACHABLE:
      return "Não foi possível conectar ao host da VPS";
    case Reply::TIMED_OUT:
      return "Tempo limite (timeout) esgotado";
    case Reply::TOO_LONG:
      return "Limite de tamanho da resposta excedido";
    case Reply::UNTRUSTED:
      return "Falha no handshake TLS/SSL";
    case Reply::BROKEN:
      return "Erro de conexão TCP/TLS";
    case Reply::REFUSED:
      return "Falha no envio da requisição HTTP";
  }
}

// The reason may be a record of its own. What it holds counts beside the answer's own keys, which go first.
static void read_reason(Answer& answer) {
  const char* key = "error";
  // The last one found wins: "detail" before "message" before "error".
  for (const char* each : {"message", "detail"})
    if (answer.data.has(each)) key = each;
  const Record reason = answer.data.value(key);
  // None of the three is there, so the status has to do: "Status HTTP 503".
  if (!answer.data.has(key)) {
    answer.server_message = format_text("Status HTTP {}", answer.status);
  } else if (reason.kind(nullptr) != Record::RECORD) {
    answer.server_message = text_of(reason);
  } else {
    // {"detail": {"message": "Full", "code": 7}} makes "Full" the server's message, and `data`
    // gains "message" and "code" beside its "detail".
    answer.server_message = first_text(reason, {"message", "detail", "error"});
    for (const std::string& inner : reason.keys())
      if (!answer.data.has(inner.c_str())) answer.data.set(inner.c_str(), reason.value(inner.c_str()));
  }
}

Answer Api::read(
    const RouteRow& row, const std::string& address, const Record& question, const Reply& reply) {
  Answer answer = {.status = reply.status};
  if (reply.outcome != Reply::ARRIVED) {
    // With these three the question may have been sent before things went wrong, so a caller can't
    // take it that nothing was done. The other failures leave the flag false.
    for (const Reply::Outcome outcome : {Reply::TIMED_OUT, Reply::TOO_LONG, Reply::BROKEN})
      answer.may_have_arrived |= reply.outcome == outcome;
    _log.failure(address, question, description_of(reply), reply.status);
    return answer;
  }
  const std::string body = trimmed(reply.body);
  // An empty body isn't parsed; it stands for an empty Record.
  auto record = body.empty() ? Record() : Record::read(body);
  if (row.answers == Message::BLOCK_LIST && record && record->kind(nullptr) == Record::LIST)
    record = Record().set("blocks", *record);  // which some servers send alone
  const bool is_record = record && record->kind(nullptr) == Record::RECORD;
  if (is_record) answer.data = inwards(row.answers, *record);
  // To a report or a block, some servers answer with a plain text.
  answer.ok = reply.status / 100 == 2 && (is_record || is_about_others(row.route));
  if (answer.ok) {
    _log.info(address, format_text("Resposta HTTP {} recebida com sucesso", reply.status), question);
  } else if (reply.status / 100 == 2) {
    // The server said yes and only its words are unreadable, so what was asked may well have been
    // done.
    answer.may_have_arrived = true;
    _log.failure(address, question, "Resposta JSON inválida: " + NetworkLog::fault_in(body), reply.status);
  } else {
    // Must come before the version check: it lifts the keys of a nested reason into `data`, from
    // which the version policy is read.
    read_reason(answer);
    // The game asks for its config by itself, and perhaps a hotel's sign-in page answers: only a record
    // counts.
    if (reply.status == 426 && (is_record || row.route != Route::GAME_CONFIG))
      update_required(inwards(Message::VERSION_POLICY, answer.data));
    _log.failure(address, question, answer.server_message, reply.status);
  }
  return answer;
}
