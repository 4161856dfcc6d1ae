#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace tavrel {

using Bytes = std::vector<std::uint8_t>;

/// A look at bytes that somebody else keeps.
using ByteView = std::span<const std::uint8_t>;

/// Large runs (pictures, sound banks) are handed round, never copied.
using SharedBytes = std::shared_ptr<const Bytes>;

inline SharedBytes share(Bytes bytes) {
    return std::make_shared<const Bytes>(std::move(bytes));
}

inline ByteView bytes_of(std::string_view text) {
    return {reinterpret_cast<const std::uint8_t*>(text.data()), text.size()};
}

inline std::string_view text_of_bytes(ByteView bytes) {
    return {reinterpret_cast<const char*>(bytes.data()), bytes.size()};
}

/// Whether `length` bytes from `offset` lie inside `size` bytes. No sum can overflow.
constexpr bool fits(std::int64_t offset, std::int64_t length, std::size_t size) {
    const auto all = static_cast<std::int64_t>(size);
    return offset >= 0 && length >= 0 && offset <= all && length <= all - offset;
}

} // namespace tavrel
