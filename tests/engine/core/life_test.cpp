/*
 * Plays out the lives of actors, their tasks and their signals by hand and checks the order of
 * what happens. Time moves only when a test advances the fixture's schedule, and actors append a
 * character for each event to one shared string, which the tests compare as a whole. A drop
 * empties its owner at once, but an actor whose code is still running is destroyed only after that
 * code has returned. Most tests turn on this gap, or on where a task that has been stopped still
 * gets to.
 */
#include "engine/core/runtime.h"

#include <gtest/gtest.h>

#include <cstring>
#include <stdexcept>
#include <thread>

namespace {

// A sixtieth of a second, so that 0.1 is six steps and 1 is sixty.
constexpr Seconds STEP = 1 / 60.0;

// The owners in a test's body are locals, so they let go of their actors while the schedule and
// the log are still there.
struct Lives : testing::Test {
  Schedule schedule;
  std::string log;
  void steps(int count) {
    while (count--) schedule.advance(STEP);
  }
};

// Writes into the test's log what happens to it, a character each. Of an actor A:
//   A.  it hears a signal, and has done what the test wants it to do then
//   Aa  lives() begins and ends
//   !?f acts_after() has acted, went on a frame later, and ended
//   Rr  rests() has rested to the end, and ended
//   ~   it's destroyed
class Actor : public Living {
 public:
  Actor(Schedule& schedule, std::string& log, char name = 'a') : Living(schedule), _log(log), _name(name) {}
  ~Actor() override { _log += '~'; }
  Signal<> said;
  Signal<int> counted;
  int frames = 0;
  Task current;
  std::function<void()> act;

  // The listener belongs to this actor, whoever's signal it is: once the actor is dropped, it
  // hears nothing more.
  void hears(const Signal<>& signal, std::function<void()> act = nullptr) {
    listen(signal, [this, act] {
      note(_name);
      if (act) act();
      note('.');  // still there, whatever it did
    });
  }
  // Has no end of its own. Only a stop or the owner's end destroys it, and that runs the Finally.
  Task lives() {
    // Needs a capital as the name: 'A' is 65, and 97 is 'a'.
    const Finally end([this] { note(char(_name + 32)); });  // in lower case
    note(_name);
    for (;;) co_await next_frame(), ++frames;
  }
  // If act() stops this task or drops its owner, '!' is still written, since a running task goes
  // on to its next wait. There it ends, with 'f' but without '?'.
  Task acts_after(Seconds wait, std::function<void()> act) {
    const Finally end([this] { note('f'); });
    co_await seconds(wait);
    act();
    note('!');
    co_await next_frame();
    note('?');
  }
  // The part it waits for belongs to the other actor, so it can end through either of the two. The
  // other must be alive when this begins, as get() isn't checked.
  Task waits_for(Handle<Actor> other, Seconds time) {
    co_await other.get()->rests(time);
    note('+');
  }
  Task rests(Seconds time) {
    const Finally end([this] { note('r'); });
    co_await seconds(time);
    note('R');
  }
  // Each level waits for the next, and only the innermost for a frame. Then all add one on the way
  // out: counts_down(2) makes frames grow by 3.
  Task counts_down(int left) {
    if (left)
      co_await counts_down(left - 1);
    else
      co_await next_frame();
    ++frames;
  }
  // Holds the signal by a shared pointer of its own, so that it stays there as long as the task
  // waits for it.
  Task hears_twice(const std::shared_ptr<Signal<>> signal) {
    co_await *signal;
    note('1');
    co_await *signal;
    note('2');
  }
  void note(char what) { _log += what; }
  using Living::after;
  using Living::listen;
  using Living::over;

