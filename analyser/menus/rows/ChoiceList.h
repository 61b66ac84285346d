#pragma once

#include "analyser/menus/rows/Picker.h"
#include "analyser/state/AppState.h"

#include <algorithm>
#include <functional>
#include <initializer_list>
#include <string>
#include <vector>

/// The values of a setting with their localisation keys, in the order in which they are offered. The first
/// stands in for a row or a value that the list lacks.
template <class T>
class ChoiceList {
public:
    struct Entry {
        T value;
        const char* key;
    };

    ChoiceList(std::initializer_list<Entry> entries) : _entries(entries) {}

    /// The entries that pass the test, in their order.
    ChoiceList where(const std::function<bool(T)>& isOffered) const {
        ChoiceList list = *this;
        std::erase_if(list._entries, [&](const Entry& entry) { return !isOffered(entry.value); });
        return list;
    }

    unsigned size() const { return static_cast<unsigned>(_entries.size()); }
    /// The size for a value that is not listed.
    unsigned find(T value) const {
        return static_cast<unsigned>(std::ranges::find(_entries, value, &Entry::value) - _entries.begin());
    }
    bool contains(T value) const { return find(value) < size(); }

    unsigned getRow(T value) const { return contains(value) ? find(value) : 0; }
    T getValue(unsigned row) const { return _entries.empty() ? T{} : _entries[row < size() ? row : 0].value; }
    std::string getName(T value, const std::string& unknown = "UNKNOWN") const {
        return contains(value) ? AppState::getLocalizedString(_entries[find(value)].key) : unknown;
    }

    Picker makePicker(T current, std::function<void(T)> choose) const {
        return Picker::makeList(
            size(), [this](unsigned row) { return getName(getValue(row)); }, getRow(current),
            [list = *this, choose = std::move(choose)](unsigned row) { choose(list.getValue(row)); });
    }

private:
    std::vector<Entry> _entries;
};
