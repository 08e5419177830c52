#include "game/weapons/hazards.h"

#include "engine/net/Connection.h"
#include "engine/net/NetworkView.h"
#include "engine/scene/World.h"
#include "game/core/GameUtils.h"
#include "game/core/gameTypes.h"
#include "game/referee/HazardReferee.h"
#include "game/weapons/PlacedDevice.h"
#include "game/weapons/attacks.h"
#include "game/weapons/flights.h"

namespace tess {

namespace {

// The hazards of one object.
std::vector<const Hazard*> hazardsOf(const NetworkView& view, const Ref<NetworkPlayer>& member) {
    std::vector<const Hazard*> found;
    const Ref<PlacedDevice> device = view.get<PlacedDevice>();
    if (device && !device->isPlaced()) return found;
    for (Component* component : view.object().components()) {
        const auto* hazard = dynamic_cast<const Hazard*>(component);
        if (hazard && (view.player() == member || hazard->isUsedBy(member))) found.push_back(hazard);
    }
    return found;
}

std::string objectionToGrenades(const Victim& victim, const HazardReferee& referee, const Ref<NetworkPlayer>& member) {
    std::string objection = "nothing there does that";
    for (const std::shared_ptr<Flight>& flight : flights().of(member ? member->number() : 0, steadyTime())) {
        if (!launchersOf(flight->projectile).empty()) continue;
        objection = referee.objectionToBlast(*flight);
        if (objection.empty() && flight->hurts(victim.id, victim.isCovered)) return "";
        if (objection.empty()) objection = "it has hurt already";
        objection += "\n  flight: " + flight->way.table(steadyTime());
    }
    return objection;
}

}

bool blastReaches(Vector3 blast, Vector3 victim) { return GameUtils::ExplosionRaycast(blast, victim, 1) > 0; }

std::string objectionToHazard(const Attack& attack, const Victim& victim, const Ref<NetworkPlayer>& member, double late,
                              Harms& harms) {
    const HazardReferee referee{victim.way, late, victim.since, blastReaches};
    std::string objection = "nothing there does that";
    if (attack.weaponType == WeaponType::Grenade) {
        objection = objectionToGrenades(victim, referee, member);
        if (objection.empty()) return "";
    }
    // The hit names the hazard itself, or the avatar that owns the hazard.
    for (const Ref<NetworkView>& view : world().all<NetworkView>(true)) {
        if (attack.killer < 0 && view->id != idOfKiller(attack.killer)) continue;
        for (const Hazard* hazard : hazardsOf(*view, member)) {
            const Hazard::Harm harm = hazard->harm();
            if (harm.cause != attack.weaponType) continue;
            objection = referee.objectionToHarm(harm, view->transform().position(), attack.damage);
            if (objection.empty() && harms.take(view->id, harm.pause, victim.isCovered, steadyTime(), late)) return "";
            if (objection.empty()) objection = "it doesn't hurt so often";
            Way hazards;
            hazards.add({steadyTime(), view->transform().position()});
            objection += "\n  hazard: " + hazards.table(steadyTime());
        }
    }
    return objection;
}

}
