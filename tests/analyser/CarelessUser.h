#pragma once

#include "engine/math/Vec2.h"
#include "tests/analyser/Dice.h"

#include <cstdint>
#include <set>
#include <string>

class RunningProgram;

namespace engine {
class Node;
}

/// Does to the running program, at random, whatever a user can do. The same seed throws the same dice; what
/// they hit also depends on how far the program's other threads have come.
class CarelessUser {
public:
    CarelessUser(RunningProgram& program, std::uint32_t seed) : _program(program), _dice(seed) {}

    /// One thing, and a few frames after it.
    void act();

    /// The classes of the popovers and alerts that have been in front.
    const std::set<std::string>& getPopoversSeen() const { return _popoversSeen; }

private:
    void click();
    void doubleClick();
    void drag();
    void moveTwoFingers();
    void pressKey();
    void type();
    void wait();
    void resize();
    void minimise();
    void plugOrUnplug();
    void steer();
    void chooseDemoModel();
    void askForReport();
    void openDamagedRecording();

    /// Often no frame, seldom many.
    void hesitate();
    /// A short gesture is sometimes cut in two by something that takes no hand.
    void getDistracted();
    engine::Node* findFrontPopover() const;
    /// Mostly on something that can be pressed in what is in front.
    engine::Vec2 choosePoint();
    engine::Vec2 choosePointIn(const engine::Node& node);
    engine::Vec2 chooseStep();

    RunningProgram& _program;
    Dice _dice;
    std::set<std::string> _popoversSeen;
};
