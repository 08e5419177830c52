#include "engine/graphics/Screen.h"

#include "engine/base/Log.h"
#include "engine/graphics/GpuHandle.h"
#include "engine/graphics/windowPixels.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <stdexcept>
#include <utility>

namespace tess {

namespace {

Screen* current = nullptr;
uint32_t contexts = 0;

// Some drivers hand most of their work to a thread of their own only when they are asked to. Without a graphics card, that
// frees the main thread of two thirds of the drawing.
void askForThread() {
    constexpr int keepsPlayersChoice = 0;
    SDL_setenv("mesa_glthread", "true", keepsPlayersChoice);
    SDL_setenv("MESA_DEBUG", "silent", keepsPlayersChoice);    // otherwise the driver reports the wish at each start
}

bool startVideo(const char* driver) {
    if (SDL_WasInit(SDL_INIT_VIDEO)) SDL_QuitSubSystem(SDL_INIT_VIDEO);
    SDL_SetHint(SDL_HINT_VIDEODRIVER, driver);
    return SDL_InitSubSystem(SDL_INIT_VIDEO) == 0;
}

[[noreturn]] void throwNoScreen(const char* what) { throw std::runtime_error(std::string(what) + ": " + SDL_GetError()); }

SDL_Window* makeWindow(const char* title, Resolution size) {
    SDL_Window* window = SDL_CreateWindow(title, SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED, size.width, size.height,
                                          SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE);
    if (!window) throwNoScreen("no window");
    return window;
}

}

Screen& screenBeforeFirst() {
    static Screen screen;
    return screen;
}

Screen& Screen::current() { return tess::current ? *tess::current : screenBeforeFirst(); }

Screen::Screen(const Settings& settings) : kind_(settings.kind), size_(settings.size), before_(tess::current) {
    if (before_ && before_->canDraw()) throw std::logic_error("there is a screen already");
    if (kind_ != Kind::none) open(settings);
    tess::current = this;
}

Screen::~Screen() {
    tess::current = before_;
    if (!window_) return;
    GpuHandle::context = 0;
    SDL_GL_DeleteContext(context_);
    SDL_DestroyWindow(window_);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
}

void Screen::open(const Settings& settings) {
    askForThread();
    // Without a display, the library may choose its off-screen driver by itself.
    if (kind_ == Kind::window && (!startVideo("") || SDL_GetCurrentVideoDriver() == std::string("offscreen"))) {
        logInfo("No display: drawing off screen.");
        kind_ = Kind::offscreen;
    }
    if (kind_ == Kind::offscreen && !startVideo("offscreen")) throwNoScreen("no way to draw");

    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");    // until a battle captures the mouse
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_STENCIL_SIZE, 8);
    SDL_GL_SetAttribute(SDL_GL_ALPHA_SIZE, 8);    // smoothed pictures need the same format as the screen
    window_ = makeWindow(settings.title.c_str(), size_);
    context_ = SDL_GL_CreateContext(window_);
    if (!context_) throwNoScreen("no OpenGL ES 3.0");

    GpuHandle::context = ++contexts;
    device_ = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    software_ = false;
    for (const char* name : {"llvmpipe", "softpipe", "SwiftShader"}) software_ |= device_.find(name) != std::string::npos;
    setVsync(settings.vsync);
    if (settings.fullScreen) setFullScreen(true);
    refresh();
}

std::vector<Resolution> Screen::resolutions() const {
    std::vector<Resolution> found;
    int display = window_ ? std::max(0, SDL_GetWindowDisplayIndex(window_)) : 0;
    for (int i = 0; kind_ == Kind::window && i < SDL_GetNumDisplayModes(display); ++i) {
        SDL_DisplayMode mode;
        if (SDL_GetDisplayMode(display, i, &mode) == 0) found.push_back({mode.w, mode.h});
    }
    if (found.empty()) found.push_back(size_);
    auto smaller = [](Resolution a, Resolution b) { return a.width != b.width ? a.width < b.width : a.height < b.height; };
    std::sort(found.begin(), found.end(), smaller);
    found.erase(std::unique(found.begin(), found.end()), found.end());
    return found;
}

void Screen::setSize(Resolution size) {
    size_ = {std::max(size.width, 1), std::max(size.height, 1)};
    if (kind_ == Kind::offscreen) {    // offscreen pictures can't grow
        SDL_Window* before = std::exchange(window_, makeWindow(SDL_GetWindowTitle(window_), size_));
        SDL_GL_MakeCurrent(window_, context_);
        SDL_DestroyWindow(before);
    }
    if (kind_ != Kind::window) return;
    SDL_SetWindowSize(window_, size_.width, size_.height);
    if (fullScreen_) setFullScreen(true);
    refresh();
}

void Screen::setFullScreen(bool on) {
    fullScreen_ = on;
    if (kind_ != Kind::window) return;
    // Uses a mode of the display with the set size, otherwise the desktop's mode.
    SDL_DisplayMode wanted{0, size_.width, size_.height, 0, nullptr}, mode;
    bool isKnown = SDL_GetClosestDisplayMode(SDL_GetWindowDisplayIndex(window_), &wanted, &mode) && mode.w == wanted.w &&
                   mode.h == wanted.h;
    if (isKnown) SDL_SetWindowDisplayMode(window_, &mode);
    SDL_SetWindowFullscreen(window_, !on ? 0 : isKnown ? SDL_WINDOW_FULLSCREEN : SDL_WINDOW_FULLSCREEN_DESKTOP);
    refresh();
}

void Screen::setVsync(bool on) {
    if (kind_ == Kind::window) SDL_GL_SetSwapInterval(on ? 1 : 0);
}

void Screen::refresh() {
    if (kind_ != Kind::window) return;
    fullScreen_ = SDL_GetWindowFlags(window_) & SDL_WINDOW_FULLSCREEN;
    const Resolution pixels = pixelsOf(window_);
    if (pixels.width > 0 && pixels.height > 0) size_ = pixels;    // a minimised window keeps its last size
}

void Screen::present() {
    if (window_) SDL_GL_SwapWindow(window_);
    // Nothing waits for offscreen pictures, so without this call the renderer would fall behind and fill the memory.
    if (kind_ == Kind::offscreen) glFinish();
}

}
