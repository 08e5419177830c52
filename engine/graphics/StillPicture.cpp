#include "engine/graphics/StillPicture.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/DrawList.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Light.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Painter.h"
#include "engine/graphics/RenderTexture.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/Texture.h"
#include "engine/scene/Object.h"

#include <epoxy/gl.h>

#include <string_view>
#include <utility>

namespace tess {

namespace {

template<class... T>
void add(std::string& bytes, const T&... values) {
    (bytes.append(reinterpret_cast<const char*>(&values), sizeof values), ...);
}

// Returns the bytes of all values that the picture depends on.
std::string valuesOf(const DrawList& list, const Environment& environment, const Painter& painter) {
    std::string bytes;
    add(bytes, GpuHandle::context, painter.frameBuffer(), painter.width(), painter.height(), qualityLevel(),
        list.view.toClip);
    add(bytes, environment.shade, environment.sun, environment.horizon, environment.fog, environment.fogColor,
        environment.fogDensity);
    for (const Light* light : Light::live())
        add(bytes, light->transform().position(), light->color, light->intensity, light->range);
    for (const DrawList::Item& item : list.items()) {
        if (!item.isStill) continue;
        const Material& material = *item.material;
        add(bytes, item.mesh, item.place, item.light, item.material, material.texture.key(), material.color, material.tint);
    }
    return bytes;
}

bool hasExtension(std::string_view name) {
    GLint count = 0;
    glGetIntegerv(GL_NUM_EXTENSIONS, &count);
    for (GLint i = 0; i < count; ++i) {
        if (name == reinterpret_cast<const char*>(glGetStringi(GL_EXTENSIONS, GLuint(i)))) return true;
    }
    return false;
}

}

// Copies are fast only between equal formats. Screens store blue first, other buffers red.
void StillPicture::resize(const Painter& painter) {
    constexpr GLenum blueFirst = 0x80E1;
    const GLenum format = !painter.frameBuffer() && hasExtension("GL_EXT_texture_format_BGRA8888") ? blueFirst : GL_RGBA;
    width_ = painter.width();
    height_ = painter.height();
    frame_ = GpuHandle(GpuHandle::Kind::frameBuffer);
    color_ = GpuHandle(GpuHandle::Kind::texture);
    depth_ = GpuHandle(GpuHandle::Kind::renderBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, frame_.id());
    glBindTexture(GL_TEXTURE_2D, color_.id());
    glTexImage2D(GL_TEXTURE_2D, 0, GLint(format), width_, height_, 0, format, GL_UNSIGNED_BYTE, nullptr);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color_.id(), 0);
    glBindRenderbuffer(GL_RENDERBUFFER, depth_.id());
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width_, height_);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth_.id());
}

// The screen's rows lie in memory in the opposite order to those of other buffers. A copy that is turned over keeps their order,
// which is ten times faster.
void StillPicture::copy(uint32_t from, uint32_t to) const {
    const bool isTurned = !from || !to;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBlitFramebuffer(0, 0, width_, height_, 0, isTurned ? height_ : 0, width_, isTurned ? 0 : height_,
                      GL_COLOR_BUFFER_BIT | GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT, GL_NEAREST);
}

bool StillPicture::show(const Camera& camera, DrawList& list, const Environment& environment, Painter& painter) {
    if (!camera.stillLayers || camera.target || !screen().isSoftware() || !canCopy_) return false;
    std::string values = valuesOf(list, environment, painter);
    if (values != shownFor_) {
        shownFor_ = std::move(values);
        isDrawn_ = false;
        return false;
    }
    const uint32_t target = painter.frameBuffer();
    if (std::exchange(isDrawn_, true)) {
        copy(frame_.id(), target);
    } else {
        DrawList still = list;
        still.remove(false);
        painter.clear(camera.backdrop == Backdrop::sky ? &environment.horizon : &camera.color);
        painter.draw(still, environment, !camera.isOrthographic);
        resize(painter);
        while (glGetError() != GL_NO_ERROR) {
        }    // errors of earlier calls
        copy(target, frame_.id());
        canCopy_ = glGetError() == GL_NO_ERROR;
    }
    glBindFramebuffer(GL_FRAMEBUFFER, target);
    list.remove(true);
    return true;
}

}
