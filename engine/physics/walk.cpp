#include "engine/physics/walk.h"

#include <algorithm>

namespace tess {

namespace {

constexpr int mostTurns = 6;    // changes of direction in one move
constexpr float touching = 1e-3f;
constexpr float overlapAllowed = 1e-3f;

class Walker {
public:
    Walker(const Capsule& capsule, const Gait& gait, std::span<const Obstacle> obstacles)
        : body_(capsule), gait_(gait), obstacles_(obstacles) {}

    Walk run(Vector3 way, bool standing) {
        Vector3 start = body_.low;
        pushOut();
        if (way.y > 0) rise(way.y);
        float level = body_.low.y;
        bool steps = standing && way.y <= 0;
        goSideways({way.x, 0, way.z}, steps);
        settle(std::max(-way.y, 0.f), std::max(body_.low.y - level, 0.f), steps);
        walk_.below &= way.y <= 0;
        walk_.way = body_.low - start;
        return std::move(walk_);
    }

private:
    // Advances to the first obstacle; `way` keeps what is left.
    std::optional<SweepHit> advance(Vector3& way) {
        auto touch = sweep(body_, way, obstacles_);
        float part = touch ? touch->part : 1;
        body_ = body_ + way * part;
        way *= 1 - part;
        if (touch) note(*touch);
        return touch;
    }

    void note(const SweepHit& touch) {
        uint32_t owner = touch.obstacle->owner;
        for (const Walk::Contact& known : walk_.touched) {
            if (known.owner == owner) return;
        }
        walk_.touched.push_back({owner, touch.normal});
    }

    // Something has moved into the character, or it was put there. Each push ends at the next obstacle, and ground comes last,
    // so that nothing pushes the character through a wall or the ground.
    void pushOut() {
        for (bool ground : {false, false, false, true}) {
            bool free = true;
            for (const Obstacle& obstacle : obstacles_) {
                if (!Reach(body_).contains(obstacle)) continue;
                Gap gap = gapBetween(body_, obstacle);
                if (gap.width >= -overlapAllowed || (ground && gap.normal.y < gait_.steepest)) continue;
                const Vector3 way = gap.normal * -gap.width;
                const auto solid = sweep(body_, way, obstacles_);
                body_ = body_ + way * (solid ? solid->part : 1);
                free = false;
            }
            if (free) return;
        }
    }

    void rise(float height) {
        Vector3 way(0, height, 0);
        for (int turn = 0; turn < mostTurns; ++turn) {
            auto touch = advance(way);
            if (!touch) return;
            way = projectOnPlane(way, touch->normal);
            if (way.y < 1e-4f) return;
        }
    }

    void goSideways(Vector3 way, bool steps) {
        Vector3 ground = up, lastWall(0);
        for (int turn = 0; turn < mostTurns && glm::dot(way, way) > 1e-12f; ++turn) {
            Vector3 along = way - up * (glm::dot(way, ground) / ground.y);    // over the ground, at full speed
            auto touch = sweep(body_, along, obstacles_);
            float part = touch ? touch->part : 1;
            body_ = body_ + along * part;
            way *= 1 - part;
            if (!touch) return;
            note(*touch);
            if (touch->normal.y >= gait_.steepest) {
                ground = touch->normal;
                continue;
            }
            if (steps && stepUp(way)) {
                ground = up;
                continue;
            }
            walk_.sides = true;
            // Ways along which neither the wall nor the ground is in the way. A low ceiling over a slope is a wall, too.
            Vector3 wall = touch->normal - ground * (touch->normal.y / ground.y);
            wall = normalized({wall.x, 0, wall.z});
            way -= wall * glm::dot(way, wall);
            if (glm::dot(way, lastWall) < -1e-6f) return;    // a corner
            lastWall = wall;
        }
    }

    // Lifts the character, moves it on and sets it down on what was in the way.
    bool stepUp(Vector3& way) {
        Capsule raised = body_;
        float room = gait_.stepHeight;
        if (auto ceiling = sweep(raised, up * room, obstacles_)) room *= ceiling->part;
        raised = raised + up * room;
        auto wall = sweep(raised, way, obstacles_);
        float part = wall ? wall->part : 1;
        if (part * glm::length(way) < 1e-4f) return false;
        raised = raised + way * part;
        if (auto step = sweep(raised, up * -room, obstacles_)) {
            raised = raised + up * (-room * step->part);
            float feet = body_.low.y - body_.radius;
            float top = raised.low.y - raised.radius * step->normal.y;
            if (top > feet + gait_.stepHeight + touching || !isGround(raised, true)) return false;
        } else {
            raised = raised + up * -room;
        }
        body_ = raised;
        way *= 1 - part;
        return true;
    }

    // Whether the character stands where it is. One that walks also stands on the edge of a step, where the contact is
    // steeper than the step's top.
    bool isGround(const Capsule& body, bool onEdges) const {
        Reach reach(body, Vector3(0), touching);
        return std::any_of(obstacles_.begin(), obstacles_.end(), [&](const Obstacle& obstacle) {
            if (!reach.contains(obstacle)) return false;
            Gap gap = gapBetween(body, obstacle);
            if (gap.width > touching || gap.normal.y < 0.05f) return false;
            return gap.normal.y >= gait_.steepest || (onEdges && obstacle.normal.y >= gait_.steepest);
        });
    }

    // Down by `fall` and by what the way over slopes and edges has lifted it, since that went straight on where they ended.
    // A character that was standing goes down a step as well, if there is ground.
    void settle(float fall, float lifted, bool standing) {
        fall += lifted;
        float reach = fall + (standing ? gait_.stepHeight : 0);
        if (auto touch = sweep(body_, up * -reach, obstacles_)) {
            Capsule landed = body_ + up * (-reach * touch->part);
            if (isGround(landed, standing)) {
                body_ = landed;
                walk_.below = true;
                note(*touch);
                return;
            }
        }
        Vector3 way = up * -fall, last(0);
        float level = body_.low.y;
        for (int turn = 0; turn < mostTurns; ++turn) {
            auto touch = advance(way);
            if (!touch) return;
            if (isGround(body_, false)) break;
            way = projectOnPlane(way, touch->normal);
            if (glm::dot(way, last) < 0) {    // between two steep sides: down along their crease, if that goes down
                Vector3 crease = normalized(glm::cross(last, touch->normal));
                way = crease * glm::dot(up * -fall, crease);
            }
            last = touch->normal;
            if (way.y > -1e-4f * fall) break;
        }
        // A body between sides that are too steep to stand on counts as grounded, so that it can jump out.
        walk_.below = isGround(body_, false) || level - body_.low.y < fall * 0.1f;
    }

    Capsule body_;
    const Gait& gait_;
    std::span<const Obstacle> obstacles_;
    Walk walk_;
};

}

Walk walk(const Capsule& capsule, Vector3 way, bool standing, const Gait& gait, std::span<const Obstacle> obstacles) {
    return Walker(capsule, gait, obstacles).run(way, standing);
}

}
