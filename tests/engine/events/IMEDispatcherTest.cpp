/*
 * Follows text input through the shared IME dispatcher, which hands it to the one receiver
 * currently attached. Two receivers log their attaching and detaching in a common list while the
 * input passes from one to the other. The keyboard notification, by contrast, reaches both.
 */
#include "engine/events/IMEDispatcher.h"

#include "engine/events/IMEDelegate.h"

#include <gmock/gmock.h>

#include <memory>
#include <string>
#include <vector>

using namespace engine;
using testing::ElementsAre;

namespace {

// Keeps a reference to the log, so the log has to be declared before the receivers and outlive
// them.
struct Receiver : IMEDelegate {
    Receiver(const std::string& name, std::vector<std::string>& calls) : name(name), calls(calls) {}

    bool canAttachWithIME() override { return true; }
    bool canDetachWithIME() override { return detaches; }
    void didAttachWithIME() override { calls.push_back(name + " attached"); }
    void didDetachWithIME() override { calls.push_back(name + " detached"); }
    void insertText(const char* text, std::size_t length) override { content.append(text, length); }
    // Needs content to delete, since pop_back on an empty string is undefined.
    void deleteBackward() override { content.pop_back(); }
    const std::string& getContentText() override { return content; }
    void keyboardDidHide(IMEKeyboardNotificationInfo&) override { calls.push_back(name + " told"); }

    std::string name;
    std::vector<std::string>& calls;
    bool detaches = true;
    std::string content;
};

TEST(IMEDispatcherTest, BringsTextToTheReceiverThatHoldsTheInput) {
    IMEDispatcher* dispatcher = IMEDispatcher::sharedDispatcher();
    std::vector<std::string> calls;
    Receiver first("first", calls);
    auto second = std::make_unique<Receiver>("second", calls);

    dispatcher->dispatchInsertText("lost", 4);
    EXPECT_EQ(dispatcher->getContentText(), "");
    EXPECT_TRUE(first.attachWithIME());
    // Attaching again succeeds but notifies nobody, so the log has a single entry for it.
    EXPECT_TRUE(first.attachWithIME());
    // The length counts, not the terminator: "ab" is inserted, and the deletion leaves "a".
    dispatcher->dispatchInsertText("abc", 2);
    dispatcher->dispatchDeleteBackward();
    EXPECT_EQ(dispatcher->getContentText(), "a");

    // The holder can refuse to give up the input, and then the newcomer fails to attach. Once it
    // agrees, it is detached before the other is attached. It can't detach a second time.
    first.detaches = false;
    EXPECT_FALSE(second->attachWithIME());
    first.detaches = true;
    EXPECT_TRUE(second->attachWithIME());
    EXPECT_FALSE(first.detachWithIME());
    EXPECT_THAT(calls, ElementsAre("first attached", "first detached", "second attached"));

    calls.clear();
    IMEKeyboardNotificationInfo info;
    dispatcher->dispatchKeyboardDidHide(info);
    EXPECT_THAT(calls, ElementsAre("second told", "first told"));
    // Destroying the holder leaves the input with nobody; it doesn't fall back to the first
    // receiver.
    second.reset();
    dispatcher->dispatchInsertText("lost", 4);
    EXPECT_EQ(first.content, "a");
    // A plain delegate doesn't agree to attach unless a subclass overrides that.
    EXPECT_FALSE(IMEDelegate().attachWithIME());
}

} // namespace
