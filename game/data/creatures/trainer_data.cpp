/*
 * Turns stored trainer rows into TrainerClass values. The constructor gives classes_ a reader that
 * picks one of two row shapes by the cartridge's habits: a class with a list of trainers, or a
 * single trainer whose row holds its own party. Both shapes share party_of(), so callers of
 * trainer_class(), trainer_party() and trainer_encounter_music() need not know which was read. The
 * raw record and the battle tower bypass that conversion and come straight from the tables.
 */
#include "game/data/creatures/trainer_data.h"

#include "game/data/cartridge_habits.h"
#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/field/events.h"
#include "game/import/codecs/vell_palette.h"

namespace tavrel {

namespace {

// An absent "lone" becomes ALWAYS and not 0, since 0 would tie the move to a battle whose
// lone-attack number is 0. The starter list keeps its stored order.
SpecialMove special_move_of(const Record& row) {
    SpecialMove special{small_int_of(row, "member"),
                        small_int_of(row, "slot"),
                        small_int_of(row, "move"),
                        small_int_of(row, "lone", SpecialMove::ALWAYS),
                        {}};
    for (const Value& entry : list_of(row, "starter")) {
        const Record& starter = as_record(entry);
        special.by_starter.push_back(
            {small_int_of(starter, "species"), small_int_of(starter, "move")});
    }
    return special;
}

// Takes either an entry of a class's "trainers" list or a whole stand-alone trainer row, so the
// field names must stay the same in both.
TrainerParty party_of(const Record& row) {
    TrainerParty party{text_of(row, "name"), small_int_of(row, "type"), {}, {}};
    for (const Value& entry : list_of(row, "party")) {
        const Record& mon = as_record(entry);
        // The values are matched to TrainerMon by position. Reordering the struct's int fields
        // would swap them here without any error.
        party.party.push_back({small_int_of(mon, "level"), small_int_of(mon, "species"),
                               small_int_of(mon, "item"), small_int_of(mon, "iv"),
                               numbers_of(mon, "moves")});
    }
    for (const Value& entry : list_of(row, "special_moves")) {
        party.special_moves.push_back(special_move_of(as_record(entry)));
    }
    return party;
}

// Fills the fields of the first two generations; items, ai_flags, base_money and double_battle
// keep their defaults here and are set in gen3_trainer_of().
TrainerAttributes attributes_of(const Record& row) {
    TrainerAttributes attributes;
    attributes.item1 = small_int_of(row, "item1");
    attributes.item2 = small_int_of(row, "item2");
    attributes.base_reward = small_int_of(row, "base_reward");
    attributes.ai_move_weights = small_int_of(row, "ai_move_weights");
    attributes.ai_item_switch = small_int_of(row, "ai_item_switch");
    attributes.ai_layers = numbers_of(row, "ai_layers");
    attributes.ai_count = small_int_of(row, "ai_count");
    attributes.ai_routine = text_of(row, "ai_routine");
    return attributes;
}

TrainerClass class_of(const Record& row, std::int64_t number, int common_dvs) {
    TrainerClass trainers;
    trainers.number = static_cast<int>(number);
    trainers.name = text_of(row, "name");
    // Stored order is kept, because trainer_party() finds a trainer by its place in this list.
    for (const Value& entry : list_of(row, "trainers")) {
        trainers.parties.push_back(party_of(as_record(entry)));
    }
    trainers.attributes = attributes_of(record_of(row, "attributes"));
    // A common value of 0 or more overrides the row. A negative one lets the row decide: with -1
    // and no stored "dvs" the class gets 0xFFFF.
    trainers.dvs =
        common_dvs >= 0 ? common_dvs : small_int_of(row, "dvs", TrainerClass::PERFECT_DVS);
    trainers.encounter_music = small_int_of(row, "encounter_music", -1);
    const List& colors = list_of(row, "palette");
    // Fewer than two colours cannot make a pair, so such a class is shown in monochrome.
    trainers.palette = colors.size() < 2 ? VellPalette::monochrome() : pair_palette(colors);
    trainers.own_pic_tiles = small_int_of(record_of(row, "pic"), "tiles");
    return trainers;
}

// The party and the attributes are read from the row itself, not from nested "trainers" or
// "attributes" entries, and parties ends up with exactly one element.
TrainerClass gen3_trainer_of(const Record& row, std::int64_t number) {
    constexpr int TILE_SIDE = 8;
    TrainerClass trainer;
    trainer.number = static_cast<int>(number);
    trainer.name = text_of(row, "name");
    trainer.parties.push_back(party_of(row));
    const List& items = list_of(row, "items");
    // The loop is bounded by the array's four places and not by the list, so a longer stored list
    // cannot write beyond it.
    for (std::size_t i = 0; i < trainer.attributes.items.size(); ++i) {
        trainer.attributes.items[i] = as_small_int(value_at(items, static_cast<std::int64_t>(i)));
    }
    // A flag in bit 31 makes the int negative: 0x80000000 becomes -2147483648 with its bits
    // unchanged. Test single bits, not the sign or size.
    trainer.attributes.ai_flags = static_cast<int>(int_of(row, "ai_flags")); // all 32 bits
    trainer.attributes.base_money = small_int_of(row, "base_money");
    trainer.attributes.double_battle = flag_of(row, "double_battle");
    // Set explicitly, because the struct's default is PERFECT_DVS.
    trainer.dvs = 0;
    trainer.encounter_music = small_int_of(row, "encounter_music", -1);
    trainer.palette = colors_of(list_of(row, "palette"));
    trainer.own_pic_tiles = small_int_of(record_of(row, "pic"), "tiles");
    trainer.class_number = small_int_of(row, "class");
    trainer.class_name = text_of(row, "class_name");
    trainer.female = flag_of(row, "female");
    trainer.picture = small_int_of(row, "picture", -1);
    trainer.pic_size = small_int_of(row, "pic_size");
    const Record& place = record_of(row, "pic_coordinates");
    const int tiles = small_int_of(place, "size"); // two half bytes
    // The high half byte comes first, and both count tiles of 8 pixels: 0x86 gives 64 and 48.
    trainer.pic_place = {{(tiles >> 4 & 15) * TILE_SIDE, (tiles & 15) * TILE_SIDE},
                         small_int_of(place, "y_offset")};
    return trainer;
}

} // namespace

TrainerData::TrainerData(const GameData& data)
    : GameTopic(data),
      classes_(tables(), ContentKind::TRAINER, Section::TRAINERS,
               [this](const Record& row, std::int64_t number) {
                   // The habits are asked whenever a row is converted. The lambda holds this, so a
                   // copy or move of the object would need a reader of its own.
                   return habits().trainers_stand_alone
                              ? gen3_trainer_of(row, number)
                              : class_of(row, number, habits().trainer_dvs);
               }) {}

SharedRecord TrainerData::trainer_record(int number) const {
    return tables().numbered(ContentKind::TRAINER, Section::TRAINERS, number);
}

int TrainerData::trainer_count() const {
    return static_cast<int>(tables().list(Section::TRAINERS).size());
}

const TrainerParty* TrainerData::trainer_party(int number, int index) const {
    // A number without a class leads to an empty list of parties, so any index then gives null.
    // The pointer leads into the class that classes_ handed out and is good only as long as that
    // class is.
    const std::vector<TrainerParty>& parties = trainer_class(number).parties;
    return index >= 0 && index < static_cast<int>(parties.size()) ? &parties[index] : nullptr;
}

Sound TrainerData::trainer_encounter_music(int number) const {
    const int track = trainer_class(number).encounter_music;
    // Track 0 counts as silence just like -1, so both give an empty Sound.
    if (track <= 0) {
        return {};
    }
    return data_.sounds().own_music(track, Gen1Layout::MEET_TRAINER_MUSIC_BANK);
}

bool TrainerData::has_battle_tower() const {
    return !battle_tower().empty();
}

const Record& TrainerData::battle_tower() const {
    return tables().record(Section::BATTLE_TOWER);
}

ByteView TrainerData::battle_tower_mon(int group, int index) const {
    // The group picks a list and the index a record within it; tables().bytes() then uses that
    // record to find the creature's bytes in the section.
    const List& mons = as_list(value_at(list_of(battle_tower(), "mons"), group));
    return tables().bytes(Section::BATTLE_TOWER, record_at(mons, index));
}

} // namespace tavrel
