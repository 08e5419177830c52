#include "game/client/ObjectsHolderScript.h"

#include "engine/app/App.h"
#include "engine/audio/AudioClip.h"
#include "engine/base/Log.h"
#include "engine/base/format.h"
#include "engine/gui/Gui.h"
#include "engine/input/Input.h"
#include "engine/net/Realtime.h"
#include "engine/scene/World.h"
#include "game/client/Empty.h"
#include "game/core/GUIConsole.h"
#include "game/core/Localize.h"
#include "game/core/TUI.h"
#include "game/core/Tess.h"
#include "game/core/TessApp.h"
#include "game/platform/IPlatform.h"
#include "game/rules/GameTypeControllerBase.h"
#include "game/server/ServerScript.h"
#include "game/ui/Tes2UI.h"

namespace tess {

void ObjectsHolderScript::describe(Describe<ObjectsHolderScript>& root) {
    root.property("builtInMaps", &ObjectsHolderScript::builtInMaps, &ObjectsHolderScript::setBuiltInMaps)
        .property("levelExp", &ObjectsHolderScript::levelExp, &ObjectsHolderScript::setLevelExp)
        .method("StartGameLevel", &ObjectsHolderScript::StartGameLevel)
        .method("GotFriends", &ObjectsHolderScript::GotFriends)
        .method("onFriendsIds905", &ObjectsHolderScript::onFriendsIds905)
        .method("GetPlayerMoneyDone", &ObjectsHolderScript::GetPlayerMoneyDone)
        .method("SendLevelDoneDone", &ObjectsHolderScript::SendLevelDoneDone)
        .method("MissionEnd", &ObjectsHolderScript::MissionEnd)
        .method("TaskEnd", &ObjectsHolderScript::TaskEnd)
        .field("tasks", &ObjectsHolderScript::tasks)
        .method("playTime", &ObjectsHolderScript::playTime)
        .method("CMD_fps", &ObjectsHolderScript::CMD_fps)
        .method("CMD_ping", &ObjectsHolderScript::CMD_ping)
        .method("CMD_clear", &ObjectsHolderScript::CMD_clear)
        .method("CMD_clearall", &ObjectsHolderScript::CMD_clearall);
}

void ObjectsHolderScript::created() {
    Tess::OH = *this;
    world().keep(object());
}

void ObjectsHolderScript::destroyed() {
    realtime().listeners.remove(*this);
    Tess::release(Tess::OH, *this);
}

void ObjectsHolderScript::start() {
    realtime().templates = [self = Ref(*this)](const std::string& name) { return self->networkTemplate(name); };
    realtime().isBanned = Tess::IsBanned;
    if (experience.levelExp.empty()) experience.levelExp = experienceTable(3000);
    App::current().setRunInBackground(true);
    App::current().setTargetRate(60);
    static constexpr std::pair<float, const char*> playTimes[] = {
        {30, "play30sec"},  {60, "play1min"},    {120, "play2min"},   {300, "play5min"},
        {600, "play10min"}, {1200, "play20min"}, {3600, "play60min"}, {7200, "play120min"}};
    for (const auto& [seconds, event] : playTimes) invoke("playTime", seconds, event);
}

// A changed master could send monsters into any battle, and more of them than anybody could fight.
Asset<Template> ObjectsHolderScript::networkTemplate(const std::string& name) const {
    const bool isMonster = std::ranges::any_of(monsterKinds, [&](const MonsterDesc& kind) { return kind.name() == name; });
    if (isMonster && !realtime().offlineMode() && !rules().takesMonster(name)) return {};
    return Tess::Load(name, Template::staticType()).as<Template>();
}

void ObjectsHolderScript::playTime(const std::string& event) {
    if (Tess::SS) Tess::SS->SendStat(event);
}

void ObjectsHolderScript::setBuiltInMaps(List<BuiltInMap> maps) {
    mapTable.maps = std::move(maps);
    mapTable.number();
}

// Loading overlay

void ObjectsHolderScript::BeginLoading(const std::string& state) {
    isLoading_ = true;
    Tes2UI::BeginLoading(state);
}

void ObjectsHolderScript::EndLoading() {
    isLoading_ = false;
    Tes2UI::EndLoading();
}

// The ends of a run: the level road stops, the client leaves its room, and no other scene is loaded.

void ObjectsHolderScript::ServerError(const std::string& error, const std::string& details) {
    logError("Server Error: " + error + " " + details);
    if (!std::exchange(isError_, true)) endRun(formatText(Localize::connection_error, error));
}

void ObjectsHolderScript::Banned() { endRun(Localize::ban_cheater); }
void ObjectsHolderScript::UpdateApp() { endRun(Localize::update_app, true); }
void ObjectsHolderScript::RestartApp() { endRun(Localize::restart_app); }

void ObjectsHolderScript::endRun(std::string text, bool needsUpdate) {
    failed_ = true;
    stopRoutines();
    pendingMap_ = {};
    realtime().listeners.remove(*this);
    realtime().queueRunning = true;
    realtime().leaveRoom();
    if (!realtime().offlineMode()) realtime().disconnect();
    startRoutine(showEnd(std::move(text), needsUpdate));
}

Routine ObjectsHolderScript::showEnd(std::string text, bool needsUpdate) {
    world().load("Empty");
    co_await nextFrame();
    if (Ref<Empty> screen = world().first<Empty>()) screen->show(text, needsUpdate);
    EndLoading();
}

// Frames, screen and readouts

void ObjectsHolderScript::update() {
    meter_.frame(frameTime(), timeScale());
    if (input::released(Key::F12)) setFullScreen(!fullScreen());
    if (input::released(Key::F11) && Tess::SN) Tess::SN->TakeScreenshot();
}

void ObjectsHolderScript::gui() {
    if (!showFPS && !showPing) return;
    TUI::DownScale();
    if (showFPS) gui::label({static_cast<float>(TUI::width()) - 140, 10, 100, 20}, formatText("{0:F2} FPS", meter_.fps));
    if (showPing) gui::label({10, 10, 100, 20}, formatText("{0:F2}", static_cast<float>(realtime().roundTrip())));
}

void ObjectsHolderScript::CMD_clear() {
    if (Tess::console) Tess::console->Clear();
}
void ObjectsHolderScript::CMD_clearall() {
    if (Tess::console) Tess::console->ClearAll();
}

}
