#include "engine/app/App.h"

#include "engine/animation/animation.h"
#include "engine/app/Driver.h"
#include "engine/app/device.h"
#include "engine/assets/Bundle.h"
#include "engine/audio/AudioDevice.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"
#include "engine/base/analytics.h"
#include "engine/graphics/BlobShadow.h"
#include "engine/graphics/Screen.h"
#include "engine/graphics/drawing.h"
#include "engine/gui/Gui.h"
#include "engine/input/feed.h"
#include "engine/net/HttpClient.h"
#include "engine/net/Realtime.h"
#include "engine/physics/Physics.h"
#include "engine/scene/layers.h"
#include "engine/ui/Panel.h"
#include "engine/ui/Zoom.h"
#include "engine/ui/events.h"

#include <SDL.h>
#include <epoxy/gl.h>

#include <algorithm>
#include <filesystem>
#include <string_view>
#include <thread>

#ifdef __GLIBC__
#include <link.h>
#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>
#endif

namespace tess {

void addDriverCommands();

namespace {

App* theApp = nullptr;

#ifdef __GLIBC__
// The software renderer brings along a compiler with 50 MB of code, which runs only when a new effect is drawn.
// This gives the memory back; the system reads the code from the library's file again when the compiler runs.
int releaseCompiler(dl_phdr_info* library, size_t, void*) {
    if (std::string_view(library->dlpi_name).find("libLLVM") == std::string_view::npos) return 0;
    const size_t page = size_t(sysconf(_SC_PAGESIZE));
    for (int i = 0; i < library->dlpi_phnum; ++i) {
        const ElfW(Phdr)& part = library->dlpi_phdr[i];
        if (part.p_type != PT_LOAD || part.p_flags & PF_W) continue;
        const size_t start = library->dlpi_addr + part.p_vaddr, from = (start + page - 1) / page * page;
        const size_t to = (start + part.p_memsz) / page * page;
        if (from < to) madvise(reinterpret_cast<void*>(from), to - from, MADV_DONTNEED);
    }
    return 1;
}
#endif

constexpr int lastTidyFrame = 300;

void releaseMemory(bool hasCompiler) {
    if (hasCompiler) glReleaseShaderCompiler();
#ifdef __GLIBC__
    dl_iterate_phdr(releaseCompiler, nullptr);
    malloc_trim(0);
#endif
}

// The driver frees some megabytes after each picture. The C library would give them back to the system and fetch them again for the
// next one, which can take longer than drawing it.
void keepFreedMemory() {
#ifdef __GLIBC__
    mallopt(M_TRIM_THRESHOLD, 32 << 20);
#endif
}

using Time = std::chrono::steady_clock;
float secondsSince(Time::time_point start) { return std::chrono::duration<float>(Time::now() - start).count(); }

}

App::App(const Options& options) {
    theApp = this;
    keepFreedMemory();
    openSettings(options.settings);
    openAnalytics(std::filesystem::path(options.settings) / "analytics.log");
    Screen::Settings screen;
    screen.kind = options.offscreen ? Screen::Kind::offscreen : Screen::Kind::window;
    screen.size = {options.width, options.height};
    screen_ = std::make_unique<Screen>(screen);
    Zoom::forFingers = isPhone();
    if (!options.offscreen) AudioDevice::current().open();

    setAssetFolder(options.assets.empty() ? options.content : options.assets);
    bundles_.push_back(Bundle::open(options.content + "/base.bundle"));
    try {
        if (const std::string samples = options.content + "/samples.bundle"; std::filesystem::exists(samples))
            bundles_.push_back(Bundle::open(samples));
    } catch (const std::exception& error) {
        logException("the samples, which no player needs", error);
    }
    Bytes names = bundles_.front()->read("layers.txt");
    readLayerNames({reinterpret_cast<const char*>(names.data()), names.size()});

    BlobShadow::setProbe([](Vector3 point, float depth, uint32_t layers) {
        std::optional<RayHit> ground = physics::raycast(point, -up, depth, layers);
        return ground ? std::optional(ground->distance) : std::nullopt;
    });
    realtime_ = std::make_unique<Realtime>();
    realtime_->address.unencryptedAnywhere = options.unencrypted;
    setServer(options.server);
    world_ = std::make_unique<World>();
    world_->setSceneSource(loadScene);
    world_->load(options.scene);
    world_->switchScenes();
    if (options.drive) {
        addDriverCommands();
        driver_ = std::make_unique<Driver>();
    }
    frameSeconds_.resize(600);
}

App::~App() {
    world_.reset();
    AudioDevice::current().close();
    bundles_.clear();
    settings().save();
    theApp = nullptr;
}

App& App::current() { return *theApp; }

// The relay has the address of the game server, with "ws…" in place of "http…".
void App::setServer(const std::string& address) {
    server_ = address;
    if (address.starts_with("http")) realtime_->address.url = "ws" + address.substr(4) + "/realtime";
}

int App::run() {
    auto last = Time::now();
    while (running_) {
        auto start = Time::now();
        if (minimised_ && !runInBackground_) {
            takeEvents();
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
            last = start;
            continue;
        }
        frame(std::chrono::duration<double>(start - last).count());
        last = start;
        if (driver_ && driver_->inputEnded() && driver_->isIdle()) quit();
        // While a loading screen covers everything, frames run as fast as 250 a second.
        const int rate = isSceneCovered() ? 250 : std::max(targetRate_, 1);
        std::this_thread::sleep_until(start + std::chrono::microseconds(1'000'000 / rate));
    }
    return 0;
}

// All game code relies on the order of these steps, which docs/architecture.md lists.
void App::frame(double realSeconds) {
    const auto start = Time::now();
    clock::beginFrame(realSeconds);
    deliverLog();
    if (driver_) driver_->step(false);
    takeEvents();
    input::feed::beginFrame();
    http().poll();
    realtime_->dispatch();
    ui::runEvents();

    world_->runFirstFrames();
    for (int steps = clock::takeFixedSteps(); steps > 0; --steps) {
        world_->runFixedUpdates();
        physics::step();
    }
    physics::showBetween(clock::partOfFixedStep());
    world_->runUpdates();
    world_->runDelayedCalls();
    world_->runRoutines();
    runAnimations();
    world_->runPosed();
    world_->runLateUpdates();
    world_->removeDestroyed();

    AudioDevice::current().update(static_cast<float>(realSeconds));
    Panel::refreshAll();
    if (draws_) drawCameras();
    gui::run();
    world_->runFrameEnd();
    if (driver_) driver_->step(true);
    screen_->present();
    world_->switchScenes();
    tidyNewScene();
    frameSeconds_[frames_++ % frameSeconds_.size()] = secondsSince(start);
    if (frames_ == 1) startSeconds_ = realTime();
}

// Tidies one second after a scene was shown, when loading is over, and again after five seconds, when its effects are compiled.
void App::tidyNewScene() {
    if (shownScene_ != world_->activeScene()) {
        shownScene_ = world_->activeScene();
        framesOfScene_ = 0;
    }
    ++framesOfScene_;
    if (framesOfScene_ == 60 || framesOfScene_ == lastTidyFrame) releaseMemory(screen_->canDraw());
}

void App::tidy() {
    releaseMemory(screen_->canDraw());
    framesOfScene_ = lastTidyFrame;
}

void App::takeEvents() {
    screen_->refresh();
    input::feed::screenSize({screen_->width(), screen_->height()});
    for (SDL_Event event; SDL_PollEvent(&event);) {
        if (input::feed::sdl(event)) continue;
        if (event.type == SDL_QUIT) quit();
        if (event.type != SDL_WINDOWEVENT) continue;
        bool minimised = event.window.event == SDL_WINDOWEVENT_MINIMIZED;
        if (minimised || event.window.event == SDL_WINDOWEVENT_RESTORED) {
            if (std::exchange(minimised_, minimised) == minimised) continue;
            world_->pause(minimised);
            settings().save();    // phones end a program in the background without notice
        }
    }
}

App::Stats App::stats() const {
    std::vector<float> sorted(frameSeconds_.begin(), frameSeconds_.begin() + std::min(frames_, frameSeconds_.size()));
    std::sort(sorted.begin(), sorted.end());
    Stats stats{.startSeconds = startSeconds_, .draws = lastDrawCounts().draws};
    if (sorted.empty()) return stats;
    stats.frameSeconds = sorted[sorted.size() / 2];
    stats.slowFrameSeconds = sorted[sorted.size() * 99 / 100];
    return stats;
}

}
