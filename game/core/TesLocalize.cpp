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
    if (key.empty()) translates_ = true;
    if (!translates_) return setValue(Localize::T(key));
    if (text() != shown_) key = text();    // on first use, or when code has set a new text
    setValue(Localize::T(key, key));
    shown_ = text();
}

// The text input whose hint this label shows.
Ref<TextInput> TesLocalize::input() const {
    Ref<Label> label = get<Label>();
    Ref<TextInput> input = label ? object().getInParents<TextInput>() : nullptr;
    return input && input->label == label ? input : nullptr;
}

std::string TesLocalize::text() const { return input() ? input()->defaultText : get<Label>()->text(); }

void TesLocalize::setValue(const std::string& text) {
    if (text.empty()) return;
    Ref<Label> label = get<Label>();
    if (Ref<TextInput> hinted = input()) hinted->defaultText = text;
    if (label && (!input() || input()->value().empty())) label->setText(text);
    if (Ref<Sprite> sprite = get<Sprite>(); sprite && !label) {
        sprite->setSprite(text);
        sprite->takeNativeSize();
    }
}

}
