/*
 * Changes a saved game in memory: it places new creatures, marks species as caught, names boxes,
 * moves letters and keeps the mods' records. Nothing here reads or writes a file. New creatures go
 * through add_party_or_box, which asks deposit_box_slot whether the current box has room;
 * add_anywhere repeats that with current_box turned from box to box. The letter methods check
 * their indexes before they touch anything, so false leaves party and mailbox as they were.
 */
#include "game/save/save_data.h"

#include <algorithm>

#include "game/core/json.h"
#include "game/gen2/layout/creatures/glyvane.h"
#include "game/growth/stats.h"
#include "game/growth/stored_mon.h"
#include "game/world/state/creature_records.h"

namespace tavrel {

namespace {

bool is_fit(const Gen2SaveMon& mon) {
    return !mon.is_missing() && mon.hp > 0;
}

} // namespace

void Gen2SaveData::copy_from(const Gen2SaveData& source) {
    const int resets = reset_count;
    const bool exists = save_file_exists;
    *this = source;
    // Put back because the assignment above overwrites the whole record: a new field is taken over
    // unless it is kept aside here, too.
    reset_count = resets;
    save_file_exists = exists;
}

Gen2SaveData::Place Gen2SaveData::add_party_or_box(Gen2SaveMon mon, const GameData& data) {
    if (party.size() < MAX_PARTY) {
        party.push_back(std::move(mon));
        return {{}, static_cast<int>(party.size()) - 1};
    }
    Place place = deposit_box_slot();
    if (place) {
        deposited(mon, data);
        // deposit_box_slot has only shown that there is room. Its slot lies behind the last
        // creature, while this one goes to the front, so the slot is replaced by what put()
        // returns.
        place.slot = boxes[current_box].put(std::move(mon), 0);
    }
    return place;
}

Gen2SaveData::Place Gen2SaveData::add_anywhere(const Gen2SaveMon& mon, const GameData& data) {
    const int current = current_box;
    Place place = add_party_or_box(mon, data);
    for (int next = 1; !place && next < BOX_COUNT; ++next) {
        // Wraps round behind the last box: from box 12 it tries 13, then 0, 1 and so on up to 11.
        // Each try gets its own copy, since it consumes the creature.
        current_box = (current + next) % BOX_COUNT;
        place = add_party_or_box(mon, data);
    }
    current_box = current;
    return place;
}

Gen2SaveData::Place Gen2SaveData::deposit_box_slot() const {
    const int slot = boxes[current_box].first_empty_slot();
    if (slot < 0) {
        return {Result::failure(refusals::STORAGE_FULL)};
    }
    return {{}, -1, current_box, slot};
}

int Gen2SaveData::box_free_space() const {
    return Gen2SaveBox::CAPACITY - boxes[current_box].occupied_count();
}

void Gen2SaveData::note_owned(const Gen2SaveMon& mon) {
    if (mon.is_egg || mon.is_missing() || !world) {
        return;
    }
    set_species_caught(world->world_state, mon.species);
    if (mon.species == Gen2Layout::GLYVANE_SPECIES) {
        update_glyvane_dex(world->world_state, Gen2Stats::glyvane_letter(mon.dvs));
    }
}

void Gen2SaveData::note_all_owned() {
    std::ranges::for_each(party, [this](const auto& mon) { note_owned(mon); });
    for (const Gen2SaveBox& box : boxes) {
        std::ranges::for_each(box.mons, [this](const auto& mon) { note_owned(mon); });
    }
}

bool Gen2SaveData::others_all_fainted(int party_index) const {
    for (int index = 0; const Gen2SaveMon& mon : party) {
        // The index moves on even for the member that is left out. An index outside the party
        // leaves nobody out, and an empty party gives true.
        if (index++ != party_index && is_fit(mon)) {
            return false;
        }
    }
    return true;
}

std::string Gen2SaveData::box_name(int index) const {
    if (index < 0 || index >= BOX_COUNT) {
        return {};
    }
    const bool named = index < static_cast<int>(box_names.size()) && !box_names[index].empty();
    // The list may be shorter than the number of boxes until set_box_name fills it up, so the size
    // is checked before the name is looked at.
    return named ? box_names[index].str() : "BOX" + std::to_string(index + 1);
}

bool Gen2SaveData::set_box_name(int index, std::string_view name) {
    if (index < 0 || index >= BOX_COUNT) {
        return false;
    }
    box_names.resize(BOX_COUNT);
    box_names[index] = name;
    return true;
}

bool Gen2SaveData::send_mail_to_pc(int party_index) {
    if (party_index < 0 || party_index >= static_cast<int>(party.size()) ||
        !party[party_index].mail || mailbox.size() >= Gen2SaveMail::CAPACITY) {
        return false;
    }
    // The exchange leaves the optional empty, which a plain move would not do.
    mailbox.push_back(*std::exchange(party[party_index].mail, std::nullopt));
    party[party_index].item = 0;
    return true;
}

bool Gen2SaveData::delete_mail_from_pc(int index) {
    if (index < 0 || index >= static_cast<int>(mailbox.size())) {
        return false;
    }
    mailbox.erase(mailbox.begin() + index);
    return true;
}

bool Gen2SaveData::move_mail_from_pc_to_party(int index, int party_index) {
    if (index < 0 || index >= static_cast<int>(mailbox.size()) || party_index < 0 ||
        party_index >= static_cast<int>(party.size()) || party[party_index].is_missing()) {
        return false;
    }
    party[party_index].item = mailbox[index].item;
    party[party_index].mail = std::move(mailbox[index]);
    return delete_mail_from_pc(index);
}

bool Gen2SaveData::is_mod_id(std::string_view id) {
    const auto plain = [](char c) { return (c >= 'a' && c <= 'z') || (c >= '0' && c <= '9'); };
    return !id.empty() && plain(id[0]) &&
           std::ranges::all_of(id, [&](char c) { return plain(c) || c == '_' || c == '-'; });
}

Result Gen2SaveData::set_mod_data(const std::string& id, const Record& value) {
    if (!is_mod_id(id)) {
        return Result::failure("invalid_mod_save_id", id);
    }
    if (value.empty()) {
        if (const auto entry = mods.find(id); entry != mods.end()) {
            mods.stable_erase(entry);
        }
        return {};
    }
    // A value may take 65536 bytes, but not one more. Parsing it inside four lists shows that its
    // depth still passes once it lies within the whole file.
    const std::string text = write_json(value, JsonKeys::KEEP, JsonShape::ONE_LINE);
    // In the file it lies a few levels deeper.
    if (text.size() > MAX_MOD_BYTES || !parse_json("[[[[" + text + "]]]]")) {
        return Result::failure("mod_save_too_large", id);
    }
    mods[id] = value;
    return {};
}

} // namespace tavrel
