#include "analyser/scene/SweepScene.h"

#include "analyser/recording/DatabaseController.h"
#include "analyser/state/AppState.h"
#include "analyser/state/ChannelGuide.h"
#include "analyser/state/LanguageManager.h"
#include "engine/base/StringUtils.h"
#include "engine/director/Director.h"
#include "engine/scene/DrawNode.h"
#include "engine/text/Label.h"

#include <algorithm>

using engine::Color4F;
using engine::Label;
using engine::Vec2;

namespace {

template <std::size_t N>
std::vector<float> getNewestSweep(const SpectrumGroup<N>& group) {
    const auto& history = group.history;
    if (history.entries.empty())
        return {};
    const auto& levels = history.entries.back().values;
    return {levels.begin(), levels.begin() + history.getBinCount()};
}

std::vector<float> getNewestSweep(const AppState& state) {
    AppState::DataLock lock({1});
    switch (state.spectrumSettings.frequencyBand) {
    case SpectrumSettings::BAND_5GHZ:
        return getNewestSweep(state.spectrum5GHz);
    case SpectrumSettings::BAND_SUB1GHZ:
        return getNewestSweep(state.spectrumSub1GHz);
    case SpectrumSettings::BAND_6GHZ:
        return getNewestSweep(state.spectrum6GHz);
    default:
        return getNewestSweep(state.spectrum2p4GHz);
    }
}

/// Empty while there is none.
std::string getAccessoryName(const AccessoryInfo& accessory) {
    const std::string subGHzKey =
        accessory.supports900MHz ? "DEMO_HDWR_SKARVO_900MHZ" : "DEMO_HDWR_SKARVO_433MHZ";
    const std::pair<int, std::string> keys[] = {
        {2, "DEMO_HDWR_SKARVO"},
        {6, "DEMO_HDWR_SKARVO_PRO"},
        {7, "DEMO_HDWR_SKARVO_Tarsel"},
        {10, "DEMO_HDWR_SKARVO_Tarsel_V2"},
        {11, subGHzKey},
        {12, "DEMO_HDWR_SKARVO_6E"},
    };
    for (const auto& [product, key] : keys)
        if (product == accessory.productId)
            return LanguageManager::getInstance()->getStringForKey(key);
    return {};
}

} // namespace

SweepScene* SweepScene::create() {
    auto* scene = new SweepScene;
    return engine::finishCreate(scene, scene->init());
}

bool SweepScene::init() {
    constexpr float LINE_WIDTH = 1.5f;
    _plot = engine::DrawNode::create(LINE_WIDTH);
    if (!Scene::init() || !_plot)
        return false;
    addChild(_plot);
    for (Label** label : {&_accessory, &_lowEdge, &_highEdge}) {
        *label = Label::create();
        (*label)->setTTFConfig(engine::_ttfConfig(AppState::FONT_REGULAR, 14));
        addChild(*label);
    }
    _accessory->setAnchorPoint(Vec2::ANCHOR_MIDDLE_TOP);
    _lowEdge->setAnchorPoint(Vec2::ANCHOR_TOP_LEFT);
    _highEdge->setAnchorPoint(Vec2::ANCHOR_TOP_RIGHT);
    return true;
}

void SweepScene::onEnter() {
    Scene::onEnter();
    scheduleUpdate();
}

void SweepScene::onExit() {
    AppState* state = AppState::sharedInstance();
    {
        AppState::DataLock lock({1, 0, 2});
        state->saveConfig(0);
    }
    Scene::onExit();
}

void SweepScene::update(float dt) {
    Scene::update(dt);
    followClock();
    drawSweep();
}

void SweepScene::followClock() {
    constexpr std::int64_t LONGEST_RANGE = 24 * 60 * 60 * 1000; // ms, as all times
    constexpr std::int64_t MINUTE = 60 * 1000;
    AppState& state = *AppState::sharedInstance();
    MiscellaneousSettingsAndInfo& misc = state.misc;
    const std::int64_t now = AppState::getTimestamp();
    misc.dataEndTime = misc.displayEndTime = now;
    misc.dataStartTime = std::max(misc.dataStartTime.get(), now - LONGEST_RANGE);
    if (now >= _lastPruneTime + MINUTE && state.liveDatabase->isOpen()) {
        state.liveDatabase->removeEventsWithinTimeRange(0, misc.dataStartTime - MINUTE);
        _lastPruneTime = now;
    }
}

void SweepScene::drawSweep() {
    AppState& state = *AppState::sharedInstance();
    const engine::Director* director = engine::Director::getInstance();
    const Vec2 margin(20, 20);
    const Vec2 origin = director->getVisibleOrigin() + margin;
    const Vec2 size = Vec2(director->getVisibleSize().width, director->getVisibleSize().height) - margin * 2;
    const float low = state.misc.rssiLimitLow;
    const float high = state.misc.rssiLimitHigh;

    const std::vector<float> levels = getNewestSweep(state);
    std::vector<Vec2> line;
    for (std::size_t bin = 0; bin < levels.size(); ++bin) {
        const float x = static_cast<float>(bin) / static_cast<float>(levels.size());
        const float y = std::clamp((levels[bin] - low) / (high - low), 0.0f, 1.0f);
        line.emplace_back(origin.x + x * size.x, origin.y + y * size.y);
    }

    const FrequencyRange band =
        getBandRange(state.spectrumSettings.frequencyBand, state.spectrumSettings.sub1GHzBand);
    _accessory->setString(getAccessoryName(state.getAccessoryInfo()));
    _accessory->setPosition(origin.x + size.x / 2, origin.y + size.y);
    _lowEdge->setString(engine::StringUtils::format("%.0f MHz", band.low));
    _lowEdge->setPosition(origin);
    _highEdge->setString(engine::StringUtils::format("%.0f MHz", band.high));
    _highEdge->setPosition(origin.x + size.x, origin.y);

    const float lineWidth = _plot->getLineWidth();
    _plot->clear();
    _plot->setLineWidth(lineWidth);
    _plot->drawRect(origin, origin + size, Color4F::GRAY);
    if (!line.empty())
        _plot->drawPoly(line.data(), static_cast<unsigned>(line.size()), false, Color4F::YELLOW);
}
