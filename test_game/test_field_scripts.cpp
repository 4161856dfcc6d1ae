/*
 * Writes scripts, texts and movements into the script section of a field_cartridge() under
 * numbered places, so that a script can point to the others by address.
 */
#include "test_game/test_field_scripts.h"

#include <sstream>

#include "game/gen3/layout/pointers.h"

namespace tavrel {

namespace {

Record& store(TestGameBuilder& cartridge, std::string_view name) {
    Value& rows = cartridge.record(RomCache::WORLD_SCRIPTS)[name];
    // A store that is missing or holds something else starts as an empty record.
    return rows.is_object() ? rows.as_object() : rows.emplace_object();
}

void add_run(TestGameBuilder& cartridge, std::string_view name, int place, const Bytes& bytes) {
    store(cartridge, name)[std::to_string(place)] =
        Record{{"bytes", List(bytes.begin(), bytes.end())}};
}

} // namespace

void add_field_script(TestGameBuilder& cartridge, int place,
                      const std::vector<std::string>& lines) {
    for (const std::string& line : lines) {
        std::istringstream words(line);
        std::string command, word;
        words >> command;
        List operands;
        while (words >> word) {
            // Base 0 lets a word be decimal or hexadecimal, so 0x10 gives 16. A place after @ is
            // decimal and is raised by ROM_BASE. A word that does not begin with a number throws.
            operands.push_back(word.front() == '@'
                                   ? Gen3Layout::ROM_BASE + std::stoll(word.substr(1))
                                   : std::stoll(word, nullptr, 0));
        }
        // The last row also names a next place, one past the script.
        store(cartridge, "instructions")[std::to_string(place)] =
            Record{{"command", command}, {"operands", operands}, {"next_offset", place + 1}};
        ++place;
    }
}

void add_field_text(TestGameBuilder& cartridge, int place, const Bytes& text) {
    add_run(cartridge, "texts", place, text);
}

void add_field_movement(TestGameBuilder& cartridge, int place, const Bytes& movement) {
    add_run(cartridge, "movements", place, movement);
}

} // namespace tavrel
