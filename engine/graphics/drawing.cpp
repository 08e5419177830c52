#include "engine/graphics/drawing.h"

#include "engine/base/Clock.h"
#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Painter.h"
#include "engine/graphics/Picture.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/graphics/Renderer.h"
#include "engine/graphics/SceneBuffer.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Sky.h"
#include "engine/graphics/StillPicture.h"
#include "engine/graphics/looks.h"
#include "engine/scene/World.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <cmath>
#include <map>

namespace tess {

namespace {

constexpr Color black{0, 0, 0, 1};

int quality = 2;
DrawCounts counts;
int covers = 0;

// Without a graphics card, a picture takes as long as its triangles. In a crowd models lose their small details nearer to the
// eyes, at half the usual distance at most. This part of the distance follows the last pictures slowly, so nothing flickers.
float partOfDetails = 1;
void followCrowd() {
    constexpr float usualTriangles = 24'000, least = 0.5f, speed = 0.03f;
    if (!screen().isSoftware() || counts.triangles == 0) return;
    partOfDetails *= std::pow(usualTriangles / float(counts.triangles), speed);
    partOfDetails = std::clamp(partOfDetails, least, 1.f);
}

// `isFirst`: the target has no picture yet.
void draw(const Camera& camera, Painter& painter, bool isFirst) {
    const Environment& environment = Environment::current();
    DrawList list(camera.view(), int(float(painter.height()) * partOfDetails));
    camera.collect(list);
    list.sort();

    bool hasSky = camera.backdrop == Backdrop::sky;
    bool isFlat =
        std::all_of(list.items().begin(), list.items().end(), [](const DrawList::Item& item) { return item.batch; });
    const bool isInterface = camera.backdrop == Backdrop::picture && camera.isOrthographic && isFlat;
    static StillPicture still;
    if (camera.backdrop == Backdrop::picture) {
        if (isFirst || !isInterface) painter.clear(isFirst ? &black : nullptr);
    } else if (!still.show(camera, list, environment, painter)) {
        painter.clear(hasSky ? &environment.horizon : &camera.color);
    }
    if (isInterface) painter.ignoreDepth();    // widgets are drawn from back to front
    static Sky sky;
    if (hasSky) sky.make(environment, list.view.position, camera.farPlane);
    painter.draw(list, environment, !camera.isOrthographic, hasSky ? &sky : nullptr);
}

// The lowest level draws the scene at half its size; the highest one smooths its edges, which would take too long
// without a graphics card. Interfaces are always sharp.
bool needsBuffer() { return quality == 0 || (quality == 2 && !screen().isSoftware()); }

void resizeBuffer(SceneBuffer& buffer) {
    if (quality == 0)
        buffer.resize(std::max(screen().width() / 2, 1), std::max(screen().height() / 2, 1), 0);
    else
        buffer.resize(screen().width(), screen().height(), 4);
}

DrawList listOfEverything() {
    View everything{};    // without borders
    everything.isOrthographic = true;
    return DrawList(everything);
}

// Things that appear in a battle are sent to the graphics card before somebody sees them. Otherwise a frame that shows many of
// them for the first time would take long.
void sendUnseen() {
    constexpr float budget = 0.001f;    // seconds
    const float start = realTime();
    while (realTime() < start + budget) {
        const Renderer* renderer = Renderer::takeUnseen();
        if (!renderer) return;
        DrawList list = listOfEverything();
        guarded(*renderer, "drawing", [&] { renderer->collect(list); });
        for (const DrawList::Item& item : list.items()) Painter::send(item);
    }
}

SceneBuffer& sceneBuffer() {
    static SceneBuffer buffer;
    return buffer;
}

}

void drawCameras() {
    if (!screen().canDraw()) return;
    std::multimap<std::pair<bool, int>, Ref<Camera>> cameras;
    for (const Ref<Camera>& camera : world().all<Camera>()) {
        // Cameras with a texture as target draw first, since others may show their pictures.
        const bool isCovered = isSceneCovered() && !camera->isOrthographic && !camera->target;
        if (camera->isLive() && !isCovered) cameras.emplace(std::pair(!camera->target, camera->order), camera);
    }
    Painter painter;
    SceneBuffer& buffer = sceneBuffer();
    bool mayBuffer = needsBuffer(), isBuffered = false, isEmpty = true;
    auto showBuffer = [&] {
        if (isBuffered) buffer.show(screen().width(), screen().height());
        mayBuffer = isBuffered = false;
    };
    for (const auto& [place, camera] : cameras) {
        if (camera->target) {
            painter.aim(camera->target->frameBuffer(), camera->target->width(), camera->target->height());
            draw(*camera, painter, false);
            continue;
        }
        if (camera->isOrthographic) showBuffer();
        if (mayBuffer && !isBuffered) {
            resizeBuffer(buffer);
            isBuffered = true;
        }
        if (isBuffered)
            painter.aim(buffer.frameBuffer(), buffer.width(), buffer.height());
        else
            painter.aim(0, screen().width(), screen().height());
        draw(*camera, painter, isEmpty);
        isEmpty = false;
    }
    showBuffer();
    if (isEmpty) {
        painter.aim(0, screen().width(), screen().height());
        painter.clear(&black);
    }
    counts = painter.counts;
    followCrowd();
    isSceneCovered() ? Program::prepareNext() : sendUnseen();
}

bool prepareLooks() {
    if (!screen().canDraw()) return true;
    if (needsBuffer()) resizeBuffer(sceneBuffer());
    return drawLooks(needsBuffer() ? sceneBuffer().frameBuffer() : 0);
}

bool sendScene() {
    constexpr float budget = 0.008f;    // seconds
    if (!screen().canDraw()) return true;
    DrawList list = listOfEverything();
    list.collect(~0u);
    const float start = realTime();
    for (const DrawList::Item& item : list.items()) {
        if (realTime() > start + budget) return false;
        Painter::send(item);
    }
    return true;
}

void drawInPixels(const Batch& batch, const Matrix4& place) {
    if (!screen().canDraw()) return;
    Painter painter;
    painter.aim(0, screen().width(), screen().height());
    glDisable(GL_DEPTH_TEST);
    painter.draw(batch, glm::ortho<float>(0, screen().width(), 0, screen().height()) * place);
}

Bytes captureScreen() {
    Picture picture(screen().width(), screen().height(), {0, 0, 0, 255});
    if (screen().canDraw()) {
        glBindFramebuffer(GL_FRAMEBUFFER, 0);
        glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
        for (size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 255;    // the screen's pixels are opaque
    }
    return encodePng(picture);
}

void coverScene(bool covered) { covers += covered ? 1 : -1; }
bool isSceneCovered() { return covers > 0; }
int qualityLevel() { return quality; }
void setQualityLevel(int level) { quality = std::clamp(level, 0, qualityLevels - 1); }
DrawCounts lastDrawCounts() { return counts; }

}
