#pragma once

#include <string>
#include <vector>

#include "cartridge_kit/kit_cartridge.h"
#include "cartridge_kit/land/scenery.h"

namespace tavrel {

/// A map of our country, as its file tells it. country/places/fenmouth.txt explains the words.
struct KitMap {
    struct Door {
        std::string name;
        int x = 0, y = 0;
        std::string to; ///< "map.door", or "back" for wherever one came from
    };
    struct Sign {
        int x = 0, y = 0;
        std::string side;   ///< from which it can be read; empty for any
        std::string script; ///< or, for a hidden thing:
        std::string item;
        std::string event; ///< then `side` is "when" or "unless": it must have happened, or not
    };
    struct Step { ///< something that happens when the player comes by
        int x = 0, y = 0, scene = 0;
        std::string script;
    };
    struct Person {
        int line = 0;
        std::string name, sprite, script;
        int x = 0, y = 0;
        std::string way = "stands"; ///< how they move
        int across = 0, down = 0;   ///< how far they stray
        int sees = 0;               ///< trainers only: from how far
        std::string item;           ///< what lies there
        int count = 1;
        std::string colours, until; ///< the event that takes them away
        int times = 0;              ///< 1 morning, 2 day, 4 night; 0 for always
    };
    struct Neighbour {
        std::string side, map;
        int shift = 0; ///< where its first row or column lies, in cells of this map
    };
    struct Arrow { ///< first generation: whoever steps on it whirls along
        int x = 0, y = 0;
        std::string direction;
        int steps = 0;
    };
    struct Hook {
        std::string when, script;
    };
    struct Sky { ///< third generation: weather that begins for whoever comes by
        int x = 0, y = 0;
        std::string weather;
    };

    std::string file, name; ///< the file also names the scripts
    int line = 0;
    int group = 0, number = 0;
    std::string kind = "indoors", look, landmark, music, light = "auto", weather;
    char beyond = 0;
    int fish = 0;
    bool has_phone = true;
    Land land;
    std::vector<Neighbour> neighbours;
    std::vector<Door> doors;
    std::vector<Sign> signs;
    std::vector<Step> steps;
    std::vector<Arrow> arrows;
    std::vector<Person> people;
    std::vector<std::string> scenes; ///< scripts, by scene
    std::vector<Hook> hooks;
    std::vector<Sky> skies;

    /// A block of what lies beyond the edges.
    Land outside() const { return {{std::string(2, beyond), std::string(2, beyond)}}; }
};

/// A file of our country with its maps and what happens on them.
struct PlaceFile {
    std::string name; ///< without folder and ending
    std::vector<KitMap> maps;
    std::vector<SourceLine> scripts;
};

std::vector<PlaceFile> read_places(KitCartridge& kit, const std::string& folder = "places");

} // namespace tavrel
