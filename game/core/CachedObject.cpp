#include "game/core/CachedObject.h"

#include "engine/scene/World.h"

#include <unordered_map>

namespace tess {

namespace {

std::unordered_map<Asset<Template>, std::vector<Ref<Object>>> spares;
Ref<CachedMasterBehaviour> theMaster;

Ref<CachedObjectBehaviour> markerOf(const Ref<Referable>& target) {
    Ref<Object> object = target.as<Object>();
    return object ? object->getBelow<CachedObjectBehaviour>(true) : nullptr;
}

}

void CachedObjectBehaviour::describe(Describe<CachedObjectBehaviour>&) {}
void CachedMasterBehaviour::describe(Describe<CachedMasterBehaviour>&) {}

void CachedMasterBehaviour::destroyed() { CachedObject::ClearCache(); }

Component& CachedObject::master() {
    if (!theMaster) theMaster = world().place(std::make_unique<Object>("CachedMaster")).add<CachedMasterBehaviour>();
    return *theMaster;
}

Object& CachedObject::Instantiate(const Asset<Template>& original, Vector3 position, Quaternion rotation) {
    auto& waiting = spares[original];
    while (!waiting.empty()) {
        Ref<Object> spare = waiting.back();
        waiting.pop_back();
        if (!spare || spare->markedForRemoval()) continue;
        Ref<CachedObjectBehaviour> marker = markerOf(spare);
        marker->isParked_ = false;
        ++marker->uses_;
        spare->setParent(nullptr);
        spare->transform().setPose(position, rotation);
        spare->setActive(true);
        spare->renew();
        return *spare;
    }
    Object& made = copy(original, position, rotation);
    Ref<CachedObjectBehaviour> marker = made.getBelow<CachedObjectBehaviour>(true);
    if (!marker) marker = made.add<CachedObjectBehaviour>();
    marker->prototype = original;
    return made;
}

void CachedObject::Destroy(const Ref<Referable>& target, float seconds) {
    Ref<CachedObjectBehaviour> marker = markerOf(target);
    CachedMasterBehaviour& host = static_cast<CachedMasterBehaviour&>(master());
    host.startRoutine(host.handBack(target, marker ? marker->uses_ : 0, seconds));
}

Routine CachedMasterBehaviour::handBack(Ref<Referable> target, uint32_t use, float wait) {
    if (wait > 0)
        co_await seconds(wait);
    else
        co_await nextFrame();
    Ref<CachedObjectBehaviour> marker = markerOf(target);
    if (!marker) {
        destroy(target);
        co_return;
    }
    if (marker->isParked_ || marker->uses_ != use) co_return;
    CachedObject::park(*target.as<Object>());
}

void CachedObject::park(Object& object) {
    Ref<CachedObjectBehaviour> marker = markerOf(object);
    auto& waiting = spares[marker->prototype];
    if (waiting.size() > MAX_CACHED) {
        destroy(object);
        return;
    }
    object.setActive(false);
    object.setParent(&master().object());
    marker->isParked_ = true;
    waiting.push_back(object);
}

void CachedObject::ClearCache() { spares.clear(); }

}
