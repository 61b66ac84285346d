#pragma once

#include "analyser/state/AppState.h"

#include <concepts>
#include <functional>
#include <string>
#include <utility>

/// What a title or a button says: the text of a localisation key, a literal, or a function's answer, which is
/// asked for again at every refresh.
class Caption {
public:
    Caption(const char* key) : Caption(literal(AppState::getLocalizedString(key))) {}
    template <std::invocable Function>
    Caption(Function function) : _get(std::move(function)) {}

    static Caption literal(std::string text) {
        return [text = std::move(text)] { return text; };
    }
    Caption followedBy(std::string end) const {
        return [get = _get, end = std::move(end)] { return get() + end; };
    }

    std::string get() const { return _get(); }

private:
    std::function<std::string()> _get;
};
