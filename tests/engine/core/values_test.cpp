#include "engine/core/values.h"

#include <gtest/gtest.h>

TEST(Colour, reads_the_usual_hexadecimal_form) {
  const Colour gold = 0xfcd34d;
  EXPECT_FLOAT_EQ(gold.r, 0xfc / 255.f);
  EXPECT_FLOAT_EQ(gold.b, 0x4d / 255.f);
  EXPECT_EQ(gold.a, 1);
}
