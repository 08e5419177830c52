#pragma once

#include "engine/graphics/Model.h"
#include "engine/graphics/Renderer.h"

namespace tess {

// Shows a model whose parts follow objects: the bones below `bones` with the names of the model's joints. One switch, one
// material, one draw. The bones give the pose alone; it also shows while they are inactive. Joints without a bone get one
// when the renderer is created, so that an animator finds a whole skeleton.
//
//     <BodyRenderer model="models/soldier"/>
class BodyRenderer : public Renderer {
    COMPONENT(BodyRenderer, Renderer)

public:
    const Asset<Model>& model() const { return model_; }
    void setModel(Asset<Model> model);
    Ref<Object> bones() const { return bones_; }    // a child "bones" of the own object, when none was given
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
    std::vector<Ref<Object>> joints_;    // by joint of the model
    bool isMade_ = false;
    mutable std::vector<Matrix4> poses_;
};

}
