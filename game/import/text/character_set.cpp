#include "game/import/text/character_set.h"

#include <algorithm>

#include "game/core/text.h"

namespace tavrel {

namespace {

std::string code_in_brackets(int code) {
    return format_text("<%02X>", static_cast<unsigned>(code));
}

} // namespace

CharacterSet::CharacterSet(std::span<const Run> runs, std::span<const Word> words) {
    replace(0x00, 0xFF, words);
    for (const Run& run : runs) {
        auto text = texts_.begin() + run.first;
        for (const char32_t c : run.characters) {
            *text++ = text_of_character(c);
        }
    }
}

void CharacterSet::replace(int first, int last, std::span<const Word> words) {
    for (int code = first; code <= last; ++code) {
        texts_[static_cast<std::size_t>(code)] = code_in_brackets(code);
    }
    for (const Word& word : words) {
        texts_[static_cast<std::size_t>(word.code)] = word.text;
    }
}

void CharacterSet::allow(int first, int last) {
    for (int code = first; code <= last; ++code) {
        const std::string_view text = character(code);
        const std::u32string characters = characters_of(text);
        if (characters.size() == 2) {
            spell(text, {code});
        } else if (characters.size() == 1 && !code_of(characters[0])) {
            const char32_t c = characters[0];
            const auto byte = static_cast<std::uint8_t>(code);
            if (c < ascii_codes_.size()) {
                ascii_codes_[c] = byte;
            } else {
                const std::pair entry{c, byte};
                other_codes_.insert(std::ranges::lower_bound(other_codes_, entry), entry);
            }
        }
    }
}

void CharacterSet::spell(std::string_view text, std::initializer_list<int> codes) {
    Spelling& spelling = spellings_.emplace_back();
    spelling.text = characters_of(text);
    spelling.codes.assign(codes.begin(), codes.end());
    begins_spelling_[spelling.text.front()] = true;
}

std::uint8_t CharacterSet::code_of(char32_t c) const {
    if (c < ascii_codes_.size()) {
        return ascii_codes_[c];
    }
    const auto found = std::ranges::lower_bound(other_codes_, std::pair{c, std::uint8_t{0}});
    return found != other_codes_.end() && found->first == c ? found->second : 0;
}

std::string CharacterSet::decode(ByteView data, std::int64_t offset, std::int64_t limit) const {
    std::string text;
    for (std::int64_t i = 0; i < limit && fits(offset, i + 1, data.size()); ++i) {
        const std::uint8_t code = data[static_cast<std::size_t>(offset + i)];
        if (code == TERMINATOR) {
            break;
        }
        text += character(code);
    }
    return text;
}

std::vector<std::string> CharacterSet::decode_sequence(ByteView data, std::int64_t offset,
                                                       int count, std::int64_t limit) const {
    std::vector<std::string> texts;
    for (int i = 0; i < count && fits(offset, 1, data.size()); ++i) {
        texts.push_back(decode(data, offset, limit));
        offset = terminated_end(data, offset, limit);
    }
    return texts;
}

Bytes CharacterSet::encode(std::string_view text) const {
    const std::u32string characters = characters_of(text);
    Bytes codes;
    codes.reserve(characters.size());
    for (std::u32string_view rest = characters; !rest.empty();) {
        const char32_t c = rest.front();
        if (c < begins_spelling_.size() && begins_spelling_[c]) {
            const auto spelling = std::ranges::find_if(
                spellings_, [&](const Spelling& s) { return rest.starts_with(s.text); });
            if (spelling != spellings_.end()) {
                codes.insert(codes.end(), spelling->codes.begin(), spelling->codes.end());
                rest.remove_prefix(spelling->text.size());
                continue;
            }
        }
        const std::uint8_t code = code_of(c);
        codes.push_back(code ? code : UNKNOWN);
        rest.remove_prefix(1);
    }
    return codes;
}

std::int64_t CharacterSet::terminated_end(ByteView data, std::int64_t offset, std::int64_t limit) {
    std::int64_t scanned = 0;
    while (scanned < limit && fits(offset, scanned + 1, data.size()) &&
           data[static_cast<std::size_t>(offset + scanned)] != TERMINATOR) {
        ++scanned;
    }
    return offset + scanned + 1;
}

} // namespace tavrel
