#pragma once

#include "engine/scene/Template.h"
#include "engine/ui/Grid.h"
#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "game/progress/PackInfo.h"

namespace tess {

// Shows and sells the pack that the home page has given it.
class PackDialog : public Component {
    COMPONENT(PackDialog, Component)

public:
    PackInfo info;
    Ref<Grid> cont;
    Asset<Template> itemTemplate;    // with an ItemDescIcon
    Ref<Label> price;

    void PackInit();
    void OnButton();

protected:
    void enabled() override { PackInit(); }
};

// The tile of a pack on the home page. It goes when the pack has nothing new for the player any more.
class UIPackItem : public Component {
    COMPONENT(UIPackItem, Component)

public:
    PackInfo info;
    Ref<Sprite> sprite;
    Ref<Label> title, label;

    void OnClick();
    void Validate();

protected:
    void start() override;
    void update() override;
};

}
