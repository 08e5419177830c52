#pragma once

#include "engine/base/List.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"

namespace tess {

// A player in a list or table of players.
class TabRow : public Component {
    COMPONENT(TabRow, Component)

public:
    int id = -1;        // network id of the player's avatar
    std::string UID;    // the player's id on the platform
    Ref<Image> rank;
    Ref<Label> name;
    List<Ref<Label>> cols;
    Ref<Object> current;    // marks the player's own row

    bool isCurrent() const { return _isCurrent; }
    void setIsCurrent(bool is);
    void showRank(int level);
    void OnClick();    // opens the player's page on the platform

private:
    bool _isCurrent = false;
};

}
