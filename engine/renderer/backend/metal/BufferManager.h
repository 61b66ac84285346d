#pragma once

#include <vector>

namespace engine::backend {

class BufferMTL;

/// Tells the dynamic buffers that a frame begins. Owns none of them.
class BufferManager {
public:
    static void addBuffer(BufferMTL* buffer);
    static void removeBuffer(BufferMTL* buffer);
    static void beginFrame();

private:
    static std::vector<BufferMTL*> _buffers;
};

} // namespace engine::backend
