#include "engine/graphics/Painter.h"

#include "engine/base/Clock.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/MeshOnCard.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Sky.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Object.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>
#include <glm/gtc/type_ptr.hpp>

#include <algorithm>

namespace tess {

namespace {

const float* first(const Color& color) { return &color.r; }

Color times(Color a, Color b) { return {a.r * b.r, a.g * b.g, a.b * b.b, a.a * b.a}; }

// Returns one bit for each side that faces away from the camera.
uint8_t hiddenSides(const View& view, const Matrix4& place, const Bounds& bounds) {
    Matrix4 toMesh = glm::inverse(place);
    Vector3 eye(toMesh * Vector4(view.position, 1)), way(toMesh * Vector4(view.forward, 0));
    Vector3 low = bounds.min(), high = bounds.max();
    uint8_t hidden = 0;
    for (int axis = 0; axis < 3; ++axis) {
        if (view.isOrthographic ? way[axis] >= 0 : eye[axis] <= low[axis]) hidden |= 1 << axis * 2;
        if (view.isOrthographic ? way[axis] <= 0 : eye[axis] >= high[axis]) hidden |= 2 << axis * 2;
    }
    return hidden;
}

Vector2 placeOfTexture(const Material& material) { return material.offset + glm::fract(material.flow * gameTime()); }

void placeTexture(const Program& program, const Material& material) {
    Vector2 offset = placeOfTexture(material);
    glUniform4f(program.uvPlace, offset.x, offset.y, material.scale.x, material.scale.y);
}

Asset<Texture> textureOf(const DrawList::Item& item) {
    return item.material->texture ? item.material->texture : item.mesh->paint();
}
int tilesInRow(const Asset<Texture>& texture) { return texture && texture->isAtlas() ? texture->tilesInRow : 0; }

uint64_t passes = 0;

// The software renderer's threads start drawing only when the picture is flushed. So the painter flushes after this many
// triangles and prepares the rest meanwhile.
constexpr int trianglesAtOnce = 6000;

const Asset<Texture>& white() {
    static const Asset<Texture> pixel = make<Texture>();
    return pixel;
}

Batch& joined() {
    static Batch batch;
    return batch;
}

}

void Painter::aim(uint32_t frameBuffer, int width, int height) {
    frameBuffer_ = frameBuffer;
    width_ = width;
    height_ = height;
    glBindFramebuffer(GL_FRAMEBUFFER, frameBuffer);
    glViewport(0, 0, width, height);
    glDisable(GL_SCISSOR_TEST);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
    glPolygonOffset(1, 1);
}

void Painter::clear(const Color* color) {
    glDepthMask(true);
    if (color) glClearColor(color->r, color->g, color->b, color->a);
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (color ? GL_COLOR_BUFFER_BIT : 0));
}

void Painter::ignoreDepth() { glDisable(GL_DEPTH_TEST); }

void Painter::draw(const DrawList& list, const Environment& environment, bool hasFog, const Sky* sky) {
    environment_ = &environment;
    pass_ = ++passes;
    auto drawSky = [&] {
        hasFog_ = false;
        if (sky) {
            Matrix4 around = glm::translate(list.view.toClip, list.view.position);
            draw(sky->dome(), around);
            if (qualityLevel() > 0) draw(sky->clouds(), glm::translate(around, sky->cloudPlace()));
        }
        sky = nullptr;
        hasFog_ = hasFog && environment.fog;
    };
    hasFog_ = hasFog && environment.fog;
    int handedOver = counts.triangles;
    for (const DrawList::Item& item : list.items()) {
        if (screen().isSoftware() && counts.triangles - handedOver > trianglesAtOnce) {
            glFlush();
            handedOver = counts.triangles;
        }
        if (!item.isSolid) drawSky();
        if (!list.view.isOrthographic && join(item)) continue;
        drawJoined(list.view.toClip);
        if (item.batch) {
            draw(*item.batch, list.view.toClip * item.place, item.material);
            continue;
        }
        if (item.material->outline.a > 0)
            drawOutlined(list, item);
        else
            drawMesh(list, item);
    }
    drawJoined(list.view.toClip);
    drawSky();
}

