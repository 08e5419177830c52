#include "engine/base/ByteWriter.h"
#include "tools/builder/Recipe.h"

#include <sstream>

namespace tess::builder {

namespace {

// "regular FILE" and, where there is one, "bold FILE": the font files as Debian's packages install them.
void buildFont(Source& source) {
    std::string regular, bold, line;
    std::istringstream lines(source.text());
    for (int number = 1; std::getline(lines, line); ++number) {
        std::istringstream words(line);
        std::string face, file;
        if (!(words >> face)) continue;
        if (!(words >> file) || (face != "regular" && face != "bold"))
            throw Mistake(number, "a line of a font is \"regular FILE\" or \"bold FILE\"");
        (face == "bold" ? bold : regular) = source.read(file);
    }
    if (regular.empty()) throw Mistake(0, "the font has no regular face");
    ByteWriter font;
    font.write(static_cast<uint32_t>(regular.size()));
    font.write(ByteView(regular));
    font.write(ByteView(bold));
    source.write("font", font.take());
}
const Recipe fonts("font", buildFont);

}

}
