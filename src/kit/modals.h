#pragma once

#include "kit/surfaces.h"

// A screen, or a window, that opens others over itself. It keeps each in a Maybe:
//
//   void LobbyRoomScreen::choose_mobile(int seat) {
//     listen(open(_picker, seat).chosen, [this](MobileId mobile) { close(_picker), ride(mobile); });
//   }
//   Part LobbyRoomScreen::picture() { return covered(room(), _picker, _items); }
class Opener : public Widget {
 protected:
  template <class Shown, class... Values>
  Shown& open(Maybe<Shown>& modal, Values&&... values) {  // until it tells `closed`
    Shown& it = modal.make(std::forward<Values>(values)...);
    listen(it.closed, [&modal] { close(modal); });
    return it;
  }
  template <class Shown>
  static void close(Maybe<Shown>& modal) {  // it fades, and goes
    if (Shown* const it = modal.get()) it->fade([&modal] { modal.drop(); });
  }
};

// What lies over a screen.
//
//   Part MobilePicker::picture() { return window({.title = "ESCOLHA", .least = {1020, 596}}, content()); }
class Modal : public Opener {
 public:
  Signal<> closed;

  void fade(std::function<void()> gone);
  bool is_fading() const { return _fades; }  // as a ghost: what it covers is free again

 protected:
  struct Frame {
    std::string title = {};
    Vec least = {}, most = least;  // as large as the notch leaves room for; shrunk if that's too little
    Panel panel = {};
    bool firm = false;  // a tap beside it doesn't close it
  };
  Part window(const Frame&, Part content);
  Part full_screen(Part content, double widest = 1360);  // before the sky, for what hides all else
  void entered() override;
  double opacity() const;  // as it comes and goes

 private:
  double _grown = 0;  // 0 to 1
  bool _fades = false;
  Task _course;
};

// A screen below its modals, the last uppermost. Meanwhile it can't be touched, and hears no key.
template <std::derived_from<Modal>... Shown>
Part covered(Part screen, const Maybe<Shown>&... modals) {
  const auto is_open = [](const auto& it) { return it && !it.get()->is_fading(); };
  const auto above = [&](const auto& it) {
    return it ? part({.ghost = !is_open(it), .layer = 100}, it) : Part();
  };
  return part({}, part({.enabled = !(is_open(modals) || ...)}, std::move(screen)), above(modals)...);
}
