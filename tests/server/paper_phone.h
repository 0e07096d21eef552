#pragma once

#include "server/full_room.h"
#include "server/paper_match.h"

// A phone that plays from paper: it sends the events of each seat that it decides for, and notes in which
// order all events come back.
struct PaperPhone {
  FullRoom& room;
  const PaperMatch& paper;
  const Seat me;
  MatchRow row = new_row();
  bool is_open = true;
  SeatSet missing, awaited;
  Seat host{0}, active{0};
  int turn = 0;
  size_t told = 0;        // how many of this turn's events
  bool is_whole = false;  // it has been there since this turn began
  bool is_over = false;
  std::string winner = {};
  std::map<int, std::vector<std::string>> notes = {};  // by turn
  std::map<int, std::vector<std::string>> whole = {};  // only of turns that it has heard from begin to end

  MatchRow new_row() {
    return MatchRow(FullRoom::player(me).id, [this](const MatchEvent& event) {
      if (is_open) room.say(me, event);
    });
  }
  void note(RoomEvent event) { notes[turn].push_back(row_of(event).name); }

  void hear(const RoomNews& news) {
    if (row_of(news.event).waits) return row.hear(match_event(news));
    const Record& record = news.record;
    const Seat seat{uint8_t(record.number("slot_idx", 0, 0, SEATS - 1))};
    if (record.has("room"))
      host = Seat(uint8_t(record.record("room").number("host_slot_idx", 0, 0, SEATS - 1)));
    if (news.event == RoomEvent::PLAYER_DISCONNECTED) missing.add(seat);
    if (news.event == RoomEvent::PLAYER_DISCONNECTED && record.flag("paused_match", false)) awaited.add(seat);
    if (news.event == RoomEvent::PLAYER_RECONNECTED) missing.remove(seat), awaited.remove(seat);
  }
  void take(const MatchEvent& event) {
    if (event.event == RoomEvent::MATCH_SNAPSHOT) return (void)(is_whole = false);
    if (event.event == RoomEvent::MATCH_OVER) winner = event.payload.text("winner_team"), is_over = true;
    if (event.event == RoomEvent::TURN_CHANGED || is_over) {
      if (is_whole) whole[turn] = notes[turn];
      turn = event.turn_number;
      active = Seat(uint8_t(event.payload.number("next_slot_idx", 0, 0, SEATS - 1)));
      told = 0;
      is_whole = true;
      notes[turn].clear();
    } else {
      ++told;
    }
    note(event.event);
  }
  bool decides() const {
    const bool is_somebody = std::ranges::count(room.people(), active);
    const bool is_here = !missing.has(active) || awaited.has(active);
    return active == me || (host == me && !(is_somebody && is_here));
  }
  void step() {
    if (!is_open || is_over) return;
    for (const RoomNews& news : room.heard(me)) hear(news);
    while (const auto event = row.next_event()) take(*event);
    if (is_over || turn == 0 || !decides()) return;
    const auto& events = paper.turns[size_t(turn - 1)].said;
    if (told >= events.size()) return;  // the result is on its way
    const auto& [event, record] = events[told++];
    if (event != RoomEvent::SHOT_RESOLUTION) note(event);
    row.say(event, record, turn * 1000);
  }
  void disconnect() { room.disconnect(me), is_open = false; }
  void reconnect(bool was_killed) {
    if (was_killed) row = new_row(), turn = 0, is_whole = false;
    missing = awaited = {};
    is_open = true;
    row.come_back();
    room.connect(me);
  }
};
