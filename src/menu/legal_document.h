#pragma once

#include "kit/modals.h"
#include "menu/legal_text.h"
#include "social/services.h"

// The terms of use, or the privacy policy, to read before one agrees to them.
class LegalDocument : public Modal {
 public:
  LegalDocument(const OnlineServices&, LegalText::Kind, LegalText::Place);

 private:
  Part picture() override;

  const OnlineServices _services;
  const LegalText _its;
};

// The two keys that open it, side by side.
Part legal_links(std::function<void(LegalText::Kind)> open);
