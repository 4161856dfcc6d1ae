/*
 * Imports composed cartridges of generation 2 editions and reads the result back through the
 * game's own data classes. One test pins known values from the maps, scripts, tilesets and sprites
 * of two editions; the other walks the world scripts of three editions and asks that what they
 * name can be fetched and decoded. Both open the imported cache as a TestGame and follow pairs of
 * bank and address from an event or key to a script, and from there to texts, movements or menus.
 * The flag `third`, true for quenloe alone, selects the opcode numbering and must go along with
 * every script that is decoded.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "cartridge_kit/imported_cartridge.h"
#include "game/core/text.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/map_data.h"
#include "game/gen2/script/movement.h"
#include "game/gen2/script/script_opcodes.h"
#include "game/gen2/script/world_script.h"
#include "test_game/test_game.h"

namespace tavrel {
namespace {

using testing::StartsWith;

std::vector<std::string> operations_of(const Gen2WorldTileset& tileset) {
    std::vector<std::string> names;
    for (const Value& command : tileset.animation_commands) {
        names.push_back(text_of(as_record(command), "operation"));
    }
    return names;
}

template <typename Event>
const Event& event_at(const std::vector<Event>& events, Cell cell) {
    const auto found = std::ranges::find(events, cell, &Event::cell);
    // When no event stands on the cell, at(size()) throws std::out_of_range, so the test fails
    // here instead of reading past the end.
    return found == events.end() ? events.at(events.size()) : *found;
}

// What the country's files say comes back out of an imported cartridge.
TEST(WorldImport, BringsTheCountryBack) {
    for (const char* id : {"belvan", "quenloe"}) {
        SCOPED_TRACE(id);
        const bool third = std::string_view(id) == "quenloe";
        const ImportedCountry imported = import_country_maps(id);
        // ASSERT leaves the whole test, so a failed import of belvan also keeps quenloe from being
        // tried.
        ASSERT_TRUE(imported) << imported.message;
        const TestGame game(imported.cache);
        EXPECT_EQ(game->maps().map_count(), third ? 388 : 368);

        const Gen2WorldMap& road = *game->maps().world_map(24, 3);
        EXPECT_EQ(road.environment, 2);
        EXPECT_EQ(road.width_blocks, 10);
        EXPECT_EQ(road.height_blocks, 20);
        EXPECT_EQ(road.collision_at(8, 1), 0x71); // the gate
        EXPECT_EQ(road.collision_at(2, 5), 0x18); // tall grass
        EXPECT_EQ(road.block_at(1, 2), 3);        // which can be cut, and so can a sapling
        EXPECT_EQ(road.block_at(7, 7), 91);
        ASSERT_EQ(road.connections.size(), 1u);
        EXPECT_EQ(road.connections[0].direction, DOWN);
        EXPECT_EQ(road.connections[0].map.number, 4);
        EXPECT_EQ(road.connections[0].length, 10);

        const int bank = road.events.bank;
        // Events stand on a finer grid than blocks: x = 16 below would lie outside a road that is
        // 10 blocks wide.
        const BackgroundEvent& sign = event_at(road.events.bg_events, {8, 21});
        // The scan turns the sign's bytes into lists of addresses. It must find exactly one text,
        // whose address then leads to the string in the same bank.
        const ScriptReferences says = Gen2WorldScript::scan_references(
            game->maps().world_script(bank, sign.script), bank, third);
        ASSERT_EQ(says.texts.size(), 1u);
        EXPECT_THAT(game->maps().world_text_string(bank, says.texts[0].address).text,
                    StartsWith("KETTLE POND"));

        const ObjectEvent& oda = event_at(road.events.objects, {14, 21});
        EXPECT_EQ(oda.sight_range, 4);
        ASSERT_TRUE(oda.trainer);
        EXPECT_EQ(oda.trainer->group, 25);
        // A trainer's script address leads to the trainer's own data, and the script for after the
        // battle starts 12 bytes further on. That data is already parsed into `trainer`, which is
        // why world_script has no bytes for the address below.
        EXPECT_EQ(oda.trainer->after_script, oda.script + 12);
        EXPECT_THAT(game->maps().world_text_string(bank, oda.trainer->win_text.address).text,
                    StartsWith("Everybody is"));
        EXPECT_TRUE(game->maps().world_script(bank, oda.script).empty()); // read already

        const ObjectEvent& balls = event_at(road.events.objects, {16, 14});
        EXPECT_EQ(balls.object_type, 1);
        // For this object the bytes at the script address are read as plain data, and the second
        // one is the quantity.
        EXPECT_EQ(game->maps().world_script(bank, balls.script)[1], 5); // five of them

        // The lighthouse is locked: a step leads to a script, and that to one step back.
        const Gen2WorldMap& town = *game->maps().world_map(24, 4);
        EXPECT_EQ(town.scripts.scenes.size(), 3u);
        // Script and movement addresses mean something only together with a bank, so the town's
        // own bank goes into each lookup of this chain.
        const int home = town.events.bank;
        const ScriptReferences asks = Gen2WorldScript::scan_references(
            game->maps().world_script(home, event_at(town.events.coord_events, {17, 17}).script),
            home, third);
        ASSERT_EQ(asks.movements.size(), 1u);
        const DecodedMovement back =
            Gen2WorldMovement::decode(game->maps().world_movement(home, asks.movements[0].address));
        ASSERT_EQ(back.commands.size(), 1u);
        EXPECT_EQ(back.commands[0].kind, "step");

        const Gen2WorldTileset& land = *game->tilesets().world_tileset(1);
        // The whole list is compared, so the order counts too: the scroll has to stand between
        // reading the buffer and writing it back.
        EXPECT_EQ(
            operations_of(land),
            (std::vector<std::string>{"water", "wait", "flower", "wait", "timer_8", "wait",
                                      "whirlpool", "whirlpool", "whirlpool", "whirlpool",
                                      "read_buffer", "scroll_vertical", "write_buffer", "done"}));
        // One byte for each pixel: 224 tiles of 8 by 8 pixels make 14336 entries, and the flower
        // below is a single tile of 64.
        EXPECT_EQ(game->tilesets().world_tileset_indices(1).size(), 224u * 64);
        EXPECT_EQ(game->tilesets().world_animation_asset("flower").size(), 64u);
        // Palette 89 exists in the third edition only, so being empty must be the opposite of
        // `third`.
        EXPECT_EQ(game->tilesets().world_palette(89).empty(), !third);
        EXPECT_EQ(game->tilesets().map_group_roof(24) < 0, false);
        // A map group without a roof answers -1, while group 24 above has to give a real number.
        EXPECT_EQ(game->tilesets().map_group_roof(5), -1);

        EXPECT_EQ(game->sprites().overworld_sprite_count(), third ? 102 : 95);
        EXPECT_EQ(game->sprites().overworld_sprite(1)->tiles, 24);
        EXPECT_EQ(game->sprites().overworld_sprite_indices(1).size(), 24u * 64);
        EXPECT_EQ(game->sprites().mon_menu_icon(4), 15); // the kiln fox
        EXPECT_EQ(game->sprites().overworld_effect("heal_machine")->colors.size(), 4u);
        EXPECT_EQ(game->sprites().overworld_effect("thyrwen") != nullptr, third);

        // The game itself comes here from a bookshelf.
        const auto shelf = game->maps().world_standard_script(3);
        ASSERT_TRUE(shelf);
        EXPECT_EQ(Gen2WorldScript::command_at(shelf->data, 0, third).name, "jumptext");
        EXPECT_FALSE(game->maps().world_standard_script(third ? 52 : 46));
    }
}

/// What a script names and the imported game does not have, or cannot read.
std::string missing_in(const GameData& game, int bank, ByteView script, bool third) {
    // Complaints are gathered so that one failing script lists all that it lacks, and an empty
    // string means that nothing is missing. Only a command that cannot be decoded returns early,
    // since without a sound width the next command cannot be found.
    std::string missing;
    const auto expect = [&](bool there, const char* what, BankedAddress at) {
        missing += there ? "" : std::string(what) + " " + Gen2WorldScript::pointer_key(at) + "; ";
    };
    ScriptCommand command;
    // The test for 0 lets the first command be read before `command` holds an opcode. Later the
    // step runs before the condition, so the command just read gives both the width to skip and
    // the answer whether another follows: widths 3 and 1 put the reads at 0, 3 and 4.
    for (std::int64_t at = 0; at == 0 || Gen2WorldScript::continues_after(command.opcode, third);
         at += command.width) {
        command = Gen2WorldScript::command_at(script, at, third);
        if (!command.ok) {
            return missing + command.reason + " at " + std::to_string(at);
        }
        if (command.opcode == Gen2WorldScript::LOADMENU) {
            // The command holds an address without a bank, so the script's own bank is used. A
            // menu without options counts as missing.
            const auto menu = game.facilities().script_menu(bank, command.address);
            expect(menu && !menu->options.empty(), "menu", {bank, command.address});
        }
    }
    // From here on each reference brings its own bank, which need not be the script's.
    const ScriptReferences names = Gen2WorldScript::scan_references(script, bank, third);
    for (const BankedAddress at : names.scripts) {
        expect(!game.maps().world_script(at.bank, at.address).empty(), "script", at);
    }
    TextContext context;
    // Gives the text decoder a way to fetch text from another banked address. It holds `game` by
    // reference, which outlives the context.
    context.far = [&](BankedAddress at) { return game.maps().world_text(at.bank, at.address); };
    for (const BankedAddress at : names.texts) {
        expect(game.maps().world_text_string(at.bank, at.address, context).ok, "text", at);
    }
    for (const BankedAddress at : names.movements) {
        expect(Gen2WorldMovement::decode(game.maps().world_movement(at.bank, at.address)).ok,
               "movement", at);
    }
    // Data is looked up in the same store as scripts, and an empty view again means that nothing
    // was imported for the address.
    for (const BankedAddress at : names.data) {
        expect(!game.maps().world_script(at.bank, at.address).empty(), "data", at);
    }
    for (const BankedAddress at : names.command_queues) {
        expect(!game.maps().world_command_queue(at.bank, at.address).empty(), "command queue", at);
    }
    return missing;
}

// Whoever is spoken to or called says something, in the numbering of every edition.
TEST(WorldImport, EveryScriptFindsWhatItNames) {
    for (const char* id : {"belvan", "corrith", "quenloe"}) {
        const TestGame game(imported_cartridge(id));
        const std::vector<std::string> keys = game->maps().world_script_keys();
        // Without this an import that brought no scripts would pass, because the loop below would
        // have nothing to check.
        EXPECT_GT(keys.size(), 100u);
        for (const std::string& key : keys) {
            // A key is a decimal bank, a colon and a hexadecimal address: "10:4A2F" gives bank 10
            // and address 18991.
            const std::vector<std::string> place = split_text(key, ':');
            const int bank = std::stoi(place[0]), address = std::stoi(place[1], nullptr, 16);
            EXPECT_EQ(missing_in(*game, bank, game->maps().world_script(bank, address),
                                 std::string_view(id) == "quenloe"),
                      "")
                << id << " " << key;
        }
    }
}

} // namespace
} // namespace tavrel
