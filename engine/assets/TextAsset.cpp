/*
 * Registers a reader for "txt" that puts the text of the given bytes, unexamined, into a new
 * TextAsset.
 */
#include "engine/assets/TextAsset.h"

#include "engine/assets/Bundle.h"

namespace tess {

namespace {

Asset<Resource> readText(Bytes bytes, const std::string&) {
    Asset<TextAsset> asset = make<TextAsset>();
    asset->text = ByteView(bytes).text();
    return asset;
}
const AssetReader texts("txt", &TextAsset::staticType, readText);

}

void TextAsset::describe(Describe<TextAsset>&) {}

}
