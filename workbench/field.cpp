/*
 * Plays a stretch of a third-generation field from a given spot and writes a sheet of pictures
 * with a record of what came up. The command first lets the weather settle, then works through the
 * words of --buttons, then does the closing effect, and at last lets the weather go. Frames pass
 * through Play::run(), which feeds the buttons to the field, collects what its requests tell, and
 * offers the frame to the film. Waits are capped, so a show that doesn't end can't hang the
 * command.
 */
#include <algorithm>

#include "cartridge_kit/gen3/world/wide_weathers.h"
#include "game/core/text.h"
#include "game/gen3/field/gen3_field.h"
#include "journey/traveller.h"
#include "workbench/command.h"
#include "workbench/film.h"

namespace tavrel::workbench {

namespace {

// MOST_FRAMES limits the whole film, LONGEST_SHOW a single call of run_while(), and PRESS_FRAMES
// is how long a word without a number is held.
constexpr int PRESS_FRAMES = 8, MOST_FRAMES = 1'000'000, LONGEST_SHOW = 3600;
constexpr int HELPER = 25; ///< whoever it is that surfs and cuts

// Minutes and days are passed on separately. It answers true whatever happens, so do_deed()
// doesn't call it impossible.
bool pass_a_day(Gen3Field& field) {
    field.pass_minutes(24 * 60);
    field.pass_days(1);
    return true;
}

/// Words that are no buttons.
struct Deed {
    std::string_view name;
    bool (*run)(Gen3Field& field);
};
// These names are looked up before the buttons, so an entry here would hide a button of the same
// name. The lambdas capture nothing, which lets them be stored as plain function pointers.
constexpr Deed DEEDS[] = {
    {"surf", [](Gen3Field& field) { return field.surf({HELPER}); }},
    {"waterfall", [](Gen3Field& field) { return field.climb_waterfall({HELPER}); }},
    {"cut", [](Gen3Field& field) { return field.cut({HELPER}); }},
    {"smash", [](Gen3Field& field) { return field.break_rock({HELPER}); }},
    {"strength", [](Gen3Field& field) { return field.use_strength({HELPER}); }},
    {"base", [](Gen3Field& field) { return field.open_secret_base({HELPER}); }},
    {"fly",
     [](Gen3Field& field) {
         // The target is the present map and the player's own cell, so the word needs no
         // destination.
         return field.fly({HELPER}, {field.map().id, -1, field.player_cell()});
     }},
    {"bike", [](Gen3Field& field) { return field.ride(Gen3PlayerState::FAST_BIKE); }},
    {"trick_bike", [](Gen3Field& field) { return field.ride(Gen3PlayerState::TRICK_BIKE); }},
    {"day", pass_a_day},
};

// Gives null for an unknown word. An empty one matches no entry either, so a missing --effect
// simply yields no deed.
const Deed* deed_called(std::string_view name) {
    const auto* deed = std::ranges::find(DEEDS, name, &Deed::name);
    return deed != std::end(DEEDS) ? deed : nullptr;
}

/// What is told of a frame, if it says more than that somebody has moved.
std::string told_of(const Gen3Request& request) {
    using Kind = Gen3Request::Kind;
    // An empty text means there is nothing to tell, and run() leaves it out; that goes for a
    // message without words too.
    switch (request.kind) {
        case Kind::SOUND:
            return "sound " + std::string(request.name);
        case Kind::CRY:
            return "cry of " + std::to_string(request.species);
        case Kind::MESSAGE:
            return request.text;
        case Kind::WARP:
            return std::string(request.name) + " to " + std::to_string(request.target.map.group) +
                   "/" + std::to_string(request.target.map.number);
        case Kind::WEATHER:
            return "weather " + std::to_string(static_cast<int>(request.weather));
        case Kind::SCRIPT_ERROR:
            return "error " + std::string(request.name) + " at " + std::to_string(request.script);
        default:
            return {};
    }
}

/// Whether the player is busy, or something special is on the screen.
bool is_busy(Gen3Field& field) {
    // Both questions are needed: the player may be free again while one of these runners is still
    // active.
    const Gen3FieldRunners& shows = field.objects().runners;
    return !field.is_free() || Gen3FieldRunners::active(shows.banner) ||
           Gen3FieldRunners::active(shows.cut_grass) ||
           Gen3FieldRunners::active(shows.secret_power) || Gen3FieldRunners::active(shows.bird);
}

/// A film of the field, with all that comes up.
class Play {
public:
    // The usual pace of 0 means that without --every no passing frame is kept, though all are
    // still counted; write() then adds the last view.
    Play(const Call& call, Gen3Field& field) : field_(field), film_(call, 0) {}

    void run(std::span<const Button> held, std::int64_t frames) {
        for (std::int64_t frame = 0; frame < frames && film_.frames() < MOST_FRAMES; ++frame) {
            // Buttons count as newly pressed in the first frame only and as held in all of them:
            // "down:48" is one press and 47 further frames of holding. The next word starts at
            // frame 0 again, so a button named in both is pressed anew.
            const std::span<const Button> pressed = held.first(frame == 0 ? held.size() : 0);
            for (const Gen3Request& request : field_.advance_frame(held, pressed)) {
                if (std::string text = told_of(request); !text.empty()) {
                    told_.emplace_back(std::move(text));
                }
            }
            film_.frame([&] { return field_.picture(); });
        }
    }

