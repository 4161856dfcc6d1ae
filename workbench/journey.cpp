/*
 * Plays a written story on a cartridge, films it, and answers with how it ended, how long it took
 * and who is in the party. After each frame the journey calls back, which closes the frame for the
 * sound and offers it to the film. If the story ended well and --keep is given, its last save goes
 * into a slot on disk.
 */
#include "journey/journey.h"

#include "game/core/handheld.h"
#include "game/save/save_data.h"
#include "game/save/save_store.h"
#include "game/world/state/party_summary.h"
#include "workbench/command.h"
#include "workbench/film.h"
#include "workbench/heard_sounds.h"

namespace tavrel::workbench {

namespace {

Result keep(const Call& call, Journey& journey, const GameData& data) {
    if (!journey.kept()) {
        return Result::refusal("The story never saves.");
    }
    Gen2SaveStore store(call.folders.user / "save_slots", journey.services.clock,
                        journey.services.log);
    // A copy, so that setting the slot leaves the journey's own save as it was.
    Gen2SaveData save = *journey.kept();
    save.slot = call.number("--keep", 0);
    return store.save(save, data);
}

Record film_journey(const Call& call) {
    Games games(call);
    const std::shared_ptr<const GameData> data = games.called(call.arguments[0]);
    const std::string story = read_story(call.arguments[1]);
    if (story.empty()) {
        return Result::refusal("\"" + call.arguments[1] + "\" tells no story.").to_record();
    }
    Film film(call, 120);
    HeardSounds heard(call);
    Journey journey(data, heard.port());
    journey.services.options.screen_fill = true;
    // The callbacks hold references to film and heard, which are declared before the journey and
    // so outlive it.
    journey.after_frame = [&] {
        heard.end_frame();
        // The screen is only flattened for a frame that the film keeps.
        film.frame([&] { return flatten(journey.screen().frame(call.window())); });
    };
    journey.waits_for_sound = [&] { return heard.keeps_waiting(); };
    const Result end = journey.play(story);
    Record answer = end.to_record();
    answer["frames"] = film.frames();
    heard.tell(answer);
    answer["minutes"] = film.frames() / FRAMES_PER_SECOND / 60;
    // A story that stops before the game has begun has no party to ask for.
    if (journey.has_begun()) {
        List party;
        for (const PartySummary::Member& member : journey.screen().stage().world.party->members) {
            party.emplace_back(member.name + " " + std::to_string(member.level));
        }
        answer["party"] = std::move(party);
    }
    if (end && !call.launch.value_of("--keep").empty()) {
        const Result kept = keep(call, journey, *data);
        // A failed save overrides the story's good end, so the whole answer is then not ok.
        answer["ok"] = kept.ok;
        answer["kept"] = kept.to_record();
    }
    // At the usual pace the first picture kept is that of frame 120, so a shorter story leaves
    // none and no sheet is written.
    if (!film.empty()) {
        print(film.write(call.arguments[2]));
    }
    return answer;
}

const Registered JOURNEY{
    {"journey", "GAME FILE.txt OUT.png", "Plays a story, as those in tests/journey, and films it.",
     filming({{"--keep 0",
               "leaves what the story has saved last in that slot of --home, for the window"},
              SIZE,
              HEARD}),
     film_journey}};

} // namespace

} // namespace tavrel::workbench
