#pragma once

#include "social/bot_lines.h"
#include "social/chat.h"

// What bots have to say, so that nobody can tell them from people. It reads what a player's line is about,
// and remembers what was said last, whoever said it: as long as there's something else to say, no bot repeats
// another.
class NPCSocialAI {
 public:
  explicit NPCSocialAI(Random& random) : _random(random) {}

  static ChatIntent classify_message_intent(const std::string& text);

  struct Reply {
    std::string text;
    ChatChannel channel;
  };
  Reply generate_contextual_reply(const std::string& player_text, const BotSpeaker&);
  std::string generate_lobby_join_greeting(BotPersonality);

  // None of the lines in `said`; empty: there's no other. `victim` is empty if nobody needs consoling.
  std::string generate_match_event_comment(
      MatchEventType, const BotSpeaker&, const std::string& victim, const std::vector<std::string>& said);

 private:
  std::string pick_non_repeating(const BotLines::Pool&);

  Random& _random;
  std::vector<std::string> _recent_messages;  // the newest last
};
