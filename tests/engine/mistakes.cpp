// Mistakes that the compiler refuses. The tests let it verify that it does, for the reason that stands there.
#include "engine/app.h"
#include "engine/controls.h"

struct Dot {
  Colour colour;
  void paint(Painter) const {}
};
struct Lamp : Widget {
  explicit Lamp(int);
  Part picture() override;
  Task go(int);
  Signal<int> switched;
};

void a_widget_outside_an_own() {
  Lamp lamp{3};  // expected-error {{abstract class}}
}
void an_own_without_what_its_widget_needs() {
  Own<Lamp> lamp;  // expected-error {{no matching constructor}}
}
void a_copied_widget(Lamp& lamp) {
  Lamp copy = lamp;  // expected-error {{abstract class}}
}
void a_task_that_is_a_lambda() {
  auto task = [](int) -> Task {
    co_await seconds(1);
  };  // expected-error@* {{member function of something living}}
}
struct Keeper : Lamp {
  Task reference(std::string& text) {
    co_await next_frame(), text = "";
  }                                                                  // expected-error@* {{outlives its call}}
  Task pointer(int* number) { co_await next_frame(), *number = 1; }  // expected-error@* {{outlives its call}}
  void hear() {
    listen(switched, [](std::string) {});  // expected-error {{no matching}}
  }
};
void a_maybe_without_the_question(Maybe<Lamp>& lamp) {
  lamp->go(1);  // expected-error {{is not a pointer}} expected-error {{no member named 'go'}}
}
void a_handle_without_the_question(Handle<Lamp>& lamp) {
  lamp->go(1);  // expected-error {{is not a pointer}} expected-error {{no member named 'go'}}
}
struct Pointing {
  const int* at;
  void paint(Painter) const {}
};
Part a_look_that_points_to_something(int* at) {
  return part(Pointing{at}, {});  // expected-error@* {{A look holds values}}
}
struct Blind {
  int number;
};
Part a_look_without_paint() {
  return part(Blind{1}, {});  // expected-error {{no matching function}}
}
std::string a_wrong_number_of_values() {
  return format_text("{} of {}", 3);  // expected-error {{not a constant expression}}
}
Part an_unknown_field() {
  return part({.width = 3});  // expected-error {{no matching function}}
}
void listening_from_outside(Lamp& lamp) {
  lamp.after(1, [] {});  // expected-error {{protected}}
}
