#include "game/world/mapItems.h"

#include "game/core/CachedObject.h"

namespace tess {

bool isBeginning(float createdAt) {
    constexpr float quietBeginning = 5;    // seconds without sounds after an item's creation
    return gameTime() - createdAt <= quietBeginning;
}

void playAt(const Component& item, const Asset<Template>& sound, float createdAt) {
    if (sound && !isBeginning(createdAt)) CachedObject::Instantiate(sound, item.transform().position());
}

}
