#pragma once

#include "engine/base/List.h"
#include "engine/base/Listed.h"
#include "engine/graphics/Paint.h"
#include "engine/graphics/Shader.h"

namespace tess {

class Texture;

// The look of a mesh's surface:  <Material texture="textures/crate" color="#ffcc88"/>
// A skin replaces a model's paints, in the order of the model:  <Material> <paint color="#b5483c"/> … </Material>
class Material : public Resource, public Listed<Material> {
    RECORD(Material, Resource)

public:
    Material() = default;
    explicit Material(Asset<Texture> texture, Shader shader = Shader::solid) : shader(shader), texture(std::move(texture)) {}

    Shader shader = Shader::solid;
    Asset<Texture> texture;       // none: the mesh's own paint, or white
    List<Paint> paints;           // the paints of a skin, which become its texture
    Vector2 offset{0};            // of the texture, in its widths and heights
    Vector2 scale{1};             // how often the texture repeats
    Vector2 flow{0};              // how far the offset moves in a second, for water
    Color color;                  // multiplies the texture
    Color tint;                   // multiplies the colour; for effects that change apart from it
    Color outline{0, 0, 0, 0};    // colour of a line around the shape that calls attention to it; clear: no line

    void loaded() override;
};

}
