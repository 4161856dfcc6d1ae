/*
 * Runs the weekly lucky number draw, the password quiz and a few requests of the radio. A draw is
 * staged on the run, and readers look at the staged number before the saved one, so a script can
 * draw, print and compare within one run. The questions only put up a menu; their answers arrive
 * later in a callback, which writes run.value.
 */
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/records/menu_box.h"
#include "game/gen2/layout/texts/text_runs.h"
#include "game/world/rules/farelles_password.h"
#include "game/world/rules/lucky_number.h"
#include "game/world/script/command_table.h"
#include "game/world/script/script_run.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/steps.h"
#include "game/world/state/world_state.h"

/// The radio tower: the number of the week and the word of the day.
namespace tavrel {

namespace {

using Run = ScriptRun;

// Prefers a number drawn by this script to the saved one. Reading the saved value directly would
// print or compare last week's number right after a new draw.
int lucky_id_number(const Run& run) {
    return run.staged.lucky_id_number.value_or(run.state.values().lucky_id_number);
}

void begin_lucky_week(Run& run, int) {
    const ScriptClock clock = run.request->clock.value_or(ScriptClock{});
    // The days left and the cleared flag are staged before the early return below, so a repeated
    // call renews both even though the number stays.
    run.staged.lucky_number_days_left = lucky_number_days(clock.day);
    run.staged.engine_flags.set(engine_flag(ENGINE_LUCKY_NUMBER_SHOW, run.quenloe), false);
    if (run.staged.lucky_id_number) {
        return; // the first draw of a script holds
    }
    // An empty result leaves the saved number in force. Number and day are staged together, so the
    // day belongs to the number it was drawn with.
    if (const auto drawn = draw_lucky_number(run.state, clock.cur_day.value_or(0), run.random())) {
        run.staged.lucky_id_number = drawn->number;
        run.staged.lucky_number_day = drawn->day;
    }
}

void find_lucky_winner(Run& run, int special) {
    const PartySummary* party = run.party({{"special", special}});
    if (!party) {
        return;
    }
    // The comparison uses the same number that special 85 prints, staged or saved.
    const LuckyWinner winner = lucky_number_match(lucky_id_number(run), *party);
    run.value = winner.prize;
    // No prize means no name and no text; the script sees only the 0.
    if (winner.prize == 0) {
        return;
    }
    // The species and the name buffer are filled before the text is said. The text then depends on
    // whether the winner is in storage or in the party.
    run.party_species = winner.species;
    run.set_text_buffer(Gen2Layout::STRING_BUFFER_1,
                        run.data.creatures().species(winner.species).name, "lucky_number_winner");
    run.say_special("lucky_number", winner.in_storage ? "match_pc" : "match_party", special);
}

void ask_password(Run& run, int) {
    FarellesPassword quiz = farelles_password(run.data, run.state.values().farelles_password);
    // Each word takes two rows of the box: three words give a bottom of 7. A width of 10 gives a
    // right edge of 12.
    const int count = static_cast<int>(quiz.words.size());
    run.offer(
        {.command = "farelles_password",
         .options = {quiz.words.begin(), quiz.words.end()},
         .header = {.flags = Gen2MenuBox::STATICMENU_CURSOR | Gen2MenuBox::STATICMENU_DISABLE_B,
                    .left = 0,
                    .top = 0,
                    .right = quiz.width + 2,
                    .bottom = 2 * count + 1},
         .text = run.standing_text},
        [meant = static_cast<int>(quiz.meant)](Run& r, int row) { r.value = row == meant; },
        Run::Cancel::REFUSED);
}

void ask_to_remember(Run& run, int) {
    run.ask(
        {.command = "yesorno",
         .text = run.standing_text,
         .header = pending::MenuHeader{.left = 14, .top = 7, .right = 19, .bottom = 11}},
        [](Run& r, int row) {
            // Row 0 becomes 1 and any other row 0, the reverse of the row number. One frame passes
            // before the script goes on.
            r.value = row == 0;
            r.wait_frames(1);
        },
        Run::Cancel::COUNTS);
}

// Numbers 82 to 85 share the lucky number: 84 starts the week, 83 asks whether it is over, 85
// prints the number and 82 looks for a winner.
constexpr SpecialRow RADIO_SPECIALS[] = {
    {40, [](Run& run, int special) { run.ask_game(requests::MapRadio{run.value}, special); }},
    {82, find_lucky_winner},
    {83,
     [](Run& run, int) {
         // Answers 1 when no days are left. A count staged by 84 in the same script goes before
         // the saved one.
         run.value = run.staged.lucky_number_days_left.value_or(
                         run.state.values().lucky_number_days_left) == 0;
     }},
    {84, begin_lucky_week},
    {85,
     [](Run& run, int) {
         // Pads with zeros to five digits, so 123 is printed as 00123.
         run.set_text_buffer(Gen2Layout::STRING_BUFFER_3, format_text("%05d", lucky_id_number(run)),
                             "lucky_number");
     }},
    {146, ask_password},
    {147,
     [](Run& run, int special) {
         if (run.keep_changes()) { // prizes are paid with the points that are there
             run.ask_game(requests::FarellePrize{}, special);
         }
     }},
    {163, ask_to_remember},
};

} // namespace

std::span<const SpecialRow> script_table::radio_specials() {
    return RADIO_SPECIALS;
}

} // namespace tavrel
