#include "engine/graphics/GpuHandle.h"

#include <epoxy/gl.h>

#include <array>
#include <vector>

namespace tess {

uint32_t GpuHandle::context = 0;

namespace {

// The driver has to finish all earlier work before it answers with new names. So it is asked for many at once.
uint32_t takeName(GpuHandle::Kind kind) {
    constexpr int atOnce = 64;
    struct Stock {
        uint32_t context = 0;
        std::vector<uint32_t> names;
    };
    static std::array<Stock, 5> stocks;    // by kind
    Stock& stock = stocks[size_t(kind)];
    if (std::exchange(stock.context, GpuHandle::context) != GpuHandle::context) stock.names.clear();
    if (stock.names.empty()) {
        stock.names.resize(atOnce);
        uint32_t* names = stock.names.data();
        switch (kind) {
        case GpuHandle::Kind::texture: glGenTextures(atOnce, names); break;
        case GpuHandle::Kind::buffer: glGenBuffers(atOnce, names); break;
        case GpuHandle::Kind::vertexArray: glGenVertexArrays(atOnce, names); break;
        case GpuHandle::Kind::frameBuffer: glGenFramebuffers(atOnce, names); break;
        case GpuHandle::Kind::renderBuffer: glGenRenderbuffers(atOnce, names); break;
        }
    }
    const uint32_t name = stock.names.back();
    stock.names.pop_back();
    return name;
}

}

GpuHandle::GpuHandle(Kind kind) : id_(takeName(kind)), context_(context), kind_(kind) {}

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
