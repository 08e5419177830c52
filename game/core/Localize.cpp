/*
 * Fills the fields of Localize from a locale file and finds texts by key at run time. Two tables,
 * made from the lists in LocalizeKeys.h, lead from a field's name to its address. At program start
 * the built-in texts are written through these tables, and LocalizeUtils::load later overwrites
 * the fields that the file names. Keys without a field go to hash_, where T also stores copies of
 * the texts it has looked up. T asks hash_ first, so load must empty it before a new language can
 * show.
 */
#include "game/core/Localize.h"

#include "engine/base/Log.h"
#include "game/core/DataUtils.h"

#include <map>

namespace tess {

namespace {

// The highest index in a row, which can therefore hold 65536 texts. Without the limit, one
// mistyped index in a locale file would make load resize a row to that length.
constexpr int mostTexts = 65535;

// The keys are views of string literals and the values point to static fields, so both stay valid
// as long as the program runs.
const std::unordered_map<std::string_view, std::string*> texts{
#define TEXT(key) {#key, &Localize::key},
    LOCALIZE_TEXTS(TEXT)
#undef TEXT
};
const std::unordered_map<std::string_view, TextRow*> rows{
#define ROW(key) {#key, &Localize::key},
    LOCALIZE_ROWS(ROW)
#undef ROW
};

// These texts are shown until the first locale file is read.
[[maybe_unused]] const bool defaultsSet = [] {
    // This runs at program start and needs both tables above. Statics of one source file are
    // initialized in the order in which they are written, so this block must stay below them.
    const std::pair<const char*, const char*> builtInTexts[] = {
        {"pack", "Pack"},
        {"bombPlanted", "bombPlanted"},
        {"bombDisarmed", "bombDisarmed"},
        {"BCS_blue_win", "Победили синие"},
        {"BCS_red_win", "Победили красные"},
        {"disarm_msg", "Осталось {0:0} секунд"},
        {"plant_msg", "Осталось {0:0} секунд"},
        {"social_rate", "Оценить"},
        {"findClan", "findClan"},
        {"createForX", "Создать за {0}"},
        {"clan_war_wait", "Wait players"},
        {"domination_wait", "Hold for {0} sec"},
        {"domination_done", "Dominated!"},
        {"ui_loading_bundles", "Downloading {0}/{1} KiB"},
        {"update_app", "Please update app!"},
        {"restart_app", "Please restart app"},
        {"lagger", "You ping is too HIGH"},
        {"dead_himself", "by himself"},
        {"dead_by_nature", "by an accident"},
        {"dead_by_zombie", "by a zombie"},
        {"survived", "survived"},
        {"ui_loading_profile", "Autorizing"},
        {"ui_loading_data", "Loading Profile"},
        {"connection_error", "Connection error: {0}"},
        {"theyeatyou", "Началось заражение"},
        {"ieatyou", "Ты заражен И ХОЧЕШЬ кушать!"},
        {"ui_tutorialJump", "Прыгните"},
        {"ui_tutorialOpenDoor", "Открйте двери и подойдите к шкафу"},
        {"ui_tutorialHide", "Спрячьтесь в ящике"},
        {"ui_tutorialHeart", "Сердце показывает, как близко к вам зомби"},
        {"ui_tutorialZombie", "Вы теперь зомби! Найдите нпс(использую абилку зомби) и убейте их"},
        {"ui_tutorialEnd", "Вы прошли туториал!"},
        {"ui_tutorialExitHide", "Выходите из ящика"},
        {"ui_tutorialTakeWeapon", "Возьмите оружие на тумбе"},
        {"ui_tutorialShoot", "Постреляйте в зомби (Это его тормозит, но убить сложно)"},
    };
    // at() throws for a name that isn't in LOCALIZE_TEXTS. During initialization nothing catches
    // that, so a wrong name here ends the program at start.
    for (const auto& [key, text] : builtInTexts) *texts.at(key) = text;
    const std::pair<const char*, TextRow> builtInRows[] = {
        {"task_name", {"", "", "", "", "", "", ""}},
        {"DailyTask", {"Убить", "Убить из {0}", "Убить в голову", "Убить в голову из {0}", "Убить взрывом"}},
        {"winnerTeamText", {"Победили зомби", "Победили выжившие"}},
        {"teamName", {"RED", "BLUE", "GREEN", "YELLOW"}},
    };
    for (const auto& [key, row] : builtInRows) *rows.at(key) = row;
    return true;
}();

// "RankName[3]" gives "RankName", and a key without a bracket comes back whole. The result points
// into `key` and must not outlive it.
std::string_view withoutIndex(std::string_view key) { return key.substr(0, key.find('[')); }

// The search goes on behind the inserted text, so a replacement is never replaced again: four
// quotes in a row become two, not one. `from` must not be empty, or the loop wouldn't end.
void replaceAll(std::string& text, std::string_view from, std::string_view to) {
    for (size_t at = 0; (at = text.find(from, at)) != std::string::npos; at += to.size()) text.replace(at, from.size(), to);
}

}

const std::string& TextRow::operator[](size_t index) const {
    // Static, because the method returns a reference that must stay valid after the call.
    static const std::string none;
    return index < size() ? std::vector<std::string>::operator[](index) : none;
}

std::string Localize::T(const std::string& key) {
    if (auto known = hash_.find(key); known != hash_.end()) return known->second;
    // The copy in hash_ answers the next call for this key. A later change to the field itself
    // doesn't reach T until load empties hash_.
    if (auto text = texts.find(key); text != texts.end()) return hash_[key] = *text->second;
    size_t bracket = key.find('[');
    // A plain unknown key is returned without a log entry. Only an unknown key with an index gets
    // as far as the error below.
    if (bracket == std::string::npos) return key;
    std::string_view name = withoutIndex(key);
    // IntParseFast receives the index with its brackets, as in "[3]". A negative number would
    // become a huge size_t, which TextRow answers with the empty text.
    if (auto row = rows.find(name); row != rows.end()) return (*row->second)[DataUtils::IntParseFast(key.substr(bracket))];
    // An extra key without an index serves for its indexed forms, too: "Extra[2]" finds the text
    // of "Extra" if it has none of its own.
    if (auto known = hash_.find(std::string(name)); known != hash_.end()) return known->second;
    logError("There is no text " + key);
    return key;
}

std::string Localize::T(const std::string& key, const std::string& otherwise) {
    // A row counts as known whatever the index is, so an index behind its end gives the empty text
    // and not `otherwise`.
    return hash_.contains(key) || texts.contains(key) || rows.contains(withoutIndex(key)) ? T(key) : otherwise;
}

// Undoes the quoting of a CSV field: the outer quotes go, and doubled ones inside become single.
// "say ""hi""" becomes say "hi". A part that doesn't begin with a quote is returned unchanged, and
// a lone quote gives the empty text.
std::string LocalizeUtils::extractString(std::string_view part) {
    if (!part.starts_with('"')) return std::string(part);
    if (part.size() < 2) return {};
    std::string text(part.substr(1, part.size() - 2));
    replaceAll(text, "\"\"", "\"");
    return text;
}

void LocalizeUtils::load(std::string_view text) {
    // Drops the extra keys of the previous file and the copies made by T, which would otherwise
    // hide the new texts.
    Localize::hash_.clear();
    if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
    // Rows are collected here first and replace the fields at the end, so that no text of the
    // previous language remains behind a row that is now shorter.
    std::map<std::string_view, TextRow> loadedRows;
    bool isHeader = true;
    while (!text.empty()) {
        size_t end = std::min(text.find_first_of("\r\n"), text.size());
        std::string_view line = text.substr(0, end);
        // Takes off the line and its end, which is two characters for "\r\n" and one for a single
        // "\r" or "\n". The outer min is for a last line without an end: "a;b" would take off 4 of
        // 3 characters.
        text.remove_prefix(std::min(end + (text.substr(end).starts_with("\r\n") ? 2 : 1), text.size()));
        // The first semicolon separates, so a value may contain more of them, but a key can't,
        // even in quotes.
        size_t separator = line.find(';');
        // The exchange stands on the left of ||, so the first line clears the flag whether it has
        // a semicolon or not. Blank lines have no separator and are skipped as well.
        if (std::exchange(isHeader, false) || separator == std::string_view::npos) continue;

        std::string key = extractString(line.substr(0, separator));
        std::string value = extractString(line.substr(separator + 1));
        // Lines are split before quotes are looked at, so a value can't contain a real line break.
        // The file writes a backslash and an n instead.
        replaceAll(value, "\\n", "\n");
        std::string_view name = withoutIndex(key);
        bool isIndexed = name.size() < key.size();
        // A row's name without an index fills entry 0.
        int index = isIndexed ? DataUtils::IntParseFast(std::string_view(key).substr(name.size())) : 0;
        if (index < 0 || index > mostTexts) {
            logError("No text can have the key " + key);
            continue;
        }
        if (auto row = rows.find(name); row != rows.end()) {
            // The key must be row->first, a view of a literal. `name` points into this line's
            // `key` and would dangle after this round.
            TextRow& loaded = loadedRows[row->first];
            // Entries may come in any order. If index 3 comes first, the row gets four texts, and
            // 0 to 2 stay empty until their lines are read.
            if (loaded.size() <= static_cast<size_t>(index)) loaded.resize(index + 1);
            // An empty value lengthens the row but doesn't erase a text that an earlier line gave
            // to the same index.
            if (!value.empty()) loaded.at(index) = value;
        } else if (auto field = texts.find(name); field != texts.end()) {
            *field->second = value;
        } else {
            if (Localize::hash_.contains(std::string(name))) logError("Duplicate locale " + std::string(name));
            // An extra key has no row to go into, so its index stays part of the key. If a key
            // comes twice, the later value stays.
            Localize::hash_[isIndexed ? std::string(name) + "[" + std::to_string(index) + "]" : key] = value;
        }
    }
    // Rows that the file doesn't mention aren't in loadedRows and keep their texts.
    for (auto& [name, loaded] : loadedRows) *rows.at(name) = std::move(loaded);
}

}
