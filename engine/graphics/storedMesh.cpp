/*
 * Writes each mesh array as a 32-bit count followed by its raw elements, reads them back with
 * checks, and offers the reading to the assets under "mesh".
 */
#include "engine/graphics/storedMesh.h"

#include "engine/assets/Bundle.h"
#include "engine/base/ByteReader.h"

#include <algorithm>
#include <cstring>
#include <stdexcept>

namespace tess {

namespace {

// Writing and reading share this order. Another order or a further array makes files stored before
// unreadable.
template<class Mesh, class Visit>
void visitArrays(Mesh& mesh, Visit visit) {
    visit(mesh.positions);
    visit(mesh.normals);
    visit(mesh.uvs);
    visit(mesh.colors);
    visit(mesh.triangles);
    visit(mesh.tiles);
    visit(mesh.bones);
}

Asset<Resource> readFile(Bytes bytes, const std::string&) { return make<Mesh>(readMesh(bytes)); }
const AssetReader reader("mesh", &Mesh::staticType, readFile);

}

Bytes store(const MeshArrays& mesh) {
    ByteWriter writer;
    visitArrays(mesh, [&](const auto& array) {
        writer.write(uint32_t(array.size()));
        writer.write(ByteView(reinterpret_cast<const uint8_t*>(array.data()), array.size() * sizeof array[0]));
    });
    return writer.take();
}

MeshArrays readMesh(ByteView stored) {
    ByteReader reader(stored);
    MeshArrays mesh;
    visitArrays(mesh, [&](auto& array) {
        size_t count = reader.read<uint32_t>(), size = count * sizeof array[0];
        // Checked before resizing, so that a damaged count can't ask for gigabytes.
        if (size > reader.left()) throw std::runtime_error("a stored mesh is cut off");
        array.resize(count);
        // An empty array may have no memory, and memcpy must not get a null pointer.
        if (size) std::memcpy(array.data(), stored.data() + reader.position(), size);
        reader.setPosition(reader.position() + size);
    });
    // Each index must name a position that was read.
    auto isPoint = [&](uint32_t corner) { return corner < mesh.positions.size(); };
    if (!std::all_of(mesh.triangles.begin(), mesh.triangles.end(), isPoint))
        throw std::runtime_error("a stored mesh has a damaged triangle");
    return mesh;
}

}
