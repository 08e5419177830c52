/*
 * Reads the name to show from a player's properties and puts clan tags before names.
 */
#include "game/core/shownName.h"

#include "engine/base/utf8.h"

namespace tess {

std::string shownName(const Table& properties, const std::string& otherwise) {
    constexpr size_t longest = 64;    // bytes, including the clan tag
    // The substitute for a missing name is shortened in the same way.
    return shortened(properties["@name"].as(otherwise), longest);
}

std::string nameWithClan(const std::string& name, const std::string& clanTag) {
    return "[" + upperCase(clanTag) + "]" + name;
}

}