    template <typename Condition>
    void run_while(Condition condition) {
        // The condition is asked before each frame, so one that is false at once costs no frame.
        // After 3600 frames the wait is given up without a word.
        for (int frame = 0; frame < LONGEST_SHOW && condition(); ++frame) {
            run({}, 1);
        }
    }

    void do_deed(const Deed& deed) {
        // The deed itself passes no frame here; what it sets going is seen only once run() is
        // called.
        told_.emplace_back(std::string(deed.name) + (deed.run(field_) ? "" : " is impossible"));
    }

    void press(const std::string& words) {
        for (const std::string& word : split_text(words, ' ')) {
            const std::vector<std::string> parts = split_text(word, ':');
            // A number behind a deed is ignored: "surf:30" does the same as "surf".
            if (const Deed* deed = deed_called(parts[0])) {
                do_deed(*deed);
                continue;
            }
            // "down:48 b+up:32 a wait:30" runs 48 frames with down, 32 with both b and up, 8 with
            // a, and 30 with nothing held, 118 in all. A name that gives Button::NONE adds no
            // button, but its frames still pass.
            std::vector<Button> held;
            for (const std::string& name : split_text(parts[0], '+')) {
                if (const Button button = button_or_wait(name); button != Button::NONE) {
                    held.push_back(button);
                }
            }
            run(held, parts.size() > 1 ? number_of_text(parts[1], PRESS_FRAMES) : PRESS_FRAMES);
        }
    }

    Record write(const std::string& path) {
        // With no picture kept so far, the sheet shows the field as it stands at the end.
        if (film_.empty()) {
            film_.add(field_.picture());
        }
        Record answer = film_.write(path);
        const MapId map = field_.map().id;
        answer["map"] = std::to_string(map.group) + "/" + std::to_string(map.number);
        answer["x"] = field_.player_cell().x;
        answer["y"] = field_.player_cell().y;
        answer["facing"] = static_cast<int>(field_.player().object().facing);
        answer["frames"] = film_.frames();
        // The list is moved out, so write() is meant to be called once, after the last frame.
        answer["told"] = std::move(told_);
        return answer;
    }

private:
    Gen3Field& field_;
    Film film_;
    List told_;
};

Record field(const Call& call) {
    Games games(call);
    const std::shared_ptr<const GameData> data = games.called(call.arguments[0]);
    const auto start = spot_of(call.launch.value_of("--at"));
    // Null stands for two cases, no usable --at or a field that didn't open, and both get the same
    // refusal.
    const auto field = start ? Gen3Field::open(*data, {start->map, start->cell}) : nullptr;
    if (!field) {
        return Result::refusal(
                   "Say where to begin on a cartridge of the third generation: --at 0/1,5,6 is a "
                   "door of our own country, in Hadrune and Wenthal --at 3/1,5,6.")
            .to_record();
    }
    Play play(call, *field);
    const std::string sky = call.launch.value_of("--weather"),
                      effect = call.launch.value_of("--effect");
    const auto* weather = std::ranges::find(WIDE_WEATHERS, sky, &WideWeather::word);
    const Deed* const deed = deed_called(effect);
    // Both words are checked before a frame is played. If the effect is known or not given, the
    // weather must be the wrong one and is named; if both are wrong, the effect is named.
    if ((!sky.empty() && weather == std::end(WIDE_WEATHERS)) || (!effect.empty() && !deed)) {
        return Result::refusal("There is no " + (deed || effect.empty() ? sky : effect) + ".")
            .to_record();
    }
    const auto turns = [&] { return field->weather().is_changing(); };
    if (!sky.empty()) {
        // Waits until the weather has both changed and built up, so that the buttons are pressed
        // under the finished sky.
        field->weather().set(weather->number);
        play.run_while([&] { return turns() || field->weather().is_building(); });
    }
    play.press(call.launch.value_of("--buttons"));
    if (deed) {
        play.do_deed(*deed);
        // Eight frames pass before is_busy() is first asked; a show that takes a few frames to
        // start would otherwise be taken for one that is over.
        play.run({}, PRESS_FRAMES);
        play.run_while([&] { return is_busy(*field); });
    }
    if (!sky.empty()) {
        field->weather().set(0);
        play.run_while(turns);
        play.run({}, PRESS_FRAMES); // it gets light
    }
    return play.write(call.arguments[1]);
}

const Registered FIELD{
    {"field", "EDITION OUT.png",
     "Plays the field of a cartridge of the third generation, and tells what comes up.",
     filming(
         {{"--at 0/1,5,6",
           "begins on that map, column and row; always needed. This is a door of our own country, "
           "in Hadrune and Wenthal it is 3/1,5,6"},
          {"--buttons \"down:48 b+up:32 a wait:30\"",
           "presses them, each for so many frames; surf, waterfall, cut, smash, strength, base, "
           "fly, bike and trick_bike do what they say, and with day one passes"},
          {"--effect cut", "one of these words at the end, until it is over"},
          {"--weather rain", "comes before all that, and goes after it"}}),
     field}};

} // namespace

} // namespace tavrel::workbench
