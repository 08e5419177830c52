#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/graphics/Screen.h"
#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"
#include "game/core/FrameMeter.h"
#include "game/core/TempMap.h"
#include "game/core/experience.h"

namespace tess {

class FriendRecord;
class TaskDesc;

// The persistent root object as the whole client sees it: the maps, the room it is in, what loads, and small settings.
// ObjectsHolderScript does the work.
class ClientRoot : public Component, public RealtimeListener {
    COMPONENT(ClientRoot, Component)

public:
    // Maps and monsters
    MapTable mapTable;
    List<MonsterDesc> monsterKinds;
    List<TransportDesc> transportKinds;
    const BuiltInMap* findMapInfo(MapId id) const { return mapTable.find(id); }
    const BuiltInMap* findMapInfo(const std::string& scene) const { return mapTable.find(scene); }
    MapId randomMap(GameType type) const { return mapTable.random(type); }

    // The room and its level
    Asset<TempMap> tempMap, lastTempMap;    // of the room; of the scene before
    virtual void StartGameLevel() {}
    virtual bool followRoom() { return false; }    // to the map that it plays now; false when this is the one
    // The master takes the room to another map. The deleted keys go for everybody, the reset ones get their value.
    virtual void AutoNextMap(MapId /*map*/, const List<std::string>& /*deletedKeys*/, const List<std::string>& /*resetKeys*/,
                             const List<int>& /*values*/) {}

    // Loading
    virtual void BeginLoading(const std::string& /*state*/ = "") {}
    virtual void EndLoading() {}
    virtual void WarnOfSlowLoading() {}
    bool isLoading() const { return isLoading_; }

    // What ends a run
    virtual void ServerError(const std::string& /*error*/, const std::string& /*details*/) {
    }    // shown once, without the details
    virtual void Banned() {}
    virtual void UpdateApp() {}
    virtual void RestartApp() {}
    bool hasFailed() const { return failed_; }

    List<Asset<TaskDesc>> tasks;    // offered now
    Asset<TaskDesc> task;           // that the next battle is played for

    // Friends who play, too: asked for when a menu opens, known a little later
    List<Asset<FriendRecord>> friends;
    virtual void FillFriendsRating() {}
    virtual void UpdateFriendList() {}
    virtual Asset<FriendRecord> FriendID(int /*account*/) const { return {}; }

    ExperienceCurve experience;
    int GetLevel(int exp) const;

    int GetFPS() const { return roundedToInt(meter_.fps); }
    void ResetFPS() { meter_.reset(); }

    // A full-screen menu is open: the battle takes no input.
    bool isMenu() const { return isMenu_; }
    void setIsMenu(bool on) { isMenu_ = on; }
    bool fullScreen() const;
    void setFullScreen(bool on);
    Resolution screenResolution;    // for the full screen
    bool lefthanded = false, autofire = true, hideChat = false, emptyScreen = false;
    bool ForChild = false;    // no blood
    float pointsToMoney = 1;
    int pointsFroMission = 100, indexStartRoom = 0, pointGlory = 0;

    // Each clip sounds once a frame, however many ask for it.
    List<Asset<AudioClip>> ambientClips;

protected:
    FrameMeter meter_;
    bool isLoading_ = false;
    bool failed_ = false;    // the run has ended

private:
    bool isMenu_ = false;
};

}
