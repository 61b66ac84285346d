/*
 * Reports facts about the machine and turns a font definition into the style that the platform's
 * text drawing takes. The monitor's figures come from GLFW and the model name from the system. For
 * a text, the font name is resolved by findFont, the alignment is split into its two digits, and
 * platform::drawText makes the pixels that are copied into a Data. Nothing is kept between calls.
 */
#include "engine/window/Device.h"

#include "engine/base/Data.h"
#include "engine/files/FileUtils.h"
#include "engine/window/FontDefinition.h"
#include "platform/appkit/TextBitmap.h"

#include <cmath>
#include <fstream>
#include <sys/utsname.h>

#include <GLFW/glfw3.h>

namespace engine {

namespace {

constexpr int DEFAULT_DPI = 96;
constexpr float MILLIMETRES_PER_INCH = 25.4f;
constexpr int OVERFLOW_SHRINK = 2;

platform::TextStyle::Horizontal horizontalPart(Device::TextAlign align) {
    using enum platform::TextStyle::Horizontal;
    // The low four bits are the horizontal digit: TOP_RIGHT is 0x12, which leaves 2. A digit other
    // than 1 or 2 means centre.
    const int digit = static_cast<int>(align) & 0x0F;
    return digit == 1 ? LEFT : digit == 2 ? RIGHT : CENTRE;
}

platform::TextStyle::Vertical verticalPart(Device::TextAlign align) {
    using enum platform::TextStyle::Vertical;
    // The high digit is moved down: BOTTOM_LEFT is 0x21, which gives 2.
    const int digit = static_cast<int>(align) >> 4;
    return digit == 1 ? TOP : digit == 2 ? BOTTOM : CENTRE;
}

} // namespace

int Device::getDPI() {
    GLFWmonitor* screen = glfwGetPrimaryMonitor();
    const GLFWvidmode* mode = screen ? glfwGetVideoMode(screen) : nullptr;
    // Stays 0 without a monitor or a video mode, so one test below covers those cases and a
    // monitor that reports no size.
    int widthInMillimetres = 0;
    float pixelsPerPoint = 1;
    if (mode) {
        glfwGetMonitorPhysicalSize(screen, &widthInMillimetres, nullptr);
        glfwGetMonitorContentScale(screen, &pixelsPerPoint, nullptr);
    }
    if (widthInMillimetres <= 0)
        return DEFAULT_DPI;
    const float inches = static_cast<float>(widthInMillimetres) / MILLIMETRES_PER_INCH;
    // A positive width proves that mode is not null. For example, 3840 pixels at scale 2 are 1920
    // points; 600 mm are about 23.6 inches, which gives 81.
    return static_cast<int>(std::lround(static_cast<float>(mode->width) / pixelsPerPoint / inches));
}

std::string Device::getModelName() {
    std::string name;
    std::ifstream file("/sys/devices/virtual/dmi/id/product_name");
    if (std::getline(file, name) && !name.empty())
        return name;
    // Reached when the file can't be read or its first line is empty; the hardware name from uname
    // stands in.
    utsname system;
    return uname(&system) == 0 ? system.machine : "";
}

std::string Device::findFont(const std::string& name) {
    const FileUtils* files = FileUtils::getInstance();
    const std::string extension = files->getFileExtension(name);
    const bool isFile = extension == ".ttf" || extension == ".otf" || extension == ".ttc";
    return isFile ? files->fullPathForFilename(name) : name;
}

Data Device::getTextureDataForText(const std::string& text, const FontDefinition& definition, TextAlign align,
                                   int& width, int& height, bool& hasPremultipliedAlpha) {
    platform::TextStyle style;
    style.font = findFont(definition._name);
    style.size = definition._size;
    style.width = static_cast<int>(definition._dimensions.width);
    style.height = static_cast<int>(definition._dimensions.height);
    // The place in the box comes from the align argument, not from the alignment fields of the
    // definition.
    style.horizontal = horizontalPart(align);
    style.vertical = verticalPart(align);
    style.wrap = definition._wrap;
    style.shrink = definition._overflow == OVERFLOW_SHRINK;
    style.red = definition._fillColor.r;
    style.green = definition._fillColor.g;
    style.blue = definition._fillColor.b;
    style.alpha = definition._fillAlpha;

    const platform::TextBitmap bitmap = platform::drawText(text, style);
    width = bitmap.width;
    height = bitmap.height;
    hasPremultipliedAlpha = true;
    Data data;
    // An empty bitmap leaves data empty, while width, height and the flag are set all the same.
    if (!bitmap.pixels.empty())
        data.copy(bitmap.pixels.data(), static_cast<std::int64_t>(bitmap.pixels.size()));
    return data;
}

} // namespace engine
