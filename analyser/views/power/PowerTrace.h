#pragma once

#include "engine/math/Vec2.h"

#include <cstddef>
#include <span>
#include <vector>

namespace engine::backend {
class Buffer;
}

/// The levels of one trace, here and on the GPU. Its vertices are (number of the sample, dBm), so that no
/// change of size, zoom or offset needs another upload.
class PowerTrace {
public:
    struct Reading {
        int sample; // at or before the place read
        float level;
    };

    PowerTrace() = default;
    ~PowerTrace();
    PowerTrace(const PowerTrace&) = delete;
    PowerTrace& operator=(const PowerTrace&) = delete;

    /// Takes the levels of a sweep's vertices, which fill the plot's width.
    void setSweep(std::span<const float> vertices) { setRecord(vertices, vertices.size() / 2); }
    /// Takes the newest levels of a rolling record, which end at the plot's right edge.
    void setRecord(std::span<const float> vertices, std::size_t samplesAcross);

    std::size_t size() const { return _samples.size(); }
    bool isDrawable() const { return size() >= 2; }

    // Of a drawable trace, in fractions of the plot's width
    float getSpacing() const { return 1.0f / static_cast<float>(_samplesAcross - 1); }
    float getStart() const { return getSpacing() * static_cast<float>(_samplesAcross - size()); }
    /// Outside the trace, its nearest end.
    Reading read(float fraction) const;

    /// Uploads the levels if they have changed. Null when the GPU has no room.
    engine::backend::Buffer* getVertexBuffer();

private:
    std::vector<engine::Vec2> _samples;
    std::size_t _samplesAcross = 0;
    engine::backend::Buffer* _buffer = nullptr;
    bool _isUploaded = false;
};
