/*
 * Maps a share of time to a share of progress along easing curves. tweenTo picks a curve by its
 * type, directly or from a table; the polynomial curves share the power helpers, and the elastic
 * ones share a sine. The functions keep no state, so calls don't depend on one another. Several
 * curves treat the times 0 and 1 apart, because their formulas only come close to the end values.
 */
#include "engine/actions/TweenFunctions.h"

#include <cmath>
#include <iterator>
#include <numbers>

namespace engine::tweenfunc {

namespace {

constexpr float PI = std::numbers::pi_v<float>;
// Used by tweenTo without parameters; elasticEaseInOut takes 1.5 times as much, 0.45, in place of
// a period of 0.
constexpr float DEFAULT_PERIOD = 0.3f;
// How far the back curves swing out: with this value backEaseIn dips to about -0.1 before it
// rises.
constexpr float OVERSHOOT = 1.70158f;

// Multiplies exponent - 1 times, so the exponent has to be at least 1.
float power(float t, int exponent) {
    float result = t;
    for (int i = 1; i < exponent; ++i)
        result *= t;
    return result;
}

// An even power has to be turned upside down for the way out.
float sign(int exponent) {
    return exponent % 2 == 0 ? -1.0f : 1.0f;
}

// The power runs backwards from the end, as t - 1 goes from -1 to 0. At 0.5 a square gives -0.25 +
// 1 = 0.75 and a cube -0.125 + 1 = 0.875.
float powerOut(float t, int exponent) {
    return sign(exponent) * power(t - 1, exponent) + 1;
}

// Each half of the time covers half the way, and they meet at 0.5. For a square, 0.25 gives 0.5 *
// 0.25 = 0.125, and 0.75 gives 0.5 * (-0.25 + 2) = 0.875.
float powerInOut(float t, int exponent) {
    t *= 2;
    return t < 1 ? 0.5f * power(t, exponent) : 0.5f * (sign(exponent) * power(t - 2, exponent) + 2);
}

// The shift by a quarter period makes this -1 at t = 0, which is what lets the elastic curves join
// their ends. The period is a divisor and must not be 0.
float swing(float t, float period) {
    return std::sin((t - period / 4) * PI * 2 / period);
}

} // namespace

float tweenTo(float time, TweenType type, const float* parameters) {
    // In, out and both ways, in the order of the types. The elastic ones take a period.
    static constexpr float (*curves[][3])(float) = {
        {sineEaseIn, sineEaseOut, sineEaseInOut},    {quadEaseIn, quadEaseOut, quadEaseInOut},
        {cubicEaseIn, cubicEaseOut, cubicEaseInOut}, {quartEaseIn, quartEaseOut, quartEaseInOut},
        {quintEaseIn, quintEaseOut, quintEaseInOut}, {expoEaseIn, expoEaseOut, expoEaseInOut},
        {circEaseIn, circEaseOut, circEaseInOut},    {nullptr, nullptr, nullptr},
        {backEaseIn, backEaseOut, backEaseInOut},    {bounceEaseIn, bounceEaseOut, bounceEaseInOut},
    };
    // Read whatever the type is, so parameters that aren't null must hold at least one value.
    const float period = parameters ? parameters[0] : DEFAULT_PERIOD;
    switch (type) {
    case TweenType::CUSTOM:
        return customEase(time, parameters);
    case TweenType::LINEAR:
        return linear(time);
    case TweenType::ELASTIC_IN:
        return elasticEaseIn(time, period);
    case TweenType::ELASTIC_OUT:
        return elasticEaseOut(time, period);
    case TweenType::ELASTIC_IN_OUT:
        return elasticEaseInOut(time, period);
    default:
        // Row and column follow from the type's number: BACK_OUT is 26, so the index 25 gives row
        // 8, column 1. The row of nulls keeps the later rows in place; the elastic types never get
        // here. Being unsigned, the index of a number below -1 wraps to a huge one, so a single
        // test catches unknown types at both ends.
        const auto index = static_cast<std::size_t>(type) - 1;
        return index / 3 < std::size(curves) ? curves[index / 3][index % 3](time) : sineEaseInOut(time);
    }
}

float linear(float t) {
    return t;
}

float sineEaseIn(float t) {
    return 1 - std::cos(t * (PI / 2));
}

float sineEaseOut(float t) {
    return std::sin(t * (PI / 2));
}

float sineEaseInOut(float t) {
    return -0.5f * (std::cos(PI * t) - 1);
}

float quadEaseIn(float t) {
    return power(t, 2);
}

float quadEaseOut(float t) {
    return powerOut(t, 2);
}

float quadEaseInOut(float t) {
    return powerInOut(t, 2);
}

float cubicEaseIn(float t) {
    return power(t, 3);
}

float cubicEaseOut(float t) {
    return powerOut(t, 3);
}

float cubicEaseInOut(float t) {
    return powerInOut(t, 3);
}

float quartEaseIn(float t) {
    return power(t, 4);
}

float quartEaseOut(float t) {
    return powerOut(t, 4);
}

float quartEaseInOut(float t) {
    return powerInOut(t, 4);
}

float quintEaseIn(float t) {
    return power(t, 5);
}

float quintEaseOut(float t) {
    return powerOut(t, 5);
}

float quintEaseInOut(float t) {
    return powerInOut(t, 5);
}

float quadraticIn(float t) {
    return quadEaseIn(t);
}

float quadraticOut(float t) {
    return quadEaseOut(t);
}

float quadraticInOut(float t) {
    return quadEaseInOut(t);
}

// It stops a little short of 1.
float expoEaseIn(float t) {
    // 2 to the power of -10 is about 0.00098, so taking off 0.001 brings the curve close to 0 at
    // the start. The time 0 itself gives exactly 0.
    return t == 0 ? 0 : std::pow(2.0f, 10 * (t - 1)) - 0.001f;
}

float expoEaseOut(float t) {
    // The formula reaches only about 0.999 at time 1, hence the separate answer.
    return t == 1 ? 1 : 1 - std::pow(2.0f, -10 * t);
}

float expoEaseInOut(float t) {
    if (t == 0 || t == 1)
        return t;
    // Runs from -1 to 1, so both halves have a power of 1 in the middle and meet at 0.5.
    const float s = 2 * t - 1;
    return t < 0.5f ? 0.5f * std::pow(2.0f, 10 * s) : 0.5f * (2 - std::pow(2.0f, -10 * s));
}

float circEaseIn(float t) {
    // A quarter of a circle. Beyond a time of 1 the root would be of a negative number and give
    // NaN.
    return 1 - std::sqrt(1 - t * t);
}

float circEaseOut(float t) {
    t -= 1;
    return std::sqrt(1 - t * t);
}

float circEaseInOut(float t) {
    t *= 2;
    if (t < 1)
        return -0.5f * (std::sqrt(1 - t * t) - 1);
    t -= 2;
    return 0.5f * (std::sqrt(1 - t * t) + 1);
}

float elasticEaseIn(float t, float period) {
    if (t == 0 || t == 1)
        return t;
    t -= 1;
    return -std::pow(2.0f, 10 * t) * swing(t, period);
}

float elasticEaseOut(float t, float period) {
    return t == 0 || t == 1 ? t : std::pow(2.0f, -10 * t) * swing(t, period) + 1;
}

float elasticEaseInOut(float t, float period) {
    if (t == 0 || t == 1)
        return t;
    // swing divides by the period.
    if (period == 0)
        period = DEFAULT_PERIOD * 1.5f;
    t = 2 * t - 1;
    // In the middle swing gives -1, so both sides meet at 0.5.
    return t < 0 ? -0.5f * std::pow(2.0f, 10 * t) * swing(t, period)
                 : std::pow(2.0f, -10 * t) * swing(t, period) * 0.5f + 1;
}

float backEaseIn(float t) {
    return t * t * ((OVERSHOOT + 1) * t - OVERSHOOT);
}

float backEaseOut(float t) {
    t -= 1;
    return t * t * ((OVERSHOOT + 1) * t + OVERSHOOT) + 1;
}

float backEaseInOut(float t) {
    // Each half is drawn at half height, which would halve the swing too. The larger value makes
    // up for it: the dip is again about -0.1.
    constexpr float overshoot = OVERSHOOT * 1.525f;
    t *= 2;
    if (t < 1)
        return t * t * ((overshoot + 1) * t - overshoot) / 2;
    t -= 2;
    return t * t * ((overshoot + 1) * t + overshoot) / 2 + 1;
}

// Four parabolas of the same steepness, which touch 1 where they meet. At 0.5 the second applies:
// its middle is 1.5 / 2.75, so the result is about 0.0156 + 0.75 = 0.7656.
float bounceTime(float t) {
    static constexpr struct {
        float end;
        float middle;
        float lowest;
    } bounces[] = {
        {1 / 2.75f, 0, 0},
        {2 / 2.75f, 1.5f / 2.75f, 0.75f},
        {2.5f / 2.75f, 2.25f / 2.75f, 0.9375f},
    };
    constexpr float STEEPNESS = 7.5625f;
    for (const auto& bounce : bounces)
        if (t < bounce.end)
            return STEEPNESS * (t - bounce.middle) * (t - bounce.middle) + bounce.lowest;
    // The last bounce also takes the times past 1, where it goes on rising.
    t -= 2.625f / 2.75f;
    return STEEPNESS * t * t + 0.984375f;
}

float bounceEaseIn(float t) {
    // The bounces turned round in time and value, so the small ones come first: at 0.5 this is 1 -
    // 0.7656 = 0.2344.
    return 1 - bounceTime(1 - t);
}

float bounceEaseOut(float t) {
    return bounceTime(t);
}

float bounceEaseInOut(float t) {
    return t < 0.5f ? bounceEaseIn(2 * t) * 0.5f : bounceTime(2 * t - 1) * 0.5f + 0.5f;
}

float easeIn(float t, float rate) {
    return std::pow(t, rate);
}

float easeOut(float t, float rate) {
    // The inverse of easeIn: with a rate of 2, 0.5 becomes about 0.707 here and 0.25 there. The
    // rate must not be 0.
    return std::pow(t, 1 / rate);
}

float easeInOut(float t, float rate) {
    t *= 2;
    // The second half mirrors the first: at 0.75 with a rate of 2 it is 1 - 0.5 * 0.25 = 0.875.
    return t < 1 ? 0.5f * std::pow(t, rate) : 1 - 0.5f * std::pow(2 - t, rate);
}

float bezieratFunction(float a, float b, float c, float d, float t) {
    const float u = 1 - t;
    // The four weights add up to 1. At time 0 only a counts, at time 1 only d.
    return u * u * u * a + 3 * t * u * u * b + 3 * t * t * u * c + t * t * t * d;
}

float customEase(float t, const float* parameters) {
    // Reads up to index 7, so eight values are needed. The curve starts at the first y and ends at
    // the last, whatever they are. Without parameters it is linear.
    return parameters ? bezieratFunction(parameters[1], parameters[3], parameters[5], parameters[7], t) : t;
}

} // namespace engine::tweenfunc
