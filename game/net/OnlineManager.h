#pragma once

#include "engine/net/RealtimeListener.h"
#include "engine/scene/Component.h"
#include "game/net/RoomsInfo.h"
#include "game/progress/MissionDesc.h"

#include <set>

namespace tess {

class Template;
class TaskDesc;

// Players of other versions never meet.
inline constexpr const char* onlineVersion = "1.0";

// The matchmaker of a menu: the connection to the realtime service, the room list, and every way into a room. Once the
// client is in one, the root object takes over.
class OnlineManager : public Component, public RealtimeListener {
    COMPONENT(OnlineManager, Component)

public:
    static Ref<OnlineManager> instance();    // of the current scene

    int newGamePlayersMax = 10;        // in a public room, where the map allows as many
    Ref<Object> popup;                 // shown while the player waits
    Asset<Template> friendTemplate;    // one for each friend in a row of the room list

    // Connection
    enum class Process { none, connect, play, quickPlay };
    Process _process = Process::none;    // who hides the popup
    void Connect();
    Routine _Connect();
    void EndAllActivity();
    static std::string PreferredRegion();
    void ChooseRegion(const std::string& code);    // the connection is made anew there

    // The room list, in the service's order
    List<RoomsInfo> rooms;
    void CreateRoomList();
    void FindFriends();

    // New rooms
    void createRoom(const RoomsInfo& wanted, bool offline);    // its game type, map and password
    void createPrivate(const std::string& playerName, int gameType, int mapId, const std::string& password,
                       bool isSpectator);
    void createSquad(const std::string& playerName);

    // Rooms of others
    void joinRoom(const RoomsInfo& room);
    void joinRoom(const std::string& name, const std::string& password);
    void ShowPasswordRequest(const RoomsInfo& room);

    // Whatever room fits, or a new one
    static constexpr int any = -1;
    int _gameType = any, _mapIndex = any;    // what _QuickPlay looks for
    bool _gameOfflineTest = false;           // against bots in any case
    void QuickPlay();
    void QuickPlayType(int gameType, int mapIndex, bool offline);
    Routine _QuickPlay();
    void PlayMission(const MissionDesc& mission);
    void PlayClanWar(const RoomsInfo& wanted, int ownClan, int otherClan);    // 0: against any, and first of all their own
    bool isAtWar(int clan) const;    // members may come in
    void PlayTask(const TaskDesc& task);

protected:
    void created() override;
    void update() override;
    void destroyed() override;

    void connected() override;
    void authenticationFailed(const std::string& reason) override;
    void roomListReceived() override { CreateRoomList(); }
    void roomListUpdated() override { CreateRoomList(); }
    void friendsFound() override { CreateRoomList(); }
    void joinFailed(const std::string& reason) override;
    void createFailed(const std::string& reason) override;

private:
    struct NewRoom {
        GameType type = GameType::none;
        MapId map = noMapYet;
        bool offline = false;
        std::string password{};    // or the codes of a clan war
        std::string name{};
        int subType = 0;
        int spectators = 0;
        bool isSquad = false;     // the sub type alone may be a map
        std::string purpose{};    // others who look for the same meanwhile come here, too
    };
    using Fits = std::function<bool(const RoomsInfo&)>;

    void begin(Process process);
    void end(const std::string& message);    // of a request that can't be met
    void ConnectUsingSettings();
    std::string joining_;              // the room that was asked for last
    std::set<std::string> refused_;    // rooms that have refused the running quick play
    Routine connectFirst();            // and wait for the room list
    Routine _CreateRoom(NewRoom room);
    Routine _JoinRoom(RoomsInfo room);
    void playWithBots(GameType type, std::optional<MapId> map);
    Routine playWhere(Fits fits, size_t most, std::function<NewRoom()> otherwise);
    Routine waitForRoom();
    static NewRoom roomOf(const MissionDesc& mission);

    void CMD_map(const List<std::string>& words);
    void CMD_online();

    static inline Ref<OnlineManager> _instance;
};

}
