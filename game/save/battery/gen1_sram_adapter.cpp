#include "game/save/battery/gen1_sram_adapter.h"

#include "game/gen1/layout/field_rules.h"
#include "game/save/battery/gen1_sram_mons.h"
#include "game/save/battery/gen1_sram_world.h"
#include "game/world/state/progress.h"

namespace tavrel {

namespace {

using Gen1SramMons::BOX;
using Gen1SramMons::PARTY;

constexpr int HALL_AT = 1432, PARTY_AT = 12076, CURRENT_BOX_AT = 12480;
constexpr int SUM_FROM = Gen1SramWorld::NAME_AT, SUM_AT = 13603;

/// The boxes that are not in use lie in two banks, each with a sum of all and one of each.
constexpr int BANKS[] = {16384, 24576};
constexpr int BOXES_PER_BANK = 6, BOX_COUNT = Gen1Layout::BOX_COUNT;

/// The byte that tells the current box. Its highest bit is set once the player has changed boxes:
/// only then do the banks hold anything.
constexpr int BOX_NUMBER_MASK = 0x7F, BOXES_CHANGED_BIT = 0x80;

int bank_place(int box) {
    return BANKS[box / BOXES_PER_BANK] + box % BOXES_PER_BANK * BOX.size();
}

int checksum(const SramBytes& file, int from, int count) {
    return ~file.sum(from, count) & 0xFF;
}

bool is_whole(const SramBytes& file) {
    return file.u8(SUM_AT) == checksum(file, SUM_FROM, SUM_AT - SUM_FROM);
}

void refuse_box_number(Gen1SramContext& context, int box) {
    context.refuse(
        format_text("the current box is %d, and the cartridge has %d", box + 1, BOX_COUNT));
}

void read_boxes(Gen1SramContext& context, Gen2SaveData& save) {
    const int number = context.u8(Gen1SramWorld::BOX_NUMBER_AT);
    const int current = number & BOX_NUMBER_MASK;
    if (current >= BOX_COUNT) {
        refuse_box_number(context, current);
        return;
    }
    save.current_box = current;
    for (int box = 0; box < BOX_COUNT; ++box) {
        if (box == current || number & BOXES_CHANGED_BIT) {
            const int at = box == current ? CURRENT_BOX_AT : bank_place(box);
            save.boxes[box].mons = Gen1SramMons::read_list(context, at, BOX);
        }
    }
}

void write_boxes(Gen1SramContext& context, const Gen2SaveData& save) {
    const int current = save.current_box;
    if (current >= BOX_COUNT) {
        refuse_box_number(context, current);
        return;
    }
    bool others_hold_any = false;
    for (int box = 0; box < Gen2SaveData::BOX_COUNT; ++box) {
        const bool holds_any = !save.boxes[box].mons.empty();
        if (holds_any && box >= BOX_COUNT) {
            context.refuse(format_text("box %d holds Mirelk, and the cartridge has %d boxes",
                                       box + 1, BOX_COUNT));
        }
        others_hold_any |= holds_any && box != current;
    }
    const bool changed_before = context.u8(Gen1SramWorld::BOX_NUMBER_AT) & BOXES_CHANGED_BIT;
    const bool changed = changed_before || others_hold_any;
    context.put8(Gen1SramWorld::BOX_NUMBER_AT, current | (changed ? BOXES_CHANGED_BIT : 0));
    Gen1SramMons::write_list(context, CURRENT_BOX_AT, BOX, save.boxes[current].mons);
    if (!changed) {
        return;
    }
    for (int box = 0; box < BOX_COUNT; ++box) {
        if (box != current) {
            Gen1SramMons::write_list(context, bank_place(box), BOX, save.boxes[box].mons);
        } else if (!changed_before) {
            Gen1SramMons::write_list(context, bank_place(box), BOX, {});
        }
    }
    for (const int bank : BANKS) {
        const int sums = bank + BOXES_PER_BANK * BOX.size();
        context.put8(sums, checksum(context, bank, BOXES_PER_BANK * BOX.size()));
        for (int box = 0; box < BOXES_PER_BANK; ++box) {
            context.put8(sums + 1 + box, checksum(context, bank + box * BOX.size(), BOX.size()));
        }
    }
}

void write_hall(Gen1SramContext& context, const Gen2SaveData& save) {
    const int count = static_cast<int>(save.hall_of_fame.size());
    if (count > HallOfFameTeam::MAX_RECORDS_GEN1) {
        context.refuse(format_text("%d Hall of Fame teams, and the cartridge keeps %d", count,
                                   HallOfFameTeam::MAX_RECORDS_GEN1));
        return;
    }
    const bool entered = save.world && hall_of_fame(save.world->world_state);
    const int wins = std::max<int>(win_count(save.hall_of_fame), entered);
    context.put8(Gen1SramWorld::WINS_AT, wins);
    Gen1SramMons::write_hall(context, HALL_AT, wins, save.hall_of_fame);
}

/// Refuses species that the cartridge does not number.
void check_species(Gen1SramContext& context, const Gen2SaveData& save) {
    const auto check = [&](const std::vector<Gen2SaveMon>& mons) {
        for (const Gen2SaveMon& mon : mons) {
            if (context.index_of(mon.species) == 0) {
                context.refuse(format_text("species %d has no cartridge index", mon.species));
            }
        }
    };
    check(save.party);
    for (const Gen2SaveBox& box : save.boxes) {
        check(box.mons);
    }
}

} // namespace

Gen2SramAdapter::Imported Gen1SramAdapter::import_bytes(const GameData& data, int slot,
                                                        ByteView file) {
    Gen1SramContext context(file, data);
    if (!is_whole(context)) {
        return {Result::refusal("the cartridge save failed its checksum")};
    }
    Gen2SaveData save;
    save.game_id = data.id();
    save.rom_sha1 = data.sha1();
    save.slot = slot;
    Gen1SramWorld::read(context, save);
    save.party = Gen1SramMons::read_list(context, PARTY_AT, PARTY);
    read_boxes(context, save);
    save.hall_of_fame =
        Gen1SramMons::read_hall(context, HALL_AT, context.u8(Gen1SramWorld::WINS_AT));
    if (!context.ok()) {
        return {Result::refusal(std::move(context.refusal))};
    }
    if (const Result valid = Gen2SramAdapter::check_imported(data, save); !valid) {
        return {Result::refusal("cartridge save is invalid: " + valid.message)};
    }
    return {{}, std::move(save), std::move(context.raw), "primary", std::move(context.left_behind)};
}

Gen2SramAdapter::Exported Gen1SramAdapter::export_bytes(const GameData& data,
                                                        const Gen2SaveData& save, ByteView file) {
    Gen1SramContext context(file, data);
    if (!is_whole(context)) {
        return {Result::refusal("the cartridge image to patch failed its checksum")};
    }
    check_species(context, save);
    Gen1SramWorld::write(context, save);
    Gen1SramMons::write_list(context, PARTY_AT, PARTY, save.party);
    write_boxes(context, save);
    write_hall(context, save);
    if (!context.ok()) {
        return {Result::refusal(std::move(context.refusal))};
    }
    context.put8(SUM_AT, checksum(context, SUM_FROM, SUM_AT - SUM_FROM));
    return {{}, std::move(context.raw)};
}

} // namespace tavrel
