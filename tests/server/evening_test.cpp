#include <gtest/gtest.h>

#include "server/full_room.h"

namespace {

constexpr int PEOPLE = 24, GHOSTS = 40, HOMES = 5;    // the latter: of the ghosts
constexpr int ATTACK = 60, COUNTED = 120, END = 600;  // seconds: until they come, and from when matches count

// Somebody in an evening of duels. What he does each second is what a phone would say.
struct Somebody {
  Player player;
  std::string room = {};
  std::shared_ptr<FullRoom::Line> line = {};
  int seat = 0, turns = 0;
  int since = 0, pause = 0;  // when he has done something, and how long it's until he does the next thing
  const Somebody* rival = nullptr;  // in his match
  bool is_over = false;

  bool is_gone() const { return !line || line->closed_with; }
};

struct Evening {
  Schedule schedule;
  Random random{1};
  Own<Rooms> rooms{schedule, random};
  std::list<Somebody> people, ghosts;
  int now = 0, matches = 0;
  std::set<std::string> have_played;

  explicit Evening(const std::string& way) {
    for (int i = 0; i < PEOPLE; ++i)
      people.push_back({{"p" + std::to_string(i), "P", "home " + std::to_string(i)}});
    for (int i = 0; i < GHOSTS; ++i)
      ghosts.push_back({{"g" + std::to_string(i), "G", "far " + std::to_string(i % HOMES)}});
    for (; now < END; ++now) {
      schedule.advance(1);
      for (Somebody& it : people) live(it);
      if (now >= ATTACK && !way.empty())
        for (Somebody& it : ghosts) haunt(it, way);
    }
  }

  void say(Somebody& it, const char* event, Record record = {}) {
    const double stamp = 1000.0 * now + it.turns;
    rooms->said(
        it.line, record.set("event", event).set("is_ready", true).set("timestamp_ms", stamp).written());
  }
  bool enter(Somebody& it, Route way, const Record& wish) {
    const Record answer = rooms->answer(way, "", wish, it.player, "1.0").record;
    if (!answer.has("room_id") || (answer.text("room_id") == it.room && !it.is_gone())) return false;
    it = {.player = it.player, .room = answer.text("room_id"), .since = now};
    it.seat = int(answer.number("assigned_slot_idx", 0, 0, SEATS));
    come(it);
    return true;
  }
  void come(Somebody& it) {
    it.line = std::make_shared<FullRoom::Line>();
    rooms->came(it.line, it.player, it.room);
  }
  void leave(Somebody& it) {
    rooms->answer(Route::LEAVE_ROOM, it.room, {}, it.player, "1.0");
    it.line = nullptr;
    it.since = now, it.pause = 2 + random.pick(20);
  }
  const Somebody* other(const Somebody& it) const {
    for (const auto* all : {&people, &ghosts})
      for (const Somebody& other : *all)
        if (&other != &it && !other.is_gone() && other.room == it.room) return &other;
    return nullptr;
  }
  void hear(Somebody& it) {
    for (const std::string& frame : it.line->frames) {
      if (frame.find("\"match_started\"") != frame.npos) it.rival = other(it), it.since = now;
      it.is_over |= frame.find("\"match_over\"") != frame.npos;
    }
    it.line->frames.clear();
  }

  bool play(Somebody& it) {
    if (int(it.line->turn) != it.seat || now - it.since < it.pause) return false;
    Record his = Record().set("slot_idx", it.seat).set("delay", 900).set("alive", true);
    say(it, "shot_fired", his);
    his.set("players", std::vector<Record>{his});
    if (++it.turns >= 4) his.set("winner_team", it.seat ? "Inimigos" : "Aliados");
    say(it, "shot_resolution", his);
    it.since = now;
    return true;
  }

  // He gets ready after a moment, begins when he can, and goes when nothing happens for long.
  void live(Somebody& it) {
    const int waited = now - it.since;
    if (it.is_gone()) return waited < it.pause ? void() : (void)enter(it, Route::MATCHMAKE, {});
    hear(it);
    if (it.is_over) {
      const bool is_fair = it.turns >= 3 && it.rival->player.id[0] == 'p';
      if (is_fair && now >= COUNTED) ++matches, have_played.insert(it.player.id);
      return leave(it);
    }
    if (it.rival) {
      if (play(it)) it.pause = 5 + random.pick(8);
    } else if (!other(it)) {
      if (waited == 19) it.since = now, enter(it, Route::MATCHMAKE, {});
    } else if (waited > 40) {
      leave(it);
    } else if (waited % 4 == 3) {
      say(it, "loadout_update"), say(it, "start_match");
    }
  }

  // He takes the seat beside somebody who waits alone, and keeps him from playing. Or he lets others come to
  // a room of his own, where he never begins.
  void haunt(Somebody& it, const std::string& way) {
    if (way == "hosts") {
      if (it.is_gone()) enter(it, Route::MATCHMAKE, Record().set("force_new", true));
      return;
    }
    if (it.is_gone()) {
      for (const Somebody& victim : people)
        if (!victim.is_gone() && !victim.rival && !other(victim))
          return (void)enter(it, Route::JOIN_ROOM, Record().set("room_target", victim.room));
      return;
    }
    hear(it);
    if (it.is_over || !other(it)) return leave(it);
    if (it.rival && way == "lingers") return it.pause = 35, (void)play(it);
    if (way == "blinks" && now % 3) return;
    if (way == "blinks") come(it);
    if (way != "idles") say(it, "loadout_update");
    if (way == "blinks") rooms->left(it.line);
  }
};

// Whatever a few homes do, they leave others to play with.
TEST(Evenings, belong_to_others_than_those_who_spoil_them) {
  const Evening peace("");
  for (const char* way : {"idles", "blinks", "sleeps", "lingers", "hosts"}) {
    const Evening spoilt(way);
    EXPECT_GT(spoilt.matches, 0.45 * peace.matches) << way << " " << peace.matches;
    EXPECT_GT(spoilt.have_played.size(), 0.9 * PEOPLE) << way;
  }
}

}  // namespace
