/*
 * Sets short texts and checks where their glyphs, lines and carets end up, mostly by comparing one
 * setting with another instead of with fixed numbers, so that little depends on a typeface's exact
 * measures. The fixture shares one Typesetter among its tests, and with it the cache of set texts.
 * A test calls set() for a paragraph and then looks at its glyphs and baselines, passes glyphs on
 * to draw() for their pixels, or asks carets() and characters() for places in the text. A room of
 * 0 sets no limit to a line's width.
 */
#include "engine/text/typesetter.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/core/files.h"

namespace engine::inside {
namespace {

using testing::ElementsAre;

// The typefaces are opened once for all tests; they lie in the build's folder.
struct Texts : testing::Test {
  static Typesetter& type() {
    static const auto RESOURCES = resources_of_the_game();
    static Typesetter type(*RESOURCES);
    return type;
  }
  // A single line that may not yield keeps its whole width whatever the room, so this measures the
  // text uncut.
  static float width(const std::string& text, double size = 16) {
    return type().set(Text{.text = text, .size = size}, 0)->size.x;
  }
  static std::vector<int> letters_a_line(const Paragraph& paragraph) {
    std::vector<int> counts(paragraph.baselines.size());
    // A glyph belongs to the line whose baseline is less than 4 away from it, which leaves accents
    // some play. Ordinary blanks have no glyph and aren't counted: "um dois" gives 6.
    for (const Glyph& glyph : paragraph.glyphs)
      for (size_t i = 0; i < counts.size(); ++i)
        counts[i] += std::abs(glyph.at.y - paragraph.baselines[i]) < 4;
    return counts;
  }
  // Being marked as cut isn't enough: the last glyph must also be the one that "…" has when set
  // alone.
  static bool ends_in_dots(const Paragraph& paragraph) {
    return paragraph.cut && !paragraph.glyphs.empty() &&
           paragraph.glyphs.back().number == type().set(Text{.text = "…"}, 0)->glyphs[0].number;
  }
};

TEST_F(Texts, widths_add_up_and_grow_with_the_size) {
  EXPECT_NEAR(width("Olá mundo"), width("Olá") + width(" ") + width("mundo"), 0.01);
  EXPECT_NEAR(width("Olá mundo", 32), 2 * width("Olá mundo"), 0.01);
  EXPECT_LT(width("AVAVAV"), 3 * width("A") + 3 * width("V"));  // such pairs stand closer
}

TEST_F(Texts, wrap_where_a_reader_expects_it) {
  struct Case {
    std::string text, room;  // as wide as this
    std::vector<int> letters;
  };
  for (const Case& it : std::vector<Case>{
           {"um dois três", "um dois", {6, 4}},
           {"um dois três", "um dois trê", {6, 4}},
           {"um dois três", "um dois três", {10}},
           {"um   dois", "dois", {2, 4}},
           {"um dois ", "um dois", {6}},
           {"guarda-chuva", "guarda-ch", {7, 5}},
           {"10-20 pontos", "10-20 po", {5, 6}},
           {"um\u00a0dois três", "um dois tr", {7, 4}},
           {"a\nb\n\nc\n", "aaaa", {1, 1, 0, 1, 0}},
           {"\r\nb", "b", {0, 1}},
           {"mmmmmmmm", "mmm", {3, 3, 2}},
           {"a mmmmmm", "mmmm", {1, 4, 2}},
           {"🔥🔥🔥🔥", "🔥🔥🔥", {3, 1}},
           {"mm", "i", {1, 1}},
           {"x\u0316x\u0316", "i", {2, 2}},
           {"", "i", {0}},
       }) {
    // Nine lines are more than any case needs, so none of them may be cut.
    const auto paragraph = type().set(Text{.text = it.text, .lines = 9}, width(it.room));
    EXPECT_EQ(letters_a_line(*paragraph), it.letters) << it.text;
    EXPECT_FALSE(paragraph->cut) << it.text;
  }
}

TEST_F(Texts, what_does_not_fit_ends_in_dots) {
  const std::string text = "Quebra o chão dele pro Bungee";
  // Three lines of this width hold the whole text; with one or two the rest is dropped, and the
  // dots must fit into the room as well.
  for (const int lines : {1, 2, 3}) {
    const float room = width("pro Bungee");
    const auto paragraph = type().set(Text{.text = text, .lines = lines, .yields = true}, room);
    EXPECT_EQ(paragraph->baselines.size(), size_t(lines));
    EXPECT_EQ(ends_in_dots(*paragraph), lines < 3);
    EXPECT_LE(paragraph->size.x, room + 0.1);
  }
  // Here the line break is what doesn't fit, as the text may have only one line.
  EXPECT_TRUE(ends_in_dots(*type().set(Text{.text = "um\ndois"}, 0)));
  EXPECT_EQ(
      type().set(Text{.text = text}, 20)->size.x, width(text));  // a single line yields only when told to
  EXPECT_TRUE(ends_in_dots(*type().set(Text{.text = text, .yields = true}, 1)));
}

TEST_F(Texts, lines_are_aligned_to_their_side) {
  for (const auto& [side, share] : std::map<Side, float>{{BEGIN, 0.f}, {CENTRE, 0.5f}, {END, 1.f}}) {
    const auto paragraph = type().set(Text{.text = "mmmm\nm", .across = side, .lines = 2, .line_gap = 5}, 0);
    // Glyph 0 begins the first line and glyph 4 the second. Aligned to the end, the short line
    // starts three letters further right, in the centre half of that.
    const float left = paragraph->glyphs[4].at.x - paragraph->glyphs[0].at.x;
    EXPECT_NEAR(left, share * (width("mmmm") - width("m")), 0.01);
    EXPECT_NEAR(paragraph->size.y, 2 * type().set(Text{.text = "m"}, 0)->size.y + 5, 0.01);
  }
}

// One accent apart from its letter sends the whole word through HarfBuzz, so this also compares the two ways.
TEST_F(Texts, accents_look_alike_composed_and_apart) {
  const auto composed = type().set(Text{.text = "Tão,VÓZinhaAção;fé\"10.7/4à"}, 0);
  const auto apart =
      type().set(Text{.text = "Ta\u0303o,VO\u0301ZinhaAc\u0327a\u0303o;fe\u0301\"10.7/4a\u0300"}, 0);
  ASSERT_EQ(composed->glyphs.size(), apart->glyphs.size());
  for (size_t i = 0; i < composed->glyphs.size(); ++i) {
    EXPECT_EQ(composed->glyphs[i].number, apart->glyphs[i].number);
    EXPECT_NEAR(composed->glyphs[i].at.x, apart->glyphs[i].at.x, 0.01);
  }
}

TEST_F(Texts, right_to_left_words_stand_in_reading_order) {
  const auto numbers = [](std::initializer_list<const char*> words) {
    // Glyphs are listed from left to right as they are seen. Within the right-to-left stretch the
    // later word therefore comes first, while the digits of 12 keep their order.
    std::vector<uint32_t> all;
    for (const char* word : words)
      for (const Glyph& glyph : type().set(Text{.text = word}, 0)->glyphs) all.push_back(glyph.number);
    return all;
  };
  EXPECT_EQ(numbers({"Zé: אבג 12 דה ok"}), numbers({"Zé:", "דה", "12", "אבג", "ok"}));
  // The room holds the first word but not both, so the order is turned within each line and not
  // across the lines.
  const auto lines = type().set(Text{.text = "אבג דה", .lines = 2}, width("אבג") + 1);
  EXPECT_EQ(lines->glyphs.front().number, numbers({"אבג"}).front()) << "The first line comes first";
}

TEST_F(Texts, each_emoji_is_one_picture) {
  for (const char* text : {"❤️", "⚡", "🔥", "🕳️", "👍🏽", "👨‍👩‍👧", "🇧🇷", "1️⃣", "⛏️"}) {
    const auto paragraph = type().set(Text{.text = text}, 0);
    int seen = 0;
    for (const Glyph& glyph : paragraph->glyphs) {
      const GlyphPicture picture = type().draw(glyph, 20, 0, 0);
      // A sequence may leave further glyphs behind, but exactly one of them may have a coloured
      // picture.
      seen += picture.coloured && !picture.pixels.empty();
      // Coloured pictures have four bytes a pixel with alpha last, and i | 3 is the alpha of byte
      // i's pixel: 5 leads to 7. No colour may exceed it, as the colours are already multiplied by
      // alpha.
      for (size_t i = 0; i < picture.pixels.size(); ++i) ASSERT_LE(picture.pixels[i], picture.pixels[i | 3]);
    }
    EXPECT_EQ(seen, 1) << text;
    EXPECT_EQ(type().carets(Text{.text = text}).size(), 2) << text;
  }
  // Without the invisible selector that asks for an emoji, the same heart and digit stay plain
  // letters.
  for (const char* text : {"❤", "★", "1", "#"})
    EXPECT_FALSE(type().draw(type().set(Text{.text = text}, 0)->glyphs[0], 20, 0, 0).coloured) << text;
}

TEST_F(Texts, each_byte_that_is_no_utf8_shows_a_replacement_sign) {
  const uint32_t sign = type().set(Text{.text = "\ufffd"}, 0)->glyphs[0].number;
  // These are bytes that can't begin a character, begun characters that break off, an encoded
  // surrogate and an overlong form. Each byte gets a sign of its own: three bad bytes between "a"
  // and "b" make five glyphs.
  for (const std::string text : {"\xff", "\xc3", "\xed\xa0\x80", "\xf0\x9f\x94", "\xc0\xaf"}) {
    const auto paragraph = type().set(Text{.text = "a" + text + "b"}, 0);
    ASSERT_EQ(paragraph->glyphs.size(), text.size() + 2);
    EXPECT_EQ(paragraph->glyphs[1].number, sign);
  }
}

TEST_F(Texts, towers_of_accents_are_cut_off) {
  std::string text = "x";
  for (int i = 0; i < 50; ++i) text += "\u0316";
  // The letters x and a take two of the five glyphs, which leaves at most three for the fifty
  // accents.
  EXPECT_LE(type().set(Text{.text = text + "a"}, 0)->glyphs.size(), 5);
}

TEST_F(Texts, towers_of_accents_are_cut_off_despite_invisible_characters_between) {
  std::string text = "x";
  // An invisible character before each accent must not start the count anew. Places grow downwards
  // from the paragraph's top, so a glyph below 0 would have climbed out of it.
  for (int i = 0; i < 50; ++i) text += "\u202a\u0615";
  for (const Glyph& it : type().set(Text{.text = text}, 0)->glyphs) EXPECT_GE(it.at.y, 0);
}

TEST_F(Texts, runs_make_one_paragraph) {
  // The runs part in the middle of a word, where no line may break. The first run has five glyphs,
  // so glyph 5 is the first of the second.
  const std::vector<RichText::Run> runs = {{"Zé: qu"}, {"ebra o"}, {" chão"}};
  const auto whole = type().set(Text{.text = "Zé: quebra o chão", .lines = 3}, width("Zé: quebra"));
  const auto parts = type().set(runs, Text{.lines = 3}, width("Zé: quebra"));
  EXPECT_EQ(letters_a_line(*parts), letters_a_line(*whole));
  EXPECT_EQ(parts->glyphs[4].run, 0);
  EXPECT_EQ(parts->glyphs[5].run, 1);
  EXPECT_EQ(parts->glyphs.back().run, 2);
  const std::vector<RichText::Run> bold = {{"Zé", WHITE, 0.5}};
  EXPECT_GT(type().set(bold, Text{}, 0)->size.x, width("Zé"));
}

TEST_F(Texts, carets_stand_between_characters) {
  // Six characters have seven carets: the accent belongs to its letter, the skin colour to its
  // hand, and "fi" stays two characters even if a typeface joins them.
  const std::vector<float> carets = type().carets(Text{.text = "a e\u0301👍🏽fi"});
  EXPECT_EQ(carets.size(), 7);
  EXPECT_TRUE(std::ranges::is_sorted(carets));
  EXPECT_NEAR(carets.back(), width("a é👍🏽fi"), 0.01);
  EXPECT_THAT(type().carets(Text{}), ElementsAre(0));
  // These are byte offsets, the end included: e with its accent takes 3 bytes, from 2 to 5, the
  // emoji 8, from 5 to 13.
  EXPECT_THAT(characters_in("a e\u0301👍🏽f"), ElementsAre(0, 1, 2, 5, 13, 14));
}

TEST_F(Texts, carets_go_left_in_right_to_left_words) {
  const float whole = width("אבג"), first = width("א");
  const std::vector<float> alone = type().carets(Text{.text = "אבג"});
  // The caret before the first letter stands at the right edge, and the one after the last at 0.
  ASSERT_EQ(alone.size(), 4);
  EXPECT_TRUE(std::ranges::is_sorted(alone, std::greater()));
  EXPECT_NEAR(alone[0], whole, 0.01);
  EXPECT_NEAR(alone[1], whole - first, 0.01);
  EXPECT_NEAR(alone[3], 0, 0.01);

  // Twelve characters have thirteen carets. After "ok " the caret leaps to the far right end and
  // goes left through the first word; at the number it moves right again, and it ends where the
  // right-to-left part begins.
  const std::vector<float> mixed = type().carets(Text{.text = "ok אבג 12 דה"});
  ASSERT_EQ(mixed.size(), 13);
  const float left = width("ok "), end = width("ok אבג 12 דה");
  EXPECT_NEAR(mixed[2], width("ok"), 0.01);
  EXPECT_NEAR(mixed[3], end, 0.01);
  EXPECT_NEAR(mixed[6], end - whole, 0.01) << "before the space";
  EXPECT_NEAR(mixed[7], left + width("דה "), 0.01) << "numbers are read from left to right";
  EXPECT_GT(mixed[8], mixed[7]);
  EXPECT_NEAR(mixed[12], left, 0.01);
}

TEST_F(Texts, each_character_lies_on_its_line) {
  const std::vector<RichText::Run> runs = {{"ab ", WHITE, 0.5}, {"éd\n\nf"}};
  const auto characters =
      type().characters(runs, {.size = 20, .across = BEGIN, .lines = 9}, width("ab éd") * 0.9f);
  ASSERT_EQ(characters.size(), 8);
  const float line = characters[0].box.h;
  constexpr struct {
    size_t begin;
    int line;
  } PLACES[] = {{0, 0}, {1, 0}, {3, 1}, {5, 1}, {8, 3}};
  for (const auto& it : PLACES) {
    const auto found = std::ranges::find(characters, it.begin, &Typesetter::CharacterBox::begin);
    ASSERT_NE(found, characters.end());
    EXPECT_NEAR(found->box.y, line * float(it.line), 0.01) << it.begin;
    EXPECT_GT(found->box.w, 5) << it.begin;
  }
  EXPECT_NEAR(characters[1].box.x, characters[0].box.w, 0.01);
  EXPECT_TRUE(characters[2].box.empty()) << "a blank at the line's end";
}

TEST_F(Texts, an_outline_surrounds_the_emboldened_letter_evenly) {
  const Glyph letter = type().set(Text{.text = "o"}, 0)->glyphs[0];
  const auto ink = [](const GlyphPicture& picture) {  // how far it reaches to the right in its middle row
    float reach = picture.offset.x;
    // The last pixel with any ink decides. Its alpha counts as the covered share of its width, so
    // distances finer than a pixel can be measured.
    for (int x = 0; x < picture.width; ++x)
      if (const int a = picture.pixels[size_t(picture.height / 2 * picture.width + x)]; a > 0)
        reach = picture.offset.x + float(x) + float(a) / 255;
    return reach;
  };
  const float plain = ink(type().draw(letter, 40, 0, 0)), bold = ink(type().draw(letter, 40, 0.4, 0));
  EXPECT_NEAR(bold - plain, 0.5, 0.1);  // 0.4 × 40 / 16, half of it on each side
  // The outline is added to the emboldened letter, so the reach is compared with bold and not with
  // plain.
  for (const float outline : {1, 4, 9})
    EXPECT_NEAR(ink(type().draw(letter, 40, 0.4, outline)) - bold, outline, 0.2);
  EXPECT_NEAR(ink(type().draw(letter, 40, 0, 0, 0.5)) - plain, 0.5, 0.1);
}

TEST_F(Texts, a_set_text_is_cached_while_it_is_asked_for) {
  const Text often{.text = "sempre"}, once{.text = "uma vez"};
  // Weak pointers don't keep the paragraphs alive, so they tell whether the cache still does.
  const std::weak_ptr kept = type().set(often, 0), forgotten = type().set(once, 0);
  for (int i = 0; i < 120'000; ++i) {
    type().set(Text{.text = std::to_string(i)}, 0);
    // Asking again now and then is what must save this one, while the other is pushed out by the
    // texts in between.
    if (i % 100 == 0) type().set(often, 0);
  }
  EXPECT_FALSE(kept.expired());
  EXPECT_TRUE(forgotten.expired());
}

TEST_F(Texts, endless_ones_are_cut_and_missing_typefaces_left_out) {
  EXPECT_LE(
      type().set(Text{.text = std::string(1'000'000, 'w'), .lines = 1'000'000}, 1)->glyphs.size(), 100'000);
  // Without a typeface a text still has its one line, so a layout gets a height, and drawing gives
  // an empty picture.
  const auto nothing = resources_in({});
  Typesetter bare(*nothing);
  EXPECT_EQ(bare.set(Text{.text = "é 🔥 ação"}, 10)->baselines.size(), 1);
  EXPECT_TRUE(bare.draw(Glyph{}, 20, 0, 0).pixels.empty());
}

}  // namespace
}  // namespace engine::inside
