/*
 * Runs mods for a command that plays, and collects what is logged and what the host refuses. The
 * constructor sets up the host and, if mods are asked for, a session; begin leads a new save
 * through that session, and tell puts the results into the answer. Without a session, begin hands
 * the save back as it is and tell adds nothing. A separate command prints the manual.
 */
#include "workbench/played_mods.h"

#include <cstdio>

#include "game/data/game_data.h"
#include "game/mods/api/mod_apis.h"
#include "game/save/save_data.h"

namespace tavrel::workbench {

PlayedMods::PlayedMods(const Call& call, TestServices& with, GameLibrary& library,
                       const std::shared_ptr<const GameData>& data)
    : host({call.folders, with.log, library, with.options, Gen2GameRuntime::check_mods(call.launch),
            data}),
      services(with.with(host)),
      game_(data->id()),
      facts_(call.folders),
      app_(with.deferred) {
    // Comes before the session, so that lines from its start are kept too. The sink holds this
    // object's address, so the object must not be copied or moved.
    with.log.add_sink([this](LogLevel, const std::string& line) { said_.emplace_back(line); });
    if (!Gen2GameRuntime::check_mods(call.launch)) {
        return;
    }
    if (!facts_.has(game_)) { // our own country need not be imported
        facts_.add(game_, {{"sha1", std::string(40, '0')}});
    }
    session_.emplace(Gen2GameRuntime::Parts{.launch = call.launch,
                                            .folders = call.folders,
                                            .facts = facts_,
                                            .log = with.log,
                                            .settings = with.settings,
                                            .rules = with.rules,
                                            .mods = host,
                                            .saves = slot_,
                                            .app = app_});
    session_->select_game(game_);
}

std::shared_ptr<Gen2SaveData> PlayedMods::begin(const std::shared_ptr<Gen2SaveData>& save) {
    if (!session_ || !save) {
        return save;
    }
    session_->begin_new_game(game_, 0, {});
    session_->announce_new_save(save, session_->take_pending_new_game().challenge);
    // Has to be set before the slot is selected, because Slot::load copies from it. Whatever was
    // changed in the save while it was announced is in that copy.
    slot_.stored = save;
    session_->select_save_slot(game_, 0);
    return session_->selected_save();
}

void PlayedMods::tell(Record& answer) const {
    if (session_) {
        answer["log"] = said_;
        answer["refused"] = host.failures();
    }
}

namespace {

Record print_manual(const Call&) {
    std::fputs(mod_manual().c_str(), stdout);
    return Result().to_record();
}

const Registered MANUAL{
    {"mods", "", "Prints the manual for people who write mods.", {}, print_manual}};

} // namespace

} // namespace tavrel::workbench
