#include "engine/graphics/GpuHandle.h"

#include <epoxy/gl.h>

namespace tess {

uint32_t GpuHandle::context = 0;

GpuHandle::GpuHandle(Kind kind) : context_(context), kind_(kind) {
    switch (kind) {
    case Kind::texture: glGenTextures(1, &id_); break;
    case Kind::buffer: glGenBuffers(1, &id_); break;
    case Kind::vertexArray: glGenVertexArrays(1, &id_); break;
    case Kind::frameBuffer: glGenFramebuffers(1, &id_); break;
    case Kind::renderBuffer: glGenRenderbuffers(1, &id_); break;
    }
}

GpuHandle::~GpuHandle() {
    if (!*this) return;
    switch (kind_) {
    case Kind::texture: glDeleteTextures(1, &id_); break;
    case Kind::buffer: glDeleteBuffers(1, &id_); break;
    case Kind::vertexArray: glDeleteVertexArrays(1, &id_); break;
    case Kind::frameBuffer: glDeleteFramebuffers(1, &id_); break;
    case Kind::renderBuffer: glDeleteRenderbuffers(1, &id_); break;
    }
}

}
