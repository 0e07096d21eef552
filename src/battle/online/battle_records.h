#pragma once

#include "battle/flow/shot_flow.h"
#include "profile/room.h"

// The messages of an online match, with a writer and a reader for each. Many of them carry the same values of
// a mobile. Values that a message lacks stay as they were, since foreign servers send fewer than ours.

Record written(const ResolvedTankState&);
ResolvedTankState read_state(const Record&, ResolvedTankState before);

Record written(const ShotResolution&);
ShotResolution read_result(const Record&, ShotResolution before);

// The air is the wind and the weather in which a message is sent. Each one of a match carries it.
void write_air(Record&, const MatchField&);
void apply_air(MatchField&, const Record&);

Record written(const Volley&, const ResolvedTankState& shooter);
ShotCommand read_shot(const Record&, const ResolvedTankState& shooter);

std::optional<GameManager::Verdict> read_winner(const Record&);
void write_winner(Record&, std::optional<Team>);
