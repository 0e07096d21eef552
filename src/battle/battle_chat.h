#pragma once

#include "battle/battle_remarks.h"
#include "battle/hud/hud_places.h"
#include "social/services.h"
#include "social/tactical_chat_panel.h"

// The room's chat in battle: a key that counts unread lines, the panel that it opens, and bots that talk.
class BattleChat : public Widget {
 public:
  BattleChat(const OnlineServices&, const Match&, std::function<HudPlaces()> places);

  double raises() const;  // how much higher on the glass mobiles have to be, to be seen above the open panel
  Signal<Seat, const std::string&> spoken;  // to be shown over that seat's mobile
  Signal<> moderation_asked;

 private:
  void toggle();
  int unread() const { return _is_open ? 0 : _social.chat->count(Chat::ROOM) - _lines_seen; }
  Part picture() override;
  Part key(const HudPlaces&);
  Rect panel_place() const;

  Social& _social;
  const std::function<HudPlaces()> _places;
  const Own<BotChatter> _bots;
  const Own<BattleRemarks> _remarks;
  const Own<TacticalChatPanel> _panel;
  int _lines_seen;  // how many there were when the panel was last opened or closed
  bool _is_open = false;
  bool _has_keyboard = false;  // assumed of players with a mouse: they can write at once
};
