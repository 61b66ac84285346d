#pragma once

#include <string>

namespace engine::ui {

/// Where a control took an image from.
struct ResourceData {
    int type = 0; ///< a Widget::TextureResType
    std::string file;
    std::string plist;
};

} // namespace engine::ui
