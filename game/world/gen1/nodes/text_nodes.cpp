/*
 * Resolves the nodes that make somebody speak: plain texts, texts of the map, badge guards and the
 * rating. A text of the map may turn out to be a trainer, a facility, a script of its own or mere
 * words, and is tried in that order. Texts work together with the sound and link nodes through
 * to.run: unread puts off the button while a sound follows, and cable_club sends the player into
 * the link room.
 */
#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/world/gen1/cable_club.h"
#include "game/world/gen1/facilities.h"
#include "game/world/gen1/node_table.h"
#include "game/world/gen1/sounds.h"
#include "game/world/gen1/talk.h"
#include "game/world/gen1/trainers.h"
#include "game/world/rules/index_rating.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

/// Words stay while something is heard, unless they wait for a button by themselves. The first text
/// after a script has opened the link leads into the room.
bool add_text(Resolution& to, const ScriptNode& node) {
    const std::string text = node.get(Node::TEXT);
    // A text that has been told already is skipped once. Clearing the note lets the same words be
    // said the next time they come.
    if (!text.empty() && text == to.run.told) {
        to.run.told.clear();
        return true;
    }
    // Read and reset in one go, so that the texts after this one do not open the room again. The
    // text that does open it waits for no button.
    const int link_state = std::exchange(to.run.cable_club, 0);
    const bool press = node.get(Node::PRESS) && link_state == 0;
    // The button is taken from the text and left to the SOUND handler, which queues it when no
    // more sound follows.
    to.run.unread = press && !node.get(Node::PROMPTS) && sound_follows(to);
    to.steps.push_back(text_step(to, text, press && !to.run.unread));
    if (link_state != 0) {
        add(to.steps, link_room_steps(link_state));
    }
    return true;
}

/// Whoever says a text counts as the one who is talked to.
bool add_map_text(Resolution& to, int id) {
    // Text numbers start at 1 and objects at 0: text 3 belongs to object 2.
    const int object = id - 1;
    talk_to(to.run, object);
    to.steps.push_back(step::TalkedTo{object});
    const Record& text = map_text(to, id, to.run.text_table);
    // The first kind that yields steps wins, and the later ones are not tried.
    if (Steps trainer = trainer_steps(to, text, object); !trainer.empty()) {
        add(to.steps, std::move(trainer));
        return true;
    }
    if (Steps facility = facility_steps(to, text, id); !facility.empty()) {
        add(to.steps, std::move(facility));
        if (changes_belongings(small_int_of(text, "command"))) {
            follow_later(to);
        }
        return true;
    }
    // The nodes of the text's own script are resolved in place of words.
    if (const List& script = list_of(text, "script"); !script.empty()) {
        return lead_into(to, nodes_of(to, script));
    }
    const std::string words = text_of(text, "text");
    if (!words.empty()) {
        to.steps.push_back(text_step(to, words));
    }
    // With neither steps nor words the node reports false, although the TalkedTo step is already
    // queued.
    return !words.empty();
}

/// A guard for each row of the way lets only those pass who have his badge.
bool add_badge_guard(Resolution& to, const ScriptNode& node) {
    const Cell here = to.world.player.cell;
    for (const Value& value : node.get(Node::ROWS)) {
        const Record& row = as_record(value);
        // Rows for other heights are passed over; the first one at the player's height settles the
        // matter.
        if (Node::read(row, Node::Y) != here.y) {
            continue;
        }
        // From PAST_X onwards on the row PAST_Y the player is beyond the guard and needs no badge.
        const bool past = here.y == node.get(Node::PAST_Y) && here.x >= node.get(Node::PAST_X);
        if (past || to.state().is_event_flag_active(Node::read(row, Node::FLAG))) {
            return true;
        }
        // The name must be in place before the guard's text is built, since the text may use it.
        to.run.named = Node::read(row, Node::BADGE_NAME);
        keep_names(to);
        return add_map_text(to, Node::read(row, Node::TEXT_ID));
    }
    return true;
}

/// The professor counts, says what he thinks, and a jingle says it again.
bool add_rating(Resolution& to) {
    const IndexRating rating = rate_index(to.data(), to.state());
    if (rating.pages.empty()) {
        return false;
    }
    for (std::size_t page = 0; page < rating.pages.size(); ++page) {
        // Of three pages the first two wait for a press. The last does not, so the jingle starts
        // under it, and the button at the end waits in its stead.
        to.steps.push_back(
            step::Text{with_names(to, rating.pages[page]), page + 1 < rating.pages.size()});
    }
    const auto jingle = Gen1Sfx::rating_effect(rating.caught);
    // The order counts: silence first, then the jingle, then the music of the map, and the button
    // last.
    to.steps.push_back(sounds::effect(sounds::STOP_ALL));
    to.steps.push_back(sounds::music(jingle.bank, jingle.id));
    to.steps.push_back(sounds::map_music());
    to.steps.push_back(step::Button{});
    return true;
}

constexpr NodeRow TEXT_NODES[] = {
    {NodeOp::TEXT, add_text},
    {NodeOp::MAP_TEXT,
     [](Resolution& to, const ScriptNode& node) {
         return add_map_text(to, node.has(Node::TEXT_ID) ? node.get(Node::TEXT_ID)
                                                         : scratch_at(to, node.get(Node::FROM),
                                                                      node.get(Node::OFFSET)));
     }},
    {NodeOp::TEXT_TABLE,
     [](Resolution& to, const ScriptNode& node) {
         // Noted at once for the map texts that follow in this script, and queued as a step as
         // well.
         to.run.text_table = node.get(Node::TABLE);
         to.steps.push_back(step::TextTable{to.run.text_table});
         return true;
     }},
    {NodeOp::BADGE_GUARDS, add_badge_guard},
    {NodeOp::DEX_RATING, [](Resolution& to, const ScriptNode&) { return add_rating(to); }},
};

} // namespace

std::span<const NodeRow> node_table::texts() {
    return TEXT_NODES;
}

} // namespace tavrel