// Particles, marks and shadows are many and small, so successive ones with the same material are drawn together.
bool Painter::join(const DrawList::Item& item) {
    if (!item.batch || item.batch->sections().size() != 1) return false;
    const Batch::Section& section = item.batch->sections().front();
    const Material* material = item.material;
    const Color color = material ? times(material->color, material->tint) : Color{};
    if (section.clip || std::max({color.r, color.g, color.b, color.a}) > 1) return false;
    const bool adds = material ? material->shader == Shader::glow : section.blend == Blend::add;
    const Vector2 offset = material ? placeOfTexture(*material) : Vector2(0),
                  scale = material ? material->scale : Vector2(1);

    static std::vector<BatchVertex> vertices;
    vertices = item.batch->vertices();
    const bool isPlaced = item.place != Matrix4(1), isColored = color != Color{};
    for (BatchVertex& vertex : vertices) {
        if (isPlaced) vertex.position = Vector3(item.place * Vector4(vertex.position, 1));
        if (isColored) vertex.color = toBytes(times(toFloats(vertex.color), color));
        vertex.uv = vertex.uv * scale + offset;
    }
    joined().use(material && material->texture ? material->texture : section.texture, adds ? Blend::add : Blend::over);
    joined().add(vertices, item.batch->triangles());
    return true;
}

void Painter::drawJoined(const Matrix4& toClip) {
    if (joined().isEmpty()) return;
    draw(joined(), toClip);
    joined().clear();
}

const Program& Painter::use(uint32_t traits) {
    const Program& program = Program::with(traits);
    if (program.setUpFor == pass_ || !environment_) return program;
    program.setUpFor = pass_;
    glUniform3fv(program.shade, 1, first(environment_->shade));
    glUniform3fv(program.sun, 1, first(environment_->sun));
    glUniform1f(program.fog, environment_->fogDensity);
    glUniform3fv(program.fogColor, 1, first(environment_->fogColor));
    return program;
}

void Painter::setState(Mix mix, bool writesDepth, bool culls, bool isMirrored) {
    if (mix == Mix::none) {
        glDisable(GL_BLEND);
    } else {
        glEnable(GL_BLEND);
        glBlendFuncSeparate(GL_SRC_ALPHA, mix == Mix::over ? GL_ONE_MINUS_SRC_ALPHA : GL_ONE, GL_ONE,
                            GL_ONE_MINUS_SRC_ALPHA);
    }
    glDepthMask(writesDepth);
    if (culls) {
        glEnable(GL_CULL_FACE);
        glFrontFace(isMirrored ? GL_CCW : GL_CW);
    } else {
        glDisable(GL_CULL_FACE);
    }
}

void Painter::setPlace(const Program& program, const DrawList& list, const DrawList::Item& item) {
    if (item.boneCount) {
        glUniformMatrix4fv(program.toClip, 1, false, glm::value_ptr(list.view.toClip));
        glUniformMatrix4fv(program.bones, GLsizei(std::min<uint32_t>(item.boneCount, Program::maxBones)), false,
                           glm::value_ptr(*list.bones(item)));
    } else {
        glUniformMatrix4fv(program.toClip, 1, false, glm::value_ptr(list.view.toClip * item.place));
        if (program.toWorld >= 0) glUniformMatrix4fv(program.toWorld, 1, false, glm::value_ptr(item.place));
    }
}

bool Painter::takeLights(const Bounds& bounds) {
    float strengths[Program::maxLights + 1];
    int count = 0;
    bool forPixels = false;
    for (const Light* light : Light::live()) {
        Vector3 place = light->transform().position();
        float strength = light->intensity * (light->range - glm::distance(bounds.nearest(place), place));
        if (strength <= 0) continue;
        // Keeps the strongest lights, sorted by strength.
        int rank = count;
        while (rank > 0 && strengths[rank - 1] < strength) --rank;
        if (rank == Program::maxLights) continue;
        count = std::min(count + 1, Program::maxLights);
        for (int i = count - 1; i > rank; --i) {
            strengths[i] = strengths[i - 1];
            lights_[i] = lights_[i - 1];
            lightColors_[i] = lightColors_[i - 1];
        }
        strengths[rank] = strength;
        lights_[rank] = Vector4(place, 1 / light->range);
        lightColors_[rank] = Vector3(light->color.r, light->color.g, light->color.b) * light->intensity;
        forPixels |= light->perPixel;
    }
    std::fill(lightColors_ + count, std::end(lightColors_), Vector3(0));
    return forPixels && qualityLevel() > 0 && !screen().isSoftware();
}

