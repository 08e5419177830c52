#pragma once

#include "engine/physics/Physics.h"

namespace tess {

// The layers that the code names. The file content/layers.txt lists all layers and the pairs that don't collide.
struct GameLayer {
    static constexpr int Default = 0;       // solid scenery
    static constexpr int World = 8;         // the cubes
    static constexpr int ThisPlayer = 9;    // this client's own avatar
    static constexpr int Player = 10;       // all other avatars
    static constexpr int Monster = 12;      // the roots of monsters
    static constexpr int Item = 13;
    static constexpr int Editor = 14;
    static constexpr int Vehicle = 15;      // the roots of vehicles
    static constexpr int Bones = 17;        // colliders on the bones of avatars and monsters
    static constexpr int Spectator = 18;    // an avatar that is dead or hidden
    static constexpr int WeaponDrop = 20;
    static constexpr int shootable = 23;
};

constexpr LayerMask layerBits(auto... layers) { return (layerBit(layers) | ...); }

// Layers for rays and overlap queries.
struct GameLayerMask {
    static constexpr LayerMask solid = layerBits(GameLayer::Default, GameLayer::World);
    static constexpr LayerMask other_objects =
        layerBits(GameLayer::Default, GameLayer::Player, GameLayer::Monster, GameLayer::Item, GameLayer::Vehicle);
    static constexpr LayerMask items = layerBit(GameLayer::Item);
    static constexpr LayerMask itemsAndSoid = items | solid;
    static constexpr LayerMask this_player = layerBit(GameLayer::ThisPlayer);
    static constexpr LayerMask player = layerBit(GameLayer::Player);
    static constexpr LayerMask bones = layerBit(GameLayer::Bones);
    static constexpr LayerMask shootable = layerBit(GameLayer::shootable);
    static constexpr LayerMask other_objects_and_bones = other_objects | bones;
    static constexpr LayerMask obstacles = (solid | other_objects | this_player) & ~items;
    static constexpr LayerMask all = solid | other_objects_and_bones | shootable;    // all but this client's avatar
};

}
