#pragma once

#include "analyser/acquisition/MeasurementLog.h"
#include "analyser/acquisition/PacketSequence.h"
#include "analyser/state/AccessoryInfo.h"

#include <cstdint>
#include <memory>
#include <vector>

class AccessoryProtocol;
class Connection;
class TornquilAccessoryDevice;

/// Takes in what an accessory sends: cuts the bytes into packets, moves the connection on with the answers
/// among them, records and logs what was measured. One thread at a time may use it.
class PacketIntake {
public:
    explicit PacketIntake(Connection& connection) : _connection(connection) {}

    /// The device is null for a simulated accessory.
    void process(TornquilAccessoryDevice* device, const unsigned char* bytes, unsigned length);
    /// Forgets what is not complete yet.
    void reset();
    void endDataLogging() { _log.endDataLogging(); }

private:
    /// As MiscellaneousSettingsAndInfo::acquisitionStatus has it.
    enum TriggerStatus { TRIGGERED, NO_TRIGGER_FOR_10S, NO_TRIGGER_FOR_2S };

    void clearSequences();

    // These two return how many bytes are done with; 0 when more must come first
    unsigned takePacket(TornquilAccessoryDevice* device, const unsigned char* bytes, unsigned length);
    unsigned takeDiscoverReply(TornquilAccessoryDevice* device, const unsigned char* bytes, unsigned length);

    void takeChallengeVerdict(const unsigned char* packet, unsigned length);
    void takeSettingsEcho();
    void takeStatus(const unsigned char* packet, unsigned length);
    void takeAccessPoints(const unsigned char* packet, unsigned length);
    void takeSweep(const unsigned char* packet, unsigned length);
    void takePower(const unsigned char* packet, unsigned length);
    void noteTrigger(bool isTriggered);
    void addTriggeredSamples(const std::vector<float>& block);
    void addRollingSamples(const std::vector<float>& block);
    std::vector<float> decimate(const std::vector<float>& block);
    float getSecondsPerSample() const;
    /// The user wanted one measurement and has it.
    void endSingle();

    Connection& _connection;
    std::shared_ptr<AccessoryProtocol> _protocol; // not changed any more once the connection has it
    AccessoryInfo _info;
    std::vector<unsigned char> _received; // and not yet taken
    PacketSequence _sweep;
    PacketSequence _powerBlock;
    int _samplesToSkip = 0;            // of those that roll
    std::int64_t _lastTriggerTime = 0; // as Connection::getTime has it
    MeasurementLog _log;
};
