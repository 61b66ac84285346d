#pragma once

#include "engine/renderer/GroupCommand.h"
#include "engine/scene/ScissorClip.h"
#include "engine/ui/ResourceData.h"
#include "engine/ui/Widget.h"
#include "engine/ui/layout/LayoutProtocol.h"

#include <memory>
#include <optional>
#include <vector>

namespace engine {
class LayerColor;
class LayerGradient;
} // namespace engine

namespace engine::ui {

class Scale9Sprite;
class StencilClip;

/// The container among the widgets: it places its children, can clip them to its rectangle and can paint a
/// background. Children are placed at the next visit after one came or went, or after the layout's size or
/// type changed; a child that changes its own size has to ask for a pass.
class Layout : public Widget, public LayoutProtocol {
public:
    enum class Type { ABSOLUTE, VERTICAL, HORIZONTAL, RELATIVE };
    /// The scissor is cheaper, but knows nothing of rotation.
    enum class ClippingType { STENCIL, SCISSOR };
    enum class BackGroundColorType { NONE, SOLID, GRADIENT };

    static Layout* create();
    static Ref* createInstance();
    bool init() override;
    ~Layout() override;

    std::string getDescription() const override;

    /// A widget gets the kind of layout parameter that this layout needs, unless it has one.
    void addChild(Node* child) override;
    void addChild(Node* child, int localZOrder) override;
    void addChild(Node* child, int localZOrder, int tag) override;
    void addChild(Node* child, int localZOrder, const std::string& name) override;
    void removeChild(Node* child, bool cleanup = true) override;
    void removeAllChildrenWithCleanup(bool cleanup) override;

    virtual void setLayoutType(Type type);
    virtual Type getLayoutType() const { return _layoutType; }
    virtual void requestDoLayout() { _layoutDirty = true; }
    virtual void forceDoLayout();
    /// Does nothing unless a pass is due.
    void doLayout() override;
    LayoutManager* createLayoutManager() override;
    Size getLayoutContentSize() const override { return getContentSize(); }
    const Vector<Node*>& getLayoutElements() const override { return getChildren(); }
    /// The last step of the refresh of this layout's own LayoutComponent.
    virtual void refreshPercentChildren();

    virtual void setClippingEnabled(bool enabled);
    virtual bool isClippingEnabled() const { return _clippingEnabled; }
    void setClippingType(ClippingType type);
    ClippingType getClippingType() const { return _clippingType; }

    void setBackGroundColorType(BackGroundColorType type);
    BackGroundColorType getBackGroundColorType() const { return _colorType; }
    void setBackGroundColor(const Color3B& color);
    const Color3B& getBackGroundColor() const { return _solidColor; }
    void setBackGroundColor(const Color3B& start, const Color3B& end);
    const Color3B& getBackGroundStartColor() const { return _gradientStartColor; }
    const Color3B& getBackGroundEndColor() const { return _gradientEndColor; }
    void setBackGroundColorOpacity(std::uint8_t opacity);
    std::uint8_t getBackGroundColorOpacity() const { return _colorOpacity; }
    void setBackGroundColorVector(const Vec2& vector);
    const Vec2& getBackGroundColorVector() const { return _gradientVector; }

    /// The image is centred at its own size; in nine slices it fills the layout.
    void setBackGroundImage(const std::string& fileName, TextureResType texType = TextureResType::IMAGE_FILE);
    void removeBackGroundImage();
    void setBackGroundImageScale9Enabled(bool enabled);
    bool isBackGroundImageScale9Enabled() const { return _imageScale9Enabled; }
    void setBackGroundImageCapInsets(const Rect& capInsets);
    const Rect& getBackGroundImageCapInsets() const { return _imageCapInsets; }
    void setBackGroundImageColor(const Color3B& color);
    const Color3B& getBackGroundImageColor() const { return _imageColor; }
    void setBackGroundImageOpacity(std::uint8_t opacity);
    std::uint8_t getBackGroundImageOpacity() const { return _imageOpacity; }
    const Size& getBackGroundImageTextureSize() const { return _imageTextureSize; }
    ResourceData getRenderFile() const;

    /// The focus moves within horizontal and vertical layouts only.
    Widget* findNextFocusedWidget(FocusDirection direction, Widget* current) override;
    /// Whether the focus goes on from the last child to the first, and back.
    void setLoopFocus(bool loop) { _loopFocus = loop; }
    bool isLoopFocus() const { return _loopFocus; }
    void setPassFocusToChild(bool pass) { _passFocusToChild = pass; }
    bool isPassFocusToChild() const { return _passFocusToChild; }

    /// Reaches the children too.
    void setGlobalZOrder(float globalZOrder) override;
    void setCameraMask(unsigned short mask, bool applyChildren) override;
    void onEnter() override;
    void onExit() override;
    using Node::visit;
    void visit(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags) override;

protected:
    Layout();

