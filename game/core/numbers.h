#pragma once

#include <algorithm>
#include <initializer_list>
#include <iterator>
#include <utility>
#include <vector>

namespace tavrel {

/// Whether a table or a list holds a number.
template <typename Numbers>
constexpr bool is_one_of(int number, const Numbers& numbers) {
    return std::find(std::begin(numbers), std::end(numbers), number) != std::end(numbers);
}

/// A set of numbers in rising order, such as flags: cheap to copy and to ask.
class NumberSet {
public:
    NumberSet() = default;
    NumberSet(std::initializer_list<int> numbers) : NumberSet(std::vector<int>(numbers)) {}
    explicit NumberSet(std::vector<int> numbers) : numbers_(std::move(numbers)) {
        std::sort(numbers_.begin(), numbers_.end());
        numbers_.erase(std::unique(numbers_.begin(), numbers_.end()), numbers_.end());
    }

    bool contains(int number) const {
        return std::binary_search(numbers_.begin(), numbers_.end(), number);
    }

    /// Adds a number or takes it out; whether that changed anything.
    bool set(int number, bool present = true) {
        const auto place = std::lower_bound(numbers_.begin(), numbers_.end(), number);
        if ((place != numbers_.end() && *place == number) == present) {
            return false;
        }
        present ? numbers_.insert(place, number) : numbers_.erase(place);
        return true;
    }

    int size() const { return static_cast<int>(numbers_.size()); }
    bool empty() const { return numbers_.empty(); }
    auto begin() const { return numbers_.begin(); }
    auto end() const { return numbers_.end(); }
    bool operator==(const NumberSet&) const = default;

private:
    std::vector<int> numbers_;
};

/// A short set of numbers in the order in which they came, for what the player sees as a list.
class NumberList {
public:
    NumberList() = default;
    NumberList(std::initializer_list<int> numbers) : numbers_(numbers) {}

    bool contains(int number) const {
        return std::find(numbers_.begin(), numbers_.end(), number) != numbers_.end();
    }

    /// Adds a number at the end or takes it out; whether that changed anything.
    bool set(int number, bool present = true) {
        const auto place = std::find(numbers_.begin(), numbers_.end(), number);
        if ((place != numbers_.end()) == present) {
            return false;
        }
        present ? numbers_.insert(place, number) : numbers_.erase(place);
        return true;
    }

    int operator[](int index) const { return numbers_[index]; }
    int size() const { return static_cast<int>(numbers_.size()); }
    bool empty() const { return numbers_.empty(); }
    auto begin() const { return numbers_.begin(); }
    auto end() const { return numbers_.end(); }
    bool operator==(const NumberList&) const = default;

private:
    std::vector<int> numbers_;
};

/// A short table from numbers to values that keeps the order in which the numbers came.
template <typename Value>
class NumberMap {
public:
    struct Entry {
        int number;
        Value value;
        bool operator==(const Entry&) const = default;
    };

    NumberMap() = default;
    NumberMap(std::initializer_list<Entry> entries) : entries_(entries) {}

    const Value* find(int number) const {
        const auto place = place_of(number);
        return place == entries_.end() ? nullptr : &place->value;
    }
    Value get(int number, Value fallback = {}) const {
        const Value* value = find(number);
        return value ? *value : fallback;
    }

    /// A number that is there keeps its place.
    void set(int number, Value value) {
        const auto place = place_of(number);
        if (place == entries_.end()) {
            entries_.push_back({number, std::move(value)});
        } else {
            entries_[place - entries_.begin()].value = std::move(value);
        }
    }

    /// Whether it was there. The others keep their order.
    bool erase(int number) {
        return std::erase_if(entries_, [&](const Entry& e) { return e.number == number; }) > 0;
    }

    int size() const { return static_cast<int>(entries_.size()); }
    bool empty() const { return entries_.empty(); }
    auto begin() const { return entries_.begin(); }
    auto end() const { return entries_.end(); }
    bool operator==(const NumberMap&) const = default;

private:
    auto place_of(int number) const {
        return std::find_if(entries_.begin(), entries_.end(),
                            [&](const Entry& entry) { return entry.number == number; });
    }

    std::vector<Entry> entries_;
};

/// How many there are of what, in the order in which it came: the pack, the money accounts. None is
/// the same as no entry.
class Counts {
public:
    Counts() = default;
    Counts(std::initializer_list<NumberMap<int>::Entry> entries) {
        for (const auto& entry : entries) {
            set(entry.number, entry.value);
        }
    }

    int of(int number) const { return counts_.get(number); }
    int operator[](int number) const { return of(number); }

    /// Whether that changed anything.
    bool set(int number, int count) {
        if (of(number) == count) {
            return false;
        }
        count == 0 ? static_cast<void>(counts_.erase(number)) : counts_.set(number, count);
        return true;
    }

    /// Brings the entries into another order, which must name each of them once and nothing else;
    /// false, with nothing changed, if it does not.
    bool reorder(const std::vector<int>& numbers) {
        if (static_cast<int>(numbers.size()) != size()) {
            return false;
        }
        Counts ordered;
        for (const int number : numbers) {
            if (of(number) == 0 || !ordered.set(number, of(number))) {
                return false;
            }
        }
        *this = std::move(ordered);
        return true;
    }

    int size() const { return counts_.size(); }
    bool empty() const { return counts_.empty(); }
    auto begin() const { return counts_.begin(); }
    auto end() const { return counts_.end(); }
    bool operator==(const Counts&) const = default;

private:
    NumberMap<int> counts_;
};

} // namespace tavrel
