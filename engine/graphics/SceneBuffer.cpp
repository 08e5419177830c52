#include "engine/graphics/SceneBuffer.h"

#include <epoxy/gl.h>

namespace tess {

void SceneBuffer::resize(int width, int height, int samples) {
    if (frame_ && width == width_ && height == height_ && samples == samples_) return;
    width_ = width;
    height_ = height;
    samples_ = samples;
    frame_ = GpuHandle(GpuHandle::Kind::frameBuffer);
    color_ = GpuHandle(GpuHandle::Kind::renderBuffer);
    depth_ = GpuHandle(GpuHandle::Kind::renderBuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, frame_.id());
    glBindRenderbuffer(GL_RENDERBUFFER, color_.id());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, color_.id());
    glBindRenderbuffer(GL_RENDERBUFFER, depth_.id());
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_DEPTH24_STENCIL8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depth_.id());
}

void SceneBuffer::show(int screenWidth, int screenHeight) const {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, frame_.id());
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    bool isScaled = width_ != screenWidth || height_ != screenHeight;
    glBlitFramebuffer(0, 0, width_, height_, 0, 0, screenWidth, screenHeight, GL_COLOR_BUFFER_BIT,
                      isScaled ? GL_LINEAR : GL_NEAREST);
    GLenum unread[] = {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT};
    glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, 2, unread);
}

}
