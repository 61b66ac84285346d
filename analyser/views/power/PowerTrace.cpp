/*
 * Holds the samples of one trace as numbered points and uploads them to a vertex buffer when they
 * are first needed for drawing. Setting the same record again leaves the buffer valid.
 */
#include "analyser/views/power/PowerTrace.h"

#include "engine/renderer/backend/Buffer.h"
#include "engine/renderer/backend/Device.h"

#include <algorithm>
#include <cmath>

using namespace engine;

PowerTrace::~PowerTrace() {
    replaceHeld<backend::Buffer>(_buffer, nullptr);
}

// Keeps the newest samples that fit across, numbered from 0. Since a vertex is two floats, 2000
// floats are 1000 vertices, and with 800 across the first 200 are left out.
void PowerTrace::setRecord(std::span<const float> vertices, std::size_t samplesAcross) {
    const std::size_t count = std::min(vertices.size() / 2, samplesAcross);
    const std::size_t first = vertices.size() / 2 - count;
    bool isSame = count == _samples.size();
    _samplesAcross = samplesAcross;
    _samples.resize(count);
    for (std::size_t i = 0; i < count; ++i) {
        const float level = vertices[2 * (first + i) + 1];
        isSame = isSame && _samples[i].y == level;
        _samples[i] = {static_cast<float>(i), level};
    }
    _isUploaded = _isUploaded && isSame;
}

// Needs at least one sample. Beyond either end it returns the outermost one, and NaN counts as
// before the start. With 101 samples across and a start of 0, 0.255 is place 25.5, halfway between
// the levels of samples 25 and 26.
PowerTrace::Reading PowerTrace::read(float fraction) const {
    const int last = static_cast<int>(size()) - 1;
    const float place = (fraction - getStart()) * static_cast<float>(_samplesAcross - 1);
    if (!(place > 0))
        return {0, _samples.front().y};
    if (place >= static_cast<float>(last))
        return {last, _samples.back().y};
    const int sample = static_cast<int>(place);
    return {sample, std::lerp(_samples[sample].y, _samples[sample + 1].y, place - std::floor(place))};
}

backend::Buffer* PowerTrace::getVertexBuffer() {
    if (_isUploaded)
        return _buffer;
    // A new buffer, since frames in flight may still draw from the old one.
    const std::size_t bytes = size() * sizeof(Vec2);
    replaceHeld<backend::Buffer>(_buffer, nullptr);
    _buffer = backend::Device::getInstance()->newBuffer(bytes, backend::BufferType::VERTEX,
                                                        backend::BufferUsage::STATIC);
    if (_buffer)
        _buffer->updateData(_samples.data(), bytes);
    _isUploaded = true;
    return _buffer;
}
