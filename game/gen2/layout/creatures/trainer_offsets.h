#pragma once

#include "game/gen2/layout/creatures/battle_tower.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/trainers.h"
#include "game/gen2/layout/layout_profile.h"
#include "game/gen2/layout/texts/service_texts.h"

/// Where the records of trainer classes and of the battle tower lie. Everything here answers ABSENT
/// where the edition lacks the table.
namespace tavrel::Gen2Layout {

inline int trainer_class_count(const LayoutProfile& layout) {
    return layout.trainer_classes;
}

// Classes count from 1.
inline int trainer_pic_pointer_offset(const LayoutProfile& layout, int trainer_class) {
    return record_offset(layout.trainer_pic_pointers, trainer_class - 1, PIC_POINTER_SIZE);
}
inline int trainer_party_pointer_offset(const LayoutProfile& layout, int trainer_class) {
    return record_offset(layout.trainer_parties, trainer_class - 1, TRAINER_PARTY_POINTER_SIZE);
}
inline int trainer_attributes_offset(const LayoutProfile& layout, int trainer_class) {
    return record_offset(layout.trainer_attributes, trainer_class - 1, TRAINER_ATTRIBUTES_SIZE);
}
inline int trainer_dvs_offset(const LayoutProfile& layout, int trainer_class) {
    return record_offset(layout.trainer_dvs, trainer_class - 1, TRAINER_DVS_SIZE);
}

// These two tables have an entry before that of class 1.
inline int trainer_palette_offset(const LayoutProfile& layout, int trainer_class) {
    return record_offset(layout.trainer_palettes, trainer_class, 4);
}
inline int trainer_encounter_music_offset(const LayoutProfile& layout, int trainer_class) {
    return record_offset(layout.trainer_encounter_music, trainer_class, 1);
}

inline bool has_battle_tower(const LayoutProfile& layout) {
    return layout.battle_tower.trainers >= 0;
}
inline int battle_tower_mon_offset(const LayoutProfile& layout, int group, int index) {
    return record_offset(layout.battle_tower.mons, group * BATTLETOWER_NUM_UNIQUE_MON + index,
                         BATTLETOWER_MON_BYTES);
}

/// Stub of what a trainer says; `kind` counts in BATTLETOWER_TEXT_KINDS.
inline int battle_tower_text_offset(const LayoutProfile& layout, bool female, int trainer,
                                    int kind) {
    const int row = (female ? BATTLETOWER_MALE_TEXTS : 0) + trainer;
    const int kinds = static_cast<int>(BATTLETOWER_TEXT_KINDS.size());
    return record_offset(layout.battle_tower.trainer_text, row * kinds + kind, TEXT_FAR_STUB_BYTES);
}

} // namespace tavrel::Gen2Layout
