#pragma once

#include "analyser/popovers/AlertViewDelegate.h"
#include "analyser/state/Histories.h"
#include "analyser/tables/AccessPointPanel.h"

/// The table that grades the channels of the displayed band's access points. In edit mode a tap moves one
/// into or out of the optimisation list, whose members are advised of a better channel.
class SSIDUtilizationTableLayer : public AccessPointPanel, public AlertViewDelegate {
public:
    /// Takes ACCESS_POINT_DATA.
    static SSIDUtilizationTableLayer* create();
    bool init() override;
    void onExit() override;

    /// Access points are neither loaded, graded nor aged meanwhile, so that the rows hold still.
    static void setEditMode(bool editing);
    static bool getEditMode();

    void reloadData() override;
    /// Reads the access points and sorts them into the sections. The caller holds ACCESS_POINT_DATA.
    void loadSSIDIndexVectors();
    /// As of the last reload.
    bool isAccessPointInOptimizedList(const AccessPoint* accessPoint) const;
    /// Shows the turning wheels while the band has too few sweeps for a grade.
    void checkAndShowGradingPopover();

    void tableCellTouched(engine::extension::TableView* table,
                          engine::extension::TableViewCell* cell) override;
    void alertViewLayerDidDismiss(AlertViewLayer* alert, int index) override;

private:
    SSIDUtilizationTableLayer();

    void addTitle(float y);
    void addGradingIndicator(float y);
    std::vector<Column> getColumns() const;
    void toggleEditMode();
    void close();
    bool applyPendingChange();

    void loadRows() override { loadSSIDIndexVectors(); }
    void fillCell(SSIDTableViewCell& cell, const AccessPoint& accessPoint) const override;
    void layOutCell(SSIDTableViewCell& cell) const override;
    engine::Color4B getRowColor() const override;

    static const std::array<Metrics, 4> METRICS; // by screen type

    WifiChannelStatistics _statistics; // copied with the access points, for its selection

    // The change that the open alert asks about
    WifiChannelStatistics::Bssid _pendingBssid{};
    bool _pendingAdd = false;

    std::vector<engine::Node*> _gradingIndicator; // children
};
