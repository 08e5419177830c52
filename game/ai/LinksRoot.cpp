#include "game/ai/LinksRoot.h"

#include "engine/base/Log.h"
#include "engine/base/format.h"
#include "engine/scene/Object.h"
#include "game/ai/AnimatedNavLink.h"

#include <cmath>

namespace tess {

EnumNames enumNames(LinksRoot::Level) { return {{"Non", 0}, {"Up", 1}, {"Down", 2}}; }

void LinksRoot::distAnim::describe(Describe<distAnim>& row) {
    row.field("anim", &distAnim::anim).field("dist", &distAnim::dist);
}

void LinksRoot::AnglAnim::describe(Describe<AnglAnim>& row) {
    row.field("level", &AnglAnim::level).field("angl", &AnglAnim::angl).field("animDist", &AnglAnim::animDist);
}

void LinksRoot::describe(Describe<LinksRoot>& root) {
    root.field("anims", &LinksRoot::anims)
        .field("links", &LinksRoot::links)
        .method("FiledLinks", &LinksRoot::FiledLinks)
        .method("SeeAnglAndDist", &LinksRoot::SeeAnglAndDist);
}

std::string LinksRoot::GetAnimationName(float distance, float angle) const {
    for (const AnglAnim& row : anims) {
        if (angle > row.angl) continue;
        for (const distAnim& entry : row.animDist) {
            if (distance <= entry.dist && entry.anim) return entry.anim->name();
        }
    }
    logError("No matching animation found");
    return "";
}

void LinksRoot::FiledInfoLink() const {
    for (const Ref<AnimatedNavLink>& link : links) {
        if (!link) continue;
        const Vector3 way = link->from - link->to;
        const float slope = glm::degrees(std::atan2(way.y, glm::length(Vector2(way.x, way.z))));
        logError(formatText("name = {0}, dist = {1}, angl = {2} ", link->object().name(), glm::length(way), slope));
    }
}

}
