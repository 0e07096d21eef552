/*
 * Wraps a Net so that the phones behind it seem to talk to a server with other names. Answers to
 * requests and frames that come in by socket are renamed by the rows of names_of, and frames also
 * lose the keys that only our server tells. What a phone sends goes to the real socket unchanged,
 * and pass_on may then bring it to phones directly, past the real server. Each Wire enters itself
 * in _wires and takes itself out again, so the ForeignServer must outlive its wires.
 */
#include "server/foreign_server.h"

#include "network/events.h"

namespace {

constexpr std::string_view OURS[] = {
    "keeps_row",
    "turn_number",
    "force_local",
    "player_id",
    "heal_pots",
    "disconnect_number",
    "paused_match",
    "time_left",
    "tag_secondary_vehicle_id",
    "tag_secondary_hp_ratio",
    "battle_items",
    "kills",
    "damage_dealt"};
// Taken out of SHOT_RESOLUTION payloads and of players' entries only, so MATCH_OVER still names
// its winner.
constexpr std::string_view OURS_IN_RESULTS[] = {"winner_team", "is_bungee_guarded"};

Record without(const Record& record, std::span<const std::string_view> keys) {
  Record rest;
  for (const std::string& key : record.keys())
    if (!std::ranges::count(keys, key)) rest.set(key.c_str(), record.value(key.c_str()));
  return rest;
}

std::string first_word(const std::string& words) {
  const std::string word = words.substr(0, words.find(' '));
  return word.find('.') == word.npos ? word : "";
}

Record by_other_names(Message message, const Record& record) {
  Record out;
  std::string inner;
  for (const std::string& key : record.keys()) {
    std::string name = key;
    Record value = record.value(key.c_str());
    for (const Name& row : names_of(message)) {
      // A row with empty leads names a key under which the whole renamed record is put in the end.
      if (!*row.leads) inner = first_word(row.read);
      if (key != row.leads) continue;
      // read comes last, so its first word wins over that of written. A first word with a dot
      // counts as empty and changes nothing.
      for (const char* others : {row.written, row.read})
        if (const std::string other = first_word(others); !other.empty()) name = other;
      // A renamed list becomes a value again by being set under a key and read back.
      std::vector<Record> all = value.list(nullptr, 10'000);
      for (Record& it : all) it = by_other_names(row.holds, it);
      if (row.holds != Message::PLAIN && !all.empty()) value = Record().set("all", all).value("all");
    }
    out.set(name.c_str(), value);
  }
  return inner.empty() ? out : Record().set(inner.c_str(), out);
}

std::string translated(const std::string& frame) {
  const auto news = read_news(frame, TO_GAME);
  const auto text = Record::read(frame);
  if (!news || !text) return frame;
  const EventRow& row = row_of(news->event);
  Record payload = without(text->record("payload"), OURS);
  if (news->event == RoomEvent::SHOT_RESOLUTION) payload = without(payload, OURS_IN_RESULTS);
  std::vector<Record> players = payload.list("players", 100);
  for (Record& it : players) it = without(without(it, OURS), OURS_IN_RESULTS);
  if (!players.empty()) payload.set("players", players);
  const std::string other = first_word(row.also_read);
  return Record(*text)
      .set("event", other.empty() ? row.name : other)
      .set("payload", by_other_names(row.message, payload))
      .written();
}

}  // namespace

struct ForeignServer::Wire : Socket {
  ForeignServer& server;
  const std::unique_ptr<Socket> real;

  Wire(ForeignServer& server, std::unique_ptr<Socket> wire) : server(server), real(std::move(wire)) {
    server._wires.insert(this);
    server.listen(real->opened, [this] { opened(); });
    server.listen(real->closed, [this](int code, const std::string& why) { closed(code, why); });
    server.listen(real->received, [this](const std::string& frame) {
      // Looked for before translating, as translated takes force_local away.
      const bool is_echo = frame.find("\"force_local\":true") != frame.npos;
      if (!is_echo || this->server._echoes) received(translated(frame));
    });
  }
  ~Wire() override { server._wires.erase(this); }
  void send(const std::string& frame) override {
    real->send(frame);
    server.pass_on(*this, frame);
  }
  void close(int code, const std::string& reason) override { real->close(code, reason); }
};

void ForeignServer::pass_on(Wire& from, const std::string& frame) {
  const auto news = read_news(frame, TO_SERVER);
  if (!news) return;
  const bool returns = _echoes && row_of(news->event).way == BOTH_WAYS && !row_of(news->event).waits;
  if (news->event != RoomEvent::TURN_END && !returns) return;
  // By the time this runs the sender may be gone, so from is only compared, never followed. The
  // loop goes over a copy, since received may change _wires, and contains passes over wires that
  // have gone meanwhile. If returns is true the sender alone gets the frame, otherwise all but
  // him.
  after(0, [this, from = &from, frame, returns] {
    for (Wire* const wire : std::set(_wires))
      if (_wires.contains(wire) && (wire == from) == returns) wire->received(frame);
  });
}

struct ForeignServer::TranslatingNet : Net {
  ForeignServer& server;
  const std::unique_ptr<Net> under;

  TranslatingNet(ForeignServer& server, std::unique_ptr<Net> net) : server(server), under(std::move(net)) {}
  inside::Later<Reply> ask(Request request) override {
    // Read before request is moved away. The URL must contain /api/v1, or substr throws.
    const std::string path = request.url.substr(request.url.find("/api/v1"));
    const FoundRoute route = find_route(request.method, path.substr(0, path.find('?')));
    const auto asked = under->ask(std::move(request));
    return inside::Later<Reply>([start = asked.start, row = route.row](auto bring) {
      // Without a row for the route the body stays as it came, as does one that can't be read.
      start([bring, row](Reply reply) {
        if (const auto record = Record::read(reply.body); row && record)
          reply.body = by_other_names(row->answers, *record).written();
        bring(std::move(reply));
      });
    });
  }
  std::unique_ptr<Socket> connect(Request request) override {
    return std::make_unique<Wire>(server, under->connect(std::move(request)));
  }
};

std::unique_ptr<Net> ForeignServer::translating(std::unique_ptr<Net> net) {
  return std::make_unique<TranslatingNet>(*this, std::move(net));
}
