#include "game/mods/api/mod_apis.h"

#include "game/mods/api/host_topics.h"

namespace tavrel {

namespace {

const ModTopic HOST_TOPICS[] = {
    {"General", HOST_GENERAL},
    {"Menus, pages and views", HOST_MENUS},
    {"Settings and controls", HOST_SETTINGS},
    {"Creatures, items, moves and texts", HOST_CHANGES},
    {"What happens in the game", HOST_EVENTS},
    {"What shall happen", HOST_REQUESTS},
    {"Rules", HOST_RULES},
};

constexpr const char* INTRODUCTION =
    R"(# Writing mods

A mod is a folder in `mods`, below your own things, with a `mod.json`:

    {"id": "night-lamp", "name": "Night lamp", "version": "1.0.0", "api_version": 60,
     "entry": "main.lua"}

It may also name `description`, `icon`, `thumbnail`, `dependencies` ({"other-mod": "^1.2.0"}),
`games` (["quenloe"]), `menu_path` (categories for its settings) and `pack`, a .zip that holds its
files. The entry is a script in Lua 5.4 that returns an object with `register`:

    local lamp = {}

    function lamp:register(host, mod)
        host:register_option({key = "light", label = "LIGHT", values = {1, 2, 3}})
        host:subscribe("world", function(result) print(result.status) end)
    end

    return lamp

Operations of objects that you hand over are called on the object: write them with a colon. What you
get is a copy of some data or one of the things below, whose methods are all that can be done with
it; `alive()` says whether it is still there. Cells are {x, y}. Registrations and requests answer
{ok=, reason=, detail=}.

Scripts see the plain functions of Lua, `require` for the mod's own files, and `print`, which writes
to the program's log. They have no other files, no processes and no network. A call that fails or
takes too long is stopped: the log and the launcher name it, and the game goes on by its own rules.
)";

} // namespace

constinit const ModApi MOD_HOST_API{"host", "What register(host, mod) gets.", HOST_TOPICS};

std::span<const ModApi* const> mod_apis() {
    static constexpr const ModApi* APIS[] = {&MOD_HOST_API,  &MOD_WORLD_API, &MOD_DATA_API,
                                             &MOD_SAVE_API,  &MOD_TURN_API,  &MOD_BATTLE_API,
                                             &MOD_CANVAS_API};
    return APIS;
}

std::string mod_manual() {
    std::string page = INTRODUCTION;
    for (const ModApi* const api : mod_apis()) {
        page += std::string("\n## ") + api->name + "\n\n" + api->help + "\n";
        for (const ModTopic& topic : api->topics) {
            page += *topic.title ? std::string("\n### ") + topic.title + "\n\n" : "\n";
            for (const ModMethod& method : topic.methods) {
                page += std::string("- `") + api->name + ":" + method.name + method.form + "`";
                page += *method.help ? std::string("  \n  ") + method.help + "\n" : "\n";
            }
        }
    }
    return page;
}

void answer_result(ModCall& call, const Result& result, const std::string& id) {
    Record answer = result.to_record();
    if (result.ok && !id.empty()) {
        answer["id"] = id;
    }
    call.answer(answer);
}

} // namespace tavrel
