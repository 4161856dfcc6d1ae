/*
 * Prints a blank form of an edition's facts as JSON, to be filled in by hand. The command checks
 * the edition, makes an empty layout profile of its generation, and turns that profile's fields
 * and expected texts into one record. The second generation's form then gets hints of its own
 * before it is printed.
 */
#include <cstdio>

#include "game/core/json.h"
#include "game/core/result.h"
#include "game/core/text.h"
#include "game/gen1/layout/layout_fields.h"
#include "game/gen2/layout/layout_fields.h"
#include "game/gen2/layout/world/tilesets.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/rom/rom_registry.h"
#include "workbench/command.h"

namespace tavrel::workbench {
namespace {

/// The file of facts of an edition, as somebody with a dump fills it in.
Record form_of(std::string_view id) {
    switch (RomRegistry::generation_for(id)) {
        case RomRegistry::GEN1: {
            Gen1Layout::LayoutProfile layout = Gen1Layout::blank_profile(id);
            return facts_form(id, fields_of(layout), Gen1Layout::expected_texts(id));
        }
        case RomRegistry::GEN2: {
            Gen2Layout::LayoutProfile layout = Gen2Layout::blank_profile(id);
            Record form = facts_form(id, fields_of(layout), Gen2Layout::expected_texts(id));
            // This key is a pattern and its value an instruction with an example: the reader
            // replaces both question marks by numbers, as in GROUP_3_MAP_12.
            form["texts"].as_object()["GROUP_?_MAP_?"] =
                "which map is RADIO_TOWER_3F, and which MERCADON_UNDERGROUND, as in "
                "\"GROUP_3_MAP_12\": \"RADIO_TOWER_3F\"";
            // The hint appears only if the blank profile of this very edition already has entries
            // for these palettes.
            if (!layout.special_map_palettes.empty()) {
                std::vector<std::string> tilesets;
                for (const int tileset : Gen2Layout::SPECIAL_PALETTE_TILESETS) {
                    tilesets.push_back(std::to_string(tileset));
                }
                form["about"].as_object()["special_map_palettes"] =
                    "those of tilesets " + join_texts(tilesets, ", ");
            }
            return form;
        }
        // Whatever is neither of the first two generations ends up here, so a further generation
        // would need a case of its own.
        default: {
            Gen3Layout::LayoutProfile layout = Gen3Layout::blank_profile(id);
            return facts_form(id, fields_of(layout), Gen3Layout::expected_texts(id));
        }
    }
}

Record print_form(const Call& call) {
    const std::string& id = call.arguments[0];
    // Comes before form_of(), whose default case would treat any other id as one of the third
    // generation.
    check_edition(id);
    std::printf("%s\n", write_json(form_of(id)).c_str());
    // The form has gone straight to standard output; the record returned holds a plain result and
    // none of the facts.
    return Result().to_record();
}

const Registered FACTS{{.name = "facts",
                        .arguments = "EDITION",
                        .what = "Prints an empty file of facts, for a dump of your own.",
                        .options = {},
                        .run = print_form,
                        .own_text = true}};

} // namespace
} // namespace tavrel::workbench
