#pragma once

#include <mutex>

#include "engine/core/device.h"
#include "network/routes.h"
#include "server/database.h"
#include "server/limits.h"

struct Player {
  std::string id;  // by which others know him. His e-mail and his device they never learn
  std::string nickname;
  std::string address = {};  // from where he asks
};

struct ServerAnswer {
  int status = 200;
  Record record = {};
  std::string ended_for = {};  // whose sessions on other phones it has ended, if anybody's
};
ServerAnswer refuse(int status, const std::string& reason);

// Who has an account, who is signed in, and what they have earned. All of it waits for the disk, and a
// password takes a quarter of a second: call it aside. It may be called from several threads.
class Accounts {
 public:
  // Real stores can't be asked yet. Whoever accepts test receipts believes everything.
  Accounts(std::shared_ptr<Database>, int password_cost, bool accepts_test_receipts);

  struct Asker {
    std::string token;
    double now;  // seconds since 1970
    Day today;
    std::string address = {}, phone = {};  // the latter is his secret
  };
  static bool knows(Route);
  static bool tries_password(Route);
  ServerAnswer answer(Route, const Record& question, const Asker&);

  // Whose token it is. It says so, too, if another phone has ended his session.
  struct Visitor {
    std::optional<Player> player;
    bool was_kicked = false;
  };
  Visitor find(const std::string& token, double now);

 private:
  ServerAnswer register_account(const Record&, const Asker&);
  ServerAnswer make_guest(const Record&, const Asker&);
  ServerAnswer login(const Record&, const Asker&);
  ServerAnswer recover(const Record&, const Asker&);
  ServerAnswer lock(const Record&, const Asker&);
  ServerAnswer logout(const Asker&);
  ServerAnswer delete_account(const Record&, const Asker&);
  ServerAnswer sync(const Record&, const Asker&);
  using Keys = std::initializer_list<const char*>;
  ServerAnswer verify_purchase(const std::string& store, Keys, const Record&, const Asker&);

  struct Row {
    std::string id, nickname, full_name, email, password, profile;
    bool is_locked = false;
  };
  std::optional<Row> find_account(const std::string& column, const std::string& value);
  std::optional<Row> find_account_of(const std::string& identifier);
  Record begin_session(const Row&, bool remember_me_30d, const Asker&);
  void end_sessions(const std::string& player_id);
  void forget_ended_sessions(const std::string& player_id);
  std::optional<ServerAnswer> refuse_password(const Row&, const std::string& password, const Asker&);
  std::string recovery_code(const Row&, double now) const;
  struct CountedAs {  // somebody who tries to get into an account
    Whom by_account;
    Whom by_all_accounts;  // that aren't his
  };
  CountedAs counted_as(const Row&, const Asker&);
  bool allows(Deed, const CountedAs&, const Asker&);
  ServerAnswer give_back(Deed, const CountedAs&);

  const int _password_cost;
  const bool _accepts_test_receipts;
  const std::string _nobodys_password;
  const std::string _secret;    // from which letters' codes follow, until the server begins anew
  std::recursive_mutex _mutex;  // never held while a password is tried
  const std::shared_ptr<Database> _database;
  Limits _limits;
};
