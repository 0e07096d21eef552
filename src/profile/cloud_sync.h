#pragma once

#include "profile/server_profile.h"

// Keeps the profile and the server's copy of it together, though replies get lost, the game ends at any
// moment, and other phones play too. It knows what each upload carried, what has changed here since then,
// and between which bounds the server's numbers may lie: whatever is outside them was earned or spent on
// another phone, and is added to ours.
//
// There is one upload at a time, and the profile must be on the disk before it is sent.
class CloudSync {
 public:
  explicit CloudSync(Profile& profile) : _profile(profile) {}

  void mark_unconfirmed(uint8_t changes);  // after a loss or a choice; see Unconfirmed

  // What to send. Each upload ends in one of the three ways below.
  Record begin_upload();
  void upload_not_stored();                 // for certain
  void upload_lost() { _request.reset(); }  // the server may have stored it or not
  bool merge_answer(const ServerProfile&);

  // A profile that came without an upload, with a sign-in or a purchase. Like merge_answer(), it's true if
  // the server doesn't know everything yet: then another upload should follow.
  bool merge_unasked(const ServerProfile&);

  // Another account has signed in: answers to what is under way no longer belong to this profile, even if the
  // first account returns.
  void forget_requests();
  bool expects_answer() const { return _request || _purchase_under_way; }

  // A purchase's answer may get lost like any other, though the server has credited it. So it's made only
  // when the server's numbers are known exactly; and if no answer comes, the next upload only asks for them:
  // it carries the least that the server may hold. So does the first one of each run, since another phone may
  // have played meanwhile.
  bool knows_numbers() const;
  void begin_purchase() { _profile.server.must_be_asked = _purchase_under_way = true; }
  void end_purchase(bool answered);
  void credit(int gold, int gems);

 private:
  void forget_early_losses();
  bool server_holds_ours() const;

  struct Request {
    Numbers<int> carried;
    uint8_t carried_unconfirmed;
    // What the server may hold if this never arrives.
    Numbers<std::optional<ServerCopy::Range>> may_hold_without;
    bool only_asks;             // its numbers change nothing there
    bool overtaken = false;     // by a profile that wasn't its answer
    uint8_t changed_since = 0;  // what became unconfirmed while it was under way
  };
  Record upload(const Request&) const;
  bool merge_answer_to_question(const Request&, const ServerProfile&);

  Profile& _profile;
  std::optional<Request> _request;
  bool _purchase_under_way = false;
};
