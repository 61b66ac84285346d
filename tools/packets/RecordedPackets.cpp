// Makes the packets that the demo plays, one folder for each accessory model: what it answers, and some
// minutes of what it measures.

#include "analyser/accessory/AccessoryPackets.h"
#include "analyser/accessory/DiscoverReply.h"
#include "tools/packets/Air.h"
#include "tools/packets/Networks.h"
#include "tools/packets/PowerTrace.h"

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <fstream>
#include <string>

namespace {

using enum AccessoryInfo::Product;
using Settings = SpectrumSettings;

// Encodes the levels in recordSpectrum and is also what describe() announces for the bands, so
// both must use this one constant. With a multiplier of 0.375 and an offset of -106, codes 0 to
// 255 span -106 to -10.375 dBm.
constexpr AccessoryInfo::Calibration BAND_CALIBRATION{0.375f, -106.0f, 16};
// The same pairing for recordPower: codes 0 to 255 span -40 to about -0.16 dBm, which leaves the
// noise floor of tracePower, -38.8 dBm, near code 8.
constexpr AccessoryInfo::Calibration POWER_CALIBRATION{0.15625f, -40.0f, 0};

void append(Packet& file, const Packet& packet) {
    file.insert(file.end(), packet.begin(), packet.end());
}

// Rounds to the nearest code, so -64 dBm in a band gives 42 / 0.375 = 112. The clamp must come
// before the cast: a level below the offset would otherwise wrap round to a high code instead of
// ending at 0.
std::uint8_t encode(float level, const AccessoryInfo::Calibration& calibration) {
    const long code = std::lround((level - calibration.offset) / calibration.multiplier);
    return static_cast<std::uint8_t>(std::clamp(code, 0l, 255l));
}

/// Every packetCount-th of the values, for packets that share a sweep.
Packet encodeShare(const std::vector<float>& levels, const AccessoryInfo::Calibration& calibration,
                   unsigned first, unsigned packetCount) {
    Packet codes;
    // Packet 1 of 3 takes the values 1, 4, 7 and so on. If the count doesn't divide evenly, the
    // first packets are one value longer. packetCount must not be 0, or the loop would not
    // advance.
    for (std::size_t i = first; i < levels.size(); i += packetCount)
        codes.push_back(encode(levels[i], calibration));
    return codes;
}

// What is on the air

Air getWifi(AccessPointBand band) {
    Air air;
    for (const auto& [accessPoint, load] : getNetworks()) {
        // An exact comparison, not a test of a bit: an access point with further PHY flags beside
        // PHY_B counts as OFDM.
        const bool isDsss = accessPoint.phyFlags == AccessPoint::PHY_B;
        const float level = accessPoint.rssi - 5; // a bin holds only a part of the power
        float centre = 0, width = 0;
        // The band is compared first, so the geometry is computed just for matching networks.
        // Where it fails, the network is left out, and centre and width are not used.
        if (accessPoint.band == band && accessPoint.getChannelGeometry(&centre, &width))
            air.transmitters.push_back(
                {isDsss ? Transmitter::DSSS : Transmitter::OFDM, centre, width, level, load});
    }
    return air;
}

Air getAir2p4GHz(Signal signal) {
    constexpr FrequencyRange BAND{2402, 2481};
    switch (signal) {
    case Signal::Wifi: {
        Air air = getWifi(AccessPointBand::Band2p4GHz);
        air.hoppers = {{BAND, 1.0f, -64, 3}, {BAND, 1.0f, -78, 2}}; // headsets
        // Somebody heats a meal.
        air.transmitters.push_back({Transmitter::CARRIER, 2451, 30, -69, 0.4f, 0.01f, 150, 195});
        // Narrower and 11 dB stronger than the carrier above, and within its span. The values
        // after the level are the same in both and should be changed together.
        air.transmitters.push_back({Transmitter::CARRIER, 2458, 13, -58, 0.4f, 0.01f, 150, 195});
        return air;
    }
    case Signal::Dect:
        return {{}, {{BAND, 0.9f, -47, 9}, {BAND, 0.9f, -58, 9}}}; // a telephone and its base
    case Signal::Dsss:
        return {{{Transmitter::DSSS, 2437, 22, -44, 0.8f, 0.03f}, {Transmitter::DSSS, 2467, 22, -71, 0.4f}},
                {}};
    case Signal::None:
        break;
    }
    // Reached for Signal::None: air without transmitters or hoppers, from which the idle
    // recordings are made.
    return {};
}

Air getAir6GHz() {
    // Three access points of the office, and one next door.
    return {{{Transmitter::OFDM, 5985, 80, -57, 0.25f},
             {Transmitter::OFDM, 6185, 160, -66, 0.15f},
             {Transmitter::OFDM, 6625, 80, -73, 0.12f},
             {Transmitter::OFDM, 6875, 20, -81, 0.10f}},
            {}};
}

Air getAirSub1GHz(Settings::DisplaySub1GHzBand region) {
    constexpr auto CARRIER = Transmitter::CARRIER;
    // Each case lists the fixed transmitters first, with centre and width in MHz, and then the
    // hoppers, which have a frequency range instead. An empty second list means that nothing hops.
    switch (region) {
    case Settings::REGION_USA: // meters that hop, sensors, a wireless speaker
        return {{{CARRIER, 908.4f, 0.1f, -69, 0.08f}, {CARRIER, 914.2f, 0.3f, -58, 0.96f, 1.0f}},
                {{{902.2f, 927.8f}, 0.4f, -66, 4}, {{902.3f, 914.9f}, 0.2f, -79, 3}}};
    case Settings::REGION_CHINA: // a cell of the mobile network, sensors
        return {{{Transmitter::OFDM, 763, 10, -71, 0.9f, 0.05f},
                 {Transmitter::DSSS, 780, 2, -63, 0.15f},
                 {Transmitter::DSSS, 784, 2, -74, 0.10f}},
                {}};
    case Settings::REGION_EUROPE: // headphones, tag readers, home automation, heat meters
        return {{{CARRIER, 863.5f, 0.15f, -61, 0.96f, 1.0f},
                 {CARRIER, 865.7f, 0.2f, -67, 0.35f, 0.05f},
                 {CARRIER, 866.3f, 0.2f, -64, 0.35f, 0.05f},
                 {CARRIER, 868.42f, 0.08f, -70, 0.08f},
                 {CARRIER, 868.95f, 0.1f, -75, 0.10f}},
                {{{868.0f, 868.6f}, 0.2f, -78, 1}}};
    case Settings::REGION_JAPAN: // tag readers, power meters
        return {{{CARRIER, 916.8f, 0.2f, -62, 0.40f, 0.05f},
                 {CARRIER, 918.0f, 0.2f, -66, 0.30f, 0.05f},
                 {CARRIER, 920.4f, 0.2f, -69, 0.30f, 0.05f}},
                {{{922.4f, 928.0f}, 0.4f, -73, 4}}};
    case Settings::REGION_KOREA: // tag readers that hop, sensors
        return {{{CARRIER, 923.1f, 0.13f, -72, 0.10f}},
                {{{917.2f, 920.4f}, 0.2f, -62, 4}, {{921.8f, 923.4f}, 0.2f, -80, 2}}};
    case Settings::REGION_SINGAPORE: // tag readers, mobile telephones, sensors
        return {{{CARRIER, 867.1f, 0.3f, -65, 0.35f, 0.05f}, {CARRIER, 923.2f, 0.3f, -70, 0.12f}},
                {{{890, 915}, 0.3f, -71, 7}}};
    case Settings::REGION_315MHZ: // remote controls, alarm sensors
        return {{{CARRIER, 315.0f, 0.3f, -50, 0.30f, 0.06f, 5, 19},
                 {CARRIER, 315.0f, 0.3f, -57, 0.30f, 0.06f, 60, 68},
                 {CARRIER, 315.0f, 0.3f, -63, 0.30f, 0.06f, 130, 138},
                 {CARRIER, 303.9f, 0.3f, -67, 0.25f, 0.06f, 80, 95},
                 {CARRIER, 318.0f, 0.2f, -76, 0.15f},
                 {CARRIER, 345.0f, 0.2f, -70, 0.15f}},
                {}};
    case Settings::REGION_433MHZ: // trunked radio, weather stations, hand radios
        return {{{CARRIER, 391.2f, 0.1f, -68, 0.96f, 1.0f},
                 {CARRIER, 392.7f, 0.1f, -75, 0.96f, 1.0f},
                 {CARRIER, 394.1f, 0.1f, -72, 0.96f, 1.0f},
                 {CARRIER, 433.92f, 0.4f, -56, 0.15f, 0.05f},
                 {CARRIER, 434.4f, 0.2f, -71, 0.08f},
                 {CARRIER, 446.1f, 0.1f, -60, 0.9f, 1.0f, 60, 85},
                 {CARRIER, 446.1f, 0.1f, -74, 0.9f, 1.0f, 90, 104}},
                {}};
    }
    return {};
}

// Files

/// When something that comes every so many seconds happens before all repeats.
std::vector<float> getTimes(float period) {
    // Rounds to whole periods: 10 s at a period of 4 s would give three times, 0, 4 and 8. The
    // period must be above zero; one of more than twice DURATION gives no times, hence an empty
    // file.
    std::vector<float> times(static_cast<std::size_t>(std::lround(DURATION / period)));
    for (std::size_t i = 0; i < times.size(); ++i)
        times[i] = period * static_cast<float>(i);
    return times;
}

/// One model of an accessory and the folder with what it sends.
class Recorder {
public:
    // The result of find() is dereferenced at once, so productId must be one that it knows.
    // Constructing a Recorder already writes two files, which the record methods then add to under
    // the same prefix.
    Recorder(std::string prefix, const AccessoryInfo& info)
        : _prefix(std::move(prefix)), _generation(*Generation::find(info.productId)), _info(info) {
        // The prefix ends in the beginning of a file name, not in a folder: "out/Skarvo/Skarvo_"
        // creates "out/Skarvo". This must precede the writes, as an ofstream creates no folders.
        std::filesystem::create_directories(std::filesystem::path(_prefix).parent_path());
        write("discover", DiscoverReply{.info = _info}.encode());
        write("settings", makeSettingsEcho());
    }

