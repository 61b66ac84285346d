#pragma once

#include "analyser/accessory/AccessoryCommunication.h"
#include "analyser/accessory/AccessoryProtocol.h"
#include "analyser/accessory/TornquilAccessoryDevice.h"
#include "analyser/state/AppState.h"
#include "tests/support/SimulatedAccessory.h"

#include <gtest/gtest.h>

#include <chrono>
#include <condition_variable>
#include <cstdlib>
#include <deque>
#include <functional>
#include <mutex>
#include <string>
#include <utility>

/// Leads every accessory from its discovery to its first sweep, and notes how far it came.
class Host {
    using Command = AccessoryProtocolCommand;
    using Device = TornquilAccessoryDevice;
    using Link = AccessoryCommunication;

public:
    explicit Host(std::unique_ptr<TornquilAccessoryDeviceManager> devices) : link(std::move(devices)) {
        link.setCallbacks({
            .shouldConnectToDevice = [](Link*, Device*) { return true; },
            .connectionSuccess =
                [this](Link*, Device*) {
                    _received.clear();
                    _protocol.reset();
                    _isStreaming = false;
                    request(AccessoryProtocol::createDiscoverPacket);
                },
            .connectionFailed = [this](Link*, Device*, int) { note("failed"); },
            .connectionEnded = [this](Link*, Device*, int) { note("ended"); },
            .processDataFromConnection =
                [this](Link*, Device*, unsigned char* bytes, unsigned length) {
                    receive({bytes, bytes + length});
                },
            .dataSent = [](Link*, Device*, int, int error) { EXPECT_EQ(error, 0); },
        });
        link.startDeviceSearch();
    }

    std::string waitForNote() {
        std::unique_lock lock(_mutex);
        if (!_noted.wait_for(lock, std::chrono::minutes(1), [this] { return !_notes.empty(); }))
            return "nothing";
        std::string first = _notes.front();
        _notes.pop_front();
        return first;
    }

private:
    void note(const char* text) {
        const std::scoped_lock lock(_mutex);
        _notes.emplace_back(text);
        _noted.notify_one();
    }

    void request(const std::function<int(unsigned char*, unsigned)>& build) {
        constexpr unsigned SIZE = 255;
        auto* packet = static_cast<unsigned char*>(std::malloc(SIZE));
        const int length = build(packet, SIZE);
        EXPECT_TRUE(link.addDataToSendQueue(packet, static_cast<unsigned>(length), 1, true));
    }
    void request(int (AccessoryProtocol::*build)(unsigned char*, unsigned) const) {
        request(
            [=, this](unsigned char* packet, unsigned size) { return (*_protocol.*build)(packet, size); });
    }

    void receive(const Packet& bytes) {
        _received.insert(_received.end(), bytes.begin(), bytes.end());
        std::uint8_t product = 0;
        if (!_protocol &&
            AccessoryProtocol::getProductIDFromDiscover(bytes.data(), bytes.size(), &product) == 0)
            _protocol = AccessoryProtocol::create(product);
        ASSERT_TRUE(_protocol);
        for (;;) {
            const int length = _protocol->getCompletePacket(_received.data(), _received.size());
            if (length < 1)
                return;
            answer({_received.begin(), _received.begin() + length});
            _received.erase(_received.begin(), _received.begin() + length);
        }
    }

    void answer(const Packet& packet) {
        switch (Command(packet[1] >> 5)) {
        case Command::DiscoverReply: {
            AccessoryInfo info;
            ASSERT_EQ(_protocol->processDiscoverPacket(packet.data(), packet.size(), &info), 0);
            if (info.challengeRequired)
                request(&AccessoryProtocol::createChallengeResponsePacket);
            else
                sendSettings();
            break;
        }
        case Command::ChallengeVerdict: {
            bool accepted = false;
            EXPECT_EQ(_protocol->processChallengeResponsePacket(packet.data(), packet.size(), &accepted), 0);
            EXPECT_TRUE(accepted);
            sendSettings();
            break;
        }
        case Command::SettingsEcho:
            request(&AccessoryProtocol::createSpectrumRssiDataPacket);
            break;
        case Command::Spectrum:
            if (packet.size() > 4 && !std::exchange(_isStreaming, true))
                note("streams");
            break;
        default:
            ADD_FAILURE() << "an answer that nobody asked for";
        }
    }

    void sendSettings() {
        request([this](unsigned char* packet, unsigned size) {
            return _protocol->createSettingsPacket(packet, size, AppState::sharedInstance());
        });
    }

    std::mutex _mutex;
    std::condition_variable _noted;
    std::deque<std::string> _notes;
    Packet _received;
    std::unique_ptr<AccessoryProtocol> _protocol;
    bool _isStreaming = false;

public:
    Link link; // its thread ends first
};
