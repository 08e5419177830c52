#include "game/hud/MiniMap.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Texture.h"
#include "engine/ui/Panel.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/world/WorldHolderScript.h"

#include <cmath>

namespace tess {

namespace {

constexpr float shotTells = 3;    // seconds for which a shot shows the shooter
constexpr float rim = 10;         // units between the markers and the edge

}

void MiniMap::describe(Describe<MiniMap>& map) {
    map.field("tx", &MiniMap::tx)
        .field("turning", &MiniMap::turning)
        .field("point", &MiniMap::point)
        .field("arrow", &MiniMap::arrow)
        .field("detector", &MiniMap::detector)
        .field("teamPointTemplate", &MiniMap::teamPointTemplate);
}

void MiniMap::start() {
    if (!Tess::WHS) return;
    const WorldHolderScript& map = *Tess::WHS;
    _ct = {map.sizeX / 2, map.sizeY / 2, map.sizeZ / 2};
    _mapscale = map.minimap.mapscale;
    if (const Asset<Texture>& picture = map.minimap.tx) {
        const Vector2 size(picture->width(), picture->height());
        tx->setTexture(picture);
        tx->setSize(size);
        _offset = map.minimap.center - size * 0.5f;
    } else {
        tx->setAlpha(0);
    }
    if (Ref<Panel> view = object().getBelow<Panel>())
        _maxdist = (view->finalRegion().width / 2 - rim) / std::max(_mapscale.x, 0.01f);
}

Vector2 MiniMap::onMap(Vector3 position) const {
    return {_offset.x + (position.x - _ct.x) * _mapscale.x, (position.z - _ct.z) * _mapscale.y - _offset.y};
}

void MiniMap::update() {
    if (!Tess::BCS || !turning) return;
    const Ref<PlayerScript> own = Tess::BCS->ps;
    const Ref<Camera> eyes = !own && Tess::BCS->isSpectator() ? Camera::main() : nullptr;
    if (!own && !eyes) return;
    const Transform& middle = own ? own->transform() : eyes->transform();
    middle_ = middle.position();
    tx->transform().setLocalPosition(Vector3(-onMap(middle_), 0));
    turning->transform().setLocalAngles({0, 0, middle.angles().y});
    const auto& players = Tess::BCS->playersInfo;
    while (_points.size() < players.size() && teamPointTemplate)
        _points.push_back(copy(teamPointTemplate, tx->object()).getBelow<tess::Sprite>(true));
    for (size_t i = 0; i < _points.size(); ++i) show(*_points[i], i < players.size() ? players[i].ps.get() : nullptr);
}

void MiniMap::show(tess::Sprite& marker, PlayerScript* player) {
    const Battle& battle = *Tess::BCS;
    marker.setAlpha(0);
    if (!player || player->isOwn() || player->dead) return;
    const bool isMate = !battle.ps || rules().areMates(battle.ps->team, player->team);
    Vector3 way = player->transform().position() - middle_;
    way.y = 0;
    const float distance = glm::length(way);
    const bool shoots = gameTime() < player->lastShotTime + shotTells && player->lastShotTime > 0;
    if (!isMate && !shoots && !(battle.isSpectator() && distance > detector)) return;

    const bool isNear = distance <= _maxdist;
    marker.setSprite(isNear ? point : arrow);
    Vector3 place = isNear ? player->transform().position() : middle_ + normalized(way) * _maxdist;
    marker.object().transform().setLocalPosition(Vector3(onMap(place), 0));
    marker.object().transform().setLocalAngles({0, 0, glm::degrees(std::atan2(way.z, way.x))});
    const size_t team = player->team == 1 ? 1 : 0;
    Color color = team < battle.teamColor.size() ? battle.teamColor[team] : Color{};
    color.a = 1;
    marker.setColor(color);
}

}
