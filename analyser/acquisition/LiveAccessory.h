#pragma once

#include "analyser/accessory/AccessoryPackets.h"
#include "analyser/acquisition/Connection.h"
#include "analyser/state/AccessoryInfo.h"

#include <cstdint>
#include <memory>

/// Leads the connected accessory from its discovery to its stream and keeps that going, with scans for access
/// points in between. Times are those of Connection::getTime.
class LiveAccessory {
public:
    explicit LiveAccessory(Connection& connection) : _connection(connection) {}

    /// Does one step; to be called ten times a second.
    void pass(std::int64_t now);

private:
    using Stage = Connection::Stage;

    void step(Stage stage, std::int64_t now);
    void accept(Stage from);
    void stop();
    void requestData(std::int64_t now);
    void requestScan(int tag);
    void superviseScans(std::int64_t now);
    std::int64_t getLongestWait() const;
    void pollStatus(std::int64_t now);

    /// Sends a request and waits for the answer, which can come before this returns.
    void ask(const Packet& request, int tag, Stage from, Stage to);
    /// Goes back to the stage that asks when the answer is overdue.
    void awaitAnswer(Stage from, Stage to);

    Connection& _connection;
    std::shared_ptr<const AccessoryProtocol> _protocol; // this and the next are those of the present pass
    AccessoryInfo _info;
    int _passesLeft = 0;                  // until an answer is overdue
    bool _isScanOutstanding = false;      // requested, and not stopped since
    std::int64_t _scanRepetitionTime = 0; // 0: none is due
    bool _needsSweepBeforePower = false;
};
