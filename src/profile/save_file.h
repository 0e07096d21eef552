#pragma once

#include <memory>

#include "engine/core/device.h"
#include "engine/core/files.h"

// Files that nobody reads or changes without the pass phrase. Deriving the key takes an old phone a good part
// of a second, so one vault is made and shared. A file that can't be opened stays where it is: another pass
// phrase may open it. If the phrase is made from this installation's id, the id is written before any file.
std::shared_ptr<Files> vault_in(Files&, const std::string& pass_phrase, const std::string& id = "");

// This installation: the id by which others know it, made once and kept in a file, and the files that can't
// be opened without it. Ask for it once a run: on a full disk, each call would make another id.
struct PhoneIdentity {
  std::string device_id;
  std::shared_ptr<Files> vault;
};
PhoneIdentity get_or_create_identity(Files&, const Device&, Random&);

// One file of a vault, written from two threads. An older text never takes the place of a newer one, however
// late its thread is. An empty text removes the file.
class SealedFile {
 public:
  SealedFile(std::shared_ptr<Files> vault, std::string name);
  ~SealedFile();  // waits for a thread that is writing; later ones write nothing

  Found read(std::string& text) const;
  bool write(std::string text) { return writing(std::move(text))(); }  // true: it's on the disk
  std::function<bool()> writing(std::string text);                     // the same for another thread to call

 private:
  struct Shared;
  const std::shared_ptr<Shared> _shared;
  int _texts = 0;  // how many there were, which gives each its number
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
  void keep_aside();  // if its text makes no sense

  std::function<bool()> writing(std::string text) { return _file.writing(std::move(text)); }
  bool write(std::string text) { return _file.write(std::move(text)); }

 private:
  Files& _files;
  const std::string _old_pass_phrase;
  SealedFile _file;
};
