#pragma once

#include "engine/actions/ActionInterval.h"
#include "engine/base/Held.h"
#include "engine/math/Color.h"

#include <cstdint>

namespace engine {

/// Hides and shows the node a number of times, then leaves it as it was.
class Blink : public ActionInterval {
public:
    static Blink* create(float duration, int blinks) { return createWithDuration<Blink>(duration, blinks); }
    bool initWithDuration(float duration, int blinks);
    Blink* clone() const override { return create(_duration, _times); }
    Blink* reverse() const override { return clone(); }

    void startWithTarget(Node* target) override;
    void stop() override;
    void update(float t) override;

private:
    int _times = 0;
    bool _wasVisible = false;
};

/// Leads the opacity of the node to a value.
class FadeTo : public ActionInterval {
public:
    static FadeTo* create(float duration, std::uint8_t opacity) {
        return createWithDuration<FadeTo>(duration, opacity);
    }
    bool initWithDuration(float duration, std::uint8_t opacity);
    FadeTo* clone() const override { return create(_duration, _toOpacity); }
    FadeTo* reverse() const override { return refuseReverse("reverse() not supported in FadeTo"); }

    void startWithTarget(Node* target) override;
    void update(float t) override;

    /// The opacity of the node when the fade began.
    std::uint8_t getFromOpacity() const { return _fromOpacity; }

protected:
    std::uint8_t _toOpacity = 0;

private:
    std::uint8_t _fromOpacity = 0;
};

/// Fades to one end of the range. A reversed fade goes back to where the other began.
template <std::uint8_t OPACITY>
class FullFade : public FadeTo {
public:
    static FullFade* create(float duration) { return createWithDuration<FullFade>(duration, OPACITY); }
    FullFade* clone() const override { return create(_duration); }
    FadeTo* reverse() const override {
        auto* fade = FullFade<255 - OPACITY>::create(_duration);
        fade->setReverseAction(const_cast<FullFade*>(this)); // to hold it, not to change it
        return fade;
    }
    void setReverseAction(FadeTo* action) { _other = action; }

    void startWithTarget(Node* target) override {
        _toOpacity = _other ? _other->getFromOpacity() : OPACITY;
        FadeTo::startWithTarget(target);
    }

private:
    Held<FadeTo> _other;
};

using FadeIn = FullFade<255>;
using FadeOut = FullFade<0>;

/// Adds to the colour of the node. Channels that leave their range wrap round.
class TintBy : public ActionInterval {
public:
    static TintBy* create(float duration, short red, short green, short blue) {
        return createWithDuration<TintBy>(duration, red, green, blue);
    }
    bool initWithDuration(float duration, short red, short green, short blue);
    TintBy* clone() const override { return create(_duration, _red, _green, _blue); }
    TintBy* reverse() const override;

    void startWithTarget(Node* target) override;
    void update(float t) override;

protected:
    short _red = 0;
    short _green = 0;
    short _blue = 0;
    Color3B _from;
};

/// Leads the colour of the node to another.
class TintTo : public TintBy {
public:
    static TintTo* create(float duration, std::uint8_t red, std::uint8_t green, std::uint8_t blue) {
        return createWithDuration<TintTo>(duration, red, green, blue);
    }
    static TintTo* create(float duration, const Color3B& color) {
        return create(duration, color.r, color.g, color.b);
    }
    bool initWithDuration(float duration, std::uint8_t red, std::uint8_t green, std::uint8_t blue);
    TintTo* clone() const override { return create(_duration, _to); }
    TintTo* reverse() const override { return refuseReverse("reverse() not supported in TintTo"); }

    void startWithTarget(Node* target) override;

private:
    Color3B _to;
};

} // namespace engine
