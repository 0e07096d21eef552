#pragma once

#include "engine/core/record.h"
#include "network/settings.h"
#include "profile/save_file.h"

inline constexpr int LONGEST_TOKEN = 8000;  // a whole header may not be longer

// Who has an account on this phone, and until when he is let in without his password. It lies sealed in
// cloud_auth.dat. The token by which the server knows him leaves it only for `Api`, which puts it on
// requests.
class Session {
 public:
  Session(const NetworkSettings&, const Device&, const PhoneIdentity&, Files& player_files);

  struct Holder {
    std::string player_id;  // the account's; empty if the server names none
    std::string display_name, full_name, email;
    bool remember_me_30d = true;
    bool has_registered_account = false;  // also when he has signed out
    bool accepted_terms = false;
    int64_t session_expires_unix = 0, terms_accepted_unix = 0;
  };
  const Holder& holder() const { return _holder; }
  bool is_signed_in() const { return _is_open && !_token.empty(); }
  bool is_of_this_phone() const;          // no server has made it, or knows of it
  bool has_valid_30_day_session() const;  // he is let in
  int get_session_remaining_days() const;
  std::string nickname() const;  // who is signed in

  // Whether somebody would be the account's holder, as far as this phone can tell.
  bool is_holder(const std::string& identifier) const;
  bool opens_with(const std::string& identifier, const std::string& password) const;
  std::string fingerprint() const;  // tells one session from another, and nothing of either
  bool had_token() const;           // even if it doesn't let him in any more
  bool is_own_token(const std::string& token) const { return !token.empty() && token == _token; }

  // Changes hold at once. They are stored by save(), at the latest when the game closes.
  void begin(Holder, const std::string& token, const std::string& password);
  void begin_on_this_phone(Holder, const std::string& password);
  void begin_again(bool remember_me_30d);  // with what was there
  void close() { _is_open = false; }       // until he signs in, or the game starts again
  void end();                              // who he was stays, so that he finds his name again
  void forget();
  void set_password(const std::string& password);  // the server has ended all his sessions
  inside::Later<bool> save();  // a good while on a slow disk, so another thread waits for it
  bool save_now();

 private:
  friend class Api;
  const std::string& token() const;  // empty: signed out, or nobody's but this phone's
  struct OldLogin {  // left by an older version of the game. It counts while nobody is signed in
    std::string token, device_id;
  };
  OldLogin old_login() const;
  const std::string& ended_token() const { return _ended_token; }  // proves whose account was taken over

  bool is_from_elsewhere() const;  // another server's. It stays closed, until that one is asked again
  void read_old_file(Files&);
  void restore(const Record&);
  Record written() const;
  void set_expiry(bool remember_me_30d, int64_t server_says);
  int64_t now() const { return int64_t(_device.wall_clock()); }
  std::string hash(const std::string& password) const;

  const NetworkSettings& _settings;
  const Device& _device;
  const std::string _device_id;
  Files& _player_files;
  SealedFile _file;
  Holder _holder;
  std::string _server, _token, _ended_token, _password_hash;
  bool _is_open = false;
  bool _is_forgotten = false;
};
