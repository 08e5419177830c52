#pragma once

#include "engine/graphics/Mesh.h"
#include "engine/graphics/Tiles.h"

namespace tess {

// A block with its place in the model.
struct ModelBox {
    Vector3 at{0};    // the middle of its underside
    Vector3 size{1};
    Vector3 turn{0};        // about that point, in degrees
    std::string paint{};    // by name; the first one when empty
    // Pixels on its sides, in rows from the top: each letter is the paint whose name begins with it, a dot the box itself.
    std::string front{}, back{}, left{}, right{}, top{}, bottom{};

    static void describe(Describe<ModelBox>& box);
};

// Boxes that move together, about a point.
struct ModelBone {
    std::string name{};
    std::string twin{};    // also there as its mirror image on the other side of x = 0, with this name
    Vector3 at{0};
    List<ModelBox> box{};
    List<ModelBone> bone{};

    static void describe(Describe<ModelBone>& bone);
};

// A thing made of boxes. All places are in metres from its own zero, so it is written as it stands:
//
//     <Model>
//       <paint name="iron" color="#39424f"/>
//       <paint name="lamp" color="#ffe9a8"/>
//       <box at="0 0 0" size="0.4 0.2 0.4" paint="iron"/>
//       <box at="0 0.2 0" size="0.3 0.3 0.3" paint="lamp"/>
//     </Model>
class Model : public Mesh {
    RECORD(Model, Mesh)

public:
    List<Paint> paints;
    List<ModelBox> boxes;
    List<ModelBone> bones;
    Vector3 sight{0};    // of a gun: the point that lies on the target when somebody aims with it

    // What moves on its own, parents first: the bones with their twins. Vertices of bone n follow joint n − 1; those of
    // bone 0 stay with the model.
    struct Joint {
        std::string name;
        int parent = -1;
        Vector3 at{0};
        List<ModelBox> boxes;
        Bounds bounds;
    };
    const std::vector<Joint>& joints() const;
    Asset<Texture> paint() const override;
    const Mesh& fromAfar() const override;    // its sides have a few large pixels
    void loaded() override;                   // makes all its faces, so that no picture waits for them

protected:
    void make(MeshArrays& arrays) const override;

private:
    mutable std::vector<Joint> joints_;
    mutable Asset<Tiles> paint_;
    mutable Asset<Mesh> fromAfar_;
};

}
