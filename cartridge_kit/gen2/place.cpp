#include "cartridge_kit/gen2/world_maps.h"
#include "cartridge_kit/land/walkers.h"
#include "cartridge_kit/sound/country_sounds.h"

namespace tavrel {

namespace {

/// Special routines that our scripts call. The first two editions lack one, so that later ones have
/// other numbers there.
struct Special {
    const char* name;
    int number;
};
constexpr int LACKING = 47;
constexpr Special SPECIALS[] = {
    {"heal_party", 27},       {"centre_pc", 28},  {"home_pc", 29},      {"bank_of_mom", 34},
    {"town_map", 38},         {"map_radio", 40},  {"fade_out", 48},     {"fade_in", 50},
    {"wait_for_sound", 59},   {"map_music", 60},  {"heal_machine", 62}, {"decorate_room", 73},
    {"decorate_shelves", 74}, {"name_rater", 87},
};

} // namespace

/// What scripts and tables call the places of our country and what is there.
void write_places(Gen2Kit& kit) {
    for (const PlaceFile& file : read_places(kit)) {
        for (const KitMap& map : file.maps) {
            kit.names.add_map(map.name, map.group, map.number);
        }
        declare_events(file.scripts, kit.names);
    }
    kit.names.add_map(std::string(SMALL_MEADOW), 1, 1);
    kit.names.add_map(std::string(LARGE_MEADOW), 1, 2);
    for (const Walker& walker : read_walkers(kit)) {
        kit.names.add("sprite", walker.name, walker.number);
    }
    for (const auto& [name, number] : SPECIALS) {
        const bool later = !kit.third() && number > LACKING;
        kit.names.add("special", name, later ? number - 1 : number);
    }
    const CountrySounds sounds = CountrySounds::compose();
    const auto add_sounds = [&](const char* kind, const SoundNumbers& numbers) {
        for (auto row = numbers.names.rbegin(); row != numbers.names.rend(); ++row) {
            kit.names.add(kind, row->second, row->first); // the lowest number stays
        }
    };
    add_sounds("music", sounds.music_numbers);
    add_sounds("sound", sounds.effect_numbers);
}

} // namespace tavrel
