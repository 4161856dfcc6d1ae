/*
 * Turns a saved game into a record and back. The two visitors, each_stored_head and
 * each_stored_rest, serve both directions: to_record runs them with a writer and from_record with
 * a reader, so a field has one name for both. Party, boxes, world, mods and run have code of their
 * own in between. Reading goes from head to run in a fixed order, because the world needs the
 * edition that the head has brought.
 */
#include "game/core/stored_form.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_data.h"
#include "game/world/state/progress.h"

/// How a saved game is written into its slot's file, and read from files of every format so far.
///
/// A new field takes one line here. A file that lacks it leaves the value that the field begins
/// with, so older saves open. FORMAT_VERSION rises only when an older program must not read the
/// file.
namespace tavrel {

namespace {

// A file of format 1 may lack boxes without being damaged, so from_record leaves boxes_shape_valid
// true there instead of calling read_boxes.
constexpr int FIRST_FORMAT_WITH_BOXES = 2;

/// Fields before and after those that have a form of their own.
template <typename Save, typename Visitor>
void each_stored_head(Save& save, Visitor&& visit) {
    // These names are the file's format. Under a changed name the value in existing files is no
    // longer found, and the field silently keeps its beginning value.
    visit("game_id", save.game_id);
    visit("rom_sha1", save.rom_sha1);
    visit("slot", save.slot);
    visit("player_name", save.player_name);
    visit("player_id", save.player_id);
    visit("gender", save.gender);
    visit("game_time", save.game_time);
    visit("label", save.label);
}
template <typename Save, typename Visitor>
void each_stored_rest(Save& save, Visitor&& visit) {
    visit("current_box", save.current_box);
    visit("hall_of_fame", save.hall_of_fame, StoredList{HallOfFameTeam::MAX_RECORDS_GEN1});
    visit("link_record", save.link_record);
    visit("mystery_gift", save.mystery_gift);
    visit("brennock", save.brennock);
    visit("saved_at", save.saved_at);
    visit("reset_count", save.reset_count);
    visit("save_file_exists", save.save_file_exists);
    visit("box_names", save.box_names, StoredList{Gen2SaveData::BOX_COUNT});
    visit("mailbox", save.mailbox, StoredList{Gen2SaveMail::CAPACITY});
}

/// A member that cannot be read keeps its place.
std::vector<Gen2SaveMon> read_party(const List& list) {
    std::vector<Gen2SaveMon> party;
    party.reserve(list.size());
    for (const Value& mon : list) {
        party.push_back(Gen2SaveMon::from_record(mon));
    }
    return party;
}

void read_boxes(const Value& stored, Gen2SaveData& save) {
    const List& boxes = as_list(stored);
    save.boxes_shape_valid = boxes.size() == Gen2SaveData::BOX_COUNT;
    // A list of 13 boxes is still read as far as it goes, and one of 15 loses its last; in both
    // cases the flag above is already false.
    for (std::size_t i = 0; i < std::min(boxes.size(), save.boxes.size()); ++i) {
        if (boxes[i].is_array()) {
            save.boxes[i] = Gen2SaveBox::from_stored(boxes[i]);
        } else {
            // This box stays empty and the ones after it keep their numbers. The flag stops the
            // loss from being written over the file.
            save.boxes_shape_valid = false;
        }
    }
}

/// Records of mods, by id; everything else is dropped.
Record read_mod_records(const Record& row) {
    Record mods;
    for (const auto& entry : row) {
        if (Gen2SaveData::is_mod_id(entry.key()) && entry.value().is_object()) {
            mods.emplace(entry.key(), entry.value());
        }
    }
    return mods;
}

void read_run(const Record& run, Gen2SaveData& save) {
    const StoredReader read{run};
    read("seed", save.run_seed);
    read("mods", save.run_mods);
    std::erase_if(save.run_mods, [](const auto& mod) { return !Gen2SaveData::is_mod_id(mod.id); });
    save.run_options = read_mod_records(record_of(run, "mod_options"));
    // to_record writes an empty record for a run without rules, so an empty one leaves the pointer
    // null here.
    if (const Record& rules = record_of(run, "rules"); !rules.empty()) {
        save.run_rules = std::make_shared<Gen2Rules>(Gen2Rules::parse(rules));
    }
}

void read_world(const Record& world, Gen2SaveData& save) {
    if (world.empty()) {
        return;
    }
    Gen2WorldState& state = save.world.emplace(Gen2WorldSnapshot::from_record(world)).world_state;
    // The habits are not read from the record but chosen by the edition. That is why
    // each_stored_head must have filled in game_id before this runs.
    state.habits = &StateHabits::of_edition(save.game_id);
    if (state.habits->tarsel_waits) {
        state.set(&WorldValues::beat_tarsel, has_beaten_tarsel(state)); // older saves lack it
    }
}

} // namespace

Record Gen2SaveData::to_record() const {
    // Writes the constant and not the member format_version: a game read from format 3 goes out as
    // format 6.
    Record row{{"format_version", FORMAT_VERSION}};
    const StoredWriter write{row};
    each_stored_head(*this, write);
    write("party", party);
    write("contest_stashed_party", contest_stashed_party);
    List stored_boxes;
    for (const Gen2SaveBox& box : boxes) {
        stored_boxes.push_back(box.to_stored());
    }
    row.emplace("boxes", std::move(stored_boxes));
    each_stored_rest(*this, write);
    // An empty record stands for no world, and read_world takes it as such.
    row.emplace("world", world ? world->to_record() : Record{});
    row.emplace("mods", mods);
    row.emplace("run", Record{{"seed", run_seed},
                              {"mods", to_stored(run_mods)},
                              {"mod_options", run_options},
                              {"rules", run_rules ? run_rules->to_dict() : Record{}}});
    return row;
}

Gen2SaveData::Reading Gen2SaveData::from_record(const Value& stored) {
    if (!stored.is_object()) {
        return {Result::refusal("save data is not an object")};
    }
    const Record& row = stored.get_object();
    // A record without a version gets -1, which lies below the first format, so it is refused like
    // one that is too new.
    const auto version = int_of(row, "format_version", -1);
    if (version < LEGACY_FORMAT_VERSION || version > FORMAT_VERSION) {
        return {Result::refusal("unsupported save format " + std::to_string(version))};
    }
    Reading reading;
    reading.migrated = version != FORMAT_VERSION;
    Gen2SaveData& save = reading.save;
    each_stored_head(save, StoredReader{row});
    save.party = read_party(list_of(row, "party"));
    save.contest_stashed_party = read_party(list_of(row, "contest_stashed_party"));
    // A record of format 1 that has boxes all the same gets them read, and with that also the
    // check of their number.
    if (version >= FIRST_FORMAT_WITH_BOXES || has(row, "boxes")) {
        read_boxes(value_of(row, "boxes"), save);
    }
    each_stored_rest(save, StoredReader{row});
    // A damaged file may hold a negative count; it starts again from 0.
    save.reset_count = std::max(save.reset_count, 0);
    read_world(record_of(row, "world"), save);
    save.mods = read_mod_records(record_of(row, "mods"));
    read_run(record_of(row, "run"), save);
    return reading;
}

} // namespace tavrel
