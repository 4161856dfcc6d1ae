/*
 * Supplies the link, mystery gift, diploma and printer screens from two places: tile indices come
 * from the picture store, while tilemaps, colours, texts and tables come from the manifest. The
 * has_...() tests judge by stored data, each by one or two telling entries and not by all that its
 * screen uses.
 */
#include "game/data/screens/link_data.h"

#include "game/data/game_data.h"
#include "game/data/game_tables.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/reading.h"

namespace tavrel {

bool LinkData::has_link_border() const {
    return int_of(record_of(tables().manifest(), "link_border"), "tiles") > 0;
}

ByteView LinkData::link_border_indices() const {
    return data_.pictures().tile_indices("link_border");
}

Bytes LinkData::link_border_tilemap(std::string_view name) const {
    return byte_list_of(record_of(tables().manifest(), "link_border"), name);
}

// Stands at the top of the manifest, not within "link_border", and so does not depend on
// has_link_border().
int LinkData::other_player_link_mode_address() const {
    return small_int_of(tables().manifest(), "other_player_link_mode", -1);
}

// The item table alone decides; the decorations are not looked at.
bool LinkData::has_mystery_gift() const {
    return !mystery_gift_table(false).empty();
}

ByteView LinkData::mystery_gift_indices() const {
    return data_.pictures().tile_indices("mystery_gift");
}

Palette LinkData::mystery_gift_palette() const {
    return colors_of(list_of(record_of(tables().manifest(), "mystery_gift"), "palette"));
}

std::string LinkData::mystery_gift_prompt() const {
    return text_of(record_of(tables().manifest(), "mystery_gift"), "prompt");
}

const List& LinkData::mystery_gift_table(bool decorations) const {
    return list_of(record_of(tables().manifest(), "mystery_gift"), decorations ? "decos" : "items");
}

// Either form will do, a tilemap for the first page or a list of strings. A true answer does not
// tell which one is there, so the caller still has to look.
bool LinkData::has_diploma() const {
    const Record& diploma = record_of(tables().manifest(), "diploma");
    return !list_of(diploma, "page1").empty() || !list_of(diploma, "strings").empty();
}

ByteView LinkData::diploma_indices() const {
    return data_.pictures().tile_indices("diploma");
}

// The page number becomes part of the key: page 2 reads "page2". No range is checked here.
Bytes LinkData::diploma_tilemap(int page) const {
    return byte_list_of(record_of(tables().manifest(), "diploma"), "page" + std::to_string(page));
}

Palette LinkData::diploma_palette() const {
    return colors_of(list_of(record_of(tables().manifest(), "diploma"), "palette"));
}

std::vector<Bytes> LinkData::gen1_diploma_strings() const {
    return byte_lists_of(list_of(record_of(tables().manifest(), "diploma"), "strings"));
}

std::string LinkData::printer_status_string(std::string_view name) const {
    return text_of(record_of(tables().manifest(), "printer_strings"), name);
}

} // namespace tavrel
