/*
 * Resolves the script nodes that open a screen of their own, such as pictures, slot machine,
 * surfing game, printer, map and diploma, and those that play sounds. Most screens are queued as
 * an Ask step that carries a request; where the answer matters, a callback turns it into further
 * steps, so coins and high scores change after the screen has answered. Sound nodes also finish
 * what a text node began: a text left unread while something is heard gets its button here.
 */
#include <algorithm>

#include "game/gen1/layout/script/memory.h"
#include "game/world/gen1/node_table.h"
#include "game/world/gen1/sites.h"
#include "game/world/gen1/sounds.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

/// The best ride of the surfing game, kept in two bytes.
constexpr const char *HI_SCORE_LOW = "surf_hi_score_low", *HI_SCORE_HIGH = "surf_hi_score_high";

// The high byte goes above the low one: 1 and 44 give 256 + 44 = 300.
int hi_score(const Gen1World& gen1) {
    const Gen1Bytes& bytes = gen1.state().values().gen1_bytes;
    return bytes.of(HI_SCORE_HIGH) << 8 | bytes.of(HI_SCORE_LOW);
}

/// The last text waits for nobody, so that it still stands there when an arrow asks under it.
void leave_text_standing(Steps& steps) {
    leave_unread(steps);
    // The search runs from the end, so rend() means that nothing has been said and must not be
    // dereferenced. If the last thing said is no text, it stays as it is.
    const auto last = last_said(steps);
    if (const step::Text* text = last == steps.rend() ? nullptr : last->as<step::Text>()) {
        *last = step::Text{text->text, false, text->at_once};
    }
}

bool show_creature(Resolution& to, const ScriptNode& node) {
    leave_text_standing(to.steps);
    const events::MirelkPicture picture{node.get(Node::SPECIES), node.get(Node::SPECIAL)};
    // The picture hangs on the button, and the closing event is queued behind it, so that the
    // picture goes after the press.
    to.steps.push_back(step::Button{.shown = {picture}});
    to.steps.push_back(step::Event{events::MirelkPictureClosed{}});
    return true;
}

bool play_slots(Resolution& to, const ScriptNode& node) {
    const WorldValues& values = to.state().values();
    const int lucky = values.gen1_bytes.of("lucky_slot_index");
    // The coins are changed by the answer alone. An answer without coins adds no step and leaves
    // the purse as it was.
    to.steps.push_back(
        step::Ask{requests::SlotMachine{values.coins, lucky == node.get(Node::LUCKY_INDEX)},
                  [](Gen1World&, const RuntimeAnswer& answer) {
                      return answer.coins ? Steps{step::Coins{*answer.coins}} : Steps();
                  }});
    return true;
}

bool go_surfing(Resolution& to, const ScriptNode& /*node*/) {
    // A flag's number is the base of its group plus its bit.
    constexpr int SELECT_QUITS = Gen1Layout::engine_flag_base("zumbrel_map_script_flags") +
                                 Gen1Layout::ZUMBREL_MAP_SURF_SELECT_BIT;
    // The companion counts as surfing just when both the companion and the party are there; the
    // order of the tests keeps a missing party from being read.
    to.steps.push_back(step::Ask{
        requests::Surfing{hi_score(to),
                          to.world.companion && to.world.party && to.world.party->companion.surfing,
                          to.state().is_engine_flag_active(SELECT_QUITS)},
        [](Gen1World&, const RuntimeAnswer& answer) -> Steps {
            // Without a score in the answer the two stored bytes stay untouched.
            if (!answer.hi_score) {
                return {};
            }
            // The reverse of hi_score: 300 is split into 44 and 1. Bits above the sixteenth are
            // lost.
            return {step::NamedByte{HI_SCORE_LOW, *answer.hi_score & 0xFF},
                    step::NamedByte{HI_SCORE_HIGH, *answer.hi_score >> 8 & 0xFF}};
        }});
    return true;
}

bool print(Resolution& to, const ScriptNode& node) {
    using Page = requests::Printer::Page;
    const std::string page = node.get(Node::PAGE);
    // Any page name but the first two prints the diploma. Without a chosen party member the index
    // is -1.
    const requests::Printer request{.page = page == "high_score" ? Page::HIGH_SCORE
                                            : page == "portrait" ? Page::PORTRAIT
                                                                 : Page::DIPLOMA,
                                    .preview = node.get(Node::PREVIEW),
                                    .hi_score = hi_score(to),
                                    .party_index = to.run.party ? to.run.party->party_index : -1};
    // A preview has no result to wait for. A real print goes through ask_first with a test of the
    // answer, in which a missing reply counts as a refusal.
    if (request.preview) {
        to.steps.push_back(step::Ask{request, {}});
    } else {
        ask_first(to, node, request, [](NodeRun&, const RuntimeAnswer& answer) {
            return answer.accepted.value_or(false);
        });
    }
    return true;
}

// Chooses the sound by name; an unknown name falls through to a sound effect. The wait flag
// matters for map music and effects alone, and music without a bank passes -1.
Step sound_step(const Resolution& to, const ScriptNode& node) {
    const std::string what = node.get(Node::WHAT);
    const int index = node.get(Node::INDEX);
    const bool waits = node.get(Node::WAIT);
    if (what == "cry") {
        return sounds::cry(index);
    }
    if (what == "wait") {
        return sounds::until_silent(node.get(Node::MUSIC));
    }
    if (what == "map_music") {
        return waits ? Step(sounds::map_music())
                     : Step(sounds::play({{.kind = sounds::Sound::Kind::MAP_MUSIC}}));
    }
    if (what == "zumbrel_clip") {
        return sounds::companion_clip(to, index);
    }
    if (what == "alternate_music") {
        return sounds::alternate_music(to, node.get(Node::NAME));
    }
    return what == "music" ? sounds::music(node.has(Node::BANK) ? node.get(Node::BANK) : -1, index)
                           : sounds::effect(index, waits);
}

constexpr NodeRow PAGE_NODES[] = {
    {NodeOp::PICTURE, show_creature},
    {NodeOp::SLOT_MACHINE, play_slots},
    {NodeOp::SURFING_MINIGAME, go_surfing},
    {NodeOp::PRINTER, print},
    {NodeOp::TOWN_MAP,
     [](Resolution& to, const ScriptNode&) {
         to.steps.push_back(step::Ask{requests::TownMap{landmark_backup(to.world)}, {}});
         return true;
     }},
    {NodeOp::DIPLOMA,
     [](Resolution& to, const ScriptNode&) {
         to.steps.push_back(step::Ask{requests::Diploma{}, {}});
         return true;
     }},
    {NodeOp::VELLDEX,
     [](Resolution& to, const ScriptNode& node) {
         // The species shown is read from the record that shown_site returns, not straight from
         // the node.
         const Record first =
             shown_site(to, CheckKind::STARTER, {{"species", node.get(Node::SPECIES)}});
         to.steps.push_back(step::Ask{
             requests::VelldexEntry{small_int_of(first, "species"), node.get(Node::WHOLE)}, {}});
         return true;
     }},
    {NodeOp::SOUND,
     [](Resolution& to, const ScriptNode& node) {
         to.steps.push_back(sound_step(to, node));
         // Once no further sound follows, the text that add_text left unread gets its button,
         // behind the sound just queued. Clearing the mark keeps a later sound node from adding a
         // second one.
         if (to.run.unread && !sound_follows(to)) {
             to.run.unread = false;
             to.steps.push_back(step::Button{.postponed = true});
         }
         return true;
     }},
};

} // namespace

std::span<const NodeRow> node_table::pages() {
    return PAGE_NODES;
}

} // namespace tavrel
