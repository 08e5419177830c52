/*
 * Reads a packed atlas into a table of entries and one texture behind them, and finds entries by
 * name. Sprites ask it for the place, size and border of a picture.
 */
#include "engine/ui/SpriteAtlas.h"

#include "engine/assets/Bundle.h"
#include "engine/base/ByteReader.h"
#include "engine/graphics/Texture.h"
#include "engine/ui/atlasPicture.h"

namespace tess {

namespace {

// As the content builder packs them: each with its name, place and size, and the picture behind them.
Asset<Resource> readAtlas(Bytes bytes, const std::string&) {
    ByteReader reader(bytes);
    std::unordered_map<Name, SpriteAtlas::Entry> entries;
    // The order of the reads is the format: a count, the entries, then the picture in all the
    // bytes left. A name that comes twice keeps the later numbers.
    for (uint32_t left = reader.read<uint32_t>(); left > 0; --left) {
        SpriteAtlas::Entry& entry = entries[reader.readText()];
        for (float* number : {&entry.uv.x, &entry.uv.y, &entry.uv.width, &entry.uv.height, &entry.size.x, &entry.size.y})
            *number = reader.read<float>();
        entry.takesColor = reader.read<bool>();
    }
    Asset<Texture> texture = atlasPicture(reader.readBytes(reader.left()));
    // Keeps filtering at an edge from taking in the opposite side.
    texture->repeats = false;
    return make<SpriteAtlas>(std::move(texture), std::move(entries));
}
const AssetReader atlases("sprites", &SpriteAtlas::staticType, readAtlas);

}

void SpriteAtlas::describe(Describe<SpriteAtlas>&) {}

const SpriteAtlas::Entry* SpriteAtlas::find(Name name) const {
    auto found = entries_.find(name);
    // Points into the table, so it must not outlive the atlas.
    return found == entries_.end() ? nullptr : &found->second;
}

std::vector<Name> SpriteAtlas::names() const {
    std::vector<Name> names;
    for (const auto& [name, entry] : entries_) names.push_back(name);
    return names;
}

}
