#include "tools/builder/map/Furniture.h"

#include "tools/builder/map/parts.h"

#include <algorithm>
#include <map>
#include <set>
#include <sstream>

namespace tess::builder {

namespace {

using Node = pugi::xml_node;

// A thing of the map, as its components describe it.
struct Reading {
    std::map<std::string, Matrix4> poses;    // of its objects
    std::vector<Spaces::Box> boxes;
    bool isMoved = false;                          // by players or by forces
    std::string exit;                              // the object before a locker
    std::vector<std::string> seats;                // of a vehicle
    std::string getOff;                            // from each seat to the place beside it
    std::vector<std::string> wired, beginnings;    // other things
    bool isExit = false, isLift = false, bringsVehicles = false;
};

std::vector<std::string> namesIn(const std::string& text) {
    std::vector<std::string> names;
    std::istringstream words(text);
    for (std::string word; words >> word;) names.push_back(word.substr(word.starts_with('#') ? 1 : 0));
    return names;
}

Reading readThing(Source& source, const MapPlan::Thing& thing) {
    Reading found;
    visitParts(source, thing, [&](const Node& object, const Matrix4& pose) {
        auto each = [&](const char* className, auto visit) {
            for (const Node& component : componentsOf(object, className)) visit(component);
        };
        auto text = [&](const Node& node, const char* field) {
            return thing.element.context().swapped(node.attribute(field).value());
        };
        found.poses.emplace(object.attribute("name").value(), pose);
        for (const char* mover : {"RigidBody", "SwingingDoor", "NewDoorScript", "TutorialDoor"})
            each(mover, [&](const Node&) { found.isMoved = true; });
        each("BoxCollider", [&](const Node& box) {
            if (!read(box, "isTrigger", false))
                found.boxes.push_back({pose, read(box, "center", Vector3(0)), read(box, "size", Vector3(1))});
        });
        each("HidePlace", [&](const Node& locker) { found.exit = namesIn(text(locker, "exitTransform")).at(0); });
        each("TransportScript", [&](const Node& vehicle) {
            found.seats = namesIn(text(vehicle, "driverTransform"));
            found.getOff = text(vehicle, "driverExitVector");
        });
        each("TransportRespawnScript", [&](const Node&) { found.bringsVehicles = true; });
        each("LiftScript", [&](const Node&) { found.isLift = true; });
        each("LukeExit", [&](const Node&) { found.isExit = true; });
        each("TriggerScript", [&](const Node& trigger) { found.isExit |= text(trigger, "type") == "exit"; });
        each("WireScript", [&](const Node& wire) {
            std::ranges::copy(namesIn(text(wire, "targetObj")), std::back_inserter(found.wired));
        });
        each("EscapeConfigLocal", [&](const Node& escape) {
            for (const Node& section : escape.children("milestones"))
                std::ranges::copy(namesIn(text(section, "chekcPoints")), std::back_inserter(found.beginnings));
        });
    });
    return found;
}

// A rider gets out on one side of his seat, or on the next side with room.
std::vector<Vector3> besides(const Reading& vehicle) {
    std::vector<Vector3> places;
    std::istringstream ways(vehicle.getOff);
    for (const std::string& seat : vehicle.seats) {
        std::string words;
        std::getline(ways, words, ',');
        Vector3 way(0);
        std::istringstream(words) >> way.x >> way.y >> way.z;
        const auto pose = vehicle.poses.find(seat);
        if (pose == vehicle.poses.end()) continue;
        for (const float turn : {0.f, 90.f, 180.f, 270.f})
            places.push_back(Vector3(pose->second * Vector4(rotationAbout(up, turn) * way, 1)));
    }
    return places;
}

}

Furniture::Furniture(Source& source, const MapPlan& plan) {
    std::vector<std::string> names;    // of the mechanisms
    std::multimap<std::string, Cell> wires;
    std::set<std::string> beginnings;
    for (const MapPlan::Thing& thing : plan.things) {
        const Reading found = readThing(source, thing);
        if (thing.item && !thing.item->area.empty()) {
            names.push_back(thing.element.text("name", ""));
            mechanisms.push_back(
                {{glm::min(thing.cell, thing.lastCell), glm::max(thing.cell, thing.lastCell)}, found.isLift, {}});
        }
        if (!found.isMoved) std::ranges::copy(found.boxes, std::back_inserter(boxes));
        if (found.isExit) exits.push_back(thing.position);
        if (!found.exit.empty() && found.poses.contains(found.exit))
            wayOuts.push_back({&thing, {Vector3(found.poses.at(found.exit)[3])}});
        if (!found.seats.empty()) wayOuts.push_back({&thing, besides(found)});
        if (found.bringsVehicles) wayOuts.push_back({&thing, {thing.position}});
        for (const std::string& target : found.wired) wires.emplace(target, thing.cell);
        beginnings.insert(found.beginnings.begin(), found.beginnings.end());
    }
    for (size_t i = 0; i < names.size(); ++i) {
        const auto [first, last] = wires.equal_range(names[i]);
        for (auto wire = first; wire != last; ++wire) mechanisms[i].switches.push_back(wire->second);
    }
    for (const MapPlan::Thing& thing : plan.things) {
        if (thing.element.text("tag", "").starts_with("Respawn") || beginnings.contains(thing.element.text("name", "")))
            starts.push_back({&thing, {thing.position}});
    }
}

}
