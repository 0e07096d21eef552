/*
 * Checks how records are read from JSON, asked, changed and written. Questions never fail: a wrong
 * kind of value gives the default and a number too large or small the nearest limit. Only reading
 * can refuse a text, and then fault_in() tells where and why.
 */
#include "engine/core/record.h"

#include <gmock/gmock.h>

namespace {

TEST(Record, gives_each_value_within_its_limits_or_the_default) {
  const Record save =
      Record::read(R"({"gold": 1e9, "gems": "many", "level": -3, "nick": "Maçã verde", "gone": null,
      "haptics": 1, "items": ["a", 2, "bcd"], "points": [[1, 2], [3, 4.5, "x"]]})")
          .value();
  // A billion is cut to the upper limit, while the text in "gems" gives the default, 7.
  EXPECT_EQ(save.number("gold", 0, 0, 999'999), 999'999);
  EXPECT_EQ(save.number("gems", 7, 0, 100), 7);
  EXPECT_EQ(save.number("level", 1, 1, 24), 1);
  // The limit counts letters and not bytes: these four take six bytes in UTF-8.
  EXPECT_EQ(save.text("nick", "Piloto", 4), "Maçã");
  EXPECT_EQ(save.text("level", "Piloto"), "Piloto");
  EXPECT_TRUE(save.flag("haptics", true));
  EXPECT_FALSE(save.has("gone"));
  // What isn't a text is left out, and the rest moves up.
  EXPECT_EQ(save.texts("items"), (std::vector<std::string>{"a", "bcd"}));
  ASSERT_EQ(save.list("points").size(), 2u);
  EXPECT_EQ(save.list("points")[1].numbers(), (std::vector<double>{3, 4.5}));
  EXPECT_EQ(save.list("points", 1).size(), 1u);
}

TEST(Record, reads_what_it_has_written_and_whole_numbers_stay_whole) {
  Record written;
  // The stray byte comes out as the replacement character, which is the three bytes below, and the
  // NaN as 0, as JSON has neither.
  written.set("gold", 1200.0).set("pi", 3.25).set("nick", "Ána\xff").set("on", true).set("nan", std::nan(""));
  written.set("rooms", std::vector{Record().set("id", 7)});
  EXPECT_EQ(
      written.written(),
      R"({"gold":1200,"nan":0,"nick":"Ána)"
      "\xef\xbf\xbd"
      R"(","on":true,"pi":3.25,"rooms":[{"id":7}]})");
  EXPECT_EQ(Record::read(written.written())->list("rooms")[0].number("id", 0, 0, 9), 7);
}

TEST(Record, is_a_value_and_a_part_of_another_changes_alone) {
  const Record whole = Record::read(R"({"a": {"b": 1}})").value();
  Record part = whole.record("a"), copy = part;
  part.set("b", 2);
  EXPECT_EQ(whole.written() + copy.written() + part.written(), R"({"a":{"b":1}}{"b":1}{"b":2})");
}

TEST(Record, refuses_what_is_damaged_or_too_deep) {
  // One is cut off and the other complete. Both have to be refused without using up the stack.
  const std::string deep = std::string(100'000, '['), closed = deep + std::string(100'000, ']');
  for (const std::string& json :
       {std::string(),
        std::string("{"),
        std::string("7"),
        deep,
        closed,
        std::string("{\"a\": 1e999}"),
        std::string("{\"a\": \"\xff\"}")})
    EXPECT_FALSE(Record::read(json)) << json.substr(0, 20);
}

TEST(Record, tells_in_which_line_a_text_is_damaged_and_why) {
  struct Case {
    std::string json;
    int line;
    const char* reason;
  };
  for (const auto& [json, line, reason] : std::initializer_list<Case>{
           {"{\n\"a\": 1\n\"b\": 2\n}", 3, "unexpected string literal; expected '}'"},
           {"{\n\"a\": \"b\n\"}", 2, "syntax error while parsing value - invalid string"},
           {"{\n\"a\": 1e999\n}", 2, "1e999"},
           {"{\"a\":\n" + std::string(100, '[') + "\n", 2, "deeper than 64 levels"},
           {"7", 1, "neither a record nor a list"}}) {
    const Record::Fault fault = Record::fault_in(json);
    EXPECT_EQ(fault.line, line) << json;
    EXPECT_THAT(fault.reason, testing::HasSubstr(reason));
  }
}

}  // namespace
