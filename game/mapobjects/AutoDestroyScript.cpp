#include "game/mapobjects/AutoDestroyScript.h"

#include "engine/base/Random.h"
#include "engine/net/Realtime.h"
#include "game/core/CachedObject.h"

namespace tess {

void AutoDestroyScript::describe(Describe<AutoDestroyScript>& end) {
    end.field("timeToDestroy", &AutoDestroyScript::timeToDestroy)
        .field("random", &AutoDestroyScript::random)
        .field("randomMin", &AutoDestroyScript::randomMin)
        .field("randomMax", &AutoDestroyScript::randomMax)
        .field("nonDestroy", &AutoDestroyScript::nonDestroy)
        .method("DestroyDelay", &AutoDestroyScript::DestroyDelay)
        .method("DestroyDelayAlpha", &AutoDestroyScript::DestroyDelay);
}

void AutoDestroyScript::start() {
    if (nonDestroy) return;
    if (random) timeToDestroy = randomFloat(randomMin, randomMax);
    Ref<NetworkView> view = get<NetworkView>();
    if (!view)
        CachedObject::Destroy(owner(), timeToDestroy);
    else if (view->isMine())
        invoke("DestroyDelay", timeToDestroy);
}

void AutoDestroyScript::DestroyDelay() { realtime().destroy(object()); }

}
