#include "engine/graphics/RenderTexture.h"

#include <epoxy/gl.h>

#include <algorithm>

namespace tess {

void RenderTexture::describe(Describe<RenderTexture>&) {}

RenderTexture::RenderTexture(int width, int height) {
    setSize(std::max(width, 1), std::max(height, 1));
    repeats = shrinks = false;
}

uint32_t RenderTexture::onCard() const {
    frameBuffer();
    return color_.id();
}

uint32_t RenderTexture::frameBuffer() const {
    if (frame_) return frame_.id();
    color_ = GpuHandle(GpuHandle::Kind::texture);
    glBindTexture(GL_TEXTURE_2D, color_.id());
    glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width(), height());
    for (GLenum filter : {GL_TEXTURE_MIN_FILTER, GL_TEXTURE_MAG_FILTER})
        glTexParameteri(GL_TEXTURE_2D, filter, smooth ? GL_LINEAR : GL_NEAREST);
    for (GLenum axis : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T}) glTexParameteri(GL_TEXTURE_2D, axis, GL_CLAMP_TO_EDGE);
    depth_ = GpuHandle(GpuHandle::Kind::renderBuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, depth_.id());
    glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT16, width(), height());
    frame_ = GpuHandle(GpuHandle::Kind::frameBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, frame_.id());
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color_.id(), 0);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth_.id());
    return frame_.id();
}

void RenderTexture::unload() {
    Texture::unload();
    frame_ = {};
    depth_ = {};
    color_ = {};
}

}
