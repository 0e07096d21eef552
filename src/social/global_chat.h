#pragma once

#include "social/services.h"
#include "social/tactical_chat_panel.h"

// The menu's column in which all players who are in their menu can chat.
class GlobalChat : public Widget {
 public:
  explicit GlobalChat(const OnlineServices&);

  Signal<> moderation_asked;

 private:
  void entered() override { _joining = keep_joined(); }
  Task keep_joined();
  Part picture() override;
  Part silence() const;

  const OnlineServices _services;
  const Own<TacticalChatPanel> _panel;
  bool _has_tried = false;
  Task _joining;
};
