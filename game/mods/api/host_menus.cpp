/*
 * Takes in what mods add to the player's menus, pages and views. Entries, party rows, stats pages
 * and pages go to menu_entries, renderers to view_registry, each with the mod's id and an id that
 * the script chose. Functions in those objects are not called here: the objects are kept, and the
 * menus and the screen call them when they need them. What registering gives passes through
 * told(), and the answer names the id again.
 */
#include "game/mods/api/host_topics.h"
#include "game/mods/api/mod_apis.h"
#include "game/mods/host/mod_host.h"

namespace tavrel {

namespace {

// Both kinds of renderer differ only in the surface. Argument 2 is the constructor, which is
// handed on and not called, so a view costs nothing until it is wanted; argument 1 is the view's
// id and argument 3 the label.
void add_renderer(ModCall& call, ModViewRegistry::Surface surface) {
    answer_result(call,
                  told(call, host(call).view_registry.add(surface, call.mod(), call.text(1),
                                                          call.object(2), call.text(3))),
                  call.text(1));
}

// The help texts are the contract with the scripts: they name the functions and fields that the
// program looks for in an object. Change them along with the code that calls those functions.
constexpr ModMethod MENUS[] = {
    {"register_menu_entry", "(menu, id, entry) -> result",
     "menu \"start_menu\": entry has a label and either handler(), after which the menu stays "
     "open, "
     "or an action "
     "\"OPEN_TOBRIXS_PC\", "
     "\"OPEN_PC\" or \"OPEN_MOD_PAGE\" with a page; visible(context) may hide it, and knows the "
     "party_count. \"pack_pocket\": "
     "label and pocket, from 5; the pack shows it last, and no label. \"mart\": label, item, "
     "perhaps price and available(mart), which knows the shop's variant, label, map_group, "
     "map_number and items.",
     [](ModCall& call) {
         // Argument 3 is read twice: as an object, whose functions such as handler() and visible()
         // can be called later, and as a record with its plain fields, such as label and pocket.
         // The answer names argument 2, the entry's id, since argument 1 is the menu.
         answer_result(
             call,
             told(call, host(call).menu_entries.add_entry(call.mod(), call.text(1), call.text(2),
                                                          call.object(3), call.record(3))),
             call.text(2));
     }},
    {"register_party_member_menu", "(id, row) -> result",
     "row: label(position) gives its text, empty to hide it; handler(position) is called when it "
     "is chosen, and the party stays on the screen. Positions count from 1.",
     [](ModCall& call) {
         // Only the object is needed, because label and handler are both functions and are asked
         // anew for each position.
         answer_result(call,
                       told(call, host(call).menu_entries.add_member_row(call.mod(), call.text(1),
                                                                         call.object(2))),
                       call.text(1));
     }},
    {"register_stats_page", "(id, page) -> result",
     "page: build(creature) gives a list of {text=, cell={x, y}} or {divider=column}. Two at most.",
     [](ModCall& call) {
         // The limit of two pages is not counted here; add_stats_page() has to refuse what goes
         // beyond it.
         answer_result(call,
                       told(call, host(call).menu_entries.add_stats_page(call.mod(), call.text(1),
                                                                         call.object(2))),
                       call.text(1));
     }},
    {"register_page", "(id, page) -> result",
     "page: rows() gives a list of {label=, detail=, icon=, locked=}; title; after_credits shows "
     "it when the credits have ended. Else the player opens it by a row of the START menu: no call "
     "does, and so no control.",
     [](ModCall& call) {
         // Again both forms of one argument: rows() has to stay callable, while title and
         // after_credits are fields.
         answer_result(call,
                       told(call, host(call).menu_entries.add_page(call.mod(), call.text(1),
                                                                   call.object(2), call.record(2))),
                       call.text(1));
     }},
    {"register_world_renderer", "(view, constructor, label) -> result",
     "constructor() gives an object with draw(canvas), set_world(world), set_time_of_day(number), "
     "refresh(), and refresh_animation(), called when tiles that move by themselves have moved. It "
     "may also offer uses_hardware_viewport(), false to draw on the whole window in place of the "
     "handheld's picture, set_effects(effects), set_actors(actors), set_encounters(encounters), "
     "set_draw_list(rows, reach) with all that is drawn over the map, draw_reach_pixels(), how far "
     "beyond the picture those rows shall reach, set_native_size(width, height) of the window, "
     "set_screen_rect(x, y, width, height) of the handheld's picture there, set_fade(order, "
     "white), set_transition(cells, tile, palette, figures, opponent, order, sources) with each "
     "picture in which the map gives way to a battle, and clear_transition() after them, "
     "set_text_box_rect(x, y, width, height), set_interface_masked(flag), "
     "interface_opacity() and handle_world_input(event), which is true to keep the event from the "
     "game: {kind=, code=, pressed=, value=, x=, y=}; the code of a key is its name. What is one "
     "of the handheld's eight buttons never comes there.",
     [](ModCall& call) { add_renderer(call, ModViewRegistry::WORLD); }},
    {"register_battle_renderer", "(view, constructor, label) -> result",
     "The same for battles: draw(canvas), set_battle_data(data), set_view(view), refresh(). If "
     "set_battle_data answers false, the program draws. Input comes to handle_battle_input(event) "
     "while no menu is open.",
     [](ModCall& call) { add_renderer(call, ModViewRegistry::BATTLE); }},
    {"view_ids", "() -> list", "The views that the player can choose; \"gen2\" is the program's.",
     [](ModCall& call) {
         // The ids are copied into a List, the form in which values go to a script.
         const auto ids = host(call).view_registry.view_ids();
         call.answer(List(ids.begin(), ids.end()));
     }},
    {"selected_view", "() -> view", "",
     [](ModCall& call) { call.answer(host(call).view_registry.selected_view()); }},
    {"select_view", "(view) -> result", "",
     [](ModCall& call) {
         // Does not pass through told(), unlike the registering methods. The answer names the view
         // that was asked for, also when it was refused.
         answer_result(call, host(call).view_registry.select_view(call.text(1)), call.text(1));
     }},
};

} // namespace

// Points into the table above, which nothing outside can name.
constinit const std::span<const ModMethod> HOST_MENUS{MENUS};

} // namespace tavrel
