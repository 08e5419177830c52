#pragma once

#include "engine/scene/World.h"

#include <chrono>
#include <memory>
#include <string>

namespace tess {

class Bundle;
class Driver;
class Realtime;
class Screen;

// The running program: window, content, world, and the frame that ties all parts of the engine together.
class App {
public:
    struct Options {
        std::string content;     // the folder with the bundles
        std::string assets;      // folder or address of all bundles but the first one; empty: the folder above
        std::string settings;    // the folder of this player's settings
        std::string server;      // "https://host:port"
        std::string scene;       // name of the first scene
        int width = 1280, height = 720;
        bool unencrypted = false;    // allows connections without encryption to other machines
        bool offscreen = false;
        bool drive = false;    // takes a test's commands on standard input
    };

    explicit App(const Options& options);
    ~App();
    static App& current();
    // Address of the game server and the relay, without a slash at the end.
    const std::string& serverAddress() const { return server_; }
    void setServer(const std::string& address);

    int run();    // returns when the player quits
    void frame(double realSeconds);
    void quit() { running_ = false; }
    bool isRunning() const { return running_; }

    struct Stats {
        float startSeconds = 0;    // from the start of the program to the end of the first frame
        float frameSeconds = 0;    // median and 99th percentile of the last frames, without waiting
        float slowFrameSeconds = 0;
        int draws = 0;
    };
    Stats stats() const;

    void setTargetRate(int framesPerSecond) { targetRate_ = framesPerSecond; }
    void setRunInBackground(bool run) { runInBackground_ = run; }
    bool isPaused() const { return minimised_; }
    // Without drawing, a frame takes little time: tests that play several games at once switch it off.
    void setDrawing(bool on) { draws_ = on; }
    bool isDrawing() const { return draws_; }
    // Gives unused memory back to the system, which takes as long as some frames. Call it behind a loading screen; without that call
    // it happens soon after a new scene is shown.
    void tidy();

private:
    void takeEvents();
    void tidyNewScene();

    std::unique_ptr<Screen> screen_;
    std::vector<Asset<Bundle>> bundles_;
    std::unique_ptr<Realtime> realtime_;
    std::unique_ptr<World> world_;
    std::unique_ptr<Driver> driver_;
    std::vector<float> frameSeconds_;    // the last frames as a ring buffer
    std::string shownScene_;
    int framesOfScene_ = 0;
    size_t frames_ = 0;
    float startSeconds_ = 0;
    std::string server_;
    int targetRate_ = 60;
    bool running_ = true;
    bool minimised_ = false;
    bool draws_ = true;
    bool runInBackground_ = true;
};

}
