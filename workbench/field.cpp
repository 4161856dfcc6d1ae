#include <algorithm>

#include "game/core/text.h"
#include "game/gen3/field/gen3_field.h"
#include "journey/traveller.h"
#include "workbench/command.h"
#include "workbench/film.h"

namespace tavrel::workbench {

namespace {

constexpr int PRESS_FRAMES = 8, MOST_FRAMES = 1'000'000;
constexpr int HELPER = 25; ///< whoever it is that surfs and cuts

/// Words that are no buttons.
struct Deed {
    std::string_view name;
    bool (*run)(Gen3Field& field);
};
constexpr Deed DEEDS[] = {
    {"surf", [](Gen3Field& field) { return field.surf({HELPER}); }},
    {"waterfall", [](Gen3Field& field) { return field.climb_waterfall({HELPER}); }},
    {"cut", [](Gen3Field& field) { return field.cut({HELPER}); }},
    {"smash", [](Gen3Field& field) { return field.break_rock({HELPER}); }},
    {"base", [](Gen3Field& field) { return field.open_secret_base({HELPER}); }},
    {"fly", [](Gen3Field& field) { return field.fly({HELPER}, {field.map().id}); }},
    {"bike", [](Gen3Field& field) { return field.ride(Gen3PlayerState::FAST_BIKE); }},
    {"trick_bike", [](Gen3Field& field) { return field.ride(Gen3PlayerState::TRICK_BIKE); }},
};

/// What is told of a frame, if it says more than that somebody has moved.
std::string told_of(const Gen3Request& request) {
    using Kind = Gen3Request::Kind;
    switch (request.kind) {
        case Kind::SOUND:
            return "sound " + std::string(request.name);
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

Record field(const Call& call) {
    Games games(call);
    const std::shared_ptr<const GameData> data = games.called(call.arguments[0]);
    const auto start = spot_of(call.launch.value_of("--at"));
    const auto field = data && start ? Gen3Field::open(*data, {start->map, start->cell}) : nullptr;
    if (!field) {
        return Result::refusal(
                   "Say where to begin on a cartridge of the third generation: --at "
                   "GROUP/MAP,x,y.")
            .to_record();
    }
    Film film(call, 0);
    List told;
    for (const std::string& word : split_text(call.launch.value_of("--buttons"), ' ')) {
        const std::vector<std::string> parts = split_text(word, ':');
        if (const auto* deed = std::ranges::find(DEEDS, parts[0], &Deed::name);
            deed != std::end(DEEDS)) {
            told.emplace_back(parts[0] + (deed->run(*field) ? "" : " is impossible"));
            continue;
        }
        std::vector<Button> held;
        for (const std::string& name : split_text(parts[0], '+')) {
            if (const Button button = button_called(name); button != Button::NONE) {
                held.push_back(button);
            }
        }
        const std::int64_t frames =
            parts.size() > 1 ? number_of_text(parts[1], PRESS_FRAMES) : PRESS_FRAMES;
        for (std::int64_t frame = 0; frame < frames && film.frames() < MOST_FRAMES; ++frame) {
            const std::span<const Button> pressed(held.data(), frame == 0 ? held.size() : 0);
            for (const Gen3Request& request : field->advance_frame(held, pressed)) {
                if (std::string text = told_of(request); !text.empty()) {
                    told.emplace_back(std::move(text));
                }
            }
            film.frame([&] { return field->picture(); });
        }
    }
    if (film.empty()) {
        film.add(field->picture());
    }
    Record answer = film.write(call.arguments[1]);
    const MapId map = field->map().id;
    answer["map"] = std::to_string(map.group) + "/" + std::to_string(map.number);
    answer["x"] = field->player_cell().x;
    answer["y"] = field->player_cell().y;
    answer["facing"] = static_cast<int>(field->player().object().facing);
    answer["told"] = std::move(told);
    return answer;
}

const Registered COMMAND{
    {"field", "EDITION OUT.png",
     "Plays the field of a cartridge of the third generation (--at GROUP/MAP,x,y, --buttons "
     "\"down:48 b+up:32 a wait:30\", where surf, waterfall, cut, smash, base, fly, bike and "
     "trick_bike "
     "are words too, --every N for a film, --columns N, --scale N) and tells what comes up.",
     field}};

} // namespace

} // namespace tavrel::workbench
