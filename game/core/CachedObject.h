#pragma once

#include "engine/scene/Template.h"

namespace tess {

// Marks a copy that the pool has made.
class CachedObjectBehaviour : public Component {
    COMPONENT(CachedObjectBehaviour, Component)

public:
    Asset<Template> prototype;

private:
    friend class CachedObject;
    friend class CachedMasterBehaviour;
    bool isParked_ = false;
    uint32_t uses_ = 0;    // counts uses, so that a delayed return of an earlier use is ignored
};

// The pool of shots, sparks, blood and sounds. A copy that is taken from the pool again runs its created and first-frame
// handlers once more. A scene change empties the pool.
class CachedObject {
public:
    static Object& Instantiate(const Asset<Template>& original, Vector3 position, Quaternion rotation = noRotation);
    // Returns the object to the pool after `seconds`, in the next frame at the earliest. Other objects are destroyed.
    static void Destroy(const Ref<Referable>& target, float seconds = 0);
    static void ClearCache();

    static constexpr size_t MAX_CACHED = 256;

private:
    friend class CachedMasterBehaviour;
    static Component& master();
    static void park(Object& object);
};

// Marks the object whose children are the unused copies.
class CachedMasterBehaviour : public Component {
    COMPONENT(CachedMasterBehaviour, Component)

protected:
    void destroyed() override;

private:
    friend class CachedObject;
    Routine handBack(Ref<Referable> target, uint32_t use, float wait);
};

}
