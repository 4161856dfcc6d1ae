/*
 * Carries a whole first-generation game between a battery file and Gen2SaveData. Import and export
 * both wrap the bytes in a Gen1SramContext, check the main sum and read the game in them. Import
 * then validates what it read, while export compares it with the save and patches the same bytes
 * in place, so what no writer touches stays as it was. Refusals gather in the context while the
 * writers run on, and are looked at once before the new sum is written. The sum has to come last,
 * because it covers bytes that the writers change.
 */
#include "game/save/battery/gen1_sram_adapter.h"

#include "game/gen1/layout/field_rules.h"
#include "game/growth/stored_mon.h"
#include "game/save/battery/gen1_sram_mons.h"
#include "game/save/battery/gen1_sram_world.h"
#include "game/save/save_validator.h"
#include "game/world/state/progress.h"

namespace tavrel {

namespace {

using Gen1SramMons::BOX_SIZE;

constexpr int HALL_AT = 1432, PARTY_AT = 12076, CURRENT_BOX_AT = 12480;
// The main sum covers the bytes from SUM_FROM up to, but without, SUM_AT. The banks lie behind it,
// which is why they need sums of their own.
constexpr int SUM_FROM = Gen1SramWorld::NAME_AT, SUM_AT = 13603;

/// The boxes that are not in use lie in two banks, each with a sum of all and one of each.
constexpr int BANKS[] = {16384, 24576};
// Two banks of six have places for boxes 0 to 11, so BOX_COUNT must not be more than 12.
constexpr int BOXES_PER_BANK = 6, BOX_COUNT = Gen1Layout::BOX_COUNT;

/// The byte that tells the current box. Its highest bit is set once the player has changed boxes:
/// only then do the banks hold anything.
constexpr int BOX_NUMBER_MASK = 0x7F, BOXES_CHANGED_BIT = 0x80;

// Boxes count from 0. Box 8 is the third in the second bank: 24576 + 2 * BOX_SIZE. A box of 12 or
// more would read past BANKS.
int bank_place(int box) {
    return BANKS[box / BOXES_PER_BANK] + box % BOXES_PER_BANK * BOX_SIZE;
}

// The complement of the sum's lowest byte: a sum of 0x1234 gives 0xCB.
int checksum(const SramBytes& file, int from, int count) {
    return ~file.sum(from, count) & 0xFF;
}

bool is_whole(const SramBytes& file) {
    return file.u8(SUM_AT) == checksum(file, SUM_FROM, SUM_AT - SUM_FROM);
}

/// Who lies in a box that the cartridge doesn't have goes where there is room.
void store_elsewhere(Gen1SramContext& context, Gen2SaveData& save, std::vector<Gen2SaveMon> mons) {
    // The search starts anew for each creature, so once a box is full the next one takes over. It
    // ends at the cartridge's own boxes, since an export refuses creatures in later ones.
    auto boxes = std::span(save.boxes).first(BOX_COUNT);
    for (Gen2SaveMon& mon : mons) {
        const auto box = std::ranges::find_if_not(boxes, &Gen2SaveBox::is_full);
        if (box == boxes.end()) {
            context.leave_out("There was no room for " + display_name(mon, context.data) + ".");
        } else {
            box->put(std::move(mon));
        }
    }
}

// A number byte of 0x83 means that box 3 is the current one and that the banks are in use.
void read_boxes(Gen1SramContext& context, Gen2SaveData& save) {
    const int number = context.u8(Gen1SramWorld::BOX_NUMBER_AT);
    const int current = number & BOX_NUMBER_MASK;
    for (int box = 0; box < BOX_COUNT; ++box) {
        if (box == current || number & BOXES_CHANGED_BIT) {
            // The current box is played from a place of its own. Its copy in the bank may be out
            // of date, so it is not read.
            const int at = box == current ? CURRENT_BOX_AT : bank_place(box);
            save.boxes[box].mons = Gen1SramMons::read_box(context, at, box);
        }
    }
    // The mask lets numbers up to 127 through. The creatures of such a box are placed after the
    // loop, which would otherwise overwrite the boxes they went to.
    if (current < BOX_COUNT) {
        save.current_box = current;
    } else {
        store_elsewhere(context, save, Gen1SramMons::read_box(context, CURRENT_BOX_AT, current));
    }
}

void write_boxes(Gen1SramContext& context, const Gen2SaveData& save, const Gen2SaveData& there) {
    // Boxes that nobody has changed keep their bytes, sums included.
    if (save.current_box == there.current_box && save.boxes == there.boxes) {
        return;
    }
    const int current = save.current_box;
    // This one has to return, because the number is used below to find a place in the banks. A
    // filled box beyond the last is merely refused, as the bytes are dropped in the end.
    if (current >= BOX_COUNT) {
        context.refuse(
            format_text("the current box is %d, and the cartridge has %d", current + 1, BOX_COUNT));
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
    const int number = context.u8(Gen1SramWorld::BOX_NUMBER_AT), former = number & BOX_NUMBER_MASK;
    const bool changed_before = number & BOXES_CHANGED_BIT;
    // The banks come into use once another box holds somebody or the current box is a different
    // one. Once set, the bit stays.
    const bool changed = changed_before || others_hold_any || former != current;
    context.put8(Gen1SramWorld::BOX_NUMBER_AT, current | (changed ? BOXES_CHANGED_BIT : 0));
    // Makes the twelve places empty lists: a count of 0, then end marks. Without this, write_box
    // and the copying below would work on leftover bytes.
    if (changed && !changed_before) { // there lies whatever was there
        for (int box = 0; box < BOX_COUNT; ++box) {
            context.put8(bank_place(box), 0);
            context.fill(bank_place(box) + 1, BOX_SIZE - 1, SramMonList::END);
        }
    }
    // Boxes change places as they are, with those whom nobody can name.
    if (former != current) {
        // The order matters. Going from box 2 to box 7, the live bytes are first put away in box
        // 2's place, and then those of box 7 take over. The other way round, box 2 would be lost.
        if (former < BOX_COUNT) {
            context.copy(CURRENT_BOX_AT, bank_place(former), BOX_SIZE);
        }
        context.copy(bank_place(current), CURRENT_BOX_AT, BOX_SIZE);
    }
    Gen1SramMons::write_box(context, CURRENT_BOX_AT, save.boxes[current].mons);
    if (!changed) {
        return;
    }
    for (int box = 0; box < BOX_COUNT; ++box) {
        if (box != current) {
            Gen1SramMons::write_box(context, bank_place(box), save.boxes[box].mons);
        }
    }
    // Must follow the writing of the boxes. Behind a bank's six boxes stands the sum of them
    // together, then one for each: that of its third box is at sums + 3.
    for (const int bank : BANKS) {
        const int sums = bank + BOXES_PER_BANK * BOX_SIZE;
        context.put8(sums, checksum(context, bank, BOXES_PER_BANK * BOX_SIZE));
        for (int box = 0; box < BOXES_PER_BANK; ++box) {
            context.put8(sums + 1 + box, checksum(context, bank + box * BOX_SIZE, BOX_SIZE));
        }
    }
}

void write_hall(Gen1SramContext& context, const Gen2SaveData& save, const Gen2SaveData& there) {
    const int count = static_cast<int>(save.hall_of_fame.size());
    if (count > HallOfFameTeam::MAX_RECORDS_GEN1) {
        context.refuse(format_text("%d Hall of Fame teams, and the cartridge keeps %d", count,
                                   HallOfFameTeam::MAX_RECORDS_GEN1));
        return;
    }
    // The world may say that the player has entered the hall though no team is on record. That
    // counts as one win at least.
    const bool entered = save.world && hall_of_fame(save.world->world_state);
    const int wins = std::max<int>(win_count(save.hall_of_fame), entered);
    // Taken before the byte is overwritten, because write_hall needs the old count to read the old
    // teams.
    const int wins_before = context.u8(Gen1SramWorld::WINS_AT);
    context.put8(Gen1SramWorld::WINS_AT, wins);
    if (!std::ranges::equal(save.hall_of_fame, there.hall_of_fame, Gen1SramMons::reads_the_same)) {
        Gen1SramMons::write_hall(context, HALL_AT, wins_before, save.hall_of_fame);
    }
}

/// Refuses species that the cartridge does not number.
void check_species(Gen1SramContext& context, const Gen2SaveData& save) {
    // Index 0 stands for none, so such a creature can't be written. The Hall of Fame is not
    // checked, as its writer skips those creatures.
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

// Serves import as the result and export as the state to compare with. The slot is left to the
// caller, since the file doesn't hold one.
Gen2SaveData read(Gen1SramContext& context) {
    Gen2SaveData save;
    save.game_id = context.data.id();
    save.rom_sha1 = context.data.sha1();
    Gen1SramWorld::read(context, save);
    save.party = Gen1SramMons::read_party(context, PARTY_AT);
    read_boxes(context, save);
    save.hall_of_fame =
        Gen1SramMons::read_hall(context, HALL_AT, context.u8(Gen1SramWorld::WINS_AT));
    return save;
}

} // namespace

bool Gen1SramAdapter::is_battery(const SramBytes& file) {
    // The list is a count, the species and an end mark. For a party of 3 the mark is at PARTY_AT +
    // 4. The count is tested first, so that a wild one isn't used to find the mark.
    const int count = file.u8(PARTY_AT);
    return is_whole(file) && count <= Gen2SaveData::MAX_PARTY &&
           file.u8(PARTY_AT + 1 + count) == SramMonList::END;
}

Gen2SramAdapter::Imported Gen1SramAdapter::import_bytes(const GameData& data, int slot,
                                                        ByteView file) {
    Gen1SramContext context(file, data);
    if (!is_whole(context)) {
        return {Result::refusal("the cartridge save failed its checksum")};
    }
    Gen2SaveData save = read(context);
    save.slot = slot;
    // Before the first step out of the house there is nobody yet.
    if (save.party.empty() && context.u8(PARTY_AT) != 0) {
        return {Result::refusal("the cartridge party data is malformed")};
    }
    if (const Result valid = Gen2SaveValidator::settle_and_validate(save, data); !valid) {
        return {Result::refusal("cartridge save is invalid: " + valid.message)};
    }
    // Moves the bytes and notes out of the context, so nothing may use it after this.
    return {{}, std::move(save), std::move(context.raw), "primary", std::move(context.left_out)};
}

Gen2SramAdapter::Exported Gen1SramAdapter::export_bytes(const GameData& data,
                                                        const Gen2SaveData& save, ByteView file) {
    Gen1SramContext context(file, data);
    if (!is_whole(context)) {
        return {Result::refusal("the cartridge image to patch failed its checksum")};
    }
    // Must be set before the party and boxes are written, as their writers pass it on.
    context.player = save.player_name;
    check_species(context, save);
    // As a save remembers it.
    const Gen2SaveData there = Gen2SaveData::from_record(read(context).to_record()).save;
    Gen1SramWorld::write(context, save, there);
    Gen1SramMons::write_party(context, PARTY_AT, save.party);
    write_boxes(context, save, there);
    write_hall(context, save, there);
    if (!context.ok()) {
        return {Result::refusal(std::move(context.refusal))};
    }
    context.put8(SUM_AT, checksum(context, SUM_FROM, SUM_AT - SUM_FROM));
    return {{}, std::move(context.raw)};
}

} // namespace tavrel
