// Mistakes that the compiler must refuse, each for the reason that stands beside it.
#include "engine/core/life.h"

struct Actor : Living {
  Actor(Schedule& schedule, int) : Living(schedule) {}
  Signal<int> said;
  Task runs(int);
};
struct Other : Living {
  using Living::Living;
  void hears(Actor& actor) {
    // expected-error@+1 {{no matching member function for call to 'listen'}}
    listen(actor.said, [](std::string) {});
  }
  // expected-error@*:* 2 {{A task outlives its call: give it values and handles.}}
  Task takes(std::string& text) { co_await next_frame(), text = ""; }
  Task takes(int* number) { co_await next_frame(), *number = 1; }
};

void wrong(Schedule& schedule, Own<Actor>& own, Maybe<Actor>& maybe, Handle<Actor>& handle) {
  // expected-error@+1 {{variable type 'Actor' is an abstract class}}
  Actor bare(schedule, 1);
  // expected-error@+1 {{no matching constructor}}
  const Own<Actor> less(schedule);
  // expected-error@+1 {{abstract class}}
  auto copy = *own;
  // expected-error@+1 {{not a pointer}} expected-error@+1 {{no member named 'runs'}}
  maybe->runs(1);
  // expected-error@+1 {{not a pointer}} expected-error@+1 {{no member named 'runs'}}
  handle->runs(1);
  // expected-error@+1 {{'after' is a protected member}}
  own->after(1, [] {});
  // expected-error@*:* {{A task is a member function of something living.}}
  const auto lambda = [](int) -> Task { co_await next_frame(); };
  // expected-error@+1 {{not a constant expression}}
  format_text("{} of {}", 3);
  // expected-error@+1 {{not a constant expression}}
  format_text("{:x}", 3);
}