    void onSizeChanged() override;
    Widget* createCloneInstance() override;
    void copySpecialProperties(Widget* model) override;

    void supplyTheLayoutParameterLackToChild(Widget* child);
    void setStencilClippingSize(const Size& size);
    /// In world points, and within those of the layouts directly around this one.
    Rect getClippingRect();
    void addBackGroundImage();

    /// What findNextFocusedWidget does with a question that it is not working on already.
    virtual Widget* answerFocusQuestion(FocusDirection direction, Widget* current);
    Widget* passFocusToChild(FocusDirection direction, Widget* current);
    bool checkFocusEnabledChild() const;
    void findProperSearchingFunctor(FocusDirection direction, Widget* baseWidget);
    int findNearestChildWidgetIndex(FocusDirection direction, Widget* baseWidget);
    int findFarthestChildWidgetIndex(FocusDirection direction, Widget* baseWidget);
    int findFirstFocusEnabledWidgetIndex();
    float calculateNearestDistance(Widget* baseWidget);
    float calculateFarthestDistance(Widget* baseWidget);
    Vec2 getWorldCenterPoint(Widget* widget) const;
    Size getLayoutAccumulatedSize() const;
    Widget* findFirstNonLayoutWidget();
    Widget* getChildWidgetByIndex(std::int64_t index) const;
    Widget* findFocusEnabledChildWidgetByIndex(std::int64_t index);
    Widget* getNextFocusedWidget(FocusDirection direction, Widget* current);
    Widget* getPreviousFocusedWidget(FocusDirection direction, Widget* current);
    bool isLastWidgetInContainer(Widget* widget, FocusDirection direction) const;
    bool isWidgetAncestorSupportLoopFocus(Widget* widget, FocusDirection direction) const;

    bool _layoutDirty = true;

private:
    enum class FocusSearch { NEAREST, FARTHEST };

    struct FocusQuestion {
        FocusDirection direction;
        Widget* current;
        bool passing;

        bool operator==(const FocusQuestion&) const = default;
    };

    void prepareChild(Node* child);
    void updateStencil();
    const Rect& getWorldRect();
    void visitClipped(Renderer* renderer, const Mat4& parentTransform, std::uint32_t parentFlags);
    void fitBackGroundImage();

    Widget* takeFocus(FocusDirection direction, Widget* current);
    Widget* askToTakeFocus(FocusDirection direction, Widget* current);
    Widget* giveFocus(FocusDirection direction, Widget* current, Widget* child);
    Widget* stepFocus(FocusDirection direction, Widget* current, bool forwards);
    Widget* findNeighbour(Widget* widget, bool forwards) const;
    Widget* findWidgetBefore(std::int64_t index) const;
    int findChildWidgetIndex(FocusSearch search, FocusDirection direction, Widget* baseWidget);
    std::optional<float> findDistance(FocusSearch search, Widget* baseWidget) const;
    static bool isBetter(FocusSearch search, std::optional<float> distance, std::optional<float> best);
    float distanceBetween(Widget* a, Widget* b) const;

    Type _layoutType = Type::ABSOLUTE;

    bool _clippingEnabled = false;
    ClippingType _clippingType = ClippingType::STENCIL;
    std::unique_ptr<StencilClip> _stencilClip; // while the stencil clips
    ScissorClip _scissorClip;
    std::optional<GroupCommand> _clipGroup; // costs the renderer a queue, so made on first use
    std::optional<Rect> _worldRect;         // empty when out of date

    BackGroundColorType _colorType = BackGroundColorType::NONE;
    LayerColor* _solidLayer = nullptr;
    LayerGradient* _gradientLayer = nullptr;
    Color3B _solidColor = Color3B::WHITE;
    Color3B _gradientStartColor = Color3B::WHITE;
    Color3B _gradientEndColor = Color3B::WHITE;
    Vec2 _gradientVector{0, -1};
    std::uint8_t _colorOpacity = 255;

    Scale9Sprite* _image = nullptr;
    std::string _imageFileName;
    TextureResType _imageTexType = TextureResType::IMAGE_FILE;
    bool _imageScale9Enabled = false;
    Rect _imageCapInsets;
    Size _imageTextureSize;
    Color3B _imageColor = Color3B::WHITE;
    std::uint8_t _imageOpacity = 255;

    FocusSearch _focusSearch = FocusSearch::NEAREST;
    bool _loopFocus = false;
    bool _passFocusToChild = true;
    bool _focusPassing = false; // the question comes from outside: the focus is to enter
    std::vector<FocusQuestion> _openFocusQuestions;
};

} // namespace engine::ui
