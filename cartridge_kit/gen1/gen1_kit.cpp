#include "cartridge_kit/gen1/gen1_kit.h"

#include <algorithm>
#include <array>

#include "cartridge_kit/kit_header.h"
#include "game/gen1/layout/layout_fields.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using Gen1Layout::Places;

/// Places of the layout that do not say where in the dump something lies: banks, counts, and
/// addresses in memory. Those without a number yet get one, at equal distances.
struct Numbered {
    LayoutNumber Places::*first;
    LayoutNumber Places::*last;
    int address = 0, distance = 0;
    bool anew = false; ///< whatever number they have
};
constexpr Numbered ROUTINES = {&Places::talk_to_trainer, &Places::stop_all_music, 0x0800, 16, true};
constexpr Numbered NUMBERED[] = {
    {&Places::pic_quibb_bank, &Places::emote_sheets},
    ROUTINES,
    {&Places::remove_item, &Places::remove_item},
    {&Places::obtained_hidden_items, &Places::obtained_hidden_items, 0xDA80}, // 14 bytes
    {&Places::hidden_event_pointers, &Places::hidden_event_pointers}, // not in the third edition
    {&Places::link_enemy_trainer_name, &Places::tobrixs_house_script, 0xDB00, 10},
};

std::vector<LayoutField> numbered_fields(Gen1Layout::LayoutProfile& layout) {
    std::vector<LayoutField> fields = Gen1Layout::fields_of(layout);
    for (const Numbered& numbered : NUMBERED) {
        const auto field_of = [&](LayoutNumber Places::*place) {
            return std::ranges::find(fields, &(layout.*place), &LayoutField::place);
        };
        int address = numbered.address;
        for (auto field = field_of(numbered.first); field <= field_of(numbered.last); ++field) {
            field->known = NOT_SUPPLIED; // the facts name them all
            LayoutNumber& place = *field->place;
            if (place == NOT_SUPPLIED || (numbered.anew && place != Gen1Layout::ABSENT)) {
                place = address;
                address += numbered.distance;
            }
        }
    }
    layout.rival_starter_ball = layout.which_trade + 1; // a part of the same buffer
    return fields;
}

/// The routines do nothing but return: the program recognises who calls them.
void place_routines(Gen1Kit& kit) {
    constexpr std::size_t MOST = 120;
    constexpr std::uint8_t RETURN = 0xC9;
    constexpr std::size_t RESTARTS = 0x40; // the processor's own entries, where no table lies
    kit.place("restarts", Bytes(RESTARTS, RETURN), Place::at(0));
    kit.place("routines", Bytes(MOST * ROUTINES.distance, RETURN), Place::at(ROUTINES.address));
}

/// Species whose internal index means something to the game: who is fished, who can be the first
/// friend, whose pictures lie apart.
struct KnownIndex {
    int index, dex;
};
constexpr KnownIndex KNOWN[] = {{1, 112}, {21, 151},  {71, 60}, {84, 25}, {133, 129},
                                {153, 1}, {157, 118}, {176, 4}, {177, 7}};
constexpr int INDEXES = 190, SPECIES = 151;

/// Numbers that belong to nobody: some in the middle and, behind the last species, three pictures
/// that are no species.
constexpr bool is_nobody(int index) {
    return (index >= 31 && index <= 60) || index >= 182;
}

std::array<int, SPECIES + 1> make_indexes() {
    std::array<int, SPECIES + 1> indexes{};
    std::array<bool, INDEXES + 1> taken{};
    for (const KnownIndex& known : KNOWN) {
        indexes[static_cast<std::size_t>(known.dex)] = known.index;
        taken[static_cast<std::size_t>(known.index)] = true;
    }
    for (int dex = 1, index = 1; dex <= SPECIES; ++dex) {
        int& own = indexes[static_cast<std::size_t>(dex)];
        while (own == 0 && (is_nobody(index) || taken[static_cast<std::size_t>(index)])) {
            ++index;
        }
        own = own == 0 ? index++ : own;
    }
    return indexes;
}

#define TOPIC(name) &Gen1Topics::write_##name

constexpr Gen1Topics::Function* TOPICS[] = {
    // What later ones call by name comes first.
    TOPIC(moves),
    TOPIC(items),
    TOPIC(types),
    TOPIC(species),
    TOPIC(trainers),
    TOPIC(pictures),
    TOPIC(sheets),
    TOPIC(cards),
    TOPIC(palettes),
    TOPIC(texts),
    TOPIC(names),
    TOPIC(club),
    TOPIC(safari),
    TOPIC(prizes),
    TOPIC(field_rules),
    TOPIC(town_map),
    TOPIC(movies),
    TOPIC(screen_colours),
    TOPIC(beach),
    TOPIC(printer),
    TOPIC(companion),
    TOPIC(slot_machine),
    TOPIC(battle_anims),
    TOPIC(sounds),
    TOPIC(small_pictures),
    TOPIC(trades),
    TOPIC(help),
    TOPIC(wild),
    // What happens on maps calls all of them.
    TOPIC(banked_routines),
    TOPIC(map_scripts),
    TOPIC(world),
};

} // namespace

Gen1Kit::Gen1Kit(std::string_view id)
    : KitCartridge(id), layout(Gen1Layout::blank_profile(id)), third_(id == RomRegistry::OSTRIN) {
    use_layout(numbered_fields(layout), layout.texts);
    place_routines(*this);
}

std::vector<std::string> Gen1Kit::annexes() const {
    return annex.empty() ? std::vector<std::string>()
           : third()     ? std::vector{annex, annex + "/third"}
                         : std::vector{annex};
}

int Gen1Kit::index_of(int dex) {
    static const auto INDEXES_BY_DEX = make_indexes();
    return dex < 1 || dex > SPECIES ? 0 : INDEXES_BY_DEX[static_cast<std::size_t>(dex)];
}

void Gen1Kit::add_far_text(KitBlock& block, const std::string& label, std::string_view words) {
    place(label, text(words));
    block.add_text_stub(label, KitBlock::GEN1_FAR_TEXT);
}

MachineNumbers Gen1Kit::numbers() const {
    MachineNumbers numbers;
    for (const Gen1Layout::PlaceRow& row : Gen1Layout::place_rows()) {
        if (layout.*row.place >= 0) {
            numbers[row.name] = layout.*row.place;
        }
    }
    return numbers;
}

void Gen1Kit::place_code(const std::string& file, Place where) {
    MachineCode code = assemble_machine_code(file, country(file), numbers());
    if (!code) {
        complain(code.message);
    }
    place(file, std::move(code.block), std::move(where));
}

void write_gen1(Gen1Kit& kit) {
    write_header(kit, "SMALL COUNTRY 1");
    for (Gen1Topics::Function* const write : TOPICS) {
        write(kit);
    }
}

ComposedCartridge compose_gen1(std::string_view id, const std::string& annex) {
    Gen1Kit kit(id);
    kit.annex = annex;
    write_gen1(kit);
    return kit.compose();
}

} // namespace tavrel
