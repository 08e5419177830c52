#include "engine/graphics/sendBuffer.h"

#include "engine/graphics/Screen.h"

#include <epoxy/gl.h>

#include <algorithm>

namespace tess {

void sendBuffer(uint32_t target, std::span<const std::byte> bytes, bool changesOften) {
    const GLenum usage = changesOften ? GL_DYNAMIC_DRAW : GL_STATIC_DRAW;
    const bool inPieces = changesOften && screen().isSoftware();
    glBufferData(target, GLsizeiptr(bytes.size()), inPieces ? nullptr : bytes.data(), usage);
    if (!inPieces) return;
    // A driver with a thread of its own takes along small pieces, but for larger ones it lets the caller wait until the thread
    // has done all its work.
    constexpr size_t piece = 8000;
    for (size_t start = 0; start < bytes.size(); start += piece) {
        const size_t size = std::min(piece, bytes.size() - start);
        glBufferSubData(target, GLintptr(start), GLsizeiptr(size), &bytes[start]);
    }
}

}
