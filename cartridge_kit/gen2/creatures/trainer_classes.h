#pragma once

#include <array>
#include <string>
#include <vector>

#include "cartridge_kit/gen2/gen2_kit.h"
#include "game/core/picture.h"

namespace tavrel {

/// A creature that somebody has trained: "COBBLOCK 9 holds BRAMBLE knows BUMP COBBLE".
struct TrainedCreature {
    int species = 0, level = 0, item = 0;
    std::vector<int> moves; ///< empty: what its kind knows at that level
};

/// A level of 0 may be left out. What cannot be read fails the cartridge.
TrainedCreature read_trained_creature(Gen2Kit& kit, const std::string& file,
                                      const SourceLine& line);

struct KitTrainer {
    std::string name;
    std::vector<TrainedCreature> party;
};

/// A class of trainers, as country/trainers.txt tells it. Left as it is, it is the one that fills
/// every number without a class.
struct KitTrainerClass {
    std::string name = "TOURIST";
    bool woman = false;
    std::array<Color, 2> colours = {Color{0.94F, 0.78F, 0.35F}, Color{0.24F, 0.48F, 0.42F}};
    int prize = 5;
    int thoughts = 1, habits = 0; ///< how it chooses moves; how it uses items and switches
    std::array<int, 2> items{};
    int music = 10;
    std::string walker; ///< on maps, where the game itself puts somebody of this class
    std::vector<KitTrainer> trainers;
};

/// All classes of the edition, class 1 first, those without trainers too. Also makes their names
/// known to scripts. Species, items and moves must have names by then.
std::vector<KitTrainerClass> read_trainer_classes(Gen2Kit& kit);

} // namespace tavrel
