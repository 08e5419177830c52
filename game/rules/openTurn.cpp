#include "game/rules/openTurn.h"

#include "engine/physics/Physics.h"
#include "game/core/GameLayer.h"

#include <algorithm>

namespace tess {

namespace {

constexpr float farthest = 20, enough = 10;    // metres

// How far one sees at the height of the eyes and of the knees, straight on and a little to both sides.
float viewAt(Vector3 feet, Quaternion turn) {
    float nearest = farthest;
    for (float aside : {-15.f, 0.f, 15.f}) {
        const Vector3 way = turn * rotationAbout(up, aside) * forward;
        for (float height : {0.7f, 1.6f}) {
            const auto wall = physics::raycast(feet + up * height, way, nearest, GameLayerMask::solid);
            if (wall) nearest = wall->distance;
        }
    }
    return nearest;
}

// How far the ground goes on without an abyss.
float groundAt(Vector3 feet, Quaternion turn, float view) {
    constexpr float step = 2, deepest = 2.5f;    // metres
    for (float gone = step; gone < std::min(view, enough); gone += step) {
        const Vector3 there = feet + turn * forward * gone;
        if (!physics::raycast(there + up * 0.7f, -up, 0.7f + deepest, GameLayerMask::solid)) return gone;
    }
    return view;
}

}

Quaternion openTurn(Vector3 feet, Quaternion turn) {
    Quaternion best = turn;
    float longest = 0;
    for (float aside : {0.f, 45.f, -45.f, 90.f, -90.f, 135.f, -135.f, 180.f}) {
        const Quaternion tried = turn * rotationAbout(up, aside);
        const float open = groundAt(feet, tried, viewAt(feet, tried));
        if (open <= longest) continue;
        longest = open;
        best = tried;
        if (open >= enough) break;
    }
    return best;
}

}
