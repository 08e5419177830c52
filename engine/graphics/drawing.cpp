#include "engine/graphics/drawing.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Painter.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Sky.h"
#include "engine/scene/World.h"

#include <epoxy/gl.h>
#include <glm/gtc/matrix_transform.hpp>

#include <algorithm>
#include <map>

namespace tess {

namespace {

int quality = 2;
DrawCounts counts;

void draw(const Camera& camera, Painter& painter) {
    const Environment& environment = Environment::current();
    DrawList list(camera.view());
    camera.collect(list);
    bool hasSky = camera.backdrop == Backdrop::sky;
    list.sort();

    if (camera.target)
        painter.aim(camera.target->frameBuffer(), camera.target->width(), camera.target->height());
    else
        painter.aim(0, screen().width(), screen().height());
    painter.clear(camera.backdrop == Backdrop::picture ? nullptr : hasSky ? &environment.horizon : &camera.color);
    static Sky sky;
    if (hasSky) sky.make(environment, list.view.position, camera.farPlane);
    painter.draw(list, environment, !camera.isOrthographic, hasSky ? &sky : nullptr);
}

}

void drawCameras() {
    if (!screen().canDraw()) return;
    std::multimap<std::pair<bool, int>, Ref<Camera>> cameras;
    for (const Ref<Camera>& camera : world().all<Camera>()) {
        // Textures first, since others may show them.
        if (camera->isLive()) cameras.emplace(std::pair(!camera->target, camera->order), camera);
    }
    Painter painter;
    for (const auto& [place, camera] : cameras) draw(*camera, painter);
    counts = painter.counts;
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
        for (size_t i = 3; i < picture.pixels.size(); i += 4) picture.pixels[i] = 255;    // the screen is never clear
    }
    return encodePng(picture);
}

int qualityLevel() { return quality; }
void setQualityLevel(int level) { quality = std::clamp(level, 0, qualityLevels - 1); }
DrawCounts lastDrawCounts() { return counts; }

}
