/*
 * Finds texts by run and name, and lists the names there are. text() copies a run from the
 * manifest or the intro section into runs_, letting mods replace the words, and fills it again
 * when the text stamp changes. The listing methods read the stored records instead of that cache,
 * so they show the cartridge's names whatever has been asked for before. The remaining methods
 * read character codes and addresses directly.
 */
#include "game/data/screens/text_data.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/gen2/layout/graphics/sheets.h"

namespace tavrel {

namespace {

// Five columns by three rows make 15 tiles a name.
constexpr int POCKETS = Gen2Layout::PACK_POCKETS,
              POCKET_NAME_TILES = Gen2Layout::PACK_NAME_COLUMNS * Gen2Layout::PACK_NAME_ROWS;

/// The runs that every cartridge has, and where each lies in the manifest. The intro has a section
/// of its own.
constexpr struct {
    // An empty key sends store() to the intro's section instead of the manifest.
    std::string_view run, key;
} FIXED_RUNS[] = {
    {"intro", {}},
    {"menu", "menu_text"},
    {"mart", "mart_text"},
    {"name_rater", "name_rater_text"},
    {"move_deleter", "move_deleter_text"},
    {"day_care", "day_care_text"},
    {"battle", "battle_text"},
};

std::vector<std::string> sorted(std::vector<std::string> names) {
    std::sort(names.begin(), names.end());
    return names;
}

} // namespace

// Fixed runs are matched first, then the menu descriptions; any other name is looked up among the
// special texts. A special run that bears a fixed name is therefore never reached.
const Record& TextData::store(std::string_view run) const {
    for (const auto& fixed : FIXED_RUNS) {
        if (fixed.run == run) {
            return fixed.key.empty() ? tables().record(Section::INTRO_TEXT)
                                     : record_of(tables().manifest(), fixed.key);
        }
    }
    return run == MENU_DESCRIPTIONS
               ? record_of(record_of(tables().manifest(), "menu_text"), "descriptions")
               : record_of(record_of(tables().manifest(), "special_text"), run);
}

// References stay good because entries of an unordered_map do not move when it grows, nothing is
// erased from runs_, and NONE is static. Although const, this writes to runs_, so two threads must
// not call it at once on one object.
const std::string& TextData::text(std::string_view run, std::string_view name) const {
    static const std::string NONE;
    auto kept = runs_.find(run);
    if (kept == runs_.end()) {
        if (store(run).empty()) {
            return NONE; // not remembered: anybody may ask for any run
        }
        // A new run starts with the stamp -1, -1, so any other stamp makes the block below fill
        // it.
        kept = runs_.try_emplace(std::string(run)).first;
    }
    Run& texts = kept->second;
    if (const auto stamp = tables().text_stamp(); stamp != texts.stamp) {
        texts.stamp = stamp;
        const auto& mods = tables().texts();
        // The loop goes over stored keys only, which is why a mod cannot add a text.
        for (const auto& [key, stored] : store(run)) {
            const std::string text = as_text(stored);
            // Assigning to the existing string lets references handed out earlier show the new
            // words; clearing the map first would leave them dangling.
            texts.texts[std::string(key)] = mods ? mods->resolve(run, key, text) : text;
        }
    }
    const auto found = texts.texts.find(name);
    return found == texts.texts.end() ? NONE : found->second;
}

// Looks at the special texts alone, past the fixed runs that store() would try first.
bool TextData::has_special_text(std::string_view run) const {
    return !record_of(record_of(tables().manifest(), "special_text"), run).empty();
}

int TextData::special_text_ram(std::string_view name) const {
    return small_int_of(record_of(tables().manifest(), "special_text_ram"), name, -1);
}

std::vector<std::string> TextData::text_runs() const {
    std::vector<std::string> runs;
    for (const auto& fixed : FIXED_RUNS) {
        runs.emplace_back(fixed.run);
    }
    for (const auto& [run, texts] : record_of(tables().manifest(), "special_text")) {
        // A name already listed as fixed is skipped, since text() would answer it from the fixed
        // run anyway.
        if (std::find(runs.begin(), runs.end(), std::string_view(run)) == runs.end()) {
            runs.emplace_back(run);
        }
    }
    return sorted(std::move(runs));
}

std::vector<std::string> TextData::text_names(std::string_view run) const {
    std::vector<std::string> names;
    for (const auto& [name, text] : store(run)) {
        // Nested records are left out, such as the "descriptions" inside the menu's texts.
        if (text.is_string()) {
            names.emplace_back(name);
        }
    }
    return sorted(std::move(names));
}

std::vector<std::string> TextData::world_text_names() const {
    std::vector<std::string> names;
    for (const auto& [name, run] : tables().record(Section::TEXT)) {
        names.emplace_back(name);
    }
    return sorted(std::move(names));
}

std::vector<Bytes> TextData::name_input_chars(int table) const {
    return byte_lists_of(as_list(value_at(tables().list(Section::NAME_INPUT_CHARS), table)));
}

std::vector<int> TextData::string_buffer_addresses() const {
    return numbers_of(tables().list(Section::TEXT_BUFFERS));
}

// Gives a place in the list, not an address: a match on the third entry returns 2. If an address
// occurs twice, the first one counts.
int TextData::string_buffer_for_address(int address) const {
    const std::vector<int> addresses = string_buffer_addresses();
    const auto found = std::find(addresses.begin(), addresses.end(), address);
    return found == addresses.end() ? -1 : static_cast<int>(found - addresses.begin());
}

Bytes TextData::copyright_string() const {
    return byte_list_of(tables().manifest(), "copyright_string");
}

Bytes TextData::title_tilemap() const {
    return byte_list_of(record_of(tables().manifest(), "title"), "tilemap");
}

Bytes TextData::pack_pocket_name(int pocket) const {
    const Bytes names = byte_list_of(record_of(tables().manifest(), "pack"), "pocket_names");
    // All names must be there even when one is wanted, so the slice below cannot run past the end.
    // Pocket 1 takes tiles 15 to 29.
    if (pocket < 0 || pocket >= POCKETS || names.size() < POCKETS * POCKET_NAME_TILES) {
        return {};
    }
    const auto first = names.begin() + std::ptrdiff_t{pocket} * POCKET_NAME_TILES;
    return Bytes(first, first + POCKET_NAME_TILES);
}

} // namespace tavrel
