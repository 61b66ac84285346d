#pragma once

#include "engine/base/Data.h"

#include <cstdint>
#include <string>

class Connection;
class PacketIntake;

/// Simulates the accessory that the user has chosen, by playing its recorded packets at its pace. Times are
/// those of Connection::getTime.
class DemoAccessory {
public:
    DemoAccessory(Connection& connection, PacketIntake& intake) : _connection(connection), _intake(intake) {}

    /// Does one step; to be called twenty times a second.
    void pass(std::int64_t now);

private:
    /// Packets that are played over and over.
    struct Recording {
        engine::Data packets;
        std::int64_t position = 0;
        std::int64_t lastTime = 0; // when a packet was due
    };

    void accept();
    void stream(std::int64_t now);
    void playAnswer(const std::string& name);
    /// Plays the next packet when the interval in seconds has passed.
    void play(Recording& recording, const std::string& name, float interval, std::int64_t now);

    Connection& _connection;
    PacketIntake& _intake;
    Recording _sweeps;
    Recording _powerBlocks;
    Recording _accessPoints;
    std::int64_t _streamTime = 0; // when it began; 0: it has not
};
