#pragma once

#include <memory>

#include "engine/core/device.h"
#include "engine/core/files.h"

// The identity of this installation, made once and kept in a file. The save can't be opened without it.
// Others ask GlobalGame for it, so that one which can't be written is the same for everybody.
std::string get_or_create_device_id(Files&, const Device&, Random&);

inline constexpr const char* SAVE_FILE = "savegame.dat";

// The sealed save. Another thread waits for the disk, and whoever must be sure waits for that thread.
class SaveFile {
 public:
  SaveFile(Files&, const std::string& pass_phrase, const std::string& old_pass_phrase);
  ~SaveFile();

  struct Content {
    std::string text;     // empty: there is none, or none that can be read
    bool is_old = false;  // not sealed as it should be: write it again
  };
  Content read();
  void keep_aside();  // for whoever can't understand what he read

  std::function<bool()> writing(std::string text);  // work for another thread: whether the file stands
  bool write(std::string text) { return writing(std::move(text))(); }

 private:
  struct Desk;
  const std::string _old_pass_phrase;
  const std::shared_ptr<Desk> _desk;
  int _texts = 0;
};
