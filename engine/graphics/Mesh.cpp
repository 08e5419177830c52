#include "engine/graphics/Mesh.h"

#include "engine/base/Log.h"
#include "engine/graphics/MeshOnCard.h"

namespace tess {

Mesh::Mesh() = default;
Mesh::Mesh(MeshArrays arrays) : arrays_(std::move(arrays)), made_(true) {}
Mesh::Mesh(const Mesh& other) : Resource(other), arrays_(other.arrays()), made_(true), changesOften_(other.changesOften_) {}
Mesh::~Mesh() = default;

void Mesh::describe(Describe<Mesh>&) {}

const MeshArrays& Mesh::arrays() const {
    if (!made_) {
        made_ = true;
        make(arrays_);
    }
    return arrays_;
}

MeshArrays& Mesh::change() {
    arrays();
    boundsKnown_ = false;
    for (auto& card : onCard_) {
        if (card) card->stale = true;
    }
    return arrays_;
}

void Mesh::unload() {
    clear();
    for (auto& card : onCard_) card.reset();
}

std::span<const uint32_t> Mesh::usedTriangles() const {
    std::span<const uint32_t> used = triangles();
    used = used.first(used.size() / 3 * 3);
    while (!used.empty() && used.back() == 0 && used[used.size() - 2] == 0 && used[used.size() - 3] == 0)
        used = used.first(used.size() - 3);
    return used;
}

const Bounds& Mesh::bounds() const {
    if (boundsKnown_) return bounds_;
    boundsKnown_ = true;
    bool isFirst = true;
    Vector3 low(0), high(0);
    for (uint32_t corner : usedTriangles()) {
        if (corner >= positions().size()) continue;    // a mesh with such a number isn't drawn
        Vector3 place = positions()[corner];
        low = isFirst ? place : glm::min(low, place);
        high = isFirst ? place : glm::max(high, place);
        isFirst = false;
    }
    return bounds_ = Bounds::between(low, high);
}

void Mesh::recomputeNormals() {
    MeshArrays& mesh = change();
    mesh.normals.assign(mesh.positions.size(), Vector3(0));
    for (size_t i = 0; i + 2 < mesh.triangles.size(); i += 3) {
        const uint32_t* corner = &mesh.triangles[i];
        Vector3 a = mesh.positions.at(corner[0]), b = mesh.positions.at(corner[1]), c = mesh.positions.at(corner[2]);
        Vector3 normal = glm::cross(b - a, c - a);    // the normal's length grows with the triangle's area
        for (int k = 0; k < 3; ++k) mesh.normals[corner[k]] += normal;
    }
    for (Vector3& normal : mesh.normals) normal = normalized(normal);
}

template<class Prepare>
const MeshOnCard& Mesh::onCard(int form, Prepare prepare) const {
    auto& card = onCard_[form];
    if (!card) card = std::make_unique<MeshOnCard>();
    if (!card->stale && card->layout) return *card;
    try {
        card->send(prepare(), changesOften_);
    } catch (const std::exception& error) {
        logError("the mesh " + path() + " can't be drawn: " + error.what());
        card->send({}, changesOften_);
    }
    return *card;
}

const MeshOnCard& Mesh::onCard(int tilesInRow) const {
    return onCard(tilesInRow > 0, [&] { return prepare(arrays(), usedTriangles(), tilesInRow); });
}

const MeshOnCard& Mesh::shellOnCard() const {
    return onCard(2, [&] { return prepareShell(arrays(), usedTriangles()); });
}

}
