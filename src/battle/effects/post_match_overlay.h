#pragma once

#include "battle/flow/match_rewards.h"
#include "kit/pilots.h"

// Whoever did most for his team; of equals, the earlier one. There's always somebody.
const ParticipantMatchStats& elect_match_mvp(const std::vector<ParticipantMatchStats>&);

// The result of a match, over its battle: who stood out, what it brought this device's player, and the way
// on.
class PostMatchOverlay : public Widget {
 public:
  PostMatchOverlay(PilotAvatarComposer&, const PostMatchConfig&);
  static std::vector<std::string> pictures(const PostMatchConfig&);  // to be ready by then, like its star:
  static PilotAvatarComposer::Seat seat_of(const ParticipantMatchStats& mvp);

  Signal<> rematch_pressed, back_to_menu_pressed;

  // The room in which it was played waits for its players. Now the key leads back there.
  void show_rematch_ready_notice(const std::string& text = "");

 private:
  void entered() override;
  Part picture() override;
  Part title() const, mvp() const, keys();

  const PostMatchConfig _config;
  const ParticipantMatchStats& _mvp;
  const Own<PilotInMobile> _pilot;
  bool _has_room;
  std::string _notice;
  double _fanned = 0, _noticed = 0;  // from 0 to 1
};
