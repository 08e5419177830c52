#pragma once

#include "engine/graphics/Model.h"
#include "engine/graphics/Renderer.h"

namespace tess {

// Shows a model whose parts follow objects: the bones below `bones` that have the names of the model's joints. The body has
// one switch, one material and one draw call. Bones give the pose only; inactive ones are drawn, too. The renderer creates
// missing bones, so that an animator finds a whole skeleton.
//
//     <BodyRenderer model="models/soldier"/>
class BodyRenderer : public Renderer {
    COMPONENT(BodyRenderer, Renderer)

public:
    const Asset<Model>& model() const { return model_; }
    void setModel(Asset<Model> model);
    Ref<Object> bones() const { return bones_; }    // by default the child "bones" of the object
    void setBones(Ref<Object> bones);
    Ref<Object> bone(std::string_view name) const;

    Bounds bounds() const override;
    void collect(DrawList& list) const override;

protected:
    void created() override;

private:
    void findBones();

    Asset<Model> model_;
    Ref<Object> bones_;
    std::vector<Ref<Object>> joints_;    // the bone of each joint of the model
    bool isMade_ = false;
    mutable std::vector<Matrix4> poses_;
};

}
