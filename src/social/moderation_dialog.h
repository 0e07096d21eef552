#pragma once

#include "engine/controls.h"
#include "kit/modals.h"
#include "kit/notices.h"
#include "social/social.h"

// Where the player blocks others, reports them, and unblocks them. He chooses from those who spoke last in
// the chat that it was opened from, or types a name.
class ModerationDialog : public Modal {
 public:
  ModerationDialog(Social&, const GlobalGame&, ModerationContext);

 private:
  struct Candidate {
    std::string nickname, label;
    std::string device_id = {}, excerpt = {};
  };
  void add_candidate(const Candidate&);
  const Candidate* target() const;  // whose name is in the field; null: none of them
  bool names_somebody_else(const char* if_nobody, const char* if_himself);  // or says what is wrong

  void choose();
  void block();
  Task report();
  void unblock(const std::string& nickname);
  void tell(Tone, std::string text);

  Part picture() override;
  Part accusation(), blocked();
  Part blocked_row(const BlockEntry&);

  Social& _social;
  const ModerationContext _context;
  std::vector<Candidate> _candidates;  // who spoke last comes first
  int _chosen = 0;                     // from 1; 0: the player types a name
  Typing _name = {.most = 48};
  int _reason = 0;
  Tone _tone = Tone::DONE;
  std::string _status;
  Task _report;
};
