#pragma once

#include "engine/ui/Delegates.h"

#include <functional>

namespace tess {

// Makes an object a dialog, which is open while the object is active.
class ModalChild : public Component {
    COMPONENT(ModalChild, Component)

public:
    static inline Ref<ModalChild> current;    // the dialog whose Close() ran last

    Ref<Object> black;    // the shade behind the dialog; if not set, the child "black"
    Delegates onClose;    // only called by Close()
    int modalResult = 0;
    bool closeOnEsc = true;

    void open();
    void Close(int result);
    void CloseOk() { Close(1); }
    void CloseCancel() { Close(0); }
    void OnEscape();
    void getBlack(bool show);
    // Calls `answer` and closes the dialog, unless `answer` has opened it again for another question.
    void closeAfter(const std::function<void()>& answer);

protected:
    void start() override;
    void enabled() override;
    void disabled() override;

private:
    bool wasOpened_ = false;
};

// All open dialogs. The newest one is on top.
class ModalPanel {
public:
    static void open(ModalChild& dialog);
    static void close(ModalChild& dialog);
    static void close();    // closes all dialogs, the newest first
    static Ref<ModalChild> currentDialog();

private:
    static void order();
    static inline std::vector<Ref<ModalChild>> childs_;
};

}
