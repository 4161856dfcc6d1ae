/*
 * Plays a story line by line in a game without a window. play() strips and counts the lines, and
 * step() handles the verbs that concern the game as a whole and leaves the others to the
 * Traveller. He presses buttons through press() and frame() of this class, and both end in
 * single_frame(), where the screen advances. open() builds a new screen for each begin, save and
 * resume, so nothing may hold on to the old one across these lines.
 */
#include "journey/journey.h"

#include "game/core/files/files.h"
#include "game/core/text.h"
#include "game/options/options.h"
#include "game/save/new_game.h"
#include "game/save/save_data.h"
#include "game/save/save_mods.h"
#include "game/save/save_store.h"
#include "game/world/screen/world_saving.h"
#include "journey/friend.h"

namespace tavrel {

Journey::Journey(std::shared_ptr<const GameData> data) : data_(std::move(data)) {
    services.options.screen_fill = false;
}

Journey::Journey(std::shared_ptr<const GameData> data, SoundPort& heard)
    : services(heard), data_(std::move(data)) {
    services.options.screen_fill = false;
}

Journey::~Journey() = default;

Result Journey::play(std::string_view lines) {
    int count = 0;
    for (const std::string& text : split_text(lines, '\n')) {
        // Lines that are skipped count as well, so the number fits the text passed in; after
        // read_story() that is the joined text.
        ++count;
        const std::string line = trimmed(text);
        if (line.empty() || line.starts_with("//")) {
            continue;
        }
        if (const Result done = step(line); !done) {
            return Result::refusal(
                format_text("line %d, \"%s\": %s", count, line.c_str(), done.message.c_str()));
        }
    }
    return Result::success();
}

Result Journey::step(const std::string& line) {
    const Words words = split_text(line, ' ');
    const std::string& verb = words[0];
    const std::string rest =
        words.size() > 1 ? trimmed(std::string_view(line).substr(verb.size())) : std::string();
    if (verb == "friend") {
        return befriend(rest);
    }
    if (verb == "begin") {
        return begin(words);
    }
    // The two verbs above work without a game; those below reach through screen_.
    if (!screen_) {
        return Result::refusal("no game has begun");
    }
    if (verb == "wait") {
        for (int frames = number_at(words, 1); frames > 0; --frames) {
            frame(Button::NONE);
        }
        return Result::success();
    }
    if (verb == "later") {
        constexpr int MINUTE = 60;
        // "later 30" puts the clock forward by 60 * 30 = 1800, and one frame runs under the new
        // time.
        services.clock.advance(std::int64_t{MINUTE} * number_at(words, 1));
        frame(Button::NONE);
        return Result::success();
    }
    if (verb == "save") {
        return save_and_go_on();
    }
    if (verb == "resume") {
        return resume();
    }
    return traveller_.take(line).value_or(Result::refusal("nobody knows how to do that"));
}

bool Journey::open(std::shared_ptr<Gen2SaveData> save, const WorldStart& start) {
    // The old screen goes before its save is replaced. If the world cannot be built, screen_ stays
    // null and has_begun() says so.
    screen_.reset();
    save_ = std::move(save);
    if (mods) {
        mods->of<SaveMods>().activate_save(save_);
    }
    BuiltWorld built = build_world(mods ? services.with(*mods) : services.services,
                                   {data_, save_, store_.get()}, start);
    if (built) {
        screen_ = std::make_unique<Gen2WorldScreen>(std::move(built.stage));
        stage().tape.replaying = true; // directions are held frame by frame
    }
    return built.ok;
}

void Journey::frame(Button held) {
    constexpr int LONGEST_SOUND = 1800; // nobody waits longer than half a minute
    single_frame(held);
    // One frame of a story may be up to 1801 of the screen, with the same button held in each.
    for (int more = 0; more < LONGEST_SOUND && waits_for_sound && waits_for_sound(); ++more) {
        single_frame(held);
    }
}

void Journey::single_frame(Button held) {
    // The tape is replaced by a single entry for the frame about to run: at frame 99 it is marked
    // 100.
    stage().tape.frames = {{stage().world.frame_number + 1, {.held = held}}};
    screen_->advance_frame();
    services.deferred.run();
    if (after_frame) {
        after_frame();
    }
}

// A press takes two frames, one with the button down and one after its release. The tape holds
// NONE in both.
void Journey::press(Button button) {
    screen_->handle_button(button);
    frame(Button::NONE);
    screen_->release_button(button);
    frame(Button::NONE);
}

Result Journey::befriend(const std::string& species) {
    store_ = std::make_unique<Gen2SaveStore>(services.folder.path() / "slots", services.clock,
                                             services.log);
    return add_friend(*store_, services, *data_, species);
}

Result Journey::begin(const Words& words) {
    WorldStart start{.seed = 1};
    std::optional<Gen2SaveData> save;
    if (words.size() > 1) {
        start.map = map_of(words[1]);
        start.cell = {number_at(words, 2), number_at(words, 3)};
        save = create_development_save(*data_, 0, *services.options.rules);
        if (save) {
            save->world.reset();
        }
        if (save && words.size() > 4) {
            // A missing level reads as 0 and is lifted to 4; 24 stays 24.
            auto third = young(*data_, *services.options.rules, words[4],
                               std::max(number_at(words, 5), YOUNG));
            if (!third) {
                return Result::refusal("there is no " + words[4]);
            }
            third->original_trainer = save->player_name;
            third->ot_id = save->player_id;
            save->party.push_back(std::move(*third));
        }
    } else {
        save = create_new_game(*data_, 0, "NERA", services.random);
    }
    if (!save || !open(std::make_shared<Gen2SaveData>(std::move(*save)), start)) {
        return Result::refusal("the game does not begin");
    }
    // The answer is not looked at, as a game that opens with somebody talking has begun too.
    traveller_.settle();
    return Result::success();
}

Result Journey::save_and_go_on() {
    if (const Result saved = save_world(stage()); !saved) {
        return Result::refusal(saved.message + saved.reason);
    }
    // A copy of its own, which later play does not change.
    kept_ = std::make_unique<const Gen2SaveData>(*save_);
    return resume();
}

Result Journey::resume() {
    // What is kept has to survive the way to the disk and back.
    const Gen2SaveData::Reading read = Gen2SaveData::from_record(save_->to_record());
    // If the record cannot be read, the old screen stays; if the world cannot be built, there is
    // none.
    if (!read.ok || !open(std::make_shared<Gen2SaveData>(read.save))) {
        return Result::refusal("the saved game does not go on");
    }
    return Result::success();
}

std::string read_story(const std::filesystem::path& file) {
    constexpr std::string_view AFTER = "after ";
    std::string story = read_text_file(file).value_or("");
    if (story.starts_with(AFTER)) {
        // Without a line break find() gives npos, which min() cuts to the length, so a file of
        // that one line works.
        const std::size_t end = std::min(story.find('\n'), story.size());
        const std::string before = trimmed(story.substr(AFTER.size(), end - AFTER.size()));
        // The earlier story comes first, whatever it builds on before it. The line break at end is
        // kept and parts the two.
        story = read_story(file.parent_path() / (before + ".txt")) + story.substr(end);
    }
    return story;
}

} // namespace tavrel
