/*
 * Keeps the list of open rooms and runs the one request that leads into a room. refresh() fetches
 * the list and makes cards of it; join() and create() check the input and share enter(), which
 * raises entered or shows the refusal. The status line is shared, and while a room is being
 * entered the list's messages stay out of it.
 */
#include "menu/room_entry.h"

#include "social/word_filter.h"

constexpr int MOST_CARDS = 200;

RoomEntry::RoomEntry(const OnlineServices& services, MapLoader& maps)
    : Living(services.stage), _services(services), _maps(maps) {}

void RoomEntry::say(Tone tone, std::string text) {
  _tone = tone;
  _status = std::move(text);
}

void RoomEntry::open() {
  form.team_size = 1;
  refresh();
}

void RoomEntry::refresh() {
  if (!is_entering()) say(Tone::MIND_THIS, "⏳ Consultando salas abertas na VPS...");
  _asking = ask_for_rooms();
}

Task RoomEntry::ask_for_rooms() {
  const RoomList list = co_await _services.room.list_open_rooms();
  _has_heard = true;
  _rooms.clear();
  int count = 0;
  for (const ListedRoom& room : list.rooms) {
    if (_services.social.blocks->is_blocked(room.host_nickname, room.host_device_id)) continue;
    // Counting goes on beyond the cards: with 230 rooms that aren't blocked, 200 are kept and the
    // status says 230.
    if (++count <= MOST_CARDS) _rooms.push_back(std::make_shared<const RoomCard>(card_of(room, _maps)));
  }
  if (is_entering()) co_return;  // which is more important
  if (!list.refusal.empty()) co_return say(Tone::FAILED, "⚠️ " + list.refusal);
  say(Tone::DONE, count == 1 ? "1 SALA ONLINE" : format_text("{} SALAS ONLINE", count));
}

void RoomEntry::join(const std::string& target, const std::string& pin) {
  if (is_entering()) return;
  const std::string room = trimmed(target);
  if (room.empty()) return say(Tone::MIND_THIS, "⚠️ Informe o número da sala (Ex: #001 ou 5).");
  say(Tone::MIND_THIS, format_text("⏳ Entrando na sala {}...", room));
  _entering = enter(
      {.kind = RoomWish::BY_NUMBER, .target = room, .pin = trimmed(pin)}, "Não foi possível entrar na sala.");
}

void RoomEntry::create() {
  if (is_entering()) return;
  std::string name = trimmed(form.name.text);
  if (contains_profanity(name))
    return say(Tone::FAILED, "🚫 Nome da sala não permitido: contém palavras ofensivas ou inadequadas.");
  // The name is trimmed again below, because taking the brackets from "[ Duelo ]" leaves spaces at
  // its ends.
  std::erase_if(name, [](char letter) { return letter == '[' || letter == ']'; });
  const int size = form.team_size;
  say(Tone::MIND_THIS, format_text("⏳ Criando sala {}v{} ({}) na VPS...", size, size, name_of(form.rules)));
  _entering = enter(
      {.kind = RoomWish::NEW_ROOM,
       .name = trimmed(name),
       .pin = trimmed(form.pin.text),
       .team_size = size,
       .rules = form.rules},
      "Falha ao criar sala na VPS.");
}

// The wish comes by value: join() and create() return while the request still runs, and a
// reference to their temporary would dangle.
Task RoomEntry::enter(RoomWish wish, std::string default_refusal) {
  const RoomAnswer answer = co_await _services.room.enter(wish);
  if (answer.entered) co_return entered(answer.is_playing);
  say(Tone::FAILED, "❌ " + (answer.refusal.empty() ? default_refusal : answer.refusal));
}
