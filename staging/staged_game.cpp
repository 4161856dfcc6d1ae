/*
 * Writes a mod of its own into the user's mods folder, starts a new journey with it loaded, and
 * puts that journey into named situations. The constructor comes first, then begin(), then show()
 * as often as wanted; showing the same name again raises a counter by which a situation can go on
 * where it stopped. The other methods are steps for the situations, and notes gather on the stage
 * until the next show().
 */
#include "staging/staged_game.h"

#include <algorithm>

#include "game/core/files/files.h"
#include "game/data/game_data.h"
#include "game/rom/rom_registry.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/state/world_state.h"
#include "staging/situation.h"
#include "staging/stagehand.h"

namespace tavrel {
namespace {

constexpr std::string_view MOD = "staged";

void install_stagehand(const std::filesystem::path& mods) {
    const std::filesystem::path folder = mods / MOD;
    make_folder(folder);
    write_file(folder / "mod.json",
               std::string_view(R"({"id": "staged", "version": "1.0.0", "api_version": 60,)"
                                R"( "entry": "main.lua"})"));
    write_file(folder / "main.lua", staging::STAGEHAND);
}

} // namespace

// journey is declared before mods_, so its services exist when mods_ is built from them. The
// folder is filled here, before begin() has the mods discovered.
StagedGame::StagedGame(std::shared_ptr<const GameData> data, GameLibrary& library, SoundPort& heard)
    : journey(data, heard),
      id_(data->id()),
      mods_({journey.services.folders, journey.services.log, library, journey.services.options}) {
    install_stagehand(journey.services.folders.user / "mods");
    journey.mods = &mods_;
}

// The old journey ends before its mods are reset. Clearing last_ makes the next show() count from
// 1.
Result StagedGame::begin(const std::string& place) {
    journey.end();
    last_.clear();
    mods_.reset();
    mods_.set_target_game(id_);
    mods_.discover();
    mods_.load_discovered();
    const bool gen1 = mods_.desk.generation() == RomRegistry::GEN1;
    return journey.play("begin " + (!place.empty() ? place : gen1 ? "0/3 12 18" : "10/10 12 18"));
}

Result StagedGame::show(std::string_view situation, const std::vector<std::string>& with) {
    const std::vector<Situation> all = situations();
    const auto asked = std::ranges::find(all, situation, &Situation::name);
    if (asked == all.end()) {
        return Result::refusal("There is no situation \"" + std::string(situation) + "\".");
    }
    // Counted before the situation runs, since it may read times(): surf_use twice gives 1, then
    // 2, and another name in between starts again at 1.
    times_ = last_ == situation ? times_ + 1 : 1;
    last_ = situation;
    stage().notes.clear();
    asked->stage(*this, StagingWishes(asked->arguments, with));
    return Result::success();
}

std::string StagedGame::last_note() {
    return stage().notes.empty() ? std::string() : stage().notes.back();
}

void StagedGame::frames(int count) {
    for (; count > 0; --count) {
        journey.frame(Button::NONE);
    }
}

// A condition that already holds costs no frame; otherwise it is asked again after each one, until
// the limit is spent.
bool StagedGame::wait(const std::function<bool()>& happened, int most) {
    for (; !happened() && most > 0; --most) {
        frames(1);
    }
    return happened();
}

void StagedGame::press(Button button, int times) {
    constexpr int ANSWER = 16;
    for (; times > 0; --times) {
        journey.press(button);
        frames(ANSWER);
    }
}

void StagedGame::end_fades() {
    wait([this] { return !stage().transition.active(); });
}

bool StagedGame::has_party(const char* otherwise, std::size_t members) {
    const bool enough = save().party.size() >= members;
    if (!enough) {
        note(otherwise);
    }
    return enough;
}

void StagedGame::own(int item, int count) {
    state().apply_changes({.items = {{item, count}}});
}

Value StagedGame::ask_mod(const std::string& operation, const ModArguments& with) {
    return mods_.ask_mod(std::string(MOD), operation, with);
}

} // namespace tavrel
