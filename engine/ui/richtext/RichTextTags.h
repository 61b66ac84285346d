#pragma once

#include "engine/ui/richtext/RichText.h"

#include <unordered_map>

namespace engine::ui {

/// What a tag of marked-up text means.
struct TagBehavior {
    bool isFontElement = false; ///< its style holds until its end tag
    RichText::TagHandler handler;
};

using TagTable = std::unordered_map<std::string, TagBehavior>;

/// Writes the tags that every rich text knows, over whatever the table has under their names.
void addBuiltInTags(TagTable& tags);

} // namespace engine::ui
