/*
 * Tests what the picture cache keeps, what it drops and what it reports. Most tests ask for
 * numbered pictures of 400 bytes through a maker that counts its calls, so a rise in the count
 * means that a picture was no longer held. Limits such as 1600 bytes are thus room for exactly
 * four.
 */
#include <gmock/gmock.h>

#include <thread>

#include "painted_art.h"

namespace {

PictureKey intermediate(int number) {  // only serves to make others
  return {.group = PictureGroup::HEAD, .variant = number};
}
PictureKey shown(int number) {  // on a screen
  return {.group = PictureGroup::VEHICLE, .variant = number};
}

struct PictureCacheTest : testing::Test {
  PaintedArt art;
  // Atomic because several threads may be making pictures at once.
  std::atomic<int> made = 0;
  std::function<SharedImage()> make = [this] {
    const auto image = std::make_shared<Image>(10, 10);  // 400 bytes
    std::ranges::fill(image->bytes(), 255);
    return ++made, image;
  };

  // Asking puts a missing picture back and may push out another, so check the ones expected to be
  // there first.
  bool made_again(PictureCache& cache, const PictureKey& key) {
    const int before = made;
    cache.get(key, make);
    return made != before;
  }
};

TEST_F(PictureCacheTest, threads_that_want_the_same_picture_share_one) {
  PictureCache cache(art);
  const auto slowly = [this] {
    // Slow enough for the other threads to ask while the first is still making it.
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

TEST_F(PictureCacheTest, when_full_drops_intermediates_first_and_then_what_was_unused_longest) {
  PictureCache cache(art, 1600);
  const SharedImage kept = cache.get(shown(1), make);
  for (const PictureKey& key : {shown(2), intermediate(3), shown(4)}) cache.get(key, make);
  // Makes 1 the latest used. Then 5 pushes out the intermediate, though 2 is older, and 6 pushes
  // out 2. That leaves 1, 4, 5 and 6.
  cache.get(shown(1), make);
  cache.get(shown(5), make);
  cache.get(shown(6), make);  // intermediate(3) and shown(2) have gone
  EXPECT_EQ(cache.bytes(), 1600u);
  EXPECT_FALSE(made_again(cache, shown(1)));
  EXPECT_FALSE(made_again(cache, shown(4)));
  EXPECT_TRUE(made_again(cache, shown(2)));
  cache.clear();
  EXPECT_EQ(cache.bytes(), 0u);
  EXPECT_EQ(kept->width(), 10);  // a picture lives on where it's shown
}

TEST_F(PictureCacheTest, keeps_only_what_was_shown_lately_when_intermediates_are_cleared) {
  PictureCache cache(art, 1600);
  for (const PictureKey& key : {shown(1), shown(2), intermediate(3), shown(4)}) cache.get(key, make);
  cache.clear_intermediates();
  // Half of the 1600 goes: the intermediate, and also picture 1, the oldest of those shown.
  EXPECT_EQ(cache.bytes(), 800u);
  EXPECT_FALSE(made_again(cache, shown(2)));
  EXPECT_FALSE(made_again(cache, shown(4)));
}

TEST_F(PictureCacheTest, reports_missing_and_damaged_art_once_but_no_optional_art) {
  art.files["src/assets/damaged.png"] = "no picture at all";
  PictureCache cache(art, 0);  // has no room, so it reads the files again each time
  testing::internal::CaptureStderr();
  // Both streams are caught, so the count holds whichever one a report goes to.
  testing::internal::CaptureStdout();
  for (int i = 0; i < 3; ++i) {
    EXPECT_FALSE(cache.load("src/assets/missing.png"));
    EXPECT_FALSE(cache.load_if_any("src/assets/damaged.png"));
    EXPECT_FALSE(cache.load_if_any("src/assets/optional.png"));
  }
  const std::string said = testing::internal::GetCapturedStdout() + testing::internal::GetCapturedStderr();
  // One line for the missing file and one for the damaged one, in spite of three rounds. Optional
  // art may be absent without a word, but not damaged.
  EXPECT_EQ(std::ranges::count(said, '\n'), 2) << said;
}

TEST_F(PictureCacheTest, clears_outfits_but_keeps_the_art) {
  art.add("hat", {0, 0, 4, 4}, RED, 10);
  PictureCache cache(art);
  const SharedImage hat = cache.load("src/assets/hat.png");
  cache.get(shown(1), make);
  cache.clear_outfits();
  // The very same picture comes back, so it was not read again.
  EXPECT_EQ(cache.load("src/assets/hat.png"), hat);
  EXPECT_TRUE(made_again(cache, shown(1)));
}

}  // namespace
