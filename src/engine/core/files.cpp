/*
 * Keeps named files behind one interface, on a Disk that takes writes or in a list of folders that
 * are only read. FilesOnDisk sets the rules and leaves the single steps to its Disk, so a real
 * folder and one in memory are used alike. New content gets a name of its own and is renamed once
 * it's complete, so a write that stops halfway leaves the old file as it was. What a Disk reads as
 * BROKEN is moved aside; if it can't be moved and is still there, its name is closed to writing.
 */
#include "engine/core/files.h"

#include <openssl/evp.h>

#include <filesystem>
#include <fstream>
#include <set>

#include "engine/core/system/system.h"
#include "engine/core/values.h"

namespace engine {
namespace {

// It goes by whole parts of the path: "a/../b" is refused though it would stay inside, while
// "a..b" passes. A null character is refused because the system's calls end a name there.
bool leads_out(const std::string& name) {
  const std::filesystem::path path = name;
  return name.empty() || path.is_absolute() || name.find('\0') != std::string::npos ||
         std::ranges::find(path, "..") != path.end();
}

Found read_file(const std::string& path, std::string& content) {
  std::error_code failed;
  const auto what = std::filesystem::status(path, failed).type();
  if (what == std::filesystem::file_type::none) return BROKEN;  // the system can't tell
  // A folder or a device of this name counts as MISSING too.
  if (what != std::filesystem::file_type::regular) return MISSING;
  const auto size = std::filesystem::file_size(path, failed);
  if (failed) return BROKEN;
  content.resize(size);
  std::ifstream file(path, std::ios::binary);
  // A file that can't be opened, or has become shorter since its size was asked, fails here and is
  // BROKEN; an empty one is READ.
  return file.read(content.data(), std::streamsize(size)) ? READ : BROKEN;
}

struct FolderDisk : Disk {
  const std::string folder;
  explicit FolderDisk(const std::string& folder) : folder(folder + "/") {}

  Found read(const std::string& name, std::string& content) const override {
    return read_file(folder + name, content);
  }
  bool put(const std::string& name, std::string_view content) override {
    std::error_code failed;
    std::filesystem::create_directories(std::filesystem::path(folder + name).parent_path(), failed);
    return system::write_through(folder + name, content);
  }
  bool rename(const std::string& from, const std::string& to) override {
    return system::rename_through(folder + from, folder + to);
  }
  bool remove(const std::string& name) override {
    std::error_code failed;
    return std::filesystem::remove(folder + name, failed) && !failed;
  }
};

constexpr int MOST_ASIDE = 100;  // broken files of one name

class FilesOnDisk : public Files {
 public:
  explicit FilesOnDisk(std::shared_ptr<Disk> disk) : _disk(std::move(disk)) {}

  Found read(const std::string& name, std::string& content) const override {
    if (leads_out(name)) return MISSING;
    const Found found = _disk->read(name, content);
    if (found == BROKEN) put_aside(name);
    return found;
  }
  bool write(const std::string& name, const std::string& content) override {
    if (leads_out(name) || is_untouchable(name)) return false;
    const std::string fresh = name + ".new";
    if (_disk->put(fresh, content) && _disk->rename(fresh, name)) return true;
    _disk->remove(fresh);  // what a full disk has no room for mustn't fill it
    return false;
  }
  bool remove(const std::string& name) override { return !leads_out(name) && _disk->remove(name); }

  void keep_aside(const std::string& name) override {
    std::string content;
    // A file that reads well is moved too; only a missing one is left alone.
    if (!leads_out(name) && _disk->read(name, content) != MISSING) put_aside(name);
  }

 private:
  void put_aside(const std::string& name) const {
    std::string other, content;
    int number = 0;
    // With ".broken-1" and ".broken-2" taken, the third is used; one that can't be read counts as
    // taken. At number 100 the search ends without a look, so that name is used even if it's
    // taken.
    do other = format_text("{}.broken-{}", name, ++number);
    while (number < MOST_ASIDE && _disk->read(other, content) != MISSING);
    if (_disk->rename(name, other))
      return log_line("The file " + name + " is unreadable; it's kept as " + other);
    if (_disk->read(name, content) == MISSING) return;  // it went meanwhile: nothing is left to protect
    log_line("The file " + name + " is unreadable and can't be moved, so it's not written any more");
    const std::lock_guard lock(_mutex);
    _untouchable.insert(name);
  }

  bool is_untouchable(const std::string& name) const {
    const std::lock_guard lock(_mutex);
    return _untouchable.contains(name);
  }