    void recordSpectrum(const char* name, Settings::DisplayFrequencyBand displayed, const Air& air,
                        Settings::DisplaySub1GHzBand region = {}) const {
        const Band& band = getBand(displayed);
        const unsigned packets = _info.packetsPerSweep[band.index];
        // A sweep is spread over several packets, so a full one takes the period of the table
        // times their number. Receiver and getTimes must get this same value.
        const float period = _info.sweepPeriod[band.index] * static_cast<float>(packets);
        Receiver receiver(getBandRange(displayed, region), _info.binsPerSweep[band.index], period);
        Packet file;
        for (const float time : getTimes(period)) {
            const std::vector<float> levels = receiver.sweep(air, time);
            // The packets of a sweep interleave its bins: all are cut from the same levels, and
            // the index selects the share.
            for (unsigned index = 0; index < packets; ++index)
                append(file, makeSpectrumPacket(_generation, band.source, index,
                                                encodeShare(levels, BAND_CALIBRATION, index, packets)));
        }
        write(name, file);
    }

    void recordPower(const char* name, Signal signal, float before, float length) const {
        const unsigned packets = _info.powerPacketsPerSweep;
        // Default seed, so that repeated runs with the same library draw the same numbers. It
        // lives outside the loop because successive traces would otherwise be identical.
        std::mt19937 random;
        Packet file;
        // Time merely counts how many traces fit into DURATION; tracePower doesn't receive it.
        // Interval and packet count must be above zero for the loop to end.
        for (float time = 0; time < DURATION;
             time += _info.powerPacketInterval * static_cast<float>(packets)) {
            const std::vector<float> samples =
                tracePower(signal, _info.powerPointsPerSweep, before, length, random);
            for (unsigned index = 0; index < packets; ++index)
                append(file, makePowerPacket(_generation, signal != Signal::None, index,
                                             encodeShare(samples, POWER_CALIBRATION, index, packets)));
        }
        write(name, file);
    }