 protected:
  std::string& _log;
  const char _name;
};

// ---- Signals

TEST_F(Lives, a_signal_tells_in_order_and_only_who_listened_before_it) {
  Own<Actor> a(schedule, log, 'A'), b(schedule, log, 'B'), c(schedule, log, 'C');
  bool first = true;
  a->hears(a->said, [&] {
    // Only the first signal adds C, or it would listen once more at each. Added while A is being
    // told, it has to miss that round.
    if (std::exchange(first, false)) c->hears(a->said);
  });
  b->hears(a->said);
  a->said();
  EXPECT_EQ(log, "A.B.");
  a->said();
  EXPECT_EQ(log, "A.B.A.B.C.");
}

TEST_F(Lives, a_listener_may_end_itself_the_next_one_the_last_one_or_the_emitter) {
  for (const char* const victims : {"A", "B", "C", "E", "ABCE", "BC", "CB", "CE"}) {
    // The actors of the round before have written their '~' after its check.
    log.clear();
    std::map<char, Maybe<Actor>> all;
    for (const char name : {'E', 'A', 'B', 'C'}) all[name].make(schedule, log, name);
    Signal<>& signal = all['E'].get()->said;
    all['A'].get()->hears(signal, [&] {
      // A may drop itself first and still go through the rest of the list. With "B" the log is
      // "A.C.~": B no longer hears, and is destroyed only when the signal has told everyone.
      for (const char* it = victims; *it; ++it) all[*it].drop();
    });
    all['B'].get()->hears(signal);
    all['C'].get()->hears(signal);
    signal();
    std::string expected = "A.";
    for (const char name : {'B', 'C'})
      if (!std::strchr(victims, name)) expected += std::string() + name + ".";
    EXPECT_EQ(log, expected + std::string(std::strlen(victims), '~')) << victims;
  }
}

TEST_F(Lives, a_signal_may_be_destroyed_while_it_tells_also_nested) {
  auto signal = std::make_unique<Signal<>>();
  Own<Actor> a(schedule, log, 'A'), b(schedule, log, 'B');
  int depth = 0;
  // Two calls nest and the third destroys the signal, so A is written three times before the three
  // dots. B would be next in each round, but never hears.
  a->hears(*signal, [&] { ++depth < 3 ? (*signal)() : signal.reset(); });
  b->hears(*signal);
  (*signal)();
  EXPECT_EQ(log, "AAA...");
  EXPECT_FALSE(signal);
}

TEST_F(Lives, what_a_listener_holds_goes_with_its_owner_or_with_the_signal) {
  const auto held = std::make_shared<int>();
  Maybe<Actor> a, b;
  a.make(schedule, log), b.make(schedule, log);
  b.get()->listen(a.get()->said, [held] {});
  // The listener's copy of the pointer has to go with the drop, which leaves one user. Below, the
  // same is asked when the signal's owner goes and the listener stays.
  b.drop();
  EXPECT_EQ(held.use_count(), 1);
  b.make(schedule, log).listen(a.get()->said, [held] {});
  a.drop();
  EXPECT_EQ(held.use_count(), 1);
}

// The task goes on within the signal's call, without a step. The third signal finds nobody
// waiting.
TEST_F(Lives, a_task_that_waits_for_a_signal_hears_each_once) {
  const auto signal = std::make_shared<Signal<>>();
  Own<Actor> a(schedule, log);
  a->hears_twice(signal);
  (*signal)();
  EXPECT_EQ(log, "1");
  (*signal)();
  (*signal)();
  EXPECT_EQ(log, "12");
}

// ---- Lifetimes

TEST_F(Lives, something_may_be_replaced_again_and_again_in_its_own_signal) {
  Maybe<Actor> actor;
  int made = 0;
  // The first call makes an actor, and four signals each replace it. The fifth actor doesn't
  // listen, as made is 5 by then. Each replaced one gets to write its '.' before its '~'.
  const std::function<void()> again = [&] {
    Actor& it = actor.make(schedule, log, 'A');
    if (++made < 5) it.hears(it.said, again);
  };
  again();
  while (made < 5) actor.get()->said();
  EXPECT_EQ(log, "A.~A.~A.~A.~");
}

TEST_F(Lives, a_handle_knows_at_once_that_it_is_gone) {
  Maybe<Actor> actor;
  const Handle<Actor> handle = actor.make(schedule, log);
  actor.get()->listen(actor.get()->said, [&] {
    EXPECT_TRUE(handle.get());
    // The handle is empty from here on, but the destructor waits until the signal has returned, so
    // this lambda and what it captured stay usable.
    actor.drop();
    EXPECT_FALSE(handle.get());
    EXPECT_EQ(log, "") << "but it's still there";
  });
  actor.get()->said();
  EXPECT_EQ(log, "~");
}

struct Screen : Actor {
  Own<Actor> child;
  // Declared last and so destroyed first. A task that ended only after the fields had begun to go
  // would find it missing.
  const std::unique_ptr<std::string> late = std::make_unique<std::string>("a field declared after the child");
  Screen(Schedule& schedule, std::string& log) : Actor(schedule, log, 'S'), child(schedule, log, 'C') {
    lives();
    child->lives();
    child->hears(said);
  }
  Task speaks_at_its_end() {
    // The text has 32 characters, hence '2'. The signal goes out while the task is being ended, so
    // listeners run in the middle of a drop.
    const Finally end([this] { note(char('0' + late->size() % 10)), said(); });  // 2, if it's still there
    for (;;) co_await seconds(9);
  }
};

TEST_F(Lives, what_lies_in_a_dropped_thing_ends_with_it_while_all_is_still_there) {
  Maybe<Screen> screen;
  Screen& it = screen.make(schedule, log);
  it.speaks_at_its_end();
  Own<Actor> other(schedule, log, 'O');
  other->hears(it.said, [&] {
    // The signals sent during and after the drop come back here while the first is still being
    // told. The owner is empty by then, so they add just "O.".
    if (!screen) return;
    log += '<';
    screen.drop();
    // The reference still holds, since the screen is destroyed only after this signal has
    // returned. Nobody listens to the child's own signal, so this writes nothing.
    it.child->said();
    it.said();  // only living actors hear it
    log += '>';
  });
  // Forgets the "S" and "C" of the two tasks that the constructor has begun.
  log.clear();
  it.said();
  // At the drop a task of the screen speaks for the last time, and both still hear it. Then the screen's
  // other task and its child's end, and only the other actor hears the next signal.
  EXPECT_EQ(
      log,
      "C.O<2C.O.sc"
      "O.>.~~");
}

TEST_F(Lives, a_list_of_living_things_may_be_emptied_sorted_and_refilled_by_one_of_them) {
  std::vector<Own<Actor>> all;
  for (const char name : {'A', 'B', 'C', 'D'}) all.emplace_back(schedule, log, name);
  for (const auto& it : all) it->hears(all[0]->said);
  // The task belongs to B, which is destroyed by the clear() along with the others, in the middle
  // of its own act.
  all[1]->acts_after(0, [&] {
    std::swap(all[0], all[3]);
    all.erase(all.begin() + 2);
    all.clear();
    all.emplace_back(schedule, log, 'E')->lives();
  });
  steps(3);
  EXPECT_EQ(log, "E!f~~~~");
  // E begins during the first of the three steps, so it counts the second and the third.
  EXPECT_EQ(all[0]->frames, 2);
}

TEST_F(Lives, the_youngest_is_destroyed_first_in_whatever_order_they_were_dropped) {
  struct Guest : Actor {
    Actor& host;
    Guest(Schedule& schedule, std::string& log, Actor& host) : Actor(schedule, log), host(host) {}
    // Uses the host in its destructor, so the host, which is older, has to be destroyed after it.
    ~Guest() override { host.note('g'); }
  };
  for (const bool host_first : {true, false}) {
    log.clear();
    Maybe<Actor> host;
    Maybe<Guest> guest;
    guest.make(schedule, log, host.make(schedule, log));
    Own<Actor> other(schedule, log);
    other->hears(other->said, [&] {
      if (host_first) host.drop();
      guest.drop();
      // Does nothing when the host has gone first: the log has only one '~' for it.
      host.drop();
    });
    other->said();
    EXPECT_EQ(log, "a.g~~");
  }
}

TEST_F(Lives, its_own_constructor_may_run_tasks_that_drop_and_make_others) {
  struct Eager : Actor {
    Eager(Schedule& schedule, std::string& log, std::vector<Own<Actor>>& others, Maybe<Eager>& me)
        : Actor(schedule, log, 'E') {
      // The wait of 0 ends with the first step, when the constructor is long done. The drop then
      // ends the task at its second wait, which gives "t!f~".
      acts_after(0, [this] { note('t'); });
      others.clear();
      others.emplace_back(schedule, log, 'N')->lives();
      // The owner is still empty while make() runs the constructor, so this mustn't end the actor
      // that is being made.
      me.drop();  // it isn't there yet
    }
  };
  std::vector<Own<Actor>> others;
  others.emplace_back(schedule, log, 'O');
  Maybe<Eager> eager;
  eager.make(schedule, log, others, eager);
  steps(1);
  eager.drop();
  steps(2);
  EXPECT_EQ(log, "~Nt!f~");
  EXPECT_EQ(others[0]->frames, 3) << "it doesn't belong to the actor whose constructor made it";
}

// ---- Tasks

TEST_F(Lives, a_task_may_drop_its_owner_and_never_runs_its_end) {
  Maybe<Actor> actor;
  // The drop ends lives() within the call, which writes 'a'. Then this task writes its '!', and
  // 'f' when it gets to next_frame().
  actor.make(schedule, log, 'A').acts_after(STEP, [&] { actor.drop(); });
  actor.get()->lives();
  steps(3);
  EXPECT_EQ(log, "Aa!f~") << "the other one ends at once, itself at its next wait";
}

TEST_F(Lives, a_task_that_ends_in_the_frame_in_which_its_owner_dies_ends_once) {
  for (const bool dies_first : {true, false}) {
    log.clear();
    Maybe<Actor> actor;
    Own<Actor> killer(schedule, log);
    actor.make(schedule, log);
    // Waits with equal ends go in the order in which they began, so who starts first decides
    // whether the rest is completed.
    if (dies_first) killer->after(0.1, [&] { actor.drop(); });
    actor.get()->rests(0.1);
    if (!dies_first) killer->after(0.1, [&] { actor.drop(); });
    steps(8);
    EXPECT_EQ(log, dies_first ? "r~" : "Rr~");
  }
}

TEST_F(Lives, a_task_that_replaces_itself_ends_the_old_one_first) {
  Own<Actor> actor(schedule, log, 'A');
  actor->current = actor->lives();
  steps(1);
  // The new task doesn't begin when it's called but when it's assigned, after the old one has
  // ended: 'a' comes before the second 'A'.
  actor->current = actor->lives();
  EXPECT_EQ(log, "AaA");
  EXPECT_TRUE(actor->current.running());
  actor->current.stop();
  // Stopping what has already ended changes nothing.
  actor->current.stop();
  EXPECT_EQ(log, "AaAa");
  EXPECT_FALSE(actor->current.running());
}

TEST_F(Lives, a_task_that_stops_or_replaces_itself_from_within_goes_as_far_as_its_next_wait) {
  Own<Actor> actor(schedule, log, 'A');
  actor->current = actor->acts_after(0, [&] { actor->current.stop(); });
  steps(3);
  EXPECT_EQ(log, "!f");
  // From within, the old task can't end first: the new one writes its 'A' during the assignment,
  // then the old one its '!' and 'f'.
  actor->current = actor->acts_after(0, [&] { actor->current = actor->lives(); });
  steps(3);
  EXPECT_EQ(log, "!fA!f");
  EXPECT_TRUE(actor->current.running());
}

TEST_F(Lives, a_stopped_task_takes_its_parts_along_from_the_inside) {
  Own<Actor> a(schedule, log, 'A'), b(schedule, log, 'B');
  a->current = a->waits_for(*b, 1);
  steps(2);
  a->current.stop();
  // Well over the sixty steps of the wait, so a part that had survived the stop would have written
  // its 'R'.
  steps(90);
  EXPECT_EQ(log, "r");
  a->current = a->waits_for(*b, 0.1);
  steps(10);
  EXPECT_EQ(log, "rRr+");
}

TEST_F(Lives, a_task_goes_on_when_the_owner_of_what_it_waits_for_dies) {
  Own<Actor> a(schedule, log, 'A');
  Maybe<Actor> b;
  b.make(schedule, log, 'B');
  a->waits_for(*b.get(), 1);
  steps(2);
  b.drop();
  EXPECT_EQ(log, "r~");
  // The waiting task goes on with the next step and not inside the drop.
  steps(1);
  EXPECT_EQ(log, "r~+");
}

TEST_F(Lives, a_task_begins_by_itself_also_when_it_is_only_stored) {
  struct Lamp : Actor {
    // Called while the lamp is still being constructed. A task that is only kept begins with the
    // next step, whereas one whose result is discarded or assigned begins at once.
    Task shining = lives();
    using Actor::Actor;
  };
  Own<Lamp> lamp(schedule, log, 'L');
  std::vector<Task> kept;
  kept.push_back(lamp->lives());
  EXPECT_EQ(log, "");
  steps(1);
  EXPECT_EQ(log, "LL");
  steps(1);
  // Both tasks begin in the first step and count one frame each in the second.
  EXPECT_EQ(lamp->frames, 2);
}

TEST_F(Lives, thousands_of_tasks_within_each_other_end_without_growing_the_stack) {
  Own<Actor> actor(schedule, log);
  // Beginning, ending and, below, stopping must each get through 100'001 tasks without recursion,
  // or the stack would overflow.
  actor->counts_down(100'000);
  steps(1);
  EXPECT_EQ(actor->frames, 100'001);
  actor->current = actor->counts_down(100'000);
  actor->current.stop();
  steps(1);
  EXPECT_EQ(actor->frames, 100'001);
}

TEST_F(Lives, an_exception_ends_only_its_own_task) {
  Own<Actor> actor(schedule, log, 'A');
  testing::internal::CaptureStderr();
  actor->lives();
  // The exception leaves acts_after() before its '!', and 'f' is written as the task is unwound.
  // The other task goes on counting.
  actor->acts_after(0, [] { throw std::runtime_error("out of luck"); });
  steps(2);
  EXPECT_EQ(log, "Af");
  EXPECT_EQ(actor->frames, 2);
  EXPECT_NE(testing::internal::GetCapturedStderr().find("out of luck"), std::string::npos);
}

// ---- Time

TEST_F(Lives, a_wait_ends_at_the_nearest_step) {
  Own<Actor> actor(schedule, log);
  std::map<Seconds, int> ended;
  int now = 0;
  // Seconds times sixty, rounded to whole steps: 0.46 is 27.6 and ends with the 28th. The shortest
  // waits still take one step.
  const std::map<Seconds, int> expected = {
      {0, 1}, {0.001, 1}, {0.1, 6}, {0.45, 27}, {0.46, 28}, {0.65, 39}, {20, 1200}};
  for (const auto& [wait, steps] : expected) actor->after(wait, [&ended, &now, wait] { ended[wait] = now; });
  std::map<Seconds, int> faded;
  for (const auto& [time, steps] : expected)
    actor->over(time, [&faded, &now, time](double part) {
      if (part == 1) faded[time] = now;
    });
  for (now = 1; now <= 1201; ++now) steps(1);
  EXPECT_EQ(ended, expected);
  auto fades = expected;
  // A fade of no time is told its last part, 1, within the call, when now is still 0.
  fades[0] = 0;
  EXPECT_EQ(faded, fades);
}

TEST_F(Lives, long_steps_dont_end_a_wait_much_too_early) {
  Own<Actor> actor(schedule, log);
  actor->after(1, [this] { log += '!'; });
  // 0.8 is nearer to 1 than 1.6 is, but ending here would be a fifth too early. Rounding to the
  // nearest step is meant for short steps.
  schedule.advance(0.8);
  EXPECT_EQ(log, "");
  schedule.advance(0.8);
  EXPECT_EQ(log, "!");
}

// And those of equal ends as they began: or two phones would play one match differently.
TEST_F(Lives, waits_that_end_together_go_in_order_of_their_ends) {
  Own<Actor> actor(schedule, log);
  std::vector<std::pair<int, int>> order, times;
  Random random(3);
  for (int i = 0; i < 2000; ++i) {
    // 2000 waits share at most 500 different ends, so many are equal, and some sixteen fall into
    // each step. Pairs sort by time and then by number, which is the order asked for.
    const int time = random.pick(500);
    Task task = actor->after(time / 1000.0, [&order, time, i] { order.emplace_back(time, i); });
    // Every third is stopped and must neither show up nor disturb the others. The rest go on
    // although their Task object is gone at the end of the round.
    if (i % 3)
      times.emplace_back(time, i);
    else
      actor->current = std::move(task), actor->current.stop();
  }
  steps(40);
  std::ranges::sort(times);
  EXPECT_EQ(order, times);
}

TEST_F(Lives, a_task_is_told_what_time_has_passed) {
  struct Clock : Actor {
    using Actor::Actor;
    Seconds frame = 0, wait = 0;
    Task run() {
      frame = co_await next_frame();
      wait = co_await seconds(0.1);
    }
  };
  // Moves the schedule's time away from 0, so that the clock's own time can be told from it.
  schedule.advance(7);
  Own<Clock> clock(schedule, log);
  clock->run();
  steps(9);
  EXPECT_EQ(clock->frame, STEP);
  EXPECT_NEAR(clock->wait, 0.1, 1e-9);
  EXPECT_NEAR(clock->now(), 0.15, 1e-9) << "its own time begins with it";
}

// ---- Other threads

struct Asker : Actor {
  using Actor::Actor;
  std::string answer;
  Task asks(int number) {
    const std::string text = co_await aside<std::string>([number] { return std::to_string(number * 2); });
    answer += text;
  }
  // Gets its answer during the call that asks for it, so it goes on without a step.
  Task asks_at_once() {
    answer = co_await inside::Later<std::string>([](auto bring) { bring("here"); });
  }
};

TEST_F(Lives, answers_from_other_threads_come_with_a_step_and_only_to_the_living) {
  Own<Asker> asker(schedule, log);
  Maybe<Asker> gone;
  gone.make(schedule, log).asks(4);
  // Its answer, "8", is still to come and has nobody left to go to.
  gone.drop();
  for (int i = 0; i < 50; ++i) asker->asks(2);
  // All answers are ready after this, and yet none may arrive before the next step.
  inside::wait_for_workers();
  EXPECT_EQ(asker->answer, "");
  steps(1);
  EXPECT_EQ(asker->answer, std::string(50, '4'));
  asker->asks_at_once();
  EXPECT_EQ(asker->answer, "here");
}

// Checks by not crashing or hanging: each thread has a schedule of its own and leaves while
// answers may still be under way.
TEST_F(Lives, matches_may_run_on_several_threads_and_leave_work_behind) {
  std::vector<std::thread> threads;
  for (int i = 0; i < 4; ++i)
    threads.emplace_back([] {
      // Declared before the actor, which writes its '~' here when the thread's function ends.
      std::string log;
      Schedule schedule;
      Own<Asker> asker(schedule, log);
      for (int step = 0; step < 200; ++step) {
        asker->asks(1);
        asker->rests(0.02);
        schedule.advance(STEP);
      }
    });
  for (std::thread& thread : threads) thread.join();
}

TEST_F(Lives, a_count_grows_whenever_something_has_happened) {
  Own<Actor> actor(schedule, log);
  actor->after(0.5, [] {});
  // Neither a signal without listeners nor steps in which no wait ends may change the count. The
  // wait takes 30 steps: 20 are too few, 40 enough.
  const uint64_t before = inside::here.happened;
  actor->said();  // nobody listens
  steps(20);
  EXPECT_EQ(inside::here.happened, before);
  steps(20);
  EXPECT_GT(inside::here.happened, before);
}

}  // namespace
