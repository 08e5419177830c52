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

constexpr float far = 30;    // metres at which markers have shrunk to nothing
constexpr float leastSize = 0.3f;
constexpr float bars = 76, clockAndOrder = 136;    // units at the bottom and the top that are used by other displays
constexpr Vector2 smallMap{170, 190};              // units of the upper left corner, on desktops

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
        const Vector2 shown = placeOf(avatar.cameraComp->toScreen(list[i]));
        Ref<Object>& point = uipoints[i];
        if (!point) point = copy(marker, object());
        point->setActive(true);
        point->transform().setLocalPosition({Tes2UI::ScreenPoint(shown) / Zoom::at(object()), 0});
        const float distance = glm::distance(avatar.transform().position(), list[i]);
        const float size = std::clamp(1 - distance / far, leastSize, 1.0f);
        point->transform().setLocalScale({size, size, 1});
    }
}

// Points behind the camera are mirrored back, so that their marker is on the side to turn to.
Vector2 HUDPoints::placeOf(Vector3 seen) const {
    const Vector2 size = screenPixels(), middle = size / 2.0f, way = middle - Vector2(seen);
    const bool isUnderMap = !Zoom::forFingers && seen.x < smallMap.x * pixelsPerUnit();
    const float low = std::max(bor, bars * pixelsPerUnit());
    const float high = std::max(bor, (isUnderMap ? smallMap.y : clockAndOrder) * pixelsPerUnit());
    if (seen.z < 0) return ScreenPointEdgeClamp(middle + Vector2(way.x, -std::max(1.0f, std::abs(way.y))), low);
    return glm::clamp(Vector2(seen), Vector2(bor), glm::max(size - Vector2(bor, high), Vector2(bor)));
}

Vector2 HUDPoints::ScreenPointEdgeClamp(Vector2 point, float edge) {
    const Vector2 middle = screenPixels() / 2.0f, way = point - middle;
    if (way == Vector2(0)) return middle;
    const Vector2 share = glm::abs((middle - edge) / way);
    return middle + way * std::min(share.x, share.y);
}

}