void Painter::send(const DrawList::Item& item) {
    if (item.batch) {
        for (const Batch::Section& section : item.batch->sections()) {
            if (section.texture) section.texture->onCard();
        }
        return;
    }
    const Asset<Texture> texture = textureOf(item);
    for (const Mesh* mesh : {item.mesh, &item.mesh->fromAfar()}) mesh->onCard(tilesInRow(texture));
    if (!texture) return;
    if (texture->isAtlas())
        texture->tilesOnCard();
    else
        texture->onCard();
}

void Painter::drawMesh(const DrawList& list, const DrawList::Item& item) {
    const Material& material = *item.material;
    const Asset<Texture> texture = textureOf(item);
    const Shader shader = material.shader;
    const MeshOnCard& mesh = item.mesh->onCard(tilesInRow(texture));
    const bool arePanes = shader == Shader::panes && !item.isSolid;
    if (arePanes && !(texture && texture->isAtlas() && mesh.tiles & texture->tilesWithPanes())) return;
    uint32_t traits = item.boneCount ? followsBones : 0;
    if (texture) traits |= texture->isAtlas() ? tiledTexture : flatTexture;
    if (shader == Shader::cutout || shader == Shader::panes) traits |= hasHoles;
    if (shader != Shader::flat && shader != Shader::glow) traits |= isLit | (takeLights(item.bounds) ? pixelLights : 0);
    if (hasFog_ && shader != Shader::glow) traits |= hasFog;

    const Program& program = use(traits);
    setPlace(program, list, item);
    if (texture) {
        if (texture->isAtlas())
            glBindTexture(GL_TEXTURE_2D_ARRAY, texture->tilesOnCard());
        else
            glBindTexture(GL_TEXTURE_2D, texture->onCard());
    }
    Color color = times(material.color, material.tint);
    glUniform4fv(program.color, 1, first(color));
    placeTexture(program, material);
    glUniform1f(program.outline, 0);
    if (traits & hasHoles) glUniform1i(program.arePanes, arePanes);
    if (traits & isLit) {
        // Cubes have their light in their vertices; models get the light of their place.
        const MeshArrays& arrays = item.mesh->arrays();
        const bool isModel = !arrays.tiles.empty() && (arrays.colors.empty() || item.mesh->paint());
        glUniform3fv(program.arriving, 1, glm::value_ptr(isModel ? item.light : Vector3(1)));
        glUniform4fv(program.lights, Program::maxLights, glm::value_ptr(lights_[0]));
        glUniform3fv(program.lightColors, Program::maxLights, glm::value_ptr(lightColors_[0]));
    }

    bool isMirrored = !item.boneCount && glm::determinant(glm::mat3(item.place)) < 0;
    Mix mix = item.isSolid ? Mix::none : shader == Shader::glow ? Mix::add : Mix::over;
    setState(mix, item.isSolid || shader == Shader::fading, true, isMirrored);
    // Draws transparent surfaces a little further away, so that a wall hides the water that touches it.
    if (!item.isSolid) glEnable(GL_POLYGON_OFFSET_FILL);
    item.boneCount ? drawWhole(mesh) : drawSeen(mesh, list, item);
    if (!item.isSolid) glDisable(GL_POLYGON_OFFSET_FILL);
}

void Painter::drawWhole(const MeshOnCard& mesh) {
    glBindVertexArray(mesh.layout.id());
    if (!mesh.parts.empty()) drawCorners(0, mesh.parts.back().starts.back());
}

// Leaves out what faces away from the camera, and parts behind walls.
void Painter::drawSeen(const MeshOnCard& mesh, const DrawList& list, const DrawList::Item& item) {
    // Drawing so many corners in vain takes less time than another draw call.
    const uint32_t few = screen().isSoftware() ? 30 : 1500;
    glBindVertexArray(mesh.layout.id());
    uint32_t first = 0, end = 0;
    for (const MeshPart& part : mesh.parts) {
        if (mesh.parts.size() > 1 && !list.shows(transformed(part.bounds, item.place))) continue;
        const uint8_t hidden = hiddenSides(list.view, item.place, part.bounds);
        for (size_t side = 0; side < MeshPart::sides; ++side) {
            const uint32_t start = part.starts[side], next = part.starts[side + 1];
            if (start == next || hidden >> side & 1) continue;
            if (start > end + few) {
                drawCorners(first, end);
                first = start;
            }
            end = next;
        }
    }
    drawCorners(first, end);
}

