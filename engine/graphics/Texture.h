#pragma once

#include "engine/base/Listed.h"
#include "engine/base/Type.h"
#include "engine/graphics/GpuHandle.h"
#include "engine/graphics/Picture.h"

#include <array>
#include <future>
#include <optional>

namespace tess {

// A picture for drawing. It works without a display: the file is decoded when its pixels are needed, and sent to the card
// when the texture is first drawn.
class Texture : public Resource, public Listed<Texture> {
    RECORD(Texture, Resource)

public:
    Texture() = default;    // makes one white pixel
    explicit Texture(Picture picture) { setPicture(std::move(picture)); }
    explicit Texture(Bytes file) { load(std::move(file)); }
    Texture(const Texture& other);

    int width() const { return width_; }
    int height() const { return height_; }
    bool isPixel() const { return width_ == 1 && height_ == 1; }    // looks the same with all filters
    const Picture& picture() const;

    // Replaces the picture for all users of the texture.
    void setPicture(Picture picture);
    void load(Bytes file);    // PNG or JPEG; for anything else it throws and keeps the old picture
    void decodeAhead();       // decodes in the background, for a large file that will be drawn soon

    bool smooth = true;    // false: each pixel is a square with sharp edges
    bool repeats = true;
    bool shrinks = true;    // keeps smaller copies, which are drawn from a distance
    // Above 1 the texture is an atlas of as many rows of square tiles, the first one at the top left. Meshes show them sharp,
    // repeating, in three sizes, and without a trace of neighbouring tiles.
    int tilesInRow = 1;
    bool isAtlas() const { return tilesInRow > 1; }

    // The corners of an octagon, from 0 to 1, around all pixels that can be seen. Large pieces with round pictures are drawn
    // in this form, since clear pixels take as long to draw as others.
    using Outline = std::array<Vector2, 8>;
    const Outline& outline() const;

    // For drawing code: the names of the whole picture and of its tiles (as layers) on the graphics card.
    virtual uint32_t onCard() const;
    uint32_t tilesOnCard() const;
    // Drivers compile a program anew for each kind of texture.
    virtual uint32_t kind() const;
    uint64_t tilesWithPanes() const;    // one bit for each tile with pixels that are more than half, but not entirely, clear

protected:
    // Makes the picture of a texture that is described in another way. It is called on the picture's first use.
    virtual Picture make() const;
    void setSize(int width, int height);    // drops the old picture
    void unload() override;

private:
    bool hasLevels() const { return shrinks && !isPixel(); }
    void send() const;
    void sendTiles() const;

    mutable Picture picture_;
    Bytes file_;                            // the file from which the picture is decoded, if it came from one
    using Levels = std::vector<Picture>;    // each level has half the size of the one before
    mutable std::future<Levels> ahead_;     // a background task that reads `file_`, which must live longer
    mutable Levels smaller_;                // levels that were computed in the background
    int width_ = 1, height_ = 1;
    mutable GpuHandle whole_, tiles_;
    mutable uint64_t panes_ = 0;
    mutable std::optional<Outline> outline_;
};

Asset<Texture> plainTexture(Color32 color);    // has one pixel

}
