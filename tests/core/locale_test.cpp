#include "engine/assets/Bundle.h"
#include "engine/assets/TextAsset.h"
#include "engine/ui/Label.h"
#include "game/core/Localize.h"
#include "game/core/TesLocalize.h"
#include "game/core/gameTypes.h"
#include "game/server/InventoryScript.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <regex>

using namespace tess;

namespace {

// All texts of a language by their keys.
std::map<std::string, std::string> texts(const char* language) {
    static const Asset<Bundle> content = Bundle::open(TESSORA_BINARIES "/content/base.bundle");
    std::map<std::string, std::string> all;
#define TEXT(key) Localize::key.clear();
#define ROW(key) Localize::key.clear();
    LOCALIZE_TEXTS(TEXT)
    LOCALIZE_ROWS(ROW)
#undef TEXT
#undef ROW
    LocalizeUtils::load(content->load<TextAsset>(language)->text);
    all.insert(Localize::hash().begin(), Localize::hash().end());
#define TEXT(key) EXPECT_FALSE((all[#key] = Localize::key).empty()) << language << " " << #key;
#define ROW(key)                                                                                                            \
    all[#key " has as many texts as " + std::to_string(Localize::key.size())] = "rows";                                     \
    for (size_t i = 0; i < Localize::key.size(); ++i) all[#key + std::to_string(i)] = Localize::key[i];
    LOCALIZE_TEXTS(TEXT)
    LOCALIZE_ROWS(ROW)
#undef TEXT
#undef ROW
    return all;
}

std::string placeholders(const std::string& text) {
    std::string found;
    for (size_t at = 0; (at = text.find('{', at)) != text.npos; ++at) found += text.substr(at, text.find('}', at) - at);
    std::sort(found.begin(), found.end());
    return found;
}

}

TEST(Locale, BothLanguagesAreWhole) {
    const auto english = texts("en_US"), russian = texts("ru_RU");
    ASSERT_LE(english.size(), russian.size());    // the screens themselves are written in English
    for (const auto& [key, text] : english) {
        ASSERT_TRUE(russian.contains(key)) << key;
        EXPECT_EQ(text.empty(), russian.at(key).empty()) << key;
        EXPECT_EQ(placeholders(text), placeholders(russian.at(key))) << key;
    }
}

// Screens are written in English; each text is the key of its translation.
TEST(Locale, ScreensSpeakRussian) {
    const Asset<Bundle> content = Bundle::open(TESSORA_BINARIES "/content/base.bundle");
    LocalizeUtils::load(content->load<TextAsset>("ru_RU")->text);
    auto isWord = [](const std::string& text) {
        return std::count_if(text.begin(), text.end(), [](unsigned char sign) { return std::isalpha(sign); }) > 1;
    };
    size_t translated = 0;
    auto check = [&](Object& screen, const std::string& file) {
        for (const Ref<TesLocalize>& text : screen.getAllBelow<TesLocalize>(true)) {
            Ref<Label> label = text->get<Label>();
            const std::string key = text->key.empty() && label ? label->text() : text->key;
            if (!isWord(key) || key == "TESSORA") continue;
            EXPECT_NE(Localize::T(key, ""), "") << file << " says \"" << key << "\": add it to content/locale/ru_RU.txt";
            ++translated;
        }
    };
    for (const std::string& path : content->paths()) {
        if (!path.starts_with("screens/") && !path.starts_with("hud/") && !path.starts_with("scenes/")) continue;
        if (Asset<Template> made = content->load<Template>(path)) check(made->root(), path);
        if (!content->hasScene(path)) continue;
        for (const auto& object : content->loadScene(path)) check(*object, path);
    }
    EXPECT_GT(translated, 50u);
}

// Texts that code puts together are translated, too.
TEST(Locale, CodeSpeaksRussian) {
    const Asset<Bundle> content = Bundle::open(TESSORA_BINARIES "/content/base.bundle");
    LocalizeUtils::load(content->load<TextAsset>("ru_RU")->text);
    const std::regex text(R"-(Localize::T\(\s*"([^"]+)"\))-");
    size_t translated = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("game")) {
        if (file.path().extension() != ".cpp") continue;
        std::ifstream stream(file.path());
        const std::string code((std::istreambuf_iterator<char>(stream)), {});
        for (std::sregex_iterator found(code.begin(), code.end(), text), end; found != end; ++found, ++translated) {
            const std::string key = found->str(1);
            EXPECT_NE(Localize::T(key, ""), "")
                << file.path() << " says \"" << key << "\": add it to content/locale/ru_RU.txt";
        }
    }
    EXPECT_GT(translated, 50u);
}

TEST(Locale, EverythingInTheCataloguesHasAName) {
    const Asset<Bundle> content = Bundle::open(TESSORA_BINARIES "/content/base.bundle");
    LocalizeUtils::load(content->load<TextAsset>("en_US")->text);
    const Ref<InventoryScript> inventory = content->load<Template>("data/Inventory")->root().get<InventoryScript>();
    EXPECT_EQ(Localize::weaponNames.size(), inventory->weaponParams.size());
    EXPECT_EQ(Localize::weaponSkinNames.size(), inventory->weaponSkins.size());
    EXPECT_EQ(Localize::gameItemsNames.size(), inventory->itemDesc.size());
    EXPECT_EQ(Localize::specItemsName.size(), inventory->specItemDesc.size());
    EXPECT_EQ(Localize::cards_name.size(), inventory->cardParams.size());
    EXPECT_EQ(Localize::characterName.size(), inventory->characters.size());
    EXPECT_EQ(Localize::skinName.size(), inventory->skins.size());
    EXPECT_EQ(Localize::clothesName.size(), inventory->dressItems.size());
    EXPECT_EQ(Localize::bonusName.size(), inventory->bonusParams.size());
    for (const GameTypeTraits& type : gameTypes())
        EXPECT_FALSE(type.isOffered && Localize::gameTypeStr[static_cast<size_t>(type.type)].empty()) << type.controller;
}
