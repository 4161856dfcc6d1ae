/*
 * Turns wide/wild.txt into the cartridge's table of who is met on which map. write_wild reads one
 * block for each map and lets write_table place a table for each way of meeting, keeping only its
 * label in a Meeting. Once all blocks are read, the Meetings become rows of headers that point to
 * those labels.
 */
#include <algorithm>

#include "cartridge_kit/country_words.h"
#include "cartridge_kit/gen3/gen3_kit.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

/// The ways to meet somebody, in the cartridge's order.
struct Method {
    std::string_view word;
    std::size_t slots;
};
// The order is that of the pointers in a header, and a row's position is also its index in
// Meeting::tables.
constexpr Method METHODS[] = {{"land", 12}, {"water", 5}, {"rocks", 5}, {"fishing", 10}};

struct Meeting {
    int map = 0;
    // An empty label means that nobody is met that way, and becomes a zero pointer.
    std::array<std::string, std::size(METHODS)> tables; ///< labels
};

/// "land 20", and below it "HEDGELING 3 5"; few lines go round.
std::string write_table(Gen3Kit& kit, const std::string& file, const Statement& part,
                        const Method& method) {
    const std::vector<std::string_view> words = words_of(part);
    KitBlock table;
    // Made from the line's number, which no other part of the file shares.
    const std::string label = format_text("wild.%d", part.line);
    table.add({words.size() == 2 ? number_word(words[1]) : 0, 0, 0, 0});
    table.add_pointer(label + ".slots");
    table.mark(label + ".slots");
    // Five lines in 12 slots are used 3, 3, 2, 2 and 2 times. The test for an empty part also
    // keeps the remainder below from dividing by zero.
    for (std::size_t i = 0; i < method.slots && !part.below.empty(); ++i) {
        const SourceLine& line = part.below[i % part.below.size()];
        const std::vector<std::string_view> slot = words_of(line.text);
        const auto species =
            slot.size() == 3 ? kit.names.find("species", slot[0]) : std::optional<int>();
        if (!species) {
            kit.complain(file, line.number, "It goes so: HEDGELING 3 5");
            // Going on would bring the same complaint again each time the lines go round.
            break;
        }
        table.add({number_word(slot[1]), number_word(slot[2])});
        table.add_word(*species);
    }
    kit.place(label, std::move(table));
    return label;
}

} // namespace

/// Who lives where. What our country leaves open goes to places where nobody lives.
void Gen3Topics::write_wild(Gen3Kit& kit) {
    const std::string file = "wide/wild.txt";
    std::vector<Meeting> meetings;
    const std::vector<SourceLine> lines = kit.country(file);
    for (const Statement& block : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(block);
        const auto map = words.size() == 2 ? kit.names.find("map", words[1]) : std::nullopt;
        if (words[0] != "wild" || !map) {
            kit.complain(file, block.line, "It begins so: wild MAP");
            continue;
        }
        Meeting& meeting = meetings.emplace_back(Meeting{*map, {}});
        for (const Statement& part : statements_of(block.below)) {
            const auto* method = std::ranges::find(METHODS, words_of(part)[0], &Method::word);
            if (method == std::end(METHODS)) {
                kit.complain(file, part.line, "Nobody is met that way.");
            } else {
                meeting.tables[static_cast<std::size_t>(method - METHODS)] =
                    write_table(kit, file, part, *method);
            }
        }
    }
    const Meeting nobody{kit.names.find("map", "nowhere").value_or(0), {}};
    // The table has a fixed number of rows: with 3 blocks and a count of 5, two rows of `nobody`
    // follow.
    meetings.resize(static_cast<std::size_t>(kit.layout.wild_header_count), nobody);
    KitBlock table;
    for (const Meeting& meeting : meetings) {
        // A row takes 20 bytes: the map's two numbers, two zeros and four pointers.
        table.add({meeting.map >> 8, meeting.map & 255, 0, 0});
        for (const std::string& label : meeting.tables) {
            if (label.empty()) {
                table.add_long(0);
            } else {
                table.add_pointer(label);
            }
        }
    }
    table.add({255, 255, 0, 0});
    // Gives the closing row the room of its four pointers, so it is as long as the others.
    table.fill_to(table.size() + 16);
    kit.place_table("wild_headers", std::move(table));
}

} // namespace tavrel
