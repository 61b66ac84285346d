#pragma once

#include "analyser/tables/AccessPointPanel.h"

namespace engine {
class Label;
}

/// The table of all access points heard on 2.4 and 5 GHz, the displayed band first.
class SSIDTableLayer : public AccessPointPanel {
public:
    /// Takes ACCESS_POINT_DATA.
    static SSIDTableLayer* create();
    bool init() override;

    void updateHeaderAndInfo() override;
    /// Reads the access points and sorts them into the sections. The caller holds ACCESS_POINT_DATA.
    void loadSSIDIndices();

private:
    SSIDTableLayer();

    std::vector<Column> getColumns() const;
    void close();

    void loadRows() override { loadSSIDIndices(); }
    void fillCell(SSIDTableViewCell& cell, const AccessPoint& accessPoint) const override;
    void layOutCell(SSIDTableViewCell& cell) const override;
    void layOutInOneLine(SSIDTableViewCell& cell) const;
    void layOutInTwoLines(SSIDTableViewCell& cell) const;

    static const std::array<Metrics, 4> METRICS; // by screen type

    engine::Label* _infoLabel = nullptr;
};
