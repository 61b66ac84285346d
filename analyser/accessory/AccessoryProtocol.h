#pragma once

#include "analyser/accessory/Challenge.h"
#include "analyser/state/Generation.h"

#include <cmath>
#include <cstdint>
#include <memory>
#include <string>
#include <vector>

struct AccessPoint;
class AppState;

enum class AccessoryProtocolCommand {
    ChallengeVerdict,
    Power,
    SettingsEcho,
    DiscoverReply,
    Status,
    Spectrum,
    DataStopEcho,
    AccessPointReport
};
enum class AccessoryProtocolSSIDDataSource { BothBands, Band2p4GHz, Band5GHz, GivenChannels };

struct AccessoryStatus {
    float batteryLevel = NAN; // volts
};

/// The language of one accessory generation. A builder takes a buffer and its size and returns the packet's
/// length, below 1 when it cannot build it; a process operation returns 0 on success.
class AccessoryProtocol {
public:
    /// Errors of the operations that take packets apart.
    enum Error { INCOMPLETE = -1, BAD_START = -3, WRONG_COMMAND = -4, INVALID = -99 };

    virtual ~AccessoryProtocol() = default;
    AccessoryProtocol(const AccessoryProtocol&) = delete;
    AccessoryProtocol& operator=(const AccessoryProtocol&) = delete;

    /// Null for a product that nobody makes.
    static std::unique_ptr<AccessoryProtocol> create(std::uint8_t productId);
    static int createDiscoverPacket(unsigned char* buffer, unsigned size);
    /// 0, or -3 without bytes, -2 for fewer than 3, -1 for a foreign start byte.
    static int getCommandFromPacket(const unsigned char* bytes, unsigned length,
                                    AccessoryProtocolCommand* command);
    /// 0, or the error of getCommandFromPacket, or -4 when it is no discover reply.
    static int getProductIDFromDiscover(const unsigned char* bytes, unsigned length,
                                        unsigned char* productId);

    const Generation& getGeneration() const { return _generation; }
    bool useDataPoll() const { return _info.polledData; }
    bool supportSSID() const;
    bool supportRssiData() const { return true; }
    bool supportPowerData() const { return _info.supportPower; }

    /// Length of the packet at the start of bytes, or an Error.
    int getCompletePacket(const unsigned char* bytes, unsigned length) const;
    unsigned maxRssiPacketsSequenceLength(AccessoryProtocolRssiDataSource source) const;
    unsigned maxPowerPacketsSequenceLength() const { return _info.powerPacketsPerSweep; }

    int processDiscoverPacket(const unsigned char* bytes, unsigned length, AccessoryInfo* info);
    int processSettingsPacket(const unsigned char* bytes, unsigned length) const;
    /// Samples in dBm.
    int processPowerDataPacket(const unsigned char* bytes, unsigned length, float* values, unsigned capacity,
                               unsigned* count, unsigned char* sequenceIndex, bool* triggered) const;
    /// Levels in dBm.
    int processSpectrumRssiDataPacket(const unsigned char* bytes, unsigned length, float* values,
                                      unsigned capacity, unsigned* count,
                                      AccessoryProtocolRssiDataSource* source,
                                      unsigned char* sequenceIndex) const;
    /// The caller owns the new list and its records; the list may be null.
    int processSSIDDataPacket(const unsigned char* bytes, unsigned length, bool* first, bool* last,
                              std::vector<AccessPoint*>** list) const;
    int processDataStopPacket(const unsigned char* bytes, unsigned length) const;
    int processChallengeResponsePacket(const unsigned char* bytes, unsigned length, bool* accepted) const;
    int processStatusPacket(const unsigned char* bytes, unsigned length, AccessoryStatus* status) const;
    /// Puts values that were appended packet by packet into bin order: of k packets, the one with index s
    /// holds the bins s, s + k, s + 2k and so on.
    static void reorderData(float* values, unsigned count, const unsigned char* indices,
                            unsigned char indexCount);

    unsigned getMaxSettingPacketSize() const { return LONGEST_REQUEST; }
    int createSettingsPacket(unsigned char* buffer, unsigned size, AppState* state) const;
    unsigned getMaxPowerPacketSize() const { return LONGEST_REQUEST; }
    int createPowerDataPacket(unsigned char* buffer, unsigned size) const;
    unsigned getMaxSpectrumRssiPacketSize() const { return LONGEST_REQUEST; }
    int createSpectrumRssiDataPacket(unsigned char* buffer, unsigned size) const;
    unsigned getMaxSSIDPacketSize() const { return LONGEST_REQUEST; }
    virtual int createSSIDDataPacket(unsigned char* buffer, unsigned size,
                                     AccessoryProtocolSSIDDataSource source,
                                     const std::vector<unsigned char>& channels) const;
    unsigned getMaxDataPacketStopSize() const { return LONGEST_REQUEST; }
    virtual int createDataStopPacket(unsigned char* buffer, unsigned size) const;
    unsigned getMaxChallengeResponsePacketSize() const { return LONGEST_REQUEST; }
    int createChallengeResponsePacket(unsigned char* buffer, unsigned size) const;
    unsigned getMaxStatusPacketSize() const { return LONGEST_REQUEST; }
    int createStatusPacket(unsigned char* buffer, unsigned size) const;

    /// For the hardware information alert.
    virtual std::string getDeviceInfoString() const;

protected:
    /// Of a product that somebody makes.
    explicit AccessoryProtocol(std::uint8_t productId);

    /// Start byte, length, command and content; -1 when the buffer cannot take them.
    static int createRequest(unsigned char* buffer, unsigned size, AccessoryProtocolCommand command,
                             const std::vector<std::uint8_t>& content = {});

private:
    static constexpr unsigned LONGEST_REQUEST = 255; // a request says its length in one byte

    /// 0 for a complete packet of that command, else an Error.
    int check(AccessoryProtocolCommand expected, const unsigned char* bytes, unsigned length) const;
    AccessoryProtocolRssiDataSource getSource(const unsigned char* packet) const;
    /// From its first three bytes, or what there is of it; 0 when no packet begins so.
    unsigned getPacketLength(const unsigned char* bytes, unsigned length) const;

    const Generation& _generation;
    AccessoryInfo _info; // of the last discover reply
    Challenge _challenge{};
};
