/*
 * Joins the room's chat to the battle. Lines spoken from a seat go out as a signal, while a tap on
 * the key opens or closes the panel and moves the mark from which unread lines are counted. Key
 * and panel take their places from the HUD whenever they are drawn.
 */
#include "battle/battle_chat.h"

#include "kit/buttons.h"

constexpr double FINGERTIP = 44;

BattleChat::BattleChat(const OnlineServices& services, const Match& match, std::function<HudPlaces()> places)
    : _social(services.social),
      _places(std::move(places)),
      _bots(services.stage, services.social, services.game, BotChatter::BATTLE),
      _remarks(services.stage, match, *_bots),
      _panel(services.social, TacticalChatPanel::COMBAT),
      _lines_seen(services.social.chat->count(Chat::ROOM)) {
  listen(_social.chat->spoken, [this](const ChatLine& line) {
    if (line.seat) spoken(*line.seat, line.text);
  });
  listen(_panel->moderation_asked, [this] { moderation_asked(); });
}

void BattleChat::toggle() {
  _is_open = !_is_open;
  _lines_seen = _social.chat->count(Chat::ROOM);
  // Relies on the press on the key, which has noted whether a mouse made it.
  _panel->keep_writing(_is_open && _has_keyboard);
}

Rect BattleChat::panel_place() const {
  const Rect lines = _places().chat_lines;
  const float height = float(_panel->height());
  // The panel's lower edge stays on that of the chat lines, so a higher panel grows upwards.
  return {lines.x, lines.y + lines.h - height, lines.w, height};
}

double BattleChat::raises() const {
  constexpr double MOBILE = 132;  // with its name below, on a slope
  // On a glass 720 high with the panel's top at 400, it's 360 + 132 - 400 = 92. A panel that
  // begins lower than 492 raises nothing.
  return _is_open ? std::max(0.0, size().y / 2 + MOBILE - panel_place().y) : 0;
}

Part BattleChat::picture() {
  return part({}, key(_places()), _is_open ? part(at(panel_place()), _panel) : Part());
}

Part BattleChat::key(const HudPlaces& places) {
  const int unread = this->unread();
  const std::string text = _is_open ? "Fechar ▼" : unread ? format_text("Chat ({})", unread) : "Chat";
  const Rect& drawn = places.chat;
  // A key drawn 30 high gets 14 more above it to be touched; the same 14 as inner space keep the
  // slab where it's drawn.
  const float more = float(FINGERTIP) - drawn.h;
  return part(
      at({drawn.x, drawn.y - more, drawn.w, FINGERTIP}, {.inside = {0, more, 0, 0}}),
      on_press([this](Hold hold) { _has_keyboard = hold.by() == MOUSE; }),
      on_tap([this] { toggle(); }),
      part(
          Slab{unread ? GOLD : BLUE, 9, 3},
          {.lay = ROW, .gap = 5, .inside = {7, 1, 7, 4}, .pack = CENTRE},
          part(Icon{Icon::CHAT, WHITE}, {.least = 18, .visible = !_is_open}),
          caption(text, 15)));
}
