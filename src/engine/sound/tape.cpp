/*
 * Gives sounds one form to read from, a tape addressed by frame number, and turns clips into WAV
 * bytes. An encoded file stays in memory, where libsndfile fetches its bytes through callbacks;
 * its tape decodes at each read and remembers where the decoder stands, so that reads in a row
 * need no jump. A clip's tape only copies samples. Clip::read joins the two: it opens the bytes as
 * a tape and decodes all of it into a clip.
 */
#include "engine/sound/tape.h"

#include <sndfile.h>

#include <cstring>

namespace engine::inside {

namespace {

constexpr long LONGEST = 48'000 * 60 * 20;  // frames; a file that claims more than 20 minutes is broken

constexpr long RUN_IN = 8192;  // frames after a jump, until a decoder is in step again

// Lets the decoder read a file that lies in memory.
struct Memory {
  std::string bytes;
  sf_count_t at = 0;

  static Memory& of(void* it) { return *static_cast<Memory*>(it); }
  static sf_count_t size(void* it) { return sf_count_t(of(it).bytes.size()); }
  static sf_count_t tell(void* it) { return of(it).at; }
  static sf_count_t write(const void*, sf_count_t, void*) { return 0; }
  static sf_count_t seek(sf_count_t by, int from, void* it) {
    const sf_count_t base = from == SEEK_SET ? 0 : from == SEEK_CUR ? of(it).at : size(it);
    // Kept between 0 and the size, so that read() never comes to a negative count.
    return of(it).at = std::clamp<sf_count_t>(base + by, 0, size(it));
  }
  static sf_count_t read(void* into, sf_count_t count, void* it) {
    count = std::min(count, size(it) - of(it).at);
    std::memcpy(into, of(it).bytes.data() + of(it).at, size_t(count));
    of(it).at += count;
    return count;
  }
};

class FileTape : public Tape {
 public:
  // `frames` is set only once all checks have passed. Otherwise it stays 0, by which
  // tape_of_file() knows an unreadable file. The decoder holds a pointer to _memory, so a tape
  // must stay where it was made.
  explicit FileTape(std::string bytes) : _memory{std::move(bytes)} {
    SF_VIRTUAL_IO io = {Memory::size, Memory::seek, Memory::read, Memory::write, Memory::tell};
    SF_INFO info = {};
    _file = sf_open_virtual(&io, SFM_READ, &info, &_memory);
    if (!_file || info.channels < 1 || info.channels > 2 || info.samplerate < 1000 ||
        info.samplerate > 200'000 || info.frames < 1 || info.frames > LONGEST)
      return;
    channels = info.channels;
    rate = info.samplerate;
    frames = long(info.frames);
  }
  ~FileTape() override {
    if (_file) sf_close(_file);
  }

  void read(long from, std::span<float> into) override {
    if (from != _at) jump(from);
    const long wanted = long(into.size()) / channels;
    // Counts frames, not samples, hence the factor of `channels` below. An error counts as nothing
    // read, and the rest becomes silence.
    const long got = std::max(0l, long(sf_readf_float(_file, into.data(), wanted)));
    std::ranges::fill(into.subspan(size_t(got * channels)), 0.f);
    // The comparison is negated so that it catches NaN too, which fails every comparison.
    for (float& sample : into)
      if (!(std::abs(sample) <= 4)) sample = 0;  // a damaged file may hold anything
    _at = from + got;
  }

 private:
  // Decodes the frames before the target and drops them. A jump to 10,000 seeks 1,808 and throws
  // 8,192 away; one to 5,000 starts at 0.
  void jump(long to) {
    const long begin = std::max(0l, to - RUN_IN);
    sf_seek(_file, begin, SEEK_SET);
    std::vector<float> unheard(size_t((to - begin) * channels));
    sf_readf_float(_file, unheard.data(), to - begin);
  }

  Memory _memory;
  SNDFILE* _file = nullptr;
  long _at = 0;
};

class ClipTape : public Tape {
 public:
  explicit ClipTape(std::shared_ptr<const Clip> clip) : _clip(std::move(clip)) {
    channels = std::max(1, _clip->channels);
    rate = std::max(1, _clip->rate);
    // Division drops an incomplete last frame: 7 samples in stereo are 3 frames.
    frames = long(_clip->samples.size()) / channels;
  }
  void read(long from, std::span<float> into) override {
    const std::span<const float> all = _clip->samples;
    // A start beyond the end leaves an empty rest, and so nothing but silence.
    const auto rest = all.subspan(std::min(all.size(), size_t(from * channels)));
    const size_t count = std::min(rest.size(), into.size());
    std::ranges::copy(rest.first(count), into.begin());
    std::ranges::fill(into.subspan(count), 0.f);
  }

 private:
  const std::shared_ptr<const Clip> _clip;
};

}  // namespace

std::unique_ptr<Tape> tape_of(std::shared_ptr<const Clip> clip) {
  return std::make_unique<ClipTape>(std::move(clip));
}

std::unique_ptr<Tape> tape_of_file(std::string bytes) {
  auto tape = std::make_unique<FileTape>(std::move(bytes));
  if (tape->frames == 0) return nullptr;
  return tape;
}

std::shared_ptr<const Clip> clip_of(Tape& tape) {
  const auto clip = std::make_shared<Clip>();
  clip->channels = tape.channels;
  clip->rate = tape.rate;
  clip->samples.resize(size_t(tape.frames * tape.channels));
  tape.read(0, clip->samples);
  return clip;
}

}  // namespace engine::inside

namespace engine {

std::shared_ptr<const Clip> Clip::read(std::string file) {
  const auto tape = inside::tape_of_file(std::move(file));
  return tape ? inside::clip_of(*tape) : nullptr;
}

std::string Clip::wav() const {
  std::string file;
  // Lowest byte first, as WAV wants it: 48,000 in 4 bytes is 80 BB 00 00.
  const auto put = [&file](int64_t value, int bytes) {
    for (int i = 0; i < bytes; ++i) file += char(value >> 8 * i);
  };
  const int64_t size = int64_t(samples.size()) * 2;
  file += "RIFF";
  // What follows this field without the samples: 4 bytes of WAVE, 24 of the format and 8 that head
  // the data.
  put(36 + size, 4);
  file += "WAVEfmt ";
  put(16, 4);
  put(1, 2);  // plain numbers
  put(channels, 2);
  put(rate, 4);
  put(rate * channels * 2, 4);
  put(channels * 2, 2);
  put(16, 2);
  file += "data";
  put(size, 4);
  // The upper end lies one step below 1, since 32,768 would turn into -32,768 in 16 bits.
  for (const float sample : samples) put(std::lround(std::clamp(sample, -1.f, 32767 / 32768.f) * 32768), 2);
  return file;
}

}  // namespace engine
