/*
 * Tries how the facts about a cartridge are taken, held against its dump and reported on. The
 * composed cartridges supply facts and a dump that agree; a test changes some of the facts, adds
 * them to an EditionFacts, and then asks for a layout or lets the importers read the dump. The
 * facts have to be added before either step. What comes back is judged by its outcome and by the
 * wording of its remarks, since these tell people which fact to look at.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <regex>
#include <set>

#include "cartridge_kit/imported_cartridge.h"
#include "cartridge_kit/moved_facts.h"
#include "game/core/files/files.h"
#include "game/core/files/folders.h"
#include "game/data/game_data.h"
#include "game/data/game_library.h"
#include "game/data/text/lettering.h"
#include "game/gen1/importer/gen1_importer.h"
#include "game/gen1/layout/layout_fields.h"
#include "game/gen1/layout/layouts.h"
#include "game/gen2/importer/gen2_importer.h"
#include "game/gen2/layout/layout_fields.h"
#include "game/gen2/layout/layouts.h"
#include "game/gen3/importer/gen3_importer.h"
#include "game/gen3/layout/layout_fields.h"
#include "game/gen3/layout/layouts.h"
#include "game/rom/edition_facts.h"
#include "game/rom/rom_import.h"

namespace tavrel {
namespace {

namespace fs = std::filesystem;

// Goes down through records and notes the dotted path of what is no record: {"a": {"b": 1}} under
// "layout" gives "layout.a.b". Values are left out, so an empty form can be compared with a filled
// one. A list counts as one leaf, and an empty record leaves no path.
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
    const Record form = facts_form(id, fields_of(blank), texts);
    const Record given = compose_cartridge(id).facts;
    std::set<std::string> asked, answered;
    add_paths(form.at("layout"), "layout", asked);
    add_paths(given.at("layout"), "layout", answered);
    // Equal sets are wanted, so a fact that the form forgets fails as well as one that it asks for
    // in vain.
    EXPECT_EQ(asked, answered);

    EditionFacts facts;
    ASSERT_TRUE(facts.add(id, given));
    EXPECT_TRUE(layout_for(id, facts).ok);

    Record empty = form;
    // With the true checksum in place, the facts that are still blank are what is left to refuse.
    empty["sha1"] = given.at("sha1");
    // Goes in under the same id as the good facts above; the refusal below depends on the later
    // record taking their place.
    ASSERT_TRUE(facts.add(id, empty));
    const LayoutResult refused = layout_for(id, facts);
    EXPECT_EQ(refused.reason, "missing_fact") << "what nobody has filled in is missing, not wrong";
    EXPECT_THAT(refused.remarks, testing::IsEmpty());
}

TEST(FactsForm, TellsWhichMapsNobodyNames) {
    EditionFacts facts;
    Record given = compose_cartridge("quenloe").facts;
    Record& texts = given["texts"].as_object();
    // Takes the map's former name away, so that nobody bears MERCADON_UNDERGROUND any more.
    texts["GROUP_3_MAP_12"] = "RADIO_TOWER_3F";
    // Adds the facts anew at each call. It holds them by reference, as "texts" does, so changes
    // made between two calls are seen by the second.
    const auto remarks = [&] {
        EXPECT_TRUE(facts.add("quenloe", given));
        return Gen2Layout::for_id("quenloe", facts).remarks;
    };
    EXPECT_THAT(remarks(),
                testing::ElementsAre(testing::HasSubstr("no map is called MERCADON_UNDERGROUND")));
    // Now the name is borne again, but by a map that does not exist. The first remark has to go
    // and one about the number has to come, and the match allows no other beside it.
    texts["GROUP_3_MAP_99"] = "MERCADON_UNDERGROUND";
    EXPECT_THAT(remarks(),
                testing::ElementsAre("texts.GROUP_3_MAP_99 is MERCADON_UNDERGROUND, but Quenloe "
                                     "has no such map"));
}

TEST(FactsForm, AsksForWhatTheProgramReads) {
    expect_form_fits("ostrin", Gen1Layout::blank_profile("ostrin"),
                     Gen1Layout::expected_texts("ostrin"), Gen1Layout::for_id);
    expect_form_fits("quenloe", Gen2Layout::blank_profile("quenloe"),
                     Gen2Layout::expected_texts("quenloe"), Gen2Layout::for_id);
    expect_form_fits("thessol", Gen3Layout::blank_profile("thessol"),
                     Gen3Layout::expected_texts("thessol"), Gen3Layout::for_id);
}

/// A true cartridge says other words than ours, and the program says the same as it does.
TEST(CartridgeWords, AreSpokenByTextsAndProgramAlike) {
    for (const char* id : {"tarsel", "quenloe"}) {
        SCOPED_TRACE(id);
        ComposedCartridge cartridge = compose_cartridge(id);
        // Just the facts change; the dump keeps its bytes and must still be verified. The
        // teacher's empty word is there to show that the edition's own name then stays.
        cartridge.facts["words"] = {
            {"series", "OLé"}, {"villains", "RAVEN"}, {"inventor", "SMITH"}, {"teacher", ""}};
        EditionFacts facts;
        ASSERT_TRUE(facts.add(id, cartridge.facts));

        const TemporaryFolder home;
        const Folders folders = home.folders();
        const RomImport importers({gen1_importer(folders, facts), gen2_importer(folders, facts)});
        const RomFile rom = RomFile::from_bytes(cartridge.dump, id);
        EXPECT_EQ(importers.verify_layout(rom).message, "Layout verified.");
        const Record result = importers.import_rom(rom)->finish();
        ASSERT_TRUE(flag_of(result, "ok")) << text_of(result, "message");
        const fs::path cache = path_of(text_of(result, "directory"));
        int speaking = 0;
        for (const fs::path& file : entries_of(cache)) {
            // Files other than JSON are read as empty, so they pass the next check and add nothing
            // to the count.
            const Bytes bytes = file.extension() == ".json" ? *read_file(file) : Bytes();
            EXPECT_THAT(std::string(text_of_bytes(bytes)),
                        testing::Not(testing::ContainsRegex("VELLé|SKARROW")))
                << file;
            // Counts files, not places in them: one that has the word ten times still adds 1.
            speaking += text_of_bytes(bytes).find("OLé") != std::string_view::npos ? 1 : 0;
        }
        EXPECT_GT(speaking, 1) << "texts, beside the manifest's own list";

        GameLibrary library(folders, facts);
        const auto game = library.open_directory(cache);
        ASSERT_TRUE(game);
        // "#" becomes the series and <INVENTOR> becomes SMITH. <TEACHER> was left empty, so it
        // falls back to OLD MAN or DUDE by edition, and <RIVAL> stays as written because it is
        // none of these words.
        EXPECT_EQ(game->words().in("# of <INVENTOR>, <TEACHER>, <RIVAL>"),
                  id == std::string("tarsel") ? "OLé of SMITH, OLD MAN, <RIVAL>"
                                              : "OLé of SMITH, DUDE, <RIVAL>");
        const Lettering lettering = Lettering::of(*game);
        // The short sign and the word written out must give the same codes, or a text would depend
        // on how it was typed.
        EXPECT_EQ(lettering.encode("#MON"), lettering.encode("OLéMON"));
        // One code stands for the villains' whole name, so it must follow the changed word too.
        EXPECT_EQ(lettering.character(0x5E), "RAVEN");
    }
}

TEST(CartridgeWords, AndTextsAreTakenFromTheElderEditionButItsOwn) {
    EditionFacts facts;
    Record corrith = compose_cartridge("corrith").facts;
    // Copied before corrith is changed, so the two editions agree but for what is set below.
    Record belvan = corrith;
    // Neither entry may win over belvan's: the first is the usual word, the second is empty. The
    // results are OLé and RAVEN.
    corrith["words"] = {{"series", "VELLé"}, {"villains", ""}}; // as the empty form has it
    Record& texts = corrith["texts"].as_object();
    texts["menu_text.first"] = "VELLéMON\ndatabase"; // as it once was there
    // These two fare differently: THORNABEL gives way to HEDGELING, while NOBODY stays as
    // corrith's own.
    texts["first_species"] = "THORNABEL";
    texts["last_species"] = "NOBODY";
    // With belvan's text gone there is none to take over, so OLéMON below must come from putting
    // the new series into corrith's wording.
    belvan["texts"].as_object().erase("menu_text.first");
    belvan["words"] = {{"series", "OLé"}, {"villains", "RAVEN"}, {"nameless_rival", "FOE"}};
    // Both have to be known before corrith's layout is asked for, as part of it comes from belvan.
    ASSERT_TRUE(facts.add("belvan", belvan) && facts.add("corrith", corrith));
    const auto layout = Gen2Layout::for_id("corrith", facts);
    ASSERT_TRUE(layout.ok) << layout.detail;
    EXPECT_EQ(layout.profile->words.series, "OLé");
    EXPECT_EQ(layout.profile->words.villains, "RAVEN");
    // This word is not handed on: belvan's FOE stays with belvan.
    EXPECT_EQ(layout.profile->words.nameless_rival, "BELVAN");
    EXPECT_EQ(layout.profile->text("menu_text.first"), "OLéMON\ndatabase");
    EXPECT_EQ(layout.profile->text("first_species"), "HEDGELING");
    EXPECT_EQ(layout.profile->text("last_species"), "NOBODY");
}

/// A dump is as good as it was, whatever somebody calls its people.
TEST(CartridgeWords, RefuseNoDump) {
    EditionFacts facts;
    Record belvan = compose_cartridge("belvan").facts;
    // Four ways to be wrong: 18 characters where 8 are the limit, a number instead of a text, a
    // word that nobody asks for, and a name that is not accepted. The layout must hold all the
    // same, with the usual words in their place.
    belvan["words"] = {
        {"series", "LONGER THAN A LINE"}, {"lender", 7}, {"cook", "ADA"}, {"teacher", "ÉMILE"}};
    ASSERT_TRUE(facts.add("belvan", belvan));
    const auto layout = Gen2Layout::for_id("belvan", facts);
    ASSERT_TRUE(layout.ok) << layout.detail;
    EXPECT_EQ(layout.profile->words.in("# of <LENDER>, <TEACHER>"), "VELLé of DULVA, DUDE");
    // Other remarks may stand beside these, and the order is free.
    EXPECT_THAT(layout.remarks,
                testing::IsSupersetOf({testing::HasSubstr("left out: it must be a text of at "
                                                          "most 8 letters"),
                                       testing::HasSubstr("words.lender is 7"),
                                       testing::HasSubstr("words.teacher is"),
                                       testing::HasSubstr("nobody asks for words.cook")}));
}

/// Whose cartridge has other words learns of all that different checks miss, and of no others.
TEST(WrongFacts, AreNamedTogetherAndOnce) {
    // The texts and places are those to be spoilt, and also those that the report must name. The
    // last number is how many refusals are listed beside the first: quenloe has 3 texts and 2
    // places wrong, one of which is told in the message, leaving 4.
    struct Case {
        const char* id;
        std::vector<std::string> texts, places;
        std::size_t also_refused;
    };
    const Case cases[] = {
        {"quenloe",
         {"texts.first_trainer_class", "texts.last_move", "texts.menu_text.no_mon"},
         {"mystery_gift_text", "day_care_text"},
         4},
        {"tarsel", {"texts.last_floor", "texts.last_species", "texts.new_name"}, {"font"}, 3},
        {"thessol", {"texts.last_category", "texts.mystery_type"}, {"wild_headers"}, 2},
        {"tarsel", {}, {"base_stats"}, 0}, // pictures are reached by it, too
        {"tarsel", {"texts.first_species"}, {"good_rod"}, 1},
        {"tarsel", {"texts.vending_cancel"}, {}, 0}, // only takes a machine's drinks away
    };
    for (const Case& c : cases) {
        SCOPED_TRACE(c.id);
        ComposedCartridge cartridge = compose_cartridge(c.id);
        Value &texts = cartridge.facts["texts"], &layout = cartridge.facts["layout"];
        for (const std::string& text : c.texts) {
            // Cuts at the first dot alone, since the texts are kept under keys that have dots
            // themselves: "texts.menu_text.no_mon" gives "menu_text.no_mon".
            texts.as_object()[text.substr(text.find('.') + 1)] = "OTHER";
        }
        for (const std::string& place : c.places) {
            Value& number = layout.as_object()[place];
            // One more than the true number, written into the facts through the reference; the
            // dump stays as it was.
            number = as_int(number) + 1;
        }
        const TemporaryFolder home;
        const Folders folders = home.folders();
        EditionFacts facts;
        facts.add(c.id, cartridge.facts);
        const RomImport importers({gen1_importer(folders, facts), gen2_importer(folders, facts),
                                   gen3_importer(folders, facts)});
        const Record result =
            importers.import_rom(RomFile::from_bytes(cartridge.dump, c.id))->finish();
        const List& others = list_of(result, "also_refused");
        EXPECT_EQ(others.size(), c.also_refused);
        // Gathers whatever the result tells, from the first refusal to what is merely odd, so that
        // a fact may be named in any of these parts.
        std::string says = text_of(result, "message") + text_of(result, "detail");
        for (const char* key : {"also_refused", "odd"}) {
            for (const Value& line : list_of(result, key)) {
                says += as_text(line);
            }
        }
        std::vector<std::string> named;
        // The last character must be a letter or an underscore, so the full stop of a sentence is
        // not taken for a part of the path: "texts.last_move." yields "texts.last_move".
        const std::regex path("texts\\.[a-z_.]*[a-z_]");
        for (std::sregex_iterator found(says.begin(), says.end(), path), end; found != end;
             ++found) {
            named.push_back(found->str());
        }
        // Compares with repeats but without order: a text named twice fails, and so does one that
        // was not changed.
        EXPECT_THAT(named, testing::UnorderedElementsAreArray(c.texts));
        for (const std::string& place : c.places) {
            // Places are merely looked for, so they may be named more than once and together with
            // others.
            EXPECT_THAT(says, testing::HasSubstr("layout." + place));
        }
    }
}

/// A few facts that lie a byte off. `workbench moved-facts` tries all of them.
TEST(MovedFacts, AreRefusedOrRemarked) {
    using Outcome = MovedFacts::Outcome;
    // The outcome tells whether the moved fact stops the cartridge or just earns a remark; the
    // texts are pieces that the report must contain.
    struct Case {
        const char* fact;
        Outcome outcome;
        const char *says, *also = "";
    };
    const auto expect = [](const char* id, std::initializer_list<Case> cases) {
        // Made once for an edition and used for its whole list of cases.
        const MovedFacts facts(id);
        for (const Case& c : cases) {
            SCOPED_TRACE(std::string(id) + " " + c.fact);
            // The fact's path is relative to the layout, and dots lead further in, as in
            // "pic_anim.frame_pointers".
            const MovedFacts::Trial trial = facts.move(std::string("layout.") + c.fact);
            EXPECT_EQ(trial.outcome, c.outcome);
            EXPECT_THAT(trial.says, testing::HasSubstr(c.says));
            EXPECT_THAT(trial.says, testing::HasSubstr(c.also));
        }
    };
    // A check that rests on several facts cannot tell which is wrong. So moving one routine is
    // reported under the whole group of routines, not under its own name.
    expect("thessol", {{"map_groups", Outcome::REFUSED, "map group 0\nThe facts that it went by"},
                       {"icon_template", Outcome::REFUSED, "went by: layout.icon_template"},
                       {"tileset_anims.routines.General", Outcome::REFUSED,
                        "none of layout.tileset_anims.routines"}});
    // The pictures of trainers are found by a bank and an address together, so both are named when
    // the address moves. The later cases are let through, and the remark tells what no longer
    // makes sense in the data read.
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
    // Names of species are checked against a text, so that text is named beside the moved place.
    // In the remarked cases the values read betray the move, such as colours of more than 15 bits.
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
