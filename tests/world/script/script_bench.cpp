/*
 * Plays assembled scripts against a runner and writes down what a player would notice. The
 * cartridge is built on the first call that needs its data, so a test sets it up beforehand.
 * play() makes a fresh runner, then alternates between collecting events and answering whatever
 * the runner waits for, until the script ends, fails or has been answered 1000 times. The world
 * state outlives a run, while events, requests and the result are replaced by the next one.
 */
#include "tests/world/script/script_bench.h"

#include <gtest/gtest.h>

#include "game/core/text.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/render/menu/world_menu.h"
#include "game/world/catalogue/catalog.h"

namespace tavrel {

namespace {

/// One line, whatever breaks it on the handheld.
std::string in_one_line(std::string_view text) {
    return fill_markers(
        Gen2TextStream::strip_sounds(text),
        {{"\n", " "}, {Gen2TextStream::SCROLL_BREAK, " "}, {Gen2TextStream::PAGE_BREAK, " "}});
}

/// A list has room in its box, and a cursor.
void expect_usable(const pending::Menu& asked) {
    const Gen2WorldMenu menu = Gen2WorldMenu::from_input(to_record(Pending(asked)));
    if (menu.kind == Gen2WorldMenu::Kind::LIST) {
        // The box shows no more rows than there are options. With 2 options in a menu of 4 rows,
        // item 1 is the last that must lie above the bottom edge.
        const int rows = std::min<int>(menu.rows, std::ssize(menu.options));
        EXPECT_LT(menu.box().item_position(rows - 1).y, menu.box_bottom);
        EXPECT_TRUE(menu.box().has_flag(Gen2MenuBox::STATICMENU_CURSOR));
    }
}

} // namespace

ScriptBench::ScriptBench(std::string_view scripts, std::string_view edition)
    : cartridge(edition), scripts_(scripts) {
    request.kind = ScriptKind::OBJECT;
    request.map = {24, 4};
    request.bank = BANK;
    request.player_name = "ANNA";
}

void ScriptBench::add_words(std::string_view run, std::initializer_list<std::string_view> names) {
    // A later call for the same run adds to its words; only the first makes the object.
    Record& words = special_text_[run].is_object() ? special_text_[run].as_object()
                                                   : special_text_[run].emplace_object();
    for (const std::string_view name : names) {
        words[name] = name;
    }
}

const GameData& ScriptBench::data() {
    // Changes to the cartridge after this point are not seen until add_script() builds it again.
    if (!game_) {
        addresses_ = add_scripts(cartridge, scripts_);
        cartridge.manifest("special_text", special_text_);
        game_.emplace(cartridge.build(world_catalogs()));
    }
    return **game_;
}

Gen2ContentOverlay& ScriptBench::content() {
    data();
    return game_->content();
}

void ScriptBench::add_script(int bank, int address, Bytes bytes) {
    // The plain-line scripts have to be in the builder first. Were game_ filled without them,
    // data() would take it as ready and address() would know no names.
    data();
    cartridge.script(bank, address, std::move(bytes));
    game_.emplace(cartridge.build(world_catalogs()));
}

int ScriptBench::address(std::string_view name) {
    data();
    const auto found = addresses_.find(name);
    EXPECT_NE(found, addresses_.end()) << name;
    return found == addresses_.end() ? 0 : found->second;
}

std::vector<std::string> ScriptBench::play(std::string_view script) {
    request.script = address(script);
    return play();
}

std::vector<std::string> ScriptBench::play() {
    Gen2WorldScriptRunner runner(data(), state, request, {}, random);
    std::vector<std::string> seen;
    events.clear();
    asked.clear();
    result = runner.advance();
    for (int steps = 0; steps < 1000; ++steps) {
        // Each result carries only what is new, so the pieces are strung together here before an
        // answer replaces the result.
        events.insert(events.end(), result.events.begin(), result.events.end());
        if (result.status != ScriptResult::Status::WAITING) {
            break;
        }
        result = answer(runner, *result.pending, seen);
    }
    if (!result.ok()) {
        seen.push_back("failed: " + result.reason);
    }
    return seen;
}

ScriptResult ScriptBench::answer(Gen2WorldScriptRunner& runner, const Pending& pending,
                                 std::vector<std::string>& seen) {
    if (const auto* text = std::get_if<pending::Text>(&pending)) {
        seen.push_back(in_one_line(text->text));
        return runner.advance(true);
    }
    if (const auto* button = std::get_if<pending::Button>(&pending)) {
        seen.push_back("(" + button->command + ")");
        return runner.advance(true);
    }
    if (const auto* wait = std::get_if<pending::Wait>(&pending)) {
        if (wait->what == pending::Wait::For::ARRIVAL) {
            return runner.complete_wait(); // in no time
        }
        seen.push_back(wait->what == pending::Wait::For::FRAMES
                           ? format_text("(%d frames)", wait->frames)
                           : format_text("(object %d moves)", wait->object_index));
        return runner.complete_wait();
    }
    if (const auto* request = std::get_if<RuntimeRequest>(&pending)) {
        const std::string kind(request->kind());
        // Sounds share one request kind, so the entry names the sound itself, as in "[cry]"; other
        // requests show their kind, as in "[mirelk_requested]".
        const auto* audio = request->as<requests::Audio>();
        seen.push_back("[" + (audio ? text_of(request->values_record(), "kind") : kind) + "]");
        asked.push_back(*request);
        const auto given = answers.find(kind);
        return runner.complete_runtime_request(
            given == answers.end() ? form_of(*request).usual(*request) : given->second);
    }
    // Only questions and menus get this far, so texts and waits use up no choice. With choices {1}
    // the first question gets row 1 and later ones row 0.
    const int row = choices.empty() ? 0 : choices.front();
    if (!choices.empty()) {
        choices.pop_front();
    }
    const auto* menu = std::get_if<pending::Menu>(&pending);
    if (menu) {
        expect_usable(*menu);
    }
    seen.push_back("? " + (menu ? join_texts(menu->options, "/")
                                : join_texts(std::get<pending::Choice>(pending).choices, "/")));
    return row == NO ? runner.cancel_input() : runner.advance(true, row);
}

SharedPartySummary party_of(std::initializer_list<int> species) {
    PartySummary party;
    for (const int number : species) {
        party.members.push_back({.species = number, .name = "M" + std::to_string(number)});
    }
    return std::make_shared<const PartySummary>(std::move(party));
}

} // namespace tavrel
