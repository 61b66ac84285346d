/*
 * Runs a log on a headless director and reads its lines back as the labels that are direct
 * children of the running scene. Lines arrive one frame apart, so they also expire one frame
 * apart.
 */
#include "analyser/state/ScreenLog.h"

#include "engine/scene/Scene.h"
#include "engine/text/Label.h"
#include "tests/support/HeadlessDirector.h"

#include <gtest/gtest.h>

namespace {

TEST(ScreenLog, ShowsItsLinesForAWhile) {
    const engine::HeadlessDirector director;
    director->runWithScene(engine::Scene::create());
    director.frame();
    const auto shown = [&director] {
        std::string text;
        for (const engine::Node* node : director->getRunningScene()->getChildren())
            if (const auto* label = dynamic_cast<const engine::Label*>(node))
                text += label->getString();
        return text;
    };

    ScreenLog log(ScreenLog::LEVEL_ERROR | ScreenLog::LEVEL_DEBUG, 0.25f);
    log.log(ScreenLog::LEVEL_ERROR, "%d sweeps lost", 3);
    // Trace is missing from the mask given to the constructor, so this line must not turn up in
    // the text below.
    log.log(ScreenLog::LEVEL_TRACE, "not wanted");
    director.frame();
    log.log(ScreenLog::LEVEL_DEBUG, "later");
    director.frame();
    EXPECT_EQ(shown(), "3 sweeps lost\nlater");

    director->replaceScene(engine::Scene::create());
    director.frame();
    director.frame();
    // The lines must move to the new scene and keep their age. The first has now lived four frames
    // and is gone; the second has lived three and goes with the next.
    EXPECT_EQ(shown(), "later");
    director.frame();
    EXPECT_EQ(shown(), "");
}

} // namespace
