#include "engine/base/Settings.h"

#include "engine/base/Log.h"
#include "engine/base/files.h"
#include "engine/base/format.h"

#include <charconv>
#include <memory>

namespace tess {

namespace {

// Each line holds one value: kind, key and value with tabs between. A damaged file loses only its damaged lines.
constexpr std::pair<char, char> escapes[] = {{'\\', '\\'}, {'\n', 'n'}, {'\t', 't'}, {'\r', 'r'}, {'\0', '0'}};

std::string escaped(std::string_view text) {
    std::string result;
    for (char sign : text) {
        auto found = std::find_if(std::begin(escapes), std::end(escapes), [&](auto escape) { return escape.first == sign; });
        if (found == std::end(escapes))
            result += sign;
        else
            result += {'\\', found->second};
    }
    return result;
}

std::string unescaped(std::string_view text) {
    std::string result;
    for (size_t i = 0; i < text.size(); ++i) {
        char sign = text[i];
        if (sign == '\\' && i + 1 < text.size()) {
            ++i;
            for (auto [plain, letter] : escapes)
                if (letter == text[i]) sign = plain;
        }
        result += sign;
    }
    return result;
}

template<class T>
bool readNumber(std::string_view text, T& value) {
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    return error == std::errc() && end == text.data() + text.size();
}

}

Settings::Settings(std::filesystem::path file) : file_(std::move(file)) {
    std::error_code ignored;
    if (!std::filesystem::exists(file_, ignored)) return;
    try {
        read();
    } catch (const std::exception& error) {
        logError(std::string("the settings can't be read, so nothing will be kept: ") + error.what());
        file_.clear();
    }
}

void Settings::read() {
    Bytes data = readFile(file_);
    std::string_view left = ByteView(data).text();
    size_t damaged = 0;
    while (!left.empty()) {
        std::string_view line = left.substr(0, left.find('\n'));
        left.remove_prefix(std::min(line.size() + 1, left.size()));
        size_t first = line.find('\t'), second = line.find('\t', first + 1);
        if (first == line.npos || second == line.npos) {
            ++damaged;
            continue;
        }
        std::string_view kind = line.substr(0, first), text = line.substr(second + 1);
        std::string key = unescaped(line.substr(first + 1, second - first - 1));
        int whole;
        float number;
        if (kind == "text")
            values_[key] = unescaped(text);
        else if (kind == "int" && readNumber(text, whole))
            values_[key] = whole;
        else if (kind == "float" && readNumber(text, number))
            values_[key] = number;
        else
            ++damaged;
    }
    if (damaged) logWarning(file_.string() + ": " + std::to_string(damaged) + " damaged lines were left out");
}

void Settings::put(std::string_view key, Stored value) {
    auto [stored, isNew] = values_.try_emplace(std::string(key), value);
    if (!isNew && stored->second == value) return;
    stored->second = std::move(value);
    changed_ = true;
}

void Settings::eraseAll() {
    values_.clear();
    changed_ = true;
}

bool Settings::save() {
    if (!changed_ || file_.empty()) return true;
    std::string lines;
    for (const auto& [key, value] : values_) {
        static constexpr const char* kinds[] = {"int", "float", "text"};
        lines += kinds[value.index()] + ("\t" + escaped(key)) + "\t";
        if (auto* text = std::get_if<std::string>(&value))
            lines += escaped(*text);
        else if (auto* number = std::get_if<float>(&value))
            lines += shortest(*number);
        else
            lines += std::to_string(std::get<int>(value));
        lines += '\n';
    }
    try {
        std::filesystem::create_directories(file_.parent_path());
        writeFile(file_, lines, Readers::owner);
        changed_ = false;
    } catch (const std::exception& error) {
        logError(std::string("the settings can't be saved: ") + error.what());
    }
    return !changed_;
}

namespace {

std::unique_ptr<Settings>& current() {
    static std::unique_ptr<Settings> current = std::make_unique<Settings>();
    return current;
}

}

Settings& settings() { return *current(); }
void openSettings(const std::filesystem::path& folder) { current() = std::make_unique<Settings>(folder / "settings.txt"); }

}
