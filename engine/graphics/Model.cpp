#include "engine/graphics/Model.h"

#include "engine/graphics/modelFaces.h"

#include <sstream>

namespace tess {

namespace {

std::string reversedRows(const std::string& pixels) {
    std::istringstream rows(pixels);
    std::string reversed;
    for (std::string row; rows >> row;) reversed += std::string(row.rbegin(), row.rend()) + ' ';
    return reversed;
}

Vector3 mirrored(Vector3 place) { return {-place.x, place.y, place.z}; }

ModelBox mirrored(ModelBox box) {
    box.at = mirrored(box.at);
    box.turn = {box.turn.x, -box.turn.y, -box.turn.z};
    std::swap(box.left, box.right);
    for (std::string* side : {&box.front, &box.back, &box.left, &box.right, &box.top, &box.bottom})
        *side = reversedRows(*side);
    return box;
}

void addJoint(std::vector<Model::Joint>& joints, const ModelBone& bone, int parent, bool mirror) {
    const std::string& name = mirror ? bone.twin : bone.name;
    if (name.empty()) return;
    int number = int(joints.size());
    Model::Joint& joint = joints.emplace_back();
    joint.name = name;
    joint.parent = parent;
    joint.at = mirror ? mirrored(bone.at) : bone.at;
    for (const ModelBox& box : bone.box) joint.boxes.push_back(mirror ? mirrored(box) : box);
    for (const ModelBone& child : bone.bone) {
        addJoint(joints, child, number, mirror);
        if (bone.twin.empty() && !child.twin.empty()) addJoint(joints, child, number, true);    // else below the twin
    }
}

void addFaces(const Model& model, ModelFaces::Detail detail, MeshArrays& arrays) {
    ModelFaces faces(model.paints, arrays, detail);
    faces.add(model.boxes, 0, model.bones.empty());
    for (size_t i = 0; i < model.joints().size(); ++i) faces.add(model.joints()[i].boxes, uint8_t(i + 1), false);
}

MeshArrays coarseFaces(const Model& model) {
    MeshArrays arrays;
    addFaces(model, ModelFaces::Detail::coarse, arrays);
    const bool isWorthIt = arrays.triangles.size() * 4 <= model.arrays().triangles.size() * 3;
    return isWorthIt ? arrays : model.arrays();
}

class FarModel : public Mesh {
public:
    explicit FarModel(const Model& model) : Mesh(coarseFaces(model)), paint_(model.paint()) {}
    Asset<Texture> paint() const override { return paint_; }

private:
    Asset<Texture> paint_;
};

}

void ModelBox::describe(Describe<ModelBox>& box) {
    box.field("at", &ModelBox::at)
        .field("size", &ModelBox::size)
        .field("turn", &ModelBox::turn)
        .field("paint", &ModelBox::paint)
        .field("front", &ModelBox::front)
        .field("back", &ModelBox::back)
        .field("left", &ModelBox::left)
        .field("right", &ModelBox::right)
        .field("top", &ModelBox::top)
        .field("bottom", &ModelBox::bottom);
}

void ModelBone::describe(Describe<ModelBone>& bone) {
    bone.field("name", &ModelBone::name)
        .field("twin", &ModelBone::twin)
        .field("at", &ModelBone::at)
        .field("box", &ModelBone::box)
        .field("bone", &ModelBone::bone);
}

void Model::describe(Describe<Model>& model) {
    model.field("paint", &Model::paints)
        .field("box", &Model::boxes)
        .field("bone", &Model::bones)
        .field("sight", &Model::sight);
}

const std::vector<Model::Joint>& Model::joints() const {
    if (!joints_.empty() || bones.empty()) return joints_;
    for (const ModelBone& bone : bones) {
        addJoint(joints_, bone, -1, false);
        if (!bone.twin.empty()) addJoint(joints_, bone, -1, true);
    }
    for (Joint& joint : joints_) {
        joint.bounds = {joint.at, Vector3(0)};
        for (const ModelBox& box : joint.boxes) {
            Bounds whole = boundsOf(box);
            joint.bounds = joint.bounds.with(whole.min()).with(whole.max());
        }
    }
    return joints_;
}

Asset<Texture> Model::paint() const {
    if (!paint_) paint_ = tess::make<Tiles>(paints.empty() ? List<Paint>{Paint{}} : paints);
    return paint_;
}

void Model::make(MeshArrays& arrays) const { addFaces(*this, ModelFaces::Detail::full, arrays); }

void Model::loaded() {
    arrays();
    fromAfar();
}

const Mesh& Model::fromAfar() const {
    if (!fromAfar_) fromAfar_ = tess::make<FarModel>(*this);
    return *fromAfar_;
}

}
