#pragma once

#include "kit/pilots.h"
#include "kit/services.h"
#include "lobby/rules/lobby_room.h"

// One seat of the room: who sits there, in which mobile, and whether he's ready. The teams look at each
// other, so the cards of one are the mirror image of the other's.
class SeatCard : public Widget {
 public:
  SeatCard(const Services&, LobbyRoom&, Seat);

  static std::vector<std::string> pictures(const NextMatch&);

 private:
  Part picture() override;
  Part pilot(double alpha) const;
  Part honours(double alpha) const;
  PilotInMobile::Rider rider() const;

  LobbyRoom& _room;
  const Seat _seat;
  Own<PilotInMobile> _pilot;
};
