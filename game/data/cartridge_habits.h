#pragma once

#include <string>
#include <string_view>

namespace tavrel {

class GameData;
struct CartridgeWords;

/// How the cartridges of each generation keep what GameData hands out. Its topics ask for these.
struct CartridgeHabits {
    static const CartridgeHabits& of(const GameData& data);

    // Creatures, moves and trainers.

    bool levels_teach_one_move;  ///< even where a species learns two
    bool pictures_unpack_slowly; ///< and the screen waits for them
    bool pictures_have_frames;
    bool forms_have_palettes; ///< otherwise all forms share the species' own
    int glyvane_forms;
    bool trainers_stand_alone; ///< each with a picture and a party; otherwise in classes
    int trainer_dvs;           ///< of all of them; -1: each class has its own
    int (*machine_number)(int item, int machines);
    int (*machine_item)(int number, int machines);

    // Places. The third generation's are read by Gen3FieldData.

    bool maps_are_field_data;
    bool maps_have_environments;    ///< town, route, cave and the like
    bool maps_are_landmarks;        ///< each stands on the town map by itself, under its own number
    bool wild_creatures_keep_hours; ///< those of the grass
    bool simple_rods_fish_anywhere; ///< the old and the good one, the same everywhere
    std::string (*map_name)(const GameData& data, int group, int number);
    std::string (*tileset_name)(const GameData& data, int number);

    // What is seen and heard.

    std::string_view (*letter)(int code, const CartridgeWords& words); ///< of a landmark's name
    int (*backpic_slot)(std::string_view kind); ///< in the players' atlas; -1: no such kind
    bool icons_are_halves;                      ///< most of them, and mirrored
    int menu_icons;                             ///< of creatures
    int green_bar_pixels;                       ///< so many of an HP bar must be lit
    bool sounds_lie_in_banks; ///< with numbers of their own; otherwise in one list for each kind
};

} // namespace tavrel
