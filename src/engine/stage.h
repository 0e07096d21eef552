#pragma once

#include "engine/widget.h"

namespace engine {

struct Files;

// Looks at the world, which lies in a part with its place: part(_camera.place(size()), _island)
struct Camera {
  Vec centre = {};
  double zoom = 1, turn = 0;
  Place place(Vec glass, double follows = 1) const;  // what lies far away follows less
  Vec on_glass(Vec in_world, Vec glass) const, in_world(Vec on_glass, Vec glass) const;
};

// All that is seen, and its time. The app moves it on and hands it the touches; so does a test, by hand.
class Stage : public Schedule {
 public:
  explicit Stage(Vec glass = {1280, 720});  // with the pictures and typefaces that lie beside the program
  Stage(Vec glass, const Files& resources);
  ~Stage();
  void shows(std::function<Part()> picture);  // stage.shows([&] { return part({}, menu, curtain); });
  template <class... Values>
  void listen(const Signal<Values...>& to, std::type_identity_t<std::function<void(Values...)>> listener) {
    to.add(life(), std::move(listener));
  }

  Edges safe;                    // kept clear for the phone's notch and corners
  double keyboard = 0;           // how far the on-screen one reaches up; the field in use stays above it
  double speed = 1;              // below 1: slow motion
  Signal<> step;                 // 1/60 s of game time each, never more or less
  Signal<> tapped;               // a tap or a key has just done something, and should click
  Signal<> used;                 // by a finger, the mouse or a key, whatever for
  double between_steps() const;  // 0 to 1, for what has to glide

  void advance(Seconds real);  // in frames of 1/60 s at most, and brings the pictures up to date in each
  void resize(Vec glass);
  Vec glass() const;
  void press(Vec at, int finger = 0, PressedBy = FINGER), press(Key), drag(Vec by, int finger = 0);
  void release(int finger = 0), release(Key), cancel_all();  // the last: the game goes to the background
  void point(Vec at), wheel(int clicks, Vec at), type(std::string_view text);
  void press(std::string_view text, int finger = 0);  // tests press and see what a player reads
  bool sees(std::string_view text) const;             // not what a list has scrolled away

 private:
  friend struct inside::Backstage;
  std::shared_ptr<inside::Life> life() const;
  std::shared_ptr<inside::Theatre> _theatre;
};

}  // namespace engine
