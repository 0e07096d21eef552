#pragma once

#include "social/services.h"
#include "social/tactical_chat_panel.h"

// A column of the menu in which all talk who are there.
class GlobalChat : public Widget {
 public:
  explicit GlobalChat(const OnlineServices&);

  void join();  // as soon as the player needs his one line to the server for nothing else
  Signal<> moderation_asked;

 private:
  Task enter_chat();
  Part picture() override;
  Part silence() const;

  const OnlineServices _services;
  const Own<TacticalChatPanel> _panel;
  Task _entering;
};
