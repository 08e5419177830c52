#pragma once

#include "engine/base/List.h"
#include "engine/scene/Template.h"
#include "engine/ui/Image.h"
#include "engine/ui/Sprite.h"

namespace tess {

class PlayerScript;

// The map around the own avatar, turned as he looks, with the others on it: mates always, opponents while they shoot.
class MiniMap : public Component {
    COMPONENT(MiniMap, Component)

public:
    Ref<Image> tx;    // below an object that turns; markers hang on it
    Ref<Object> turning;
    Name point, arrow;      // sprites
    float detector = 30;    // metres; opponents farther than that are seen by spectators
    Asset<Template> teamPointTemplate;

protected:
    void start() override;
    void update() override;

private:
    Vector2 onMap(Vector3 position) const;
    void show(tess::Sprite& marker, PlayerScript* player);
    float _maxdist = 40;    // metres to the rim
    Vector2 _mapscale{1}, _offset{0};
    Vector3 _ct{0};
    List<Ref<tess::Sprite>> _points;
};

}