  const std::shared_ptr<Disk> _disk;
  mutable std::mutex _mutex;                   // the game reads while workers write
  // No name is taken out again, so write refuses it as long as this object lives.
  mutable std::set<std::string> _untouchable;  // broken, and still in their place
};

class Resources : public Files {
 public:
  explicit Resources(std::vector<std::string> folders) : _folders(std::move(folders)) {}

  std::shared_ptr<const std::string_view> mapped(const std::string& name) const override {
    if (leads_out(name)) return nullptr;
    // A folder that gives null is passed over and the next one is asked, while read stops at the
    // first BROKEN file.
    for (const std::string& folder : _folders)
      if (auto content = system::mapped(folder + "/" + name)) return content;
    return nullptr;
  }

  Found read(const std::string& name, std::string& content) const override {
    if (leads_out(name)) return MISSING;
    for (const std::string& folder : _folders)
      if (const Found found = read_file(folder + "/" + name, content); found != MISSING) return found;
    return MISSING;
  }
  bool write(const std::string&, const std::string&) override { return false; }
  bool remove(const std::string&) override { return false; }
  void keep_aside(const std::string&) override {}

 private:
  const std::vector<std::string> _folders;
};

}  // namespace

std::shared_ptr<const std::string_view> Files::mapped(const std::string& name) const {
  struct Kept {
    std::string content;
    std::string_view all;
  };
  const auto kept = std::make_shared<Kept>();
  if (read(name, kept->content) != READ) return nullptr;
  kept->all = kept->content;
  // The pointer leads to the view but owns the whole Kept, so the content lives as long as any
  // copy of it.
  return {kept, &kept->all};
}

Found MemoryDisk::read(const std::string& name, std::string& content) const {
  const std::lock_guard lock(_mutex);
  const auto file = files.find(name);
  if (file == files.end()) return MISSING;
  content = file->second;
  return READ;
}
bool MemoryDisk::put(const std::string& name, std::string_view content) {
  const std::lock_guard lock(_mutex);
  if (steps == 0) return false;
  // The smaller of the two is taken, so steps never falls below 0, which would mean no limit. With
  // 3 steps left, "hello" is stored as "hel", steps becomes 0 and the put fails.
  const size_t reached = steps < 0 ? content.size() : std::min(content.size(), size_t(steps));
  files[name] = content.substr(0, reached);
  if (steps > 0) steps -= long(reached);
  return reached == content.size();
}
bool MemoryDisk::rename(const std::string& from, const std::string& to) {
  const std::lock_guard lock(_mutex);
  // A missing file costs no step here, while in remove the try alone costs one.
  if (steps == 0 || !files.contains(from)) return false;
  if (steps > 0) --steps;
  files[to] = std::move(files[from]);
  files.erase(from);
  return true;
}
bool MemoryDisk::remove(const std::string& name) {
  const std::lock_guard lock(_mutex);
  if (steps == 0) return false;
  if (steps > 0) --steps;
  return files.erase(name);
}

std::unique_ptr<Files> files_on(std::shared_ptr<Disk> disk) {
  return std::make_unique<FilesOnDisk>(std::move(disk));
}
std::unique_ptr<Files> files_in(const std::string& folder) {
  return files_on(std::make_shared<FolderDisk>(folder));
}
std::unique_ptr<Files> resources_in(std::vector<std::string> folders) {
  return std::make_unique<Resources>(std::move(folders));
}

std::unique_ptr<Files> resources_of_the_game() {
  std::vector<std::string> folders;  // what the build made lies nearer than what it was made of
  std::error_code failed;
  // Climbs from the program's folder and stops at the root, which isn't looked at: from /a/b it
  // tries /a/b, then /a. The folder around src/assets is kept, not src/assets itself, so names
  // start from there.
  for (std::filesystem::path at = system::program_folder(); at.has_relative_path(); at = at.parent_path())
    if (std::filesystem::exists(at / "src/assets", failed)) folders.push_back(at.string());
  return resources_in(std::move(folders));
}

std::string sha256(std::string_view content) {
  unsigned char digest[32];
  EVP_Digest(content.data(), content.size(), digest, nullptr, EVP_sha256(), nullptr);
  std::string digits;
  for (const unsigned char byte : digest) {
    // The high half comes first: 0xa7 gives 10 and 7, so "a7".
    digits += "0123456789abcdef"[byte >> 4];
    digits += "0123456789abcdef"[byte & 15];
  }
  return digits;
}

}  // namespace engine
