#pragma once

#include "analyser/accessory/AccessoryProtocol.h"

/// The second dual-band generation, which scans for access points on its own and packs the requests for that
/// into long frames.
class AccessoryProtocolSkarvo25_v2 : public AccessoryProtocol {
public:
    AccessoryProtocolSkarvo25_v2() : AccessoryProtocol(AccessoryInfo::SECOND_DUAL_BAND) {}

    /// Marks the hardware of the partner firm.
    void setIsHalvornHardware(bool isHalvornHardware) { _isHalvornHardware = isHalvornHardware; }

    int createSSIDDataPacket(unsigned char* buffer, unsigned size, AccessoryProtocolSSIDDataSource source,
                             const std::vector<unsigned char>& channels) const override;
    int createSSIDCapturePacket(unsigned char* buffer, unsigned size) const;
    int createSSIDStreamingPacket(unsigned char* buffer, unsigned size) const;
    int createSSIDStopPacket(unsigned char* buffer, unsigned size) const;

    int createDataStopPacket(unsigned char* buffer, unsigned size) const override;
    int createDataStopSSIDPacket(unsigned char* buffer, unsigned size) const;
    int createDataStopRSSIPacket(unsigned char* buffer, unsigned size) const;

    std::string getDeviceInfoString() const override;

private:
    bool _isHalvornHardware = false;
};
