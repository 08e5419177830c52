#pragma once

#include "engine/base/Type.h"
#include "engine/graphics/GpuHandle.h"
#include "engine/graphics/Picture.h"

#include <future>

namespace tess {

// A picture to draw with. It needs no display: pictures are decoded when somebody looks at the pixels, and go to the
// graphics card when they are first drawn.
class Texture : public Resource {
    RECORD(Texture, Resource)

public:
    Texture() = default;    // one white pixel
    explicit Texture(Picture picture) { setPicture(std::move(picture)); }
    explicit Texture(Bytes file) { load(std::move(file)); }
    Texture(const Texture& other);

    int width() const { return width_; }
    int height() const { return height_; }
    const Picture& picture() const;

    // Another picture, while the texture stays the same for all who show it.
    void setPicture(Picture picture);
    void load(Bytes file);    // PNG or JPEG; throws on anything else and keeps the old picture
    void decodeAhead();       // in the background, for a large file that is drawn soon

    bool smooth = true;    // else each pixel is a square with sharp edges
    bool repeats = true;
    bool shrinks = true;    // keeps smaller copies for drawing from afar
    // Above 1 it is an atlas of as many rows of square tiles, the first one at the top left. Meshes show its tiles sharp,
    // repeating, in three sizes, and without a trace of their neighbours.
    int tilesInRow = 1;
    bool isAtlas() const { return tilesInRow > 1; }

    // For drawing code: the names on the graphics card of the whole picture and of its tiles as layers.
    virtual uint32_t onCard() const;
    uint32_t tilesOnCard() const;
    uint64_t tilesWithPanes() const;    // one bit each: those with pixels that are more than half clear, but not entirely

protected:
    // The picture of a texture that is described by something else, when it is first needed.
    virtual Picture make() const;
    void setSize(int width, int height);    // and forgets the picture
    void unload() override;

private:
    void send() const;
    void sendTiles() const;

    mutable Picture picture_;
    Bytes file_;    // what the picture is decoded from, when it came as a file
    using Levels = std::vector<Picture>;    // each half the size of the one before
    mutable std::future<Levels> ahead_;     // reads `file_`, so it has to end first
    mutable Levels smaller_;                // what came with a picture that was decoded ahead
    int width_ = 1, height_ = 1;
    mutable GpuHandle whole_, tiles_;
    mutable uint64_t panes_ = 0;
};

Asset<Texture> plainTexture(Color32 color);    // one pixel

}
