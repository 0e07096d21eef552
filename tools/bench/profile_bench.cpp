/*
 * Measures the processor work around a player's data: writing a full profile to text, reading it
 * back, filling the seats of a lobby, and taking in a room as the server describes it. Each
 * benchmark prepares its input outside the loop. The two about seats and rooms keep one NextMatch
 * through all iterations, so from the second on they work on what the one before has left.
 */
#include <benchmark/benchmark.h>

#include "profile/profile.h"
#include "profile/room.h"

namespace {

Profile rich() {  // with everything that can be owned, on a phone that five players share
  Profile profile;
  profile.owned_avatar_items.known.set();
  for (const AvatarItemId item : {AvatarItemId("head_crown"), AvatarItemId("back_jetpack")})
    profile.avatar.wear(item);
  // Comes after the avatar is dressed, so that every preset has both items.
  profile.avatar_presets.fill(profile.avatar);
  // The text is made before the list grows, so the four saves don't contain other saves
  // themselves.
  profile.other_saves.resize(4, written(profile).written());
  return profile;
}

void save_on_the_games_own_thread(benchmark::State& state) {
  const Profile profile = rich();
  // Both steps count: the profile becomes a record, and the record becomes text.
  for (auto _ : state) benchmark::DoNotOptimize(written(profile).written());
}
BENCHMARK(save_on_the_games_own_thread)->Unit(benchmark::kMicrosecond);

void load(benchmark::State& state) {
  const std::string text = written(rich()).written();
  // The text is parsed anew each time, so this covers the whole way from text to profile.
  for (auto _ : state) benchmark::DoNotOptimize(read_profile(*Record::read(text)));
}
BENCHMARK(load)->Unit(benchmark::kMicrosecond);

void set_up_eight_seats(benchmark::State& state) {
  NextMatch match;
  Random random(1);
  const Pilot pilot = {.nickname = "Ana", .battle_items = BattleItems::get_default_inventory()};
  // The argument "anew" goes straight in as the last parameter. With 0, the roster of the
  // iteration before is still in the match.
  for (auto _ : state) Rosters::setup_lobby_roster(match, pilot, random, 4, state.range(0));
}
BENCHMARK(set_up_eight_seats)->ArgName("anew")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

void room_update(benchmark::State& state) {
  std::vector<Record> participants;
  for (int seat = 0; seat < SEATS; ++seat)
    participants.push_back(Record()
                               .set("slot_idx", seat)
                               .set("display_name", "Jogadora " + std::to_string(seat))
                               .set("is_bot", seat % 2 == 1)
                               .set("level", 3 + seat)
                               .set("device_id", "device_" + std::to_string(seat))
                               .set("character_id", "sky_diver")
                               .set("avatar_loadout", Cosmetics::write_loadout({})));
  const Record record =
      Record().set("room_id", "room_7").set("team_size", 4).set("participants", participants);
  // Read once ahead of the loop, so that with "reading" at 0 only the merging is measured.
  const RoomSnapshot room = read_room(record);
  NextMatch match;
  for (auto _ : state)
    if (state.range(0))
      benchmark::DoNotOptimize(read_room(record));
    else
      merge_room(match, room, {"device_3", "Ana", "ana@x.com"}, false);
}
BENCHMARK(room_update)->ArgName("reading")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
