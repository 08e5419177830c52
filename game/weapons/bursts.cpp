/*
 * Carries out effects that do their work in start and need their values by then. The maker sends
 * these through the Set methods registered in describe, so the messages have to arrive before
 * start runs. The freeze acts on the pawns that run on this client, while the ammunition and the
 * networked object are left to the client whose own avatar has the given id. The last two remove
 * themselves afterwards.
 */
#include "game/weapons/bursts.h"

#include "engine/audio/AudioSource.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/World.h"
#include "game/core/serverCodes.h"
#include "game/weapons/ArmedPawn.h"

#include <set>

namespace tess {

namespace {

// None if this client has no avatar or the id is another's. The callers rely on this to act on a
// single client.
Ref<ArmedPawn> ownAvatar(int id) {
    const Ref<ArmedPawn> own = ArmedPawn::own();
    return own && own->onlineId == id ? own : nullptr;
}

}

void MagicFreezeScript::describe(Describe<MagicFreezeScript>& burst) {
    burst.field("explosionRadius", &MagicFreezeScript::explosionRadius)
        .field("freezeTime", &MagicFreezeScript::freezeTime)
        .method("SetDamageParam", &MagicFreezeScript::SetDamageParam);
}

// Without this message the killer stays 0 and the team -1, and the thrower isn't spared by his own
// id.
void MagicFreezeScript::SetDamageParam(const Asset<DamageMessage>& source) {
    _killer = source->id_killer;
    _team = source->team;
}

// Each client freezes the pawns that it runs.
void MagicFreezeScript::start() {
    // A pawn may have several colliders in the sphere; the set lets it freeze once.
    std::set<Pawn*> frozen;
    for (const Ref<Collider>& collider : physics::overlapSphere(transform().position(), explosionRadius)) {
        const Ref<Pawn> pawn = collider->object().getInParents<Pawn>();
        // The order matters: only a pawn that exists and runs here gets into the set.
        if (!pawn || !pawn->runsHere() || !frozen.insert(pawn.get()).second) continue;
        // A pawn without a network view can't be told from the thrower's, so it freezes.
        if (const Ref<NetworkView> view = pawn->view(); view && view->id == _killer) continue;
        auto freeze = make<FreezeStruct>();
        freeze->team = _team;
        freeze->freezeTime = freezeTime;
        pawn->object().send("Freeze", freeze);
    }
}

void MagicBullets::describe(Describe<MagicBullets>& burst) {
    burst.field("playerId", &MagicBullets::playerId)
        .field("bulletsToRestore", &MagicBullets::bulletsToRestore)
        .method("SetParameters", &MagicBullets::SetParameters);
}

void MagicBullets::start() {
    // Other clients skip this part, but still play the sound and remove the object.
    if (const Ref<ArmedPawn> avatar = ownAvatar(playerId)) {
        std::string code;
        // The counts are joined without separators, so their order in the list is what tells the
        // kinds apart.
        for (int rounds : bulletsToRestore) code += GetServerCode(rounds, 2);
        avatar->RestoreBullets(code);
        // Moves to the avatar before the sound starts, so that it is heard from there.
        transform().setPosition(avatar->transform().position());
    }
    if (const Ref<AudioSource> sound = get<AudioSource>()) sound->play();
    // Leaves a second for the sound.
    destroy(owner(), 1);
}

void MagicNetworkInst::describe(Describe<MagicNetworkInst>& spawner) {
    spawner.field("playerId", &MagicNetworkInst::playerId)
        .field("resourceName", &MagicNetworkInst::resourceName)
        .method("SetParameters", &MagicNetworkInst::SetParameters)
        .method("SetParametersPos", &MagicNetworkInst::SetParametersPos)
        .method("SetParametersPoint", &MagicNetworkInst::SetParametersPoint);
}

void MagicNetworkInst::start() {
    // If each client did this, there would be one networked object for each of them.
    if (const Ref<ArmedPawn> avatar = ownAvatar(playerId)) {
        // The object faces from its place towards the shot point. It learns its owner only if the
        // creation succeeded.
        if (Ref<Object> made = realtime().create(resourceName, pos, lookRotation(shotPoint - pos)))
            made->sendRequired("SetOwner", avatar);
    }
    // Goes at once and on each client, since nothing is left to do here.
    destroy(object());
}

}
