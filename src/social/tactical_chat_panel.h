#pragma once

#include "engine/controls.h"
#include "social/social.h"

// What one screen shows of a chat: what was said, as far as its player wants to read it, what he is about to
// write, and keys for what is often said. The lines themselves belong to `Chat`: the next panel shows them
// too.
class TacticalChatPanel : public Widget {
 public:
  enum Mode : uint8_t { LOBBY, COMBAT, GLOBAL };
  static constexpr Vec COMBAT_SIZE = {620, 204};

  TacticalChatPanel(Social&, Mode);

  double height() const;  // in battle: it grows with its phrases, and shrinks to its head
  // Keeps the keyboard open, also after each line, until the player taps elsewhere or sends an empty one.
  void keep_writing(bool keeps) { _draft.focused = _keeps_writing = keeps; }

  // Hears lines such as "/kick 3p", which aren't said then.
  std::function<void(const std::string&)> command_interceptor;
  Signal<> moderation_asked;

 private:
  Part picture() override;
  Part header(), phrases(), lines() const, draft();
  void submit();
  void say(const std::string& text);
  Chat::Place place() const { return _mode == GLOBAL ? Chat::GLOBAL : Chat::ROOM; }

  Social& _social;
  const Mode _mode;
  ChatChannel _channel = ChatChannel::ALL;
  Typing _draft;
  bool _keeps_writing = false;
  bool _is_minimized = false, _is_quick_drawer_open = false;
};

// Whose words a line is, and to whom: "[EQUIPE] [3P Ana] texto".
struct SpokenLine {
  ChatLine line;
  bool is_bold = false;
  void paint(Painter p) const;
  Vec least(Painter p) const;
};
