#pragma once

#include "menu/intro_film.h"

// What is seen first, once a run: the maker's mark, and a short film that can be skipped. The mark can't. It
// stays until the film is there; if that takes too long, there is none.
class StartupIntro : public Widget {
 public:
  static constexpr const char* MARK = "src/assets/ui/logo/quessa_logo_full_hd.png";

  StartupIntro(const Services&, MapLoader&);
  Signal<> ended;

 private:
  Task play();
  Part picture() override;
  Part mark(), skip_key();

  const Services _services;
  Own<IntroFilm> _film;
  bool _shows_mark = true;
  Task _course;
};
