#pragma once

#include "engine/graphics/Screen.h"
#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"
#include "game/core/FrameMeter.h"
#include "game/core/TempMap.h"
#include "game/core/experience.h"

namespace tess {

class AudioClip;
class FriendRecord;
class TaskDesc;

// The interface of the persistent root object for the whole client: the maps, the current room, loading, and small settings.
// ObjectsHolderScript implements it.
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
    Asset<TempMap> tempMap, lastTempMap;    // the map of the room, and that of the scene before
    virtual void StartGameLevel() {}
    virtual bool hasMovedOn() const { return false; }    // the room, to another map than that of this client
    virtual void followRoom() {}                         // to that map
    // The master takes the room to another map. The deleted keys vanish for all members; the others get the given values.
    virtual void AutoNextMap(MapId /*map*/, const List<std::string>& /*deletedKeys*/, const List<std::string>& /*resetKeys*/,
                             const List<int>& /*values*/) {}

    // Loading
    virtual void BeginLoading(const std::string& /*state*/ = "") {}
    virtual void EndLoading() {}
    virtual void WarnOfSlowLoading() {}
    bool isLoading() const { return isLoading_; }

    // Ends of a run
    // The player sees the first error, without the details.
    virtual void ServerError(const std::string& /*error*/, const std::string& /*details*/) {}
    virtual void Banned() {}
    virtual void UpdateApp() {}
    virtual void RestartApp() {}
    bool hasFailed() const { return failed_; }

    List<Asset<TaskDesc>> tasks;    // tasks that are offered now
    Asset<TaskDesc> task;           // the task for which the next battle is played

    // Friends who play this game. A menu asks for them when it opens, and the answer comes a little later.
    List<Asset<FriendRecord>> friends;
    virtual void FillFriendsRating() {}
    virtual void UpdateFriendList() {}
    virtual Asset<FriendRecord> FriendID(int /*account*/) const { return {}; }

    ExperienceCurve experience;
    int GetLevel(int exp) const;

    int GetFPS() const { return roundedToInt(meter_.fps); }
    void ResetFPS() { meter_.reset(); }

    // True while a full-screen menu is open; the battle takes no input then.
    bool isMenu() const { return isMenu_; }
    void setIsMenu(bool on) { isMenu_ = on; }
    bool fullScreen() const;
    void setFullScreen(bool on);
    Resolution screenResolution;    // resolution of the full screen
    bool lefthanded = false, autofire = true, hideChat = false, emptyScreen = false;
    bool ForChild = false;    // hides blood
    float pointsToMoney = 1;
    int pointsFroMission = 100, indexStartRoom = 0, pointGlory = 0;

    // The clips that were played in this frame. Each clip sounds only once in a frame.
    List<Asset<AudioClip>> ambientClips;

protected:
    FrameMeter meter_;
    bool isLoading_ = false;
    bool failed_ = false;    // the run has ended

private:
    bool isMenu_ = false;
};

}
