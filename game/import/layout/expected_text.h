#pragma once

#include <algorithm>
#include <cstddef>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "game/import/layout/layout_number.h"

namespace tavrel {

/// What a check expects to read in the dump. Whoever compares it with something else is heard, as
/// with a LayoutNumber: so a refusal names the facts that the dump speaks against, and none that it
/// bears out.
template <typename T>
class ExpectedValue {
public:
    ExpectedValue(T value, std::vector<std::string> facts)
        : value_(std::move(value)), facts_(std::move(facts)) {}

    bool operator==(const T& read) const { return heard(read == value_); }
    const T& value() const { return value_; } ///< for messages

protected:
    bool heard(bool as_expected) const {
        if (!as_expected) {
            for (const std::string& fact : facts_) {
                LayoutReads::tell_text(fact);
            }
        }
        return as_expected;
    }

private:
    T value_;
    std::vector<std::string> facts_; ///< their paths
};

class ExpectedText : public ExpectedValue<std::string> {
public:
    using ExpectedValue::ExpectedValue;

    bool opens(std::string_view read) const { return heard(read.starts_with(value())); }
    bool stands_in(std::string_view read) const { return heard(read.find(value()) != read.npos); }
    const char* c_str() const { return value().c_str(); }
};

/// Compares all that stands in one message, so that each fact is named which is wrong.
template <typename T>
bool all_as_expected(const std::vector<T>& read, const std::vector<ExpectedValue<T>>& known) {
    bool all = read.size() == known.size();
    for (std::size_t i = 0; i < std::min(read.size(), known.size()); ++i) {
        all = known[i] == read[i] && all;
    }
    return all;
}

} // namespace tavrel
