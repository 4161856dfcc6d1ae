#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "cartridge_kit/gen1/gen1_kit.h"
#include "cartridge_kit/land/kit_map.h"
#include "game/gen1/layout/facilities.h"

namespace tavrel {

/// What somebody says who is a thing that lies there.
inline constexpr std::string_view PICK_UP = "pick_up";

/// A map of our country as cartridges of the first generation have it.
struct FirstMap {
    KitMap map;    ///< its number is the cartridge's own
    int state = 0; ///< which byte remembers what happens there next

    /// Scripts by the number of their text, from 1. People and signs name them first.
    std::vector<std::string> texts;
    int text(std::string_view script) const;

    /// What happens there next is told by scenes, which the script knows as states: trainers have
    /// two behind the first. Every battle puts the state back to the first, so an event remembers
    /// each later scene.
    int scenes() const;
    static constexpr int scene_state(int scene) { return scene == 0 ? 0 : scene + 2; }
    std::string scene_event(int scene) const {
        return map.name + " scene " + std::to_string(scene);
    }

    /// Whether the game itself sets the state there, and no event is asked.
    bool state_is_the_games() const { return map.number == Gen1Layout::SAFARI_ZONE_GATE_MAP; }

    /// Where somebody stands in the list of people, from 1; 0 for strangers.
    int person(std::string_view name) const;
};

/// Somebody who can come and go.
struct Passer {
    const FirstMap* map;
    int person;
};

/// The places that first/maps.txt names, in the order of their numbers. Doors to others are gone.
class FirstCountry {
public:
    explicit FirstCountry(Gen1Kit& kit);
    FirstCountry(const FirstCountry&) = delete;

    const std::vector<FirstMap>& maps() const { return maps_; }
    const FirstMap* find(std::string_view name) const;

    /// The country's files with their scripts, as far as first/scripts.txt does not tell them
    /// otherwise.
    struct File : PlaceFile {
        std::vector<SourceLine> retold;
    };
    const std::vector<File>& files() const { return files_; }

    /// Whom one fights who talks to somebody with this script of a file.
    struct Trainer {
        std::string kind;
        int party;
    };
    std::optional<Trainer> trainer(std::string_view file, std::string_view script) const;

    /// All who come and go, in the order of the cartridge's table. Scripts call them by their place
    /// in it.
    const std::vector<Passer>& passers() const { return passers_; }
    int passer(const FirstMap& map, int person) const; ///< -1 for those who stay

private:
    void retell(Gen1Kit& kit, const char* source);
    void add_companion();
    void number_people();

    std::vector<File> files_;
    std::vector<FirstMap> maps_;
    std::vector<Passer> passers_;
};

} // namespace tavrel
