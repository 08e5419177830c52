#include "game/world/bottom.h"

#include "game/core/Tess.h"
#include "game/world/WorldHolderScript.h"

namespace tess {

// Avatars may fall below the map and be thrown above it.
bool isOnMap(Vector3 place) {
    constexpr float around = 50, above = 300, largest = 10'000;    // metres
    const bool isKnown = Tess::WHS && Tess::WHS->sizeX > 0;
    const float width = isKnown ? static_cast<float>(Tess::WHS->sizeX) + around : largest;
    const float length = isKnown ? static_cast<float>(Tess::WHS->sizeZ) + around : largest;
    const float height = isKnown ? static_cast<float>(Tess::WHS->sizeY) + above : largest;
    return place.x > -around && place.x < width && place.z > -around && place.z < length && place.y > hiddenBelow &&
           place.y < height;
}

}
