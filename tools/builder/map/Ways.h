#pragma once

#include "tools/builder/map/Spaces.h"

#include <vector>

namespace tess::builder {

// The ways between the parts of a map, for an avatar that walks, jumps, falls, swims and climbs.
class Ways {
public:
    // Metres a second, upwards and sideways.
    struct Jumper {
        float leap, speed;
    };
    Ways(const Spaces& spaces, Jumper jumper);

    // Within an area, an avatar gets everywhere and back without a jump.
    static constexpr int outside = -1;    // of the world
    int areaOf(int space) const { return areaOfPart(isOnGround(space) ? groundIn(space) : holdIn(space)); }
    int areaCount() const { return int(parts_.size()); }
    std::vector<int> spacesOf(int area) const;

    // A jump or fall from one area to another one.
    struct Way {
        int to;            // or outside
        int start, end;    // spaces
    };
    std::vector<Way> leaving(int area);    // one for each area that it leads to

private:
    // A space has two parts: its ground, and the water, ladder or lift over it.
    static int groundIn(int space) { return space * 2; }
    static int holdIn(int space) { return space * 2 + 1; }
    bool isOnGround(int space) const { return !spaces_[space].holds() || spaces_[space].holdLow > spaces_[space].low; }
    int areaOfPart(int part) const { return areas_[size_t(part)]; }

    // An avatar in the air. Time counts from the highest point of its flight, and is below 0 while it rises.
    struct Flight {
        int space, start;
        float highest, time;
        float height() const;
    };
    int rootOf(int part);
    void join(int part, int other);
    void joinSpaces(int space, int other);
    void findAreas();
    Flight takeOff(int part) const;
    void add(const Flight& flight);
    void fly(const Flight& flight);
    void pass(const Flight& flight, int other);
    void land(const Flight& flight);
    void arrive(int area, const Flight& flight);

    const Spaces& spaces_;
    const Jumper jumper_;
    std::vector<int> areas_;                 // by part; before they are numbered, a part of the same area
    std::vector<std::vector<int>> parts_;    // by area

    // Used by leaving()
    std::vector<std::vector<Flight>> flights_;    // by height; the highest ones go on first
    std::vector<float> earliest_;                 // time by space, of those that were at least as high
    std::vector<int> flownThrough_;
    std::vector<Way> found_;
    std::vector<int> leftFor_;    // by area, and last the outside: for which area it was found last
    int from_ = 0;
};

}
