/*
 * Keeps the flags of social missions and partner tasks in the game and reports changes to the game
 * server. The login answer fills the mission flags through the part "sq", and OnMissionDone adds
 * single bits later. The partner functions share sendViralState, whose answer, when wanted,
 * replaces the local state. Events index viral_, which has one element, so 0 is the only valid
 * event.
 */
#include "engine/base/Json.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/core/TryConvert.h"
#include "game/platform/IPlatform.h"
#include "game/server/GameParamsScript.h"
#include "game/server/ServerScript.h"
#include "game/server/login.h"

// Social missions and tasks of partners. The game server keeps their state and gives the rewards.
namespace tess {

namespace {

const LoginPart part("sq", [](const Json& quest) {
    if (Tess::SN) Tess::SN->missionsFromServer(quest);
});

}

void IPlatform::missionsFromServer(const Json& quest) {
    // Bits are added, not replaced, so a mission done before the login answer stays done; "5" sets
    // missions 0 and 2.
    missionsDone_ |= static_cast<uint32_t>(TryConvert::ToInt(quest["m"].text()));
    questDone_ = quest["c"].text() == "1";
    socialQuest = {quest["money"].text(), quest["gold"].text(), DataUtils::StringToKwp(quest["bonus"].text())};
}

void IPlatform::OnMissionDone(const std::string& number) {
    const int mission = DataUtils::ParseInt(number) - 1;
    // The text "3" becomes bit 2. Numbers outside 1 to 32 have no bit in the field and are
    // dropped.
    if (mission < 0 || mission >= 32) return;
    missionsDone_ |= 1u << mission;
    Tess::SS->Request(requests::noteSocialMission(mission));
    if (isMobile()) Tess::SendSceneMessage("OnViralMissionDone", mission + 1);
}

// Tasks of partners

void IPlatform::gotoViralTask(int event, int task) {
    viral_[event].state |= 1 << task;
    sendViralState(requests::setViralState(event, viral_[event].state), event, {});
}

void IPlatform::EventDone(int event, std::function<void()> onTakeBonus) {
    viral_[event].state = ViralEvent::allDone;
    // The local state changes at once, but onTakeBonus waits for the server's state and runs only
    // if that is above ViralEvent::tasks.
    sendViralState(requests::setViralState(event, ViralEvent::allDone), event, [onTakeBonus](int state) {
        if (onTakeBonus && state > ViralEvent::tasks) onTakeBonus();
    });
}

bool IPlatform::isViralEventDone(int event, std::function<void(int state)> answer) {
    const int state = viral_[event].state;
    const bool isDone = state > ViralEvent::tasks;
    // A known end is answered before the return; otherwise the result is false now and the answer
    // follows from the server.
    if (answer && isDone) answer(state);
    if (answer && !isDone) sendViralState(requests::tellViralState(event), event, std::move(answer));
    return isDone;
}

// The answer is read only when the caller passes a function for it.
void IPlatform::sendViralState(ServerRequest request, int event, std::function<void(int state)> answer) {
    Tess::SS->Request(std::move(request), {*this, [this, event, answer](const std::string& reply) {
                                               if (!answer) return;
                                               viral_[event].state = TryConvert::ToInt(Json::parse(reply)["value"].text());
                                               answer(viral_[event].state);
                                           }});
}

}