    /// Weak access points are missed now and then.
    void recordAccessPoints() const {
        std::mt19937 random;
        std::normal_distribution<float> fading(0.0f, 1.0f);
        // Drawn anew for each network and report: above -76 dBm it is always heard, below -92
        // never, and at -84 about half the time.
        std::uniform_real_distribution<float> sensitivity(-92.0f, -76.0f);
        Packet file;
        for (const float time : getTimes(_info.ssidReportInterval)) {
            std::vector<AccessPoint> heard;
            for (const Network& network : getNetworks()) {
                // A copy, so that drift and fading start from the listed strength in each report
                // instead of adding up.
                AccessPoint accessPoint = network.accessPoint;
                accessPoint.rssi += 2 * wander(time, accessPoint.bssid[4]) + fading(random);
                // The threshold is drawn before the band is looked at, so the sequence of random
                // numbers doesn't depend on whether the model supports 5 GHz.
                if (accessPoint.rssi > sensitivity(random) &&
                    (_info.supports5GHz || accessPoint.band == AccessPointBand::Band2p4GHz))
                    heard.push_back(accessPoint);
            }
            // Pointers are taken only once heard is complete, since a push_back that reallocates
            // would leave earlier ones dangling.
            std::vector<AccessPoint*> report;
            for (AccessPoint& accessPoint : heard)
                report.push_back(&accessPoint);
            append(file, makeAccessPointReport(false, false, report));
        }
        write("ssid", file);
    }

private:
    // Replaces an existing file. A failed open or write shows at the latest in flush(), and then
    // the whole program ends with status 1; files written before stay.
    void write(const char* name, const Packet& file) const {
        const std::string path = _prefix + name + ".bin";
        std::ofstream stream(path, std::ios::binary);
        stream.write(reinterpret_cast<const char*>(file.data()), static_cast<std::streamsize>(file.size()));
        if (!stream.flush()) {
            std::fprintf(stderr, "%s cannot be written\n", path.c_str());
            std::exit(1);
        }
    }

