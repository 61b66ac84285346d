#pragma once

#include "analyser/popovers/AlertViewDelegate.h"
#include "analyser/popovers/DelegatePointer.h"
#include "analyser/state/FormatText.h"
#include "engine/scene/LayerColor.h"

#include <string>
#include <vector>

/// A modal message with any number of buttons, over everything else in the running scene.
class AlertViewLayer : public engine::LayerColor {
public:
    /// The answer of the cancel button, and of an alert that the program closes itself.
    static constexpr int CANCEL_INDEX = -1;

    /// The texts are shown as they are; an empty one leaves its element out.
    static AlertViewLayer* create(std::string title, std::string message, std::string cancelButtonTitle,
                                  std::vector<std::string> otherButtonTitles);
    using LayerColor::init;
    bool init(std::string title, std::string message, std::string cancelButtonTitle,
              std::vector<std::string> otherButtonTitles);

    // Both show an alert by localisation keys, of which an empty one leaves its element out. The values stand
    // for what the message leaves open, as in AppState::string_format.
    static AlertViewLayer* showNotice(const std::string& titleKey, const std::string& messageKey,
                                      std::initializer_list<FormatArgument> values = {});
    static AlertViewLayer* showQuestion(AlertViewDelegate* delegate, const std::string& titleKey,
                                        const std::string& messageKey, std::vector<std::string> buttonKeys,
                                        const std::string& cancelKey = "",
                                        std::initializer_list<FormatArgument> values = {});
    /// Says why a text that was typed is refused. Any answer but CANCEL_INDEX asks to type again.
    static void showRefusal(AlertViewDelegate* delegate, const std::string& titleKey,
                            const std::string& messageKey, std::initializer_list<FormatArgument> values = {});

    /// A delegate that is an engine object is held until the dismissal, and then forgotten.
    void setDelegate(AlertViewDelegate* delegate) { _delegate = delegate; }
    AlertViewDelegate* getDelegate() const { return _delegate; }

    void show();
    /// Tells the delegate, then fades out and leaves the scene. Only the first call counts.
    void dismiss(int index);

    bool touchBegan(engine::Touch* touch, engine::Event* event);
    void cleanup() override;

protected:
    AlertViewLayer() = default;

private:
    std::vector<engine::Node*> createButtons(float fontSize);
    void fadeInCentered(engine::Node* node, engine::Size size, int tag);

    std::string _title;
    std::string _message;
    std::string _cancelButtonTitle;
    std::vector<std::string> _otherButtonTitles;
    DelegatePointer<AlertViewDelegate> _delegate{this};
    bool _dismissed = false;
};
