/*
 * Tests whether the places in a layout lead to trainer data in this dump, by comparing what is
 * read there with known landmarks and ranges. Each check returns an empty Result on success and a
 * refusal at the first thing that does not fit. The checks for parties, AI and classes met by
 * music go through the same readers as the import, so they judge the very values that would be
 * kept.
 */
#include "game/core/text.h"
#include "game/gen1/importer/creatures/trainer_reader.h"
#include "game/gen1/importer/layout_checks.h"
#include "game/gen1/importer/readers.h"
#include "game/gen1/layout/audio.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/offsets.h"
#include "game/gen1/layout/trainers.h"
#include "game/import/text/gen1_text.h"

namespace tavrel::Gen1Import {

using namespace Gen1Layout;

namespace {

// The class on which the list of female trainers has to open.
constexpr int FEMALE_TRAINER_FIRST = 3;

/// The first party of the first class, by the creature index.
const std::vector<PartyMember> FIRST_TRAINER_PARTY = {{11, 19}, {11, 23}};

// Writes a party as it appears in a refusal, such as [[11, 19], [11, 23]], level before species.
std::string text_of_party(const std::vector<PartyMember>& party) {
    std::vector<std::string> members;
    for (const auto& [level, species] : party) {
        members.push_back(format_text("[%d, %d]", level, species));
    }
    return "[" + join_texts(members, ", ") + "]";
}

// Members and slots count from 1 here, as the readers give them. The any flag catches the case in
// which no row was found at all, which would otherwise pass for want of anything to object to.
Result check_special_moves(const std::vector<std::vector<TrainerParty>>& classes) {
    constexpr int MEMBERS = 6, SLOTS = 4;
    bool any = false;
    for (const std::vector<TrainerParty>& parties : classes) {
        for (const TrainerParty& party : parties) {
            for (const Value& entry : party.special_moves) {
                const int member = int_of(as_record(entry), "member"),
                          slot = int_of(as_record(entry), "slot");
                if (member < 1 || member > MEMBERS || slot < 1 || slot > SLOTS) {
                    return Result::refusal(
                        format_text("A special move row names member %d, slot %d.", member, slot));
                }
                any = true;
            }
        }
    }
    return any ? Result() : Result::refusal("No trainer carries a special move.");
}

} // namespace

Result verify_trainer_names(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int NAME_CODES = 20;
    const std::vector<std::string> names =
        Gen1Text::decode_sequence(rom, layout.trainer_names, TRAINER_CLASS_COUNT, NAME_CODES);
    const std::string first = names.empty() ? std::string() : names.front();
    // Both tests are needed: a full count alone could come from other text, and a right first name
    // alone says nothing of the rest. The empty list is dealt with above, before front is called.
    return names.size() == TRAINER_CLASS_COUNT && first == layout.text("first_trainer_class")
               ? Result()
               : Result::refusal("Trainer names open on '" + first + "'.");
}

Result verify_trainer_parties(const RomFile& rom, const LayoutProfile& layout) {
    // Pointers may not fall from one class to the next, because the reader takes each class to end
    // where the next begins. Two equal pointers are allowed and mean a class without parties.
    int lowest = layout.trainer_parties;
    for (int number = 1; number <= TRAINER_CLASS_COUNT; ++number) {
        const int at = near_target(rom, layout.trainer_parties + (number - 1) * 2);
        if (at < lowest || at >= layout.trainer_parties_end) {
            return Result::refusal(format_text("Trainer class %d's party is at $%05X.", number,
                                               static_cast<unsigned>(at)));
        }
        lowest = at;
    }
    const auto classes = read_trainer_parties(rom, layout);
    // This has to stand before the first party is taken below, which needs the first class to have
    // one.
    if (classes.front().empty() || classes.back().empty()) {
        return Result::refusal("A trainer class at the end of the table carries no parties.");
    }
    const std::vector<PartyMember>& first = classes.front().front().members;
    return first == FIRST_TRAINER_PARTY
               ? Result()
               : Result::refusal("Youngster's first party reads " + text_of_party(first) + ".");
}

Result verify_trainer_ai(const RomFile& rom, const LayoutProfile& layout) {
    const std::vector<Bytes> choices = read_move_choices(rom, layout);
    const std::vector<TrainerAi> routines = read_trainer_ai(rom, layout);
    // Both readers give exactly one entry for each class, so i fits either list.
    for (std::size_t i = 0; i < TRAINER_CLASS_COUNT; ++i) {
        const int number = static_cast<int>(i) + 1;
        // A class without layers passes, as there is nothing to test.
        for (const int layer : choices[i]) {
            if (layer < 1 || layer > TRAINER_AI_LAYER_COUNT) {
                return Result::refusal(
                    format_text("Trainer class %d runs AI layer %d.", number, layer));
            }
        }
        // An empty name means that the routine's address is not one known for this edition.
        if (routines[i].routine.empty()) {
            return Result::refusal(
                format_text("Trainer class %d's AI routine is not named.", number));
        }
    }
    return check_special_moves(read_trainer_parties(rom, layout));
}

Result verify_trainer_music(const RomFile& rom, const LayoutProfile& layout) {
    constexpr int LIST_END = 255, THREE_CHANNELS = 128;
    struct ClassList {
        const char* name;
        LayoutNumber Places::*place;
    };
    constexpr ClassList LISTS[] = {{"female_trainer_list", &Places::female_trainer_list},
                                   {"evil_trainer_list", &Places::evil_trainer_list}};
    for (const auto& [name, place] : LISTS) {
        const std::vector<int> classes = read_class_list(rom, layout.*place);
        // The reader stops at the end byte or at its own limit, and its result does not tell
        // which. It gives one class for each byte, so after three classes the end byte must stand
        // at place + 3.
        if (classes.empty() ||
            rom.u8(std::int64_t{layout.*place} + std::ssize(classes)) != LIST_END) {
            return Result::refusal(format_text("%s does not end on -1.", name));
        }
        for (const int number : classes) {
            // The reader has already taken OPPONENT_ID_OFFSET off, so an opponent byte at or below
            // it shows up here as a class under 1.
            if (number < 1 || number > TRAINER_CLASS_COUNT) {
                return Result::refusal(format_text("%s names class %d.", name, number));
            }
        }
    }
    // The loop above has refused an empty list, so front has an element.
    if (read_class_list(rom, layout.female_trainer_list).front() != FEMALE_TRAINER_FIRST) {
        return Result::refusal("FemaleTrainerList does not open on Lass.");
    }
    for (const int song : {layout.meet_evil_trainer_music, layout.meet_female_trainer_music,
                           layout.meet_male_trainer_music}) {
        // All three songs are looked up in one bank. A song number counts entries of the header
        // table, and the first byte of its header must be the mark of three channels.
        const int header = AUDIO_HEADER_TABLE + song * AUDIO_HEADER_ENTRY_SIZE;
        if (rom.u8(banked(MEET_TRAINER_MUSIC_BANK, header)) != THREE_CHANNELS) {
            return Result::refusal(
                format_text("Trainer music %d does not head a three-channel piece.", song));
        }
    }
    return {};
}

} // namespace tavrel::Gen1Import
