/*
 * Puts a header line with a version and a checksum before the JSON, and takes it off again after
 * testing both. Text without the prefix is passed through untested.
 */
#include "game/save/slot_file.h"

#include "game/core/text.h"

namespace tavrel {

namespace {

constexpr std::string_view PREFIX = "#gen2save";
constexpr int VERSION = 1;

int checksum(std::string_view text) {
    unsigned sum = 0;
    for (const char c : text) {
        // Without the cast, bytes from 0x80 up would count as negative where char is signed. "ab"
        // gives 97 + 98 = 195.
        sum += static_cast<unsigned char>(c);
    }
    return static_cast<int>(sum & 0xFFFF);
}

} // namespace

std::string SlotFile::wrap(std::string_view json) {
    std::string text = format_text("%s %d %d\n", PREFIX.data(), VERSION, checksum(json));
    text += json;
    return text;
}

SlotFile::Unwrapped SlotFile::unwrap(std::string_view text) {
    if (!text.starts_with(PREFIX) || text.substr(PREFIX.size(), 1) != " ") {
        return {{}, text};
    }
    const std::size_t end = text.find('\n');
    if (end == std::string_view::npos) {
        return {Result::refusal("the save header is incomplete")};
    }
    std::vector<std::string> words = split_text(text.substr(0, end), ' ');
    std::erase(words, "");
    const auto number = [&](std::size_t word) { return number_of_text(words[word], -1); };
    // The count is tested first, as number() indexes into the words. Text that is no number
    // becomes -1 and is refused.
    if (words.size() != 3 || number(1) != VERSION || number(2) < 0) {
        return {Result::refusal("unsupported save container")};
    }
    const std::string_view json = text.substr(end + 1);
    if (number(2) != checksum(json)) {
        return {Result::refusal("the save data failed its checksum")};
    }
    return {{}, json};
}

} // namespace tavrel
