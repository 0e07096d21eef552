#pragma once

#include "battle/flow/shot_flow.h"
#include "profile/room.h"

// What an online match says and hears, a reader and a writer for each. Many messages carry the same values of
// a mobile. What a message lacks stays as it was, so a server may know less than ours.

Record written(const ResolvedTankState&);
ResolvedTankState read_state(const Record&, ResolvedTankState as_it_was);

Record written(const ShotResolution&);
ShotResolution read_result(const Record&, ShotResolution as_it_was);

// The air in which something is said: wind and weather.
void write_air(Record&, const MatchField&);
void take_air(MatchField&, const Record&);

Record written(const Volley&, const ResolvedTankState& shooter);
ShotCommand read_shot(const Record&, const ResolvedTankState& shooter);

std::optional<GameManager::Verdict> read_winner(const Record&);
void write_winner(Record&, std::optional<Team>);
