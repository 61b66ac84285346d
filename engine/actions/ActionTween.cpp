/*
 * Turns an interval's progress into a number between two ends and hands it, with its key, to a
 * node that implements ActionTweenDelegate.
 */
#include "engine/actions/ActionTween.h"

#include "engine/base/Assert.h"
#include "engine/scene/Node.h"

namespace engine {

ActionTween* ActionTween::create(float duration, const std::string& key, float from, float to) {
    return createWithDuration<ActionTween>(duration, key, from, to);
}

bool ActionTween::initWithDuration(float duration, const std::string& key, float from, float to) {
    _key = key;
    _from = from;
    _to = to;
    return ActionInterval::initWithDuration(duration);
}

ActionTween* ActionTween::clone() const {
    return create(_duration, _key, _from, _to);
}

ActionTween* ActionTween::reverse() const {
    return create(_duration, _key, _to, _from);
}

void ActionTween::startWithTarget(Node* target) {
    ENGINE_ASSERT(dynamic_cast<ActionTweenDelegate*>(target) != nullptr,
                  "target must implement ActionTweenDelegate");
    ActionInterval::startWithTarget(target);
}

void ActionTween::update(float t) {
    // Counting back from _to makes t = 1 give exactly _to, with no rounding left over. From 10 to
    // 20, t = 0.25 gives 20 - 10 * 0.75 = 12.5.
    if (auto* delegate = dynamic_cast<ActionTweenDelegate*>(_target))
        delegate->updateTweenAction(_to - (_to - _from) * (1 - t), _key);
}

} // namespace engine
