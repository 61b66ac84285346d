#pragma once

namespace engine::utils {

/// Reads a number with a decimal point in every locale: the first 255 characters, seven decimals. Null gives
/// 0.
double atof(const char* text);

} // namespace engine::utils
