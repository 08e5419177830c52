#include "game/hud/HUDChat.h"

#include "engine/input/Input.h"
#include "engine/ui/events.h"
#include "game/core/ClientRoot.h"
#include "game/core/Localize.h"
#include "game/core/Tess.h"
#include "game/player/PlayerScript.h"
#include "game/rules/Battle.h"

#include <cmath>

namespace tess {

namespace {

constexpr float shownFor = 15;            // seconds
constexpr size_t linesOfOne = 5;          // lines of one message; the input takes no more
constexpr const char* indent = "    ";    // of a message's further lines, which could look like another player's message
bool isHidden() { return Tess::OH && Tess::OH->hideChat; }

}

void HUDChat::describe(Describe<HUDChat>& chat) {
    chat.field("textLabel", &HUDChat::textLabel)
        .field("ground", &HUDChat::ground)
        .field("input", &HUDChat::input)
        .field("scrollBar", &HUDChat::scrollBar)
        .field("paragraphHistory", &HUDChat::paragraphHistory)
        .field("isChat", &HUDChat::isChat)
        .method("Begin", &HUDChat::Begin)
        .method("Add", &HUDChat::Add)
        .method("Clear", &HUDChat::Clear)
        .method("onChatReturn", &HUDChat::onChatReturn)
        .method("OnScroll", &HUDChat::OnScroll)
        .method("OnDrag", &HUDChat::OnDrag)
        .method("OnScrollBar", &HUDChat::OnScrollBar);
}

void HUDChat::start() {
    if (input) {
        input->setValue("");
        input->object().setActive(false);
    }
    if (!textLabel) textLabel = object().getBelow<Label>(true);
    if (scrollBar) scrollBar->onChange.addOnce(Delegate(*this, "OnScrollBar"));
    textLabel->setOverflow(Overflow::cut);
    setScrollValue(1);
    UpdateVisibleText();
}

// Input

void HUDChat::setChat(bool on) {
    isChat = on;
    if (Tess::BCS) Tess::BCS->isChatting = on;
}

// Phones open the chat with a button instead.
void HUDChat::readKeys() {
    if (!Tess::BCS || !Tess::BCS->ps || !Tess::BCS->ps->takesInput() || ui::isTyping()) return;
    if (input::pressed(Key::Return)) Begin(false);
    if (input::pressed(Key::T) && Tess::BCS->gameMode == GameMode::teams) Begin(true);
}

void HUDChat::Begin(bool team) {
    if (isHidden() || !input || isChat || _sent == gameTime()) return;
    input->defaultText = Localize::T(team ? "To your side" : "To all");
    input->object().setActive(true);
    input->setFocus(true);
    _team = team;
    setChat(true);
}

void HUDChat::onChatReturn() {
    if (!isChat || isHidden()) return;
    if (Tess::BCS && Tess::BCS->ps) Tess::BCS->ps->ChatPlayerMessage(input->value(), _team);
    input->setValue("");
    input->object().setActive(false);
    TextInput::clearSelection();
    setChat(false);
    _sent = gameTime();
}

void HUDChat::ShowTyping(bool on, const std::string& text) {
    if (!input || isChat) return;
    input->followsEnd = on;
    input->setValue(text);
    input->object().setActive(on);
}

void HUDChat::update() {
    readKeys();
    if (isChat && !input->hasFocus()) {
        setChat(false);
        input->object().setActive(false);
    }
    if (!mParagraphs.empty() && gameTime() - mParagraphs.front().time > shownFor) {
        mParagraphs.pop_front();
        Rebuild();
    } else if (Vector2 size = textLabel->size(); size != mLastSize) {
        mLastSize = size;
        Rebuild();
    }
}

// Lines

void HUDChat::Add(const std::string& text) {
    if (mParagraphs.size() >= static_cast<size_t>(paragraphHistory)) mParagraphs.pop_front();
    mParagraphs.push_back({text, gameTime(), {}});
    Rebuild();
}

void HUDChat::Clear() {
    mParagraphs.clear();
    Rebuild();
}

void HUDChat::Rebuild() {
    if (!textLabel || !textLabel->hasFont()) return;
    mTotalLines = 0;
    const float width = textLabel->width() - measure(indent, textLabel->format()).x;
    for (Paragraph& paragraph : mParagraphs) {
        std::string wrapped = wrap(paragraph.text, textLabel->format(), width);
        paragraph.lines.clear();
        for (size_t from = 0; from <= wrapped.size();) {
            size_t end = std::min(wrapped.find('\n', from), wrapped.size());
            paragraph.lines.push_back((from > 0 ? indent : "") + wrapped.substr(from, end - from));
            from = end + 1;
        }
        if (paragraph.lines.size() > linesOfOne) {    // a longer message would push out the others
            paragraph.lines.resize(linesOfOne);
            paragraph.lines.back() += "\u2026";
        }
        mTotalLines += static_cast<int>(paragraph.lines.size());
    }
    scrollBar->setBarSize(mTotalLines == 0 ? 1 : 1 - static_cast<float>(scrollHeight()) / static_cast<float>(mTotalLines));
    UpdateVisibleText();
}

int HUDChat::linesThatFit() const {
    if (!textLabel || !textLabel->hasFont()) return 0;
    return static_cast<int>(textLabel->height() / textLabel->format().lineHeight());
}

void HUDChat::UpdateVisibleText() {
    int skipped = roundedToInt(mScroll * static_cast<float>(scrollHeight())), left = linesThatFit();
    int lines = 0;
    std::string text;
    for (const Paragraph& paragraph : mParagraphs) {
        for (const std::string& line : paragraph.lines) {
            if (skipped-- > 0) continue;
            if (left-- <= 0) break;
            ++lines;
            text += (text.empty() ? "" : "\n") + line;
        }
    }
    textLabel->setText(text);
    if (!ground) return;
    ground->object().setActive(lines > 0);
    if (lines > 0) ground->setHeight(static_cast<float>(lines) * textLabel->format().lineHeight() + 10);
}

// Scrolling

void HUDChat::setScrollValue(float value) {
    value = clamp01(value);
    if (value == mScroll) return;
    mScroll = value;
    scrollBar->setValue(value);
    UpdateVisibleText();
}

void HUDChat::OnScroll(float notches) {
    if (int height = scrollHeight()) setScrollValue(mScroll - notches / static_cast<float>(height));
}

void HUDChat::OnDrag(Vector3 motion) {
    if (int height = scrollHeight())
        setScrollValue(mScroll + motion.y / textLabel->format().lineHeight() / static_cast<float>(height));
}

void HUDChat::OnScrollBar() {
    mScroll = scrollBar->value();
    UpdateVisibleText();
}

}
