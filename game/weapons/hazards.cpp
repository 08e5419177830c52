/*
 * Decides whether a reported hit can come from a hazard or from the blast of a flight.
 * objectionToHazard tries thrown grenades first, if the hit names one, and then the hazards in the
 * world; objectionToBlast goes through the member's recorded flights. HazardReferee judges place
 * and time, while Harms and the Flight keep account of what has already hurt. The first cause
 * without an objection ends the search with an empty text; otherwise the objections are gathered
 * for the log.
 */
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

#include <set>

namespace tess {

namespace {

// The hazards of one object.
std::vector<const Hazard*> hazardsOf(const NetworkView& view, const Ref<NetworkPlayer>& member) {
    std::vector<const Hazard*> found;
    const Ref<PlacedDevice> device = view.get<PlacedDevice>();
    // A device that isn't placed yet harms nobody.
    if (device && !device->isPlaced()) return found;
    for (Component* component : view.object().components()) {
        const auto* hazard = dynamic_cast<const Hazard*>(component);
        // Also tells the hazard whether the member owns the object, since some may count for
        // others too.
        if (hazard && hazard->isUsedBy(member, view.player() == member)) found.push_back(hazard);
    }
    return found;
}

// Several things may have caused the hit, so the log tells what speaks against each of them.
void add(std::string& objections, const std::string& objection, const Way& way) {
    // Only the second and later objections begin with "or".
    objections += (objections.empty() ? "" : "\n  or ") + objection + "\n  its way: " + way.table(steadyTime());
}

}

// Starts with a full share, so the answer depends only on what the walls leave of it.
bool blastReaches(Vector3 blast, Vector3 victim) { return GameUtils::ExplosionRaycast(blast, victim, 1) > 0; }

std::string objectionToHazard(const Attack& attack, const Victim& victim, const Ref<NetworkPlayer>& member, double late,
                              Harms& harms) {
    const HazardReferee referee{victim.way, late, victim.since, blastReaches};
    std::string objections;
    // If no grenade fits, its objections are kept and the hazards below still get their chance.
    if (attack.weaponType == WeaponType::Grenade) {
        objections = objectionToBlast("", victim, member, late);
        if (objections.empty()) return "";
    }
    // Bursts are only collected in the loop. harms.takeBurst decides about them together, once all
    // that fit are known.
    std::set<int> bursts;
    // The hit names the hazard itself, or the avatar that owns the hazard.
    for (const Ref<NetworkView>& view : world().all<NetworkView>(true)) {
        // A negative killer narrows the search to one view. With any other, all views are looked
        // at, and hazardsOf picks those that this member can use.
        if (attack.killer < 0 && view->id != idOfKiller(attack.killer)) continue;
        for (const Hazard* hazard : hazardsOf(*view, member)) {
            const Hazard::Harm harm = hazard->harm();
            if (harm.cause != attack.weaponType) continue;
            const Vector3 place = view->transform().position();
            const std::string objection = referee.objectionToHarm(harm, place, attack.damage);
            // A pause of 0 marks a hazard that bursts instead of hurting again and again.
            const bool isBurst = harm.pause == 0;
            // The order matters: harms is asked only about a harm that the referee accepts, so a
            // hazard out of reach doesn't use up its turn.
            if (objection.empty() && !isBurst && harms.take(view->id, harm.pause, steadyTime(), late)) return "";
            if (objection.empty() && isBurst) bursts.insert(view->id);
            // A hazard has no recorded way, so the log gets its present place as a single point.
            Way way;
            way.add({steadyTime(), place});
            // A fitting burst gets this text as well, but it is seen only if takeBurst refuses
            // below.
            add(objections, objection.empty() ? "it doesn't hurt so often" : objection, way);
        }
    }
    const int number = member ? member->number() : 0;
    if (!bursts.empty() && harms.takeBurst(number, bursts, victim.isCovered, steadyTime())) return "";
    return objections.empty() ? "nothing there does that" : objections;
}

std::string objectionToBlast(const std::string& projectile, const Victim& victim, const Ref<NetworkPlayer>& member,
                             double late) {
    const HazardReferee referee{victim.way, late, victim.since, blastReaches};
    std::string objections;
    for (const std::shared_ptr<Flight>& flight : flights().of(member ? member->number() : 0, steadyTime())) {
        // Without a name any thrown flight may fit; with one, only flights of that projectile.
        if (projectile.empty() ? !flight->isThrown : flight->projectile != projectile) continue;
        if (!flight->doesDamage) continue;
        const std::string objection = referee.objectionToBlast(*flight);
        // The flight is asked last, so that one out of reach doesn't count this victim as hurt.
        if (objection.empty() && flight->hurts(victim.id, victim.isCovered)) return "";
        add(objections, objection.empty() ? "it has hurt already" : objection, flight->way);
    }
    return objections.empty() ? "nobody has seen it fly" : objections;
}

}
