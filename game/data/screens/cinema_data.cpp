/*
 * Looks up the tilemaps, palettes, texts and numbers of the intro films, the trade animation and
 * the credits. Palettes and numbers come from a record of the manifest for each film, tilemaps
 * from tile files whose names are made of a prefix and the map's name. The methods store nothing
 * and search again at every call.
 */
#include "game/data/screens/cinema_data.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/reading.h"

namespace tavrel {

namespace {

// The credits keep palettes and frames in flat lists, cut into runs of these lengths.
constexpr int COLORS = 4, FRAMES_PER_BACKDROP = 4;

/// The colours of a film or animation by name.
Palette film_palette(const GameTables& tables, std::string_view film, std::string_view name) {
    return colors_of(list_of(record_of(record_of(tables.manifest(), film), "palettes"), name));
}

bool has_maps(const GameTables& tables, std::string_view film) {
    const Value& maps = value_of(record_of(tables.manifest(), film), "maps");
    // The maps may be given as a list or as a record, and either one with something in it counts.
    return !as_list(maps).empty() || !as_record(maps).empty();
}

// The prefix is taken by value because append extends it in place.
ByteView film_map(const GameTables& tables, std::string prefix, std::string_view name) {
    return *tables.file(RomCache::tile(prefix.append(name)));
}

const Record& credits(const GameTables& tables) {
    return record_of(tables.manifest(), "credits");
}

} // namespace

const Record& CinemaData::opening() const {
    return record_of(tables().manifest(), "opening");
}

bool CinemaData::has_intro_movie() const {
    return has_maps(tables(), "intro_movie");
}

ByteView CinemaData::intro_map(std::string_view name) const {
    // The files begin with "intro_" while the manifest's record is "intro_movie"; the other two
    // films use one name for both.
    return film_map(tables(), "intro_", name);
}

Palette CinemaData::intro_palette(std::string_view name) const {
    return film_palette(tables(), "intro_movie", name);
}

bool CinemaData::has_bc_intro() const {
    return has_maps(tables(), "bc_intro");
}

ByteView CinemaData::bc_intro_map(std::string_view name) const {
    return film_map(tables(), "bc_intro_", name);
}

Palette CinemaData::bc_intro_palette(std::string_view name) const {
    return film_palette(tables(), "bc_intro", name);
}

bool CinemaData::has_trade_anim() const {
    return has_maps(tables(), "trade_anim");
}

ByteView CinemaData::trade_anim_tilemap(std::string_view name) const {
    return film_map(tables(), "trade_anim_", name);
}

Palette CinemaData::trade_anim_palette(std::string_view name) const {
    return film_palette(tables(), "trade_anim", name);
}

Size CinemaData::gen1_trade_tilemap_shape(std::string_view name) const {
    const List& shape =
        list_of(record_of(record_of(tables().manifest(), "trade_anim"), "shapes"), name);
    // The first number is the width, the second the height.
    return {as_small_int(value_at(shape, 0)), as_small_int(value_at(shape, 1))};
}

std::vector<Bytes> CinemaData::gen1_trade_info_lines() const {
    return byte_lists_of(list_of(record_of(tables().manifest(), "trade_anim"), "info_text"));
}

int CinemaData::gen1_trade_buffer(std::string_view name) const {
    return small_int_of(record_of(record_of(tables().manifest(), "trade_anim"), "buffers"), name);
}

Bytes CinemaData::credits_script() const {
    return byte_list_of(credits(tables()), "script");
}

Bytes CinemaData::credits_string(int index) const {
    return packed_bytes(value_at(list_of(credits(tables()), "strings"), index));
}

int CinemaData::credits_index(std::string_view name) const {
    // The fallback is -1 because 0 is a valid index.
    return small_int_of(credits(tables()), name, -1);
}

int CinemaData::credits_string_column(int index) const {
    return as_small_int(value_at(list_of(credits(tables()), "columns"), index), -1);
}

std::vector<int> CinemaData::credits_mons() const {
    return numbers_of(credits(tables()), "mons");
}

std::vector<Bytes> CinemaData::credits_copyright_rows() const {
    return byte_lists_of(list_of(credits(tables()), "copyright_rows"));
}

// A slot past the backdrop's last palette gets that last one. With 3 palettes a backdrop, backdrop
// 2 and slot 5 give palette 2 * 3 + 2 = 8, whose colours start at 32.
Palette CinemaData::credits_palette(int backdrop, int slot) const {
    const std::int64_t per_backdrop = small_int_of(credits(tables()), "scene_palettes");
    // With a count of 0 the clamp below would yield slot -1 and so a place before the list.
    if (per_backdrop <= 0 || backdrop < 0 || slot < 0) {
        return {};
    }
    const std::int64_t palette =
        backdrop * per_backdrop + std::min<std::int64_t>(slot, per_backdrop - 1);
    return colors_of(list_of(credits(tables()), "palettes"), palette * COLORS, COLORS);
}

int CinemaData::credits_frame_block(int backdrop, int frame) const {
    // Backdrop 2 and frame 3 give entry 11. The frame has to be 0 to 3, as 4 would already be the
    // next backdrop's first. Widening before the product keeps a large backdrop from overflowing
    // an int.
    return as_small_int(value_at(list_of(credits(tables()), "frames"),
                                 std::int64_t{backdrop} * FRAMES_PER_BACKDROP + frame),
                        -1);
}

} // namespace tavrel
