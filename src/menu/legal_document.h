#pragma once

#include "engine/selectable_text.h"
#include "kit/modals.h"
#include "kit/notices.h"
#include "menu/legal_text.h"
#include "social/services.h"

// The terms of use, or the privacy policy, to read before one agrees to them.
class LegalDocument : public Modal {
 public:
  LegalDocument(const OnlineServices&, LegalText::Kind, LegalText::Place);

 private:
  Part picture() override;

  const OnlineServices _services;
  const LegalText _document;
  Own<SelectableText> _text;
  Own<Toast> _toast;
};

// The two keys that open it, side by side.
Part legal_links(std::function<void(LegalText::Kind)> open);
