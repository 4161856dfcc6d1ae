#include "workbench/played_mods.h"

#include <cstdio>

#include "game/data/game_data.h"
#include "game/mods/api/mod_apis.h"
#include "services/game_runtime.h"

namespace tavrel::workbench {

PlayedMods::PlayedMods(const Call& call, TestServices& with, GameLibrary& library,
                       const GameData& data)
    : host({call.folders, with.log, library, with.options,
            Gen2GameRuntime::check_mods_in(call.launch.arguments)}),
      services(with.with(host)),
      asked_(Gen2GameRuntime::check_mods_in(call.launch.arguments).has_value()) {
    with.log.add_sink([this](LogLevel, const std::string& line) { said_.emplace_back(line); });
    if (asked_) {
        host.set_target_game(data.id());
        host.discover();
        host.load_discovered();
    }
}

void PlayedMods::tell(Record& answer) const {
    if (asked_) {
        answer["log"] = said_;
        answer["refused"] = host.failures();
    }
}

namespace {

Record print_manual(const Call&) {
    std::fputs(mod_manual().c_str(), stdout);
    return Result().to_record();
}

const Registered COMMAND{{"mods", "",
                          "Prints the page for people who write mods: all that a script can call.",
                          print_manual}};

} // namespace

} // namespace tavrel::workbench
