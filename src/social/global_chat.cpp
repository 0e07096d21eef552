/*
 * Shows the chat in the menu and keeps its connection up. keep_joined() runs as a task from the
 * moment of entering or signing in: it waits until the room link is free, asks to join the chat,
 * and begins again. picture() sets a title row above the shared panel and lets silence() explain
 * an empty one. The two sides share _has_tried, which holds back any word about the connection
 * until one try has been answered.
 */
#include "social/global_chat.h"

#include "kit/buttons.h"
#include "kit/notices.h"

constexpr Seconds BETWEEN_TRIES = 2, LONGEST_PAUSE = 60;

GlobalChat::GlobalChat(const OnlineServices& services)
    : _services(services), _panel(services.social, TacticalChatPanel::GLOBAL) {
  const auto sync_blocks = [this] { _services.social.blocks->sync_from_server(); };
  listen(services.account.signed_in, [this, sync_blocks] {
    _joining = keep_joined();
    sync_blocks();
  });
  // If he signed in before this widget existed, the signal has already gone by. Joining is then
  // left to entered().
  if (services.account.is_signed_in()) sync_blocks();
}

// There's only one connection to rooms and chats. The chat takes it whenever the menu doesn't need it.
Task GlobalChat::keep_joined() {
  // Failures in a row wait 2, 4, 8, 16, 32 and then 60 seconds. After a success the loop is back
  // at is_free(), and takes the link again once it's given up.
  for (Seconds pause = BETWEEN_TRIES;; pause = std::min(2 * pause, LONGEST_PAUSE)) {
    do co_await next_frame(REAL);
    while (!_services.room.is_free());
    const RoomAnswer answer = co_await _services.room.enter({.kind = RoomWish::CHAT});
    _has_tried = true;
    if (answer.entered)
      pause = BETWEEN_TRIES;
    else
      co_await seconds(pause, REAL);
  }
}

Part GlobalChat::picture() {
  constexpr double HEAD = 42, DRAFT = 52;
  return part(
      Panel{HEAD},
      {.lay = COLUMN, .inside = {7, 7, 7, 12}},
      part(
          {.least = {0, HEAD}, .lay = ROW, .gap = 6, .inside = {10, 0, 6, 0}},
          part(yielding(caption_from_left("CHAT GLOBAL", 19)), {.least = {1, 0}, .share = 1}),
          part(
              {.least = {0, 48}, .down = CENTRE},
              on_tap([this] { moderation_asked(); }),
              tip("Denunciar ou Bloquear Jogador no Chat Global"),
              part(
                  Slab{RED, 9, 3},
                  {.least = {0, 34}, .down = CENTRE, .lay = ROW, .gap = 5, .inside = {8, 1, 9, 4}},
                  part(Icon{Icon::SHIELD, WHITE}, {.least = 18}),
                  caption("Moderar", 15)))),
      part({.share = 1, .inside = {6, 10, 6, 2}}, _panel, part({.inside = {0, 0, 0, DRAFT}}, silence())));
}

// Why there's nothing to read.
Part GlobalChat::silence() const {
  constexpr double WIDEST = 200;
  const Chat& chat = *_services.social.chat;
  const bool is_joined = chat.reaches_others(Chat::GLOBAL);  // perhaps still, since the last menu
  if ((!_has_tried && !is_joined) || !chat.lines(Chat::GLOBAL).empty()) return {};
  return empty_list(
      Icon::CHAT,
      is_joined ? "Ninguém falou ainda. Mande um salve!" : "Sem conexão com o chat no momento.",
      WIDEST);
}
