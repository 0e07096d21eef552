// Mistakes in pictures that the compiler must refuse, each for the reason that stands beside it.
#include "engine/controls.h"

struct Pointing {
  const int* number;
  void paint(Painter) const {}
};
struct Unpainted {
  int number;
};

// expected-error@*:* {{A look holds values: what changes behind a pointer would go unseen.}}
Part pointing(int* number) {
  return part(Pointing{number}, {});
}
Part unpainted() {
  // expected-error@+1 {{no matching function for call to 'part'}}
  return part(Unpainted{1}, {});
}
Part misspelt() {
  // expected-error@+1 {{no matching function for call to 'part'}}
  return part({.width = 3});
}
