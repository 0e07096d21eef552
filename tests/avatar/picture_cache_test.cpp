#include <gmock/gmock.h>

#include <thread>

#include "painted_art.h"

namespace {

PictureKey intermediate(int number) {
  return {.group = PictureGroup::HEAD, .variant = number};
}
PictureKey shown(int number) {
  return {.group = PictureGroup::VEHICLE, .variant = number};
}

struct PictureCacheTest : testing::Test {
  PaintedArt art;
  std::atomic<int> made = 0;
  std::function<SharedImage()> make = [this] {
    const auto image = std::make_shared<Image>(10, 10);  // 400 bytes
    std::ranges::fill(image->bytes(), 255);
    return ++made, image;
  };

  bool made_again(PictureCache& cache, const PictureKey& key) {
    const int before = made;
    cache.get(key, make);
    return made != before;
  }
};

TEST_F(PictureCacheTest, threads_that_want_the_same_picture_share_one) {
  PictureCache cache(art);
  const auto slowly = [this] {
    std::this_thread::sleep_for(std::chrono::milliseconds(20));
    return make();
  };
  std::array<SharedImage, 8> got;
  std::vector<std::thread> threads;
  for (SharedImage& image : got) threads.emplace_back([&] { image = cache.get(shown(1), slowly); });
  for (std::thread& it : threads) it.join();
  EXPECT_EQ(made, 1);
  EXPECT_THAT(got, testing::Each(got[0]));
}

TEST_F(PictureCacheTest, what_serves_to_make_others_goes_first_and_then_what_rested_longest) {
  PictureCache cache(art, 1600);
  const SharedImage kept = cache.get(shown(1), make);
  for (const PictureKey& key : {shown(2), intermediate(3), shown(4)}) cache.get(key, make);
  cache.get(shown(1), make);
  cache.get(shown(5), make);
  cache.get(shown(6), make);  // the intermediate one and the second have gone
  EXPECT_EQ(cache.bytes(), 1600u);
  EXPECT_FALSE(made_again(cache, shown(1)));
  EXPECT_FALSE(made_again(cache, shown(4)));
  EXPECT_TRUE(made_again(cache, shown(2)));
  cache.clear();
  EXPECT_EQ(cache.bytes(), 0u);
  EXPECT_EQ(kept->width(), 10);  // whoever shows a picture keeps it
}

TEST_F(PictureCacheTest, keeps_the_latest_half_while_nobody_changes_his_clothes) {
  PictureCache cache(art, 1600);
  for (const PictureKey& key : {shown(1), shown(2), intermediate(3), shown(4)}) cache.get(key, make);
  cache.clear_intermediates();
  EXPECT_EQ(cache.bytes(), 800u);
  EXPECT_FALSE(made_again(cache, shown(2)));
  EXPECT_FALSE(made_again(cache, shown(4)));
}

TEST_F(PictureCacheTest, complains_once_of_art_that_should_be_there) {
  art.files["src/assets/damaged.png"] = "no picture at all";
  PictureCache cache(art, 0);  // so it looks again each time
  testing::internal::CaptureStderr();
  testing::internal::CaptureStdout();
  for (int i = 0; i < 3; ++i) {
    EXPECT_FALSE(cache.load("src/assets/missing.png"));
    EXPECT_FALSE(cache.load_if_any("src/assets/damaged.png"));
    EXPECT_FALSE(cache.load_if_any("src/assets/optional.png"));
  }
  const std::string said = testing::internal::GetCapturedStdout() + testing::internal::GetCapturedStderr();
  EXPECT_EQ(std::ranges::count(said, '\n'), 2) << said;
}

TEST_F(PictureCacheTest, forgets_outfits_without_forgetting_the_art) {
  art.add("hat", {0, 0, 4, 4}, RED, 10);
  PictureCache cache(art);
  const SharedImage hat = cache.load("src/assets/hat.png");
  cache.get(shown(1), make);
  cache.clear_outfits();
  EXPECT_EQ(cache.load("src/assets/hat.png"), hat);
  EXPECT_TRUE(made_again(cache, shown(1)));
}

}  // namespace
