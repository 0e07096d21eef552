#pragma once

#include "profile/server_profile.h"

// Keeps the profile and the server's copy of it together, though replies get lost, the game ends at any
// moment, and other phones play too. It knows what each request carried, what has changed here since then,
// and between which bounds the server's numbers may lie: whatever is outside them happened elsewhere, and is
// added to ours.
//
// There is one request at a time, and the profile must lie on the disk before it is sent.
class CloudSync {
 public:
  explicit CloudSync(Profile& profile) : _profile(profile) {}

  // Another account has signed in: what is under way means its profile no more, even if the first one
  // returns.
  void forget_exchange();
  bool expects_answer() const { return _request || _purchase_under_way; }

  void raise(uint8_t unconfirmed);  // after a loss or a choice

  Record leave();  // what the next request carries
  void not_stored();
  void unknown() { _request.reset(); }

  // A profile of the server's came: as the answer to a sync, or by itself, with a sign-in or a purchase.
  // True: not everything is said yet, and another sync should follow.
  bool answered(const ServerProfile&);
  bool told(const ServerProfile&);

  // A purchase's answer may get lost like any other, though the server has credited it. So it's made only
  // when the server's numbers are known exactly; and if no answer comes, the next request only asks for them:
  // it carries the least that the server may hold. So does the first one of each run, since another phone may
  // have played meanwhile.
  bool knows_numbers() const;
  void purchase_leaves() { _profile.server.must_be_asked = _purchase_under_way = true; }
  void purchase_ends(bool answered);
  void credited(int gold, int gems);

 private:
  void forget_early_losses();
  bool server_holds_ours() const;

  struct Request {
    Numbers<int> carried;
    uint8_t carried_unconfirmed;
    Numbers<std::optional<ServerCopy::Range>> may_hold_without;  // if it never arrives
    bool only_asks;
    bool overtaken = false;  // by a profile that came by itself
    uint8_t raised = 0;      // since it left
  };
  Record upload(const Request&) const;
  bool answered_question(const Request&, const ServerProfile&);

  Profile& _profile;
  std::optional<Request> _request;
  bool _purchase_under_way = false;
};
