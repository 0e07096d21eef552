#pragma once

#include "engine/controls.h"
#include "kit/modals.h"

// Asks for the PIN of a private room. It's always empty at first.
class RoomPinPrompt : public Modal {
 public:
  explicit RoomPinPrompt(std::string room) : _room(std::move(room)) {}

  Signal<std::string> answered;

 private:
  void answer() { answered(_pin.text); }
  Part picture() override;

  const std::string _room;
  Typing _pin = {.focused = true, .most = 8, .masked = true};
};
