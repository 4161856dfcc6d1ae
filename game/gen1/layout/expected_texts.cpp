#include "game/gen1/layout/layout_profile.h"
#include "game/import/layout/field_table.h"

namespace tavrel::Gen1Layout {

/// What the checks expect of every edition.
const Record& expected_texts(std::string_view) {
    static const Record TEXTS = {
        {"first_species", "THORNABEL"},
        {"last_species", "QUIBB"},
        {"first_category", "DRILL"}, // of the first index entry
        {"first_move", "POUND"},
        {"last_move", "STRUGGLE"},
        {"first_type", "NORMAL"},
        {"last_type", "DRAGON"},
        {"first_item", "MASTER BALL"},
        {"last_floor", "B4F"},
        {"first_trainer_class", "YOUNGSTER"},
        {"new_name", "NEW NAME"}, // opens both lists of names to choose from
        {"link_menu_first_row", "TRADE CENTER"},
        {"vending_cancel", "CANCEL"},
    };
    return TEXTS;
}

ExpectedText LayoutProfile::text(std::string_view name) const {
    return text_by_facts(name, texts, expected_texts(id), words);
}

} // namespace tavrel::Gen1Layout
