#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/ScrollBar.h"
#include "engine/ui/TextInput.h"
#include "game/rules/BattleListener.h"

#include <deque>

namespace tess {

// The players' chat. Lines disappear after some seconds, and the label shows as many lines as fit.
class HUDChat : public BattleListener {
    COMPONENT(HUDChat, BattleListener)

public:
    Ref<Label> textLabel;    // if not set, the first label below this object
    Ref<Widget> ground;      // background of the lines
    Ref<TextInput> input;
    Ref<ScrollBar> scrollBar;
    int paragraphHistory = 50;

    bool isChat = false;    // the player is typing
    void Begin(bool team);
    void onChatReturn();
    void ShowTyping(bool on, const std::string& text = "");    // shows the text that a phone's keyboard has so far
    void Add(const std::string& text);
    void chatLine(const std::string& line) override { Add(line); }
    void Clear();

    void setScrollValue(float value);

protected:
    void start() override;
    void update() override;

private:
    void setChat(bool on);
    void readKeys();
    struct Paragraph {
        std::string text;
        float time;
        std::vector<std::string> lines;
    };
    void OnScroll(float notches);
    void OnDrag(Vector3 motion);
    void OnScrollBar();
    void Rebuild();
    void UpdateVisibleText();
    int linesThatFit() const;
    int scrollHeight() const { return std::max(0, mTotalLines - linesThatFit()); }

    std::deque<Paragraph> mParagraphs;
    float mScroll = 0;
    int mTotalLines = 0;
    Vector2 mLastSize{0};
    bool _team = false;
    float _sent = -1;    // time of the last message; the Return key that sent it doesn't open the input again
};

}
