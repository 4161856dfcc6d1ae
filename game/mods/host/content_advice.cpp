/*
 * Looks for probable slips in what mods register and patch, and tells their authors through
 * ModDesk::advise(); nothing is refused or changed by it. advise_on_fields() needs no cartridge:
 * it compares the names, lengths and forms of a row's fields with the tables below.
 * advise_on_patches() and advise_on_pockets() need a GameData and walk the numbers that the
 * overlay holds, to find rows, texts, icons, pockets and named numbers that this cartridge lacks.
 * The table of fields also goes out through content_fields() to the manual, so what is advised and
 * what is documented come from one source.
 */
#include "game/mods/host/content_advice.h"

#include <algorithm>
#include <cstdio>
#include <functional>
#include <optional>

#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/creatures/type_data.h"
#include "game/data/game_data.h"
#include "game/data/game_library.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/overlay/text_overlay.h"
#include "game/data/screens/text_data.h"
#include "game/data/text/lettering.h"
#include "game/data/world/encounter_data.h"
#include "game/data/world/map_data.h"
#include "game/gen2/script/world_script.h"
#include "game/mods/host/field_forms.h"
#include "game/mods/host/mod_desk.h"
#include "game/world/catalogue/catalog.h"

namespace tavrel {

namespace {

using Kind = ContentKind;
using Form = FieldForm;

// Each row is a kind, a name, the parts, the help and perhaps a limit of letters; one that is left
// out is 0, for no limit. Parts are written as "a=, b=" because has_part() searches for just that
// pattern, with a space before the name. Fields of one kind stay together, since the manual begins
// a heading at each change. A field that does not hold a number needs a row in FORMS, too, and one
// that names other rows needs one in NAMED_IN.
constexpr ContentField FIELDS[] = {
    {Kind::SPECIES, "name", "", "", 10},
    {Kind::SPECIES, "stats", "hp=, attack=, defense=, speed=, sp_attack=, sp_defense=, special=",
     "0 to 255 each; the first generation has one for both specials"},
    {Kind::SPECIES, "types", "", "{first, second}; the same twice for one"},
    {Kind::SPECIES, "catch_rate", "", ""},
    {Kind::SPECIES, "base_exp", "", ""},
    {Kind::SPECIES, "growth_rate", "", "how fast it learns, 0 to 5"},
    {Kind::SPECIES, "held_items", "", "{common, rare}"},
    {Kind::SPECIES, "gender_ratio", "", "the share of females of 254; 255 for none"},
    {Kind::SPECIES, "hatch_cycles", "", ""},
    {Kind::SPECIES, "egg_groups", "", "{first, second}"},
    {Kind::SPECIES, "starting_moves", "", "first generation: known from the start"},
    {Kind::SPECIES, "learnset", "", "a list of {level=, move=}"},
    {Kind::SPECIES, "egg_moves", "", "a list of moves"},
    {Kind::SPECIES, "tmhm", "", "eight bytes with a bit for each machine"},
    {Kind::SPECIES, "evolutions", "",
     "a list of {method=, parameter=, condition=, target=}; method 1: level, 2: item, 3: trade, "
     "4: happiness, 5: stats; parameter: the level or the item"},
    {Kind::SPECIES, "dex", "category=, height=, weight=, pages=",
     "what the index says of it; height 204 is 2 feet and 4 inches, weight is in tenths of a "
     "pound; the first generation's index has no place for new creatures"},
    {Kind::SPECIES, "pics", "front=, back=", "see below"},
    {Kind::SPECIES, "front_tiles", "", "{width, height} of the cartridge's picture"},
    {Kind::SPECIES, "icon", "indices=", "see below"},
    {Kind::SPECIES, "palette", "normal=, shiny=, colors=", "see below"},

    {Kind::MOVE, "name", "", "", 12},
    {Kind::MOVE, "description", "", ""},
    {Kind::MOVE, "effect", "", "a number of the cartridge's, or of register_move_effect()"},
    {Kind::MOVE, "power", "", ""},
    {Kind::MOVE, "type", "", ""},
    {Kind::MOVE, "accuracy", "", "of 255"},
    {Kind::MOVE, "pp", "", ""},
    {Kind::MOVE, "effect_chance", "", "of 255"},

    {Kind::ITEM, "name", "", "", 12},
    {Kind::ITEM, "description", "", ""},
    {Kind::ITEM, "price", "", ""},
    {Kind::ITEM, "pocket", "",
     "1 items, 2 key items, 3 balls, 4 machines, in the first generation 1 for all; a ball of your "
     "own cannot be thrown"},
    {Kind::ITEM, "effect", "", "what it does for who holds it"},
    {Kind::ITEM, "parameter", "", "of that effect"},
    {Kind::ITEM, "permissions", "", "bits: 64 cannot be registered, 128 cannot be thrown away"},
    {Kind::ITEM, "field_menu", "", "0 no use, 4 here, 5 on a member, 6 closes the pack"},
    {Kind::ITEM, "battle_menu", "", "the same in battle"},
    {Kind::ITEM, "heal_amount", "", "HP"},
    {Kind::ITEM, "status_mask", "", "the bits of status that it cures"},
    {Kind::ITEM, "evolution",
     "method=, parameter=", "method 2: used on a member, 3: held in a trade"},
    {Kind::ITEM, "field_move", "", "the field move that it stands in for"},

    {Kind::TRAINER, "name", "", "of the class; with a trainer's own", 17},
    {Kind::TRAINER, "trainers", "",
     "a list of {name=, type=, party=}; party: one to six of {level=, species=, item=, moves=}; "
     "type: 1 where nobody knows moves but those named, else 0"},
    {Kind::TRAINER, "attributes",
     "item1=, item2=, base_reward=, ai_move_weights=, ai_item_switch=, ai_layers=, ai_count=, "
     "ai_routine=",
     ""},
    {Kind::TRAINER, "dvs", "", ""},
    {Kind::TRAINER, "encounter_music", "", ""},
    {Kind::TRAINER, "palette", "", "two colours"},
    {Kind::TRAINER, "pic", "tiles=, indices=", "as a creature's"},

    {Kind::TYPE, "name", "", "", 8},
    {Kind::TYPE, "physical", "", "whether it goes by attack and defense"},

    {Kind::MATCHUP, "multiplier", "", "in tenths; always needed"},
    {Kind::MATCHUP, "negated_by_foresight", "", ""},

    {Kind::ENCOUNTER, "slots", "", "see below"},
    {Kind::ENCOUNTER, "rates", "", "grass, second generation: for morning, day and night, of 255"},
    {Kind::ENCOUNTER, "rate", "", "elsewhere: one for all day"},

    {Kind::FISHING, "chance", "", "of 255 that something bites"},
    {Kind::FISHING, "rods", "",
     "three lists, old rod first, of {threshold=, species=, level=, time_group=}; thresholds rise "
     "to 255"},
    {Kind::FISHING, "slots", "", "first generation: a list of {species=, level=}"},

    {Kind::FISHING_TIME, "day", "species=, level=", ""},
    {Kind::FISHING_TIME, "night", "species=, level=", ""},

    {Kind::TREEMON, "common", "", "a list of {percent=, species=, level=}"},
    {Kind::TREEMON, "rare", "", "the same"},

    {Kind::BUG_CONTEST, "percent", "", ""},
    {Kind::BUG_CONTEST, "species", "", ""},
    {Kind::BUG_CONTEST, "min_level", "", ""},
    {Kind::BUG_CONTEST, "max_level", "", ""},

    {Kind::ROAMING, "species", "", ""},
    {Kind::ROAMING, "level", "", ""},
    {Kind::ROAMING, "map_group", "", "where it starts"},
    {Kind::ROAMING, "map_number", "", ""},

    {Kind::CHECK, "species", "", "starter, gift, static, trade, prize"},
    {Kind::CHECK, "level", "", "the same"},
    {Kind::CHECK, "item", "", "what an item check gives, or a creature holds"},
    {Kind::CHECK, "quantity", "", ""},
    {Kind::CHECK, "price", "", ""},
    {Kind::CHECK, "badge", "", "0 to 15, in the first generation from 8"},
    {Kind::CHECK, "trade", "", "which of the cartridge's trades"},
    {Kind::CHECK, "requested_species", "", "what is wanted for it"},
    {Kind::CHECK, "mart", "", "which list of the cartridge a shop shows"},
    {Kind::CHECK, "items", "",
     "what a shop sells: item numbers, or {item=, price=}; a price holds for this shop alone"},
};

/// What else the cartridge's rows hold, and who gives one back whole names without meaning it.
constexpr std::string_view SILENT[] = {"number",
                                       "index",
                                       "front_bytes",
                                       "pic_frames",
                                       "pic_default_frames",
                                       "id",
                                       "kind",
                                       "requires",
                                       "map",
                                       "cell",
                                       "bank",
                                       "address",
                                       "event_flag",
                                       "hidden",
                                       "engine_flag",
                                       "event_index",
                                       "script_base",
                                       "dialog",
                                       "text",
                                       "region",
                                       "special",
                                       "picture_address",
                                       "check_address",
                                       "take_address",
                                       "ask_address",
                                       "spend_address",
                                       "starter_address",
                                       "pic_offsets",
                                       "super",
                                       "gen1_effect"};

/// By the name of the field, however deep it lies; all others hold numbers.
constexpr std::pair<std::string_view, Form> FORMS[] = {
    {"name", Form::TEXT},
    {"description", Form::TEXT},
    {"category", Form::TEXT},
    {"ai_routine", Form::TEXT},
    {"physical", Form::FLAG},
    {"negated_by_foresight", Form::FLAG},
    {"types", Form::NUMBERS},
    {"held_items", Form::NUMBERS},
    {"egg_groups", Form::NUMBERS},
    {"starting_moves", Form::NUMBERS},
    {"egg_moves", Form::NUMBERS},
    {"tmhm", Form::NUMBERS},
    {"front_tiles", Form::NUMBERS},
    {"normal", Form::NUMBERS},
    {"shiny", Form::NUMBERS},
    {"colors", Form::NUMBERS},
    {"moves", Form::NUMBERS},
    {"ai_layers", Form::NUMBERS},
    {"rates", Form::NUMBERS},
    {"learnset", Form::ROWS},
    {"evolutions", Form::ROWS},
    {"trainers", Form::ROWS},
    {"party", Form::ROWS},
    {"special_moves", Form::ROWS},
    {"starter", Form::ANY},
    {"slots", Form::ROWS},
    {"rods", Form::ROWS},
    {"common", Form::ROWS},
    {"rare", Form::ROWS},
    {"stats", Form::TABLE},
    {"dex", Form::TABLE},
    {"attributes", Form::TABLE},
    {"evolution", Form::TABLE},
    {"day", Form::TABLE},
    {"night", Form::TABLE},
    {"pages", Form::ANY},
    {"palette", Form::ANY},
    {"items", Form::ANY},
    {"pics", Form::ANY},
    {"pic", Form::ANY},
    {"front", Form::ANY},
    {"back", Form::ANY},
    {"icon", Form::ANY},
    {"indices", Form::ANY},
};

// Whatever is not listed has to be a number, so a new field with a text, flag, list or table draws
// wrong advice until it stands in FORMS. The name alone decides, not the kind of row: "level" is a
// number in a learnset as in a party.
Form form_of(std::string_view name) {
    const auto* const known =
        std::ranges::find(FORMS, name, &std::pair<std::string_view, Form>::first);
    // A search that finds nothing gives the end of the table, which must not be read.
    return known == std::end(FORMS) ? Form::NUMBER : known->second;
}

/// Calls `found` with each field that holds something else than it should, by its path.
void find_wrong_forms(const Value& value, const std::string& path, Form form,
                      const std::function<void(const std::string&, Form)>& found) {
    // Stops at the first wrong form on a path, since the parts of a value that is wrong itself
    // would only bring more advice about the same slip.
    if (!has_form(value, form)) {
        return found(path, form);
    }
    // Entries keep the path of their list, without a number, and may have any form, since the form
    // of the list was judged above. A learnset of {{level = "5", move = 33}} is thus reported as
    // "learnset.level", with NUMBER as the form it needs.
    for (const Value& part : as_list(value)) {
        find_wrong_forms(part, path, Form::ANY, found);
    }
    // In a record each key brings its own form and adds itself to the path, behind a dot.
    for (const auto& [key, part] : as_record(value)) {
        find_wrong_forms(part, path + "." + std::string(key), form_of(key), found);
    }
}

// The space in front and the "=" behind make sure that a whole name matches. "count" is not taken
// for a part of "ai_count=", nor "sp" for one of "sp_attack=". The space put before the list lets
// its first name match as well.
bool has_part(const ContentField& field, std::string_view part) {
    return (" " + std::string(field.parts)).find(" " + std::string(part) + "=") !=
           std::string::npos;
}

// A row can be missing in two ways, as a null pointer or as an empty record, and both count as not
// there.
bool holds(const SharedRecord& row) {
    return row && !row->empty();
}

/// Whether there is something to patch.
bool has_row(const GameData& data, Kind kind, std::int64_t wide_number) {
    // Most tables take an int. Checks, contest creatures and roamers are looked up or compared by
    // the wide number below, so that nothing is cut off.
    const int number = static_cast<int>(wide_number);
    switch (kind) {
        case Kind::SPECIES:
            return holds(data.creatures().species_record(number));
        case Kind::MOVE:
            return holds(data.moves().move_record(number));
        case Kind::ITEM:
            return holds(data.items().item_record(number));
        case Kind::TRAINER:
            return holds(data.trainers().trainer_record(number));
        case Kind::TYPE:
            return holds(data.types().type_record(number));
        case Kind::ENCOUNTER: {
            // The order matters: the index comes out of the number of the row, and row_name() uses
            // the same index for ENCOUNTER_METHODS. The two lists have to agree, or advice would
            // name another method than the one looked at.
            constexpr WildMethod METHODS[] = {WildMethod::GRASS, WildMethod::SURF,
                                              WildMethod::SWARM_GRASS, WildMethod::SWARM_WATER};
            // Three values are packed into the number: the method above bit 16, then eight bits
            // each for the group and the number of the map. 0x010203 is method 1, SURF, on map {2,
            // 3}. A method beyond the list is taken as the last one, so the index stays within the
            // array.
            const auto method = std::min<std::size_t>(static_cast<std::size_t>(number >> 16),
                                                      std::size(METHODS) - 1);
            // A table has several lists of slots, and one that is filled is enough for the row to
            // exist.
            return std::ranges::any_of(
                data.encounters()
                    .wild_table(METHODS[method], {number >> 8 & 0xFF, number & 0xFF})
                    .slots,
                [](const std::vector<WildMon>& slots) { return !slots.empty(); });
        }
        case Kind::CHECK: {
            const Gen2WorldCatalog* const catalog = data.catalog();
            // Without a catalogue nothing is known about checks, so the row counts as there and no
            // advice is given.
            return !catalog || holds(catalog->check(wide_number));
        }
        // The tables tell a missing row in different ways: a group number of 0 here, a species of
        // 0 for the times of fishing, and a negative number for the sets of trees, where 0 is a
        // set like the others.
        case Kind::FISHING:
            return data.encounters().fishing_group(number).number != 0;
        case Kind::FISHING_TIME:
            return data.encounters().fishing_time_group(number).day.species != 0;
        case Kind::TREEMON:
            return data.encounters().treemon_set(number).number >= 0;
        // These rows are places in a list that counts from 0: of ten entries, 9 is the last.
        // std::ssize gives a signed size, so both sides of the comparison are signed.
        case Kind::BUG_CONTEST:
            return wide_number < std::ssize(data.encounters().contest_bugs());
        case Kind::ROAMING:
            return wide_number < std::ssize(data.encounters().roaming_mons());
        case Kind::MATCHUP:
            return true; // there may be none yet
    }
    // The switch has no default, so that a compiler can warn when a new kind is not handled. This
    // line answers for a value that is none of the enumerators.
    return true;
}

/// What numbers in a row stand for, by the name of the field, however deep it lies.
constexpr std::pair<std::string_view, Kind> NAMED_IN[] = {
    {"species", Kind::SPECIES}, {"target", Kind::SPECIES}, {"requested_species", Kind::SPECIES},
    {"move", Kind::MOVE},       {"moves", Kind::MOVE},     {"starting_moves", Kind::MOVE},
    {"egg_moves", Kind::MOVE},  {"item", Kind::ITEM},      {"items", Kind::ITEM},
    {"held_items", Kind::ITEM}, {"types", Kind::TYPE},
};

/// Calls `found` with each number that a value names and the cartridge lacks; 0 stands for none.
void find_missing(const GameData& data, const Value& value, const std::optional<Kind>& named,
                  const std::function<void(Kind, std::int64_t)>& found) {
    // The entries of a list mean what the list means: in moves = {33, 45} both numbers are looked
    // up as moves.
    for (const Value& part : as_list(value)) {
        find_missing(data, part, named, found);
    }
    for (const auto& [key, part] : as_record(value)) {
        if (key == "special_moves") { // they stay in the first generation's own numbers
            continue;
        }
        const auto* const known = std::ranges::find(NAMED_IN, std::string_view(key),
                                                    &std::pair<std::string_view, Kind>::first);
        // The meaning is chosen anew for each key and not inherited from the record around it. In
        // a learnset of {level = 5, move = 33}, 33 is looked up as a move, while 5 is left alone
        // because "level" is not in NAMED_IN.
        find_missing(data, part,
                     known == std::end(NAMED_IN) ? std::nullopt : std::optional(known->second),
                     found);
    }
    const std::int64_t number = as_int(value);
    // At the top of a row nothing is named yet, so a number counts only if the key that holds it,
    // directly or as a list, stands in NAMED_IN.
    if (named && number != 0 && !has_row(data, *named, number)) {
        found(*named, number);
    }
}

bool has_text(const GameData& data, const std::string& run, const std::string& name) {
    // Texts outside the world's run are found by their name as it stands. Those of the world have
    // a bank and an address for a name, which have to be taken apart first.
    if (run != Gen2TextOverlay::RUN_WORLD) {
        return !data.texts().text(run, name).empty();
    }
    int bank = 0;
    unsigned address = 0;
    // sscanf would also accept small hexadecimal letters or something behind the address. So the
    // name is built again from the two numbers and has to come out the same, which leaves one
    // valid spelling for each text. The checks run from left to right, and the numbers are used
    // only once both were read.
    return std::sscanf(name.c_str(), "%d:%X", &bank, &address) == 2 &&
           name == Gen2WorldScript::pointer_key(bank, static_cast<int>(address)) &&
           !data.maps().world_text(bank, static_cast<int>(address)).empty();
}

} // namespace

// The span points into the constant table above, so it stays valid for as long as the program
// runs.
std::span<const ContentField> content_fields() {
    return FIELDS;
}

// Gives a row the name under which advice speaks of it. Plain numbers follow the name of their
// kind; the packed ones of encounters and matchups are taken apart first, since nobody would
// recognise them. The result is for people to read and is not parsed again here.
std::string row_name(Kind kind, std::int64_t number) {
    if (kind == Kind::ENCOUNTER) {
        const auto& methods = Gen2ContentOverlay::ENCOUNTER_METHODS;
        // The same packing and the same limit as in has_row(): 0x010203 is method 1 on map 2:3,
        // and a method that is too high gets the last name.
        const auto method =
            std::min<std::size_t>(static_cast<std::size_t>(number >> 16), std::size(methods) - 1);
        return format_text("%s %d:%d", std::string(methods[method]).c_str(),
                           static_cast<int>(number >> 8 & 0xFF), static_cast<int>(number & 0xFF));
    }
    // Two types share one number, the first in the upper 32 bits. 3 against 5 is 3 * 4294967296 +
    // 5 = 12884901893, which does not fit into an int, so these numbers have to stay 64 bits wide.
    if (kind == Kind::MATCHUP) {
        return "type " + std::to_string(number >> 32) + " against " +
               std::to_string(number & 0xFFFFFFFF);
    }
    return std::string(name_of(kind)) + " " + std::to_string(number);
}

// Judges the fields just as the mod wrote them, with no look at a cartridge, so it works before a
// game is selected. Each slip gets an advice of its own, and the walk goes on behind it, so an
// author hears of several at once.
void advise_on_fields(ModDesk& desk, const std::string& mod, Kind kind, std::int64_t number,
                      const Record& fields) {
    // Names in SILENT are passed over, at the top of a row as well as within a field. `within` is
    // the field around the name with its dot: "stats." and "luck" are reported as "stats.luck".
    const auto advise = [&](std::string_view name, const std::string& within = {}) {
        if (std::ranges::find(SILENT, name) == std::end(SILENT)) {
            desk.advise(mod, row_name(kind, number) + ": there is no field \"" + within +
                                 std::string(name) + "\"");
        }
    };
    for (const auto& [key, value] : fields) {
        const std::string name(key);
        const auto* const known = std::ranges::find_if(FIELDS, [&](const ContentField& field) {
            // Both have to match, since kinds share names: "level" is a field of a roaming
            // creature but not, at the top, of a species.
            return field.kind == kind && name == field.name;
        });
        if (known == std::end(FIELDS)) {
            advise(name);
            // Of an unknown field neither parts nor limit are known, so further checks would say
            // nothing useful.
            continue;
        }
        // Compares just the keys directly below the field with its parts. What lies deeper, such
        // as the keys within a list, is judged by its form alone, further down.
        for (const auto& [part, unused] : as_record(value)) {
            if (!has_part(*known, part)) {
                advise(part, name + ".");
            }
        }
        // Counted by the cells that the lettering gives the text, not by its bytes. A name that
        // fills the limit exactly passes: ten cells for a species are fine, eleven bring the
        // advice.
        if (known->letters > 0 &&
            Lettering::SECOND_GENERATION.cells_of(text_of(fields, name)) > known->letters) {
            desk.advise(mod, row_name(kind, number) + ": \"" + name + "\" is longer than " +
                                 std::to_string(known->letters) + " letters");
        }
        // Runs for every known field, whether or not advice was given above. The path begins with
        // the name of the field, so that a slip deep within it can be found.
        find_wrong_forms(value, name, form_of(name), [&](const std::string& path, Form form) {
            desk.advise(mod, row_name(kind, number) + ": \"" + path + "\" has to be " +
                                 std::string(name_of(form)));
        });
    }
}

// Compares one row of the overlay with a cartridge. What is searched for missing numbers is the
// record that the overlay keeps for the mod, so an author is not told about fields that the mod
// never named.
void advise_on_row(ModDesk& desk, const Gen2ContentOverlay& overlay, Kind kind, std::int64_t number,
                   const GameData& data) {
    const SharedRecord fields = overlay.fields_of(kind, number);
    if (!fields) {
        return; // taken back meanwhile
    }
    const std::string mod = overlay.owner_of(kind, number);
    // Ends in "has ", and the endings below complete the sentence: "none to patch", "no icon 40",
    // or "no " with the name of a row.
    const std::string row = row_name(kind, number) + ": " + data.id() + " has ";
    // Has the shape that find_missing() calls, so one lambda serves both that search and the types
    // of a matchup.
    const auto lacks = [&](Kind named, std::int64_t missing) {
        desk.advise(mod, row + "no " + row_name(named, missing));
    };
    // Does not end the function: the numbers within the fields are still worth a look when the row
    // itself is missing.
    if (!has_row(data, kind, number)) {
        desk.advise(mod, row + "none to patch");
    }
    // The two types of a matchup are packed into its number and stand in none of its fields, so
    // find_missing() would not come across them.
    if (kind == Kind::MATCHUP) {
        for (const std::int64_t type : {number >> 32, number & 0xFFFFFFFF}) {
            if (!has_row(data, Kind::TYPE, type)) {
                lacks(Kind::TYPE, type);
            }
        }
    }
    const Value& icon = value_of(*fields, "icon");
    // Only a number names one of the cartridge's icons. A table with indices brings its own
    // picture, and 0 is not looked up.
    if (kind == Kind::SPECIES && icon.is_number() && as_int(icon) != 0 &&
        !data.sprites().has_menu_icon(as_small_int(icon))) {
        desk.advise(mod, row + "no icon " + std::to_string(as_int(icon)));
    }
    // Starts without a meaning, since the row itself is a record whose keys decide what their
    // numbers stand for.
    find_missing(data, *fields, {}, lacks);
}

// The advice names both the run and the text, because a name alone says nothing about the run in
// which it was searched.
void advise_on_text(ModDesk& desk, const std::string& mod, const std::string& run,
                    const std::string& name, const GameData& data) {
    if (!has_text(data, run, name)) {
        desk.advise(mod, "text " + run + " " + name + ": " + data.id() + " has none to patch");
    }
}

// Goes through everything that mods have changed and compares it with one cartridge. The library
// has to have a content overlay, and a text overlay as soon as the desk lists patched texts, since
// both are used without a test for null.
void advise_on_patches(ModDesk& desk, const GameLibrary& library, const GameData& data) {
    const Gen2ContentOverlay& overlay = *library.content_overlay();
    // Turns the counter into a kind, so the enumerators have to run from 0 to CONTENT_KIND_COUNT -
    // 1 without a gap.
    for (int i = 0; i < CONTENT_KIND_COUNT; ++i) {
        const auto kind = static_cast<Kind>(i);
        // Patches and new rows are kept in separate lists, so both are walked. Numbers of patches
        // are 64 bits wide, as those of matchups need to be.
        for (const std::int64_t number : overlay.patched_numbers(kind)) {
            advise_on_row(desk, overlay, kind, number, data);
        }
        for (const int number : overlay.defined_numbers(kind)) {
            advise_on_row(desk, overlay, kind, number, data);
        }
    }
    for (const auto& [run, name] : desk.patched_texts) {
        // Without an owner there is nobody to advise, so the text is skipped. The owner is asked
        // for here because the desk's list holds just runs and names.
        if (const std::string owner = library.text_overlay()->owner_of(run, name); !owner.empty()) {
            advise_on_text(desk, owner, run, name, data);
        }
    }
}

// Tells the owner of an item when it lies in a pocket that is not among `pockets`, the ones the
// caller says the pack has.
void advise_on_pockets(ModDesk& desk, const Gen2ContentOverlay& overlay, const GameData& data,
                       std::span<const int> pockets) {
    const auto look_at = [&](std::int64_t number) {
        const Item& item = data.items().item(static_cast<int>(number));
        const Value& named = value_of(*overlay.fields_of(Kind::ITEM, number), "pocket");
        // Speaks up only if the mod itself names a pocket as a number. Whoever patches nothing but
        // the price is not blamed for the pocket that the cartridge gave the item. An item that
        // the data gives back with number 0 is skipped, since there is no row to judge.
        if (item.number != 0 && named.is_number() &&
            std::ranges::find(pockets, item.pocket) == pockets.end()) {
            const std::string pocket = ": the pack has no pocket " + std::to_string(item.pocket);
            desk.advise(overlay.owner_of(Kind::ITEM, number),
                        row_name(Kind::ITEM, number) + pocket);
        }
    };
    // One lambda looks at both lists; each number is widened to 64 bits on the way in, so the
    // narrower ones of new items fit as well.
    std::ranges::for_each(overlay.patched_numbers(Kind::ITEM), look_at);
    std::ranges::for_each(overlay.defined_numbers(Kind::ITEM), look_at);
}

} // namespace tavrel
