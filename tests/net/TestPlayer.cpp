#include "tests/net/TestPlayer.h"

#include "engine/scene/World.h"

namespace tess {

void Puppet::describe(Describe<Puppet>& puppet) {
    puppet.remote("_Say", &Puppet::_Say, From::anyone)
        .remote("_Answer", &Puppet::_Answer, From::anyone)
        .remote("_Take", &Puppet::_Take, From::anyone)
        .remote("_Obey", &Puppet::_Obey)
        .remote("_Follow", &Puppet::_Follow, From::master);
}

void Puppet::created() {
    Ref<NetworkView> view = get<NetworkView>();
    heard += "created " + std::to_string(view->id) + (view->isMine() ? " mine " : " ") + view->data.toText() + "; ";
}

void Puppet::_Say(const std::string& text, int16_t number, const CallInfo& call) {
    heard += (call.sender ? call.sender->nickname : "nobody") + " " + text + std::to_string(number) + "; ";
}

void Puppet::_Answer(const CallInfo& call) {
    heard += "answering; ";
    if (call.sender->isLocal()) call.view->call("_Say", To::all, "answer", int16_t(1));
}

void Puppet::_Take(Ref<NetworkView> thing, const CallInfo&) {
    heard += thing ? "took " + std::to_string(thing->id) + "; " : "took nothing; ";
}

void Puppet::stream(ViewStream& stream, const CallInfo&) {
    if (stream.isWriting()) {
        stream.write(pose);
        stream.write("more than is read");
    } else {
        pose = stream.read<int16_t>();
    }
}

TestPlayer::TestPlayer(const std::string& name, int account) {
    realtime.player().nickname = name;
    realtime.credentials = {{"id", std::to_string(account)}, {"token", "good"}};
    realtime.templates = puppets;
    realtime.listeners.add(*this);
}

void TestPlayer::disconnected() {
    note("disconnected");
    if (whenDisconnected) whenDisconnected();
}

void TestPlayer::roomJoined() {
    note("joined");
    if (whenJoined) whenJoined();
}

Ref<Puppet> TestPlayer::puppet(int id) const {
    auto players = realtime.players();
    for (const Ref<NetworkView>& view : world().all<NetworkView>(true)) {
        bool here = std::find(players.begin(), players.end(), view->player()) != players.end();
        if (here && view->id == id && !view->object().markedForRemoval()) return view->get<Puppet>();
    }
    return {};
}

std::string TestPlayer::objects() const {
    std::string ids;
    for (int id = 1; id < wire::idsPerSlot * (wire::mostMembers + 1); ++id) {
        if (id % wire::idsPerSlot < 10 && puppet(id)) ids += std::to_string(id) + " ";
    }
    return ids;
}

Asset<Template> puppets(const std::string& name) {
    if (!name.starts_with("puppet")) return {};
    auto root = std::make_unique<Object>(name);
    auto& view = root->add<NetworkView>();
    view.mostOfMember = name == "puppet king" ? 1 : 400;
    view.mostOfRoom = name == "puppet king" ? 0 : 100;
    view.canBeGiven = name != "puppet king";
    root->add<Puppet>();
    return make<Template>(std::move(root));
}

}
