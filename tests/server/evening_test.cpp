#include <gtest/gtest.h>

#include "server/full_room.h"

namespace {

constexpr int PLAYERS = 24;
constexpr int SPOILERS = 40, SPOILERS_HOMES = 5;                  // their accounts, and their addresses
constexpr int SPOILERS_COME = 60, COUNTED_FROM = 120, END = 600;  // seconds

// An account that plays duels, or spoils them. Each second, it says to the server what a phone would.
struct Visitor {
  Player player;
  std::string room = {};
  std::shared_ptr<FullRoom::Line> line = {};
  int seat = 0, turns = 0;
  int since = 0, pause = 0;        // when he last did something, and how long he waits until the next thing
  const Visitor* rival = nullptr;  // in his match; null: it hasn't begun
  bool is_over = false;            // that match

  bool is_gone() const { return !line || line->closed_with; }
};

struct Evening {
  Schedule schedule;
  Random random{1};
  Own<Rooms> rooms{schedule, random};
  std::list<Visitor> players, spoilers;
  int now = 0, matches = 0;
  std::set<std::string> have_played;

  explicit Evening(const std::string& way) {  // of spoilers; empty: they stay at home
    for (int i = 0; i < PLAYERS; ++i)
      players.push_back({{"p" + std::to_string(i), "P", "home " + std::to_string(i)}});
    for (int i = 0; i < SPOILERS; ++i)
      spoilers.push_back({{"s" + std::to_string(i), "S", "far " + std::to_string(i % SPOILERS_HOMES)}});
    for (; now < END; ++now) {
      schedule.advance(1);
      for (Visitor& it : players) play_duels(it);
      if (now >= SPOILERS_COME && !way.empty())
        for (Visitor& it : spoilers) spoil_duels(it, way);
    }
  }

  void say(Visitor& it, const char* event, Record record = {}) {
    const double stamp = 1000.0 * now + it.turns;
    rooms->said(
        it.line, record.set("event", event).set("is_ready", true).set("timestamp_ms", stamp).written());
  }
  bool enter(Visitor& it, Route way, const Record& wish) {
    const Record answer = rooms->answer(way, "", wish, it.player, "1.0").record;
    if (!answer.has("room_id") || (answer.text("room_id") == it.room && !it.is_gone())) return false;
    it = {.player = it.player, .room = answer.text("room_id"), .since = now};
    it.seat = int(answer.number("assigned_slot_idx", 0, 0, SEATS));
    connect(it);
    return true;
  }
  void connect(Visitor& it) {
    it.line = std::make_shared<FullRoom::Line>();
    rooms->came(it.line, it.player, it.room);
  }
  void leave(Visitor& it) {
    rooms->answer(Route::LEAVE_ROOM, it.room, {}, it.player, "1.0");
    it.line = nullptr;
    it.since = now, it.pause = 2 + random.pick(20);
  }
  const Visitor* other_in_room(const Visitor& it) const {
    for (const auto* all : {&players, &spoilers})
      for (const Visitor& other : *all)
        if (&other != &it && !other.is_gone() && other.room == it.room) return &other;
    return nullptr;
  }
  void hear(Visitor& it) {
    for (const std::string& frame : it.line->frames) {
      if (frame.find("\"match_started\"") != frame.npos) it.rival = other_in_room(it), it.since = now;
      it.is_over |= frame.find("\"match_over\"") != frame.npos;
    }
    it.line->frames.clear();
  }

  bool take_turn(Visitor& it) {  // if it's his, and he has waited long enough
    if (int(it.line->turn) != it.seat || now - it.since < it.pause) return false;
    Record shot = Record().set("slot_idx", it.seat).set("delay", 900).set("alive", true);
    say(it, "shot_fired", shot);
    shot.set("players", std::vector<Record>{shot});
    if (++it.turns >= 4) shot.set("winner_team", it.seat ? "Inimigos" : "Aliados");
    say(it, "shot_resolution", shot);
    it.since = now;
    return true;
  }

  // He gets ready after a moment, begins when he can, and goes when nothing happens for long.
  void play_duels(Visitor& it) {
    const int waited = now - it.since;
    if (it.is_gone()) return waited < it.pause ? void() : (void)enter(it, Route::MATCHMAKE, {});
    hear(it);
    if (it.is_over) {
      const bool is_fair = it.turns >= 3 && it.rival->player.id[0] == 'p';
      if (is_fair && now >= COUNTED_FROM) ++matches, have_played.insert(it.player.id);
      return leave(it);
    }
    if (it.rival) {
      if (take_turn(it)) it.pause = 5 + random.pick(8);
    } else if (!other_in_room(it)) {
      if (waited == 19) it.since = now, enter(it, Route::MATCHMAKE, {});
    } else if (waited > 40) {
      leave(it);
    } else if (waited % 4 == 3) {
      say(it, "loadout_update"), say(it, "start_match");
    }
  }

  // Who "hosts" lets others come to a room of his own, and never begins. All other spoilers sit down beside a
  // player who waits alone. There, who "idles" never gets ready, who "sleeps" begins and doesn't play, who
  // "lingers" takes 35 seconds for each turn, and the connection of who "blinks" comes and goes.
  void spoil_duels(Visitor& it, const std::string& way) {
    if (way == "hosts") {
      if (it.is_gone()) enter(it, Route::MATCHMAKE, Record().set("force_new", true));
      return;
    }
    if (it.is_gone()) {
      for (const Visitor& victim : players)
        if (!victim.is_gone() && !victim.rival && !other_in_room(victim))
          return (void)enter(it, Route::JOIN_ROOM, Record().set("room_target", victim.room));
      return;
    }
    hear(it);
    if (it.is_over || !other_in_room(it)) return leave(it);
    if (it.rival && way == "lingers") return it.pause = 35, (void)take_turn(it);
    if (way == "blinks" && now % 3) return;
    if (way == "blinks") connect(it);
    if (way != "idles") say(it, "loadout_update");
    if (way == "blinks") rooms->left(it.line);
  }
};

TEST(Evenings, bring_most_players_matches_whatever_spoilers_do) {
  const Evening peace("");
  for (const char* way : {"idles", "blinks", "sleeps", "lingers", "hosts"}) {
    const Evening spoilt(way);
    EXPECT_GT(spoilt.matches, 0.45 * peace.matches) << way << " " << peace.matches;
    EXPECT_GT(spoilt.have_played.size(), 0.9 * PLAYERS) << way;
  }
}

}  // namespace
