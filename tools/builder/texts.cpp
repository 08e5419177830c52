/*
 * Passes on the text of a source unchanged, as bytes.
 */
#include "tools/builder/Recipe.h"

namespace tess::builder {

namespace {

void copyText(Source& source) {
    const std::string text = source.text();
    source.write("txt", Bytes(text.begin(), text.end()));
}
const Recipe texts("txt", copyText);

}

}
