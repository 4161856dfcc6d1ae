/*
 * Reads the short descriptions of moves and items and packs them into a table of near addresses
 * with the texts behind it.
 */
#include "cartridge_kit/gen2/creatures/descriptions.h"

#include <map>

#include "cartridge_kit/script/text_encoder.h"
#include "game/core/text.h"

namespace tavrel {

std::string read_description(KitCartridge& kit, const std::string& file,
                             const Statement& statement) {
    constexpr std::size_t LINES = 2;
    constexpr int WIDTH = 18;
    std::vector<std::string> lines;
    for (const SourceLine& line : statement.below) {
        lines.push_back(line.text);
        // The count is checked after adding, so the third line and each one after it gets its own
        // complaint.
        if (lines.size() > LINES || text_width(line.text) > WIDTH) {
            kit.complain(file, line.number,
                         format_text("There is room for %zu lines of %d letters.", LINES, WIDTH));
        }
    }
    return join_texts(lines, "\n");
}

KitBlock description_table(Gen2Kit& kit, const std::string& topic,
                           std::span<const std::string> texts) {
    KitBlock table, stored;
    std::map<std::string, std::string> labels;
    for (const std::string& text : texts) {
        // The label is numbered by the texts stored so far. For a text seen before, try_emplace
        // keeps the old label and the new one is dropped.
        const auto [place, is_new] =
            labels.try_emplace(text, topic + ".description." + std::to_string(labels.size()));
        table.add_near(place->second);
        if (is_new) {
            stored.mark(place->second);
            stored.add(kit.rows(text));
        }
    }
    // The texts wait until all addresses stand, or they would break up the table.
    table.add(stored);
    return table;
}

} // namespace tavrel
