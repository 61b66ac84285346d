/*
 * Times the decoding of one sweep for six pairs of product and band. The protocol first takes in a
 * discover reply with the calibrations, and the packets are built once, before the timing. Each
 * iteration then cuts every packet to its complete length, appends its levels to a shared buffer
 * and finally reorders the buffer by the indices that the packets gave.
 */
#include "analyser/accessory/AccessoryPackets.h"
#include "analyser/accessory/DiscoverReply.h"

#include <benchmark/benchmark.h>

#include <iterator>

// From the packets of one sweep, in the widest band of each generation, to its levels.

namespace {

using Source = AccessoryProtocolRssiDataSource;

void decodeSweep(benchmark::State& state) {
    const auto protocol = AccessoryProtocol::create(static_cast<std::uint8_t>(state.range(0)));
    const auto source = Source(state.range(1));
    const Generation& generation = protocol->getGeneration();

    DiscoverReply reply;
    reply.info.setProduct(generation.traits.productId);
    reply.info.supports900MHz = true;
    reply.info.bandCalibration.fill({0.375f, -106.0f, 16});
    reply.info.powerCalibration = {0.15625f, -40.0f, 0};
    AccessoryInfo info;
    const Packet discover = reply.encode();
    // Anything but 0 is a failure, which ends the benchmark before its loop.
    if (protocol->processDiscoverPacket(discover.data(), discover.size(), &info) != 0)
        return state.SkipWithError("the accessory was not understood");

    std::vector<Packet> packets;
    for (unsigned index = 0; index < protocol->maxRssiPacketsSequenceLength(source); ++index)
        packets.push_back(makeSpectrumPacket(generation, source, index, Packet(768, 80)));

    float levels[768];
    // One index for each packet, so a sweep may have two packets at most.
    unsigned char indices[2];
    for (auto _ : state) {
        unsigned filled = 0;
        for (std::size_t i = 0; i < packets.size(); ++i) {
            const Packet& packet = packets[i];
            unsigned count = 0;
            Source heard{};
            const int length = protocol->getCompletePacket(packet.data(), packet.size());
            // Each packet writes behind the levels of those before it and is told the room that is
            // left: after 256 levels, 512 of the 768.
            protocol->processSpectrumRssiDataPacket(packet.data(), length, levels + filled,
                                                    std::size(levels) - filled, &count, &heard, &indices[i]);
            filled += count;
        }
        protocol->reorderData(levels, filled, indices, static_cast<unsigned char>(packets.size()));
        // Keeps the compiler from dropping work whose result nobody reads.
        benchmark::DoNotOptimize(levels);
    }
    state.SetItemsProcessed(state.iterations());
    state.SetLabel(generation.name);
}
BENCHMARK(decodeSweep)
    ->ArgNames({"product", "band"})
    ->Args({2, static_cast<int>(Source::Band2p4GHz)})
    ->Args({6, static_cast<int>(Source::Band2p4GHz)})
    ->Args({7, static_cast<int>(Source::Band5GHz)})
    ->Args({10, static_cast<int>(Source::Band5GHz)})
    ->Args({11, static_cast<int>(Source::Sub1GHz)})
    ->Args({12, static_cast<int>(Source::Band6GHz)});

} // namespace

BENCHMARK_MAIN();
