/*
 * Builds the whole visit to the nurse as a list of steps before the first of them runs. The
 * helpers append to the shared list `steps_`, so the order of the calls is the order of what the
 * player sees. visit() sets the greeting aside and collects the healing in a fresh list, which
 * becomes one arm of the question. Healing has two courses, with and without a companion, and both
 * go through run_machine().
 */
#include "game/core/sound/gen1_sfx.h"
#include "game/data/game_data.h"
#include "game/data/reading.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/gen1_special_data.h"
#include "game/gen1/layout/audio.h"
#include "game/gen1/layout/facilities.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/script/memory.h"
#include "game/world/gen1/companion/companion_spawn.h"
#include "game/world/gen1/facilities.h"
#include "game/world/gen1/sounds.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/script/deeds/presentations.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using namespace Gen1Layout;

/// The nurse and her machine. The companion of the third edition has its part in it.
class Nurse {
public:
    explicit Nurse(Gen1World& gen1) : gen1_(gen1) {}

    Steps visit() {
        const auto& companion = gen1_.world.companion;
        // A companion that does not follow on this map replaces the whole visit: no flag, no
        // question and no healing, just this text.
        if (companion && gen1_.world.map->number == OSSARD_VELLCENTER && !companion->following()) {
            return {facility_text(gen1_, "vellcenter_zumbrel", "looks_content")};
        }
        const int known = status_flag_4(USED_VELLCENTER_BIT);
        const bool knows_player = gen1_.state().is_engine_flag_active(known);
        // On the first visit the welcome is a text of its own and the question comes after it.
        // Later the welcome itself is the question.
        if (!knows_player) {
            steps_.push_back(step::Flag{known, true, true});
            say("welcome");
        }
        // What was said so far moves to `before`, and `steps_` starts again with the blackout map.
        // All that is added from here to the choice belongs to its first arm, so the other arm, a
        // mere farewell, leaves the blackout map alone.
        Steps before = std::exchange(steps_, {step::BlackoutMap{}});
        companion ? heal_with_companion() : heal();
        say("farewell");
        before.push_back(step::Choice{text(knows_player ? "welcome" : "shall_we_heal").text,
                                      std::move(steps_),
                                      {text("farewell")}});
        return before;
    }

private:
    void heal() {
        say("need_your_mirelk");
        turn(tavrel::FACING_LEFT, NURSE_TARSEL_TURN_FRAMES);
        // The party is healed before the machine runs here, but behind it in
        // heal_with_companion(). The machine's ball count does not depend on that, as it is read
        // while the steps are built.
        steps_.push_back(step::Ask{requests::PartyHeal{}, {}});
        run_machine();
        turn(tavrel::FACING_DOWN);
        say("fighting_fit");
        turn(tavrel::FACING_UP, NURSE_TARSEL_BOW_FRAMES);
        turn(tavrel::FACING_DOWN);
    }

    /// It comes to the counter, and out of the ball again when all is done.
    void heal_with_companion() {
        const auto member =
            gen1_.world.party ? gen1_.world.party->companion : PartySummary::Companion();
        // These are read once, before any step runs: `follows` is about the companion on the map,
        // `kept` about its slot in the party. `member.alive` likewise tells its state before the
        // healing.
        const bool follows = gen1_.world.companion->following(), kept = member.slot >= 0;
        if (member.alive && follows) {
            pause(ZUMBREL_REDRAW_FRAMES);
            call_companion();
        }
        say("need_your_mirelk");
        pause(NURSE_TAKE_FRAMES);
        if (follows) {
            // Drawing is turned off here and on again below under the same `follows`, so the two
            // must stay a pair.
            steps_.push_back(step::Companion{"drawing", 0});
            if (member.alive) {
                turn(tavrel::FACING_UP, NURSE_BOW_FRAMES);
            }
        }
        turn(tavrel::FACING_LEFT, NURSE_TURN_FRAMES);
        pause(NURSE_MACHINE_LEAD_FRAMES);
        run_machine();
        if (follows) { // if it had fainted, it gets up at once
            steps_.push_back(step::Companion{"spawn_state", SPAWN_ABOVE});
        }
        steps_.push_back(step::Ask{requests::PartyHeal{}, {}});
        if (follows) {
            if (kept) {
                turn(tavrel::FACING_UP, NURSE_BOW_FRAMES);
            }
            steps_.push_back(step::Companion{"drawing", 1});
        }
        turn(tavrel::FACING_DOWN, NURSE_TURN_FRAMES);
        say("fighting_fit");
        if (kept) {
            steps_.push_back(step::Companion{"face", tavrel::FACING_DOWN});
            pause(NURSE_TURN_FRAMES);
        }
        pause(ZUMBREL_REDRAW_FRAMES);
        pause(NURSE_FIT_FRAMES);
    }

