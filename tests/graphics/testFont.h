/*
 * Reads the regular and the bold face on the first call and shares them afterwards; the asset is
 * never deleted, so static destructors may still use it.
 */
#pragma once

#include "engine/graphics/Font.h"

#include <fstream>

namespace tess {

inline const Asset<Font>& testFont() {
    static const auto& font = *new Asset<Font>([] {
        auto read = [](const std::string& face) -> Bytes {
            std::ifstream file("/usr/share/fonts/truetype/play/Play-" + face + ".ttf", std::ios::binary);
            return {std::istreambuf_iterator<char>(file), {}};
        };
        return make<Font>(read("Regular"), read("Bold"));
    }());
    return font;
}

}
