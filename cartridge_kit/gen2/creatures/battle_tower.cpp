/*
 * Builds the battle tower, which only the third edition has, from tower.txt. read_tower gathers
 * guests, team and the labels of the speeches, while the speeches themselves are placed as they
 * are read. The writers then fill tables of fixed size, going round lists that are shorter than
 * the cartridge wants. An empty list of guests is the sign that reading failed, and then no table
 * is written.
 */
#include <algorithm>

#include "cartridge_kit/gen2/creatures/stored_creature.h"
#include "cartridge_kit/land/walkers.h"
#include "cartridge_kit/script/text_lines.h"
#include "cartridge_kit/terminators.h"
#include "game/core/text.h"

namespace tavrel {

namespace {

// tower.txt must name exactly GUESTS guests, but its team may be shorter than TEAM, as write_team
// repeats it.
constexpr std::size_t GUESTS = 70, TEAM = 21;
// So many men and women speak in the cartridge. The file needs only one of each.
constexpr int LEVELS = 10, MEN = 25, WOMEN = 15;
constexpr std::size_t NAME_FIELD = 10, LEVEL_FIELD = 8;

/// What country/tower.txt tells.
struct Tower {
    std::vector<std::string> guests;
    std::vector<TrainedCreature> team;
    std::vector<std::string> men, women; ///< labels of their texts, before the kind
};

void place_speech(Gen2Kit& kit, const std::string& label, const Statement& statement) {
    const DisplayLines speech = display_lines(statement.below);
    // A faulty speech is placed all the same, so that its label exists for whatever points to it.
    if (!speech.ok) {
        kit.complain("tower.txt", speech.line, speech.message);
    }
    kit.place(label, kit.text(speech.text));
}

bool read_statement(Gen2Kit& kit, const Statement& statement, Tower& tower) {
    const std::vector<std::string_view> words = words_of(statement);
    if (words[0] == "guests") {
        // Names are added to earlier ones, so the guests can be spread over several lines.
        tower.guests.insert(tower.guests.end(), words.begin() + 1, words.end());
    } else if (words[0] == "team") {
        for (const SourceLine& line : statement.below) {
            tower.team.push_back(read_trained_creature(kit, "tower.txt", line));
        }
    } else if (words[0] == "menu" && words.size() == 2) {
        place_speech(kit, "@battle_tower.text." + std::string(words[1]), statement);
    } else if (words[0] == "man" || words[0] == "woman") {
        std::vector<std::string>& people = words[0] == "man" ? tower.men : tower.women;
        // The size is taken before the new label goes in, so men and women are each counted from
        // 0. The first man gets "tower.man.0.", and his greeting is placed as
        // "tower.man.0.greeting".
        people.push_back(
            format_text("tower.%s.%zu.", std::string(words[0]).c_str(), people.size()));
        for (const Statement& kind : statements_of(statement.below)) {
            place_speech(kit, people.back() + std::string(kind.text), kind);
        }
    } else {
        // read_tower complains for this, as it does for any line whose first word is unknown.
        return false;
    }
    return true;
}

Tower read_tower(Gen2Kit& kit) {
    Tower tower;
    const std::vector<SourceLine> lines = kit.country("tower.txt");
    for (const Statement& statement : statements_of(lines)) {
        if (!read_statement(kit, statement, tower)) {
            kit.complain("tower.txt", statement.line, "This says nothing about the tower.");
        }
    }
    // The writers take remainders by the sizes of these lists, so none of the lists may be empty.
    if (tower.guests.size() != GUESTS || tower.team.empty() || tower.men.empty() ||
        tower.women.empty()) {
        kit.complain(format_text("tower.txt must have %zu guests, a team, men and women.", GUESTS));
        tower.guests.clear();
    }
    return tower;
}

int sprite_of(std::span<const Walker> walkers, const KitTrainerClass& guest) {
    // A class without a walker of its own looks like a lass or a lad. If the walkers lack that
    // name, too, it gets sprite 1.
    const std::string name = !guest.walker.empty() ? guest.walker : guest.woman ? "lass" : "lad";
    const auto found = std::ranges::find(walkers, name, &Walker::name);
    return found == walkers.end() ? 1 : found->number;
}

void write_guests(Gen2Kit& kit, const Tower& tower) {
    const std::vector<KitTrainerClass> classes = read_trainer_classes(kit);
    const std::vector<Walker> walkers = read_walkers(kit);
    KitBlock genders, sprites, guests;
    std::vector<int> known;
    // The last class is left out. Adding to i instead of subtracting from the size keeps the
    // unsigned sum right for an empty list.
    for (std::size_t i = 0; i + 1 < classes.size(); ++i) {
        genders.add(classes[i].woman ? 1 : 0);
        sprites.add(sprite_of(walkers, classes[i]));
        if (!classes[i].trainers.empty()) {
            // Classes are numbered from 1. Those without trainers get a gender and a sprite but
            // are never given to a guest.
            known.push_back(static_cast<int>(i) + 1);
        }
    }
    for (std::size_t i = 0; i < tower.guests.size(); ++i) {
        guests.add_field(kit.string(tower.guests[i]), NAME_FIELD, END_OF_TEXT);
        // The guests take turns with the known classes: with 20 of them, guest 20 is of the same
        // class as guest 0.
        guests.add(known[i % known.size()]);
    }
    kit.place("@battle_tower.class_genders", std::move(genders));
    kit.place("@battle_tower.class_sprites", std::move(sprites));
    kit.place("@battle_tower.trainers", std::move(guests));
    kit.expect_text("battle_tower.first_trainer", tower.guests.front());
    kit.expect_text("battle_tower.last_trainer", tower.guests.back());
}

void write_team(Gen2Kit& kit, const Tower& tower) {
    const std::vector<Creature> creatures = read_creatures(kit);
    const MoveBook moves = read_moves(kit);
    KitBlock table;
    for (int level = 1; level <= LEVELS; ++level) {
        for (std::size_t i = 0; i < TEAM; ++i) {
            // This is a copy, so the next level starts from the unchanged team. With 7 members,
            // place 7 takes member 0 again, and place 20 member 6.
            TrainedCreature trained = tower.team[i % tower.team.size()];
            // The level of the round replaces whatever the file gave: round 3 means level 30.
            trained.level = level * 10;
            const auto kind = std::ranges::find(creatures, trained.species, &Creature::number);
            if (kind != creatures.end()) {
                table.add(stored_creature(kit, *kind, trained, moves, kind->name));
            }
        }
    }
    kit.place("@battle_tower.mons", std::move(table));
}

void write_speech(Gen2Kit& kit, const Tower& tower) {
    KitBlock stubs;
    // All men come before all women, each with three stubs: 75 and then 45.
    for (const auto& [people, count] : {std::pair(&tower.men, MEN), {&tower.women, WOMEN}}) {
        for (std::size_t i = 0; i < static_cast<std::size_t>(count); ++i) {
            for (const char* kind : {"greeting", "loss", "win"}) {
                // With 4 men in the file, man 5 speaks like man 1 and points to
                // "tower.man.1.greeting". The file has to use these three words for its kinds, as
                // they complete the labels that read_statement placed.
                stubs.add_text_stub((*people)[i % people->size()] + kind);
            }
        }
    }
    kit.place("@battle_tower.trainer_text", std::move(stubs));
}

void write_menus(Gen2Kit& kit) {
    KitBlock levels, challenge;
    for (int level = 10; level <= 10 * LEVELS; level += 10) {
        // "LV. 100" is the longest with seven letters, which leaves one place of LEVEL_FIELD for
        // the end.
        levels.add_field(kit.string("LV. " + std::to_string(level)), LEVEL_FIELD, END_OF_TEXT);
    }
    levels.add_field(kit.string("CANCEL"), LEVEL_FIELD, END_OF_TEXT);
    kit.place("@battle_tower.level_strings", std::move(levels));

    challenge.add({0xA0, 3});
    for (const char* row : {"Challenge", "Explanation", "Cancel"}) {
        challenge.add(kit.string(row));
    }
    kit.place("@battle_tower.challenge_menu", std::move(challenge));
}

} // namespace

void write_battle_tower(Gen2Kit& kit) {
    if (!kit.third()) {
        return;
    }
    const Tower tower = read_tower(kit);
    // The faults have been reported by read_tower.
    if (!tower.guests.empty()) {
        write_guests(kit, tower);
        write_team(kit, tower);
        write_speech(kit, tower);
        write_menus(kit);
    }
}

} // namespace tavrel
