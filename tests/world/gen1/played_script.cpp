/*
 * Builds two small maps that lead into each other, starts a world on the first and plays its
 * scripts to their end. Talking, looking around and running nodes each start a script and hand
 * over to play(), which answers whatever waits until nothing is held any more, and collects the
 * words on the way.
 */
#include "tests/world/gen1/played_script.h"

#include "game/core/json.h"
#include "game/core/text.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/script/script_result.h"

namespace tavrel {

PlayedScript::PlayedScript(std::string_view edition) : country(edition) {
    house.tileset = 4;
    here.events.warps = {{.cell = {6, 6}, .destination = 0, .map = HOUSE}};
    house.events.warps = {{.cell = {2, 3}, .destination = 0, .map = HERE},
                          {.cell = {4, 3}, .destination = 0, .map = HERE}};
}

void PlayedScript::text(int id, std::string_view stored) {
    // Texts may come in any order: text(3) first makes room for 1 and 2. The id must be at least
    // 1, as it is stored at id - 1.
    if (std::ssize(here.texts) < id) {
        here.texts.resize(static_cast<std::size_t>(id));
    }
    here.texts[static_cast<std::size_t>(id - 1)] = boost::json::parse(stored);
}

ObjectEvent& PlayedScript::person(Cell cell, int text) {
    return here.events.objects.emplace_back(ObjectEvent{.cell = cell, .sprite = 1, .text = text});
}

void PlayedScript::open(Cell cell, int facing) {
    add_map(country.cartridge(), here);
    add_map(country.cartridge(), house);
    WorldParts parts;
    auto scripts = std::make_unique<Gen1MapScripts>();
    // The pointer is taken before the scripts are moved away; the object itself stays where it is.
    scripts_ = scripts.get();
    parts.gen1_scripts = std::move(scripts);
    country.open(HERE, cell, {}, std::move(parts));
    country->player.name = "ANA";
    country->rival_name = "BO";
    country->player.facing = facing;
    // Comes last, so that scripts which run on entering find the names and the facing in place.
    dispatch_map_entry(*country);
}

std::string PlayedScript::talk() {
    return play(interact(world()));
}

std::string PlayedScript::look_around() {
    return play(dispatch_sight_events(world()));
}

std::string PlayedScript::run(std::string_view nodes) {
    // Boost.JSON stops at a depth of 32 by default, too little for deeply nested arms.
    HiddenEvent event{.cell = {},
                      .row = {{"script", boost::json::parse(nodes, {}, {.max_depth = 100})}}};
    return play(world().gen1_scripts->run_hidden_event(world(), event));
}

std::string PlayedScript::play(ScriptResults results) {
    constexpr int PATIENCE = 100;
    std::vector<std::string> told;
    // The bound ends a script that would ask for ever.
    for (int answers = 0; answers < PATIENCE && world().gen1_scripts->holding(); ++answers) {
        // A copy, since the calls below move the script on while its text is still in use.
        const Pending pending = *pending_script_input(world());
        if (const auto* text = std::get_if<pending::Text>(&pending)) {
            told.push_back(text->text);
            results = run_event_queue(world(), true);
        } else if (const auto* choice = std::get_if<pending::Choice>(&pending)) {
            told.push_back(choice->text + "?");
            int chosen = 0;
            if (!choices.empty()) {
                chosen = choices.front();
                choices.pop_front();
            }
            results = choose_script_input(world(), chosen);
        } else if (const auto* request = std::get_if<RuntimeRequest>(&pending)) {
            // Told without the last part of its kind; a kind without an underscore stays whole.
            told.emplace_back(request->kind().substr(0, request->kind().rfind('_')));
            // The callback gets the usual answer and changes only what it cares about.
            RuntimeAnswer given = form_of(*request).usual(*request);
            if (answer) {
                answer(*request, given);
            }
            results = complete_runtime_request(world(), given);
        } else if (std::get_if<pending::Button>(&pending)) {
            results = run_event_queue(world(), true);
        } else {
            results = finish_script_waits(world());
        }
    }
    return join_texts(told, " / ");
}

} // namespace tavrel
