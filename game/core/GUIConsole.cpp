#include "game/core/GUIConsole.h"

#include "engine/base/Settings.h"
#include "engine/base/format.h"
#include "engine/gui/Gui.h"
#include "engine/input/TouchController.h"
#include "engine/scene/World.h"
#include "engine/ui/Control.h"
#include "engine/ui/events.h"
#include "game/core/TUI.h"
#include "game/core/Tess.h"

#include <charconv>
#include <cmath>
#include <limits>
#include <sstream>
#include <utility>

namespace tess {

namespace {

constexpr int depth = -6;
constexpr float inputHeight = 60;
const Color red{0.94f, 0.32f, 0.31f, 1}, yellow{1, 0.82f, 0.29f, 1}, white{};

std::string shownText(const GUIConsole::ConsoleMessage& entry) {
    bool failed = entry.type == LogKind::error || entry.type == LogKind::exception;
    return failed && !entry.stackTrace.empty() ? entry.stackTrace + "\n" + entry.message : entry.message;
}

}

void GUIConsole::describe(Describe<GUIConsole>& console) {
    console.field("show", &GUIConsole::show)
        .field("collapse", &GUIConsole::collapse)
        .method("Execute", &GUIConsole::Execute)
        .method("CMD_clr", &GUIConsole::CMD_clr)
        .method("CMD_set", &GUIConsole::CMD_set)
        .method("CMD_get", &GUIConsole::CMD_get)
        .method("CMD_geti", &GUIConsole::CMD_geti)
        .method("CMD_getf", &GUIConsole::CMD_getf);
}

void GUIConsole::created() {
    Tess::console = *this;
    world().keep(object());
}

void GUIConsole::destroyed() { Tess::release(Tess::console, *this); }

void GUIConsole::enabled() {
    setLogReceiver([self = Ref<GUIConsole>(this)](const std::string& message, const std::string& stack, LogKind kind) {
        if (self) self->HandleLog(message, stack, kind);
    });
}

void GUIConsole::disabled() { setLogReceiver({}); }

void GUIConsole::HandleLog(const std::string& message, const std::string& stackTrace, LogKind kind) {
    entries.push_back({message, stackTrace, kind});
    scrollPos_.y = std::numeric_limits<float>::max();
}

void GUIConsole::Clear() {
    std::erase_if(entries, [](const ConsoleMessage& entry) {
        return entry.type != LogKind::error && entry.type != LogKind::exception;
    });
}

// Opening and closing

GUIConsole::Swipe GUIConsole::swipeOf(Vector2 from, Vector2 to, Vector2 screen) {
    Vector2 way = (to - from) / screen;
    if (way.x > 0.1f || std::abs(to.x - screen.x / 2) >= screen.x / 4) return Swipe::none;
    if (way.y > 0.2f) return Swipe::close;
    return way.y <= -0.6f && from.y / screen.y > 0.8f ? Swipe::open : Swipe::none;
}

bool GUIConsole::isFreePlace(Vector2 pixels) {
    constexpr size_t lookZone = 0, buttonZone = 1;    // touch zones of a battle
    const Ref<TouchController> fingers = world().first<TouchController>();
    for (size_t number : {lookZone, buttonZone}) {
        const Ref<TouchZone> zone = fingers ? fingers->zone(number) : nullptr;
        if (zone && zone->pressed()) return false;
    }
    const Ref<Object> touched = ui::objectAt(pixels);
    return !touched || !touched->getInParents<Control>();
}

void GUIConsole::followSwipe() {
    const input::Pointer& pointer = input::pointer();
    Vector2 screen = input::screenSize();
    if (pointer.pressed) {
        pressedAt_ = pointer.position;
        isFollowing_ = show || isFreePlace(pressedAt_);
    }
    // A quick click is pressed and released in the same frame.
    if (isFollowing_ && pointer.released) {
        Swipe swipe = swipeOf(pressedAt_, pointer.position, screen);
        if (swipe != Swipe::none) show = swipe == Swipe::open;
        isFollowing_ = false;
    } else if (pointer.held && pointer.position.x - pressedAt_.x > 0.2f * screen.x) {
        isFollowing_ = false;
    }
}

void GUIConsole::update() {
    followSwipe();
    if (show && input::pressed(Key::Escape)) {
        show = false;
        closedAt_ = frameNumber();
    }
    // On some keyboards the console's key also writes a letter into the command line.
    if (input::pressed(Key::BackQuote) && !ui::isTyping()) startsTyping_ = show = !show;
}

// The window

void GUIConsole::gui() {
    if (!show) return;
    TUI::DownScale();
    gui::setDepth(depth);
    float width = static_cast<float>(TUI::width()), height = static_cast<float>(TUI::height());
    gui::box({0, 0, width, height});
    {
        gui::Area area({0, 0, width, height - inputHeight});
        gui::Scroll scroll(scrollPos_);
        const ConsoleMessage* previous = nullptr;
        for (const ConsoleMessage& entry : entries) {
            bool repeats = collapse && previous && previous->message == entry.message;
            previous = &entry;
            if (repeats) continue;
            bool failed = entry.type == LogKind::error || entry.type == LogKind::exception;
            gui::setColor(failed ? red : entry.type == LogKind::warning ? yellow : white);
            gui::label(shownText(entry));
        }
        gui::setColor(white);
    }
    gui::Area area({0, height - inputHeight, width, inputHeight});
    gui::Row row;
    gui::name("ConsoleInput");
    if (std::exchange(startsTyping_, false)) gui::takeKeyboard();
    if (gui::textField(typed_) && !typed_.empty()) {
        Execute(std::exchange(typed_, {}));
        startsTyping_ = true;
    }
    for (std::string_view closing : {"`", "ё"}) {    // the letters that the console's key writes
        if (!typed_.ends_with(closing)) continue;
        typed_.resize(typed_.size() - closing.size());
        show = false;
    }
    if (gui::button(">>", gui::Width::natural)) startRoutine(mobileInput());
    collapse = gui::toggle(collapse, "Collapse");
}

Routine GUIConsole::mobileInput() {
    auto keyboard = input::openKeyboard("");
    while (keyboard->open()) co_await nextFrame();
    if (keyboard->done()) Execute(keyboard->text());
}

// Commands

void GUIConsole::Execute(const std::string& line) {
    List<std::string> words;
    std::istringstream text(line);
    for (std::string word; std::getline(text, word, ' ');) words.push_back(word);
    if (words.empty()) return;
    entries.push_back({"> " + line, "", LogKind::info});
    Name method = "CMD_" + words[0];
    Value arguments(words);
    if (!call(method, {&arguments, 1})) world().broadcast(method, std::vector<Value>{arguments});
    scrollPos_.y = std::numeric_limits<float>::max();
}

void GUIConsole::CMD_set(const List<std::string>& words) {
    const std::string &key = words[1], &text = words[2];
    float number = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size())
        settings().set(key, text);
    else if (number == std::trunc(number) && std::abs(number) < 2e9f)
        settings().set(key, static_cast<int>(number));
    else
        settings().set(key, number);
}

void GUIConsole::CMD_get(const List<std::string>& words) {
    logInfo(formatText("{0} = {1}", words[1], settings().getText(words[1])));
}
void GUIConsole::CMD_geti(const List<std::string>& words) {
    logInfo(formatText("{0} = {1}", words[1], settings().getInt(words[1])));
}
void GUIConsole::CMD_getf(const List<std::string>& words) {
    logInfo(formatText("{0} = {1}", words[1], settings().getFloat(words[1])));
}

}
