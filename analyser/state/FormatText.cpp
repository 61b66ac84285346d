/*
 * Expands a printf-like format, checking each conversion against the kind its argument carries.
 * Formatter walks the format once, copies literal text, and rebuilds each conversion with a length
 * that suits the stored value before the engine's format prints it. Arguments are used up strictly
 * in order. A wrong kind, an unknown letter, a cut-off conversion or a surplus argument makes
 * run() fail, and formatText then logs this and returns the format unchanged.
 */
#include "analyser/state/FormatText.h"

#include "engine/base/Log.h"
#include "engine/base/StringUtils.h"

namespace {

class Formatter {
public:
    // Keeps a reference and pointers, so format and arguments must outlive the formatter.
    Formatter(const std::string& format, std::initializer_list<FormatArgument> arguments)
        : _format(format), _next(arguments.begin()), _end(arguments.end()) {}

    /// False when the format and its arguments disagree.
    bool run() {
        for (std::size_t position = 0; position < _format.size();) {
            // Without another "%" the search gives npos, which becomes the end, so the rest is
            // copied as literal text.
            const std::size_t percent = std::min(_format.find('%', position), _format.size());
            text.append(_format, position, percent - position);
            position = percent;
            if (position < _format.size() && !convert(position))
                return false;
        }
        return _next == _end;
    }

    // Incomplete after a failed run().
    std::string text;

private:
    // Moves on only when the kind fits; otherwise the result is null and the argument stays.
    const FormatArgument* take(FormatArgument::Kind kind) {
        return _next != _end && _next->kind == kind ? _next++ : nullptr;
    }

    /// Takes one conversion from its "%" on.
    bool convert(std::size_t& position) {
        // Gathers flags, width and precision but drops length letters: "%-*ld" with 8 and 42
        // yields the options "%-8", to which print() adds "lld".
        std::string options = "%";
        for (++position; position < _format.size(); ++position) {
            const char c = _format[position];
            if (c == '*') {
                const FormatArgument* number = take(FormatArgument::INTEGER);
                if (!number)
                    return false;
                options += std::to_string(number->integer);
            } else if (std::string_view("-+ #0123456789.").find(c) != std::string_view::npos) {
                options += c;
            } else if (std::string_view("hlLqjzt").find(c) == std::string_view::npos) {
                break; // past the length, which the argument itself knows better
            }
        }
        // A format that ends inside a conversion fails here; otherwise position moves past the
        // letter, where run() continues.
        return position < _format.size() && print(options, _format[position++]);
    }

    bool print(const std::string& options, char conversion) {
        using engine::StringUtils::format;
        const FormatArgument* argument = nullptr;
        switch (conversion) {
        case '%':
            // Takes no argument and ignores any options gathered.
            text += '%';
            return true;
        case 'd':
        case 'i':
            if ((argument = take(FormatArgument::INTEGER)))
                text += format((options + "lld").c_str(), argument->integer);
            break;
        case 'u':
        case 'x':
            // Uses the value widened from its own unsigned type, so a 32-bit -1 prints as ffffffff
            // and not as sixteen digits.
            if ((argument = take(FormatArgument::INTEGER)))
                text += format((options + "ll" + conversion).c_str(), argument->unsignedInteger);
            break;
        case 'e':
        case 'f':
        case 'g':
            if ((argument = take(FormatArgument::REAL)))
                text += format((options + conversion).c_str(), argument->real);
            break;
        case 's':
            if ((argument = take(FormatArgument::TEXT)))
                text += format((options + 's').c_str(), argument->text);
            break;
        }
        // Still null for a mismatch or a letter without a case, which counts as failure.
        return argument;
    }

    const std::string& _format;
    const FormatArgument* _next;
    const FormatArgument* const _end;
};

} // namespace

std::string formatText(const std::string& format, std::initializer_list<FormatArgument> arguments) {
    Formatter formatter(format, arguments);
    if (formatter.run())
        return formatter.text;
    engine::log("The text \"%s\" does not fit its %zu arguments", format.c_str(), arguments.size());
    return format;
}
