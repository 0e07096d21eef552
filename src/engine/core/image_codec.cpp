#include <cstdlib>

#include "engine/core/image.h"

// PNG and JPEG, by stb. Foreign code reads foreign bytes here, so it gets no more memory than the size that
// the picture names can need, however much its packed data would unfold to.
static thread_local size_t most_at_once = 0;
static void* get_memory(size_t size) {
  return size <= most_at_once ? std::malloc(size) : nullptr;
}
static void* get_memory_again(void* before, size_t size) {
  return size <= most_at_once ? std::realloc(before, size) : nullptr;
}

#define STBI_MALLOC get_memory
#define STBI_REALLOC get_memory_again
#define STBI_FREE std::free
#define STBI_ONLY_PNG
#define STBI_ONLY_JPEG
#define STBI_NO_STDIO
#define STBI_NO_LINEAR
#define STBI_NO_FAILURE_STRINGS
#define STBI_MAX_DIMENSIONS 8192
#define STB_IMAGE_STATIC
#define STB_IMAGE_IMPLEMENTATION
#define STBI_WRITE_NO_STDIO
#define STB_IMAGE_WRITE_STATIC
#define STB_IMAGE_WRITE_IMPLEMENTATION
#pragma clang diagnostic push
#pragma clang diagnostic ignored "-Weverything"
#include <stb/stb_image.h>
#include <stb/stb_image_write.h>
#pragma clang diagnostic pop

namespace engine {

constexpr int64_t MOST_PIXELS = 64'000'000;
constexpr size_t MOST_BYTES = 256 << 20;

std::shared_ptr<Image> Image::read(std::span<const uint8_t> bytes) {
  if (bytes.size() > MOST_BYTES) return nullptr;
  const int size = int(bytes.size());
  int width = 0, height = 0, channels = 0;
  most_at_once = 1 << 20;
  if (!stbi_info_from_memory(bytes.data(), size, &width, &height, &channels)) return nullptr;
  if (width > STBI_MAX_DIMENSIONS || height > STBI_MAX_DIMENSIONS) return nullptr;
  if (int64_t(width) * height > MOST_PIXELS) return nullptr;
  most_at_once += size_t(width) * height * 8 + 2 * bytes.size();  // 16 bits a channel
  uint8_t* const pixels = stbi_load_from_memory(bytes.data(), size, &width, &height, &channels, 4);
  if (!pixels) return nullptr;
  const auto image = std::make_shared<Image>(width, height);
  std::copy_n(pixels, image->_bytes.size(), image->_bytes.begin());
  stbi_image_free(pixels);
  return image;
}

std::string Image::png() const {
  std::string all;
  const auto add = [](void* all, void* bytes, int size) {
    static_cast<std::string*>(all)->append(static_cast<const char*>(bytes), size_t(size));
  };
  if (_width && _height) stbi_write_png_to_func(add, &all, _width, _height, 4, _bytes.data(), _width * 4);
  return all;
}

}  // namespace engine