    const std::string _prefix;
    // Merely refers to the entry that find() returned, whereas _info is a copy, so callers may
    // pass a temporary.
    const Generation& _generation;
    const AccessoryInfo _info;
};

AccessoryInfo describe(AccessoryInfo::Product product) {
    AccessoryInfo info;
    info.setProduct(product);
    info.version = 2;
    info.fpgaProtocol = 1;
    info.fpgaVersion = 7;
    std::snprintf(info.siliconId.data(), info.siliconId.size(), "DEMO%02d0017A4C", product);
    // All four bands get the same calibration, even those a model lacks, because recordSpectrum
    // encodes without regard to the band.
    for (const auto band : {AccessoryInfo::INDEX_SUB1GHZ, AccessoryInfo::INDEX_2P4GHZ,
                            AccessoryInfo::INDEX_5GHZ, AccessoryInfo::INDEX_6GHZ})
        info.setBandCalibration(band, BAND_CALIBRATION);
    info.setPowerCalibration(POWER_CALIBRATION);
    // Steps of 4, from 0 to 28.
    for (int step = 0; step < 8; ++step)
        info.attenuatorTable.push_back(static_cast<float>(4 * step));
    return info;
}

void recordPowerMeter(const std::string& prefix, AccessoryInfo::Product product, float before, float length) {
    const Recorder recorder(prefix, describe(product));
    recorder.recordAccessPoints();
    // The first entry names std::tuple because the type of the list is deduced from it; the braces
    // that follow only convert to it.
    for (const auto& [signal, spectrum, power] : {std::tuple{Signal::Wifi, "spectrumWifi", "powerWifi"},
                                                  {Signal::Dect, "spectrumDect", "powerDect"},
                                                  {Signal::Dsss, "spectrumDsss", "powerDsss"},
                                                  {Signal::None, "spectrumNone", "powerNone"}}) {
        recorder.recordSpectrum(spectrum, Settings::BAND_2P4GHZ, getAir2p4GHz(signal));
        recorder.recordPower(power, signal, before, length);
    }
}

// Returns the recorder so that recordTriBand can add its 6 GHz files under the same prefix without
// constructing a second one, which would write the discover and settings files again.
Recorder recordWifiBands(const std::string& prefix, AccessoryInfo::Product product) {
    Recorder recorder(prefix, describe(product));
    recorder.recordAccessPoints();
    recorder.recordSpectrum("spectrumWifi", Settings::BAND_2P4GHZ, getAir2p4GHz(Signal::Wifi));
    recorder.recordSpectrum("spectrumNone", Settings::BAND_2P4GHZ, getAir2p4GHz(Signal::None));
    recorder.recordSpectrum("spectrum5GHzWifi", Settings::BAND_5GHZ, getWifi(AccessPointBand::Band5GHz));
    recorder.recordSpectrum("spectrum5GHzNone", Settings::BAND_5GHZ, {});
    return recorder;
}

void recordTriBand(const std::string& prefix, AccessoryInfo::Product product) {
    const Recorder recorder = recordWifiBands(prefix, product);
    recorder.recordSpectrum("spectrum6EWifi", Settings::BAND_6GHZ, getAir6GHz());
    recorder.recordSpectrum("spectrum6ENone", Settings::BAND_6GHZ, {});
}

void recordSub1GHz(const std::string& prefix, bool is900MHz) {
    AccessoryInfo info = describe(SUB_GHZ);
    // Set before the Recorder is made, as it copies the info and encodes the discover reply in its
    // constructor.
    info.supports900MHz = is900MHz;
    info.supports315MHz = info.supports433MHz = !is900MHz;
    const Recorder recorder(prefix, info);
    constexpr std::tuple<const char*, Settings::DisplaySub1GHzBand, bool> REGIONS[] = {
        {"spectrumUSA", Settings::REGION_USA, true},
        {"spectrumChina", Settings::REGION_CHINA, true},
        {"spectrumEurope", Settings::REGION_EUROPE, true},
        {"spectrumJapan", Settings::REGION_JAPAN, true},
        {"spectrumKorea", Settings::REGION_KOREA, true},
        {"spectrumSingapore", Settings::REGION_SINGAPORE, true},
        {"spectrum315MHz", Settings::REGION_315MHZ, false},
        {"spectrum433MHz", Settings::REGION_433MHZ, false}};
    for (const auto& [name, region, needs900MHz] : REGIONS) {
        // The two variants share no region: six files for 900 MHz, two for the other.
        if (needs900MHz == is900MHz)
            recorder.recordSpectrum(name, Settings::BAND_SUB1GHZ, getAirSub1GHz(region), region);
    }
}

} // namespace

