#pragma once

#include <memory>

#include "engine/core/device.h"
#include "engine/core/files.h"

// Sealed files, for all who have secrets to share: a pass phrase costs an old phone a good part of a second
// when it's first used. One that can't be opened stays where it is, since it may have been sealed with
// another. If it follows from this installation's id, that is written first.
std::shared_ptr<Files> vault_in(Files&, const std::string& pass_phrase, const std::string& id = "");

// This installation: the id by which others know it, made once and kept in a file, and the files that can't
// be opened without it. An id that can't be written holds for this run, so it's asked for once.
struct PhoneIdentity {
  std::string device_id;
  std::shared_ptr<Files> vault;
};
PhoneIdentity get_or_create_identity(Files&, const Device&, Random&);

// One file of a vault. Another thread waits for the disk, and whoever must be sure waits for that thread. An
// older text never takes the place of a newer one; an empty one removes the file.
class SealedFile {
 public:
  SealedFile(std::shared_ptr<Files> vault, std::string name);
  ~SealedFile();  // after it nothing is written any more

  Found read(std::string& text) const;
  std::function<bool()> writing(std::string text);  // work for another thread: whether the file stands
  bool write(std::string text) { return writing(std::move(text))(); }

 private:
  struct Desk;
  const std::shared_ptr<Desk> _desk;
  int _texts = 0;
};

inline constexpr const char* SAVE_FILE = "savegame.dat";

// The save, also as older versions of the game have left it.
class SaveFile {
 public:
  SaveFile(Files&, std::shared_ptr<Files> vault, const std::string& old_pass_phrase);

  struct Content {
    std::string text;     // empty: there is none, or none that can be read
    bool is_old = false;  // not sealed as it should be: write it again
  };
  Content read();
  void keep_aside();  // for whoever can't understand what he read

  std::function<bool()> writing(std::string text) { return _file.writing(std::move(text)); }
  bool write(std::string text) { return _file.write(std::move(text)); }

 private:
  Files& _files;
  const std::string _old_pass_phrase;
  SealedFile _file;
};
