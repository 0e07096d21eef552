#pragma once

#include <map>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/values.h"

namespace engine {

enum Found { READ, MISSING, BROKEN };  // a broken file is kept aside, never overwritten

// The player's folder, the game's resources, or a folder in memory. No name leads out of it.
struct Files {
  virtual ~Files() = default;
  virtual Found read(const std::string& name, std::string& content) const = 0;
  // For a large one of which only parts are needed: a resource stays on the disk, and the system brings in
  // what is looked at. Null: it's missing or broken.
  virtual std::shared_ptr<const std::string_view> mapped(const std::string& name) const;
  virtual bool write(const std::string& name, const std::string& content) = 0;  // whole or not at all
  virtual bool remove(const std::string& name) = 0;
  virtual void keep_aside(const std::string& name) = 0;  // for a caller that can't understand what it read
};

// What a folder can do, a step at a time. Each may be the last before the battery dies.
struct Disk {
  virtual ~Disk() = default;
  virtual Found read(const std::string& name, std::string& content) const = 0;
  virtual bool put(const std::string& name, std::string_view content) = 0;  // and waits until it lies there
  virtual bool rename(const std::string& from, const std::string& to) = 0;
  virtual bool remove(const std::string& name) = 0;
};
struct MemoryDisk : Disk {
  std::map<std::string, std::string> files;
  long steps = -1;  // so many bytes, renamings and removals still reach the disk; below 0: all

  Found read(const std::string& name, std::string& content) const override;
  bool put(const std::string& name, std::string_view content) override;
  bool rename(const std::string& from, const std::string& to) override;
  bool remove(const std::string& name) override;

 private:
  mutable std::mutex _mutex;  // several workers may write, each another file
};

std::unique_ptr<Files> files_on(std::shared_ptr<Disk> disk);
std::unique_ptr<Files> files_in(const std::string& folder);  // made when it's missing
// A resource is in the first folder that has it, and never written.
std::unique_ptr<Files> resources_in(std::vector<std::string> folders);
std::unique_ptr<Files> resources_of_the_game();  // they lie around the running program

// Without the pass phrase, nobody can read a sealed file, or change it unnoticed: a changed one is BROKEN,
// and kept aside. The key is derived once a run, not once a save.
std::unique_ptr<Files> sealed(Files& files, const std::string& pass_phrase);

std::string sha256(std::string_view content);  // 64 digits

}  // namespace engine
