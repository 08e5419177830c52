#pragma once

#include "engine/ui/Delegates.h"

#include <functional>

namespace tess {

// Makes an object a dialog: it is open for as long as it is active.
class ModalChild : public Component {
    COMPONENT(ModalChild, Component)

public:
    static inline Ref<ModalChild> current;    // whose Close() ran last

    Ref<Object> black;    // shades what is behind it; a child "black" where none is given
    Delegates onClose;    // only when it closes through Close()
    int modalResult = 0;
    bool closeOnEsc = true;

    void open();
    void Close(int result);
    void CloseOk() { Close(1); }
    void CloseCancel() { Close(0); }
    void OnEscape();
    void getBlack(bool show);
    // Runs what follows an answer and closes the dialog, unless that has asked the next question with it.
    void closeAfter(const std::function<void()>& answer);

protected:
    void start() override;
    void enabled() override;
    void disabled() override;

private:
    bool wasOpened_ = false;
};

// The open dialogs, the newest on top.
class ModalPanel {
public:
    static void open(ModalChild& dialog);
    static void close(ModalChild& dialog);
    static void close();    // all of them, the newest first
    static Ref<ModalChild> currentDialog();

private:
    static void order();
    static inline std::vector<Ref<ModalChild>> childs_;
};

}
