#pragma once

#include "engine/base/Allowance.h"
#include "engine/net/NetworkView.h"
#include "engine/wire/messages.h"

#include <map>
#include <optional>
#include <set>
#include <string>

namespace tess {

class Template;

// The networked objects of a room, as one client sees them. An id stays taken for as long as the object lives for the
// others, also when the local copy went with its scene.
class NetworkObjects {
public:
    explicit NetworkObjects(Realtime& realtime) : realtime_(realtime) {}

    void enter(const wire::Entered& room);
    void removeAll();                           // here; nobody is told
    void removeOf(int actor);                   // who has left
    void removeRefused();                       // of the room, by its master
    void note(const wire::Create& creation);    // its id is in use, whether the object is shown or not

    Ref<Object> create(const std::string& name, Vector3 position, Quaternion rotation, const Value& data, bool ofRoom);
    void destroy(Object& object);
    void destroyOwn();
    void transfer(NetworkView& view, NetworkPlayer& to);
    void call(NetworkView& view, Name method, const CallTarget& target, std::span<const Value> arguments);
    void removeCalls(const NetworkView& view);
    void writeStreams();

    void on(const wire::Create& creation);
    bool isFromBefore(int time) const;    // before this client entered the room
    void hold();                          // the room's events wait
    void on(const wire::Destroy& event);
    void on(const wire::Transfer& event);
    void on(const wire::Call& call);
    void on(const wire::Stream& stream);

    Ref<NetworkView> find(int id) const;
    int ownerOf(int id) const;    // 0: the room

private:
    struct Known {
        int owner = 0;
        bool created = false;                // otherwise it stands in a scene file
        std::string kind;                    // its template; none when its sender had no right to create it
        std::optional<int> ownerBefore{};    // until the relay confirms that this client has given it away
        Ref<NetworkView> view;
        Allowance orders{0.3, 10};    // calls of the master to an object that he doesn't own
    };
    bool isOfScene(int id) const;    // an object of a scene file here has this number, so nobody may create or remove it
    int freeId(int slot);
    Asset<Template> findTemplate(const std::string& name);
    bool mayHave(int owner, const Template& source) const;
    bool mayCreate(int sender, int owner, const Template& source);
    static bool canBeGiven(const Known& known);
    void refuse(const wire::Transfer& gift);
    void complain(const std::string& text);
    Ref<Object> place(const wire::Create& creation, const Template& source, const Value& data);
    void give(int id, int to);
    void setOwner(Known& known, int owner);
    bool mayCall(From from, const CallInfo& info);
    void deliver(NetworkView& view, Name method, std::span<const Value> arguments, const CallInfo& info);

    // Limits how much the calls of one member make this client send. The relay hangs up on clients that send too
    // much, so no member may cause that to somebody else.
    struct Answers {
        Allowance allowance{100, 1000};
        double deafUntil = 0;
        std::map<std::string, Allowance> creations;    // by template
    };

    Realtime& realtime_;
    std::map<int, Answers> answers_;
    Allowance complaints_{10, 100};    // log lines about what others send, who could send any number of bad things
    int slot_ = 0;
    int enteredAt_ = 0, heldUntil_ = 0;    // on the shared clock
    std::map<int, int> lastIds_;           // by slot
    std::map<int, Known> known_;
    std::set<int> left_;    // by destroyOwn(); on a dead line, the room hears of it only after the reconnect
};

}
