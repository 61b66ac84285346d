/*
 * Opens a text input at the top of the window, types into the window's first responder and checks
 * that closing the input hands the text to the delegate, which is the fixture.
 */
#include "analyser/popovers/LabelInputMenu.h"
#include "platform/appkit/Window.h"
#include "tests/analyser/popovers/PopoverStage.h"

using namespace engine;

namespace {

class LabelInputMenuTest : public PopoverStage, public LabelInputMenuDelegate {
protected:
    // Closes what is still open while this delegate and its texts exist, since an input reports to
    // it on closing.
    ~LabelInputMenuTest() override { menus.setMainScene(nullptr); }

    void labelInputMenuWillExit(LabelInputMenu* input) override { texts.push_back(input->getString()); }

    std::vector<std::string> texts;
};

TEST_F(LabelInputMenuTest, HangsFromTheTopAndHandsOverATextThatIsStillBeingTyped) {
    LabelInputMenu* input = LabelInputMenu::showFromTop(this, "", "Name:", "");
    pass();
    const Rect box = input->getBoundingBox();
    // Centred in a width of 960, with its upper edge at the top of the window.
    EXPECT_TRUE(box.equals({192, 640 - 41, 576, 41}));

    auto* view = static_cast<GLViewImpl*>(Director::getInstance()->getOpenGLView());
    platform::Responder* field = view->getCocoaWindow()->getFirstResponder();
    ASSERT_NE(field, nullptr);
    // No Return follows, so the tap beside has to finish the entry.
    for (const char32_t character : std::u32string(U"Hall 3 会議室"))
        field->characterTyped(character);
    tapBackground();
    EXPECT_EQ(texts, std::vector<std::string>{"Hall 3 会議室"});
    EXPECT_EQ(menus.getTopMenu(), nullptr);
}

} // namespace
