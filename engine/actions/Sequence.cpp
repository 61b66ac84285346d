#include "engine/actions/Sequence.h"

#include "engine/actions/ActionInstant.h"
#include "engine/base/Assert.h"
#include "engine/base/Log.h"

#include <limits>

namespace engine {

Sequence* Sequence::create(const Vector<FiniteTimeAction*>& actions) {
    auto* sequence = new Sequence;
    return finishCreate(sequence, sequence->init(actions));
}

Sequence* Sequence::createWithTwoActions(FiniteTimeAction* first, FiniteTimeAction* second) {
    auto* sequence = new Sequence;
    return finishCreate(sequence, sequence->initWithTwoActions(first, second));
}

bool Sequence::initWithTwoActions(FiniteTimeAction* first, FiniteTimeAction* second) {
    ENGINE_ASSERT(first != nullptr, "actionOne can't be nullptr!");
    ENGINE_ASSERT(second != nullptr, "actionTwo can't be nullptr!");
    _actions[0] = first;
    _actions[1] = second;
    return initWithDuration(first->getDuration() + second->getDuration());
}

Sequence* Sequence::clone() const {
    return createWithTwoActions(_actions[0]->clone(), _actions[1]->clone());
}

Sequence* Sequence::reverse() const {
    return createWithTwoActions(_actions[1]->reverse(), _actions[0]->reverse());
}

bool Sequence::isDone() const {
    if (!_done)
        return false;
    const auto* instant = dynamic_cast<const ActionInstant*>(_actions[1].get());
    return !instant || instant->isDone();
}

void Sequence::startWithTarget(Node* target) {
    if (!target) {
        log("Sequence::startWithTarget error: target is nullptr!");
        return;
    }
    constexpr float SHORTEST = std::numeric_limits<float>::epsilon();
    const float first = _actions[0]->getDuration();
    _split = first > SHORTEST && _duration > SHORTEST ? first / _duration : 0;
    _last = -1;
    ActionInterval::startWithTarget(target);
}

void Sequence::stop() {
    if (_last != -1)
        _actions[_last]->stop();
    ActionInterval::stop();
}

void Sequence::finish(int part, float t) {
    updateInner(_actions[part], t);
    _actions[part]->stop();
}

void Sequence::update(float t) {
    const int found = t < _split ? 0 : 1;
    const float begin = found == 0 ? 0 : _split;
    const float length = found == 0 ? _split : 1 - _split;
    const float inner = length != 0 ? (t - begin) / length : 1;

    if (found == 1 && _last != 1) {
        if (_last == -1) // the time has passed over the whole first part
            _actions[0]->startWithTarget(_target);
        finish(0, 1);
    } else if (found == 0 && _last == 1) {
        finish(1, 0);
    }

    if (found == _last) {
        // An instant action runs only once.
        if (_actions[found]->isDone())
            return;
    } else {
        _actions[found]->startWithTarget(_target);
    }
    updateInner(_actions[found], inner);
    _last = found;
}

} // namespace engine
