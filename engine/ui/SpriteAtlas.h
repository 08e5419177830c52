#pragma once

#include "engine/base/Type.h"
#include "engine/ui/Length.h"

#include <unordered_map>

namespace tess {

class Texture;

// Many small pictures in one texture.
class SpriteAtlas : public Resource {
    RECORD(SpriteAtlas, Resource)

public:
    struct Entry {
        Rect uv;
        Vector2 size{0};            // in units
        Padding border;             // parts at the sides that keep their size, in units
        bool takesColor = false;    // it is white, and shows in the colour of the texts around it
    };

    SpriteAtlas() = default;
    SpriteAtlas(Asset<Texture> texture, std::unordered_map<Name, Entry> entries)
        : texture_(std::move(texture)), entries_(std::move(entries)) {}

    const Asset<Texture>& texture() const { return texture_; }
    const Entry* find(Name name) const;
    std::vector<Name> names() const;

private:
    Asset<Texture> texture_;
    std::unordered_map<Name, Entry> entries_;
};

}
