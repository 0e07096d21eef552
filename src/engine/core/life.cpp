/*
 * Keeps the end of a living thing apart from its destruction. When a Keeper lets go, end() clears
 * the pointer that handles read, takes the listeners off their signals, stops the tasks and then
 * ends what the fields keep. The body is destroyed when the thread's outermost Call closes, so
 * code still running inside it keeps its ground. Construction goes from allocate() over Living and
 * its Keeper fields to keep(), linked by the thread's state.
 */
#include "engine/core/life.h"

#include "engine/core/runtime.h"

// Living things, those who keep them, and signals.
namespace engine::inside {

namespace {

struct Thread {
  Remains* remains = nullptr;
  Life* dead = nullptr;                         // the youngest first: it may refer to what is older
  Life* constructing = nullptr;                 // the innermost
  const char *begin = nullptr, *end = nullptr;  // of the memory for the next one
};
constinit thread_local Thread thread;

// Sorts by number, the largest first: if 9 and 4 are there and 7 comes, the order is 9, 7, 4.
void add_to_dead(Life& life) {
  Life** place = &thread.dead;
  while (*place && (*place)->number > life.number) place = &(*place)->next_dead;
  life.next_dead = std::exchange(*place, &life);
  here.litter = true;
}

}  // namespace

// No callback runs while something is destroyed, so what lies in it goes along in the usual order.
void clear_away() {
  // With 0 here, a Call within a destructor is the outermost and clears up by itself, so what a
  // field drops is gone before that destructor goes on. At the end it's 1 again, since the ~Call()
  // that came here still takes one off.
  here.calls = 0;
  while (here.litter) {
    here.litter = false;
    Remains* remains = std::exchange(thread.remains, nullptr);
    Life* dead = std::exchange(thread.dead, nullptr);
    while (remains) delete std::exchange(remains, remains->next_left);
    while (dead) Runtime::destroy(std::exchange(dead, dead->next_dead)->body);
  }
  here.calls = 1;
}

void bury(Remains* remains) {
  const Call call;
  remains->next_left = std::exchange(thread.remains, remains);
  here.litter = true;
}

std::shared_ptr<const Watched> watch(const Living& living) {
  return life_of(living);
}
const std::shared_ptr<Life>& life_of(const Living& living) {
  return Runtime::life(living);
}

void stop_all(Life&);

// Asked again after each, since the end of one may change what else there is.
static Living* living_field(const Life& life) {
  for (const Keeper* field = life.fields; field; field = Runtime::next(*field))
    if (Living* kept = Runtime::kept(*field); kept && life_of(*kept)->living) return kept;
  return nullptr;
}
static void end(Life& life) {
  const Call call;
  // `leaves` is taken out before the call, so it runs once. It may end the thing itself, hence the
  // second look at `living`.
  if (life.living && life.leaves) std::exchange(life.leaves, nullptr)(*life.widget);
  if (!life.living) return;
  // From here on handles give null, and neither listen() nor a new Promise adds to the lists that
  // are emptied below.
  life.living = nullptr;
  while (Listener* it = life.listening) it->leave(), bury(it);
  stop_all(life);
  while (Living* field = living_field(life)) end(*field);
}
void end(Living& living) {
  end(*life_of(living));
}

void* allocate(size_t size) {
  char* const begin = static_cast<char*>(::operator new(size));
  thread.begin = begin, thread.end = begin + size;
  return begin;
}

Keeper::Keeper() {
  Life* const life = thread.constructing;
  const auto* const me = reinterpret_cast<const char*>(this);
  // Only what lies within the memory of the innermost thing under construction is its field. A
  // Keeper on the stack or in a vector's storage gets no holder.
  if (!life || std::less()(me, life->begin) || !std::less()(me, life->end)) return;
  _holder = life;
  _next = std::exchange(life->fields, this);
}
Keeper::Keeper(Keeper&& other) noexcept : Keeper() {
  _kept = std::exchange(other._kept, nullptr);
}
Keeper& Keeper::operator=(Keeper&& other) noexcept {
  if (this != &other) keep(std::exchange(other._kept, nullptr));
  return *this;
}
Keeper::~Keeper() {
  keep(nullptr);
  if (!_holder) return;
  Keeper** place = &_holder->fields;
  while (*place != this) place = &(*place)->_next;
  *place = _next;
}
void Keeper::keep(Living* living) {
  const Call call;
  // Being handed over shows that the constructor is done, so Keepers made after this can belong to
  // the thing around it again.
  if (living && thread.constructing == life_of(*living).get())
    thread.constructing = thread.constructing->outer;
  Living* const old = std::exchange(_kept, living);
  if (living && _holder && !_holder->living) end(*living);  // it came too late
  if (!old) return;
  end(*old);
  add_to_dead(*life_of(*old));
}

void Listeners::add(Listener& listener) {
  listener.of = this;
  // Numbers rise along the list, so a telling can stop at the first newcomer: if it began at 7,
  // one added meanwhile has at least 8.
  listener.number = ++here.count;
  listener.before = last;
  (last ? last->after : first) = &listener;
  last = &listener;
}
Listeners::~Listeners() {
  for (; telling; telling = telling->outer) telling->from = nullptr, telling->next = nullptr;
  while (Listener* it = first) {
    // Read before leave() clears it. A listener without an owner, such as Hearing, lies in a
    // coroutine's frame and mustn't be deleted here.
    const bool owned = it->owner;
    it->leave();
    if (owned) bury(it);
  }
}
void Listener::leave() {
  if (of) {
    for (Telling* it = of->telling; it; it = it->outer)
      if (it->next == this) it->next = after;
    (before ? before->after : of->first) = after;
    (after ? after->before : of->last) = before;
    of = nullptr, before = after = nullptr;
  }
  if (owner) {
    (before_own ? before_own->after_own : owner->listening) = after_own;
    if (after_own) after_own->before_own = before_own;
    owner = nullptr;
  }
}
void listen(Listeners& signal, std::unique_ptr<Listener> listener, const std::shared_ptr<Life>& owner) {
  if (!owner->living) return;
  Listener* const it = listener.release();
  signal.add(*it);
  it->owner = owner.get();
  it->after_own = owner->listening;
  if (it->after_own) it->after_own->before_own = it;
  owner->listening = it;
}

}  // namespace engine::inside

namespace engine {

using namespace inside;

Living::Living(std::shared_ptr<Timeline> timeline) : _life(std::make_shared<Life>()) {
  _life->living = _life->body = this;
  std::ranges::copy(timeline->now, _life->born);
  _life->timeline = std::move(timeline);
  _life->number = ++here.count;
  // Taken away, so that a thing made without allocate() has an empty range and claims no fields.
  _life->begin = std::exchange(thread.begin, nullptr), _life->end = std::exchange(thread.end, nullptr);
  _life->outer = std::exchange(thread.constructing, _life.get());
}
Living::Living() : Living(std::make_shared<Timeline>()) {}
Living::Living(const Schedule& schedule) : Living(Runtime::timeline(schedule).shared_from_this()) {}
Living::~Living() {
  if (thread.constructing == _life.get()) thread.constructing = _life->outer;  // it was never finished
  inside::end(*_life);
}
Seconds Living::now(Clock clock) const {
  ++here.times_asked;
  return _life->timeline->now[clock] - _life->born[clock];
}

Schedule::Schedule() : _timeline(std::make_shared<Timeline>()) {}
Schedule::~Schedule() = default;
void Schedule::advance(Seconds time) {
  receive();
  inside::advance(*_timeline, time, time);
}

}  // namespace engine
