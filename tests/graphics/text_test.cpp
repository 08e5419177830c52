/*
 * Checks text from its bytes to its letters on a texture: decoding UTF-8, measuring, colour
 * markup, wrapping, alignment, fitting and drawing. Expected widths are mostly measured with the
 * same font instead of written down, so the tests compare results of the layout with each other.
 * Markup is the thread through them: [RRGGBB] opens a colour, [-] closes the latest one, and
 * neither may take up room.
 */
#include "engine/graphics/TextLayout.h"

#include "engine/base/utf8.h"
#include "engine/graphics/Batch.h"
#include "engine/graphics/Texture.h"
#include "testFont.h"

#include <gtest/gtest.h>

using namespace tess;

namespace {

const Asset<Font>& play() { return testFont(); }

float width(std::string_view text, FontStyle style = FontStyle::regular) {
    return measure(text, {.font = play(), .size = 100, .style = style}).x;
}

// Splits at line breaks by eating the text from the front. What follows the last break is added
// even if empty, so "a\n" gives two lines and "" gives one.
std::vector<std::string> linesOf(std::string text) {
    std::vector<std::string> lines;
    for (size_t end; (end = text.find('\n')) != std::string::npos; text.erase(0, end + 1))
        lines.push_back(text.substr(0, end));
    lines.push_back(text);
    return lines;
}

}

TEST(Utf8, CharactersGoThereAndBackAndBrokenOnesAreMarked) {
    // One character each of 1, 2, 3 and 4 bytes: ten bytes, but a count of four.
    std::string text = "aЖ€🎯";
    std::string back;
    for (size_t at = 0; at < text.size();) appendCharacter(back, readCharacter(text, at));
    EXPECT_EQ(back, text);
    EXPECT_EQ(characterCount(text), 4u);
    // In turn: a byte that never occurs in UTF-8, a sequence cut short, an overlong zero, a
    // surrogate, and a value above U+10FFFF.
    for (const char* broken : {"\xFF", "\xC3", "\xC0\x80", "\xED\xA0\x80", "\xF5\x80\x80\x80"}) {
        size_t at = 0;
        EXPECT_EQ(readCharacter(broken, at), U'\uFFFD');
        // Only one byte is skipped, so reading goes on at the very next byte and a good character
        // after a broken one is not lost.
        EXPECT_EQ(at, 1u);
    }
}

TEST(Text, IsMeasuredWithKerningInLatinAndCyrillic) {
    EXPECT_LT(width("AV"), width("A") + width("V"));
    EXPECT_LT(width("Год"), width("Г") + width("о") + width("д"));
    EXPECT_GT(width("ШИРОКО", FontStyle::bold), width("ШИРОКО"));
    EXPECT_FLOAT_EQ(measure("Text", {.font = play(), .size = 30}).x * 2, measure("Text", {.font = play(), .size = 60}).x);
    // lineSpacing lies between lines, so two lines have it once.
    EXPECT_FLOAT_EQ(measure("a\nb", {.font = play(), .size = 10, .lineSpacing = 3}).y, 2 * play()->lineHeight() * 10 + 3);
    EXPECT_EQ(width(""), 0);
    EXPECT_THROW(Font(Bytes{1, 2, 3}), std::runtime_error);
}

TEST(Text, MarkupColoursLettersAndHasNoWidth) {
    EXPECT_EQ(width("[FF0000]re[00ff00]d[-][-]!"), width("red!"));
    // The second [-] after d closes red, and [12345] has one digit too few for a colour, so its
    // seven signs are letters: twelve in all.
    auto layout = layOut("a[FF0000]b[00ff80]c[-]d[-][-]e[12345]", {.font = play()});
    // Zero alpha marks a letter without a colour from markup; addText() gives such letters the
    // colour of its caller.
    const Color32 own{0, 0, 0, 0}, red{255, 0, 0, 255}, green{0, 255, 128, 255};
    std::vector<Color32> colors;
    for (auto& letter : layout.letters) colors.push_back(letter.color);
    EXPECT_EQ(colors, (std::vector<Color32>{own, red, green, red, own, own, own, own, own, own, own, own}));
}

TEST(Text, StripLeavesNothingThatReadsAsMarkup) {
    const std::pair<const char*, const char*> cases[] = {
        {"[FF0000]Bob[-]", "Bob"},
        {"[clan] Bob", "[clan] Bob"},
        {"[FF00]x[GG0000]", "[FF00]x[GG0000]"},
        {"[FF[-]0000]Boss", "Boss"},
        {"[[-]-]x", "x"},
        {"Женя[-]", "Женя"},
        {"[", "["},
    };
    for (auto& [text, plain] : cases) EXPECT_EQ(strip(text), plain);
}

