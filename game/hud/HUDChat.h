#pragma once

#include "engine/ui/Label.h"
#include "engine/ui/ScrollBar.h"
#include "engine/ui/TextInput.h"
#include "game/rules/BattleListener.h"

#include <deque>

namespace tess {

// The chat of the players. Lines disappear after a while; the label shows as many as fit.
class HUDChat : public BattleListener {
    COMPONENT(HUDChat, BattleListener)

public:
    Ref<Label> textLabel;    // by itself, the first one below
    Ref<Widget> ground;      // behind the lines, as high as they are
    Ref<TextInput> input;
    Ref<ScrollBar> scrollBar;
    int paragraphHistory = 50;

    bool isChat = false;    // the player types
    void Begin(bool team);
    void onChatReturn();
    void ShowTyping(bool on, const std::string& text = "");    // what a phone's keyboard has got so far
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
    float _sent = -1;    // when; the same press of Return doesn't open the input again
};

}
