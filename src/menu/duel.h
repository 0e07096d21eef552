#pragma once

#include "kit/pilots.h"
#include "kit/services.h"
#include "world/rules/map_loader.h"

// The duel to which "JOGAR" leads: on the arena of the player's own mobile, against a soldier of his level.
void set_up_duel(GlobalGame&);

// Its picture: both mobiles on that arena. Now and then a shot flies across.
class DuelScene : public Widget {
 public:
  DuelScene(const Services&, MapLoader&);

  static std::string arena(const GlobalGame&, MapLoader&);  // its picture
  static PilotInMobile::Rider player(const GlobalGame&), rival(const GlobalGame&);

 private:
  Task follow();
  void entered() override { _following = follow(); }
  Part picture() override;
  Part shot(Vec from, Vec to) const;

  const Services _services;
  MapLoader& _maps;
  Own<PilotInMobile> _player, _rival;
  const MapData* _arena = nullptr;  // as it's shown
  Task _following;
};
