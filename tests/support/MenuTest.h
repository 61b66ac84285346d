#pragma once

#include "analyser/popovers/AlertViewLayer.h"
#include "analyser/popovers/LabelInputMenu.h"
#include "analyser/popovers/MenuController.h"
#include "analyser/popovers/PickerViewMenu.h"
#include "analyser/state/Bytes.h"
#include "engine/director/Scheduler.h"
#include "engine/text/Label.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/Text.h"
#include "tests/support/RunningProgram.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>
#include <fstream>
#include <optional>
#include <string>
#include <vector>

/// Works the menus of the running program as a user does, in English, with touches sent through the view.
class MenuTest : public testing::Test {
protected:
    using Texts = std::vector<std::string>;

    /// Places in a settings packet.
    enum SettingsField {
        SENT_SPECTRUM_MODE = 3,
        SENT_BAND,
        SENT_REGION,
        SENT_ATTENUATOR,
        SENT_AUTO = 16,
        SENT_ANALOG,
        SENT_RISING,
        SENT_DIGITAL_TYPE,
        SENT_SOURCE_A,
        SENT_SOURCE_A_RISING,
        SENT_SOURCE_B,
        SENT_SOURCE_B_RISING,
        SENT_LEVEL,
        SENT_DELAY = 28,
        SENT_HOLDOFF = 32
    };

    void SetUp() override {
        program.emplace();
        ASSERT_TRUE(program->waitUntilStreaming());
    }

    static MenuLayer* top() { return MenuController::getInstance()->getTopMenu(); }

    /// Lets a popover fade out, and the one below it in, without drawing the frames in between.
    void settle() {
        for (int i = 0; i < 4; ++i)
            engine::Director::getInstance()->getScheduler()->update(0.6f);
        program->frame();
    }

    /// In place of whatever is open.
    void open(MenuController::Menu menu) {
        MenuController::getInstance()->hideAllMenus(false);
        settle();
        MenuController::getInstance()->showMenuOverBox(menu, engine::Rect(440, 0, 80, 75));
        settle();
    }

    void tapBeside() {
        engine::touches::click(engine::Vec2(5, 300));
        settle();
    }

    /// The rows of the top menu, such as "VIEW: | plain | [selected] | (disabled) | ~50~" with a slider last.
    Texts rows() const {
        Texts texts;
        for (const engine::Node* row : top()->getLayouts()) {
            std::string& text = texts.emplace_back();
            for (engine::Node* widget : row->getChildren())
                text += (text.empty() ? "" : " | ") + describe(widget);
        }
        return texts;
    }

    /// The first row that begins so.
    std::string row(const std::string& beginning) const {
        const Texts texts = rows();
        const std::size_t index = findRow(beginning);
        return index < texts.size() ? texts[index] : "";
    }

    /// The button in front with that title, of the alert or else of the top menu.
    void press(const std::string& title) {
        AlertViewLayer* alert = program->find<AlertViewLayer>();
        click(program->findButton(title, alert ? static_cast<engine::Node*>(alert) : top()), title);
    }

    /// The button with that title in the row that begins so; its last button, without a title.
    void press(const std::string& beginning, const std::string& title) { press(findRow(beginning), title); }
    void press(std::size_t row, const std::string& title) {
        ASSERT_LT(row, top()->getLayouts().size()) << title;
        engine::Node* layout = top()->getLayouts().at(row);
        click(title.empty() ? program->find<engine::ui::Button>(layout) : program->findButton(title, layout),
              title);
    }

    void slide(const std::string& beginning, int percent) {
        ASSERT_LT(findRow(beginning), top()->getLayouts().size()) << beginning;
        auto* slider = program->find<engine::ui::Slider>(top()->getLayouts().at(findRow(beginning)));
        const engine::Size size = slider->getContentSize();
        const float x = size.width * (static_cast<float>(percent) + 0.4f) / 100;
        engine::touches::drag(engine::touches::centerOf(slider),
                              slider->convertToWorldSpace(engine::Vec2(x, size.height / 2)));
        settle();
    }

    // The picker on top

    Texts wheel(unsigned column = 0) const {
        Texts texts;
        for (const engine::ui::Text* text :
             program->findAll<engine::ui::Text>(program->findAll<engine::ui::ListView>(top()).at(column)))
            texts.push_back(text->getString());
        return texts;
    }

    /// What stands under the band.
    Texts picked() const {
        Texts texts;
        for (const unsigned row : dynamic_cast<PickerViewMenu&>(*top()).getCurrentlyCenteredRows())
            texts.push_back(wheel(static_cast<unsigned>(texts.size())).at(row));
        return texts;
    }

    void turnTo(const Texts& wanted) {
        for (unsigned column = 0; column < wanted.size(); ++column) {
            const Texts texts = wheel(column);
            const auto found = std::ranges::find(texts, wanted[column]);
            ASSERT_NE(found, texts.end()) << wanted[column] << " is not on the wheel";
            dynamic_cast<PickerViewMenu&>(*top()).centerSelection(column, found - texts.begin(), false);
        }
    }

