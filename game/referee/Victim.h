#pragma once

#include "game/referee/Way.h"
#include "game/referee/delays.h"

#include <utility>

namespace tess {

// An avatar or a thing that is hit, as the member who sends the hit may have seen it.
struct Victim {
    int id = 0;    // network id
    Way way = {};
    double since = 0;          // others may have seen the victim where it was since then
    float stride = 1.5f;       // metres between a copy and its model in a sprint
    bool isCovered = false;    // sits in a vehicle or a hiding place, which passes its own hits on
    int health = 0;
    int parts = 1;    // that a burst hits one by one

    static constexpr int partsOfVehicle = 8;    // also of a monster; a burst hits everybody who sits there as often

    // A monster or a vehicle. The client that judges hits on it runs it, and knows its way.
    static Victim thing(int id, Way way, Vector3 place, double now, double late) {
        way.add({now, place});
        return {.id = id,
                .way = std::move(way),
                .since = now - delays::roundTrip - late,
                .stride = 2.5f,
                .isCovered = true,
                .parts = partsOfVehicle};
    }
};

}
