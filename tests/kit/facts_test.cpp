#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "cartridge_kit/imported_cartridge.h"
#include "cartridge_kit/moved_facts.h"
#include "game/gen1/layout/layout_fields.h"
#include "game/gen1/layout/layouts.h"
#include "game/gen2/layout/layout_fields.h"
#include "game/gen2/layout/layouts.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/gen3/layout/layouts.h"
#include "game/rom/edition_facts.h"

namespace tavrel {
namespace {

void add_paths(const Value& value, const std::string& path, std::set<std::string>& paths) {
    if (const Record* record = value.if_object()) {
        for (const auto& [key, inner] : *record) {
            add_paths(inner, path + "." + std::string(key), paths);
        }
    } else {
        paths.insert(path);
    }
}

/// Whoever fills the empty form in with what our cartridge says has a file that the program takes.
template <typename Layout, typename LayoutResult>
void expect_form_fits(const char* id, Layout blank, const Record& texts,
                      LayoutResult (*layout_for)(std::string_view, const EditionFacts&)) {
    SCOPED_TRACE(id);
    const Record form = facts_form(fields_of(blank), texts);
    const Record given = compose_cartridge(id).facts;
    std::set<std::string> asked, answered;
    add_paths(form.at("layout"), "layout", asked);
    add_paths(given.at("layout"), "layout", answered);
    EXPECT_EQ(asked, answered);

    EditionFacts facts;
    ASSERT_TRUE(facts.add(id, given));
    EXPECT_TRUE(layout_for(id, facts).ok);

    Record empty = form;
    empty["sha1"] = given.at("sha1");
    ASSERT_TRUE(facts.add(id, empty));
    const LayoutResult refused = layout_for(id, facts);
    EXPECT_EQ(refused.reason, "missing_fact") << "what nobody has filled in is missing, not wrong";
    EXPECT_THAT(refused.remarks, testing::IsEmpty());
}

TEST(FactsForm, TellsWhichMapsNobodyNames) {
    EditionFacts facts;
    Record given = compose_cartridge("quenloe").facts;
    given["texts"].as_object()["GROUP_3_MAP_12"] = "RADIO_TOWER_3F";
    given["texts"].as_object()["GROUP_3_MAP_99"] = "MERCADON_UNDERGROUND"; // there is none
    ASSERT_TRUE(facts.add("quenloe", given));
    EXPECT_THAT(Gen2Layout::for_id("quenloe", facts).remarks,
                testing::ElementsAre(testing::HasSubstr("MERCADON_UNDERGROUND")));
}

TEST(FactsForm, AsksForWhatTheProgramReads) {
    expect_form_fits("ostrin", Gen1Layout::blank_profile("ostrin"),
                     Gen1Layout::expected_texts("ostrin"), Gen1Layout::for_id);
    expect_form_fits("quenloe", Gen2Layout::blank_profile("quenloe"),
                     Gen2Layout::expected_texts("quenloe"), Gen2Layout::for_id);
    expect_form_fits("thessol", Gen3Layout::blank_profile("thessol"),
                     Gen3Layout::expected_texts("thessol"), Gen3Layout::for_id);
}

/// A few facts that lie a byte off. `workbench moved-facts` tries all of them.
TEST(MovedFacts, AreRefusedOrRemarked) {
    using Outcome = MovedFacts::Outcome;
    struct Case {
        const char* fact;
        Outcome outcome;
        const char *says, *also = "";
    };
    const auto expect = [](const char* id, std::initializer_list<Case> cases) {
        const MovedFacts facts(id);
        for (const Case& c : cases) {
            SCOPED_TRACE(std::string(id) + " " + c.fact);
            const MovedFacts::Trial trial = facts.move(std::string("layout.") + c.fact);
            EXPECT_EQ(trial.outcome, c.outcome);
            EXPECT_THAT(trial.says, testing::HasSubstr(c.says));
            EXPECT_THAT(trial.says, testing::HasSubstr(c.also));
        }
    };
    expect("thessol", {{"map_groups", Outcome::REFUSED, "map group 0\nThe facts that it went by"}});
    expect("tarsel", {{"item_names", Outcome::REFUSED, "layout.item_names"},
                      {"trainer_pics", Outcome::REFUSED, "trainer_pics_bank, layout.trainer_pics."},
                      {"evos_moves", Outcome::REMARKED, "species learn what is no move"},
                      {"print_text", Outcome::REMARKED, "scripts of maps cannot be read"},
                      {"cur_opponent", Outcome::REMARKED, "cur_opponent"},
                      {"cancel_string", Outcome::REMARKED, "the middle of a text"},
                      {"text_predefs", Outcome::REMARKED, "hidden things have no script",
                       "special_text: 2 texts"},
                      {"trade_mons", Outcome::REMARKED, "trades are for no species"},
                      {"toggleable_pointers", Outcome::REMARKED, "ever shown or hidden"}});
    expect("quenloe",
           {{"species_names", Outcome::REFUSED, "layout.species_names, texts.first_species"},
            {"pic_anim.frame_pointers", Outcome::REMARKED, "lie in no bank"},
            {"pic_pointers", Outcome::REMARKED, "pictures of front cannot be read"},
            {"item_healing_hp", Outcome::REMARKED, "heal more than any creature has"},
            {"item_status_actions", Outcome::REMARKED, "no item heals a status"},
            {"world_palette_offset", Outcome::REMARKED, "more than 15 bits"},
            {"pack.female_gfx", Outcome::REMARKED, "a byte off"}});
}

} // namespace
} // namespace tavrel
