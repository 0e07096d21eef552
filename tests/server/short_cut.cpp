#include "server/short_cut.h"

namespace {

Door::Question question_of(const Request& request) {
  const std::string target = request.url.substr(request.url.find('/', request.url.find("://") + 3));
  const size_t query = target.find('?');
  Door::Question question = {
      .method = request.method,
      .path = target.substr(0, query),
      .query = query == target.npos ? "" : target.substr(query + 1),
      .body = request.body};
  for (const auto& [name, value] : request.headers) {
    if (name == "Authorization") question.token = value.substr(std::string_view("Bearer ").size());
    if (name == "X-App-Version") question.version = value;
    if (name == "X-Forwarded-For") question.address = value;
  }
  return question;
}

struct Line;

struct GamesEnd final : Socket {
  std::shared_ptr<Line> line;
  ~GamesEnd() override;
  void send(const std::string&) override;
  void close(int code, const std::string& reason) override;
};

// Both ends of a socket. The game's may be gone already.
struct Line final : Door::Line, std::enable_shared_from_this<Line> {
  const std::weak_ptr<const Door::Events> server;
  const std::function<void(std::function<void()>)> later = engine::inside::way_back();
  GamesEnd* game = nullptr;
  bool is_open = false, is_over = false;
  std::vector<std::function<void()>> early;  // what waits until it's open

  explicit Line(std::weak_ptr<const Door::Events> server) : server(std::move(server)) {}

  void when_open(std::function<void()> what) {
    later([self = shared_from_this(), what = std::move(what)] {
      self->is_open ? what() : self->early.push_back(what);
    });
  }
  void open() {
    is_open = true;
    if (game) game->opened();
    for (const auto& what : std::exchange(early, {})) what();
  }
  void send(const std::string& text) override {
    when_open([this, text] {
      if (game && !is_over) game->received(text);
    });
  }
  void close(int code, const std::string& reason) override {
    when_open([this, code, reason] {
      if (std::exchange(is_over, true)) return;
      if (game) game->closed(code, reason);
      if (const auto events = server.lock()) events->left(shared_from_this());
    });
  }
  void say(const std::string& text) {
    when_open([this, text] {
      if (const auto events = is_over ? nullptr : server.lock()) events->said(shared_from_this(), text);
    });
  }
};

GamesEnd::~GamesEnd() {
  line->game = nullptr;
  line->close(1000, "");
}
void GamesEnd::send(const std::string& text) {
  line->say(text);
}
void GamesEnd::close(int code, const std::string& reason) {
  line->close(code, reason);
}

}  // namespace

inside::Later<Reply> ShortCut::ask(Request request) {
  const auto later = engine::inside::way_back();
  return inside::Later<Reply>([later, server = _server(), question = question_of(request)](auto bring) {
    later([later, server, question, bring]() mutable {
      const auto events = server.lock();
      if (!events) return bring({});
      question.asker = events;
      events->asked(question, [later, bring](int status, const std::string& body) {
        later([bring, status, body] { bring({Reply::ARRIVED, status, body}); });
      });
    });
  });
}

std::unique_ptr<Socket> ShortCut::connect(Request request) {
  const auto line = std::make_shared<Line>(_server());
  auto end = std::make_unique<GamesEnd>();
  end->line = line;
  line->game = end.get();
  line->later([line, question = question_of(request)]() mutable {
    const auto events = line->server.lock();
    if (!events) return line->open(), line->close(1006, "nobody there");
    question.asker = line;
    events->came(line, question, [line](int, const std::string&) { line->later([line] { line->open(); }); });
  });
  return end;
}
