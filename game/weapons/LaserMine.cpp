#include "game/weapons/LaserMine.h"

#include "engine/physics/Physics.h"
#include "engine/scene/Object.h"
#include "game/core/GameLayer.h"

namespace tess {

void LaserMine::describe(Describe<LaserMine>& mine) { mine.field("line", &LaserMine::line); }

void LaserMine::start() {
    if (isLate()) return remove();
    Transform& beam = line->transform();
    const float longest = beam.localScale().z;
    if (auto end = physics::raycast(beam.position(), beam.forward(), longest, GameLayerMask::itemsAndSoid))
        beam.setLocalScale({1, 1, end->distance});
    if (activationTime > 0) startRoutine(DiactiveActiveLine());
}

// The beam shows once the mine is armed.
Routine LaserMine::DiactiveActiveLine() {
    line->setActive(false);
    co_await realSeconds(activationTime);
    line->setActive(true);
}

void LaserMine::stream(ViewStream& stream, const CallInfo&) {
    if (stream.isWriting()) {
        stream.write(transform().angles());
        stream.write(line->transform().localScale());
    } else {
        transform().setRotation(stream.read<Vector3>());
        line->transform().setLocalScale(stream.read<Vector3>());
    }
}

}
