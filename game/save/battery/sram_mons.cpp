/*
 * Turns a cartridge's list of creatures into save creatures and back, changing as few of the
 * file's bytes as it can. Reading takes each record through the form, repairs it with mended and
 * then adds the two names. Writing first reads the same list, so that the save is compared with
 * repaired creatures, and copies the old record of everyone who still matches. The others are
 * written anew through the form.
 */
#include "game/save/battery/sram_mons.h"

#include <algorithm>

#include "game/core/numbers.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/game_data.h"
#include "game/growth/experience.h"
#include "game/growth/status.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/gen2_text.h"
#include "game/save/mod_content.h"
#include "game/save/save_data.h"
#include "game/save/save_validator.h"

namespace tavrel {

namespace {

constexpr const char* UNNAMED_PLAYER = "PLAYER";

// A count above the capacity is not believed; the species are then counted up to the end mark.
// With room for 6, a count of 200 and the species 25, 30, 255, the answer is 2.
int count_of(const SramBytes& file, const SramMonList& list) {
    int count = file.u8(list.at);
    if (count > list.capacity) {
        count = 0;
        while (count < list.capacity && file.u8(list.species(count)) != SramMonList::END) {
            ++count;
        }
    }
    return count;
}

/// Moves that exist, without gaps. An empty slot has no PP.
void close_gaps(Gen2SaveMon& mon, const GameData& data) {
    // The slots are cleared before they are refilled, so the old ones are read from a copy. Known
    // moves in slots 2 and 4 end up in 1 and 2, with their PP and PP ups.
    const Gen2SaveMon before = mon;
    mon.moves = mon.pp = mon.pp_ups = {};
    int free = 0;
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        if (before.moves[slot] != 0 && data.moves().move(before.moves[slot]).number != 0) {
            mon.moves[free] = before.moves[slot];
            mon.pp[free] = before.pp[slot];
            mon.pp_ups[free++] = before.pp_ups[slot];
        }
    }
}

} // namespace

void SramMonForm::put_name(SramBytes& file, int at, const std::string& text) const {
    constexpr int LENGTH = SramMonList::NAME_LENGTH, CODES = 256;
    // Compares the decoded text, not the codes, so a name that already reads right keeps its
    // bytes.
    if (name(file, at) == text) {
        return;
    }
    file.put_name(at, LENGTH, encode(text), Gen2Text::TERMINATOR);
    if (name(file, at) == text) {
        return;
    }
    // Whoever comes from abroad, or from somebody in the story, has codes in his name that nobody
    // can type.
    Bytes codes;
    // Takes the longest character that the rest of the text starts with, since one character's
    // text may begin another's. Each round removes at least one byte, so the loop ends.
    for (std::string_view left = text; !left.empty();) {
        std::size_t longest = 0;
        int found = 0;
        for (int code = 0; code < CODES; ++code) {
            const std::string_view word = character(code);
            if (code != Gen2Text::TERMINATOR && word.size() > longest && left.starts_with(word)) {
                longest = word.size();
                found = code;
            }
        }
        // Without a match, or with room for nothing but the terminator, what the first attempt
        // wrote stays.
        if (longest == 0 || codes.size() + 1 == LENGTH) {
            return;
        }
        codes.push_back(static_cast<std::uint8_t>(found));
        left.remove_prefix(longest);
    }
    file.put_name(at, LENGTH, codes, Gen2Text::TERMINATOR);
}

std::optional<Gen2SaveMon> mended(Gen2SaveMon mon, const GameData& data) {
    if (mon.species <= 0 || data.creatures().species(mon.species).number == 0) {
        return std::nullopt;
    }
    const int level = std::clamp(mon.level, 1, Gen2Experience::MAX_LEVEL);
    // True only if the clamp moved the level: exchange returns the old one, so a level of 0
    // becomes 1 and counts as changed.
    const bool grows = std::exchange(mon.level, level) != level;
    if (mon.stats && (grows || is_one_of(0, mon.stats->values))) {
        calc_stats(mon, data);
    }
    if (!Gen2SaveValidator::is_valid_status(mon.status)) {
        mon.status = Gen2Status::NONE;
    }
    if (mon.item != 0 && data.items().item(mon.item).number == 0) {
        mon.item = 0;
    }
    close_gaps(mon, data);
    ModContent::settle(mon, data);
    return mon;
}

