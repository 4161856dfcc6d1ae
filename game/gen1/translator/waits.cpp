/*
 * Handles calls to routines that wait, fade, play sounds or do nothing visible. wait_or_sound
 * tries these groups in turn, appends a node where the player would notice something, and updates
 * the registers and state that later code depends on. emit_wait marks waits that fall between a
 * saved test and its conditional, and take_waits later moves them into both paths. count_bits only
 * records what was counted, so that a following test can become the right question.
 */
#include "game/core/sound/gen1_sfx.h"
#include "game/gen1/layout/script/opcodes.h"
#include "game/gen1/layout/script/routines.h"
#include "game/gen1/translator/walk.h"

namespace tavrel::Gen1Translator {

using namespace Gen1Layout;

namespace {

// The number of frames comes from C, and a wait of unknown length makes the script unreadable.
// next lies right behind the call, so next - SCRIPT_LONG_SIZE is the call itself.
Step delay(Walk& walk, std::string_view routine, int next) {
    Register& c = walk.state.c;
    if (routine == "delay_3") {
        c.load(3);
    }
    if (!c.known()) {
        return UNREAD;
    }
    if (walk.state.credits_hold) { // the credits keep their own time
        note_skipped(walk.context, next - SCRIPT_LONG_SIZE, routine, "credits");
    } else {
        emit_wait(walk, routine, next, make_node(NodeOp::DELAY, {{Node::FRAMES, *c.value}}));
    }
    // The routine counts C down to zero, also when the credits skip the node.
    c.load(0);
    return next;
}

void emit_sound(Walk& walk, const SoundCall& sound) {
    const LayoutProfile& layout = walk.context.layout;
    const WalkState& state = walk.state;
    if (sound.kind == "wait" || sound.kind == "map_music") {
        walk.emit(NodeOp::SOUND, {{Node::WHAT, sound.kind}, {Node::WAIT, true}});
        return;
    }
    if (sound.kind == "stop_all") {
        walk.emit(NodeOp::SOUND,
                  {{Node::WHAT, "sound"}, {Node::INDEX, Gen1Sfx::SFX_STOP_ALL_MUSIC}});
        return;
    }
    // Without a known number only the map's own music can be recognised, by the address A was
    // loaded from. Other sounds give no node here.
    if (!state.a.known()) {
        if (is_at(layout.map_music_sound_id, state.a.source)) {
            walk.emit(NodeOp::SOUND, {{Node::WHAT, "map_music"}});
        }
        return;
    }
    const bool cry = sound.kind == "cry", music = sound.kind == "music";
    const int index = cry ? species_of(walk.context, *state.a.value & 0xFF) : *state.a.value & 0xFF;
    // A cry without a valid species and music without a known bank are left out.
    if ((cry && index < 1) || (music && !state.c.value)) {
        return;
    }
    walk.emit(NodeOp::SOUND, {{Node::WHAT, sound.kind}, {Node::INDEX, index}});
    if (music) {
        // This relies on emit having just appended the sound as the last node.
        walk.out.back()->set({Node::BANK, *state.c.value});
    }
    if (sound.routine == "play_sound_wait") {
        walk.out.back()->set({Node::WAIT, true});
    }
}

/// What is counted: badges, event flags, or else the species that were caught, wherever their list
/// lies.
void count_bits(Walk& walk) {
    WalkState& state = walk.state;
    state.asks.counted = true;
    const int flag = event_flag(walk.context, state.hl, 0);
    if (flag >= 0 && state.b.known()) {
        state.asks.first_flag = flag;
        // B holds a number of bytes with eight flags in each, so 3 gives 24 flags.
        state.asks.flags = *state.b.value * 8;
        state.set_bits = TestKind::FLAG_COUNT;
    } else {
        state.set_bits = is_at(walk.context.layout.obtained_badges, state.hl)
                             ? TestKind::BADGE_COUNT
                             : TestKind::DEX;
    }
}

} // namespace

// An empty result means that the routine is none of these and the caller may look elsewhere.
// UNREAD means that it is one, but could not be read.
std::optional<Step> wait_or_sound(Walk& walk, std::string_view routine, int next) {
    WalkState& state = walk.state;
    if (routine == "delay_frames" || routine == "delay_3") {
        return delay(walk, routine, next);
    }
    for (const FixedDelay& wait : SCRIPT_FIXED_DELAYS) {
        if (wait.routine == routine) {
            emit_wait(walk, routine, next, make_node(NodeOp::DELAY, {{Node::FRAMES, wait.frames}}));
            // A single delay_frame leaves C as it was, while the other fixed delays end with zero
            // in it.
            if (routine != "delay_frame") {
                state.c.load(0);
            }
            return next;
        }
    }
    for (const VkFade& fade : VK_FADES) {
        if (fade.routine == routine) {
            emit_wait(walk, routine, next, make_node(NodeOp::FADE, {{Node::FADE, routine}}));
            state.c.load(0);
            return next;
        }
    }
    // These calls give no node, but some change what the walk knows, so they cannot simply be
    // passed over.
    if (std::ranges::count(SCRIPT_SILENT_CALLS, routine)) {
        note_skipped(walk.context, next - SCRIPT_LONG_SIZE, routine, call_word(walk.context));
        if (routine == "end_trainer_battle") {
            write_a(state, 0);
            store_state(walk);
        } else if (routine == "count_set_bits") {
            count_bits(walk);
        } else if (routine == "wait_for_button") {
            // It has been read, and nobody takes that press away.
            state.last_box.reset();
        } else if (routine == "random") { // which leaves its number in A, too
            load_memory(walk, walk.context.layout.random_add);
        }
        return next;
    }
    for (const SoundCall& sound : SCRIPT_SOUND_CALLS) {
        if (sound.routine == routine) {
            emit_sound(walk, sound);
            return next;
        }
    }
    return {};
}

// Appends a wait and notes the call it came from.
void emit_wait(Walk& walk, std::string_view routine, int next, NodePtr node) {
    const auto& saved = walk.state.saved_af;
    // Only the test saved last matters. If it holds a real question, its flags come back after the
    // wait, so the wait must not stay in front of the node for that question.
    if (!saved.empty() && saved.back().test.kind != TestKind::NONE) {
        // The test is asked after the wait, which both paths then begin with.
        node->set({Node::AFTER_TEST, true});
    }
    walk.out.push_back(std::move(node));
    note_waited(walk.context, next - SCRIPT_LONG_SIZE, routine, call_word(walk.context));
}

} // namespace tavrel::Gen1Translator
