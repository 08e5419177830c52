#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"

namespace tess {

class PlayerScript;

// The map around this client's avatar, turned with its view. It shows mates always, and opponents after their shots. A
// spectator sees the map around his camera, and all players.
class MiniMap : public Component {
    COMPONENT(MiniMap, Component)

public:
    Ref<Image> tx;    // child of an object that turns; the markers are its children
    Ref<Object> turning;
    Name point, arrow;      // sprites
    float detector = 30;    // metres; only spectators see opponents that are farther away
    Asset<Template> teamPointTemplate;

protected:
    void start() override;
    void update() override;

private:
    Vector2 onMap(Vector3 position) const;
    void show(tess::Sprite& marker, PlayerScript* player);
    float _maxdist = 40;    // metres from the middle to the edge
    Vector2 _mapscale{1}, _offset{0};
    Vector3 _ct{0}, middle_{0};
    List<Ref<tess::Sprite>> _points;
};

}
