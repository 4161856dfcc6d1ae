/*
 * Stages the known situations in two editions. One test checks that each shows something, or
 * leaves the note listed for it, and that the save files stay as they were. Another stages
 * situations on top of each other, and the last compares the program's map with the same map put
 * together by a mod. The tests that go through the whole list begin the game anew for each
 * situation, so none starts from what the one before left behind.
 */
#include "staged_edition.h"

#include "game/core/files/files.h"
#include "game/save/new_game.h"
#include "game/save/save_store.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/rules/encounters/fishing.h"
#include "game/world/script/script_result.h"
#include "staging/situation.h"
#include "staging/staged_game.h"

namespace tavrel {
namespace {

/// What a cartridge of our country cannot show, with the note that tells so.
struct Lacking {
    // The note has to match the game's last note word for word. An empty one means that no note is
    // left, and then nothing need be seen either.
    std::string_view edition, situation, note;
};
constexpr Lacking LACKING[] = {
    {"quenloe", "surfing", "Surfing minigame unavailable: no beach on this cartridge"},
    {"quenloe", "ss_caledra_leaves", ""},
    {"quenloe", "zumbrel", ""},
    {"quenloe", "vending", "No such counter on this cartridge"},
    {"quenloe", "prizes", "No such counter on this cartridge"},
    {"quenloe", "drive_slot_machine", ""}, // none is open
    {"ostrin", "item_evolution_use", "Evolution preview: this cache has no stone evolution"},
    {"ostrin", "zumbrel", ""}, // it walks along already
    {"ostrin", "vellgear", "The start menu is not offering vellgear"},
    {"ostrin", "phone_call_use", "The cartridge has no gear"},
    {"ostrin", "mailbox", "Nobody writes letters on this cartridge"},
    {"ostrin", "glyvane_printer", "Glyvane printer unavailable: no Glyvane caught"},
    {"ostrin", "card_flip", "Card flip unavailable: card_flip_art_unavailable"},
    {"ostrin", "glyvane_puzzle", "Glyvane puzzle unavailable: glyvane_puzzle_art_unavailable"},
    {"ostrin", "magnet_train", ""},
    {"ostrin", "day_care", ""},
    {"ostrin", "point_prizes", "No such counter on this cartridge"},
    {"ostrin", "nutrelle_choice", "No such counter on this cartridge"},
    {"ostrin", "registered_item", "SELECT registers nothing on this cartridge"},
    {"ostrin", "drive_slot_machine", ""},
};

/// Whether anything but the map is seen or under way.
bool shows_something(StagedGame& game) {
    WorldStage& stage = game.stage();
    return !open_screens(stage).empty() || stage.text_box.visible || stage.windows.creature ||
           stage.effects.sprites_active() || stage.script_fade.running() ||
           stage.fight.transition || script_busy(stage.world) ||
           stage.world.encounters.fishing->is_busy() || !game.last_note().empty();
}

bool is_plain(const Picture& picture) {
    // A picture without pixels counts as plain as well: all_of is true for nothing, and front is
    // then never called.
    return std::ranges::all_of(picture.pixels,
                               [&](Pixel pixel) { return pixel == picture.pixels.front(); });
}

// Maps each path to its contents, so comparing two of these maps finds files that were added,
// removed or changed. A file that cannot be read counts as empty, and empty folders go unnoticed.
std::map<std::string, std::string> files_below(const std::filesystem::path& folder) {
    std::map<std::string, std::string> files;
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
        if (entry.is_regular_file()) {
            files[entry.path().string()] = read_text_file(entry.path()).value_or("");
        }
    }
    return files;
}

/// Draws the program's picture, the same in pieces, or the ground alone.
constexpr std::string_view VIEW = R"(
return {register = function(self, host)
    host:register_world_renderer("pieces", function()
        local function nothing() end
        local view = {set_world = nothing, set_time_of_day = nothing, refresh = nothing,
                      refresh_animation = nothing}
        function view:set_draw_list(rows) self.rows = rows end
        function view:show(what) self.what = what end
        function view:draw(canvas)
            if self.what == "whole" then return canvas:built_in(0, 0) end
            canvas:ground(0, 0)
            for position = 1, self.what == "pieces" and #self.rows or 0 do
                canvas:row(0, 0, position)
            end
        end
        return view
    end)
    host:select_view("pieces")
end})";

class Situations : public StagedEdition {};

