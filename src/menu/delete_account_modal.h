#pragma once

#include "engine/controls.h"
#include "kit/modals.h"
#include "kit/notices.h"
#include "social/services.h"

// Asks three times before an account and all that it owns are gone for good.
class DeleteAccountModal : public Modal {
 public:
  explicit DeleteAccountModal(const OnlineServices&);

  Signal<std::string> deleted;  // in words for him

 private:
  Task delete_account();
  void say(Tone, std::string text);
  Part picture() override;

  const OnlineServices _services;
  bool _knows = false;  // that it's for good
  Typing _password = {.masked = true}, _word;
  Tone _tone = Tone::UNDER_WAY;
  std::string _status;
  Task _asking;
};
