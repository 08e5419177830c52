#pragma once

#include <filesystem>
#include <map>
#include <string>
#include <string_view>
#include <variant>

namespace tess {

// Values that are kept on the player's machine. A value that is absent or of another kind than the default reads as the
// default.
class Settings {
public:
    Settings() = default;    // for settings that are kept in memory only
    explicit Settings(std::filesystem::path file);
    ~Settings() { save(); }
    Settings(const Settings&) = delete;

    int getInt(std::string_view key, int otherwise = 0) const { return get(key, otherwise); }
    float getFloat(std::string_view key, float otherwise = 0) const { return get(key, otherwise); }
    std::string getText(std::string_view key, std::string otherwise = "") const { return get(key, otherwise); }
    bool has(std::string_view key) const { return values_.contains(key); }

    void set(std::string_view key, int value) { put(key, value); }
    void set(std::string_view key, float value) { put(key, value); }
    void set(std::string_view key, std::string value) { put(key, std::move(value)); }
    void eraseAll();
    // Writes the settings if they have changed. The file is replaced as a whole. Only its owner can read it: it holds
    // the player's identity.
    bool save();    // false when the file can't be written

private:
    using Stored = std::variant<int, float, std::string>;
    template<class T>
    T get(std::string_view key, T otherwise) const {
        auto found = values_.find(key);
        const T* value = found == values_.end() ? nullptr : std::get_if<T>(&found->second);
        return value ? *value : otherwise;
    }
    void put(std::string_view key, Stored value);
    void read();

    std::filesystem::path file_;
    std::map<std::string, Stored, std::less<>> values_;
    bool changed_ = false;
};

// The settings of the running game.
Settings& settings();
void openSettings(const std::filesystem::path& folder);

}
