#include "engine/physics/MeshTree.h"

#include "engine/assets/Bundle.h"

#include <cstring>
#include <stdexcept>

namespace tess {

void CollisionMesh::describe(Describe<CollisionMesh>&) {}

namespace {

constexpr uint32_t storedMark = 0x314d4354;    // "TCM1"
constexpr float meshMargin = 0.01f;

struct StoredHeader {
    uint32_t mark, points, corners;
};
static_assert(sizeof(Vector3) == 12 && sizeof(btQuantizedBvhNodeData) == 16);

Bounds boundsOf(const std::vector<Vector3>& points, const std::vector<uint32_t>& corners) {
    Vector3 low = points[corners.front()], high = low;
    for (uint32_t corner : corners) {
        low = glm::min(low, points[corner]);
        high = glm::max(high, points[corner]);
    }
    return Bounds::between(low, high);
}

size_t nodeCount(size_t corners) { return corners ? corners / 3 * 2 - 1 : 0; }

template<class T>
void append(std::vector<uint8_t>& bytes, const T* from, size_t count) {
    auto first = reinterpret_cast<const uint8_t*>(from);
    bytes.insert(bytes.end(), first, first + count * sizeof(T));
}

template<class T>
std::vector<T> take(std::span<const uint8_t>& bytes, size_t count) {
    if (bytes.size() / sizeof(T) < count) throw std::runtime_error("a stored collision mesh is cut off");
    std::vector<T> taken(count);
    if (count) std::memcpy(taken.data(), bytes.data(), count * sizeof(T));
    bytes = bytes.subspan(count * sizeof(T));
    return taken;
}

// The search walks along the nodes and jumps by what they say, so a damaged file must not send it outside.
void check(std::span<const btQuantizedBvhNodeData> nodes, size_t triangles) {
    for (size_t i = 0; i < nodes.size(); ++i) {
        int64_t value = nodes[i].m_escapeIndexOrTriangleIndex;
        bool inside = value >= 0 ? value < int64_t(triangles) : -value <= int64_t(nodes.size() - i);
        if (!inside) throw std::runtime_error("a stored collision mesh has a damaged tree");
    }
}

void linkTriangles(CollisionMesh::Tree& tree, const std::vector<Vector3>& points, const std::vector<uint32_t>& corners) {
    btIndexedMesh mesh;
    mesh.m_numTriangles = static_cast<int>(corners.size() / 3);
    mesh.m_triangleIndexBase = reinterpret_cast<const unsigned char*>(corners.data());
    mesh.m_triangleIndexStride = 3 * sizeof(uint32_t);
    mesh.m_numVertices = static_cast<int>(points.size());
    mesh.m_vertexBase = reinterpret_cast<const unsigned char*>(points.data());
    mesh.m_vertexStride = sizeof(Vector3);
    mesh.m_vertexType = PHY_FLOAT;
    tree.triangles.addIndexedMesh(mesh, PHY_INTEGER);
}

void makeShape(CollisionMesh::Tree& tree, const Bounds& bounds) {
    btVector3 low = toBullet(bounds.min()), high = toBullet(bounds.max());
    tree.triangles.setPremadeAabb(low, high);
    tree.shape = std::make_unique<btBvhTriangleMeshShape>(&tree.triangles, true, false);
    tree.shape->setOptimizedBvh(&tree.boxes);
    tree.shape->setMargin(meshMargin);
}

Asset<Resource> readStored(Bytes bytes, const std::string&) { return make<CollisionMesh>(std::span<const uint8_t>(bytes)); }
const AssetReader reader("collision", &CollisionMesh::staticType, readStored);

}

CollisionMesh::CollisionMesh(std::vector<Vector3> points, std::span<const uint32_t> corners)
    : points_(std::move(points)), tree_(std::make_unique<Tree>()) {
    corners_.reserve(corners.size());
    for (size_t i = 0; i + 2 < corners.size(); i += 3) {
        for (size_t k = i; k < i + 3; ++k) {
            if (corners[k] >= points_.size()) throw std::out_of_range("a triangle names a point that isn't there");
        }
        Vector3 a = points_[corners[i]], b = points_[corners[i + 1]], c = points_[corners[i + 2]];
        Vector3 normal = glm::cross(b - a, c - a);
        if (glm::dot(normal, normal) > 1e-12f) corners_.insert(corners_.end(), &corners[i], &corners[i] + 3);
    }
    if (corners_.empty()) return;
    bounds_ = boundsOf(points_, corners_);
    linkTriangles(*tree_, points_, corners_);
    tree_->boxes.build(&tree_->triangles, true, toBullet(bounds_.min()), toBullet(bounds_.max()));
    makeShape(*tree_, bounds_);
}

CollisionMesh::CollisionMesh(std::span<const uint8_t> stored) : tree_(std::make_unique<Tree>()) {
    StoredHeader header = take<StoredHeader>(stored, 1).front();
    if (header.mark != storedMark) throw std::runtime_error("this is no stored collision mesh");
    points_ = take<Vector3>(stored, header.points);
    corners_ = take<uint32_t>(stored, header.corners);
    if (corners_.size() % 3) throw std::runtime_error("a stored collision mesh has a damaged triangle");
    for (uint32_t corner : corners_) {
        if (corner >= points_.size()) throw std::runtime_error("a stored collision mesh has a damaged triangle");
    }
    if (corners_.empty()) return;
    auto nodes = take<btQuantizedBvhNodeData>(stored, nodeCount(corners_.size()));
    check(nodes, corners_.size() / 3);
    bounds_ = boundsOf(points_, corners_);
    linkTriangles(*tree_, points_, corners_);

    btQuantizedBvhFloatData tree{};
    tree.m_curNodeIndex = tree.m_numQuantizedContiguousNodes = static_cast<int>(nodes.size());
    tree.m_quantizedContiguousNodesPtr = nodes.data();
    tree_->boxes.deSerializeFloat(tree);
    tree_->boxes.setQuantizationValues(toBullet(bounds_.min()), toBullet(bounds_.max()));
    makeShape(*tree_, bounds_);
}

CollisionMesh::~CollisionMesh() = default;

std::vector<uint8_t> CollisionMesh::store() const {
    StoredHeader header{storedMark, uint32_t(points_.size()), uint32_t(corners_.size())};
    std::vector<uint8_t> bytes;
    append(bytes, &header, 1);
    append(bytes, points_.data(), points_.size());
    append(bytes, corners_.data(), corners_.size());
    if (!corners_.empty()) append(bytes, &tree_->boxes.getQuantizedNodeArray()[0], nodeCount(corners_.size()));
    return bytes;
}

}
