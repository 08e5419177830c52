#include "game/core/networkTemplates.h"

#include <unordered_map>

namespace tess {

namespace {

std::unordered_map<std::string, Asset<Template>>& templates() {
    static auto& templates = *new std::unordered_map<std::string, Asset<Template>>;
    return templates;
}

}

void addNetworkTemplate(const Asset<Template>& made) {
    if (!made) return;
    Asset<Template>& known = templates()[made->root().name()];
    if (!known) known = made;
}

void addNetworkTemplates(const List<Asset<Template>>& made) {
    for (const Asset<Template>& one : made) addNetworkTemplate(one);
}

Asset<Template> findNetworkTemplate(std::string_view name) {
    auto found = templates().find(std::string(name));
    return found == templates().end() ? nullptr : found->second;
}

}
