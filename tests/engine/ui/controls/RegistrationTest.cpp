#include "engine/base/ObjectFactory.h"
#include "engine/ui/Widget.h"
#include "tests/support/HeadlessDirector.h"

#include <gtest/gtest.h>

#include <iostream>

using namespace engine;

namespace {

[[noreturn]] void describeControlsMadeByName() {
    const HeadlessDirector director;
    for (const char* name : {"ImageView", "Text", "Button", "LoadingBar", "Slider"})
        if (auto* widget = dynamic_cast<ui::Widget*>(ObjectFactory::getInstance()->createObject(name)))
            std::cerr << widget->clone()->getDescription() << ' ';
    std::_Exit(0);
}

// In a process of its own: the factory forgets its classes when the first director ends.
TEST(RegistrationTest, TheControlsCanBeMadeByName) {
    EXPECT_EXIT(describeControlsMadeByName(), testing::ExitedWithCode(0),
                "ImageView Label Button LoadingBar Slider");
}

} // namespace
