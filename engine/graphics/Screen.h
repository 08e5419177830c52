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

// Where the pictures go: a window, a picture in memory, or nothing but a size. There is one at a time. Positions on it
// are pixels from the lower left corner.
class Screen {
public:
    enum class Kind {
        window,       // becomes `offscreen` where there is no display
        offscreen,    // drawn in memory, in software where there is no graphics card
        none          // draws nothing; everything else works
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
    static Screen& current();    // before the first one is made: none, 1280 x 720

    Kind kind() const { return kind_; }
    bool canDraw() const { return context_; }
    bool isSoftware() const { return software_; }    // without a graphics card, each pixel counts
    const std::string& device() const { return device_; }

    int width() const { return size_.width; }
    int height() const { return size_.height; }
    float aspect() const { return float(size_.width) / float(size_.height); }

    std::vector<Resolution> resolutions() const;    // smallest first; the current one when there is no display
    void setSize(Resolution size);
    bool isFullScreen() const { return fullScreen_; }
    void setFullScreen(bool on);
    void setVsync(bool on);

    void refresh();    // at the start of a frame: takes over the size that the player gave the window
    void present();    // shows what was drawn

    // Events stay with whoever reads them; this is for the cursor, the keyboard and window messages.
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
