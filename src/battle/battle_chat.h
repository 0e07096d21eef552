#pragma once

#include "battle/battle_remarks.h"
#include "battle/hud/hud_places.h"
#include "social/services.h"
#include "social/tactical_chat_panel.h"

// The room's chat in battle: a key that counts what the player hasn't read, the panel that it opens, and bots
// that talk.
class BattleChat : public Widget {
 public:
  BattleChat(const OnlineServices&, const Match&, std::function<HudPlaces()> places);

  double raises() const;  // so much higher on the glass one sees what would lie behind the panel
  Signal<Seat, const std::string&> spoken;  // on this phone: it rises over his mobile
  Signal<> moderation_asked;

 private:
  void toggle();
  int unread() const { return _is_open ? 0 : _social.chat->count(Chat::ROOM) - _seen; }
  Part picture() override;
  Part key(const HudPlaces&);
  Rect panel_place() const;

  Social& _social;
  const std::function<HudPlaces()> _places;
  const Own<BotChatter> _bots;
  const Own<BattleRemarks> _remarks;
  const Own<TacticalChatPanel> _panel;
  int _seen;  // so many lines there were when the panel was closed
  bool _is_open = false;
  bool _has_keyboard = false;  // as whoever has a mouse
};
