#include "game/core/TesLocalize.h"

#include "engine/ui/Label.h"
#include "engine/ui/Sprite.h"
#include "engine/ui/TextInput.h"
#include "game/core/Localize.h"

namespace tess {

void TesLocalize::describe(Describe<TesLocalize>& localize) {
    localize.field("key", &TesLocalize::key).method("OnLocalize", &TesLocalize::OnLocalize);
}

void TesLocalize::start() {
    hasStarted_ = true;
    OnLocalize();
}

void TesLocalize::enabled() {
    if (hasStarted_) OnLocalize();
}

void TesLocalize::OnLocalize() {
    if (key.empty()) key = get<Label>()->text();
    if (!key.empty()) setValue(Localize::T(key));
}

void TesLocalize::setValue(const std::string& text) {
    if (text.empty()) return;
    if (Ref<Label> label = get<Label>()) {
        Ref<TextInput> input = object().getInParents<TextInput>();
        if (input && input->label == label)
            input->defaultText = text;
        else
            label->setText(text);
    } else if (Ref<Sprite> sprite = get<Sprite>()) {
        sprite->setSprite(text);
        sprite->takeNativeSize();
    }
}

}
