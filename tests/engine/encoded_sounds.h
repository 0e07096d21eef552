/*
 * Encodes a tone with libsndfile into a string instead of a file on disk, through callbacks that
 * keep a position in it. Returns an empty string if the library can't write the format.
 */
#pragma once

#include <sndfile.h>

#include <cmath>
#include <string>
#include <vector>

// Half a second of a tone as a small file of any kind that the game reads.
inline std::string encoded(int format) {
  std::string file;
  struct Writing {
    std::string& file;
    sf_count_t at = 0;
  } writing{file};
  SF_VIRTUAL_IO io = {
      [](void* it) { return sf_count_t(static_cast<Writing*>(it)->file.size()); },
      [](sf_count_t by, int from, void* it) {
        Writing& to = *static_cast<Writing*>(it);
        return to.at = by + (from == SEEK_CUR ? to.at : from == SEEK_END ? sf_count_t(to.file.size()) : 0);
      },
      [](void*, sf_count_t, void*) { return sf_count_t(0); },
      [](const void* bytes, sf_count_t count, void* it) {
        Writing& to = *static_cast<Writing*>(it);
        // Grows only when written past the end, since an encoder may go back and overwrite its
        // header.
        if (to.file.size() < size_t(to.at + count)) to.file.resize(size_t(to.at + count));
        to.file.replace(size_t(to.at), size_t(count), static_cast<const char*>(bytes), size_t(count));
        to.at += count;
        return count;
      },
      [](void* it) { return static_cast<Writing*>(it)->at; }};
  SF_INFO info = {.samplerate = 22'050, .channels = 1, .format = format};
  SNDFILE* const to = sf_open_virtual(&io, SFM_WRITE, &info, &writing);
  if (!to) return "";
  std::vector<float> tone(11'025);
  for (size_t i = 0; i < tone.size(); ++i) tone[i] = float(0.5 * std::sin(double(i) / 5));
  sf_writef_float(to, tone.data(), sf_count_t(tone.size()));
  // Has to come before the string is returned, as closing writes what is still held back.
  sf_close(to);
  return file;
}

inline constexpr int WAV = SF_FORMAT_WAV | SF_FORMAT_PCM_16, OGG = SF_FORMAT_OGG | SF_FORMAT_VORBIS,
                     MP3 = SF_FORMAT_MPEG | SF_FORMAT_MPEG_LAYER_III;
