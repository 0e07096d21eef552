#pragma once

#include "network/profile_link.h"
#include "profile/global_game.h"

struct AccountAnswer {
  bool ok = false;
  std::string text = {};        // for the player: why not, or what now follows
  bool is_locked = false;       // the account. It opens again for a SignIn with unlock_confirmed
  bool reached_server = false;  // else this phone has answered
};

struct Registration {
  std::string display_name, full_name, email, password, confirm_password;
  bool accepted_terms = false, remember_me_30d = true;
};
struct SignIn {
  std::string identifier, password;  // the former: e-mail or nickname
  bool remember_me_30d = true, unlock_confirmed = false;
};
struct PasswordRecovery {
  std::string identifier;
  bool wants_code = false;  // else the password is changed
  std::string recovery_code = {}, new_password = {}, confirm_password = {};
};

// The player's account: how he gets in and out. With online play off, accounts are made on this phone.
//
// Each question is answered once, and goes on even if its caller doesn't wait for the answer any more: by
// then the server may have replaced the session. Everything has happened before the answer comes: the session
// is stored, the profile is the account's, and the signals are told.
class Account : public Living {
 public:
  struct Surroundings {  // which outlive it
    Schedule& schedule;
    Device& device;
    const NetworkSettings& settings;
    Session& session;
    Api& api;
    ProfileLink& profile_link;
    GlobalGame& game;
    NetworkLog& log;
  };
  explicit Account(Surroundings);

  inside::Later<AccountAnswer> register_account(Registration);
  inside::Later<AccountAnswer> login_account(SignIn);
  inside::Later<AccountAnswer> recover_password(PasswordRecovery);
  inside::Later<AccountAnswer> delete_account(std::string password, std::string confirm_text);
  void logout();

  const Session::Holder& holder() const { return _around.session.holder(); }
  bool is_signed_in() const { return _around.session.is_signed_in(); }
  bool is_known_to_server() const { return is_signed_in() && !_around.session.is_of_this_phone(); }
  bool has_valid_30_day_session() const { return _around.session.has_valid_30_day_session(); }
  int get_session_remaining_days() const { return _around.session.get_session_remaining_days(); }

  Signal<> signed_in, signed_out;
  Signal<> leaves;  // before the session ends: now its token can be used for the last time

  // The server doesn't know the player's session any more, and keeps nothing of what he earns.
  Signal<> forgotten;
  void close_session();

  // Somebody has signed in on another phone. The notice is kept until the player has answered it.
  Signal<> taken_over;
  const std::optional<Record>& takeover() const { return _takeover; }
  inside::Later<AccountAnswer> lock_compromised_account();
  void dismiss_takeover() { _takeover.reset(); }
  void session_kicked_other_device(const Record& notice);  // a room's socket may hear it first

 private:
  using Answering = std::function<void(AccountAnswer)>;
  Task ask_to_register(Registration, Answering);
  Task ask_to_login(SignIn, Answering);
  Task ask_to_recover(PasswordRecovery, Answering);
  Task ask_to_delete(std::string password, std::string confirm_text, Answering);
  Task ask_to_lock(Answering);
  Task tell_of_logout();

  Finally expect_session_end();
  Task login_offline(SignIn, Answering);
  Task finish_sign_in(Record reply);
  void forget_account();
  AccountAnswer log_refusal(
      const std::string& what, const std::string& who, const std::string& why, int status);

  const Surroundings _around;
  std::optional<Record> _takeover;
  std::optional<Seconds> _signed_in_at;
  int _expected_session_ends = 0;        // questions under way that may end this session
  bool _may_have_ended_session = false;  // by such a question: then its end is no intruder's work
};

// Why a registration can't be: the first rule that it breaks, in words for the player. Empty: it can.
std::string validate_registration_input(const Registration&);
