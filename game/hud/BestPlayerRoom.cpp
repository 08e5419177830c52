/*
 * Dresses one figure on the stand and shows or hides it for the screens in front. The static
 * methods look up the room in the world and do nothing if there is none. The figure is made at the
 * first show() and then reused, so clear() merely switches it off.
 */
#include "game/hud/BestPlayerRoom.h"

#include "engine/animation/Animator.h"
#include "engine/graphics/BlobShadow.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/core/packs.h"
#include "game/player/DressScript.h"
#include "game/server/InventoryScript.h"

namespace tess {

void BestPlayerRoom::describe(Describe<BestPlayerRoom>& room) { room.field("stand", &BestPlayerRoom::stand); }

void BestPlayerRoom::show(const std::string& look, bool cheers) {
    if (const Ref<BestPlayerRoom> room = world().first<BestPlayerRoom>()) room->dress(look, cheers);
}

void BestPlayerRoom::clear() {
    const Ref<BestPlayerRoom> room = world().first<BestPlayerRoom>();
    if (room && room->figure_) room->figure_->setActive(false);
}

void BestPlayerRoom::dress(const std::string& look, bool cheers) {
    static const Name best = "BEST";
    if (!figure_) {
        // Without the pack the stand stays empty, and the next show() tries again.
        if (!Tess::ASS5 || !Tess::ASS5->figure) return;
        figure_ = copy(Tess::ASS5->figure);
        figure_->setParent(stand.get(), Reparent::resetPose);
        if (Ref<BlobShadow> shadow = figure_->get<BlobShadow>()) shadow->ground = 0;
    }
    // A reused figure may have been switched off by clear().
    figure_->setActive(true);
    const Ref<DressScript> dress = figure_->get<DressScript>();
    dress->DressSkin(look);
    dress->SetView(true);
    // Set on every call, so a figure that cheered before stops when the next look comes without
    // cheers.
    if (const Ref<Animator> animator = figure_->get<Animator>()) animator->setBool(best, cheers);
}

}