void Painter::drawCorners(uint32_t first, uint32_t end) {
    if (first == end) return;
    glDrawElements(GL_TRIANGLES, GLsizei(end - first), GL_UNSIGNED_INT, reinterpret_cast<void*>(first * sizeof(uint32_t)));
    ++counts.draws;
    counts.triangles += int((end - first) / 3);
}

// The mesh marks its pixels with its number, then a slightly larger shell is drawn wherever that number isn't.
void Painter::drawOutlined(const DrawList& list, const DrawList::Item& item) {
    outlined_ = outlined_ % 255 + 1;
    glEnable(GL_STENCIL_TEST);
    glStencilFunc(GL_ALWAYS, outlined_, 255);
    glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    drawMesh(list, item);
    glStencilFunc(GL_NOTEQUAL, outlined_, 255);
    glStencilOp(GL_KEEP, GL_KEEP, GL_KEEP);

    const Program& program = use(item.boneCount ? followsBones : 0);
    setPlace(program, list, item);
    glUniform4fv(program.color, 1, first(item.material->outline));
    glUniform1f(program.outline, std::clamp(item.depth * 0.005f, 0.015f, 0.15f));
    setState(Mix::over, true, true, true);
    drawWhole(item.mesh->shellOnCard());
    glDisable(GL_STENCIL_TEST);
}

void Painter::draw(const Batch& batch, const Matrix4& toClip, const Material* material) {
    if (batch.isEmpty()) return;
    uint32_t layout = batch.onCard();
    Color color = material ? times(material->color, material->tint) : Color{};
    const auto& sections = batch.sections();
    for (size_t i = 0; i < sections.size(); ++i) {
        const Batch::Section& section = sections[i];
        Asset<Texture> texture = material && material->texture ? material->texture : section.texture;
        Color tint = color;
        if (texture && texture->isPixel()) {    // a large area takes half as long without a texture
            tint = times(color, toFloats(texture->picture().at(0, 0)));
            texture = {};
        }
        if (!texture && hasFog_) texture = white();    // a white texture saves a program for flat colours
        bool adds = material ? material->shader == Shader::glow : section.blend == Blend::add;
        const Program& program = use((texture ? flatTexture : 0) | (hasFog_ && !adds ? hasFog : 0));
        if (texture) glBindTexture(GL_TEXTURE_2D, texture->onCard());
        glUniformMatrix4fv(program.toClip, 1, false, glm::value_ptr(toClip));
        glUniform4fv(program.color, 1, first(tint));
        glUniform1f(program.outline, 0);
        if (material)
            placeTexture(program, *material);
        else
            glUniform4f(program.uvPlace, 0, 0, 1, 1);
        setState(adds ? Mix::add : Mix::over, false, false);
        if (section.clip) {
            const Rect& clip = *section.clip;
            Vector4 a = toClip * Vector4(clip.x, clip.y, 0, 1),
                    b = toClip * Vector4(clip.x + clip.width, clip.y + clip.height, 0, 1);
            Vector2 size(width_, height_), low = (glm::min(Vector2(a) / a.w, Vector2(b) / b.w) * 0.5f + 0.5f) * size,
                                           high = (glm::max(Vector2(a) / a.w, Vector2(b) / b.w) * 0.5f + 0.5f) * size;
            glm::ivec2 from(glm::round(low)), to(glm::round(high));
            glEnable(GL_SCISSOR_TEST);
            glScissor(from.x, from.y, std::max(to.x - from.x, 0), std::max(to.y - from.y, 0));
        }
        uint32_t end = i + 1 < sections.size() ? sections[i + 1].first : uint32_t(batch.triangles().size());
        glBindVertexArray(layout);
        drawCorners(section.first, end);
        if (section.clip) glDisable(GL_SCISSOR_TEST);
    }
}

}
