#pragma once

#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/record.h"
#include "game/core/result.h"
#include "game/import/layout/layout_profile.h"
#include "game/rom/rom_file.h"

/// How texts are reached in a dump, for the import and for its checks. All of them come back as
/// display texts, whose markers the screens fill in.
namespace tavrel::Gen2Import {

/// The text that a stub leads to; empty if no stub lies there or its text does not read.
std::string read_hollick_text(const RomFile& rom, std::int64_t stub);

/// Texts behind stubs by name, in the order of the names.
Record read_stub_texts(const RomFile& rom, std::span<const std::string_view> names,
                       const std::function<int(std::string_view name)>& stub_of);

/// Refuses the first text that is empty. `whose` begins the message: "The mart's".
Result check_all_read(const Record& texts, std::string_view whose);

/// A text that begins at the offset itself and ends within so many bytes.
std::optional<std::string> read_text_at(const RomFile& rom, std::int64_t offset, int max_bytes);

/// The command that such a text begins with.
inline constexpr int TEXT_MACRO_START = 0;

/// What the start menu says about its rows, in the order of MENU_DESCRIPTION_ORDER; all or none.
std::vector<std::string> read_menu_descriptions(const RomFile& rom,
                                                const Gen2Layout::LayoutProfile& layout);

/// A text of the pack, and how every dump begins it. The facts may say otherwise, under
/// "menu_text." and the key.
struct PackText {
    const char* key;
    int Gen2Layout::LayoutProfile::MenuText::*offset; ///< ABSENT in some editions
    const char* opening;
};
std::span<const PackText> pack_texts();

} // namespace tavrel::Gen2Import
