/*
 * Reads what the trades need: the lines people say, the tilemaps of the trade movie and the record
 * that describes it. The tilemaps go to the cache under the names in TRADE_TILEMAPS, and the
 * movie's record lists the same names with their sizes, so the two have to stay in step.
 */
#include "game/gen1/importer/import_steps.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/importer/screens/trade_reader.h"
#include "game/gen1/layout/cable_club.h"
#include "game/gen1/layout/offsets.h"
#include "game/import/layout/shared_content.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

// Starts from the texts with places of their own and adds those reached through two levels of
// pointers, first to a set and then to a text in it.
Record read_trade_texts(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int PER_SET = SharedContent::TRADE_TEXTS_PER_SET;
    Record texts = facility_texts(rom, layout, NPC_TRADE_TEXT_AT);
    // The position of a name in TRADE_TEXT_ORDER decides which pointer is read, so that order must
    // match the cartridge's. If a set had five texts, text 7 would be entry 2 of set 1.
    for (int text = 0; const std::string_view name : SharedContent::TRADE_TEXT_ORDER) {
        const int set =
            near_target(rom, layout.trade_text_pointers + text / PER_SET * POINTER_SIZE);
        texts[name] = facility_text(rom, near_target(rom, set + text % PER_SET * POINTER_SIZE));
        ++text;
    }
    return texts;
}

/// The movie's maps hold tile codes, not shades.
void import_trade_tilemaps(Gen1Job& job) {
    for (const auto& [row, name] : TRADE_TILEMAPS) {
        job.write_indices(RomCache::tile("trade_anim_" + std::string(name)),
                          read_tile_id_list(job.rom, job.layout, row).ids, "the trade animation");
    }
}

Value read_trade_anim(const RomFile& rom, const LayoutProfile& layout) {
    // Begins with one empty line, so codes before the first line break have somewhere to go and n
    // breaks make n + 1 lines.
    List names, lines(1, List());
    Record shapes;
    for (const auto& [row, name] : TRADE_TILEMAPS) {
        const Size size = read_tile_id_list(rom, layout, row).size;
        names.push_back(Value(name));
        shapes[name] = List{size.width, size.height};
    }
    for (const int code :
         bytes_before(rom, layout.trade_info_text, Gen1Text::TERMINATOR, TRADE_INFO_TEXT_MAX)) {
        if (code == Gen1Text::NEXT_LINE) {
            lines.push_back(List());
        } else {
            // The codes are kept as they are, without decoding them to text.
            lines.back().as_array().push_back(code);
        }
    }
    if (lines.size() != TRADE_INFO_TEXT_LINES) {
        return Record(); // the game then shows no movie
    }
    return Record{{"maps", std::move(names)},
                  {"shapes", std::move(shapes)},
                  {"info_text", std::move(lines)},
                  {"buffers", Record{{"string", layout.string_buffer},
                                     {"name", layout.name_buffer},
                                     {"enemy_trainer", layout.link_enemy_trainer_name}}}};
}

} // namespace tavrel::Gen1Import
