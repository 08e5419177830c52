#include "engine/graphics/looks.h"

#include "engine/base/Clock.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Font.h"
#include "engine/graphics/GpuHandle.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Painter.h"
#include "engine/graphics/Texture.h"

#include <epoxy/gl.h>

#include <map>
#include <set>
#include <utility>

namespace tess {

namespace {

// Drivers compile a program of its own for each look.
struct Look {
    enum class Form : uint8_t { mesh, figure, effect, widget, sky };
    Form form;
    Shader shader;
    bool isOutlined = false;
    uint32_t texture = 0;    // its kind
    auto operator<=>(const Look&) const = default;
};

// A triangle for each tile, all on one point.
Asset<Mesh> makePoint() {
    constexpr int tiles = 64;
    MeshArrays arrays;
    for (int corner = 0; corner < tiles * 3; ++corner) {
        arrays.positions.push_back(zero);
        arrays.tiles.push_back(uint8_t(corner / 3));
        arrays.triangles.push_back(uint32_t(corner));
    }
    return make<Mesh>(std::move(arrays));
}

void draw(const Look& look, const Asset<Texture>& texture, uint32_t sceneBuffer) {
    static const Asset<Mesh> point = makePoint();
    const Asset<Material> material = make<Material>(texture, look.shader);
    if (look.isOutlined) material->outline = Color{};
    View view{};    // sees everything
    DrawList list(view);
    Batch batch;
    batch.add({0, 0, 0, 0});
    const Matrix4 place(1);
    if (look.form == Look::Form::mesh)
        list.add(*point, *material, place);
    else if (look.form == Look::Form::figure)
        list.add(*point, *material, std::span(&place, 1));
    else
        list.add(batch, place, 0, material.get());

    Painter painter;
    painter.aim(look.form == Look::Form::widget ? 0 : sceneBuffer, 1, 1);
    if (look.form == Look::Form::widget) painter.ignoreDepth();
    painter.draw(list, Environment::current(), look.form < Look::Form::widget);
}

// Letters for the names above avatars. Otherwise the first name would make their texture.
void makeLetters() {
    if (!defaultFont()) return;
    for (char32_t letter = '0'; letter <= 'z'; ++letter) defaultFont()->worldGlyph(letter, FontStyle::regular);
}

// The looks of all loaded textures and materials, with a texture for each.
std::map<Look, Asset<Texture>> looksOfAll() {
    makeLetters();
    std::map<uint32_t, Texture*> textures;    // the smallest one of each kind
    Texture::forEach([&](Texture& texture) {
        if (texture.uses() == 0 || texture.ended()) return;
        Texture*& smallest = textures[texture.kind()];
        if (!smallest || texture.width() * texture.height() < smallest->width() * smallest->height()) smallest = &texture;
    });

    std::map<Look, Asset<Texture>> looks;
    using enum Look::Form;
    looks[{effect, Shader::blended}];
    looks[{effect, Shader::glow}];
    looks[{widget, Shader::blended}];
    looks[{sky, Shader::blended}];
    for (const auto& [kind, texture] : textures) {
        if (texture->isAtlas()) {
            for (const Look::Form form : {mesh, figure}) {
                for (const bool isOutlined : {false, true}) {
                    looks[{form, Shader::solid, isOutlined, kind}] = texture;
                    looks[{form, Shader::fading, isOutlined, kind}] = texture;    // as of those who have fallen
                }
            }
        } else {
            looks[{effect, Shader::blended, false, kind}] = texture;
            looks[{effect, Shader::glow, false, kind}] = texture;
            looks[{widget, Shader::blended, false, kind}] = texture;
        }
    }
    Material::forEach([&](Material& material) {
        if (material.texture) {    // not the smallest one, since panes depend on the picture
            looks.try_emplace({mesh, material.shader, false, material.texture->kind()}, material.texture);
            return;
        }
        for (const auto& [kind, texture] : textures) {    // meshes have atlases of their own
            if (texture->isAtlas()) looks.try_emplace({mesh, material.shader, false, kind}, texture);
        }
    });
    return looks;
}

}

bool drawLooks(uint32_t sceneBuffer) {
    constexpr float budget = 0.008f;    // seconds
    static std::set<Look> prepared;
    static std::pair<uint32_t, uint32_t> preparedFor;
    const std::pair target(GpuHandle::context, sceneBuffer);
    if (std::exchange(preparedFor, target) != target) prepared.clear();
    const float start = realTime();
    for (const auto& [look, texture] : looksOfAll()) {
        if (prepared.contains(look)) continue;
        if (realTime() > start + budget) return false;
        draw(look, texture, sceneBuffer);
        glFinish();    // the driver may compile on a thread of its own
        prepared.insert(look);
    }
    return true;
}

}
