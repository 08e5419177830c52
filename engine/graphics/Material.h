#pragma once

#include "engine/base/List.h"
#include "engine/graphics/Paint.h"
#include "engine/graphics/Shader.h"

namespace tess {

class Texture;

// What the surface of a mesh looks like:  <Material texture="textures/crate" color="#ffcc88"/>
// A skin gives a model new paints, in the order of its own:  <Material> <paint color="#b5483c"/> … </Material>
class Material : public Resource {
    RECORD(Material, Resource)

public:
    Material() = default;
    explicit Material(Asset<Texture> texture, Shader shader = Shader::solid) : shader(shader), texture(std::move(texture)) {}

    Shader shader = Shader::solid;
    Asset<Texture> texture;       // none: the one that the mesh brings along, or white
    List<Paint> paints;           // the texture of a skin is made of them
    Vector2 offset{0};            // of the texture, in its own widths and heights
    Vector2 scale{1};             // 2: twice as many
    Vector2 flow{0};              // how the offset goes on in a second: water
    Color color;                  // times the texture
    Color tint;                   // once more, for effects that change apart from the colour
    Color outline{0, 0, 0, 0};    // a line around the shape, to call attention; none while it is clear

    void loaded() override;
};

}
