#include "engine/app/App.h"
#include "engine/app/Driver.h"
#include "engine/app/FieldPath.h"
#include "engine/base/FieldType.h"
#include "engine/graphics/drawing.h"
#include "engine/input/feed.h"
#include "engine/net/Realtime.h"

#include <charconv>
#include <fstream>
#include <sys/resource.h>

// The driver's commands, except those that find widgets.
namespace tess {

namespace {

float number(const std::string& word, const char* what) {
    float value = 0;
    auto [end, error] = std::from_chars(word.data(), word.data() + word.size(), value);
    if (error != std::errc() || end != word.data() + word.size())
        throw std::invalid_argument(std::string(what) + " is missing or no number: \"" + word + "\"");
    return value;
}

Key keyNamed(const std::string& name) {
    for (const auto& [known, code] : enumNames(Key())) {
        if (known == name) return static_cast<Key>(code);
    }
    throw std::invalid_argument("there is no key " + name);
}

// A word that looks like a number or a flag is one; a vector is written "1,2,3".
Value valueOf(const std::string& word) {
    if (word == "true" || word == "false") return word == "true";
    int whole = 0;
    float broken = 0;
    const char *begin = word.data(), *end = begin + word.size();
    if (std::from_chars(begin, end, whole).ptr == end) return whole;
    if (std::from_chars(begin, end, broken).ptr == end) return broken;
    Vector3 vector;
    if (std::sscanf(word.c_str(), "%f,%f,%f", &vector.x, &vector.y, &vector.z) == 3) return vector;
    return word;
}

Routine find(std::string path, std::string& answer) {
    for (Object* object : objectsAt(path)) answer += (answer.empty() ? "" : " | ") + shortestPath(*object);
    if (answer.empty()) throw std::invalid_argument("there is no object " + path);
    co_return;
}

Routine get(std::string path, std::string& answer) {
    answer = readField(path);
    co_return;
}

Routine set(std::string text, std::string&) {
    std::string path = takeWord(text);
    writeField(path, text);
    co_return;
}

Routine call(std::string text, std::string& answer) {
    Object& object = objectAt(takeWord(text));
    std::string method = takeWord(text);
    std::vector<Value> arguments;
    while (!text.empty()) arguments.push_back(valueOf(takeWord(text)));
    bool called = false;
    for (Component* component : std::vector<Component*>(object.components())) {
        Value result;
        if (!component->call(method, arguments, &result)) continue;
        called = true;
        if (!result.empty()) answer += (answer.empty() ? "" : " ") + result.toText();
    }
    if (!called) throw std::invalid_argument(object.path() + " has no method " + method);
    co_return;
}

Routine press(std::string name, std::string&) {
    input::feed::key(keyNamed(name), true);
    co_await nextFrame();
}

Routine release(std::string name, std::string&) {
    input::feed::key(keyNamed(name), false);
    co_await nextFrame();
}

Routine type(std::string text, std::string&) {
    input::feed::text(text);
    co_await nextFrame();
}

// Moves the mouse by pixels, up is positive.
Routine look(std::string text, std::string&) {
    float x = number(takeWord(text), "x"), y = number(takeWord(text), "y");
    input::feed::mouseMoved(input::pointer().position + Vector2(x, y), {x, y});
    co_await nextFrame();
}

// "touch FINGER X Y" puts a finger down or moves it, "touch FINGER up" lifts it; pixels from the lower left corner.
Routine touch(std::string text, std::string&) {
    static std::vector<int> down;
    int finger = static_cast<int>(number(takeWord(text), "the finger"));
    bool isDown = std::find(down.begin(), down.end(), finger) != down.end();
    if (text == "up") {
        if (!isDown) throw std::invalid_argument("that finger is not down");
        input::feed::touchUp(finger);
        std::erase(down, finger);
    } else {
        float x = number(takeWord(text), "x"), y = number(takeWord(text), "y");
        if (isDown)
            input::feed::touchMoved(finger, {x, y});
        else
            input::feed::touchDown(finger, {x, y});
        if (!isDown) down.push_back(finger);
    }
    co_await nextFrame();
}

// A time limit in seconds of running game. On a busy machine a long frame counts for less than the clock says.
class Patience {
public:
    explicit Patience(float seconds) : left_(seconds) {}
    bool isOver() {
        const float now = realTime();
        left_ -= std::min(now - std::exchange(lastTime_, now), longestFrame);
        return left_ <= 0;
    }

private:
    static constexpr float longestFrame = 0.1f;
    float left_, lastTime_ = realTime();
};

bool isAtLeast(const std::string& value, float least) {
    float known = 0;
    const char* end = value.data() + value.size();
    const auto [rest, error] = std::from_chars(value.data(), end, known);
    return error == std::errc() && rest == end && known >= least;
}

// "until PATH:Component.field VALUE SECONDS", with ">= NUMBER" or "!= VALUE" for other conditions
Routine until(std::string text, std::string& answer) {
    std::string path = takeWord(text);
    size_t last = text.rfind(' ');
    if (last == std::string::npos) throw std::invalid_argument("write until PATH:Component.field VALUE SECONDS");
    std::string wanted = text.substr(0, last), condition;
    if (wanted.starts_with(">= ") || wanted.starts_with("!= ")) condition = takeWord(wanted);
    const float least = condition == ">=" ? number(wanted, "the least value") : 0;
    Patience patience(number(text.substr(last + 1), "the time"));
    while (true) {
        bool holds = false;
        try {
            answer = readField(path);
            holds = condition.empty() ? answer == wanted : condition == "!=" ? answer != wanted : isAtLeast(answer, least);
        } catch (const std::exception& error) {    // the object may still be created
            answer = error.what();
        }
        if (holds) co_return;
        if (patience.isOver()) throw std::runtime_error("after that time it is " + answer);
        co_await nextFrame();
    }
}

Routine wait(std::string text, std::string&) {
    Patience patience(number(text, "the time"));
    while (!patience.isOver()) co_await nextFrame();
}

// Runs a console command: every console receiver gets all its words.
Routine console(std::string text, std::string&) {
    std::vector<std::string> words;
    while (!text.empty()) words.push_back(takeWord(text));
    if (words.empty()) throw std::runtime_error("console needs a command");
    world().broadcast("CMD_" + words[0], std::vector<Value>{Value(words)});
    co_return;
}

// Names the active scene, or loads another: "scene samples/hello".
Routine scene(std::string name, std::string& answer) {
    if (!name.empty()) {
        world().load(name);
        co_await nextFrame();
        co_await nextFrame();
        if (world().activeScene() != name) throw std::runtime_error("can't load " + name);
    }
    answer = world().activeScene();
}

Routine stats(std::string, std::string& answer) {
    App::Stats stats = App::current().stats();
    rusage usage;
    getrusage(RUSAGE_SELF, &usage);
    double cpu = usage.ru_utime.tv_sec + usage.ru_stime.tv_sec + (usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) * 1e-6;
    long pages = 0, resident = 0;
    std::ifstream("/proc/self/statm") >> pages >> resident;
    char text[256];
    std::snprintf(text, sizeof text,
                  "start_ms=%.0f frame_ms=%.2f frame_p99_ms=%.2f cpu_ms=%.0f memory_mb=%.0f objects=%zu draws=%d",
                  stats.startSeconds * 1000, stats.frameSeconds * 1000, stats.slowFrameSeconds * 1000, cpu * 1000,
                  resident * 4096 / 1e6, world().objectCount(), stats.draws);
    answer = text;
    co_return;
}

// "draw false" spares the pictures until "draw true"; a shot is drawn all the same.
Routine draw(std::string text, std::string&) {
    App::current().setDrawing(text != "false");
    co_return;
}

Routine shot(std::string file, std::string&) {
    const bool wasDrawing = App::current().isDrawing();
    App::current().setDrawing(true);
    if (!wasDrawing) {
        for (int i = 0; i < 3; ++i) co_await nextFrame();    // particles and the like catch up with the picture
    }
    co_await frameEnd();
    App::current().setDrawing(wasDrawing);
    Bytes png = captureScreen();
    std::ofstream stream(file, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(png.data()), static_cast<std::streamsize>(png.size()));
    if (!stream.flush()) throw std::runtime_error("can't write " + file);
}

// The realtime connection falls silent for some seconds, as a dead link does.
Routine cut(std::string text, std::string&) {
    realtime().cut(number(text, "the time"));
    co_return;
}

Routine quit(std::string, std::string&) {
    App::current().quit();
    co_return;
}

}

void addWidgetCommands();

void addDriverCommands() {
    addWidgetCommands();
    for (const auto& [name, command] : std::initializer_list<std::pair<const char*, Driver::Command>>{{"find", find},
                                                                                                      {"get", get},
                                                                                                      {"set", set},
                                                                                                      {"call", call},
                                                                                                      {"press", press},
                                                                                                      {"release", release},
                                                                                                      {"type", type},
                                                                                                      {"look", look},
                                                                                                      {"touch", touch},
                                                                                                      {"until", until},
                                                                                                      {"wait", wait},
                                                                                                      {"console", console},
                                                                                                      {"scene", scene},
                                                                                                      {"shot", shot},
                                                                                                      {"draw", draw},
                                                                                                      {"stats", stats},
                                                                                                      {"cut", cut},
                                                                                                      {"quit", quit}})
        Driver::add(name, command);
}

}
