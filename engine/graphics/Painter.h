#pragma once

#include "engine/graphics/DrawList.h"
#include "engine/graphics/Program.h"
#include "engine/graphics/drawing.h"

namespace tess {

class Environment;
class Sky;
struct MeshOnCard;

// Draws lists on the screen or on a texture, with as few changes of the graphics card's state as possible.
class Painter {
public:
    // Chooses the target of the following calls: a frame buffer of this size. 0 is the screen.
    void aim(uint32_t frameBuffer, int width, int height);
    uint32_t frameBuffer() const { return frameBuffer_; }
    int width() const { return width_; }
    int height() const { return height_; }
    void clear(const Color* color);    // without a colour only the depth is cleared
    void ignoreDepth();                // lasts until the next aim()
    // Draws the list, with the sky behind all solid items.
    void draw(const DrawList& list, const Environment& environment, bool hasFog, const Sky* sky = nullptr);
    void draw(const Batch& batch, const Matrix4& toClip, const Material* material = nullptr);

    // Sends the mesh and the texture of an item to the graphics card, which otherwise happens when it is first drawn.
    static void send(const DrawList::Item& item);

    DrawCounts counts;

private:
    enum class Mix : uint8_t { none, over, add };

    bool join(const DrawList::Item& item);
    void drawJoined(const Matrix4& toClip);
    void drawMesh(const DrawList& list, const DrawList::Item& item);
    void drawOutlined(const DrawList& list, const DrawList::Item& item);
    void drawWhole(const MeshOnCard& mesh);
    void drawSeen(const MeshOnCard& mesh, const DrawList& list, const DrawList::Item& item);
    void drawCorners(uint32_t first, uint32_t end);
    const Program& use(uint32_t traits);
    void setPlace(const Program& program, const DrawList& list, const DrawList::Item& item);
    void setState(Mix mix, bool writesDepth, bool culls, bool isMirrored = false);
    bool takeLights(const Bounds& bounds);    // for the next mesh; true when one of them lights each pixel

    uint32_t frameBuffer_ = 0;
    int width_ = 0, height_ = 0;
    const Environment* environment_ = nullptr;
    bool hasFog_ = false;
    uint64_t pass_ = 0;
    int outlined_ = 0;    // number of outlined meshes in this picture

    Vector4 lights_[Program::maxLights] = {};
    Vector3 lightColors_[Program::maxLights] = {};
};

}
