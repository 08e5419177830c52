/*
 * Keeps unanswered requests as one JSON text in the settings. Each call loads the whole list,
 * changes it and writes it back, so nothing is cached between calls. New letters go to the end,
 * which keeps the oldest first.
 */
#include "game/server/outbox.h"

#include "engine/base/Json.h"
#include "engine/base/Log.h"
#include "engine/base/Settings.h"

#include <algorithm>

namespace tess::outbox {

namespace {

constexpr const char* setting = "unansweredReports";
constexpr size_t most = 20;    // several rounds, each with the progress in all open tasks

using Pairs = std::vector<std::pair<std::string, std::string>>;

Json toJson(const Pairs& pairs) {
    std::vector<Json> items;
    for (const auto& [name, value] : pairs) items.push_back(Json::array(name, value));
    return items;
}
Pairs toPairs(const Json& items) {
    Pairs pairs;
    for (const Json& item : items.items()) pairs.emplace_back(item[0].text(), item[1].text());
    return pairs;
}

Json toJson(const Letter& letter) {
    // Of the transfer options, only the headers are kept; letters() gives the others their default
    // values.
    return Json::object({{"address", letter.address},
                         {"headers", toJson(letter.options.headers)},
                         {"fields", toJson(letter.form.fields())}});
}

std::vector<Json> kept() {
    const std::string text = settings().getText(setting);
    if (text.empty()) return {};
    try {
        return Json::parse(text).items();
    } catch (const JsonError& error) {
        // A text that can't be parsed counts as an empty list, and the next write replaces it.
        logException("the kept reports", error);
        return {};
    }
}

// A phone may end the game at any time, so the file is written at once.
void write(const std::vector<Json>& letters) {
    settings().set(setting, letters.empty() ? "" : Json(letters).write());
    settings().save();
}

}

void keep(const Letter& letter) {
    std::vector<Json> letters = kept();
    letters.push_back(toJson(letter));
    // The 21st letter pushes out the oldest.
    if (letters.size() > most) letters.erase(letters.begin());
    write(letters);
}

void remove(const Letter& letter) {
    std::vector<Json> letters = kept();
    const std::string text = toJson(letter).write();
    // Letters are compared by their written form, so address, headers and fields must all be
    // unchanged since keep(). Equal copies go together.
    std::erase_if(letters, [&](const Json& other) { return other.write() == text; });
    write(letters);
}

std::vector<Letter> letters(const std::string& address) {
    std::vector<Letter> found;
    for (const Json& letter : kept()) {
        if (letter["address"].text() != address) continue;
        Form form;
        for (auto& [name, value] : toPairs(letter["fields"])) form.add(name, value);
        found.push_back({address, std::move(form), {.headers = toPairs(letter["headers"])}});
    }
    return found;
}

}
