#pragma once

#include "network/api.h"
#include "profile/services.h"

// Takes the profile and what was bought to the game's server. Without one nothing is lost: the profile waits
// on this phone, and the store asks again.
class ProfileLink : public Living, public ProfileServer {
 public:
  ProfileLink(Schedule&, const NetworkSettings&, const Session&, Api&);

  std::string account() const override;
  bool syncs_by_itself() const override { return _settings.plays_online(); }
  void sync(const Record& profile, std::function<void(SyncAnswer)> answer) override;
  void verify_purchase(const StoreReceipt&, std::function<void(PurchaseAnswer)> answer) override;
  void item_bought(AvatarItemId) override;
  void session_taken_over(const Record& notice) override { taken_over(notice); }

  Signal<Record> taken_over;  // for `Account`, which ends the session
  Signal<> forgotten;         // the server knows of no such session

 private:
  Task exchange(Record profile, std::function<void(SyncAnswer)> answer);
  Task check(StoreReceipt, std::function<void(PurchaseAnswer)> answer);
  Task tell_of(AvatarItemId);

  const NetworkSettings& _settings;
  const Session& _session;
  Api& _api;
};
