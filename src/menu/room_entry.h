#pragma once

#include "engine/controls.h"
#include "kit/notices.h"
#include "menu/room_card.h"
#include "social/services.h"

// The way from the menu into a room of the server. The menu keeps it, and its windows come and go: what was
// typed, the rooms last heard of, and the one request that leads into a room outlive them.
class RoomEntry : public Living {
 public:
  RoomEntry(const OnlineServices&, MapLoader&);

  struct Form {  // as the player leaves it. Only the size is the smallest again each time
    Typing target = {.most = 24}, target_pin = {.most = 8, .masked = true};
    Typing name = {.most = 32}, pin = {.most = 8, .masked = true};
    int team_size = 1;
    MatchRuleMode rules = MatchRuleMode::SCORE;
  } form;

  void open();  // the browser
  void refresh();
  void join(const std::string& target, const std::string& pin = "");
  void join_typed() { join(form.target.text, form.target_pin.text); }
  void create();

  // While he's on his way into a room, nothing else leads into a match.
  bool is_entering() const { return _entering.running(); }
  Signal<bool> entered;  // true: its match is running

  using Rooms = std::vector<std::shared_ptr<const RoomCard>>;
  const Rooms& rooms() const { return _rooms; }  // the first ones
  bool has_heard() const { return _has_heard; }  // of any, or why there are none
  Tone tone() const { return _tone; }
  const std::string& status() const { return _status; }

 private:
  Task ask_for_rooms();
  Task enter(RoomWish, std::string default_refusal);
  void say(Tone, std::string text);

  const OnlineServices _services;
  MapLoader& _maps;
  Rooms _rooms;
  bool _has_heard = false;
  Tone _tone = Tone::DONE;
  std::string _status;
  Task _asking, _entering;
};
