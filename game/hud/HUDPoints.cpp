#include "game/hud/HUDPoints.h"

#include "engine/graphics/Camera.h"
#include "engine/ui/Zoom.h"
#include "engine/ui/screen.h"
#include "game/core/GameUtils.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/ui/Tes2UI.h"

namespace tess {

namespace {

constexpr float far = 30;    // metres from which a marker would be nothing
constexpr float leastSize = 0.3f;

}

void HUDPoints::describe(Describe<HUDPoints>& points) {
    points.field("list", &HUDPoints::list)
        .field("template", &HUDPoints::marker)
        .field("bor", &HUDPoints::bor)
        .method("Remove", &HUDPoints::Remove);
}

void HUDPoints::Remove() {
    list.clear();
    for (const Ref<Object>& point : uipoints) {
        if (point) point->setActive(false);
    }
}

void HUDPoints::lateUpdate() {
    if (uipoints.size() != list.size()) {
        uipoints.assign(list.size(), nullptr);
        UITools::removeAllChildren(object(), true);
    }
    if (!marker || !Tess::BCS || !Tess::BCS->ps || !Tess::BCS->ps->cameraComp) return;
    const PlayerScript& avatar = *Tess::BCS->ps;
    for (size_t i = 0; i < list.size(); ++i) {
        const Vector3 place = avatar.cameraComp->toScreen(list[i]);
        const Vector2 wanted = place.z < 0 ? wayBack(place) : Vector2(place);
        const Vector2 shown = glm::clamp(wanted, Vector2(bor), glm::max(screenPixels() - bor, Vector2(bor)));
        Ref<Object>& point = uipoints[i];
        if (!point) point = copy(marker, object());
        point->setActive(true);
        point->transform().setLocalPosition({Tes2UI::ScreenPoint(shown) / Zoom::at(object()), 0});
        const float distance = glm::distance(avatar.transform().position(), list[i]);
        const float size = std::clamp(1 - distance / far, leastSize, 1.0f);
        point->transform().setLocalScale({size, size, 1});
    }
}

// What lies behind the player is seen the wrong way round. Its marker is on the side to which he turns, below when it is right
// behind him.
Vector2 HUDPoints::wayBack(Vector2 place) const {
    constexpr Vector2 aLittleDown(0, -1);
    return ScreenPointEdgeClamp(screenPixels() - place + aLittleDown, bor);
}

Vector2 HUDPoints::ScreenPointEdgeClamp(Vector2 point, float edge) {
    const Vector2 middle = screenPixels() / 2.0f, way = point - middle;
    if (way == Vector2(0)) return middle;
    const Vector2 share = glm::abs((middle - edge) / way);
    return middle + way * std::min(share.x, share.y);
}

}
