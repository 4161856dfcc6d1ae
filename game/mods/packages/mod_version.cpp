/*
 * Reads versions and ranges into numbers and compares those. Each condition in a range becomes a
 * half-open Span, so operators, wildcards and plain versions all end in the same two comparisons.
 * Text flows from spans_of through span_of to version_of or wildcard_span, and an empty optional
 * passes back up as soon as a piece is unreadable. The public methods turn that into false.
 */
#include "game/mods/packages/mod_version.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <limits>
#include <optional>

#include "game/core/text.h"

namespace tavrel {

namespace {

/// One more than the largest part still fits, so that no ceiling overflows.
using Part = std::uint64_t;
using Version = std::array<Part, 3>;

std::optional<Part> part_of(std::string_view text) {
    Part part = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), part);
    // Leading zeros are refused, so "0" passes but "01" does not, and each number has one
    // spelling.
    const bool canonical = text == "0" || !text.starts_with('0');
    return error == std::errc() && end == text.data() + text.size() && canonical &&
                   part <= std::numeric_limits<std::int64_t>::max()
               ? std::optional(part)
               : std::nullopt;
}

std::vector<std::string> pieces_of(std::string_view text, char separator) {
    std::vector<std::string> pieces = split_text(text, separator);
    // Repeated spaces between conditions leave empty pieces, which must not count as conditions.
    std::erase(pieces, "");
    return pieces;
}

std::optional<Version> version_of(std::string_view text) {
    const std::vector<std::string> pieces = pieces_of(trimmed(text), '.');
    Version version{};
    if (pieces.size() != version.size()) {
        return std::nullopt;
    }
    for (std::size_t i = 0; i < version.size(); ++i) {
        const std::optional<Part> part = part_of(pieces[i]);
        if (!part) {
            return std::nullopt;
        }
        version[i] = *part;
    }
    return version;
}

/// The versions that one condition takes: from the first up to, but without, the second.
struct Span {
    // Arrays compare from the first part on, so 1.9.9 lies below 1.10.0. The default end has a
    // first part that part_of never lets through, so it excludes no version.
    Version from{};
    Version to{std::numeric_limits<Part>::max()};

    bool holds(const Version& version) const { return from <= version && version < to; }
};

// The parts behind the raised one restart at zero: 1.2.3 raised at part 1 gives 1.3.0.
Version after(Version version, int part) {
    ++version[part];
    std::fill(version.begin() + part + 1, version.end(), 0);
    return version;
}

/// "1.x", "1.2.*", "*": numbers first, then nothing but wildcards.
std::optional<Span> wildcard_span(std::string_view token) {
    const std::vector<std::string> pieces = pieces_of(token, '.');
    const auto is_wild = [](const std::string& piece) {
        return piece == "x" || piece == "X" || piece == "*";
    };
    const auto wild = std::ranges::find_if(pieces, is_wild);
    // Once a wildcard appears, only wildcards may follow: "1.x.3" is refused, as is text without
    // one, such as "1.2".
    if (pieces.size() > 3 || wild == pieces.end() || !std::all_of(wild, pieces.end(), is_wild)) {
        return std::nullopt;
    }
    Span span;
    const int numbers = static_cast<int>(wild - pieces.begin());
    for (int i = 0; i < numbers; ++i) {
        const std::optional<Part> part = part_of(pieces[i]);
        if (!part) {
            return std::nullopt;
        }
        span.from[i] = *part;
    }
    // The last number given is the one raised: "1.2.*" runs from 1.2.0 to below 1.3.0. With no
    // number at all, the span keeps its open end.
    if (numbers > 0) {
        span.to = after(span.from, numbers - 1);
    }
    return span;
}

std::optional<Span> span_of(std::string_view token) {
    // Two-character signs must come first. Otherwise ">=1.0.0" would match ">" and leave "=1.0.0",
    // which is no version.
    static constexpr std::string_view OPERATORS[] = {">=", "<=", ">", "<", "=", "^", "~"};
    const auto* const found =
        std::ranges::find_if(OPERATORS, [&](auto sign) { return token.starts_with(sign); });
    const std::string_view sign = found == std::end(OPERATORS) ? "" : *found;
    const std::optional<Version> version = version_of(token.substr(sign.size()));
    if (!version) {
        // Wildcards are tried only without a sign, so "^1.x" is invalid.
        return sign.empty() ? wildcard_span(token) : std::nullopt;
    }
    const Version& v = *version;
    // The smallest version above v, such as 1.2.4 for 1.2.3. It turns "<=" into an exclusive end
    // and ">" into an inclusive start.
    const Version next = after(v, 2);
    if (sign == ">=") {
        return Span{v};
    }
    if (sign == "<=") {
        return Span{{}, next};
    }
    if (sign == ">") {
        return Span{next};
    }
    if (sign == "<") {
        return Span{{}, v};
    }
    if (sign == "^") {
        // Raises the first part that is not zero: ^1.2.3 ends before 2.0.0, ^0.2.3 before 0.3.0
        // and ^0.0.3 before 0.0.4.
        return Span{v, after(v, v[0] > 0 ? 0 : v[1] > 0 ? 1 : 2)};
    }
    return sign == "~" ? Span{v, after(v, 1)} : Span{v, next};
}

std::optional<std::vector<Span>> spans_of(std::string_view range) {
    std::string text(range);
    std::ranges::replace_if(
        text, [](char c) { return c == ',' || c == '\t' || c == '\n'; }, ' ');
    std::vector<Span> spans;
    // A sign must touch its number: "> 1.0.0" splits into two tokens, and the lone ">" makes the
    // whole range invalid.
    for (const std::string& token : pieces_of(text, ' ')) {
        const std::optional<Span> span = span_of(token);
        if (!span) {
            return std::nullopt;
        }
        spans.push_back(*span);
    }
    return spans;
}

} // namespace

bool VellModVersion::valid_version(std::string_view text) {
    return version_of(text).has_value();
}

bool VellModVersion::valid_range(std::string_view text) {
    return spans_of(text).has_value();
}

bool VellModVersion::matches(std::string_view version, std::string_view range) {
    const std::optional<Version> wanted = version_of(version);
    const auto spans = spans_of(range);
    // An empty range yields no spans, and all_of over nothing is true, so it takes every valid
    // version.
    return wanted && spans &&
           std::ranges::all_of(*spans, [&](const Span& span) { return span.holds(*wanted); });
}

bool VellModVersion::is_older(std::string_view version, std::string_view other) {
    const std::optional<Version> a = version_of(version), b = version_of(other);
    return a && b && *a < *b;
}

} // namespace tavrel
