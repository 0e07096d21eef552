#include <mutex>
#include <shared_mutex>

#include "engine/canvas/palette.h"
#include "engine/core/files.h"
#include "engine/core/image.h"

namespace engine::inside {

namespace {

constexpr size_t MOST_KEPT = 64'000'000;  // bytes of decoded pixels; textures have copies of their own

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
    uint64_t asked = 0;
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
  void keep(const std::string& path, std::shared_ptr<const Image>);
  void refuse(const std::string& path, Known&);
  void make_room();
};

void Pictures::Insides::refuse(const std::string& path, Known& it) {
  if (!it.unreadable) log_line("There is no readable picture " + path);
  it = {.sized = true, .unreadable = true};
}

void Pictures::Insides::keep(const std::string& path, std::shared_ptr<const Image> image) {
  Known& it = known[path];
  if (!image) return refuse(path, it);
  it = {
      .size = {image->width(), image->height()},
      .sized = true,
      .image = std::move(image),
      .asked = ++questions};
  make_room();
}

void Pictures::Insides::make_room() {
  size_t kept = 0;
  for (const auto& [path, it] : known) kept += it.image ? it.image->bytes().size() : 0;
  while (kept > MOST_KEPT) {
    Known* oldest = nullptr;
    for (auto& [path, it] : known)
      if (it.image && it.asked != questions && (!oldest || it.asked < oldest->asked)) oldest = &it;
    if (!oldest) return;
    kept -= oldest->image->bytes().size();
    oldest->image = nullptr;
  }
}

Pictures::Pictures(const Files& resources) : _insides(std::make_shared<Insides>(Insides{resources})) {}
Pictures::~Pictures() {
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
  if (!it.image && !it.unreadable) _insides->keep(path, Image::read(_insides->read(path)));
  it.asked = ++_insides->questions;
  return it.image;
}

void Pictures::forget_pixels() {
  for (auto& [path, it] : _insides->known) it.image = nullptr;
}

void Pictures::load(std::vector<std::string> paths, std::function<void(bool all)> ready) {
  std::erase_if(paths, [this](const std::string& path) { return _insides->known[path].image != nullptr; });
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
      return [=, image = Image::read(content)] {
        if (const auto kept = pictures.lock()) kept->keep(path, image);
        loading->all &= image != nullptr;
        if (--loading->left == 0) loading->ready(loading->all);
      };
    });
}

}  // namespace engine::inside