int main(int argc, char** argv) {
    if (argc != 2) {
        std::fprintf(stderr, "usage: %s FOLDER\n", argv[0]);
        return 1;
    }
    const std::string folder = std::string(argv[1]) + "/";
    // The screens that the demo begins with, and where on them the trigger lies.
    recordPowerMeter(folder + "Skarvo/Skarvo_", FIRST_GENERATION, 4.0f, 40.0f);
    // The trace runs from -14.8 to 85.2 µs. A Wi-Fi frame of 40 µs has its acknowledgement from 50
    // to 78, so both fit; the first generation's trace ends at 36.
    recordPowerMeter(folder + "Skarvo2/Skarvo2_", SECOND_GENERATION, 14.8f, 100.0f);
    recordWifiBands(folder + "SkarvoTarsel/SkarvoTarsel_", FIRST_DUAL_BAND);
    recordWifiBands(folder + "SkarvoDuvex/SkarvoDuvex_", SECOND_DUAL_BAND);
    // Both variants use the same file names, so they need separate folders to keep one from
    // overwriting the other.
    recordSub1GHz(folder + "SkarvoS1G/Vanta/SkarvoS1G_", true);
    recordSub1GHz(folder + "SkarvoS1G/Quendo/SkarvoS1G_", false);
    recordTriBand(folder + "Skarvo6E/Skarvo6E_", TRI_BAND);
    return 0;
}
