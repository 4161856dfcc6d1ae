#include "game/data/creatures/trainer_data.h"

#include "game/data/game_data.h"
#include "game/data/reading.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/field_rules.h"
#include "game/import/codecs/vell_palette.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

std::vector<TrainerMon> party_of(const Record& row) {
    std::vector<TrainerMon> party;
    for (const Value& entry : list_of(row, "party")) {
        const Record& mon = as_record(entry);
        party.push_back({small_int_of(mon, "level"), small_int_of(mon, "species"),
                         small_int_of(mon, "item"), small_int_of(mon, "iv"),
                         numbers_of(mon, "moves")});
    }
    return party;
}

} // namespace

int TrainerData::trainer_count() const {
    return static_cast<int>(tables().list(Section::TRAINERS).size());
}

SharedRecord TrainerData::trainer(int number) const {
    return tables().numbered(ContentKind::TRAINER, Section::TRAINERS, number);
}

std::string TrainerData::trainer_name(int number) const {
    return text_of(*trainer(number), "name");
}

Palette TrainerData::trainer_palette(int number) const {
    const SharedRecord row = trainer(number);
    if (row->empty()) {
        return plain_palette();
    }
    const List& colors = list_of(*row, "palette");
    if (data_.generation() == RomRegistry::GEN3) {
        return colors_of(colors);
    }
    return colors.size() < 2 ? VellPalette::monochrome() : pair_palette(colors);
}

int TrainerData::trainer_party_count(int number) const {
    const SharedRecord row = trainer(number);
    return data_.generation() == RomRegistry::GEN3
               ? !row->empty()
               : static_cast<int>(list_of(*row, "trainers").size());
}

std::optional<TrainerParty> TrainerData::trainer_party(int number, int index) const {
    const SharedRecord row = trainer(number);
    if (data_.generation() == RomRegistry::GEN3) {
        if (row->empty() || index != 0) {
            return std::nullopt;
        }
        return TrainerParty{
            text_of(*row, "name"), small_int_of(*row, "type"), party_of(*row), {}, row};
    }
    const Value& stored = value_at(list_of(*row, "trainers"), index);
    if (!stored.is_object()) {
        return std::nullopt;
    }
    const Record& chosen = stored.get_object();
    return TrainerParty{text_of(chosen, "name"), small_int_of(chosen, "type"), party_of(chosen),
                        list_of(chosen, "special_moves"), nullptr};
}

std::optional<TrainerAttributes> TrainerData::trainer_attributes(int number) const {
    const SharedRecord row = trainer(number);
    if (row->empty()) {
        return std::nullopt;
    }
    TrainerAttributes attributes;
    if (data_.generation() == RomRegistry::GEN3) {
        attributes.items = numbers_of(*row, "items");
        attributes.ai_flags = small_int_of(*row, "ai_flags");
        attributes.base_money = small_int_of(*row, "base_money");
        attributes.double_battle = flag_of(*row, "double_battle");
        return attributes;
    }
    const Record& stored = record_of(*row, "attributes");
    attributes.item1 = small_int_of(stored, "item1");
    attributes.item2 = small_int_of(stored, "item2");
    attributes.base_reward = small_int_of(stored, "base_reward");
    attributes.ai_move_weights = small_int_of(stored, "ai_move_weights");
    attributes.ai_item_switch = small_int_of(stored, "ai_item_switch");
    attributes.ai_layers = numbers_of(stored, "ai_layers");
    attributes.ai_count = small_int_of(stored, "ai_count");
    attributes.ai_routine = text_of(stored, "ai_routine");
    return attributes;
}

int TrainerData::trainer_dvs(int number) const {
    switch (data_.generation()) {
        case RomRegistry::GEN3:
            return 0;
        case RomRegistry::GEN1:
            return Gen1Layout::TRAINER_DVS;
        default:
            return small_int_of(*trainer(number), "dvs", Gen2SaveMon::PERFECT_DVS);
    }
}

Record TrainerData::trainer_encounter_music(int number) const {
    const int track = small_int_of(*trainer(number), "encounter_music", -1);
    if (track <= 0 || data_.generation() == RomRegistry::GEN3) {
        return {};
    }
    return data_.generation() == RomRegistry::GEN1
               ? data_.gen1_sound(Gen1Layout::MEET_TRAINER_MUSIC_BANK, track)
               : data_.world_audio("music", track);
}

bool TrainerData::has_battle_tower() const {
    return !battle_tower().empty();
}

const Record& TrainerData::battle_tower() const {
    return tables().record(Section::BATTLE_TOWER);
}

ByteView TrainerData::battle_tower_mon(int group, int index) const {
    const List& mons = as_list(value_at(list_of(battle_tower(), "mons"), group));
    return tables().bytes(Section::BATTLE_TOWER, record_at(mons, index));
}

} // namespace tavrel
