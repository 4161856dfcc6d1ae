/*
 * Fills kit.names with the words that stand for numbers, each under a kind such as "sprite",
 * "event" or "special". Some come from the country's own files, like maps, events, walkers and
 * icons; others come from the tables here, whose numbers are fixed. Specials and flags are listed
 * as the third edition counts them, and write_places lowers the later ones by one for the first
 * two editions. places_of, which gives the place files for this, also adds those of an annex.
 */
#include <algorithm>

#include "cartridge_kit/gen2/world/world_maps.h"
#include "cartridge_kit/land/walkers.h"
#include "cartridge_kit/sound/country_sounds.h"

namespace tavrel {

namespace {

/// Special routines that our scripts call. The first two editions lack one, so that later ones have
/// other numbers there.
struct Numbered {
    const char* name;
    // For specials and flags this is the number in the third edition. The other tables are used as
    // they stand in every edition.
    int number;
};
// The numbers above this one are one lower in the first two editions. No special in the lists
// below has this number itself.
constexpr int LACKING = 47;
// The order of the rows means nothing, since each carries its own number. A new row needs the
// number of the third edition, even if it is meant for the first two.
constexpr Numbered SPECIALS[] = {
    {"ask_to_trade", 1},      {"call_friend", 2},       {"hear_friend", 3},
    {"quick_save", 4},        {"meet_friend", 5},       {"hang_up", 7},
    {"leave_friend", 8},      {"ask_to_fight", 9},      {"ask_yesterday", 10},
    {"fits_yesterday", 11},   {"ring_yesterday", 12},   {"yesterday_trade", 15},
    {"trade_room", 13},       {"fight_room", 14},       {"gift_waits", 17},
    {"take_gift", 18},        {"open_gifts", 19},       {"judge_contest", 20},
    {"contest_catch", 21},    {"leave_friends", 22},    {"fetch_friends", 23},
    {"contest_begins", 24},   {"measure_fish", 25},     {"fish_record", 26},
    {"heal_party", 27},       {"centre_pc", 28},        {"home_pc", 29},
    {"day_care_man", 30},     {"day_care_lady", 31},    {"day_care_egg", 32},
    {"move_deleter", 33},     {"bank_of_mom", 34},      {"magnet_train", 35},
    {"name_rival", 36},       {"town_map", 38},         {"letter_printer", 39},
    {"map_radio", 40},        {"mosaic", 41},           {"slot_machine", 42},
    {"card_table", 43},       {"fade_to_white", 46},    {"fade_out", 48},
    {"fade_from_white", 49},  {"fade_in", 50},          {"wait_for_sound", 59},
    {"map_music", 60},        {"heal_machine", 62},     {"decorate_room", 73},
    {"decorate_shelves", 74}, {"show_coins", 80},       {"name_rater", 87},
    {"fight_record", 88},     {"haircut", 97},          {"rate_index", 101},
    {"fade_music", 106},      {"diploma", 107},         {"choose_neighbours", 71},
    {"wall_word", 135},       {"ask_day", 37},          {"show_prize", 57},
    {"lucky_winner", 82},     {"week_is_over", 83},     {"lucky_week", 84},
    {"lucky_number", 85},     {"choose_nuts", 86},      {"photo", 104},
    {"sleeper_wakes", 96},    {"release_roamers", 105}, {"summer_time", 166},
    {"winter_time", 167},     {"has_hiccups", 78},      {"lend_creature", 75},
    {"fetch_creature", 76},   {"show_creature", 77},
};
// Kept apart because these names are added for the third edition alone. Their numbers are
// therefore never lowered.
constexpr Numbered THIRD_SPECIALS[] = {
    {"move_tutor", 131},  {"seer", 145},        {"tower_levels", 116}, {"tower_fight", 119},
    {"tower_guest", 122}, {"tower_rules", 124}, {"odd_egg", 125},      {"tower_book", 134},
    {"tower_offer", 136}, {"shrine", 143},      {"ask_password", 146}, {"points_prizes", 147},
    {"water_wall", 132},  {"bird_wall", 141},   {"remember", 163},
};

/// What the game remembers besides events: what the player owns, and where one can fly.
constexpr Numbered FLAGS[] = {
    {"radio_card", 0},        {"map_card", 1},          {"phone_card", 2},
    {"far_card", 3},          {"vellgear", 4},          {"egg_in_hay", 5},
    {"velldex", 11},          {"contest", 17},          {"odd_radio", 14},
    {"brick_badge", 27},      {"loaf_badge", 28},       {"anchor_badge", 29},
    {"fleece_badge", 30},     {"yarn_badge", 32},       {"lamp_badge", 31},
    {"fish_badge", 33},       {"umbrella_badge", 34},   {"letters_1", 43},
    {"letters_2", 44},        {"letters_3", 45},        {"letters_4", 46},
    {"visited_far_quay", 63}, {"visited_fenmouth", 65}, {"visited_lowmarket", 68},
    {"contest_today", 81},    {"got_a_point", 95},      {"won_this_week", 78},
    {"shed_watches", 20},     {"sold_today", 86},
};

/// What "readvar" and "loadvar" ask for, and what appears above people's heads.
constexpr Numbered VARIABLES[] = {{"party", 1},  {"battle", 3},  {"caught", 5},
                                  {"badges", 7}, {"day", 11},    {"letters_caught", 14},
                                  {"nuts", 22},  {"points", 24}, {"password", 25}};
constexpr Numbered EMOTES[] = {{"shock", 0}, {"question", 1}, {"happy", 2}, {"sad", 3},
                               {"heart", 4}, {"bolt", 5},     {"sleep", 6}, {"fish", 7}};

/// In the player's room the game itself puts things up, and hides what is not there.
constexpr Numbered ROOM_THINGS[] = {
    {"console", 240}, {"left_doll", 241}, {"right_doll", 242}, {"big_doll", 243}};
constexpr Numbered GAME_EVENTS[] = {
    {"no_console", 1857},
    {"no_left_doll", 1858},
    {"no_right_doll", 1859},
    {"no_big_doll", 1860},
    // Furniture that is the player's; home.txt lists it.
    {"own_carpet", 683},
    {"own_lemon_tree", 685},
    {"own_picture", 689},
    {"own_train_set", 694},
    {"own_big_doll", 695},
    // Who stays away from today's contest; wild.txt lists the neighbours in this order.
    {"first_away", 1814},
    {"second_away", 1815},
    {"third_away", 1816},
    {"fourth_away", 1817}};

} // namespace

std::vector<PlaceFile> places_of(Gen2Kit& kit) {
    std::vector<PlaceFile> files = read_places(kit);
    // Without an annex there is only the country's own list. The files of an annex go behind it,
    // and they are moved, not copied, because the list they come from is dropped at once.
    if (!kit.annex.empty()) {
        std::ranges::move(read_places(kit, kit.annex + "/places"), std::back_inserter(files));
    }
    return files;
}

/// What scripts and tables call the places of our country and what is there.
void write_places(Gen2Kit& kit) {
    for (const PlaceFile& file : places_of(kit)) {
        for (const KitMap& map : file.maps) {
            kit.names.add_map(map.name, map.group, map.number);
        }
        declare_events(file.scripts, kit.names);
    }
    // The two meadows have fixed numbers: they are the first and second map of group 1.
    kit.names.add_map(std::string(SMALL_MEADOW), 1, 1);
    kit.names.add_map(std::string(LARGE_MEADOW), 1, 2);
    for (const Walker& walker : read_walkers(kit)) {
        kit.names.add("sprite", walker.name, walker.number);
    }
    for (const CreatureIcon& icon : read_icons(kit)) {
        // Icons without a sprite above 0 are passed over, and so are those without creatures,
        // since the next line takes the first one. Where several creatures share an icon, only the
        // first gives the sprite its name.
        if (icon.sprite > 0 && !icon.creatures.empty()) {
            kit.names.add("sprite", icon.creatures[0], icon.sprite);
        }
    }
    // These go under the same kind as the walkers and icons above, so a name in this table should
    // not be one of theirs.
    for (const auto& [name, number] : ROOM_THINGS) {
        kit.names.add("sprite", name, number);
    }
    for (const auto& [name, number] : GAME_EVENTS) {
        kit.names.add("event", name, number);
    }
    for (const auto& [name, number] : FLAGS) {
        constexpr int MISSING = 16; // in the first two editions
        // In the first two editions "contest" goes from 17 to 16, while "odd_radio" stays 14. No
        // flag in the table has the number 16 itself, so no two of them fall together.
        kit.names.add("flag", name, !kit.third() && number > MISSING ? number - 1 : number);
    }
    for (const auto& [name, number] : SPECIALS) {
        // In the first two editions "fade_out" goes from 48 to 47, while "fade_to_white" stays 46.
        const bool later = !kit.third() && number > LACKING;
        kit.names.add("special", name, later ? number - 1 : number);
    }
    for (const auto& [name, number] : THIRD_SPECIALS) {
        // In the first two editions these names stay unknown, rather than lead to a number that
        // means something else there.
        if (kit.third()) {
            kit.names.add("special", name, number);
        }
    }
    for (const auto& [name, number] : VARIABLES) {
        kit.names.add("variable", name, number);
    }
    for (const auto& [name, number] : EMOTES) {
        kit.names.add("emote", name, number);
    }
    name_standard_scripts(kit);
    name_contacts(kit);
    const CountrySounds& sounds = CountrySounds::ours();
    const auto add_sounds = [&](const char* kind, const SoundNumbers& numbers) {
        // Goes from the back, so that of two rows with the same name, say 5 and 9, the 9 is added
        // first and the 5 after it. A row holds the number first and the name second, the other
        // way round from what names.add takes.
        for (auto row = numbers.names.rbegin(); row != numbers.names.rend(); ++row) {
            kit.names.add(kind, row->second, row->first); // the lowest number stays
        }
    };
    add_sounds("music", sounds.music_numbers);
    add_sounds("sound", sounds.effect_numbers);
}

} // namespace tavrel
