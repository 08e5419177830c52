#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "game/client/ObjectsHolderScript.h"
#include "game/core/AuxFunc.h"
#include "game/core/DataUtils.h"
#include "game/core/Tess.h"
#include "game/progress/MissionBox.h"
#include "game/progress/TaskBox.h"
#include "game/server/GameParamsScript.h"

// Answers of the game server to the end of a battle and to payments. They are passed on to the profile; an answer that is
// too short or broken changes nothing.
namespace tess {

namespace {

std::vector<int> numbers(const std::string& answer) {
    std::vector<int> numbers;
    for (std::string_view field : StringExtensions::Pieces(answer, '^')) numbers.push_back(DataUtils::ParseInt(field));
    return numbers;
}

int balance(const Json& answer) { return DataUtils::ParseInt(answer["avail"][1].text()); }

}

void ObjectsHolderScript::GetPlayerMoneyDone(const std::string& answer) {
    const std::vector<int> fields = numbers(answer);
    if (fields.size() == 6) Tess::GPS->playerMoney = fields[3];
}

void ObjectsHolderScript::SendLevelDoneDone(const std::string& answer) {
    const std::vector<int> fields = numbers(answer);
    if (fields.size() < 6 || fields[0] != 0) return logWarning("the server refuses the result of the round: " + answer);
    Tess::GPS->glory = fields[2];
    Tess::GPS->playerFrags = fields[3];
    Tess::GPS->playerMoney = fields[4];
    Tess::GPS->playerLevel = fields[5];
}

// The answer holds the balance and the score of a mission or a task.
void ObjectsHolderScript::MissionEnd(const std::string& text) {
    const Json answer = Json::parse(text);
    const int money = balance(answer), id = answer["mission"].as<int>(), score = answer["score"].as<int>();
    Tess::GPS->playerMoney = money;
    MissionBox::updateMission(id, score);
    TaskBox::updateTask(id, score);
}

void ObjectsHolderScript::TaskEnd(const std::string& text) {
    const Json answer = Json::parse(text);
    const int money = balance(answer), id = answer["task"].as<int>(), score = answer["score"].as<int>();
    Tess::GPS->playerMoney = money;
    TaskBox::updateTask(id, score);
}

}
