#pragma once

#include "engine/audio/AudioClip.h"
#include "engine/graphics/Screen.h"
#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"
#include "game/core/FrameMeter.h"
#include "game/core/TempMap.h"
#include "game/core/experience.h"
#include "game/platform/records.h"
#include "game/progress/TaskDesc.h"

namespace tess {

// The persistent root object: the table of maps, the road from a joined room to a battle, the overlay while something
// loads, the screens that end a run, and small settings that the whole client reads.
class ObjectsHolderScript : public Component, public RealtimeListener {
    COMPONENT(ObjectsHolderScript, Component)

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
    void StartGameLevel();
    bool followRoom();    // to the map that it plays now; false when this is the one
    // The master takes the room to another map. The deleted keys go for everybody, the reset ones get their value.
    void AutoNextMap(MapId map, const List<std::string>& deletedKeys, const List<std::string>& resetKeys,
                     const List<int>& values);

    // Loading
    void BeginLoading(const std::string& state = "");
    void EndLoading();
    bool isLoading() const { return isLoading_; }

    // What ends a run
    void ServerError(const std::string& error, const std::string& details);    // shown once, without the details
    void Banned();
    void UpdateApp();
    void RestartApp();
    bool hasFailed() const { return failed_; }

    List<Asset<TaskDesc>> tasks;    // offered now
    Asset<TaskDesc> task;           // that the next battle is played for

    // Friends who play, too: asked for when a menu opens, known a little later
    List<Asset<FriendRecord>> friends;
    void FillFriendsRating();
    void UpdateFriendList();
    Asset<FriendRecord> FriendID(int id) const;    // by account

    // Experience and frames
    ExperienceCurve experience;
    int GetLevel(int exp) const;
    int GetFPS() const { return roundedToInt(meter_.fps); }
    void ResetFPS() { meter_.reset(); }
    bool showFPS = false, showPing = false;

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
    void created() override;
    void start() override;
    void sceneLoaded() override { lastTempMap = tempMap; }
    void update() override;
    void lateUpdate() override { ambientClips.clear(); }
    void gui() override;
    void destroyed() override;

    void connected() override;
    void disconnected() override;
    void connectionFailed(int cause) override;
    void roomJoined() override;
    void roomChanged(const Table& changes, const Ref<NetworkPlayer>& writer) override;
    void joinFailed(const std::string& reason) override;
    void createFailed(const std::string& reason) override;

private:
    const List<BuiltInMap>& builtInMaps() const { return mapTable.maps; }
    void setBuiltInMaps(List<BuiltInMap> maps);
    const List<int>& levelExp() const { return experience.levelExp; }
    void setLevelExp(List<int> table) { experience.levelExp = std::move(table); }

    bool readMap(TempMap& map) const;
    Routine startLevel();
    Routine loadLevel(Asset<TempMap> map);
    bool isStillIn(const Asset<TempMap>& map);
    void giveUpRoom(const std::string& why);
    void switchMap();
    void endRun(std::string text, bool needsUpdate = false);
    Routine showEnd(std::string text, bool needsUpdate);

    void GotFriends(const List<Asset<FriendRecord>>& onPlatform);
    void onFriendsIds905(const std::string& answer);
    Routine _loadProfiles();
    void cbLoadProfiles906(const std::string& answer);

    void GetPlayerMoneyDone(const std::string& answer);
    void SendLevelDoneDone(const std::string& answer);
    void MissionEnd(const std::string& answer);
    void TaskEnd(const std::string& answer);

    void playTime(const std::string& event);
    void CMD_fps() { showFPS = !showFPS; }
    void CMD_ping() { showPing = !showPing; }
    void CMD_clear();
    void CMD_clearall();

    FrameMeter meter_;
    Asset<TempMap> pendingMap_;    // whose level is being loaded
    bool isLoading_ = false;
    bool isMenu_ = false;
    bool isError_ = false;    // a connection error was shown
    bool failed_ = false;     // the run has ended
};

}