    void call_companion() {
        // The way to the counter depends on where the companion stands around the player; y grows
        // downwards.
        const Cell player = gen1_.world.player.cell, cell = gen1_.world.companion->cell();
        constexpr int READY = 0, HOP_UP = 46;
        if (cell == player) { // as after opening a game that was saved here
            move_companion({READY, HOP_UP});
            return;
        }
        // It is above the player already and needs no movement.
        if (cell.y < player.y) {
            return;
        }
        // 0 from below, 2 from the right, 1 from the left: with the player at x 5 and the
        // companion at x 6 in the same row it is 2.
        const int script = cell.y > player.y ? 0 : cell.x > player.x ? 2 : 1;
        const auto scripts =
            byte_lists_of(list_of(gen1_.data().gen1_places().gen1_zumbrel(), "nurse_movements"));
        // With too few lists in the data the companion simply stays where it is.
        if (script < std::ssize(scripts)) {
            move_companion(scripts[static_cast<std::size_t>(script)]);
        }
    }

    void move_companion(Bytes movement) {
        // The wait stands directly behind the movement, so that the next steps do not begin in the
        // middle of it.
        steps_.push_back(step::CompanionMovement{std::move(movement)});
        steps_.push_back(wait_for_movement());
    }

    void run_machine() {
        const int balls = gen1_.world.party ? gen1_.world.party->count() : 0;
        // Each ball takes its turn, and the music begins after the last: with 3 balls the sounds
        // come at 0, 1 and 2 times the ball frames, the music at 3 times. Without a party there
        // are no ball sounds and the music begins at frame 0.
        const int full = balls * HEAL_MACHINE_BALL_FRAMES;
        using Kind = sounds::Sound::Kind;
        std::vector<sounds::Sound> heard{{.kind = Kind::GEN1_SOUND, .index = sounds::STOP_ALL}};
        for (int ball = 0; ball < balls; ++ball) {
            heard.push_back({.frame = ball * HEAL_MACHINE_BALL_FRAMES,
                             .kind = Kind::GEN1_SOUND,
                             .index = Gen1Sfx::SFX_HEALING_MACHINE});
        }
        constexpr int BANK = 2;
        heard.push_back({.frame = full,
                         .kind = Kind::GEN1_MUSIC,
                         .index = Gen1Layout::MUSIC_MRLK_HEALED,
                         .bank = BANK});
        // It has the same frame as the healing music, so its place behind that entry and `wait`
        // have to keep the two in order.
        heard.push_back({.frame = full, .kind = Kind::MAP_MUSIC, .wait = true, .music = true});
        // One wait covers the balls and the flashing after them, and carries the picture and all
        // sounds with it.
        step::Wait wait = wait_frames(
            full + HEAL_MACHINE_FLASH_FRAMES,
            events::Presentation{
                .kind = events::Show::HEAL_MACHINE, .balls = balls, .sounds = std::move(heard)});
        wait.wait.scene = pending::Wait::Scene::HEAL_MACHINE;
        steps_.push_back(std::move(wait));
    }

    void turn(int facing, int frames = 0) {
        // The nurse is taken to be object 0 of the map. Without frames the next step follows at
        // once.
        steps_.push_back(step::ObjectFacing{0, facing});
        if (frames > 0) {
            pause(frames);
        }
    }
    void pause(int frames) { steps_.push_back(wait_frames(frames)); }
    step::Text text(std::string_view name) const {
        return facility_text(gen1_, "vellcenter", name);
    }
    void say(std::string_view name) { steps_.push_back(text(name)); }

    Gen1World& gen1_;
    // The list being filled; visit() moves it away at the end, so a Nurse serves for one visit.
    Steps steps_;
};

} // namespace

Steps nurse_steps(Gen1World& gen1) {
    return Nurse(gen1).visit();
}

} // namespace tavrel
