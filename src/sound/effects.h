#pragma once

#include <atomic>
#include <mutex>

#include "sound/synthesisers.h"

// All short sounds: where the file of each lies, what synthesises it without one, and how it's played.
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

// The clips of all effects. Each is read, or else synthesised, by the first thread that wants it; others that
// want it meanwhile wait for this clip alone.
class EffectClips {
 public:
  EffectClips(const Files& resources, uint64_t seed) : _resources(resources), _seed(seed) {}
  std::shared_ptr<const Clip> get(Effect);  // null: it isn't there, and is looked for again next time
  void close();                             // returns when no thread reads the resources any more

 private:
  struct Place {
    std::mutex mutex;
    std::shared_ptr<const Clip> clip;
  };
  std::shared_ptr<const Clip> load_or_create_sfx(Effect) const;

  const Files& _resources;
  const uint64_t _seed;
  std::array<Place, EFFECT_COUNT> _places;
  std::atomic<bool> _closed = false;
};
