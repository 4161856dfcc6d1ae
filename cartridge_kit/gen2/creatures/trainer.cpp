/*
 * Writes everything about trainers: names, colours, attributes, music and parties of their
 * classes. The classes are read first, then those without trainers are filled with tourists, and a
 * single pass over them feeds all tables, so that their entries keep the same order. Parties hang
 * on one near pointer for each class.
 */
#include <algorithm>

#include "cartridge_kit/gen2/creatures/trainer_classes.h"
#include "cartridge_kit/terminators.h"
#include "game/import/codecs/vell_palette.h"

namespace tavrel {

namespace {

/// Cartridges hold a fixed number of trainers, and one class has none.
constexpr int TRAINERS = 495, THIRD_TRAINERS = 541;
// Counted from 1, like BOY. invite_tourists leaves this class as it is.
constexpr std::size_t EMPTY_CLASS = 10;

constexpr int FIRST_DVS = 0x9A77, DVS = 0x9888, LAST_DVS = 0x7EA8;

/// Whoever sees class 0 coming hears this.
constexpr int NOBODYS_MUSIC = 10;

/// The boy who plays is a class of his own. The girl has the colours of the first class.
constexpr std::size_t BOY = 12;

// One byte after the name tells the shape of the whole party: 1 with moves, 2 with items, 3 with
// both. If a single creature holds something, all get a byte for an item, 0 for those without.
// With moves, each creature gets four, filled up with 0.
void add_party(Gen2Kit& kit, KitBlock& groups, const KitTrainer& trainer) {
    constexpr int MOVES = 1, ITEMS = 2;
    constexpr std::size_t MOVE_COUNT = 4;
    const bool moves = std::ranges::any_of(
        trainer.party, [](const TrainedCreature& creature) { return !creature.moves.empty(); });
    const bool items = std::ranges::any_of(trainer.party, &TrainedCreature::item);
    if (moves && std::ranges::any_of(trainer.party, [](const TrainedCreature& creature) {
            return creature.moves.empty();
        })) {
        kit.complain("trainers.txt: Some of " + trainer.name + "'s party know nothing.");
    }
    groups.add(kit.string(trainer.name));
    groups.add((moves ? MOVES : 0) + (items ? ITEMS : 0));
    for (const TrainedCreature& creature : trainer.party) {
        groups.add({creature.level, creature.species});
        if (items) {
            groups.add(creature.item);
        }
        for (std::size_t i = 0; moves && i < MOVE_COUNT; ++i) {
            groups.add(i < creature.moves.size() ? creature.moves[i] : 0);
        }
    }
    groups.add(END_OF_LIST);
}

/// Fills up with travellers who have one small creature each.
void invite_tourists(std::vector<KitTrainerClass>& classes, int open) {
    const KitTrainer tourist{"GUEST", {{.species = 12, .level = 2}}};
    // These pointers stay good because only the lists inside the classes change below, not
    // `classes` itself.
    std::vector<KitTrainerClass*> empty;
    for (std::size_t i = 0; i < classes.size(); ++i) {
        if (classes[i].trainers.empty() && i + 1 != EMPTY_CLASS) {
            empty.push_back(&classes[i]);
        }
        open -= static_cast<int>(classes[i].trainers.size());
    }
    auto left = static_cast<int>(empty.size());
    for (KitTrainerClass* trainers : empty) {
        // Rounded up from what is left: 10 open places in 3 classes become 4, 3 and 3. Each class
        // gets at least one guest even if no place is open, and write_trainers relies on that when
        // it asks for the first trainer of the first and last class.
        const int share = std::max((open + left - 1) / left, 1);
        trainers->trainers.assign(static_cast<std::size_t>(share), tourist);
        open -= share;
        --left;
    }
}

} // namespace

void write_trainers(Gen2Kit& kit) {
    std::vector<KitTrainerClass> classes = read_trainer_classes(kit);
    invite_tourists(classes, kit.third() ? THIRD_TRAINERS : TRAINERS);

    const auto add_colours = [](KitBlock& palettes, const auto& colours) {
        for (const Color& colour : colours) {
            palettes.add_word(VellPalette::to_packed(colour));
        }
    };
    const auto add_dvs = [](KitBlock& block, int word) { block.add({word >> 8, word & 255}); };
    KitBlock names, palettes, attributes, dvs, music, pointers, groups;
    // With this entry in front, the colours of class 1 stand at place 1, not 0. The music starts
    // with an extra entry too, while names, attributes and DVs begin with class 1.
    add_colours(palettes, classes[BOY - 1].colours); // the player's own stand before all others
    music.add(NOBODYS_MUSIC);
    for (std::size_t i = 0; i < classes.size(); ++i) {
        const KitTrainerClass& trainers = classes[i];
        names.add(kit.string(trainers.name));
        add_colours(palettes, trainers.colours);
        attributes.add({trainers.items[0], trainers.items[1], trainers.prize});
        attributes.add_words({trainers.thoughts, trainers.habits});
        // The first class has its own word in all editions, the last one only outside the third.
        add_dvs(dvs, i == 0 ? FIRST_DVS : i + 1 == classes.size() && !kit.third() ? LAST_DVS : DVS);
        music.add(trainers.music);

        const std::string label = "trainers.class." + std::to_string(i + 1);
        pointers.add_near(label);
        // A class without trainers adds nothing after its mark, so its pointer equals that of the
        // next class.
        groups.mark(label);
        for (const KitTrainer& trainer : trainers.trainers) {
            add_party(kit, groups, trainer);
        }
    }
    palettes.add_words({0, 0}); // where the table ends
    groups.add(0);
    // Comes after the loop, when all lists are complete, and puts them behind the pointers in the
    // same block.
    pointers.add(groups);
    kit.place("@trainer_class_names", std::move(names));
    kit.place("@trainer_palettes", std::move(palettes));
    kit.place("@trainer_attributes", std::move(attributes));
    kit.place("@trainer_dvs", std::move(dvs));
    kit.place("@trainer_encounter_music", std::move(music));
    kit.place("@trainer_parties", std::move(pointers));

    // Counted from 1. Even the shorter list of 66 classes reaches this far.
    constexpr std::size_t MIDDLE_CLASS = 22;
    kit.expect_text("first_trainer_class", classes.front().name);
    kit.expect_text("middle_trainer_class", classes[MIDDLE_CLASS - 1].name);
    kit.expect_text("first_trainer", classes.front().trainers.front().name);
    kit.expect_text("trainer_last_class", classes.back().name);
    kit.expect_text("trainer_party_last_trainer", classes.back().trainers.front().name);
}

} // namespace tavrel
