// Feeds damaged streams to the codec of navigation tiles, and packs again what can be unpacked:
//
//   build/fuzz/TileFuzzer -max_total_time=600

#include "engine/navmesh/FastLZCompressor.h"

#include <cstdint>
#include <cstdlib>
#include <vector>

namespace {

using Bytes = std::vector<unsigned char>;

/// Empty when it fails.
Bytes convert(decltype(&engine::FastLZCompressor::compress) direction, const Bytes& input, std::size_t room) {
    engine::FastLZCompressor compressor;
    Bytes output(room);
    int size = 0;
    (compressor.*direction)(input.data(), static_cast<int>(input.size()), output.data(),
                            static_cast<int>(room), &size);
    output.resize(size);
    return output;
}

} // namespace

extern "C" int LLVMFuzzerTestOneInput(const std::uint8_t* data, std::size_t size) {
    using engine::FastLZCompressor;
    constexpr std::size_t ROOM = 80'000;
    const Bytes plain = convert(&FastLZCompressor::decompress, {data, data + size}, ROOM);
    const Bytes packed = convert(&FastLZCompressor::compress, plain, plain.size() * 2);
    if (convert(&FastLZCompressor::decompress, packed, plain.size()) != plain)
        std::abort();
    return 0;
}
