/*
 * Turns PNG or JPEG bytes into an Image, and an Image into PNG. Image::read() picks the decoder by
 * the first byte; both decoders check the size from the header before they take memory for the
 * pixels, and give null on failure. A JPEG goes through the same function twice, first for its
 * size and then for its pixels.
 */
#include <png.h>

#include <csetjmp>
#include <cstdio>

#include "engine/core/image.h"
// After <cstdio>, which it needs.
#include <jerror.h>
#include <jpeglib.h>

// PNG and JPEG. The bytes may come from anywhere: a picture is whole, or it's none.
namespace engine {

namespace {

constexpr int64_t MOST_A_SIDE = 8192, MOST_PIXELS = 64'000'000;
constexpr int MOST_PASSES = 50;  // of a progressive JPEG; a small file could ask for thousands

// In 64 bits the product can't overflow. The limit on pixels matters beside the one on sides: 8192
// x 8192 makes 67,108,864 and is refused, 8192 x 7812 passes.
bool acceptable(int64_t width, int64_t height) {
  return width > 0 && height > 0 && width <= MOST_A_SIDE && height <= MOST_A_SIDE &&
         width * height <= MOST_PIXELS;
}

std::shared_ptr<Image> read_png(std::span<const uint8_t> bytes) {
  png_image png = {};
  png.version = PNG_IMAGE_VERSION;
  if (!png_image_begin_read_from_memory(&png, bytes.data(), bytes.size())) return nullptr;
  if (!acceptable(png.width, png.height)) {
    // Finishing the read would free the library's state; leaving before that has to do it here.
    png_image_free(&png);
    return nullptr;
  }
  png.format = PNG_FORMAT_RGBA;
  const auto image = std::make_shared<Image>(int(png.width), int(png.height));
  return png_image_finish_read(&png, nullptr, image->bytes().data(), 0, nullptr) ? image : nullptr;
}

// The library leaves by a jump when something is wrong. So nothing here has a destructor.
struct JpegReading {
  jpeg_decompress_struct jpeg;
  jpeg_error_mgr trouble;
  jpeg_progress_mgr progress;
  jmp_buf way_out;
};
[[noreturn]] void give_up(j_common_ptr jpeg) {
  std::longjmp(static_cast<JpegReading*>(jpeg->client_data)->way_out, 1);
}
// Takes the place of the library's own handler. After these two warnings it would make up the
// missing data and go on; other messages are let pass.
void give_up_when_cut_short(j_common_ptr jpeg, int) {
  const int what = jpeg->err->msg_code;
  if (what == JWRN_JPEG_EOF || what == JWRN_HIT_MARKER) give_up(jpeg);
}
void count_passes(j_common_ptr jpeg) {
  if (reinterpret_cast<j_decompress_ptr>(jpeg)->input_scan_number > MOST_PASSES) give_up(jpeg);
}

// Tells its size, and its pixels when there is a place for them.
bool read_jpeg(std::span<const uint8_t> bytes, int& width, int& height, uint8_t* pixels) {
  // Zeroed, because an error may jump before the decoder is set up, and destroying it then relies
  // on null pointers.
  JpegReading reading = {};
  jpeg_decompress_struct& jpeg = reading.jpeg;
  jpeg.err = jpeg_std_error(&reading.trouble);
  jpeg.client_data = &reading;
  reading.trouble.error_exit = give_up;
  reading.trouble.emit_message = give_up_when_cut_short;
  reading.progress.progress_monitor = count_passes;
  if (setjmp(reading.way_out)) {
    jpeg_destroy_decompress(&jpeg);
    return false;
  }
  jpeg_create_decompress(&jpeg);
  // Set only now, since creating clears everything but err and client_data.
  jpeg.progress = &reading.progress;
  jpeg_mem_src(&jpeg, bytes.data(), bytes.size());
  jpeg_read_header(&jpeg, TRUE);
  width = int(jpeg.image_width), height = int(jpeg.image_height);
  if (pixels) {
    // Four bytes a pixel, as Image keeps them, with alpha at 255.
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    while (jpeg.output_scanline < jpeg.output_height) {
      uint8_t* row = pixels + size_t(jpeg.output_scanline) * jpeg.output_width * 4;
      jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_decompress(&jpeg);
  }
  jpeg_destroy_decompress(&jpeg);
  return true;
}
std::shared_ptr<Image> read_jpeg(std::span<const uint8_t> bytes) {
  int width = 0, height = 0;
  if (!read_jpeg(bytes, width, height, nullptr) || !acceptable(width, height)) return nullptr;
  // The pointer lives out here, where no jump can skip its destructor.
  const auto image = std::make_shared<Image>(width, height);
  return read_jpeg(bytes, width, height, image->bytes().data()) ? image : nullptr;
}

}  // namespace

std::shared_ptr<Image> Image::read(std::span<const uint8_t> bytes) {
  if (bytes.size() < 8) return nullptr;
  const auto image = bytes[0] == 0xff ? read_jpeg(bytes) : read_png(bytes);
  if (!image) return nullptr;
  const std::span<const uint8_t> pixels = image->bytes();
  size_t alpha = 3;  // told here, for it takes a millisecond, and workers read most pictures
  while (alpha < pixels.size() && pixels[alpha] == 255) alpha += 4;
  // Must come after bytes(), which clears the mark. Two opaque pixels are 8 bytes: alpha goes 3,
  // 7, 11 and ends beyond them.
  image->_is_solid = alpha >= pixels.size();
  return image;
}
std::shared_ptr<Image> Image::read(const std::string& file) {
  return read(std::span(reinterpret_cast<const uint8_t*>(file.data()), file.size()));
}

std::string Image::png() const {
  if (is_trimmed()) return part({0, 0, _width, _height}).png();
  if (_bytes.empty()) return {};
  png_image png = {};
  png.version = PNG_IMAGE_VERSION;
  png.width = unsigned(_width), png.height = unsigned(_height);
  png.format = PNG_FORMAT_RGBA;
  // The macro gives an upper bound, and the writer puts the true length into size. On failure that
  // becomes 0, and the result is empty.
  std::string all(PNG_IMAGE_PNG_SIZE_MAX(png), '\0');
  size_t size = all.size();
  if (!png_image_write_to_memory(&png, all.data(), &size, 0, _bytes.data(), 0, nullptr)) size = 0;
  all.resize(size);
  return all;
}

}  // namespace engine
