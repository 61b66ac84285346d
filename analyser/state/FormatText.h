#pragma once

#include <concepts>
#include <initializer_list>
#include <string>
#include <type_traits>

/// An argument of formatText; as long as the call lasts it may point to the caller's text.
class FormatArgument {
public:
    enum Kind { INTEGER, REAL, TEXT };

    template <std::integral T>
    FormatArgument(T value)
        : kind(INTEGER),
          integer(value),
          unsignedInteger(static_cast<std::make_unsigned_t<decltype(+value)>>(+value)) {}
    template <std::floating_point T>
    FormatArgument(T value) : kind(REAL), real(value) {}
    FormatArgument(const char* value) : kind(TEXT), text(value) {}
    FormatArgument(const std::string& value) : kind(TEXT), text(value.c_str()) {}

    Kind kind;
    long long integer = 0;
    unsigned long long unsignedInteger = 0;
    double real = 0.0;
    const char* text = nullptr;
};

/// Like printf, for formats that come from a translation: one that does not fit the arguments comes back as
/// it is. Knows the conversions d i u x (integers), s (text), f e g (floating point) and * (an integer).
std::string formatText(const std::string& format, std::initializer_list<FormatArgument> arguments);
