/*
 * Keeps for each path what is known of its picture: the size, the pixels while they're needed, and
 * who still waits for them. size() looks only at the file's head, image() decodes on the spot, and
 * load() has workers decode and stores their results afterwards. The map has no lock, so
 * everything that touches it, the functions that the jobs return included, must run on one thread;
 * only reading files is guarded, by the door.
 */
#include <mutex>
#include <set>
#include <shared_mutex>

#include "engine/canvas/palette.h"
#include "engine/core/files.h"
#include "engine/core/image.h"

namespace engine::inside {

namespace {

constexpr size_t MOST_KEPT = 64'000'000;  // bytes of what was shown, and may soon be at another scale

// The highest byte comes first: 0, 0, 1, 0 is 256. The caller makes sure that the file is long
// enough.
uint32_t number_at(const std::string& file, size_t at, int length) {
  uint32_t number = 0;
  for (int i = 0; i < length; ++i) number = number << 8 | uint8_t(file[at + size_t(i)]);
  return number;
}

// What the first bytes of a PNG or JPEG say; empty when they say nothing.
Vec size_told_by(const std::string& file) {
  constexpr uint32_t PNG = 0x89504e47, JPEG = 0xffd8;
  if (file.size() >= 24 && number_at(file, 0, 4) == PNG)
    return {number_at(file, 16, 4), number_at(file, 20, 4)};
  if (file.size() < 4 || number_at(file, 0, 2) != JPEG) return {};
  // A block is 0xff, its kind, and a length that counts its own two bytes but not the two before
  // it, hence 2 + length. Even a length of 0 moves on, so the loop ends. The kinds left out lie
  // among those of frames but hold no size.
  for (size_t at = 2; at + 9 < file.size() && number_at(file, at, 1) == 0xff;) {
    const uint32_t block = number_at(file, at + 1, 1);
    const bool frame = block >= 0xc0 && block <= 0xcf && block != 0xc4 && block != 0xc8 && block != 0xcc;
    if (frame) return {number_at(file, at + 7, 2), number_at(file, at + 5, 2)};
    at += 2 + number_at(file, at + 2, 2);
  }
  return {};
}

}  // namespace

struct Pictures::Insides {
  struct Known {
    Vec size = {};
    bool sized = false, unreadable = false;
    std::shared_ptr<const Image> image = nullptr;
    bool awaited = false;              // for a screen that hasn't shown it yet
    uint64_t last_asked = 0;           // the number of the question
    std::weak_ptr<void> texture = {};  // that has its pixels
  };
  struct Door {  // workers read files behind it. Once it's closed, the files may end
    std::shared_mutex reading;
    bool closed = false;
  };
  const Files& resources;
  const std::shared_ptr<Door> door = std::make_shared<Door>();
  std::unordered_map<std::string, Known> known = {};
  uint64_t questions = 0;

