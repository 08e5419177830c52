#pragma once

#include "engine/graphics/Environment.h"
#include "engine/graphics/Model.h"
#include "tools/builder/Raster.h"
#include "tools/builder/map/MapPlan.h"

namespace tess::builder {

class Source;

// A picture of a map for the menus, as somebody sees it who stands there, with figures that a battle brings:
//
//     <preview name="modes/teams" size="580 196" position="56 17 40" rotation="8 0 0" hour="16">
//       <figure model="models/zombie" position="54 13.5 50" turn="170"/>
//       <figure model="models/soldier" skin="avatar/skins/recruit_field" dye="avatar/dyes/red" position="50 13.5 48"
//               clips="animations/soldier/run animations/soldier/hold_rifle" time="0.2" holds="models/rifle"/>
//     </preview>
//
// A preview is drawn from the meshes that the game gets. If two clips move the same part, the later one counts.
class Preview {
public:
    Preview(Source& source, const MapPlan& plan, const Element& element);

    void add(const MeshArrays& mesh, CubeMesh kind, Cell corner);
    void write();

private:
    struct Seen {
        Vector3 position, shares;
    };
    struct Lamp {
        Vector3 position, color;
        float range;
    };
    void addLamp(const MapPlan::Thing& thing);
    void addSky();
    void addFigure(const Element& figure);
    // The poses are those of the model and of its joints.
    void draw(const Model& model, const Texture& paint, const std::vector<Matrix4>& poses, Vector3 arriving);
    Vector3 arrivingAt(Vector3 place) const;
    Color lit(Color surface, Vector3 place, Vector3 arriving, Vector3 normal, float needsLight) const;
    template<class ColorAt>
    void draw(const std::array<Vector3, 3>& places, ColorAt colorAt);

    Source& source_;
    const MapPlan& plan_;
    const Element element_;
    const Vector2 size_;    // in pixels
    Environment air_;
    std::vector<Lamp> lamps_;
    Vector3 position_{0}, right_{0}, up_{0}, forward_{0};
    float zoom_ = 0;    // pixels at a distance of one metre to a metre
    Raster raster_;
};

}