std::string mended_player_name(std::string name) {
    // The limit is in codes, but whole characters are cut, so none is split.
    while (Gen2Text::encoded_length(name) > Gen2SaveData::MAX_PLAYER_NAME) {
        name = first_characters(name, character_count(name) - 1);
    }
    return name.empty() ? UNNAMED_PLAYER : name;
}

bool reads_the_same(Gen2SaveMon a, Gen2SaveMon b) {
    a.mail.reset();
    b.mail.reset();
    return a == b;
}

// An entry of places belongs to the creature at the same index of mons. If only the second of
// three cannot be named, places is 0, 2 and nameless is 1.
SramMons read_mons(const SramBytes& file, const SramMonList& list, const SramMonForm& form,
                   const GameData& data) {
    SramMons found;
    const int count = count_of(file, list);
    for (int index = 0; index < count; ++index) {
        const int listed = file.u8(list.species(index));
        auto mon = mended(form.read(file, list.record(index), listed), data);
        if (!mon) {
            found.nameless.push_back(index);
            continue;
        }
        mon->original_trainer = form.name(file, list.trainer(index));
        mon->nickname = form.name(file, list.nickname(index));
        found.mons.push_back(std::move(*mon));
        found.places.push_back(index);
    }
    return found;
}

void write_mons(SramBytes& file, const SramMonList& list, const SramMonForm& form,
                const GameData& data, const std::vector<Gen2SaveMon>& mons,
                const std::string& player) {
    SramMons there = read_mons(file, list, form, data);
    // Number and order must match too. Then nothing is written, and nameless records survive.
    if (std::ranges::equal(there.mons, mons, reads_the_same)) {
        return; // and with it what no reader understands
    }
    // Old records come from this copy, since the loop overwrites places that later creatures still
    // need: when the first two swap, the first record is replaced before the second turn asks for
    // it.
    const SramBytes before = file;
    const auto keep = [&](int from, int to, int count) {
        std::copy_n(before.raw.begin() + from, count, file.raw.begin() + to);
    };
    const int count = static_cast<int>(mons.size());
    file.put8(list.at, count);
    // One byte more than the capacity, so that a full list has its end mark too.
    file.fill(list.species(0), list.capacity + 1, SramMonList::END);
    file.fill(list.record(0), list.capacity * list.record_size, 0);
    for (int index = 0; index < list.capacity; ++index) {
        if (index >= count) {
            form.put_name(file, list.trainer(index), "");
            form.put_name(file, list.nickname(index), "");
            continue;
        }
        const Gen2SaveMon& mon = mons[index];
        file.put8(list.species(index), form.listed(mon));
        const auto same = std::ranges::find_if(
            there.mons, [&](const Gen2SaveMon& other) { return reads_the_same(other, mon); });
        if (same != there.mons.end()) {
            // Once somebody nameless was skipped, an index into mons is no longer a place in the
            // file; places translates it.
            const int place = there.places[same - there.mons.begin()];
            keep(list.record(place), list.record(index), list.record_size);
            keep(list.trainer(place), list.trainer(index), SramMonList::NAME_LENGTH);
            keep(list.nickname(place), list.nickname(index), SramMonList::NAME_LENGTH);
            *same = Gen2SaveMon::missing(); // a twin has a record of his own
            continue;
        }
        form.write(file, list.record(index), mon);
        form.put_name(file, list.trainer(index),
                      mon.original_trainer.empty() ? player : mon.original_trainer);
        form.put_name(file, list.nickname(index), display_name(mon, data));
    }
}

std::string told_of_nameless(const std::vector<int>& places, const std::string& where) {
    if (places.empty()) {
        return {};
    }
    std::string text = places.size() == 1 ? "place " : "places ";
    for (std::size_t i = 0; i < places.size(); ++i) {
        // Indices count from 0, the sentence from 1: 0, 1, 4 become "places 1, 2 and 5".
        text += (i == 0                   ? ""
                 : i + 1 == places.size() ? " and "
                                          : ", ") +
                std::to_string(places[i] + 1);
    }
    return "Nobody can name the Mirelk at " + text + " of " + where + ".";
}

} // namespace tavrel
