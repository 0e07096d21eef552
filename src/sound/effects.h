#pragma once

#include "sound/synthesisers.h"

// All short sounds: where each lies, who makes it when it doesn't, and how it's played.
enum class Effect : uint8_t {
  SHOOT,
  EXPLOSION,
  THOR,
  TICK,
  HEAL,
  TELEPORT,
  CLICK,
  TURN_START,
  BUNGEE,
  VICTORY,
  WIND_CHANGE,
  PILOT_DEATH,
  THOR_REPOSITION,
  SOLAR_WIND,
  MIRROR,
  DOUBLE_DEATH,
  BATTLE_BGM,
  KILL_1,  // the announcer's voice, by kills of one shot
  KILL_2,
  KILL_3,
  KILL_4,
};
inline constexpr int EFFECT_COUNT = int(Effect::KILL_4) + 1;

struct EffectSource {
  const char* file = nullptr;             // below src/assets/audio; null: always synthesised
  Clip (*synthesise)(Random&) = nullptr;  // null: recorded
  double base_db = 0;
  double pitch_spread = 0;  // it's played up to so much higher or lower, never quite the same
};
const EffectSource& source_of(Effect);
std::string path_of(Effect);

// Its file, or else what the synthesiser makes; null if there's neither.
std::shared_ptr<const Clip> load_or_create_sfx(const Files& resources, Effect, uint64_t seed);