  std::string read(const std::string& path) const {
    std::string content;
    return resources.read(path, content) == READ ? content : std::string();
  }
  // An unreadable picture isn't held, so load() tries its file again.
  bool holds(const std::string& path) { return known[path].image || !known[path].texture.expired(); }
  void keep(const std::string& path, std::shared_ptr<const Image>);
  void refuse(const std::string& path, Known&);
  void make_room();
};

// Replaces the whole entry: the size becomes empty, nobody waits any more, and `sized` keeps
// size() from reading the file again.
void Pictures::Insides::refuse(const std::string& path, Known& it) {
  if (!it.unreadable) log_line("There is no readable picture " + path);
  it = {.sized = true, .unreadable = true};
}

void Pictures::Insides::keep(const std::string& path, std::shared_ptr<const Image> image) {
  Known& it = known[path];
  if (!image) return refuse(path, it);
  it.size = {image->width(), image->height()};
  it.sized = true;
  it.image = std::move(image);
}

// Drops the pixels asked for longest ago until the rest fits: of 70 MB, letting go of 10 is
// enough. Awaited pictures neither count nor go, and the one just asked for stays even when it's
// too large alone.
void Pictures::Insides::make_room() {
  size_t kept = 0;
  for (const auto& [path, it] : known) kept += it.image && !it.awaited ? it.image->memory() : 0;
  while (kept > MOST_KEPT) {
    Known* oldest = nullptr;
    for (auto& [path, it] : known)
      if (it.image && !it.awaited && it.last_asked != questions &&
          (!oldest || it.last_asked < oldest->last_asked))
        oldest = &it;
    if (!oldest) return;
    kept -= oldest->image->memory();
    oldest->image = nullptr;
  }
}

Pictures::Pictures(const Files& resources) : _insides(std::make_shared<Insides>(Insides{resources})) {}
Pictures::~Pictures() {
  // Waits for workers that are reading now; those that come later find the door closed and leave
  // the files alone.
  const std::unique_lock nobody_reads(_insides->door->reading);
  _insides->door->closed = true;
}

Vec Pictures::size(const std::string& path) {
  Insides::Known& it = _insides->known[path];
  if (!it.sized) {
    it.size = size_told_by(_insides->read(path));
    it.sized = true;
    if (it.size.x <= 0 || it.size.y <= 0) _insides->refuse(path, it);
  }
  return it.size;
}

std::shared_ptr<const Image> Pictures::image(const std::string& path) {
  Insides::Known& it = _insides->known[path];
  if (!it.image && !it.unreadable) _insides->keep(path, Image::trimmed(Image::read(_insides->read(path))));
  // Numbered before room is made, or this very picture could be dropped.
  it.last_asked = ++_insides->questions;
  it.awaited = false;
  _insides->make_room();
  return it.image;
}

bool Pictures::is_decoded(const std::string& path) const {
  const auto it = _insides->known.find(path);
  return it != _insides->known.end() && it->second.image;
}

std::shared_ptr<void> Pictures::moved_to_texture(const std::string& path) {
  const auto texture = std::make_shared<char>();
  Insides::Known& it = _insides->known[path];
  it.image = nullptr;
  // Only a weak pointer stays here, so the texture counts as gone once the caller lets go of what
  // is returned.
  it.texture = texture;
  return texture;
}

std::vector<std::string> Pictures::forget_pixels(const std::vector<std::string>& but) {
  const std::set<std::string_view> kept(but.begin(), but.end());
  std::vector<std::string> gone;
  for (auto& [path, it] : _insides->known) {
    if (kept.contains(path) || (!it.image && !it.awaited)) continue;
    it.image = nullptr;
    // A load still under way then throws its result away when it arrives.
    it.awaited = false;
    gone.push_back(path);
  }
  return gone;
}

void Pictures::load(std::vector<std::string> paths, std::function<void(bool all)> ready) {
  std::erase_if(paths, [this](const std::string& path) {
    // Marked even when it's held already, so that make_room() spares it until it's shown.
    _insides->known[path].awaited = true;
    return _insides->holds(path);
  });
  // Called before load() returns when nothing has to be decoded.
  if (paths.empty()) return ready(true);
  struct Loading {
    size_t left;
    bool all = true;
    std::function<void(bool)> ready;
  };
  const auto loading = std::make_shared<Loading>(Loading{paths.size(), true, std::move(ready)});
  for (const std::string& path : paths)
    work([path,
          loading,
          door = _insides->door,
          &resources = _insides->resources,
          pictures = std::weak_ptr(_insides)] {
      std::string content;
      {
        const std::shared_lock reading(door->reading);
        if (!door->closed) resources.read(path, content);
      }
      // The image is decoded while this function is made, so still in the job, and with the door
      // already let go.
      return [=, image = Image::trimmed(Image::read(content))] {
        const auto all = pictures.lock();
        if (all && all->known[path].awaited) all->keep(path, image);
        loading->all &= image != nullptr;
        // The last one to finish calls ready, even when the pictures are gone by then.
        if (--loading->left == 0) loading->ready(loading->all);
      };
    });
}

}  // namespace engine::inside
