#pragma once

#include "engine/base/Ref.h"
#include "game/referee/Pace.h"
#include "game/referee/RecordTimes.h"
#include "game/referee/Way.h"

#include <optional>

namespace tess {

class NetworkView;
class PlayerScript;

// Follows one avatar over the map: writes down its way as its client tells it, and knows how late that client's messages can be.
// Times are steadyTime().
class Follower {
public:
    void begin(const Ref<NetworkView>& avatar);    // goes on where the last avatar of the same member has ended
    void end();
    void look(const PlayerScript& avatar);    // each question begins with this, since calls arrive between frames
    void endFrame();

    void hear();                           // a message of the avatar's client has come
    void hearRecord(int time);             // a message that tells the avatar's place, too, and when it was there
    void wasMoved() { isTold_ = true; }    // by a call, between two records

    const Way& way() const { return way_; }
    bool hasPlace() const { return hasPlace_; }    // false before the first record; the way is that of the last copy then
    bool hasRecord() const { return toldAt_ > 0; }
    bool isNew(double now) const;              // the avatar's first record may still be on its way
    bool isArriving(double now) const;         // this client has just come, and doesn't know the avatar's place yet
    bool isAwaited(double now) const;          // it was in the room before its copy, and its first record is on its way
    bool isHidden(double now) const;           // the avatar's client tells no place in the world any more
    bool isStray(double seconds = 3) const;    // the records tell for so long places where no avatar can stay
    double seenSince(double now, double late) const;            // others may have seen the avatar where it was since then
    double late(double now) const { return line_.at(now); }     // seconds by which the line can delay messages now
    double unseen(double now) const;                            // seconds of the way that this client may not know yet
    float distanceFrom(Vector3 place, double seconds) const;    // metres from the nearest place of the last seconds

private:
    void follow(const PlayerScript& avatar, Vector3 place, double now);
    bool isBeyondReach(Vector3 place);
    bool isOlderThanCopy(double now) const;    // the avatar was in the room before this client had its copy
    bool isFromLastLife(Vector3 place, double now);
    bool beginsLife(const PlayerScript& avatar, Vector3 place, double now);
    void arrive(Vector3 place);
    bool isCarried(Vector3 place, double now) const;
    bool isThroughCubes(Vector3 place, double now) const;

    Ref<NetworkView> view_;
    double madeAt_ = 0, toldAt_ = 0, recordAt_ = 0;    // of the avatar here, and of its first and last record
    double lookedAt_ = 0;                              // end of the last frame
    double ownStall_ = 0;                              // seconds for which the own line was silent, until the next message
    double silentUntil_ = 0;                           // end of its last stall
    double seenAt_ = 0;                                // when it was made, or its client has last told a place in the world
    double rodeAt_ = -100;                             // when the avatar last sat in a vehicle
    int strayRecords_ = 0;                             // the last records, of places where no avatar can stay
    float bornAt_ = 0;                                 // game time of the avatar's birth
    std::optional<Vector3> lastLifesEnd_;              // until the first record of this life
    bool isTold_ = false, hasPlace_ = false;
    bool isBack_ = false;           // another copy of the same avatar was here before its client's reconnect
    bool hasLeftGround_ = false;    // by a jump
    RecordTimes records_;
    Lateness line_;
    Way way_;
};

}
