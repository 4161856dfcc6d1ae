/*
 * Plays a world without a window, fed from a list of button entries, and answers with its film and
 * with where the player ended up. The options become a save and a start, mods see the save first,
 * and build_world makes a stage of both. Items, moves and limits are put into that stage before
 * the first frame. Button words or a recorded file become a Tape, which the frame loop plays out,
 * and the state is read from the same stage afterwards.
 */
#include <algorithm>
#include <chrono>

#include "game/core/files/files.h"
#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/world/facility_data.h"
#include "game/growth/stored_mon.h"
#include "game/input/vell_button.h"
#include "game/options/options.h"
#include "game/save/new_game.h"
#include "game/save/save_data.h"
#include "game/save/save_store.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/rules/pack/inventory.h"
#include "game/world/screen/player/input_tape.h"
#include "game/world/screen/world_screen.h"
#include "game/world/second_screen/second_screen.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"
#include "journey/friend.h"
#include "journey/traveller.h"
#include "workbench/command.h"
#include "workbench/film.h"
#include "workbench/heard_sounds.h"
#include "workbench/limits.h"
#include "workbench/played_mods.h"

namespace tavrel::workbench {

namespace {

// Bounds each single word of the tape, not their sum: "wait:9999999" passes a million frames, and
// the next word starts after them.
constexpr int MOST_FRAMES = 1'000'000;

/// "up:16 a wait:30": each word is a button, pressed once or held for some frames. A word takes as
/// long as it says, a press eight frames.
struct Tape {
    std::vector<InputEntry> entries;
    std::int64_t frames = 0;
};
// From frame 0, "up:16 a wait:30" enters a press of up at 1 and up held from 1 to 16, then a press
// of a at 17, and ends at 54 (16 + 8 + 30). A length of zero still enters the press but lets no
// time pass, so the next word lands on the same frame.
Tape tape_of_words(std::string_view words, std::int64_t frame) {
    constexpr int PRESS_FRAMES = 8;
    Tape tape;
    const std::int64_t first = frame;
    for (const std::string& word : split_text(words, ' ')) {
        const std::vector<std::string> parts = split_text(word, ':');
        const Button button = button_or_wait(parts[0]);
        const std::int64_t frames =
            parts.size() > 1 ? number_of_text(parts[1], PRESS_FRAMES) : PRESS_FRAMES;
        if (button != Button::NONE) {
            tape.entries.push_back({frame + 1, false, button, false});
        }
        for (std::int64_t held = 0; held < frames && held < MOST_FRAMES; ++held) {
            ++frame;
            // A direction is entered again as held on each frame, beside its press on the first.
            // Other buttons get the press alone, and their length only spaces the next word.
            if (VellButton::is_direction(button)) {
                tape.entries.push_back({frame, true, button, false});
            }
        }
    }
    tape.frames = frame - first;
    return tape;
}

// "text" is there only while a text box is visible, its lines joined by spaces; "notes" is there
// even when empty. play copies these keys over equal ones in the film's answer.
Record state_of(const WorldStage& stage) {
    const Overworld& world = stage.world;
    const MapId map = map_id(world);
    Record state{{"map", std::to_string(map.group) + "/" + std::to_string(map.number)},
                 {"x", world.player.cell.x},
                 {"y", world.player.cell.y},
                 {"facing", world.player.facing}};
    if (stage.text_box.visible) {
        state["text"] = join_texts(stage.text_box.page_lines(), " ");
    }
    List notes;
    for (const std::string& note : stage.notes) {
        notes.emplace_back(note);
    }
    state["notes"] = std::move(notes);
    return state;
}

/// The first member knows these moves, and the player has every badge and has been everywhere.
void teach(WorldStage& stage, const std::string& moves) {
    // Leaving here skips the badges and the places too, so without moves to teach, or without a
    // party, this changes no flags.
    Gen2SaveData* save = stage.save();
    if (moves.empty() || !save || save->party.empty()) {
        return;
    }
    const std::vector<std::string> asked = split_text(moves, ',');
    // The shorter of the list and MAX_MOVES ends the loop; moves asked for beyond the last slot
    // are dropped.
    for (int slot = 0; slot < std::min<int>(std::ssize(asked), Gen2SaveMon::MAX_MOVES); ++slot) {
        const std::string& move = asked[static_cast<std::size_t>(slot)];
        set_move(save->party[0], stage.data, slot, static_cast<int>(number_of_text(move)));
    }
    Overworld& world = stage.world;
    for (int badge = 0; badge < BADGE_COUNT; ++badge) {
        world.state->set_engine_flag(badge_flag(badge, world.quenloe));
    }
    const FacilityData& services = world.data.facilities();
    for (int place = 0; place < services.flypoint_count(); ++place) {
        if (const auto point = services.flypoint(place); point && point->spawn >= 0) {
            world.state->set_engine_flag(flypoint_flag(point->spawn, world.quenloe));
        }
    }
}

/// Each page that the second display offers.
Picture second_display(const Services& services, const GameData& data, WorldStage& stage) {
    SecondScreen screen(services, nullptr);
    screen.set_world(&data, stage.api.get(), stage.save());
    std::vector<Picture> pages;
    for (std::size_t tab = 0; tab < screen.tabs().size(); ++tab) {
        // Touches the middle of each tab, just below the page: with four tabs the first touch
        // falls at 0.5/4, an eighth of the width, and the last at seven eighths. The screen gets
        // one refresh after the touch, before its picture is taken.
        screen.touch({(static_cast<double>(tab) + 0.5) * SecondScreen::CANVAS.width /
                          static_cast<double>(screen.tabs().size()),
                      SecondScreen::PAGE_HEIGHT + 1});
        screen.refresh(FrameClock::FRAME_SECONDS);
        pages.push_back(flatten(screen.frame()));
    }
    return sheet_of(pages, 3);
}

Record play(const Call& call) {
    Games games(call);
    const std::shared_ptr<const GameData> data = games.called(call.arguments[0]);
    HeardSounds heard(call);
    TestServices services(heard.port());
    services.options.smooth_scroll = call.number("--smooth", 1) != 0;

    PlayedMods mods(call, services, games.library, data);

    PlayedGame game{.data = data};
    WorldStart start{.seed = call.number("--seed", 1),
                     .clock = Gen2WorldClock::pin(call.launch, services.log)};
    if (!start.clock && !call.launch.value_of("--clock").empty()) {
        return Result::refusal("A time is written like 18:30.").to_record();
    }
    // With a place, a development save is used, its stored world cleared, and the place goes along
    // in start. Without one, a new game is made. If the save can't be made, game.save stays null,
    // which mods.begin and teach both accept.
    if (const std::string place = call.launch.value_of("--at"); !place.empty()) {
        const auto asked = spot_of(place);
        if (!asked) {
            return Result::refusal("A place is written like 24/3,12,30.").to_record();
        }
        start.map = asked->map;
        start.cell = asked->cell;
        if (auto save = create_development_save(*data, 0, *services.options.rules)) {
            save->world.reset();
            game.save = std::make_shared<Gen2SaveData>(std::move(*save));
        }
    } else if (auto save = create_new_game(*data, 0, "NERA", services.random)) {
        game.save = std::make_shared<Gen2SaveData>(std::move(*save));
    }
    // Declared out here, and before the screen, because game.store may point to it: it has to live
    // as long as the world built from game.
    Gen2SaveStore store(services.folder.path() / "slots", services.clock, services.log);
    if (const std::string species = call.launch.value_of("--friend"); !species.empty()) {
        game.store = &store;
        if (const Result added = add_friend(store, services, *data, species); !added) {
            return added.to_record();
        }
    }
    // Comes before the world is built, and the result replaces our save: with mods running it may
    // be another object.
    game.save = mods.begin(game.save);
    BuiltWorld built = build_world(mods.services, std::move(game), start);
    if (!built) {
        return built.to_record();
    }
    for (const std::string& item : split_text(call.launch.value_of("--items"), ',')) {
        Gen2WorldInventory(*data, *built.stage->world.state)
            .change_item_quantity(static_cast<int>(number_of_text(item)), 10);
    }
    teach(*built.stage, call.launch.value_of("--moves"));
    if (const std::string name = call.launch.value_of("--limits"); !name.empty()) {
        go_to_limits(*built.stage, name);
    }
    Gen2WorldScreen screen(std::move(built.stage));
    const std::int64_t first = screen.stage().world.frame_number;
    Tape tape = tape_of_words(call.launch.value_of("--buttons"), first);
    // Takes the place of --buttons. The entries keep their recorded frame numbers, so the length
    // is the last of them less the current frame: an end at 300 and a start at 0 make 300. An
    // empty list counts as zero, since back() needs an element.
    if (const std::string file = call.launch.value_of("--replay"); !file.empty()) {
        const std::optional<Value> kept = read_json_file(path_of(file));
        if (!kept || !kept->is_array()) {
            throw Refusal("\"" + file + "\" holds no buttons: --record writes such a file.");
        }
        tape.entries = tape_of(kept->get_array());
        tape.frames = tape.entries.empty() ? 0 : tape.entries.back().frame - first;
    }
    record_input(screen.stage());
    replay_input(screen.stage(), tape.entries);

    const int frames = std::max(call.number("--frames", 0), static_cast<int>(tape.frames));
    const auto picture = [&] { return flatten(screen.frame(call.window())); };
    Film film(call, 0);
    const auto began = std::chrono::steady_clock::now();
    // Work put off during a frame runs before that frame is filmed. The picture is passed as a
    // function, which leaves it to the film whether to draw one.
    while (film.frames() < frames) {
        screen.advance_frame();
        services.deferred.run();
        heard.end_frame();
        film.frame(picture);
    }
    const std::chrono::duration<double> took = std::chrono::steady_clock::now() - began;
    // Without any frame played there is no picture yet, so the world is taken as it stands at the
    // start.
    if (film.empty()) {
        film.add(picture());
    }
    // Written before the film: if this fails, the command ends without writing its picture.
    if (const std::string file = call.launch.value_of("--record"); !file.empty()) {
        if (const Result kept = write_json_file(file, to_list(screen.stage().tape.recorded));
            !kept) {
            return kept.to_record();
        }
    }
    if (const std::string file = call.launch.value_of("--second"); !file.empty()) {
        write_picture(second_display(services.services, *data, screen.stage()), file, 2);
    }
    Record answer = film.write(call.arguments[1]);
    for (auto& [key, value] : state_of(screen.stage())) {
        answer[key] = value;
    }
    mods.tell(answer);
    heard.tell(answer);
    // The time includes what the film spends on drawing. At sixty frames a second, 600 frames done
    // in two seconds would give 5. The floor of 1e-9 keeps the divisor above zero when nothing was
    // played.
    answer["times_real_time"] = frames / FRAMES_PER_SECOND / std::max(took.count(), 1e-9);
    return answer;
}

const Registered PLAY{
    {"play", "GAME OUT.png",
     "Plays without a window, and tells where the player stands and what he reads.",
     filming({{"--buttons \"up:16 a wait:30\"", "presses them, each for so many frames"},
              {"--frames 600", "plays at least so long"},
              {"--at 24/3,12,30", "begins on that map, column and row, with a party"},
              {"--items 5,18", "ten of each in the pack"},
              {"--moves 19,57", "the first creature knows them; with all badges"},
              {"--friend COBBLOCK", "somebody with that creature at the cable"},
              {"--limits NAME", "calls the player so, with the highest numbers"},
              {"--seed 1", "other luck"},
              {"--smooth 0", "moves as the handheld did"},
              {"--record FILE", "keeps the buttons, frame by frame"},
              {"--replay FILE", "presses them again"},
              {"--second OUT.png", "writes the pages of the second display"},
              SIZE,
              CLOCK,
              MODS,
              HEARD}),
     play}};

} // namespace

} // namespace tavrel::workbench
