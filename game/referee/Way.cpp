#include "game/referee/Way.h"

#include "engine/base/format.h"
#include "game/referee/delays.h"

#include <algorithm>
#include <limits>
#include <sstream>
#include <utility>

namespace tess {

double secondsFor(Vector3 step, bool isRidden) {
    constexpr float fall = 30, ride = 40;    // metres a second
    if (isRidden) return glm::length(step) / ride;
    const float ground = glm::length(Vector2(step.x, step.z));
    return std::max({ground / delays::fastestSprint, step.y / delays::fastestSprint, -step.y / fall});
}

bool leadsTo(Vector3 from, Vector3 to, float longest, const Sight& isFree) {
    const Vector3 middle = 0.5f * (from + to);
    if (isFree(from, to)) return true;
    const auto leadsThere = [&](Vector3 corner) {
        return glm::distance(from, corner) + glm::distance(corner, to) < longest && isFree(from, corner) &&
               isFree(corner, to);
    };
    if (leadsThere({from.x, to.y, from.z}) || leadsThere({to.x, from.y, to.z})) return true;
    for (float height : {0.f, 1.f, -1.f, 2.f}) {
        for (float radius : {0.6f, 1.2f, 2.f, 3.f}) {
            for (int i = 0; i < 12; ++i) {
                const Vector3 aside = rotationAbout(up, static_cast<float>(i) * 30) * forward * radius;
                if (leadsThere(middle + aside + up * height)) return true;
            }
        }
    }
    return false;
}

bool isWalkable(Vector3 from, Vector3 to, float longest, const Sight& isFree) {
    constexpr float belly = 0.9f;    // metres
    return leadsTo(from + up * belly, to + up * belly, longest, isFree);
}

// Steps within a moment count as one, and an avatar that stands makes none. So the table stays short.
void Way::add(const Step& step) {
    constexpr double moment = 0.2;
    constexpr float still = 0.05f;    // metres
    while (steps_.size() > 1 && step.time - steps_[1].time > remembered) steps_.pop_front();
    const size_t count = steps_.size();
    const bool isNews = count == 0 || (step.isFree && !steps_.back().isFree);
    if (!isNews && glm::distance(steps_.back().place, step.place) < still) return;
    const bool isSameMoment = count > 1 && steps_[count - 1].time - steps_[count - 2].time < moment;
    if (!isSameMoment) return steps_.push_back(step);
    const Step before = std::exchange(steps_.back(), step);
    steps_.back().isFree |= before.isFree;
    steps_.back().isRidden |= before.isRidden;
    steps_.back().isBlocked |= before.isBlocked;
    steps_.back().walk += before.walk;
    // Records bring one after the other what a line has held back. A seat tells the same delay in each frame.
    steps_.back().late = step.isRidden ? std::max(step.late, before.late) : step.late + before.late;
}

std::vector<Vector3> Way::places(double since) const {
    std::vector<Vector3> found;
    for (size_t i = 0; i < steps_.size(); ++i) {
        if (i + 1 == steps_.size() || steps_[i + 1].time > since) found.push_back(steps_[i].place);
    }
    return found;
}

float Way::distanceTo(Vector3 place, double since) const {
    float nearest = std::numeric_limits<float>::max();
    for (Vector3 each : places(since)) nearest = std::min(nearest, glm::distance(each, place));
    return nearest;
}

bool Way::hasStayed(Vector3 place, float reach, double seconds, double now) const {
    const double since = now - seconds;
    const auto isAway = [&](const Step& step) { return step.time > since && glm::distance(step.place, place) > reach; };
    return !steps_.empty() && steps_.front().time <= since && std::ranges::none_of(steps_, isAway);
}

// Each second pays for a second of the fastest run, and a late line brings what it has held back. A jump costs the time of a
// walk there, and some seconds at least, so nobody gains by it, however long he rests between two jumps.
bool Way::hasJumped(double now) const {
    constexpr double leastDebt = 3, mostDebt = 15, jitter = 0.3;    // seconds
    if (steps_.empty()) return false;
    double left = saved + steps_.front().late;
    for (size_t i = 1; i < steps_.size(); ++i) {
        const Step &from = steps_[i - 1], &to = steps_[i];
        // The first record after a stall may still tell the place before it.
        left = std::min(left + to.time - from.time, saved + std::max(from.late, to.late));
        if (to.isFree) {
            left = std::max(left, saved);
            continue;
        }
        const Vector3 step = to.place - from.place;
        const double before = left, walk = std::max<double>(to.walk, glm::length(step) / delays::sprint);
        left -= secondsFor(step, to.isRidden);
        const bool isTooFast = left < 0 && (before >= 0 || walk > to.time - from.time + jitter);
        const bool isJump = isTooFast || to.walk > 0;
        if (isJump) left = std::min(before, 0.0) - walk;
        if (isJump || to.isBlocked) left = std::clamp(left, -mostDebt, -leastDebt);
    }
    return left + now - last().time < 0;
}

// A step reads "time x y z", with the delay behind "~" and the walk behind "=". "!" marks a free step, "o" a ridden and "#" a
// blocked one.
std::string Way::table(double now) const {
    std::string text;
    for (const Step& step : steps_) {
        const auto number = [](double value) { return formatNumber(value, "0.##"); };
        text += (text.empty() ? "" : ", ") + number(step.time - now) + " " + number(step.place.x) + " " +
                number(step.place.y) + " " + number(step.place.z);
        if (step.late >= delays::usualPause) text += " ~" + number(step.late);
        if (step.walk > 0) text += " =" + number(step.walk);
        if (step.isFree) text += " !";
        if (step.isRidden) text += " o";
        if (step.isBlocked) text += " #";
    }
    return text;
}

Way Way::read(const std::string& table) {
    Way way;
    std::istringstream steps(table);
    for (std::string line; std::getline(steps, line, ',');) {
        std::istringstream words(line);
        Step step;
        words >> step.time >> step.place.x >> step.place.y >> step.place.z;
        for (std::string word; words >> word;) {
            step.isFree |= word == "!";
            step.isRidden |= word == "o";
            step.isBlocked |= word == "#";
            if (word[0] == '~') step.late = std::stod(word.substr(1));
            if (word[0] == '=') step.walk = std::stod(word.substr(1));
        }
        way.steps_.push_back(step);
    }
    return way;
}

}