TEST_P(Situations, AreDrawnAndLeaveSavesAlone) {
    StagedGame game(data, library, silence);
    TestServices& services = game.journey.services;
    const std::filesystem::path slots = services.folders.user / "save_slots";
    auto save = create_development_save(*data, 0, *services.options.rules);
    // A save must lie there first, or the comparisons below would have no contents to watch over.
    ASSERT_TRUE(save && Gen2SaveStore(slots, services.clock, services.log).save(*save, *data));
    const auto saved = files_below(slots);

    for (const Situation& situation : situations()) {
        SCOPED_TRACE(situation.name);
        ASSERT_TRUE(game.begin());
        ASSERT_TRUE(game.show(situation.name));
        game.frames(situation.frames);
        // The same situation may be lacking in one edition and fine in the other, so both columns
        // have to match.
        const auto* const lacking = std::ranges::find_if(LACKING, [&](const Lacking& row) {
            return row.edition == GetParam() && row.situation == situation.name;
        });
        if (lacking != std::end(LACKING)) {
            EXPECT_EQ(game.last_note(), lacking->note);
        } else {
            EXPECT_TRUE(shows_something(game));
        }
        // Asked of lacking situations too: whatever is left on the screen has at least two
        // colours.
        EXPECT_FALSE(is_plain(flatten(game.journey.screen().frame({160, 144}))));
        // Compared after each situation and not once at the end, so the trace names the one that
        // wrote.
        EXPECT_EQ(files_below(slots), saved);
    }
}

/// Staged once more, a situation goes on where it was.
TEST_P(Situations, GoOneStepFurther) {
    StagedGame game(data, library, silence);
    ASSERT_TRUE(game.begin());
    constexpr int READING = 120;
    // There is no begin inside the loop, because each staging goes on from the one before. Up to
    // six are allowed, with 120 frames after each for texts to pass, and the loop ends as soon as
    // the player surfs.
    for (int step = 0; step < 6 && game.world().player.mode != MovementMode::SURF; ++step) {
        ASSERT_TRUE(game.show("surf_use"));
        game.frames(READING);
    }
    EXPECT_EQ(game.world().player.mode, MovementMode::SURF);

    // Starts over, so that the surfing above does not carry into the next check.
    ASSERT_TRUE(game.begin());
    game.show("save_saved");
    EXPECT_TRUE(game.save().world) << "the game was saved into what it plays with";
    // An unknown name is answered with false.
    EXPECT_FALSE(game.show("nothing_of_the_kind"));
}

/// Whatever happens on the map, and however much of it the window shows.
TEST_P(Situations, AreDrawnTheSameByAModThatPutsThemTogether) {
    StagedGame game(data, library, silence);
    TestServices& services = game.journey.services;
    const std::filesystem::path mod = services.folders.user / "mods/pieces";
    make_folder(mod);
    write_file(mod / "mod.json", std::string_view(R"({"id": "pieces", "version": "1.0.0", )"
                                                  R"("api_version": 60, "entry": "main.lua"})"));
    write_file(mod / "main.lua", VIEW);
    services.options.screen_fill = true;

    // Tells the mod's view how to draw and returns the map's layer. "whole" takes the built-in
    // picture, "pieces" lays the ground and then each row of the draw list, and any other word,
    // such as "ground", stops after the ground.
    const auto drawn = [&](const char* what) {
        if (const auto& view = game.stage().mod_view.renderer) { // else another was chosen
            view->tell("show", {what});
        }
        // Set by hand, because drawing the map clears it. If it is still set afterwards, the map
        // was not drawn, and an empty picture stands in, which equals itself in the comparisons
        // below.
        game.stage().redraw = true;
        game.journey.screen().frame({200, 180});
        const bool seen = !game.stage().redraw; // else a page covers the map
        return seen ? game.stage().picture.layers.at(0).picture : share(Picture());
    };
    int peopled = 0;
    for (const Situation& situation : situations()) {
        SCOPED_TRACE(situation.name);
        // Switches between 0 and -1: at 0 the comparison is true and gives -1, at -1 it is false
        // and gives 0.
        services.options.zoom_step = -(services.options.zoom_step == 0); // every other from afar
        ASSERT_TRUE(game.begin());
        ASSERT_TRUE(game.show(situation.name));
        // The counts add up, so the pictures are taken 2, 14 and 54 frames after staging.
        for (const int frames : {2, 12, 40}) {
            game.frames(frames);
            const SharedPicture whole = drawn("whole");
            // No frame is played between the drawings, so they show the same moment.
            EXPECT_TRUE(*drawn("pieces") == *whole) << "after " << frames;
            // Adds one where the rows changed something on the bare ground. A covered map adds
            // nothing.
            peopled += *drawn("ground") != *whole;
        }
    }
    // Without this, the pictures could all agree because there was nothing but ground to draw.
    EXPECT_GT(peopled, 100);
}

// The names are what GetParam returns, so they must be spelled as in the first column of LACKING.
INSTANTIATE_TEST_SUITE_P(Editions, Situations, testing::Values("ostrin", "quenloe"));

} // namespace
} // namespace tavrel
