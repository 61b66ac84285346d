/*
 * Runs each matrix kernel of MathUtil once on plain floats into a separate matrix and takes that
 * as the expected result. The SSE and the float form must then both reproduce it while writing
 * over one of their own operands. A separate test covers smoothing with different rise and fall
 * times.
 */
#include "engine/math/MathUtil.h"

#include "engine/math/Mat4.h"

#include <gmock/gmock.h>

using namespace engine;
using testing::ElementsAreArray;

namespace {

/// One operation, on SSE columns and on plain floats.
struct Kernel {
    // A generic lambda without captures converts to both pointer types, so one expression picks
    // the SSE or the float overload by its argument types.
    template <class Operation>
    Kernel(const char* name, Operation operation) : name(name), simd(operation), plain(operation) {}

    const char* name;
    void (*simd)(const __m128*, const __m128*, __m128*);
    void (*plain)(const float*, const float*, float*);
};

} // namespace

TEST(MathUtil, bothKindsOfKernelsAgreeAlsoInPlace) {
    const Mat4 a(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16);
    const Mat4 b(2, -1, 0.5f, 3, 7, 4, -6, 1, 0, 8, 2, -2, 5, -3, 9, 0.25f);
    const Kernel kernels[] = {
        {"add a number", [](auto m, auto, auto dst) { MathUtil::addMatrix(m, 2.5f, dst); }},
        {"add", [](auto m1, auto m2, auto dst) { MathUtil::addMatrix(m1, m2, dst); }},
        {"subtract", [](auto m1, auto m2, auto dst) { MathUtil::subtractMatrix(m1, m2, dst); }},
        {"multiply by a number", [](auto m, auto, auto dst) { MathUtil::multiplyMatrix(m, 2.5f, dst); }},
        {"multiply", [](auto m1, auto m2, auto dst) { MathUtil::multiplyMatrix(m1, m2, dst); }},
        {"negate", [](auto m, auto, auto dst) { MathUtil::negateMatrix(m, dst); }},
        {"transpose", [](auto m, auto, auto dst) { MathUtil::transposeMatrix(m, dst); }},
    };
    for (const Kernel& kernel : kernels) {
        SCOPED_TRACE(kernel.name);
        Mat4 expected;
        kernel.plain(a.m, b.m, expected.m);
        // A kernel that writes a result before it has read all its input fails here. Both operands
        // are copied afresh before each call because the call overwrites one.
        for (const bool intoSecond : {false, true}) {
            Mat4 first = a;
            Mat4 second = b;
            Mat4& dst = intoSecond ? second : first;
            kernel.simd(first.col, second.col, dst.col);
            EXPECT_THAT(dst.m, ElementsAreArray(expected.m));

            first = a;
            second = b;
            kernel.plain(first.m, second.m, dst.m);
            EXPECT_THAT(dst.m, ElementsAreArray(expected.m));
        }
    }
}

TEST(MathUtil, smoothsUpAndDownAtTheirOwnPace) {
    float value = 0;
    MathUtil::smooth(&value, 8, 0, 0);
    EXPECT_EQ(value, 0) << "no time has passed";
    // Rising takes 1 / (1 + 1) of the way from 0 to 8, giving 4; falling takes 1 / (1 + 3) of the
    // way back, giving 3.
    MathUtil::smooth(&value, 8, 1, 1, 3);
    EXPECT_EQ(value, 4);
    MathUtil::smooth(&value, 0, 1, 1, 3);
    EXPECT_EQ(value, 3);
}
