#pragma once

#include "kit/modals.h"
#include "menu/room_entry.h"
#include "menu/room_pin_prompt.h"

// The server's open rooms: to enter one, to make one, or to play at once.
class RoomsBrowser : public Modal {
 public:
  RoomsBrowser(const OnlineServices&, RoomEntry&);

  Signal<> wants_quick_match;

 private:
  void enter(const RoomCard&);
  Task draw_maps();

  void entered() override;
  Part picture() override;
  Part keys(), rooms(), row_of(const std::shared_ptr<const RoomCard>&);
  bool is_near(int place) const;
  Part join_form(), create_form();

  const OnlineServices _services;
  RoomEntry& _entry;
  Maybe<RoomPinPrompt> _prompt;
  std::map<std::string, SharedImage> _maps;  // small, by their pictures
  Task _drawing;
  Vec _scrolled;
};