    void pick(const Texts& wanted) {
        turnTo(wanted);
        tapBeside();
    }

    // Text input and alerts

    static LabelInputMenu& input() { return dynamic_cast<LabelInputMenu&>(*top()); }

    void enter(const std::string& text) {
        input().setString(text);
        tapBeside();
    }

    /// Enters a text that is refused, and finds it in the field again.
    void enterInVain(const std::string& text, const std::string& refusal) {
        enter(text);
        acknowledge(refusal);
        EXPECT_EQ(input().getString(), text);
    }

    /// Title and message of the alert in front; empty without one.
    std::string alert() const {
        std::string text;
        if (auto* alert = program->find<AlertViewLayer>())
            for (const engine::Label* label : program->findAll<engine::Label>(alert))
                text += label->getString() + "\n";
        return text;
    }

    void acknowledge(const std::string& part) {
        EXPECT_THAT(alert(), testing::HasSubstr(part));
        press("OK");
    }

    // The accessory

    /// Waits for a settings packet with this value to be the last that the accessory got.
    template <class T>
    [[nodiscard]] bool isSent(SettingsField field, T value) {
        return program->waitUntil([&] {
            const std::vector<Packet> packets = getSettingsPackets();
            T sent{};
            return !packets.empty() && BigEndianReader(packets.back().data() + field, sizeof(T)).get(sent) &&
                   sent == value;
        });
    }

    std::vector<Packet> getSettingsPackets() {
        std::vector<Packet> packets =
            program->bus.withAccessory([](auto& device) { return device.requests; });
        std::erase_if(packets, [](const Packet& packet) {
            return AccessoryProtocolCommand(packet.at(2)) != AccessoryProtocolCommand::SettingsEcho;
        });
        return packets;
    }

    /// Connects one of the two generations that measure power, in the power application.
    [[nodiscard]] bool plugInPowerMeter(std::uint8_t product) {
        if (!program->plugIn(product))
            return false;
        state.commonSettings.spectrumMode = false;
        state.misc.menuBarUpdateRequested = true;
        program->getAccessoryCommunicationDelegate()->pauseAndRestartData(
            {.fromSettings = true, .clearData = true});
        return program->waitUntil([this] {
            AppState::DataLock lock({AppState::POWER_DATA});
            return !state.powerHistory.history.empty();
        });
    }

    // Settings and files

    /// Equal as long as no stored setting changes.
    std::vector<std::vector<std::uint8_t>> getSettings() const {
        return {encodeRecord(state.commonSettings),
                encodeRecord(state.spectrumSettings),
                encodeRecord(state.powerSettings),
                encodeRecord(state.referenceChannel),
                encodeRecord(state.cursorsDisplay),
                encodeRecord(state.demoState),
                {static_cast<std::uint8_t>(state.graticule), static_cast<std::uint8_t>(state.alerts)}};
    }

    static std::string pathOf(const std::string& name) { return AppState::getWritablePath() + name; }
    static void writeFile(const std::string& name, const std::string& text) {
        std::ofstream(pathOf(name)) << text;
    }
    static std::string readFile(const std::string& name) {
        return engine::FileUtils::getInstance()->getStringFromFile(pathOf(name));
    }

    AppState& state = *AppState::sharedInstance();
    std::optional<RunningProgram> program;

private:
    static std::string describe(engine::Node* node) {
        using namespace engine::ui;
        std::string text = "-";
        if (const auto* label = dynamic_cast<Text*>(node)) {
            text = label->getString();
            std::ranges::replace(text, '\n', ' ');
            text.erase(text.find_last_not_of(' ') + 1);
        } else if (const auto* slider = dynamic_cast<Slider*>(node)) {
            text = "~" + std::to_string(slider->getPercent()) + "~";
        } else if (const auto* button = dynamic_cast<Button*>(node)) {
            const bool isSelected = button->isEnabled() && !button->getRendererNormal()->isVisible();
            text = isSelected ? "[" + button->getTitleText() + "]" : button->getTitleText();
        }
        return static_cast<Widget*>(node)->isEnabled() ? text : "(" + text + ")";
    }

    std::size_t findRow(const std::string& beginning) const {
        const Texts texts = rows();
        const auto begins = [&](const std::string& text) { return text.starts_with(beginning); };
        return static_cast<std::size_t>(std::ranges::find_if(texts, begins) - texts.begin());
    }

    void click(engine::ui::Button* button, const std::string& title) {
        ASSERT_NE(button, nullptr) << "no button " << title;
        // The longest menus scroll.
        if (!program->find<AlertViewLayer>() && engine::touches::centerOf(button).y < top()->getPositionY()) {
            program->find<engine::ui::ScrollView>(top())->jumpToBottom();
            program->frame();
        }
        engine::touches::click(button);
        settle();
    }
};
