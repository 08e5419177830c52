#pragma once

#include "engine/net/Realtime.h"
#include "engine/net/ViewStream.h"

namespace tess {

// Writes down the remote calls that it gets, and streams its pose.
class Puppet : public Component, public Streamed {
    COMPONENT(Puppet, Component)

public:
    int16_t pose = 0;
    std::string heard;

    void _Say(const std::string& text, int16_t number, const CallInfo& call);
    void _Answer(const CallInfo& call);    // says something to all from inside
    void _Take(Ref<NetworkView> thing, const CallInfo& call);
    void _Obey(const CallInfo&) { heard += "obeyed its owner; "; }
    void _Follow(const CallInfo&) { heard += "followed the master; "; }
    void stream(ViewStream& stream, const CallInfo& info) override;

protected:
    void created() override;
};

// A client with a journal of what its listeners were told.
class TestPlayer : public Referable, public RealtimeListener {
public:
    explicit TestPlayer(const std::string& name, int account);

    Realtime realtime;
    std::string journal;
    std::function<void()> whenJoined, whenDisconnected;

    std::string take() { return std::exchange(journal, ""); }
    Ref<Puppet> create() { return realtime.create("puppet", {1, 2, 3})->get<Puppet>(); }
    // This client's copy of an object of the room.
    Ref<Puppet> puppet(int id) const;
    std::string objects() const;    // their ids

    void connected() override { note("connected"); }
    void authenticationFailed(wire::Reason) override { note("refused"); }
    void connectionFailed(int cause) override { note("failed " + std::to_string(cause)); }
    void disconnected() override;
    void roomCreated() override { note("created"); }
    void createFailed(wire::Reason) override { note("createFailed"); }
    void roomJoined() override;
    void joinFailed(wire::Reason) override { note("joinFailed"); }
    void roomLeft() override { note("left"); }
    void playerJoined(NetworkPlayer& player) override { note("+" + player.nickname); }
    void playerLeft(NetworkPlayer& player) override { note("-" + player.nickname); }
    void playerChanged(NetworkPlayer& player, const Table& changes) override {
        note(player.nickname + Value(changes).toText());
    }
    void roomChanged(const Table& changes, const Ref<NetworkPlayer>&) override { note("room" + Value(changes).toText()); }
    void masterSwitched(NetworkPlayer& master) override { note("master " + master.nickname); }

private:
    void note(const std::string& event) { journal += event + "; "; }
};

// A template with a NetworkView and a Puppet, for every name that begins with "puppet".
Asset<Template> puppets(const std::string& name);

}
