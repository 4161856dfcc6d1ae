/*
 * Checks that the texts of menus, services, special runs and battles were found at the right
 * places. Each check reads the texts with the same functions that serve the import, refuses what
 * did not decode, and then compares a few of them with the wording that the layout expects. A text
 * that merely decodes could still be a different one, which is why the wording is compared too.
 * The services share check_service; special runs follow the same two steps for each run.
 */
#include <functional>
#include <utility>

#include "game/core/text.h"
#include "game/gen2/importer/import_steps.h"
#include "game/gen2/importer/layout_checks.h"
#include "game/gen2/importer/texts/text_reader.h"
#include "game/gen2/layout/texts/text_runs.h"

namespace tavrel::Gen2Import {

using namespace Gen2Layout;

namespace {

/// A text by which a service is known.
struct KnownText {
    // The key of the text in the record that was read; the next field is the key of its expected
    // wording in the layout.
    const char* name;
    const char* fact;
    const char* what; ///< as in 'The mart's welcome text is "...", not the shop's own.'
    // Fills the end of the message, before the word "own".
    const char* owner;
    bool anywhere = false; ///< the words stand somewhere in the text
};

// First demands that every text decoded, then that the known one has the expected wording. A
// caller without place_of gets the same checks.
Result check_service(const LayoutProfile& layout, const Value& read, const char* whose,
                     const KnownText& known,
                     const std::function<int(std::string_view name)>& place_of = {}) {
    const Record& texts = as_record(read);
    Result result = check_all_read(texts, whose, place_of);
    if (!result.ok) {
        return result;
    }
    if (place_of) {
        // The check above has asked for the place of each text in turn, so the last one asked for
        // need not be the known text. Asking again makes the known text's place the latest one
        // read before a refusal; the returned offset itself is not needed.
        place_of(known.name);
    }
    const std::string text = text_of(texts, known.name);
    const ExpectedText expected = layout.text(known.fact);
    if (known.anywhere ? expected.stands_in(text) : expected.opens(text)) {
        return {};
    }
    return Result::refusal(
        format_text("%s is \"%s\", not %s own.", known.what, text.c_str(), known.owner));
}

/// The text by which a special run is known.
struct FirstBox {
    // The run is a key of the record from read_special_text, the name a key inside that run.
    std::string_view run, name;
};

// The expected wording is looked up by the run alone, as "special_text.trade" for trade, and is
// compared with the text named here. A run without an entry is only checked for texts that did not
// decode.
constexpr FirstBox SPECIAL_TEXT_FIRST_BOX[] = {
    {"flundrel", "measure"},
    {"lucky_number", "match_party"},
    {"photo_studio", "which_mon"},
    {"bank_of_mom", "leaving_1"},
    {"vell_seer", "see_all"},
    {"farelle_prize", "ask_which_prize"},
    {"mystery_gift", "canceled"},
    {"bug_contest", "first"},
    {"trade", "take_good_care"},
    {"npc_trade", "cable"},
    {"npc_trade_newbie", "complete_4"},
};

} // namespace

Result verify_menu_text(const RomFile& rom, const LayoutProfile& layout) {
    // read_menu_text returns an empty record in the same case, so the pack texts are passed over
    // here as well.
    if (layout.menu_text.descriptions < 0) {
        return {}; // nothing to check
    }
    const std::vector<std::string> descriptions = read_menu_descriptions(rom, layout);
    // The reader returns all strings or none, so a failure shows as 0. The test also guards
    // front() and back() below, which need a list that is not empty.
    if (descriptions.size() != MENU_DESCRIPTION_COUNT) {
        return Result::refusal(format_text("The start menu descriptions read %zu of %d strings.",
                                           descriptions.size(), MENU_DESCRIPTION_COUNT));
    }
    // The strings lie one behind another and are found by their terminators, so the right first
    // and last string show that the walk kept in step. Both are compared in full, not only by
    // their opening.
    for (const auto& [which, read] :
         {std::pair("first", descriptions.front()), {"last", descriptions.back()}}) {
        const ExpectedText expected = layout.text(std::string("menu_text.") + which);
        if (read != expected) {
            return Result::refusal(
                format_text("The %s start menu description is \"%s\", not \"%s\".", which,
                            read.c_str(), expected.c_str()));
        }
    }
    for (const PackText& text : pack_texts()) {
        const int offset = layout.menu_text.*text.offset;
        // The import passes over a pack text without an offset in the same way.
        if (offset < 0) {
            continue;
        }
        // The whole window must fit, even if the text itself is shorter, because read_text_at
        // takes a view of that many bytes.
        if (!rom.in_bounds(offset, PACK_TEXT_MAX_BYTES)) {
            return Result::refusal(format_text("Pack text %s is outside the cartridge.", text.key));
        }
        if (rom.u8(offset) != TEXT_MACRO_START) {
            return Result::refusal(
                format_text("Pack text %s does not open with the text macro.", text.key));
        }
        const auto read = read_text_at(rom, offset, PACK_TEXT_MAX_BYTES);
        if (!read) {
            return Result::refusal(format_text("Pack text %s did not decode.", text.key));
        }
        if (!layout.text(std::string("menu_text.") + text.key).opens(*read)) {
            return Result::refusal(
                format_text("Pack text %s reads \"%s\".", text.key, read->c_str()));
        }
    }
    return {};
}

Result verify_mart_text(const RomFile& rom, const LayoutProfile& layout) {
    return check_service(layout, read_mart_text(rom, layout), "The mart's",
                         {"welcome", "mart_text.welcome", "The mart's welcome text", "the shop's"});
}

Result verify_name_rater_text(const RomFile& rom, const LayoutProfile& layout) {
    return check_service(layout, read_name_rater_text(rom, layout), "The Name Rater's",
                         {"hello", "name_rater_text.hello", "The Name Rater's hello text", "his"});
}

Result verify_move_deleter_text(const RomFile& rom, const LayoutProfile& layout) {
    // The last value lets the expected words stand anywhere in the text, not only at its start.
    return check_service(
        layout, read_move_deleter_text(rom, layout), "The move deleter's",
        {"intro", "move_deleter_text.intro", "The move deleter's intro", "his", true});
}

Result verify_day_care_text(const RomFile& rom, const LayoutProfile& layout) {
    return check_service(
        layout, read_day_care_text(rom, layout), "The Day-Care's",
        {"man_intro", "day_care_text.man_intro", "The Day-Care man's intro", "his"},
        [&](std::string_view name) { return day_care_text_offset(layout, name); });
}

Result verify_special_text(const RomFile& rom, const LayoutProfile& layout) {
    const Value runs = read_special_text(rom, layout);
    // A run that the layout lacks is not in the record and is therefore not checked.
    for (const auto& [run, texts] : as_record(runs)) {
        const std::string name(run);
        const auto place_of = [&](std::string_view text) {
            return special_text_offset(layout, name, text);
        };
        Result result = check_all_read(as_record(texts), "The " + name + " run's", place_of);
        if (!result.ok) {
            return result;
        }
        const auto* known =
            std::ranges::find(SPECIAL_TEXT_FIRST_BOX, std::string_view(name), &FirstBox::run);
        if (known == std::end(SPECIAL_TEXT_FIRST_BOX)) {
            continue;
        }
        // Called for its effect alone, as in check_service: the run's known text becomes the last
        // place asked for.
        place_of(known->name);
        const std::string text = text_of(as_record(texts), known->name);
        if (!layout.text("special_text." + name).opens(text)) {
            return Result::refusal(format_text("The %s run opens on \"%s\", not its own box.",
                                               name.c_str(), text.c_str()));
        }
    }
    return {};
}

Result verify_battle_text(const RomFile& rom, const LayoutProfile& layout) {
    const Value read = read_battle_text(rom, layout);
    const Record& texts = as_record(read);
    // An empty record stands for each way the walk can fail: no start, a text that does not
    // decode, a missing end byte, or a stop at another place than the section's end.
    if (texts.empty()) {
        return Result::refusal("The battle texts did not walk onto their section's end.");
    }
    constexpr const char* KNOWN = "CriticalHitText";
    // A walk can end at the right place and still give texts the wrong labels if the order
    // differs. One text compared in full under its label tests for that.
    if (text_of(texts, KNOWN) != layout.text("battle_text.CriticalHitText")) {
        return Result::refusal("The battle texts are not the ones the order names.");
    }
    return {};
}

} // namespace tavrel::Gen2Import
