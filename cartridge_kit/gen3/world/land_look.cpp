/*
 * Turns wide/grounds.txt into the looks that LandPainter draws with. A look block gives a name, a
 * set of colours and scenery files, and read_ground adds one letter to the look for each row below
 * it. A block that is no look, or a row that is too short, is complained about and left out, while
 * the rest is still read.
 */
#include "cartridge_kit/gen3/world/land_look.h"

#include "cartridge_kit/country_words.h"

namespace tavrel {

namespace {

constexpr const char* FILE_NAME = "wide/grounds.txt";

void read_ground(Gen3Kit& kit, const Statement& row, LandLook& look) {
    const std::vector<std::string_view> words = words_of(row);
    LandLook::Ground ground;
    if (words.size() < 3 || words[0].size() != 1) {
        kit.complain(FILE_NAME, row.line, "A ground has a letter and two numbers.");
        return;
    }
    // Both numbers must stand in the row though only one is used: the third word for HAWE, the
    // second otherwise.
    ground.behaviour = number_word(words[kit.is(Gen3Group::HAWE) ? 2 : 1]);
    for (std::size_t i = 3; i < words.size(); ++i) {
        if (words[i] == "wall") {
            ground.is_wall = true;
        } else if ((words[i] == "over" || words[i] == "deep") && i + 1 < words.size()) {
            ground.layers = words[i] == "over" ? GroundSet::OVERHEAD : GroundSet::KNEE_DEEP;
            ground.below = words[++i];
        } else if (i + 1 < words.size() && (words[i] == "level" || words[i] == "as")) {
            const int number = number_word(words[++i]);
            // The index has already moved on to the number, so the word that tells its purpose
            // lies one back.
            if (words[i - 1] == "level") {
                ground.level = number;
            } else {
                ground.numbers.push_back(number);
            }
        } else {
            kit.complain(FILE_NAME, row.line, "No ground is " + std::string(words[i]) + ".");
        }
    }
    // A letter told twice keeps its later row. An unknown word brings a complaint, but the row
    // still counts.
    look.grounds[words[0][0]] = ground;
}

} // namespace

std::vector<LandLook> read_looks(Gen3Kit& kit) {
    std::vector<LandLook> looks;
    const std::vector<SourceLine> lines = kit.country(FILE_NAME);
    for (const Statement& block : statements_of(lines)) {
        const std::vector<std::string_view> words = words_of(block);
        if (words[0] != "look" || words.size() < 4) {
            kit.complain(FILE_NAME, block.line, "A look has a name, colours and files.");
            continue;
        }
        LandLook& look = looks.emplace_back();
        look.name = words[1];
        look.colours = words[2];
        look.files.assign(words.begin() + 3, words.end());
        for (const Statement& row : statements_of(block.below)) {
            read_ground(kit, row, look);
        }
    }
    return looks;
}

} // namespace tavrel
