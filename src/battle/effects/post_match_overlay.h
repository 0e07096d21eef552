#pragma once

#include "battle/flow/match_rewards.h"
#include "kit/pilots.h"

// The player who did most for the team; of equals, the first. There has to be at least one.
const ParticipantMatchStats& elect_match_mvp(const std::vector<ParticipantMatchStats>&);

// The result of a match, over its battle: the best player, this device's player's rewards, and the ways on.
class PostMatchOverlay : public Widget {
 public:
  PostMatchOverlay(PilotAvatarComposer&, const PostMatchConfig&);
  // To be loaded before: its pictures, and the MVP's.
  static std::vector<std::string> pictures(const PostMatchConfig&);
  static PilotAvatarComposer::Seat seat_of(const ParticipantMatchStats& mvp);

  Signal<> rematch_pressed, back_to_menu_pressed;

  // The match's room waits for its players, so the key leads back there.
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
  double _fanned = 0, _noticed = 0;  // how far the cards and the notice have come in: 0 to 1
};
