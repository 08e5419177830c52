/*
 * Builds and moves the parts of doors, lifts and force fields. Values come from a map record
 * through LoadMap and SetParameters, or from a prebuilt scene through start; both ways end in
 * RecreateSamples, which makes the parts and calls showStatus. Commands only ask the hub, and the
 * status changes when UpdateParameters arrives. For doors and fields, showStatus then loosens the
 * parts and enables the component. update slides door layers towards the status, and the component
 * disables itself once all parts have settled.
 */
#include "game/world/ActionAreaScript.h"

#include "engine/audio/AudioSource.h"
#include "engine/graphics/MeshRenderer.h"
#include "engine/graphics/ParticleSystem.h"
#include "engine/physics/BoxCollider.h"
#include "engine/scene/World.h"
#include "game/core/Tess.h"
#include "game/world/CubeGen.h"
#include "game/world/WorldCubes.h"
#include "game/world/WorldHolderScript.h"
#include "game/world/barriers.h"
#include "game/world/mapItems.h"

#include <stdexcept>

namespace tess {

void ActionAreaScript::describe(Describe<ActionAreaScript>& area) {
    area.field("x1", &ActionAreaScript::x1)
        .field("y1", &ActionAreaScript::y1)
        .field("z1", &ActionAreaScript::z1)
        .field("x2", &ActionAreaScript::x2)
        .field("y2", &ActionAreaScript::y2)
        .field("z2", &ActionAreaScript::z2)
        .field("type", &ActionAreaScript::areaType)
        .field("materialType", &ActionAreaScript::materialType)
        .field("status", &ActionAreaScript::status)
        .field("coordState", &ActionAreaScript::coordState)
        .field("soundType", &ActionAreaScript::soundType)
        .field("prop1", &ActionAreaScript::prop1)
        .field("prop2", &ActionAreaScript::prop2)
        .field("prop3", &ActionAreaScript::prop3)
        .field("id", &ActionAreaScript::id)
        .field("sample", &ActionAreaScript::sample)
        .method("Command_On", &ActionAreaScript::Command_On)
        .method("Command_Off", &ActionAreaScript::Command_Off)
        .method("Command_Toggle", &ActionAreaScript::Command_Toggle)
        .method("UpdateParameters", &ActionAreaScript::UpdateParameters);
}

void ActionAreaScript::created() { createdAt_ = gameTime(); }

// Areas of prebuilt scenes make their parts here; those of byte maps already have them.
void ActionAreaScript::start() {
    // A lift puts nothing into AAsamples, so it passes this check even after SetParameters and has
    // its shaft filled again.
    if (!AAsamples.empty()) return;
    coordState = status == 1 ? 1.f : 0.f;
    RecreateSamples();
}

// Records of map files

void ActionAreaScript::SetParameters(int x1, int y1, int z1, int x2, int y2, int z2, int type, int materialType, int status,
                                     int coordState, int soundType, int prop1, int prop2, int prop3, int id) {
    // Both checks come before the first assignment, so a record that throws leaves the area's
    // values and parts as they were.
    if (type < 0 || type >= typeCount)
        throw std::invalid_argument("there is no action area of type " + std::to_string(type));
    if (CubeGen::ASS && (materialType < 0 || materialType >= static_cast<int>(CubeGen::ASS->blockTypes.size())))
        throw std::invalid_argument("there is no cube of type " + std::to_string(materialType) + " for an action area");
    const Cell last = CubeGen::WCS ? Cell(CubeGen::WCS->sizeX, CubeGen::WCS->sizeY, CubeGen::WCS->sizeZ) - 1 : Cell(255);
    const Cell a = glm::clamp(Cell(x1, y1, z1), Cell(0), last), b = glm::clamp(Cell(x2, y2, z2), Cell(0), last);
    std::tie(this->x1, this->y1, this->z1) = std::tie(a.x, a.y, a.z);
    std::tie(this->x2, this->y2, this->z2) = std::tie(b.x, b.y, b.z);
    areaType = type;
    this->materialType = materialType;
    this->status = status;
    this->coordState = static_cast<float>(coordState) / 255;
    this->soundType = soundType;
    this->prop1 = prop1;
    this->prop2 = prop2;
    this->prop3 = prop3;
    this->id = id;
    RecreateSamples();
}

void ActionAreaScript::SaveMap(TessStream& stream) const {
    // One byte a value, in the order that LoadMap reads. An id of -1 is written as 255, and
    // coordState isn't part of the record.
    for (int value : {x1, y1, z1, x2, y2, z2, areaType, materialType, status, soundType, prop1, prop2, prop3, id})
        stream.WriteByte(static_cast<uint8_t>(value));
}

void ActionAreaScript::LoadMap(TessStream& stream) {
    std::array<int, 14> record{};
    for (int& value : record) value = stream.ReadByte();
    const auto& [x1, y1, z1, x2, y2, z2, type, material, newStatus, sound, p1, p2, p3, number] = record;
    // The record has no coordState, so the current one is passed on. In a new area it is 1, so a
    // door loaded with status 0 starts open and update slides it shut.
    SetParameters(x1, y1, z1, x2, y2, z2, type, material, newStatus, roundedToInt(coordState * 255), sound, p1, p2, p3,
                  number);
}

// Switching

void ActionAreaScript::ask(int status) const {
    if (Tess::WHS && Tess::WHS->hub) Tess::WHS->hub->SetAAParameters(id, status);
}

void ActionAreaScript::UpdateParameters(int newStatus) {
    if (std::exchange(status, newStatus) == newStatus) return;
    if (const Ref<AudioSource> sound = get<AudioSource>(); sound && !isBeginning(createdAt_)) sound->play();
    showStatus();
}

void ActionAreaScript::showStatus() {
    if (areaType == lift) {
        for (const Ref<ParticleSystem>& particles : object().getAllBelow<ParticleSystem>())
            particles->emits = (particles->object().name() == "on") == (status != 0);
        return;
    }
    if (areaType == forceField && !AAsamples.empty()) AAsamples[0]->setActive(status == 1);
    for (const Ref<Object>& part : AAsamples) loosen(*part);
    setEnabled(true);
}

// Moves doors. An area that has come to rest becomes solid as soon as nobody is in it.
void ActionAreaScript::update() {
    if (isDoor()) {
        // With prop1 = 4 the opening changes by 2 a second, so the whole way takes half a second.
        const float step = 10.f / static_cast<float>(prop1 + 1) * frameTime();
        const float opening = status == 0 || status == 1 ? moveTowards(coordState, static_cast<float>(status), step) : -1;
        // As long as the opening still changes, the frame ends here; settling starts with the
        // first frame that leaves it as it was.
        if (std::exchange(coordState, opening) != opening) return placeLayers();
    }
    bool isSolid = true;
    // &= doesn't short-circuit, so settle reaches each part even when an earlier one isn't ready.
    for (const Ref<Object>& part : AAsamples) isSolid &= settle(*part);
    if (isSolid) setEnabled(false);
}

// A horizontal door with prop2 = 3 slides along z (axis 2) with towards = -1. A vertical door over
// y 4 to 7 has a travel of 3, one less than its height in cells.
SlidingLayers ActionAreaScript::layers() const {
    const int axis = areaType == doorVertical ? 1 : prop2 % 2 == 0 ? 0 : 2;
    const int towards = areaType == doorHorizontal && prop2 >= 2 ? -1 : 1;
    return {axis, towards, static_cast<float>(high()[axis] - low()[axis])};
}

// Changes only the coordinate along the sliding axis. Layer 0 is the reference for the rest: its
// position is read anew for each layer, after layer 0 itself was placed, so the result relies on
// placeOf leaving layer 0 where it is.
void ActionAreaScript::placeLayers() {
    const SlidingLayers sliding = layers();
    for (size_t i = 0; i < AAsamples.size(); ++i) {
        Vector3 place = AAsamples[i]->transform().position();
        const float still = AAsamples[0]->transform().position()[sliding.axis];
        place[sliding.axis] = sliding.placeOf(static_cast<int>(i), still, coordState);
        AAsamples[i]->transform().setPosition(place);
    }
}

// Parts

void ActionAreaScript::RecreateSamples() {
    for (const Ref<Object>& part : AAsamples) {
        if (part) destroy(*part);
    }
    AAsamples.clear();
    // Cells have their middle at whole coordinates, so the box reaches half a cell further on each
    // side.
    const Vector3 half(0.5f), from = Vector3(low()) - half, to = Vector3(high()) + half;
    if (areaType == lift) {
        fillShaft();
    } else if (areaType == forceField) {
        addSample(from, to, nullptr);
    } else if (areaType == doorVertical || (prop2 >= 0 && prop2 < 4)) {
        // A horizontal door whose prop2 isn't 0 to 3 doesn't get here and has no parts.
        const SlidingLayers sliding = layers();
        const Asset<CubeGenAssets> kit = CubeGen::ASS ? CubeGen::ASS : Tess::WHS ? Tess::WHS->ASS : nullptr;
        for (int layer = 0; layer <= static_cast<int>(sliding.travel); ++layer) {
            Vector3 near = from, far = to;
            // Layer 0 lies at the end that towards points to. In a vertical door over y 4 to 7 it
            // spans 6.5 to 7.5, and layer 3 spans 3.5 to 4.5.
            near[sliding.axis] = sliding.towards > 0 ? to[sliding.axis] - 1 - static_cast<float>(layer)
                                                     : from[sliding.axis] + static_cast<float>(layer);
            far[sliding.axis] = near[sliding.axis] + 1;
            addSample(near, far, kit.get());
        }
        placeLayers();
    }
    showStatus();
}

// Layers of doors have the textures of the block kit. Force fields use the material of their template.
void ActionAreaScript::addSample(Vector3 low, Vector3 high, const CubeGenAssets* kit) {
    constexpr float hair = 0.02f;
    if (!sample) return;
    Object& part = object().adopt(duplicate(sample->root()));
    part.transform().setPosition((low + high) * 0.5f);
    part.transform().setRotation(noRotation);
    AAsamples.push_back(part);
    if (const Ref<BoxCollider> collider = part.get<BoxCollider>()) collider->setSize(high - low);
    const Ref<MeshRenderer> shown = part.get<MeshRenderer>();
    if (!shown) return;
    if (!kit) {
        shown->mesh = make<Mesh>(boxOfCubes(high - low));
        return;
    }
    // Throws for a materialType outside the kit, which can happen in scenes, as their values don't
    // pass the check in SetParameters.
    const BlockType& block = kit->blockTypes.at(static_cast<size_t>(materialType));
    // kinds() builds a new table, and this pointer keeps it alive while tiles refers into it.
    const std::shared_ptr<const CubeKinds> kinds = kit->kinds();
    const auto& tiles = (*kinds)[materialType].tiles;
    std::array<uint8_t, 6> sides{};
    std::copy_n(tiles.begin(), sides.size(), sides.begin());
    Vector3 size = high - low;
    for (int axis = 0; axis < 3; ++axis) {
        // Along the sliding axis the full length stays, so that neighbouring layers meet without a
        // gap.
        if (axis != layers().axis) size[axis] -= hair;    // slightly smaller, so that the edges disappear in the wall
    }
    shown->mesh = make<Mesh>(boxOfCubes(size, &sides));
    shown->setMaterial(kit->cubesMat.at(static_cast<size_t>(std::max(0, block.atlas))));
}

void ActionAreaScript::fillShaft() {
    const Vector3 size = Vector3(high() - low()) + 1.f, middle = (Vector3(low()) + Vector3(high())) * 0.5f;
    transform().setRotation(noRotation);
    if (const Ref<BoxCollider> shaft = get<BoxCollider>()) {
        shaft->setCenter(transform().pointToLocal(middle));
        shaft->setSize(size);
    }
    for (const Ref<ParticleSystem>& particles : object().getAllBelow<ParticleSystem>()) {
        particles->transform().setPosition(middle);
        particles->transform().setLocalScale(glm::abs(particles->transform().directionToLocal(size)));
        // A shaft of 2 × 5 × 2 cells gets a rate of 60 for "on" and 20 for other particles.
        particles->rate = size.x * size.y * size.z * (particles->object().name() == "on" ? 3.f : 1.f);
    }
}

}
