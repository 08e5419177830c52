#include "game/menus/valueRow.h"

#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"

namespace tess {

void showValue(Object& row, Name icon, const std::string& name, const std::string& value, const std::string& change) {
    row.find("icon")->get<Sprite>()->setSprite(icon);
    row.find("name")->get<Label>()->setText(name);
    row.find("value")->get<Label>()->setText(value);
    row.find("change")->get<Label>()->setText(change);
}

}
