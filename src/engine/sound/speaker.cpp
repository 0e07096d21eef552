#include "engine/sound/speaker.h"

#include <SDL.h>

#include <atomic>
#include <thread>
#include <unordered_set>

#include "engine/core/files.h"
#include "engine/core/system/system.h"
#include "engine/sound/mixer.h"

namespace engine {

namespace {

constexpr int RATE = 48'000, BLOCK = 512;  // frames; some 11 ms
constexpr size_t LARGEST_FILE = 64 << 20;  // bytes
constexpr long STREAMED = RATE * 10;       // frames; longer ones are decoded while they play
constexpr Seconds UNHEARD = 0.25;          // a loudspeaker that asks for nothing so long has gone

class Speaker : public Sounds {
 public:
  Speaker(const Files& resources, std::function<Seconds()> clock, bool silent)
      : _resources(resources), _clock(std::move(clock)), _mixer(RATE), _last(_clock()), _silent(silent) {}
  ~Speaker() override {
    if (!_opening.joinable()) return;
    _opening.join();
    if (_device) SDL_CloseAudioDevice(_device);
    SDL_AudioQuit();
  }

  Voice play(const std::string& path, Volume volume) override { return begin(tape(path), volume); }
  Voice play(std::shared_ptr<const Clip> clip, Volume volume) override {
    return begin(clip ? inside::tape_of(std::move(clip)) : nullptr, volume);
  }
  void change(Voice voice, Volume volume) override { _mixer.change(voice, volume); }
  void stop(Voice voice) override { _mixer.stop(voice); }
  void mute(bool mute) override { _mixer.mute(mute); }
  bool playing(Voice voice) const override {
    pass_time();
    return _mixer.playing(voice);
  }
  Seconds length(Voice voice) const override {
    pass_time();
    return _mixer.length(voice);
  }

 private:
  void open() {
    // Only this may be called beside a window that is being opened. SDL_InitSubSystem counts for all threads.
    if (SDL_AudioInit(nullptr) != 0) return log_line("No sound: " + std::string(SDL_GetError()));
    SDL_AudioSpec wanted = {};
    wanted.freq = RATE;
    wanted.format = AUDIO_F32SYS;
    wanted.channels = 2;
    wanted.samples = BLOCK;
    wanted.userdata = this;
    wanted.callback = [](void* it, Uint8* bytes, int count) {
      Speaker& speaker = *static_cast<Speaker*>(it);
      speaker._mixer.render({reinterpret_cast<float*>(bytes), size_t(count) / sizeof(float)});
      speaker._heard = speaker._clock();
    };
    _device = SDL_OpenAudioDevice(nullptr, 0, &wanted, nullptr, 0);
    if (_device) return SDL_PauseAudioDevice(_device, 0);
    log_line("No sound: " + std::string(SDL_GetError()));
  }

  // The first sound opens the loudspeaker. That may take long, so nobody waits for it.
  Voice begin(std::unique_ptr<inside::Tape> tape, Volume volume) {
    if (!_silent && !_opening.joinable()) _opening = std::thread([this] { open(); });
    pass_time();
    return _mixer.play(std::move(tape), volume);
  }

  // Whenever no loudspeaker moves the sounds on, the clock does.
  void pass_time() const {
    const Seconds now = _clock(), since = std::max(_last, _heard.load());
    if (_device && now - since < UNHEARD) return;
    _mixer.pass(now - since);
    _last = now;
  }

  std::unique_ptr<inside::Tape> tape(const std::string& path) {
    const auto known = _clips.find(path);
    if (known != _clips.end()) return inside::tape_of(known->second);
    if (_missing.contains(path)) return nullptr;
    std::string file;
    if (_resources.read(path, file) != READ || file.size() > LARGEST_FILE) return missing(path);
    auto tape = inside::tape_of_file(std::move(file));
    if (!tape) return missing(path);
    if (tape->frames > STREAMED) return tape;
    const auto clip = inside::clip_of(*tape);
    _clips[path] = clip;
    return inside::tape_of(clip);
  }

  std::unique_ptr<inside::Tape> missing(const std::string& path) {
    _missing.insert(path);
    log_line("The sound " + path + " is missing or unreadable.");
    return nullptr;
  }

  const Files& _resources;
  const std::function<Seconds()> _clock;
  mutable inside::Mixer _mixer;
  mutable Seconds _last;            // until when the clock has moved the sounds on
  std::atomic<Seconds> _heard = 0;  // when the loudspeaker last asked for more
  std::atomic<SDL_AudioDeviceID> _device = 0;
  const bool _silent;
  std::thread _opening;
  std::unordered_map<std::string, std::shared_ptr<const Clip>> _clips;  // short ones are decoded once
  std::unordered_set<std::string> _missing;
};

}  // namespace

std::unique_ptr<Sounds> make_sounds(const Files& resources) {
  return std::make_unique<Speaker>(resources, system::stopwatch, false);
}

std::unique_ptr<Sounds> make_silent_sounds(const Files& resources, std::function<Seconds()> clock) {
  return std::make_unique<Speaker>(resources, std::move(clock), true);
}

}  // namespace engine
