#pragma once

#include "kit/services.h"
#include "lobby/rules/lobby_room.h"

// A strip of the battlefield on which the room will fight: its sky, and its ground as a silhouette. The
// island as it stands would be thin and flat here.
class MapView : public Widget {
 public:
  MapView(const Services&, MapLoader&, const LobbyRoom&);

  static std::vector<std::string> pictures(const MapData&);

 private:
  Task follow();
  void entered() override { _following = follow(); }
  Part picture() override;

  const Services _services;
  MapLoader& _maps;
  const LobbyRoom& _room;
  MapData _map;  // as it's shown
  std::string _id;
  Task _following;
};
