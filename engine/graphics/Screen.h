#pragma once

#include <cstdint>
#include <string>
#include <vector>

struct SDL_Window;

namespace tess {

struct Resolution {
    int width = 0, height = 0;
    friend bool operator==(const Resolution&, const Resolution&) = default;
};

// The target of all drawing: a window, a picture in memory, or a size without a picture. There is one screen at a time.
// Positions are pixels from the lower left corner.
class Screen {
public:
    enum class Kind {
        window,       // becomes `offscreen` where there is no display
        offscreen,    // draws in memory, with the software renderer if there is no graphics card
        none          // draws nothing, while everything else works
    };
    struct Settings {
        Kind kind = Kind::window;
        Resolution size{1280, 720};
        std::string title = "Tessora";
        bool fullScreen = false;
        bool vsync = true;
    };

    explicit Screen(const Settings& settings);
    ~Screen();
    Screen(const Screen&) = delete;
    static Screen& current();    // before the first screen is made: `none`, 1280 x 720

    Kind kind() const { return kind_; }
    bool canDraw() const { return context_; }
    bool isSoftware() const { return software_; }    // true without a graphics card, where each pixel takes processor time
    const std::string& device() const { return device_; }

    int width() const { return size_.width; }
    int height() const { return size_.height; }
    float aspect() const { return float(size_.width) / float(size_.height); }

    std::vector<Resolution> resolutions() const;    // sorted by size; without a display only the current one
    void setSize(Resolution size);
    bool isFullScreen() const { return fullScreen_; }
    void setFullScreen(bool on);
    void setVsync(bool on);

    void refresh();    // called at the start of a frame: adopts the window's new size
    void present();    // shows the finished picture

    // The window, for the cursor, the keyboard and window messages. Its events are read elsewhere.
    SDL_Window* window() const { return window_; }

private:
    friend Screen& screenBeforeFirst();
    Screen() = default;
    void open(const Settings& settings);

    Kind kind_ = Kind::none;
    Resolution size_{1280, 720};
    SDL_Window* window_ = nullptr;
    void* context_ = nullptr;
    bool software_ = false;
    bool fullScreen_ = false;
    std::string device_ = "none";
    Screen* before_ = nullptr;
};

inline Screen& screen() { return Screen::current(); }

}
