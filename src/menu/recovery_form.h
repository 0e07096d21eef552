#pragma once

#include "engine/controls.h"
#include "kit/notices.h"
#include "network/account.h"

// The way back for whoever has lost his password: by the phone that his account knows, or by a code sent to
// him. The sign-in keeps it, and its window comes and goes: the answer must still reach the sign-in.
class RecoveryForm : public Living {
 public:
  RecoveryForm(const Schedule&, Account&);

  Typing identifier, code, new_password = {.masked = true}, confirm_password = {.masked = true};

  void open(const std::string& typed_name);  // what was typed in the sign-in, if anything
  void ask_for_code() { _asking_for_code = request_code(); }
  void save() { _saving = reset(); }
  bool is_asking_for_code() const { return _asking_for_code.running(); }
  bool is_saving() const { return _saving.running(); }

  Tone tone() const { return _tone; }
  const std::string& status() const { return _status; }
  Signal<Tone, std::string> said;               // each new status
  Signal<std::string, std::string> has_opened;  // the account, to this name with this password

 private:
  Task request_code(), reset();
  void say(Tone, std::string text);

  Account& _account;
  Tone _tone = Tone::DONE;
  std::string _status;
  Task _asking_for_code, _saving;
};
