#pragma once

#include "engine/scene/Node.h"

namespace engine {

/// A node with a second list of children for its own building blocks. They are drawn and informed with the
/// node, but whoever uses the node does not meet them among its children.
class ProtectedNode : public Node {
public:
    static ProtectedNode* create();
    ~ProtectedNode() override;

    virtual void addProtectedChild(Node* child);
    virtual void addProtectedChild(Node* child, int localZOrder);
    virtual void addProtectedChild(Node* child, int localZOrder, int tag);
    virtual Node* getProtectedChildByTag(int tag);
    virtual void removeProtectedChild(Node* child, bool cleanup = true);
    virtual void removeProtectedChildByTag(int tag, bool cleanup);
    virtual void removeAllProtectedChildren();
    virtual void removeAllProtectedChildrenWithCleanup(bool cleanup);
    virtual void reorderProtectedChild(Node* child, int localZOrder);
    virtual void sortAllProtectedChildren();

    /// Protected children take the global Z order of the node.
    void setGlobalZOrder(float globalZOrder) override;
    void onEnter() override;
    void onEnterTransitionDidFinish() override;
    void onExit() override;
    void onExitTransitionDidStart() override;
    void cleanup() override;
    void updateDisplayedOpacity(std::uint8_t parentOpacity) override;
    void updateDisplayedColor(const Color3B& parentColor) override;
    void setCameraMask(unsigned short mask, bool applyChildren) override;

protected:
    ProtectedNode() = default;

    void visitContent(Renderer* renderer, std::uint32_t flags) override;
    void disableCascadeOpacity() override;
    void disableCascadeColor() override;

    Vector<Node*> _protectedChildren;
    bool _reorderProtectedDirty = false;
};

} // namespace engine
