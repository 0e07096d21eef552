#pragma once

#include "network/api.h"
#include "profile/save_file.h"

struct BlockEntry {
  std::string nickname;        // as he writes it
  std::string device_id = {};  // empty: only his name is known
  int64_t blocked_at_unix = 0;
};

// Whom the player doesn't want to hear or to meet. Screens ask it in each frame, so a player's lines vanish
// and return with his entry.
//
// A change holds at once, on this phone. The server is told as soon as it listens: until then the change
// stays in the file, and wins over the server's own list.
class BlockList : public Living {
 public:
  BlockList(Schedule&, const Device&, Files& player_files, Api&);
  ~BlockList() override;

  bool is_blocked(const std::string& nickname, const std::string& device_id = "") const;
  std::vector<BlockEntry> get_blocked_entries() const;  // by name
  int count() const { return int(_entries.size()); }

  // False: that's no player, or he wasn't blocked.
  bool block_player(const std::string& nickname, const std::string& device_id = "");
  bool unblock_player(const std::string& nickname);
  void sync_from_server();  // whoever was blocked on another phone is blocked here too

 private:
  struct Change {  // that the server hasn't confirmed
    std::string key, nickname, device_id;
    bool is_block;
    int number;
  };
  using Entries = std::map<std::string, BlockEntry>;  // by nickname_key()

  void load();
  bool merge(const Record& item);  // from the server's list or the file; true: it has changed this one
  Task sync();
  Task send_changes();
  void store_soon();
  Task store();
  void add_change(
      const std::string& key, const std::string& nickname, const std::string& device_id, bool is_block);
  std::string written() const;

  const Device& _device;
  Files& _player_files;
  Api& _api;
  SealedFile _file;  // it isn't sealed, but written with the same care
  Entries _entries;
  std::vector<std::string> _ids_without_name;  // the server's list may hold some. They aren't saved
  std::vector<Change> _unconfirmed;
  int _changes = 0, _stored = 0;  // how many there were, and how many of them are on the disk
  Task _syncing, _sending, _storing;
};
