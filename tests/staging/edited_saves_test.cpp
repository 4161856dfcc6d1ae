/*
 * Plays on from saves whose numbers were changed at random, to see that odd values do not stop the
 * game. For each seed a game is begun, its save is edited as a record, read back, validated and
 * resumed. Saves that are refused are skipped, the others go through random situations and button
 * presses. One seeded Random drives edits, situations and presses, so the traced seed names the
 * run.
 */
#include "staged_edition.h"

#include "game/save/save_validator.h"
#include "game/world/overworld/events/radio.h"
#include "staging/situation.h"
#include "staging/staged_game.h"

namespace tavrel {
namespace {

/// Any number somewhere below the value, now and then.
void edit(Value& value, Random& random) {
    // Mostly values at or near the limits of 8, 16 and 32 bits. The LL matters: without it the
    // last literal would be unsigned and its negation positive.
    constexpr std::int64_t NUMBERS[] = {-1, 3, 16, 255, 256, 65535, 0x7FFFFFFF, -0x80000000LL};
    if (value.is_object()) {
        for (auto& entry : value.get_object()) {
            edit(entry.value(), random);
        }
    } else if (value.is_array()) {
        for (Value& entry : value.get_array()) {
            edit(entry, random);
        }
    } else if (value.is_number() && random.between(0, 2) == 0) {
        value = random.between(0, 1) == 0 ? NUMBERS[random.between(0, std::size(NUMBERS) - 1)]
                                          : random.byte();
    }
}

class EditedSaves : public StagedEdition {
protected:
    StagedGame game{data, library, silence};

    /// False where the slots refuse it.
    bool open_edited(Random& random) {
        EXPECT_TRUE(game.begin() && game.journey.play("save"));
        // The edits are made on a record, so a refused one leaves the game's own save untouched.
        Record row = game.save().to_record();
        Record& state = row["world"].as_object()["world_state"].as_object();
        for (auto& entry : state) {
            if (entry.key() != "items" && entry.key() != "money" && entry.key() != "coins") {
                edit(entry.value(), random);
            }
        }
        Gen2SaveData::Reading read = Gen2SaveData::from_record(row);
        if (!Gen2SaveValidator::settle_and_validate(read.save, *data)) {
            return false;
        }
        game.save() = std::move(read.save);
        return game.journey.play("resume").ok;
    }

    void listen_to_the_radio() {
        Overworld& world = game.world();
        world.time.hour = 20;
        world.state->set(&WorldValues::farelles_password_day, world.time.cur_day + 1);
        // Stops at 21 places on the dial for 2000 frames each, which makes 42000 frames for every
        // save opened.
        for (int knob = 0; knob <= 80; knob += 4) {
            tune_radio(world, knob);
            for (int frame = 0; frame < 2000; ++frame) {
                advance_radio_frame(world);
            }
        }
        close_radio(world);
    }
};

TEST_P(EditedSaves, ArePlayedWhateverTheyHold) {
    constexpr int SAVES = 20, SCENES = 8, FRAMES = 60;
    const std::vector<Situation> all = situations();
    int opened = 0;
    for (int seed = 1; seed <= SAVES; ++seed) {
        SCOPED_TRACE(seed);
        Random random(static_cast<std::uint64_t>(seed));
        if (!open_edited(random)) {
            continue;
        }
        ++opened;
        if (data->generation() == 2) {
            listen_to_the_radio();
        }
        for (int scene = 0; scene < SCENES; ++scene) {
            game.show(all[random.draw() % all.size()].name);
            for (int frame = 0; frame < FRAMES; ++frame) {
                if (random.between(0, 5) == 0) {
                    game.journey.press(ALL_BUTTONS[random.between(0, 7)]);
                } else {
                    game.frames(1);
                }
                // Drawing every eighth frame lets the drawing code meet the edited values too.
                if (frame % 8 == 0) {
                    game.journey.screen().frame({160, 144});
                }
            }
        }
    }
    // At least 11 of the 20 saves must open. Otherwise a validator that refused everything would
    // let the test pass with nothing played.
    EXPECT_GT(opened, SAVES / 2);
}

INSTANTIATE_TEST_SUITE_P(Editions, EditedSaves, testing::Values("ostrin", "quenloe"));

} // namespace
} // namespace tavrel
