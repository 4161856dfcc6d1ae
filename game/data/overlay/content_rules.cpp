/*
 * Checks the records that describe a mod's content, gives the plain rows that new content starts
 * from, and moves picture shades out of checked records into byte buffers. check_content() tests
 * the name, then hands the record to one checker chosen by its kind, and the first failure found
 * is the one returned. The checkers only read. take_pictures() changes the record it is given and
 * does not repeat the checks, so it belongs after a successful check_content(). The rows of
 * default_content() are built to pass these same checks, which is why empty pictures and an empty
 * evolution are let through.
 */
#include "game/data/overlay/content_rules.h"

#include "game/core/numbers.h"
#include "game/core/text.h"
#include "game/data/creatures/move_forget.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/gen2/layout/creatures/trainers.h"
#include "game/gen2/layout/world/sprites.h"
#include "game/import/cache/rom_cache.h"

namespace tavrel {

namespace {

// Picture sizes count tiles of 64 shades. The largest picture has 7 * 7 * 64 = 3136 of them, an
// icon 8 * 64 = 512.
constexpr int MAX_PIC_TILES = 7, TILE_PIXELS = 64, ICON_PIXELS = 8 * TILE_PIXELS, SHADES = 4;
constexpr int WHITE_WORD = 0x7FFF, BLACK_WORD = 0;

// Gives null for an absent key, which lets the checkers tell a field that was left out from one
// with a bad value. The pointer leads into the record and holds only while that record is
// unchanged.
const Value* field(const Record& fields, std::string_view key) {
    return fields.if_contains(key);
}

/// Shades come from mods as a list of numbers.
bool valid_indices(const Value& value, std::size_t count) {
    const List* shades = value.if_array();
    // The count must match exactly. A list that is too long is refused like one that is too short.
    if (shades == nullptr || shades->size() != count) {
        return false;
    }
    for (const Value& shade : *shades) {
        // Shades 0 to 3 pass. The fallback of -1 lies outside that range, so a number that cannot
        // be read as a whole one fails too.
        if (!shade.is_number() || as_int(shade, -1) < 0 || as_int(shade, -1) >= SHADES) {
            return false;
        }
    }
    return true;
}

Result check_pic(const Value& value) {
    const Record* pic = value.if_object();
    if (pic == nullptr) {
        return Result::failure("invalid_content_pic", "pic is not a dictionary");
    }
    // An empty record stands for no picture. The default species and trainer rows hold such
    // records and have to pass.
    if (pic->empty()) {
        return Result::success();
    }
    const std::int64_t tiles = int_of(*pic, "tiles");
    // This bound comes before the multiplication below, so a huge number from a mod can neither
    // overflow it nor ask for a huge list.
    if (tiles < 1 || tiles > MAX_PIC_TILES) {
        return Result::failure("invalid_content_pic", "pic tiles " + std::to_string(tiles));
    }
    const Value* indices = field(*pic, "indices");
    // Pictures are square: 5 tiles need exactly 5 * 5 * 64 = 1600 shades, 7 tiles need 3136.
    if (indices == nullptr ||
        !valid_indices(*indices, static_cast<std::size_t>(tiles * tiles * TILE_PIXELS))) {
        return Result::failure("invalid_content_pic", "pic indices");
    }
    return Result::success();
}

Result check_species(const Record& fields) {
    // Both pictures and icon may be left out, since a mod may change other fields alone. A key
    // that is there with a null value is not left out: null is no dictionary and is refused.
    if (const Value* pics = field(fields, "pics")) {
        if (!pics->is_object()) {
            return Result::failure("invalid_content_pic", "species pics");
        }
        for (const char* side : {"front", "back"}) {
            if (const Value* pic = field(pics->get_object(), side)) {
                if (Result checked = check_pic(*pic); !checked) {
                    return checked;
                }
            }
        }
    }
    if (const Value* icon = field(fields, "icon")) {
        // An icon comes in two forms: the number of an existing one, or a dictionary with shades
        // of its own.
        if (icon->is_number()) {
            const std::int64_t number = as_int(*icon);
            // Both ends are allowed: 0, which the default species has, and MON_ICON_COUNT itself.
            if (number < 0 || number > Gen2Layout::MON_ICON_COUNT) {
                return Result::failure("invalid_content_icon", "icon " + std::to_string(number));
            }
        } else if (!icon->is_object()) {
            return Result::failure("invalid_content_icon", "species icon");
        } else {
            const Value* indices = field(icon->get_object(), "indices");
            // Unlike an empty picture, an empty icon dictionary fails here, because an icon
            // without shades is written as a number.
            if (indices == nullptr || !valid_indices(*indices, ICON_PIXELS)) {
                return Result::failure("invalid_content_icon", "custom icon");
            }
        }
    }
    return Result::success();
}

Result check_item(const Record& fields) {
    const int move = small_int_of(fields, "field_move");
    // 0 means no field move and skips the list. Any other number must be one of HM_MOVES.
    if (move != 0 && !is_one_of(move, Gen2MoveForget::HM_MOVES)) {
        return Result::failure("invalid_content_field_move", "move " + std::to_string(move));
    }
    if (const Value* evolution = field(fields, "evolution")) {
        const Record* row = evolution->if_object();
        if (row == nullptr) {
            return Result::failure("invalid_content_evolution", "evolution is not a dictionary");
        }
        const std::int64_t method = int_of(*row, "method");
        // An empty row means that the item evolves nothing, as in the default item. A row with
        // content must use one of these two methods.
        if (!row->empty() && method != Gen2Layout::EVOLVE_ITEM &&
            method != Gen2Layout::EVOLVE_TRADE) {
            return Result::failure("invalid_content_evolution", "method " + std::to_string(method));
        }
    }
    return Result::success();
}

/// A name is read again and again, page by page.
Result check_name(const Record& fields) {
    constexpr std::size_t LONGEST = 100;
    const std::size_t size = text_of(fields, "name").size();
    // 100 passes and 101 fails. There is no lower limit here; check_type() refuses an empty name
    // for itself.
    return size > LONGEST
               ? Result::failure("invalid_content_name", std::to_string(size) + " letters")
               : Result::success();
}

/// Who has nobody, or too many, can neither be fought nor passed.
Result check_trainer(const Record& fields) {
    // Each trainer of the class has a name of its own, held to the same limit as the class name
    // that check_content() has already tested. A class with an empty list, as in the default row,
    // skips the loop and passes.
    for (const Value& trainer : list_of(fields, "trainers")) {
        if (const Result named = check_name(as_record(trainer)); !named) {
            return named;
        }
        const List& party = list_of(as_record(trainer), "party");
        if (party.empty() || party.size() > Gen2Layout::MAX_TRAINER_PARTY_SIZE) {
            return Result::failure("invalid_trainer_party",
                                   "a party of " + std::to_string(party.size()) + " creatures");
        }
        for (const Value& mon : party) {
            // Species count from 1, so 0 cannot stand for a creature in a party.
            if (int_of(as_record(mon), "species") < 1) {
                return Result::failure("invalid_trainer_party", "a creature without a species");
            }
        }
    }
    const Value* pic = field(fields, "pic");
    return pic != nullptr ? check_pic(*pic) : Result::success();
}

Result check_type(const Record& fields) {
    // Only a name that is given and empty is refused. A mod that changes just the physical flag
    // may leave the name out.
    if (has(fields, "name") && text_of(fields, "name").empty()) {
        return Result::failure("invalid_content_type", "type name");
    }
    const Value* physical = field(fields, "physical");
    // The numbers 0 and 1 do not pass for a truth value here.
    return physical != nullptr && !physical->is_bool()
               ? Result::failure("invalid_content_type", "physical must be true or false")
               : Result::success();
}

Result check_matchup(const Record& fields) {
    const Value* multiplier = field(fields, "multiplier");
    // The multiplier is required because default_content() has only an empty row for matchups,
    // with nothing to fill the gap.
    if (multiplier == nullptr) {
        return Result::failure("invalid_type_matchup", "multiplier is missing");
    }
    const std::int64_t value = as_int(*multiplier, -1);
    // The value has to fit one unsigned byte. The fallback of -1 makes a multiplier that is not a
    // number fail this test as well.
    if (value < 0 || value > 255) {
        return Result::failure("invalid_type_matchup", "multiplier " + std::to_string(value));
    }
    const Value* negated = field(fields, "negated_by_foresight");
    return negated != nullptr && !negated->is_bool()
               ? Result::failure("invalid_type_matchup", "negated_by_foresight")
               : Result::success();
}

/// A gift that cannot be given would let a story begin without a creature.
Result check_place(const Record& fields) {
    // A missing level counts as 1 and so passes; a given level of 0 does not.
    const std::int64_t level = int_of(fields, "level", 1);
    return level < 1 || level > Gen2Layout::MAX_LEVEL
               ? Result::failure("invalid_check_level", std::to_string(level))
               : Result::success();
}

// Packs the shades found under the key into shared bytes, files them under the name and erases the
// list from the row. The row's other entries, such as the tile count, stay behind for whoever
// draws the picture.
void take_picture(Record& holder, std::string_view key, std::string name,
                  std::map<std::string, SharedBytes, std::less<>>& pictures) {
    Value* picture = holder.if_contains(key);
    Record* row = picture != nullptr ? picture->if_object() : nullptr;
    // An icon given as a number and an empty picture both end here, leaving the record and the map
    // as they were.
    if (row == nullptr || !has(*row, "indices")) {
        return;
    }
    // Packing has to come before erasing, since the bytes are made from the list that the next
    // line destroys.
    pictures[std::move(name)] = share(packed_bytes(row->at("indices")));
    // stable_erase() keeps the remaining keys in their order, where a plain erase may move the
    // last one into the gap.
    row->stable_erase("indices");
}

} // namespace

Result check_content(ContentKind kind, const Record& fields) {
    // This runs for every kind, including those without a checker of their own below.
    if (const Result named = check_name(fields); !named) {
        return named;
    }
    switch (kind) {
        case ContentKind::SPECIES:
            return check_species(fields);
        case ContentKind::ITEM:
            return check_item(fields);
        case ContentKind::TRAINER:
            return check_trainer(fields);
        case ContentKind::TYPE:
            return check_type(fields);
        case ContentKind::MATCHUP:
            return check_matchup(fields);
        case ContentKind::CHECK:
            return check_place(fields);
        // Moves, for example, have no further rules: once the name has passed, so has the record.
        default:
            return Result::success();
    }
}

// The rows are built once, on the first call, and live until the program ends, so the reference
// may be kept. They are shared and constant; a caller fills in a copy.
const Record& default_content(ContentKind kind) {
    static const Record SPECIES{
        {"name", "?"},
        {"stats", Record{{"hp", 1},
                         {"attack", 1},
                         {"defense", 1},
                         {"speed", 1},
                         {"sp_attack", 1},
                         {"sp_defense", 1}}},
        {"types", List{0, 0}},
        {"catch_rate", 255},
        {"base_exp", 0},
        {"held_items", List{0, 0}},
        {"gender_ratio", 127},
        {"hatch_cycles", 20},
        {"growth_rate", 0},
        {"egg_groups", List{15, 15}},
        {"tmhm", List{0, 0, 0, 0, 0, 0, 0, 0}},
        {"evolutions", List{}},
        {"egg_moves", List{}},
        {"learnset", List{}},
        {"front_tiles", List{MAX_PIC_TILES, MAX_PIC_TILES}},
        {"pics", Record{{"front", Record{}}, {"back", Record{}}}},
        {"icon", 0},
        {"palette",
         Record{{"normal", List{WHITE_WORD, BLACK_WORD}}, {"shiny", List{WHITE_WORD, BLACK_WORD}}}},
    };
    static const Record MOVE{
        {"name", "?"}, {"description", ""}, {"effect", 0}, {"power", 0},
        {"type", 0},   {"accuracy", 255},   {"pp", 5},     {"effect_chance", 0},
    };
    static const Record ITEM{
        {"name", "?"},      {"description", ""},     {"price", 0},      {"effect", 0},
        {"parameter", -1},  {"permissions", 0},      {"pocket", 1},     {"field_menu", 0},
        {"battle_menu", 0}, {"evolution", Record{}}, {"field_move", 0},
    };
    static const Record TRAINER{
        {"name", "?"},
        {"palette", List{WHITE_WORD, BLACK_WORD}},
        {"pic", Record{}},
        {"trainers", List{}},
        {"attributes", Record{{"item1", 0},
                              {"item2", 0},
                              {"base_reward", 0},
                              {"ai_move_weights", 0},
                              {"ai_item_switch", 0}}},
        {"dvs", Gen2SaveMon::PERFECT_DVS},
        {"encounter_music", -1},
    };
    static const Record TYPE{{"name", "?"}, {"physical", false}};
    // Kinds without a plain row, such as matchups and checks, share this empty one, so their
    // fields must all come from the mod.
    static const Record NONE;
    switch (kind) {
        case ContentKind::SPECIES:
            return SPECIES;
        case ContentKind::MOVE:
            return MOVE;
        case ContentKind::ITEM:
            return ITEM;
        case ContentKind::TRAINER:
            return TRAINER;
        case ContentKind::TYPE:
            return TYPE;
        default:
            return NONE;
    }
}

// The keys of the result are "icon", "front" and "back" for a species and "pic" for a trainer. A
// picture without shades has no key, and other kinds give an empty map.
std::map<std::string, SharedBytes, std::less<>> take_pictures(ContentKind kind, Record& fields) {
    std::map<std::string, SharedBytes, std::less<>> pictures;
    if (kind == ContentKind::SPECIES) {
        take_picture(fields, "icon", "icon", pictures);
        // Front and back lie one level deeper than the icon, and a mod may have left out the
        // dictionary that holds them.
        if (Value* pics = fields.if_contains("pics"); pics != nullptr && pics->is_object()) {
            take_picture(pics->get_object(), "front", "front", pictures);
            take_picture(pics->get_object(), "back", "back", pictures);
        }
    } else if (kind == ContentKind::TRAINER) {
        take_picture(fields, "pic", "pic", pictures);
    }
    return pictures;
}

} // namespace tavrel
