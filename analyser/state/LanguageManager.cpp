/*
 * Fills a table of texts from a JSON file chosen by the application's language, then answers
 * look-ups from it. Loading adds to the table or overwrites, but does not clear it, and neither
 * side takes a lock.
 */
#include "analyser/state/LanguageManager.h"

#include "engine/base/Language.h"
#include "engine/base/Log.h"
#include "engine/files/FileUtils.h"
#include "engine/window/Application.h"

#include <rapidjson/document.h>

LanguageManager* LanguageManager::getInstance() {
    static LanguageManager instance;
    return &instance;
}

void LanguageManager::load() {
    const auto language = engine::Application::getInstance()->getCurrentLanguage();
    load(language == engine::LanguageType::JAPANESE ? "localization/jp.json" : "localization/en.json");
}

void LanguageManager::load(const std::string& file) {
    const std::string content = engine::FileUtils::getInstance()->getStringFromFile(file);
    rapidjson::Document table;
    table.Parse(content.data(), content.size());
    // Content that does not parse leaves the document null, so it ends here too and the table
    // stays as it was.
    if (!table.IsObject()) {
        engine::log("%s holds no texts", file.c_str());
        return;
    }
    for (const auto& [key, text] : table.GetObject()) {
        // One bad entry is skipped and the rest still load.
        if (text.IsString())
            _texts[key.GetString()] = {text.GetString(), text.GetStringLength()};
        else
            engine::log("%s: %s is no text", file.c_str(), key.GetString());
    }
}

std::string LanguageManager::getStringForKey(const std::string& key) const {
    const auto text = _texts.find(key);
    return text == _texts.end() ? key : text->second;
}
