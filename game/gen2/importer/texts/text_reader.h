#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/core/result.h"
#include "game/gen2/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// How texts are reached in a dump, for the import and for its checks. All of them come back as
/// display texts, whose markers the screens fill in.
namespace tavrel::Gen2Import {

/// The text that a stub leads to; empty if no stub lies there or its text does not read.
std::string read_hollick_text(const RomFile& rom, std::int64_t stub);

/// Texts behind stubs by name, in the order of the names.
Record read_stub_texts(const RomFile& rom, std::span<const std::string_view> names,
                       const std::function<int(std::string_view name)>& stub_of);

/// Refuses the first text that is empty. `whose` begins the message: "The mart's". `place_of` reads
/// once more where a text lies, so that the refusal names the right fact.
Result check_all_read(const Record& texts, std::string_view whose,
                      const std::function<int(std::string_view name)>& place_of = {});

/// A text that begins at the offset itself and ends within so many bytes.
std::optional<std::string> read_text_at(const RomFile& rom, std::int64_t offset, int max_bytes);

/// Such texts by name. A layout's text() knows how they begin, under the name of the group and the
/// key: "intro_text.hollick_1".
template <typename Group>
struct DirectText {
    const char* key;
    LayoutNumber Group::*offset; ///< ABSENT where an edition lacks the text
    int skip = 0;                ///< bytes between the text's start and its opening
};
using PackText = DirectText<Gen2Layout::LayoutProfile::MenuText>;
using IntroText = DirectText<Gen2Layout::LayoutProfile::IntroText>;
std::span<const PackText> pack_texts();
std::span<const IntroText> intro_texts();

inline constexpr int INTRO_TEXT_MAX_BYTES = 512;

/// The command that they begin with.
inline constexpr int TEXT_MACRO_START = 0;

/// Adds the texts that the edition has; false if one of them does not read.
template <typename Group>
bool add_direct_texts(Record& texts, const RomFile& rom, const Group& places,
                      std::span<const DirectText<Group>> wanted, int max_bytes) {
    for (const DirectText<Group>& text : wanted) {
        if (const int offset = places.*text.offset; offset >= 0) {
            auto read = read_text_at(rom, offset, max_bytes);
            if (!read) {
                return false;
            }
            texts[text.key] = std::move(*read);
        }
    }
    return true;
}

/// What the start menu says about its rows, in the order of MENU_DESCRIPTION_ORDER; all or none.
std::vector<std::string> read_menu_descriptions(const RomFile& rom,
                                                const Gen2Layout::LayoutProfile& layout);

} // namespace tavrel::Gen2Import
