/*
 * Compares the engine's matrix multiplication with a plain triple loop on the same two matrices.
 */
#include "engine/math/Mat4.h"

#include <benchmark/benchmark.h>

#include <algorithm>

using engine::Mat4;

static const Mat4 left(1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11, 12, 13, 14, 15, 16);
static const Mat4 right(2, -1, 0.5f, 3, 7, 4, -6, 1, 0, 8, 2, -2, 5, -3, 9, 0.25f);

// Kept out of line, so that the loop is not merged into the benchmark. Elements lie column by
// column: row 1 of column 2 is product[9], from m1.m[1], [5], [9], [13] and m2.m[8] to [11].
[[gnu::noinline]] static void multiplyPlainly(const Mat4& m1, const Mat4& m2, Mat4* dst) {
    // Collected apart from dst, so that dst may be one of the factors.
    float product[16];
    for (int column = 0; column < 4; ++column) {
        for (int row = 0; row < 4; ++row) {
            float sum = 0;
            for (int i = 0; i < 4; ++i)
                sum += m1.m[4 * i + row] * m2.m[4 * column + i];
            product[4 * column + row] = sum;
        }
    }
    std::copy_n(product, 16, dst->m);
}

template <void (*multiply)(const Mat4&, const Mat4&, Mat4*)>
static void multiplication(benchmark::State& state) {
    Mat4 product;
    for (auto _ : state) {
        multiply(left, right, &product);
        benchmark::DoNotOptimize(product);
    }
    state.SetItemsProcessed(state.iterations());
}

BENCHMARK(multiplication<&Mat4::multiply>)->Name("Mat4::multiply");
BENCHMARK(multiplication<&multiplyPlainly>)->Name("plain loop");

BENCHMARK_MAIN();
