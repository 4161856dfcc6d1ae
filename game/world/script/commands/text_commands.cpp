/*
 * Gives the script commands for texts, string buffers and menus their handlers. The get commands
 * look up a name or number and put it into the string buffer the command names, to be filled into
 * texts shown later. Menus take two steps: loadmenu stores a menu in the run, and 2dmenu or
 * verticalmenu then offers it as a question. Questions carry along run.standing_text, which
 * closetext clears, so the order of text, question and closing matters.
 */
#include "game/core/fields.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/creatures/move_data.h"
#include "game/data/creatures/trainer_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/map_data.h"
#include "game/import/text/gen2_text.h"
#include "game/world/script/command_table.h"
#include "game/world/script/deeds/belongings.h"

namespace tavrel {

namespace {

using Run = ScriptRun;
using Command = ScriptCommand;

/// What `getname` can name.
enum NameType { NAME_MIRELK = 1, NAME_MOVE = 2, NAME_ITEM = 4, NAME_TRAINER_CLASS = 7 };

// Shared by the commands with a fixed type and by getname, which takes the type from the script. A
// type without a case leaves the name empty, and the buffer is still overwritten with it.
void get_name(Run& run, int type, int number, int buffer) {
    std::string name;
    switch (type) {
        case NAME_MIRELK:
            name = run.data.creatures().species(number).name;
            break;
        case NAME_MOVE:
            name = run.data.moves().move(number).name;
            break;
        case NAME_ITEM:
            name = run.data.items().item(number).name;
            break;
        case NAME_TRAINER_CLASS:
            name = run.data.trainers().trainer_class(number).name;
    }
    run.set_text_buffer(buffer, std::move(name), "object_name",
                        {{"name_type", type}, {"index", number}});
}

void get_landmark(Run& run, int landmark, int buffer) {
    run.set_text_buffer(buffer, run.data.town_map().landmark_name(landmark), "landmark_name",
                        {{"landmark", landmark}});
}

void load_menu(Run& run, const Command& command) {
    // The bank the script runs in is tried first, then the bank of the request. The variable is
    // changed along with the second try so that the event names the bank searched last.
    int bank = run.bank();
    auto menu = run.data.facilities().script_menu(bank, command.address);
    if (!menu) {
        bank = run.request->bank;
        menu = run.data.facilities().script_menu(bank, command.address);
    }
    // A menu found in neither bank becomes a default ScriptMenu. run.menu is therefore set after
    // each load, and a menu from an earlier loadmenu can't be opened by mistake.
    run.menu = std::move(menu).value_or(ScriptMenu());
    run.emit(events::MenuLoaded{bank, command.address});
}

void open_menu(Run& run, pending::Menu::Kind kind) {
    // Opening a menu needs a loadmenu before it; without one the run fails.
    if (!run.menu) {
        return run.fail("menu_header_missing");
    }
    const ScriptMenu& loaded = *run.menu;
    // Has to come before the check for options: data that could not be decoded may have no options
    // either, and would then pass for an empty menu with the value 0.
    if (!loaded.decode_error.empty()) {
        return run.fail("menu_data_invalid", {{"details", loaded.decode_error}});
    }
    if (loaded.options.empty()) {
        run.value = 0; // there is nothing to choose
        return;
    }
    // Copies from a const reference, so this leaves the loaded menu in the run as it was. The
    // command name and the kind have to agree, which is why both come from the same parameter.
    pending::Menu menu{
        .command = kind == pending::Menu::Kind::GRID ? "2dmenu" : "verticalmenu",
        .kind = kind,
        .options = loaded.options,
        .header = pending::MenuHeader{loaded.selected, loaded.data_flags, loaded.left, loaded.top,
                                      loaded.right, loaded.bottom, loaded.rows, loaded.columns,
                                      loaded.spacing},
        .text = run.standing_text};
    run.offer(std::move(menu));
}

void repeat_text(Run& run, const Command& command) {
    constexpr int LAST = 255;
    // Just the pair 255, 255 repeats a text. With 255, 0, for example, the command does nothing
    // and the script goes on.
    if (command.value != LAST || command.value_2 != LAST) {
        return;
    }
    // The last text is remembered by bank and address, so it is read again from there and not from
    // the standing text.
    if (run.last_text) {
        run.show_text(run.last_text->bank, run.last_text->address);
    } else {
        run.fail("repeat_without_text");
    }
}

// For commands that need no work here. They still have rows, which makes them known commands
// without an effect.
void nothing(Run&, const Command&) {}

constexpr CommandRow TEXT_COMMANDS[] = {
    // What texts fill in.
    {"getmoney",
     [](Run& run, const Command& c) {
         // The buffer gets the amount as decimal digits, while the event gives it as a number
         // together with the account and the buffer.
         run.set_text_buffer(c.string_buffer, std::to_string(run.money(c.account)), "money",
                             {{"account", c.account}});
         run.emit(
             events::TextValueRequested{"money", c.account, run.money(c.account), c.string_buffer});
     }},
    {"getcoins",
     [](Run& run, const Command& c) {
         run.set_text_buffer(c.string_buffer, std::to_string(run.coins()), "coins");
         run.emit(events::TextValueRequested{"coins", 0, run.coins(), c.string_buffer});
     }},
    {"getnum",
     [](Run& run, const Command& c) {
         // Only the low byte is written: a script value of 300 becomes "44".
         run.set_text_buffer(c.string_buffer, std::to_string(run.value & 0xFF), "number");
     }},
    {"getmonname",
     [](Run& run, const Command& c) { get_name(run, NAME_MIRELK, c.mirelk, c.string_buffer); }},
    {"getitemname",
     [](Run& run, const Command& c) { get_name(run, NAME_ITEM, c.item, c.string_buffer); }},
    {"getcurlandmarkname",
     [](Run& run, const Command& c) {
         // Uses the map of the request. If that map has no data, landmark 0 is named instead.
         const Gen2WorldMap* map =
             run.data.maps().world_map(run.request->map.group, run.request->map.number);
         get_landmark(run, map ? map->location : 0, c.string_buffer);
     }},
    {"gettrainername",
     [](Run& run, const Command& c) {
         // Scripts count trainers from 1 and the parties are counted from 0, so trainer 1 reads
         // party 0. Without a party the buffer gets an empty name.
         const TrainerParty* party =
             run.data.trainers().trainer_party(c.trainer_group, c.trainer_id - 1);
         run.set_text_buffer(c.string_buffer, party ? party->name : "", "trainer_name",
                             {{"trainer_group", c.trainer_group}, {"trainer_id", c.trainer_id}});
     }},
    {"getstring",
     [](Run& run, const Command& c) {
         // The bank depends on the address, so text_bank picks it instead of run.bank(). All the
         // codes found there are decoded into the buffer.
         const ByteView codes = run.data.maps().world_text(run.text_bank(c.address), c.address);
         run.set_text_buffer(c.string_buffer,
                             Gen2Text::decode(codes, 0, codes.size(), run.data.words()), "string");
     }},
    {"getlandmarkname",
     [](Run& run, const Command& c) { get_landmark(run, c.landmark, c.string_buffer); }},
    {"gettrainerclassname",
     [](Run& run, const Command& c) {
         // The trainer group serves as the number of the class.
         get_name(run, NAME_TRAINER_CLASS, c.trainer_group, c.string_buffer);
     }},
    {"getname",
     [](Run& run, const Command& c) { get_name(run, c.name_type, c.value, c.string_buffer); }},

    // Texts.
    {"writetext", [](Run& run, const Command& c) { run.show_text(run.bank(), c.address); }},
    {"farwritetext", [](Run& run, const Command& c) { run.show_text(c.bank, c.address); }},
    {"jumptext", [](Run& run, const Command& c) { run.show_text(run.bank(), c.address, true); }},
    {"farjumptext", [](Run& run, const Command& c) { run.show_text(c.bank, c.address, true); }},
    {"jumptextfaceplayer",
     [](Run& run, const Command& c) {
         // The turn comes before the text, so that the player is already being faced when it is
         // shown.
         run.face_player();
         run.show_text(run.bank(), c.address, true);
     }},
    {"repeattext", repeat_text},
    {"waitbutton", [](Run& run, const Command& c) { run.wait_for_button(c.name); }},
    {"promptbutton", [](Run& run, const Command& c) { run.wait_for_button(c.name); }},
    {"closetext",
     [](Run& run, const Command&) {
         // yesorno, the menus and the question for a phone number copy the standing text, so one
         // that is asked after this, with no new text, carries none.
         run.standing_text.clear();
         run.emit(events::TextClosed{});
     }},
    {"itemnotify", [](Run& run, const Command&) { tell_pocket(run, run.last_item); }},
    {"pocketisfull", [](Run& run, const Command&) { tell_pocket_full(run, run.last_item); }},

    // Questions.
    {"yesorno",
     [](Run& run, const Command&) { run.ask({.command = "yesorno", .text = run.standing_text}); }},
    {"loadmenu", load_menu},
    {"2dmenu", [](Run& run, const Command&) { open_menu(run, pending::Menu::Kind::GRID); }},
    {"verticalmenu",
     [](Run& run, const Command&) { open_menu(run, pending::Menu::Kind::VERTICAL); }},

    // The text box opens and closes by itself.
    {"opentext", nothing},
    {"reanchormap", nothing},
    {"writeunusedbyte", nothing},
    {"closewindow", nothing},
};

} // namespace

std::span<const CommandRow> script_table::texts() {
    return TEXT_COMMANDS;
}

} // namespace tavrel
