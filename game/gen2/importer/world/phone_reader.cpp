/*
 * Reads the phone tables of a dump into one section: caller names, contacts, special calls, and
 * the service scripts with the hang-up texts. Four readers run in turn, each filling a list or
 * record of its own and refusing at the first entry that does not hold. The names come first,
 * since a contact without a trainer finds its label among them. Scripts are kept only as bank and
 * address; their bytes are collected elsewhere from these places.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/gen2/importer/world/service_reader.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/world/services.h"
#include "game/import/text/gen2_text.h"
#include "game/import/text/gen2_text_stream.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

/// Empty for a place that the dump does not have.
Record script_at(const RomFile& rom, BankedAddress at) {
    // Callers test the result with empty(), so a pointer into nowhere becomes a refusal there and
    // not a row with a useless place.
    return rom.target(at) < 0 ? Record() : Record{{"bank", at.bank}, {"address", at.address}};
}

// The table holds addresses alone, and one bank from the layout serves them all. A single bad name
// refuses the whole list, so an index in the list always equals the index in the table.
Result read_names(const RomFile& rom, const LayoutProfile& layout, List& names) {
    const int table = layout.phone_non_trainer_names, bank = layout.phone_non_trainer_names_bank;
    const int count = layout.phone_non_trainer_name_count;
    // Tested before any arithmetic with these values: a negative place or a count below one means
    // that the layout does not describe the table.
    if (table < 0 || bank < 0 || count < 1) {
        return Result::refusal("Phone non-trainer caller-name layout is incomplete.");
    }
    if (!rom.in_bounds(table, count * PHONE_NON_TRAINER_NAME_POINTER_SIZE)) {
        return Result::refusal("Phone non-trainer caller-name pointers are outside the cartridge.");
    }
    for (int i = 0; i < count; ++i) {
        const auto fault = [i](const char* what) {
            return Result::refusal(format_text("Phone non-trainer caller name %d %s", i, what));
        };
        const int address = rom.u16le(table + i * PHONE_NON_TRAINER_NAME_POINTER_SIZE);
        if (!RomFile::is_banked(address)) {
            return fault("has an invalid pointer.");
        }
        const int at = rom.target({bank, address});
        if (at < 0) {
            return fault("is outside the cartridge.");
        }
        constexpr int LONGEST = MAX_NAME_LENGTH + 16; // with its end
        // Near the end of the dump the window is cut short: with 10 bytes left, it is 10 bytes
        // long and not LONGEST.
        const ByteView name = rom.view(at, std::min(LONGEST, rom.size() - at));
        // The end must lie within the window, because decode() is given LONGEST even where the
        // window is shorter.
        if (std::ranges::find(name, Gen2Text::TERMINATOR) == name.end()) {
            return fault("has no terminator.");
        }
        names.push_back(Record{{"index", i},
                               {"bank", bank},
                               {"address", address},
                               {"name", Gen2Text::decode(name, 0, LONGEST, rom.words())}});
    }
    return {};
}

// A row holds class, number, map group, map number and callee time in bytes 0 to 4, the callee's
// far pointer from 5, the caller time at 8 and the caller's far pointer from 9. Both scripts must
// lead somewhere, or the table is refused.
Result read_contacts(const RomFile& rom, const LayoutProfile& layout, const List& names,
                     List& contacts) {
    if (!rom.in_bounds(layout.phone_contacts, PHONE_CONTACT_COUNT * PHONE_CONTACT_SIZE)) {
        return Result::refusal("Phone contact table is outside the cartridge.");
    }
    for (int i = 0; i < PHONE_CONTACT_COUNT; ++i) {
        const int at = layout.phone_contacts + i * PHONE_CONTACT_SIZE;
        Record callee = script_at(rom, rom.far_pointer(at + 5));
        Record caller = script_at(rom, rom.far_pointer(at + 9));
        if (callee.empty() || caller.empty()) {
            return Result::refusal(
                format_text("Phone contact %d has an invalid script pointer.", i));
        }
        const int trainer_class = rom.u8(at), number = rom.u8(at + 1);
        // Class 0 marks a caller who is no trainer, and the second byte is then an index into the
        // names. Class 0 with number 3 gives id 3 and the label of name 3; class 5 with number 3
        // gives -1, and the number stays a trainer's.
        const int name = trainer_class == 0 ? number : -1;
        contacts.push_back(
            Record{{"index", i},
                   {"trainer_class", trainer_class},
                   {"trainer_number", number},
                   {"non_trainer_id", name},
                   {"caller_label", text_of(as_record(value_at(names, name)), "name")},
                   {"map_group", rom.u8(at + 2)},
                   {"map_number", rom.u8(at + 3)},
                   {"callee_time", rom.u8(at + 4)},
                   {"callee_script", std::move(callee)},
                   {"caller_time", rom.u8(at + 8)},
                   {"caller_script", std::move(caller)}});
    }
    return {};
}

/// Where a special call may reach the player.
const char* condition_kind(int condition, const LayoutProfile& layout) {
    // The two values come from the layout, so they may differ between dumps. Any other value is
    // "unknown" but no fault; the raw number is stored beside the kind and nothing is lost.
    return condition == layout.phone_condition_outside    ? "outside"
           : condition == layout.phone_condition_anywhere ? "anywhere"
                                                          : "unknown";
}

// A row is a condition word at 0, a contact byte at 2 and a far pointer to the script at 3. Only
// the pointer can refuse a row.
Result read_special_calls(const RomFile& rom, const LayoutProfile& layout, List& calls) {
    if (!rom.in_bounds(layout.special_phone_calls,
                       SPECIAL_PHONE_CALL_COUNT * SPECIAL_PHONE_CALL_SIZE)) {
        return Result::refusal("Special phone-call table is outside the cartridge.");
    }
    for (int i = 0; i < SPECIAL_PHONE_CALL_COUNT; ++i) {
        const int at = layout.special_phone_calls + i * SPECIAL_PHONE_CALL_SIZE;
        Record script = script_at(rom, rom.far_pointer(at + 3));
        if (script.empty()) {
            return Result::refusal(
                format_text("Special phone call %d has an invalid script pointer.", i));
        }
        const int condition = rom.u16le(at);
        calls.push_back(Record{{"index", i},
                               {"condition", condition},
                               {"condition_kind", condition_kind(condition, layout)},
                               {"contact", rom.u8(at + 2)},
                               {"script", std::move(script)}});
    }
    return {};
}

/// What runs when nobody can be called, and what is heard when the line goes dead: two texts, one
/// behind the other.
Result read_metadata(const RomFile& rom, const LayoutProfile& layout, Record& metadata) {
    Record out_of_area =
        script_at(rom, {layout.phone_out_of_area_bank, layout.phone_out_of_area_address});
    Record just_talk =
        script_at(rom, {layout.phone_just_talk_bank, layout.phone_just_talk_address});
    if (out_of_area.empty() || just_talk.empty()) {
        return Result::refusal("Phone service script pointers are invalid.");
    }
    const ByteView texts = rom.view(layout.phone_call_texts, 2 * PHONE_CALL_TEXT_MAX_BYTES);
    const TextContext context = Gen2TextStream::in_words(rom.words());
    // The first text tells where the second begins: if it takes 20 bytes, the second is decoded
    // from offset 20. That offset means nothing when the first fails, which is why both results
    // are judged together below.
    const DecodedText click = Gen2TextStream::decode(texts, 0, context);
    const DecodedText ellipse = Gen2TextStream::decode(texts, click.bytes, context);
    if (!click.ok || !ellipse.ok || click.text.empty() || ellipse.text.empty()) {
        return Result::refusal("The hang-up texts did not decode.");
    }
    // Filled only when both scripts and both texts have passed, so a refusal leaves the caller's
    // record as it was.
    metadata = {{"out_of_area_script", std::move(out_of_area)},
                {"just_talk_script", std::move(just_talk)},
                {"hang_up_click", click.text},
                {"hang_up_ellipse", ellipse.text}};
    return {};
}

} // namespace

ServiceRead read_phone(const RomFile& rom, const LayoutProfile& layout) {
    List names, contacts, calls;
    Record metadata;
    // Each later step runs only while the result is good, so the message returned is that of the
    // first fault.
    Result read = read_names(rom, layout, names);
    if (read.ok) {
        read = read_contacts(rom, layout, names, contacts);
    }
    if (read.ok) {
        read = read_special_calls(rom, layout, calls);
    }
    if (read.ok) {
        read = read_metadata(rom, layout, metadata);
    }
    return {std::move(read),
            Record{{"contacts", std::move(contacts)},
                   {"non_trainer_names", std::move(names)},
                   {"special_calls", std::move(calls)},
                   {"metadata", std::move(metadata)}},
            {}};
}

} // namespace tavrel::Gen2Import
