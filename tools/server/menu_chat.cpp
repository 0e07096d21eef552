#include "server/menu_chat.h"

#include "network/events.h"
#include "social/word_filter.h"

constexpr Seconds LATEST_LINE = 5;  // what would be heard later, nobody hears

MenuChat::MenuChat(const Schedule& schedule) : Living(schedule) {}

// Each player has one line here, or somebody could open them without end.
void MenuChat::connect(const Player& player, Door::Guest line) {
  close(player.id, "replaced");
  _chatters.push_back({player, std::move(line)});
}

void MenuChat::disconnect(const Door::Guest& line) {
  std::erase_if(_chatters, [&](const Chatter& it) { return it.line == line; });
}

void MenuChat::close(const std::string& player_id, const char* why) {
  std::erase_if(_chatters, [&](const Chatter& it) {
    if (it.player.id != player_id) return false;
    it.line->close(Goodbye::NORMAL, why);
    return true;
  });
}

void MenuChat::end_session(const std::string& player_id, const Record& notice) {
  for (const Chatter& it : _chatters)
    if (it.player.id == player_id)
      it.line->send(written(RoomEvent::SESSION_KICKED_OTHER_DEVICE, GLOBAL_CHAT, notice, 0));
  close(player_id, "session over");
}

void MenuChat::hear(const Door::Guest& line, const std::string& frame) {
  const auto chatter = std::ranges::find(_chatters, line, &Chatter::line);
  const auto news = chatter == _chatters.end() ? std::nullopt : read_news(frame, TO_SERVER);
  if (!news || news->event != RoomEvent::CHAT_MESSAGE) return;
  const std::string text = news->record.text("text", "", 400);
  if (!says_something(text)) return;
  const Player& speaker = chatter->player;
  if (!_limits.allows(Deed::CHAT, {speaker.id}, now(REAL))) return;
  const Record words = Record()
                           .set("sender_name", speaker.nickname)
                           .set("sender_id", speaker.id)
                           .set("text", text)
                           .set("channel", "TODOS");
  const std::string told = written(RoomEvent::CHAT_MESSAGE, GLOBAL_CHAT, words, int64_t(now(REAL) * 1000));
  // Nobody could read many at once, and while one is sent to thousands, turns of matches wait. So what is
  // said waits, longest where much is said from one address.
  const double much = std::max(1.0, double(_chatters.size()) / 2000);
  const auto wait = _limits.wait(Deed::CHAT_WITH_ALL, {speaker.address, "all"}, now(REAL), much, LATEST_LINE);
  const auto tell = [this, line, told] {
    for (const Chatter& other : _chatters)
      if (other.line != line) other.line->send(told);
  };
  if (wait) after(*wait, tell, REAL);
}
