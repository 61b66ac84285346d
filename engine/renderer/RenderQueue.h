#pragma once

#include <array>
#include <cstddef>
#include <vector>

namespace engine {

class RenderCommand;

/// Commands in the order in which they are executed, once sorted.
class RenderQueue {
public:
    enum class QUEUE_GROUP {
        GLOBALZ_NEG,
        OPAQUE_3D,
        TRANSPARENT_3D,
        GLOBALZ_ZERO,
        GLOBALZ_POS,
        QUEUE_COUNT,
    };

    void push_back(RenderCommand* command);

    /// Both count through the groups, one after the other.
    std::size_t size() const;
    RenderCommand* operator[](std::size_t index) const;

    /// Commands of equal rank stay in the order in which they were queued.
    void sort();
    void clear();
    /// Empties the queue and keeps room for that many commands in each group.
    void realloc(std::size_t size);

    const std::vector<RenderCommand*>& getSubQueue(QUEUE_GROUP group) const {
        return _commands[static_cast<std::size_t>(group)];
    }

private:
    struct Ranked {
        float rank;
        std::size_t position;
        RenderCommand* command;
    };

    template <class Rank>
    void sort(QUEUE_GROUP group, Rank rank);

    std::array<std::vector<RenderCommand*>, static_cast<std::size_t>(QUEUE_GROUP::QUEUE_COUNT)> _commands;
    std::vector<Ranked> _ranked;
};

} // namespace engine
