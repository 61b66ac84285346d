/*
 * Queues named commands and checks the order in which the renderer executes them, with and without
 * groups. Each command appends its name to a shared list when it runs, so the list is the order of
 * drawing. The renderer comes from the director and is shared between tests, so a test that
 * changes its state must put it back.
 */
#include "engine/renderer/Renderer.h"

#include "engine/director/Director.h"
#include "engine/renderer/GroupCommand.h"
#include "tests/support/HeadlessDirector.h"

#include <gmock/gmock.h>

#include <deque>
#include <functional>
#include <memory>
#include <string>
#include <vector>

using namespace engine;
using testing::ElementsAre;

namespace {

class RendererTest : public testing::Test {
protected:
    // Derives from the command to reach _depth, so tests can set a depth without a camera.
    struct Command : CallbackCommand {
        void initAs3D(bool transparent, float depth) {
            set3D(true);
            setTransparent(transparent);
            _depth = depth;
        }
    };

    /// Queues a command that writes its name down when it is executed.
    void queue(const std::string& name, float globalOrder) {
        queueCallback(globalOrder, [this, name] { executed.push_back(name); });
    }
    void queue3D(const std::string& name, bool transparent, float depth) {
        _commands.emplace_back().initAs3D(transparent, depth);
        _commands.back().func = [this, name] { executed.push_back(name); };
        renderer.addCommand(&_commands.back());
    }
    void queueCallback(float globalOrder, const std::function<void()>& function) {
        Command& command = _commands.emplace_back();
        command.init(globalOrder);
        command.func = function;
        renderer.addCommand(&command);
    }

    Renderer& renderer = *Director::getInstance()->getRenderer();
    std::vector<std::string> executed;

private:
    // The renderer is handed pointers to these. A deque keeps its elements in place as it grows at
    // the end, where a vector would move them.
    std::deque<Command> _commands;
};

// Within order 0, opaque 3D comes first, then transparent 3D from far (20) to near (10), then flat
// commands as queued. Equal orders elsewhere also keep the order of queueing, as "5" and "5 again"
// show.
TEST_F(RendererTest, ExecutesInGlobalOrderThenByDepthThenAsQueued) {
    queue("5", 5);
    queue("-1", -1);
    queue("first flat", 0);
    queue3D("near glass", true, 10);
    queue("3", 3);
    queue3D("far glass", true, 20);
    queue("-7", -7);
    queue("second flat", 0);
    queue3D("stone", false, 1);
    queue("5 again", 5);
    renderer.render();
    EXPECT_THAT(executed, ElementsAre("-7", "-1", "stone", "far glass", "near glass", "first flat",
                                      "second flat", "3", "5", "5 again"));

    // The first render emptied the queue, so the list stays at 10 names.
    renderer.render();
    EXPECT_EQ(executed.size(), 10u) << "a command stays queued after its frame";
}

TEST_F(RendererTest, GroupsExecuteAtTheirPlaceWithoutDepthTest) {
    GroupCommand outer;
    GroupCommand inner;
    // Places the whole group between "before" at 0 and "after" at 2. The orders 7 and -7 inside
    // sort only within the group.
    outer.init(1);
    inner.init(0);

    renderer.setDepthTest(true);
    queue("after", 2);
    renderer.addCommand(&outer);
    // Commands added from here go into the group's queue until the matching popGroup().
    renderer.pushGroup(outer.getRenderQueueID());
    queue("last of outer", 7);
    renderer.addCommand(&inner);
    renderer.pushGroup(inner.getRenderQueueID());
    // Asks during rendering, as the depth test is switched off only while the group executes and
    // is on again afterwards.
    queueCallback(0, [this] { executed.push_back(renderer.getDepthTest() ? "deep" : "flat"); });
    renderer.popGroup();
    queue("first of outer", -7);
    renderer.popGroup();
    queue("before", 0);
    renderer.render();

    EXPECT_THAT(executed, ElementsAre("before", "first of outer", "flat", "last of outer", "after"));
    EXPECT_TRUE(renderer.getDepthTest());
    renderer.setDepthTest(false);
}

TEST_F(RendererTest, CallbacksCanMakeGroupsButNotQueue) {
    std::deque<GroupCommand> groups;
    // Makes 100 groups while the renderer is walking its queue, which must still reach "next".
    queueCallback(0, [&groups] { groups.resize(100); });
    queue("next", 0);
    renderer.render();
    EXPECT_THAT(executed, ElementsAre("next"));

    // The block runs in a child process, so the commands it queues do not reach this process's
    // renderer.
    EXPECT_DEATH(
        {
            queueCallback(0, [this] { queue("too late", 0); });
            renderer.render();
        },
        "");
    EXPECT_DEATH(renderer.addCommand(&groups.front(), 100000), "");
}

TEST(GroupCommandTest, CanOutliveTheRenderer) {
    auto director = std::make_unique<HeadlessDirector>();
    const GroupCommand group;
    // The group's destructor runs after this, at the closing brace, and has to cope without a
    // director.
    director.reset();
}

} // namespace
