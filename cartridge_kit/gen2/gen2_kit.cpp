/*
 * Sets up a cartridge of this generation and runs the topic writers over it in a fixed order. The
 * constructor prepares the layout and the picture banks, then compose_gen2() writes the header,
 * lets each topic place its blocks and composes the result last. The edition, fixed at
 * construction, decides which banks may hold pictures.
 */
#include "cartridge_kit/gen2/gen2_kit.h"

#include "cartridge_kit/kit_header.h"
#include "game/core/text.h"
#include "game/gen2/layout/layout_fields.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// Builds the text and the function name from one word, so that a topic cannot be listed under
// another's name.
#define TOPIC(name) \
    { #name, write_##name }

constexpr Gen2Topic TOPICS[] = {
    // What later ones call by name comes first.
    TOPIC(moves),      TOPIC(items),          TOPIC(types),     TOPIC(species),      TOPIC(trades),
    TOPIC(trainers),   TOPIC(battle_tower),   TOPIC(town_map),  TOPIC(places),       TOPIC(walkers),
    TOPIC(pictures),   TOPIC(sheets),         TOPIC(palettes),  TOPIC(names),        TOPIC(texts),
    TOPIC(services),   TOPIC(home),           TOPIC(movies),    TOPIC(minigames),    TOPIC(links),
    TOPIC(encounters), TOPIC(world_services), TOPIC(telephone), TOPIC(battle_anims), TOPIC(world),
};

constexpr int BANKS = 128;

/// Real bank -> the bank that a picture's pointer stores. The first two editions moved three banks
/// after the pointers had been written; the third counts from bank 54.
std::map<int, int> stored_picture_banks(bool third) {
    std::map<int, int> stored;
    for (int bank = third ? 54 : 1; bank < BANKS; ++bank) {
        stored[bank] = third ? bank - 54 : bank;
    }
    if (!third) {
        // Stored 19 and 20 are about to stand for banks 31 and 32, so the real banks 19 and 20
        // must go. Bank 46 can take 31, which bank 31 has just given up; no two banks then share a
        // stored value.
        stored.erase(19);
        stored.erase(20);
        stored[31] = 19;
        stored[32] = 20;
        stored[46] = 31;
    }
    return stored;
}

} // namespace

Gen2Kit::Gen2Kit(std::string_view id)
    : KitCartridge(id), layout(Gen2Layout::blank_profile(id)), third_(id == RomRegistry::QUENLOE) {
    use_layout(Gen2Layout::fields_of(layout), layout.texts);
    use_picture_banks(stored_picture_banks(third_));
}

void Gen2Kit::place_scripts(const std::string& file, std::span<const SourceLine> lines,
                            Place where) {
    AssembledScripts scripts = assemble_scripts(file, lines, names, numbering());
    if (!scripts.ok) {
        complain(scripts.message);
    }
    // Reached after a complaint too: what was assembled is still placed.
    place(file, std::move(scripts.block), std::move(where));
    if (scripts.elsewhere.size() > 0) {
        // This block gets the default place, not the caller's.
        place(file + ".elsewhere", std::move(scripts.elsewhere));
    }
}

// Offers the real banks, not the stored ones: 54 to 127 for the third edition, otherwise 1 to 127
// without 19 and 20.
Place Gen2Kit::picture_place() const {
    std::vector<int> banks;
    for (const auto& [bank, stored] : stored_picture_banks(third_)) {
        banks.push_back(bank);
    }
    return Place::in_banks(std::move(banks));
}

std::span<const Gen2Topic> gen2_topics() {
    return TOPICS;
}

ComposedCartridge compose_gen2(std::string_view id, const std::string& annex) {
    Gen2Kit kit(id);
    // Has to be set before the topics run, since they see the annex only through the kit.
    kit.annex = annex;
    write_header(kit, "SMALL COUNTRY");
    for (const Gen2Topic& topic : TOPICS) {
        topic.write(kit);
    }
    return kit.compose();
}

} // namespace tavrel
