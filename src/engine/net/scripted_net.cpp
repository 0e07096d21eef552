/*
 * Plays the network from a script, with its delays on the schedule. A request is noted, matched
 * with an answer, cut down by within_limits and brought back by a timer. A socket has two ends:
 * the game owns the End, which shares the Peer with the test, while the Peer has only a bare
 * pointer back. That pointer is cleared when the End dies or the peer closes, so it's tested
 * before each use.
 */
#include "engine/net/scripted_net.h"

#include "engine/net/url.h"

namespace engine {

// The answer as the real network would bring it.
static std::pair<Reply, Seconds> within_limits(const Request& request, Reply reply, Seconds delay) {
  if (!inside::checked_url(request, "http")) return {{Reply::REFUSED, 0, {}, "the request is wrong"}, 0};
  // With a patience of 10, a delay of 10 still arrives, while one of 12 is reported as TIMED_OUT
  // after 10.
  if (delay > request.patience) return {{Reply::TIMED_OUT, 0, {}, "too late"}, request.patience};
  if (reply.body.size() > request.most_bytes) reply = {Reply::TOO_LONG, 0, {}, "too long"};
  return {std::move(reply), delay};
}

// The game's end of a socket. Whatever it tells may drop it.
struct ScriptedNet::Peer::End final : Socket {
  End(std::shared_ptr<Peer> peer, Handle<Clockwork> clockwork)
      : _peer(std::move(peer)), _clockwork(std::move(clockwork)) {
    _peer->_end = this;
  }
  ~End() { _peer->_end = nullptr, _peer->left = true; }

  void send(const std::string& text) override {
    if (!_peer->left) _peer->heard.push_back(text);
  }
  void close(int code, const std::string& reason) override {
    // Only the first close counts, and from here on open and say are silent. The listener hears of
    // it through the schedule, not inside this call; the timer holds the peer, as this End may be
    // gone by then.
    if (std::exchange(_peer->left, true)) return;
    Clockwork* const clockwork = _clockwork.get();
    if (clockwork) clockwork->after(0, [peer = _peer, code, reason] { peer->close(code, reason); });
  }

 private:
  const std::shared_ptr<Peer> _peer;
  const Handle<Clockwork> _clockwork;
};

void ScriptedNet::Peer::open() {
  if (!_end || left) return;
  _opened = true;
  _end->opened();
}

void ScriptedNet::Peer::say(const std::string& text) {
  if (_end && !left) _end->received(text);
}

void ScriptedNet::Peer::close(int code, const std::string& reason) {
  left = true;
  // Unhooked before it's told, so a second close, or the timer from connect, finds nobody and
  // closed comes only once.
  if (End* const end = std::exchange(_end, nullptr)) end->closed(code, reason);
}

ScriptedNet::ScriptedNet(Schedule& time) : _clockwork(time) {}

void ScriptedNet::answer(const std::string& url, Reply reply, Seconds delay) {
  answer(url, [reply](const Request&) { return reply; }, delay);
}

void ScriptedNet::answer(const std::string& url, std::function<Reply(const Request&)> reply, Seconds delay) {
  // In front, because ask takes the first that fits. A longer address has no precedence over a
  // newer, shorter one.
  _answers.insert(_answers.begin(), {url, std::move(reply), delay});
}

inside::Later<Reply> ScriptedNet::ask(Request request) {
  return inside::Later<Reply>([this, request](auto bring) {
    asked.push_back(request);
    const auto it =
        std::ranges::find_if(_answers, [&](const Answer& it) { return request.url.starts_with(it.url); });
    const bool known = it != _answers.end();
    // The answer's function runs now, not after the delay, and even for a request that is then
    // refused.
    const auto [reply, delay] = within_limits(
        request,
        known ? it->reply(request) : Reply{.trouble = "nobody answers there"},
        known ? it->delay : 0);
    _clockwork->after(delay, [bring, reply] { bring(reply); });
  });
}

std::unique_ptr<Socket> ScriptedNet::connect(Request request) {
  const auto peer = peers.emplace_back(std::make_shared<Peer>());
  peer->request = std::move(request);
  // Closes with 1006 unless the test has called open in time.
  _clockwork->after(peer->request.patience, [peer] {
    if (!peer->_opened) peer->close();
  });
  return std::make_unique<Peer::End>(peer, *_clockwork);
}

}  // namespace engine
