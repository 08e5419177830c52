#pragma once

#include "game/core/ClientRoot.h"
#include "game/platform/records.h"
#include "game/progress/TaskDesc.h"
#include "game/ui/Tes2UI.h"

#include <map>

namespace tess {

// The persistent root object. It leads from a joined room to its battle, shows the overlay while something loads and the
// screens that end a run, and receives the server's answers that can come at any time.
class ObjectsHolderScript : public ClientRoot {
    COMPONENT(ObjectsHolderScript, ClientRoot)

public:
    void StartGameLevel() override;
    bool hasMovedOn() const override;
    void followRoom() override;
    void AutoNextMap(MapId map, const List<std::string>& deletedKeys, const List<std::string>& resetKeys,
                     const List<int>& values) override;

    void BeginLoading(const std::string& state = "") override;
    void EndLoading() override;
    void WarnOfSlowLoading() override { Tes2UI::WarnOfSlowLoading(); }

    void ServerError(const std::string& error, const std::string& details) override;
    void Banned() override;
    void UpdateApp() override;
    void RestartApp() override;

    void FillFriendsRating() override;
    void UpdateFriendList() override;
    Asset<FriendRecord> FriendID(int id) const override;

    bool showFPS = false, showPing = false;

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
    void joinFailed(wire::Reason reason) override;
    void createFailed(wire::Reason reason) override;

private:
    const List<BuiltInMap>& builtInMaps() const { return mapTable.maps; }
    void setBuiltInMaps(List<BuiltInMap> maps);
    const List<int>& levelExp() const { return experience.levelExp; }
    void setLevelExp(List<int> table) { experience.levelExp = std::move(table); }

    Asset<Template> networkTemplate(const std::string& name) const;
    bool readMap(TempMap& map) const;
    Routine startLevel(Asset<TempMap> map);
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

    std::map<std::string, Asset<Texture>> faces_;    // friends' pictures from the platform
    Asset<TempMap> pendingMap_;                      // the map whose level is being loaded
    bool isError_ = false;                           // a connection error was shown
};

}
