#pragma once

#include "social/services.h"
#include "social/tactical_chat_panel.h"

// A column of the menu in which all talk who are there.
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
