#include "engine/renderer/RenderQueue.h"

#include "engine/base/Assert.h"
#include "engine/renderer/RenderCommand.h"

#include <algorithm>
#include <compare>

namespace engine {

void RenderQueue::push_back(RenderCommand* command) {
    const float z = command->getGlobalOrder();
    QUEUE_GROUP group = QUEUE_GROUP::GLOBALZ_ZERO;
    if (z < 0)
        group = QUEUE_GROUP::GLOBALZ_NEG;
    else if (z > 0)
        group = QUEUE_GROUP::GLOBALZ_POS;
    else if (command->is3D())
        group = command->isTransparent() ? QUEUE_GROUP::TRANSPARENT_3D : QUEUE_GROUP::OPAQUE_3D;
    _commands[static_cast<std::size_t>(group)].push_back(command);
}

std::size_t RenderQueue::size() const {
    std::size_t count = 0;
    for (const auto& commands : _commands)
        count += commands.size();
    return count;
}

RenderCommand* RenderQueue::operator[](std::size_t index) const {
    ENGINE_ASSERT(index < size(), "invalid index");
    auto commands = _commands.begin();
    for (; index >= commands->size(); ++commands)
        index -= commands->size();
    return (*commands)[index];
}

void RenderQueue::sort() {
    sort(QUEUE_GROUP::GLOBALZ_NEG, [](const RenderCommand* command) { return command->getGlobalOrder(); });
    sort(QUEUE_GROUP::TRANSPARENT_3D, [](const RenderCommand* command) { return -command->getDepth(); });
    sort(QUEUE_GROUP::GLOBALZ_POS, [](const RenderCommand* command) { return command->getGlobalOrder(); });
}

template <class Rank>
void RenderQueue::sort(QUEUE_GROUP group, Rank rank) {
    // std::stable_sort would allocate in every frame.
    auto& commands = _commands[static_cast<std::size_t>(group)];
    _ranked.clear();
    for (RenderCommand* command : commands)
        _ranked.push_back({rank(command), _ranked.size(), command});
    std::sort(_ranked.begin(), _ranked.end(), [](const Ranked& a, const Ranked& b) {
        const std::weak_ordering order = std::weak_order(a.rank, b.rank);
        return order == 0 ? a.position < b.position : order < 0;
    });
    std::transform(_ranked.begin(), _ranked.end(), commands.begin(),
                   [](const Ranked& ranked) { return ranked.command; });
}

void RenderQueue::clear() {
    for (auto& commands : _commands)
        commands.clear();
}

void RenderQueue::realloc(std::size_t size) {
    clear();
    for (auto& commands : _commands)
        commands.reserve(size);
}

} // namespace engine
