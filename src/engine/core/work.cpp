#include <openssl/crypto.h>

#include <atomic>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/core/long_work.h"
#include "engine/core/runtime.h"

// Work on other threads, and its way back.
namespace engine::inside {

namespace {

// What other threads want to be called on this one. Once the thread has ended, nobody opens it any more.
struct Letterbox {
  std::atomic<int> awaited = 0;  // from workers

  void post(std::function<void()> letter) {
    const std::lock_guard lock(_mutex);
    if (_closed) return;
    _letters.push_back(std::move(letter));
    if (!_full.exchange(true) && _bell) _bell();
  }
  void hang_bell(std::function<void()> bell) {
    const std::lock_guard lock(_mutex);
    _bell = std::move(bell);
  }
  std::vector<std::function<void()>> take(bool close = false) {
    if (!_full && !close) return {};
    const std::lock_guard lock(_mutex);
    _full = false;
    _closed |= close;
    return std::exchange(_letters, {});
  }

 private:
  std::mutex _mutex;
  std::vector<std::function<void()>> _letters;
  std::function<void()> _bell;
  std::atomic<bool> _full = false;
  bool _closed = false;
};
struct Home {
  std::shared_ptr<Letterbox> letters = std::make_shared<Letterbox>();
  ~Home() { letters->take(true); }
};
thread_local const Home home;

// Begun when they are needed.
class Workers {
 public:
  // OpenSSL begins before the threads, so it ends after them: what they still hold of it would be lost.
  explicit Workers(unsigned most) : _most(most) {
    OPENSSL_init_crypto(OPENSSL_INIT_ADD_ALL_DIGESTS, nullptr);
  }
  ~Workers() {
    {
      const std::lock_guard lock(_mutex);
      _over = true;
      _jobs.clear();
    }
    _wake.notify_all();
    for (std::thread& thread : _threads) thread.join();
  }
  void add(std::function<void()> job) {
    const std::lock_guard lock(_mutex);
    _jobs.push_back(std::move(job));
    if (_jobs.size() > _idle && _threads.size() < _most) _threads.emplace_back([this] { work(); });
    _wake.notify_one();
  }

 private:
  void work() {
    for (std::unique_lock lock(_mutex);;) {
      ++_idle;
      _wake.wait(lock, [this] { return _over || !_jobs.empty(); });
      --_idle;
      if (_over) return;
      auto job = std::move(_jobs.front());
      _jobs.pop_front();
      lock.unlock();
      job();
      job = nullptr;
      lock.lock();
    }
  }

  const size_t _most;
  std::mutex _mutex;
  std::condition_variable _wake;
  std::deque<std::function<void()>> _jobs;
  std::vector<std::thread> _threads;
  size_t _idle = 0;
  bool _over = false;
};

}  // namespace

std::function<void(std::function<void()>)> way_back() {
  return [letters = home.letters](std::function<void()> letter) { letters->post(std::move(letter)); };
}

static void give(Workers& workers, Job job) {
  ++home.letters->awaited;
  workers.add([job = std::move(job), letters = home.letters] {
    letters->post(job());
    --letters->awaited;
    letters->awaited.notify_all();
  });
}

void work(Job job) {
  // One core is left to the game's own thread.
  static Workers workers(std::clamp(std::thread::hardware_concurrency(), 2u, 5u) - 1);
  give(workers, std::move(job));
}

void work_long(Job job) {
  static Workers workers(std::max(1u, std::thread::hardware_concurrency()));
  give(workers, std::move(job));
}

void wait_for_workers() {
  while (const int awaited = home.letters->awaited) home.letters->awaited.wait(awaited);
}

void ring_when_answered(std::function<void()> bell) {
  home.letters->hang_bell(std::move(bell));
}

void receive() {
  for (std::function<void()>& letter : home.letters->take()) {
    const Call call;
    ++here.happened;
    std::exchange(letter, nullptr)();
  }
}

}  // namespace engine::inside
