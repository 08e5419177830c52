#pragma once

#include "engine/scene/Template.h"

namespace tess {

// Marks a copy that the pool made.
class CachedObjectBehaviour : public Component {
    COMPONENT(CachedObjectBehaviour, Component)

public:
    Asset<Template> prototype;

private:
    friend class CachedObject;
    friend class CachedMasterBehaviour;
    bool isParked_ = false;
    uint32_t uses_ = 0;    // a hand-back that was meant for an earlier use is out of date
};

// The pool of shots, sparks, blood and sounds. A copy that was handed back is handed out again with its created and
// first-frame handlers run once more. A scene change empties the pool.
class CachedObject {
public:
    static Object& Instantiate(const Asset<Template>& original, Vector3 position, Quaternion rotation = noRotation);
    // Hands the object back after that time, in the next frame at the earliest. What is not from the pool is destroyed.
    static void Destroy(const Ref<Referable>& target, float seconds = 0);
    static void ClearCache();

    static constexpr size_t MAX_CACHED = 256;

private:
    friend class CachedMasterBehaviour;
    static Component& master();
    static void park(Object& object);
};

// Sits on the object below which the spare copies wait.
class CachedMasterBehaviour : public Component {
    COMPONENT(CachedMasterBehaviour, Component)

protected:
    void destroyed() override;

private:
    friend class CachedObject;
    Routine handBack(Ref<Referable> target, uint32_t use, float wait);
};

}
