#pragma once

#include "engine/actions/DelayTime.h"
#include "engine/base/Vector.h"

#include <initializer_list>

namespace engine {

/// The actions in front of the first null.
inline Vector<FiniteTimeAction*> actionsUntilNull(std::initializer_list<FiniteTimeAction*> actions) {
    Vector<FiniteTimeAction*> list;
    for (FiniteTimeAction* action : actions) {
        if (!action)
            break;
        list.pushBack(action);
    }
    return list;
}

/// Initialises a pair from a list, whose front goes into pairs of pairs. Fails for an empty list.
template <class Pair>
bool initWithList(Pair* pair, const Vector<FiniteTimeAction*>& actions) {
    if (actions.empty())
        return false;
    if (actions.size() == 1)
        return pair->initWithTwoActions(actions.front(), ExtraAction::create());
    FiniteTimeAction* joined = actions.front();
    for (std::int64_t i = 1; i < actions.size() - 1; ++i)
        joined = Pair::createWithTwoActions(joined, actions.at(i));
    return pair->initWithTwoActions(joined, actions.back());
}

} // namespace engine
