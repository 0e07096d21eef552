#pragma once

#include "engine/sounds.h"

// Every effect can be made from waveforms alone, so the game has sound without any file. The same random
// source makes the same samples.

// In battle
Clip synthesize_shoot(Random&), synthesize_explosion(Random&), synthesize_thor(Random&);
Clip synthesize_bungee(Random&), synthesize_teleport(Random&), synthesize_heal(Random&);
Clip generate_pilot_death_sfx(Random&);  // the soul rises

// Cues
Clip synthesize_tick(Random&), synthesize_click(Random&), synthesize_turn_start(Random&);
Clip synthesize_victory(Random&);
Clip synthesize_wind_change(Random&);  // from left to right
Clip synthesize_thor_reposition(Random&);
Clip synthesize_weather_solar_wind(Random&), synthesize_weather_mirror(Random&);
Clip synthesize_weather_double_death(Random&);

Clip synthesize_battle_bgm(Random&);  // a loop of eight seconds, for maps without a track
