#pragma once

#include "menu/legal_document.h"
#include "menu/recover_password_overlay.h"

// Where a player signs in to his account, or makes one. What he asked for goes on though this screen has
// gone: by then the server may have let him in.
class AuthOverlay : public Modal {
 public:
  AuthOverlay(const OnlineServices&, bool may_go_back);  // then `closed` tells that he does

  void say(Tone, std::string text);  // below what he fills in

  Signal<> signed_in;

 private:
  void show_login_view(), show_register_view();
  void press_login(), press_register();
  Task login(), register_account(), lead_on();
  void log_out();
  void recover_password();
  void open_legal_document(LegalText::Kind);

  Part picture() override;
  Part login_view(), register_view();
  Part welcome(), login_fields(), register_fields();
  Part status_line() const, links();

  const OnlineServices _services;
  const bool _may_go_back;
  bool _is_register_mode = false;
  bool _may_log_out;
  bool _unlock_confirmed = false;  // he was told that his account is locked, so the next sign-in opens it

  Typing _identifier, _password = {.masked = true};
  bool _remember_30d = true;  // for a new account too
  Typing _nickname, _full_name, _email, _new_password = {.masked = true},
                                        _confirm_password = {.masked = true};
  bool _accepts_terms = false;

  Tone _tone = Tone::DONE;
  std::string _status;
  Task _asking;

  Own<RecoveryForm> _recovery;
  Maybe<RecoverPasswordOverlay> _recovery_window;
  Maybe<LegalDocument> _legal_document;
};
