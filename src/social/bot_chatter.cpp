/*
 * Lets bots take part in the talk, at the pace of somebody who types. The player's own lines come
 * in by the chat's spoken signal, match events and new arrivals by calls. Answers and remarks pick
 * a bot and its words first, a greeting is given its bot and gets its words last; each waits in
 * real time and asks may_talk() before it speaks. Because of that wait the tasks take text and
 * events by value: the caller's may be gone by then.
 */
#include "social/bot_chatter.h"

#include "profile/seat_names.h"

namespace {

constexpr double ANSWERS_SMALL_TALK = 0.85, REMARKS = 0.5;  // chances
constexpr Seconds BETWEEN_REMARKS = 12;

struct Pause {
  Seconds least, most;
};
constexpr Pause ANSWER = {1.4, 3}, GREETING = {1, 2.2}, REMARK = {0.9, 1.8};  // while a bot types

}  // namespace

BotChatter::BotChatter(const Schedule& schedule, Social& social, const GlobalGame& game, Room room)
    : Living(schedule), _social(social), _game(game), _room(room) {
  listen(social.chat->spoken, [this](const ChatLine& line) {
    // Bots' lines come through the same signal but aren't own, so bots don't answer each other. A
    // line for the menu's chat has no seat and is left out too.
    if (line.is_own && line.seat && _social.chat->reaches_others(Chat::ROOM)) answer(line.text, line.channel);
  });
}

// Who

bool BotChatter::may_talk(Seat seat) const {
  const NextMatch& match = _game.next_match;
  const RosterEntry& entry = match.seats[seat];
  return match.plays(seat) && seat != match.local_player_slot_idx && entry.is_bot && entry.is_connected &&
         !entry.abandoned && !entry.kicked_by_host;
}

BotSpeaker BotChatter::speaker(Seat bot, Seat to) const {
  return {
      .personality = _game.next_match.seats[bot].personality,
      .is_ally = team_of(bot) == team_of(to),
      .is_lobby = _room == LOBBY};
}

std::optional<Seat> BotChatter::any_of(const std::vector<Seat>& seats) {
  if (seats.empty()) return {};
  return seats[size_t(_social.random.pick(int(seats.size())))];
}

// A taunt is the rivals', a call for help the team's, as long as there's somebody.
std::optional<Seat> BotChatter::pick_responder(ChatIntent intent, ChatChannel channel) {
  using enum ChatIntent;
  std::vector<Seat> all, allies, rivals;
  for (const Seat seat : ALL_SEATS) {
    if (!may_talk(seat)) continue;
    const bool is_ally = team_of(seat) == team_of(_game.next_match.local_player_slot_idx);
    all.push_back(seat);
    (is_ally ? allies : rivals).push_back(seat);
  }
  const bool is_for_rivals = intent == PROVOCACAO || intent == DESAFIO_X1 || intent == RECLAMACAO_DESCULPA;
  const bool is_for_allies = intent == TATICO || intent == PEDIDO_AJUDA || intent == CLIMA_VENTO;
  // Rivals don't read the team's channel, so without an ally nobody answers there, not even a
  // taunt. On other channels a group with nobody in it falls through to any bot.
  if (channel == ChatChannel::TEAM) return any_of(allies);
  if (is_for_rivals && !rivals.empty()) return any_of(rivals);
  if (is_for_allies && !allies.empty()) return any_of(allies);
  return any_of(all);
}

// What

Task BotChatter::answer(std::string text, ChatChannel channel) {
  const ChatIntent intent = NPCSocialAI::classify_message_intent(text);
  // About 15 in 100 lines of small talk stay unanswered. Any other intent goes straight on to the
  // choice of a bot.
  if (intent == ChatIntent::GERAL && !_social.random.chance(ANSWERS_SMALL_TALK)) co_return;
  const std::optional<Seat> bot = pick_responder(intent, channel);
  if (!bot) co_return;
  const auto reply =
      _social.bots.generate_contextual_reply(text, speaker(*bot, _game.next_match.local_player_slot_idx));
  co_await seconds(_social.random.between(ANSWER.least, ANSWER.most), REAL);
  if (may_talk(*bot))  // the bot may have left meanwhile
    _social.chat->say_for(*bot, reply.text, channel == ChatChannel::TEAM ? channel : reply.channel);
}

void BotChatter::greet(Seat bot) {
  tell_greeting(bot);
}

Task BotChatter::tell_greeting(Seat bot) {
  co_await seconds(_social.random.between(GREETING.least, GREETING.most), REAL);
  if (!may_talk(bot) || _game.next_match.is_online_room_match) co_return;
  _social.chat->say_for(
      bot, _social.bots.generate_lobby_join_greeting(_game.next_match.seats[bot].personality));
}

// The host's bots speak for all players of a room.
void BotChatter::remark(const Event& event) {
  const NextMatch& match = _game.next_match;
  if (match.is_online_room_match && !match.is_local_player_room_host()) return;
  // A lost draw doesn't touch _remarked_at, so the next event may try at once. A chosen bot starts
  // the 12 seconds, even if it finds no words or leaves before it speaks.
  if (now(REAL) - _remarked_at < BETWEEN_REMARKS || !_social.random.chance(REMARKS)) return;
  std::vector<Seat> bots;
  for (const Seat seat : ALL_SEATS)
    if (event.witnesses.has(seat) && seat != event.actor && may_talk(seat)) bots.push_back(seat);
  const std::optional<Seat> bot = any_of(bots);
  if (!bot) return;
  _remarked_at = now(REAL);
  tell_remark(event, *bot);
}

Task BotChatter::tell_remark(Event event, Seat bot) {
  const std::string text = _social.bots.generate_match_event_comment(
      event.type, speaker(bot, event.actor), name_of_victim(event, bot), _remarks);
  if (text.empty()) co_return;
  _remarks.push_back(text);
  co_await seconds(_social.random.between(REMARK.least, REMARK.most), REAL);
  if (may_talk(bot)) _social.chat->tell_all_for(bot, text);
}

std::string BotChatter::name_of_victim(const Event& event, Seat bot) const {
  // An empty name keeps the AVENGER lines out, so a bot that was hit itself doesn't promise to
  // avenge itself.
  if (!event.victim || event.victim == bot) return "";
  const std::string& name = _game.next_match.seats[*event.victim].nickname;
  return is_nobodys_name(name) || name == SOMEBODY ? "" : name;
}