TEST(Text, WrapsAtBlanksAndSplitsOnlyWordsWiderThanALine) {
    TextFormat format{.font = play(), .size = 20};
    // Exactly the width of two words, so a line that just fits must not be broken.
    float room = measure("one two", format).x;
    EXPECT_EQ(wrap("one two three\nfour", format, room), "one two\nthree\nfour");
    EXPECT_EQ(wrap("", format, room), "");
    auto lines = linesOf(wrap("incomprehensibilities", format, room));
    EXPECT_GT(lines.size(), 2u);
    for (auto& line : lines) EXPECT_LE(measure(line, format).x, room);
    // No letter fits into a width of 1, yet each line takes one; otherwise wrapping could never
    // come to an end.
    EXPECT_EQ(linesOf(wrap("abc", format, 1)), (std::vector<std::string>{"a", "b", "c"}));
}

TEST(Text, WrappedLinesKeepTheirColoursWhenShownAlone) {
    TextFormat format{.font = play(), .size = 20};
    std::string text = "x [FF0000]red [00FF00]green[-] red[-] plain";
    std::string wrapped = wrap(text, format, measure("green", format).x);
    // Open colours are closed at the end of a line and opened again on the next, the whole stack
    // in its old order: green inside red needs two tags in front and two behind.
    EXPECT_EQ(wrapped, "x [FF0000]red[-]\n[FF0000][00FF00]green[-][-]\n[FF0000]red[-]\nplain");
    // Wrapping what is wrapped already must not pile up tags.
    EXPECT_EQ(wrap(wrapped, format, measure("green", format).x), wrapped);
}

TEST(Text, LinesAreAlignedInTheirWidth) {
    TextFormat format{.font = play(), .size = 20};
    float word = measure("word", format).x;
    EXPECT_EQ(layOut("word", format, 200, Alignment::left).letters[0].pen.x, 0);
    // The blank at the end does not count, or the word would stand short of the right edge.
    EXPECT_FLOAT_EQ(layOut("word ", format, 200, Alignment::right).letters[0].pen.x, 200 - word);
    EXPECT_FLOAT_EQ(layOut("word", format, 200, Alignment::center).letters[0].pen.x, (200 - word) / 2);
    // Without a width to align in, the widest line sets it.
    auto layout = layOut("wide line\nword", format, unlimited, Alignment::right);
    EXPECT_FLOAT_EQ(layout.lines[1].x + word, layout.size.x);
}

TEST(Text, ShrinksToItsBox) {
    TextFormat format{.font = play(), .size = 40};
    // Text that fits keeps its size; it is never enlarged to fill the box.
    EXPECT_EQ(fittingSize("ok", format, {500, 60}, false), 40);
    float size = fittingSize("a longer label", format, {150, 60}, false);
    format.size = size;
    EXPECT_LE(measure("a longer label", format).x, 150);
    // One more must be too wide, which shows that the size found is no smaller than it has to be.
    format.size = size + 1;
    EXPECT_GT(measure("a longer label", format).x, 150);
}

TEST(Text, LettersAreDrawnForTheirPlaceAndShareATexture) {
    Batch batch;
    TextFormat format{.font = play(), .size = 15};
    addText(batch, layOut("Ёлка [FF0000]x", format), format, {100, 50}, {255, 255, 255, 128});
    EXPECT_EQ(batch.sections().size(), 1u);
    ASSERT_EQ(batch.vertices().size(), 5 * 4u);    // the blank has none
    EXPECT_EQ(batch.vertices().front().color, (Color32{255, 255, 255, 128}));
    // Markup replaces red, green and blue, but the alpha of 128 still comes from the caller, so
    // coloured text fades along with the rest.
    EXPECT_EQ(batch.vertices().back().color, (Color32{255, 0, 0, 128}));
    Bounds bounds = batch.bounds();
    EXPECT_NEAR(bounds.min().x, 100, 2);
    // The place given is the upper left corner and y points up, so the letters hang below 50.
    EXPECT_LT(bounds.max().y, 50);

    // The part of the texture that a letter shows holds ink in the middle, and none at its rim.
    const Picture& atlas = batch.sections()[0].texture->picture();
    // Corners 0 and 2 lie opposite each other. The width serves for both axes, which relies on a
    // square atlas.
    Vector2 low = batch.vertices()[0].uv * float(atlas.width), high = batch.vertices()[2].uv * float(atlas.width);
    int ink = 0;
    for (int x = int(low.x); x < int(high.x); ++x) {
        for (int y = int(low.y) + 1; y < int(high.y); ++y) ink += atlas.at(x, y).a;
        EXPECT_EQ(atlas.at(x, int(low.y)).a, 0);
    }
    // A sum of alpha values: 2000 is about eight full pixels.
    EXPECT_GT(ink, 2000);
}
