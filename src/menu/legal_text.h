#pragma once

#include "engine/controls.h"
#include "network/settings.h"

struct LegalText {
  enum Kind : uint8_t { TERMS, PRIVACY };
  enum Place : uint8_t { SIGN_IN, OPTIONS };  // from where it's opened
  std::string title;
  RichText text;
  std::string contact;  // the line below it
  std::string page;     // which the browser opens
};

// What a player agrees to, and what becomes of his data. The privacy text names all that leaves his phone,
// and what for: whoever sends more adds it there.
LegalText legal_text(LegalText::Kind, LegalText::Place, const NetworkSettings&);
