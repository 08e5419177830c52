#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace tess {

// The texts of all elements with this name, in the order of the document. Throws std::runtime_error when it isn't XML.
std::vector<std::string> xmlTexts(std::string_view document, std::string_view element);

}
