#pragma once

#include "engine/graphics/Paint.h"
#include "engine/graphics/Texture.h"

namespace tess {

// An atlas that is described by its paints. The first one is at the top left:
//
//     <Tiles tilesInRow="8">
//       <paint name="road" color="#b9b5a8" pattern="slabs"/>
//       <paint name="lawn" color="#78b13c" pattern="grass"/>
//     </Tiles>
class Tiles : public Texture {
    RECORD(Tiles, Texture)

public:
    Tiles() { tilesInRow = 4; }
    explicit Tiles(List<Paint> paints) : Tiles() { setPaints(std::move(paints)); }

    const List<Paint>& paints() const { return paints_; }
    void setPaints(List<Paint> paints);
    int numberOf(std::string_view paint) const;    // −1 when no paint has this name

protected:
    Picture make() const override;

private:
    List<Paint> paints_;
};

}
