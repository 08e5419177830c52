/*
 * Derives an asset's name from its path, and loads the asset when it is first asked for.
 */
#include "game/core/references.h"

#include "game/core/Tess.h"

namespace tess {

std::string ObjectRef::name() const {
    std::string file = path.substr(path.rfind('/') + 1);
    // "a/gun.png" gives "gun". Without a slash or a dot, the searches leave the text whole.
    return file.substr(0, file.rfind('.'));
}

const Asset<Resource>& ObjectRef::load(const Type& kind) const {
    if (!_go && !path.empty()) _go = Tess::LoadAssetAtPath(path, kind);
    return _go;
}

void ObjectRef::parseAs(std::string_view text, Links& links, const Type& kind) {
    path = text;
    // Drops the asset of the former path, or load() would go on returning it.
    _go = {};
    if (!text.empty()) links.expect(text, kind);
}

}
