#pragma once

namespace engine::extension {

class ScrollView;

/// Hears when the content of a scroll view moves or changes its scale. The view does not hold it.
class ScrollViewDelegate {
public:
    virtual ~ScrollViewDelegate() = default;

    virtual void scrollViewDidScroll(ScrollView*) {}
    virtual void scrollViewDidZoom(ScrollView*) {}
};

} // namespace engine::extension
