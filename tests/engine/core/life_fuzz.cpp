/*
 * Lets the bytes play out a small world of actors that listen, wait and end each other.
 * World::act() is the heart: it picks actors and does something with them, and nearly everything
 * it sets off, such as constructors, listeners, tasks and their cleanup, calls act() again. So
 * things end while they are in use. Counters of actors and tasks have to be back at zero when all
 * owners have let go.
 */
#include "engine/core/life.h"

// Living things that make, move and end each other in the middle of everything, as the bytes say. What must
// hold: nothing is called that has ended, each task is cleaned up exactly once, and nothing stays behind.
namespace {

void must(bool holds) {
  if (!holds) __builtin_trap();
}

class Actor;
struct World {
  std::span<const uint8_t> bytes;
  int depth = 0, actors = 0, tasks = 0;
  Schedule schedule;
  std::unique_ptr<Signal<int>> loose = std::make_unique<Signal<int>>();
  std::vector<Own<Actor>> list;
  Maybe<Actor> slots[4];

  // Gives 0 once the bytes have run out; act() then returns at once, so everything comes to an
  // end.
  int next(int count) {
    if (bytes.empty()) return 0;
    const int byte = bytes[0];
    bytes = bytes.subspan(1);
    return byte % count;
  }
  Actor* anyone();
  void act();
};

class Actor : public Living {
 public:
  explicit Actor(World& world, int depth = 0) : Living(world.schedule), _world(world) {
    ++world.actors;
    if (depth < 2 && world.next(3) == 0) _child.make(world, depth + 1);
    if (world.next(3) == 0) rests(world.next(4));
    if (world.next(4) == 0) world.act();
  }
  ~Actor() override { --_world.actors; }

  Signal<int> said;
  Task kept[2];

  Actor* child() { return _child.get(); }
  void drop_child() { _child.drop(); }
  // The text is too long for the usual buffer inside a string, so it lives on the heap. act() may
  // end this actor or the signal, yet what the running listener has captured must last until it
  // returns.
  void hears(const Signal<int>& signal) {
    listen(signal, [this, me = Handle<Actor>(*this), text = std::string(40, 'x')](int) {
      must(me.get());
      _world.act();
      must(text.size() == 40);
    });
  }
  // The actor must be alive whenever the task goes on. This is checked before act(), which may end
  // it.
  Task rests(int frames) {
    const Handle<Actor> me(*this);
    const Finally end = begin();
    for (int i = 0; i < frames; ++i) {
      i % 2 ? co_await next_frame() : co_await seconds(0.02 * i);
      must(me.get());
      _world.act();
    }
  }
  Task hears_once(Handle<Actor> other) {
    const Handle<Actor> me(*this);
    const Finally end = begin();
    if (other.get()) co_await other.get()->said;
    must(me.get());
    _world.act();
  }
  // The two actors take turns in waiting for each other, up to three levels deep, until one of
  // them just rests.
  Task waits_for(Handle<Actor> other, int how) {
    const Handle<Actor> me(*this);
    const Finally end = begin();
    if (other.get()) co_await (how ? other.get()->waits_for(*this, how - 1) : other.get()->rests(2));
    must(me.get());
    _world.act();
  }
  Task asks() {
    const Finally end = begin();
    // May bring two values, both before the setting up has returned; the second must do no harm.
    co_await inside::Later<int>([this](auto bring) {
      _world.next(2) ? bring(1) : void();
      bring(2);
    });
    _world.act();
  }

 private:
  // Counts the task until its cleanup, which acts as well, so that the world also changes while a
  // task is being taken down.
  Finally begin() {
    ++_world.tasks;
    return {[this] {
      --_world.tasks;
      _world.act();
    }};
  }
  World& _world;
  Maybe<Actor> _child;
};

Actor* World::anyone() {
  const int which = next(8);
  Actor* it = which < 4 ? slots[which].get() : list.empty() ? nullptr : &*list[which % list.size()];
  return it && it->child() && next(3) == 0 ? it->child() : it;
}

void World::act() {
  // Limits how deep actions can nest, as each may set off more of them.
  if (depth > 6 || bytes.empty()) return;
  ++depth;
  for (int count = next(4); count > 0; --count) {
    Actor* const it = anyone();
    Actor* const other = anyone();
    // One action is chosen per round, so the pointers above are not used after another action that
    // may have ended their actors.
    const int what = next(16);
    if (what == 0) slots[next(4)].drop();
    if (what == 1) slots[next(4)].make(*this);
    if (what == 2 && list.size() < 9) {
      // The constructor may act and change the list itself, so the actor is finished before
      // push_back() touches the list.
      Own<Actor> made(*this);
      list.push_back(std::move(made));
    }
    if (what == 3 && !list.empty()) {
      // Taken out of the list before it ends, because its end may act on the list again; the
      // exchange below does the same for all.
      const Own<Actor> last = std::move(list.back());
      list.pop_back();
    }
    if (what == 4) std::exchange(list, {});
    if (what == 5 && list.size() > 1) std::swap(list[0], list[1]);
    if (what == 6) (*loose)(1);
    if (what == 7) std::exchange(loose, std::make_unique<Signal<int>>());
    if (!it || !other) continue;
    if (what == 8) it->said(1);
    if (what == 9) it->hears(other->said);
    if (what == 10) it->hears(*loose);
    if (what == 11) it->rests(next(5));
    if (what == 12) it->kept[next(2)] = next(2) ? other->hears_once(*it) : other->waits_for(*it, next(4));
    if (what == 13) it->kept[next(2)].stop();
    if (what == 14) it->asks();
    if (what == 15) it->drop_child();
  }
  --depth;
}

}  // namespace

extern "C" int LLVMFuzzerTestOneInput(const uint8_t* bytes, size_t size) {
  World world = {.bytes = {bytes, size}};
  while (!world.bytes.empty()) {
    world.act();
    // Uses up a byte in each round, besides those that act() takes.
    world.next(2);
    world.schedule.advance(1 / 60.0);
  }
  // No bytes are left here, so the cleanup can't make new actors through act().
  for (auto& slot : world.slots) slot.drop();
  std::exchange(world.list, {});
  must(world.actors == 0 && world.tasks == 0);
  return 0;
}
