/*
 * Carries the player, the place, the story, the pack and the day care between a first-generation
 * battery file and the game's own save structures. Reading goes by fixed offsets: the place comes
 * first, because a place that does not exist swaps the whole snapshot for a new game's, and the
 * world values are put in afterwards. Writing gets a second save, `there`, read from the same
 * bytes, and several writers leave their bytes alone where the two agree, so that odd but harmless
 * encodings survive. What cannot be carried over goes to the shared context, as a refusal when
 * writing and as something left out when reading.
 */
#include "game/save/battery/gen1_sram_world.h"

#include <tuple>

#include "game/data/creatures/item_data.h"
#include "game/data/world/map_data.h"
#include "game/gen1/layout/editions.h"
#include "game/gen1/layout/field/events.h"
#include "game/gen1/layout/field_effects.h"
#include "game/gen1/layout/maps.h"
#include "game/gen1/layout/species.h"
#include "game/growth/stored_mon.h"
#include "game/rom/rom_registry.h"
#include "game/save/battery/gen1_sram_mons.h"
#include "game/save/battery/gen1_sram_places.h"
#include "game/world/state/progress.h"
#include "game/world/state/world_spawn.h"

namespace tavrel {

namespace {

using namespace Gen1SramPlaces;

constexpr int SPECIES_COUNT = Gen1Layout::SPECIES_COUNT, BADGES = Gen1Layout::BADGE_COUNT,
              MAX_STACK = 99, MAX_ITEM = 254, LIST_END = 255;
constexpr int BIKE_BIT = 1 << Gen1Layout::ALWAYS_ON_BIKE_BIT;
constexpr int FIRST_OF_SPECIES = 1;

/// The handheld's address of the map's first block, and the blocks around a map.
constexpr int OVERWORLD_MAP = 0xC6E8, MAP_BORDER = Gen1Layout::MAP_BORDER_BLOCKS;

/// In the order of the file's numbers.
constexpr MovementMode MOVEMENTS[] = {MovementMode::WALK, MovementMode::BIKE, MovementMode::SURF};

// Decides whether the companion bytes, the third-edition flag runs and the third-edition named
// bytes are touched. It asks the loaded game data, not the file.
bool is_third_edition(const Gen1SramContext& context) {
    return context.data.id() == RomRegistry::OSTRIN;
}

/// Numbers whose bits are set, the lowest bit of the first byte standing for `first`.
std::vector<int> read_bits(const Gen1SramContext& context, int at, int count, int first = 0) {
    std::vector<int> numbers;
    for (int bit = 0; bit < count; ++bit) {
        // With `first` 1, bit 10 is looked up in byte `at` + 1 under bit 2 and gives number 11.
        if (context.u8(at + bit / 8) >> bit % 8 & 1) {
            numbers.push_back(first + bit);
        }
    }
    return numbers;
}

// Asks `is_set` exactly once for each number, in rising order. write_flags depends on that,
// because its answer also strikes the flag from a list. One bit at a time goes out as the mask, so
// spare bits of the last byte past `count` are never named.
template <typename IsSet>
void write_bits(Gen1SramContext& context, int at, int count, int first, IsSet is_set) {
    for (int bit = 0; bit < count; ++bit) {
        const int mask = 1 << bit % 8;
        context.put_bits(at + bit / 8, mask, is_set(first + bit) ? mask : 0);
    }
}

void write_bits(Gen1SramContext& context, int at, int count, int first, const NumberSet& numbers) {
    write_bits(context, at, count, first, [&](int number) { return numbers.contains(number); });
}

// The layout table tells how many bytes a run has, and FLAG_RUNS tells where it lies. The result
// of the search is dereferenced at once, so a name in FLAG_RUNS must also stand in the layout
// table.
int run_bits(const FlagRun& run) {
    const auto& runs = Gen1Layout::ENGINE_FLAG_BYTES;
    return 8 * std::ranges::find(runs, run.name, &Gen1Layout::EngineFlagRun::name)->bytes;
}

// Decimal digits, two to a byte.

/// What is no digit counts as 9.
int read_decimal(const Gen1SramContext& context, int at, int bytes) {
    int value = 0;
    for (int i = 0; i < bytes; ++i) {
        const int byte = context.u8(at + i);
        // Bytes 0x12 0x34 give 12 and then 12 * 100 + 34 = 1234. A byte such as 0x1F reads as 19.
        value = value * 100 + std::min(byte >> 4, 9) * 10 + std::min(byte & 0xF, 9);
    }
    return value;
}

void write_decimal(Gen1SramContext& context, int at, int bytes, int value) {
    // Two bytes hold at most 100 * 100 - 1 = 9999, and a larger value is written as that. The
    // digits are filled in from the last byte backwards, because the lowest pair stands last: 1234
    // puts 0x34 into the second byte and 0x12 into the first.
    int most = 1;
    for (int i = 0; i < bytes; ++i) {
        most *= 100;
    }
    value = std::min(value, most - 1);
    for (int i = bytes - 1; i >= 0; --i, value /= 100) {
        context.put8(at + i, value % 100 / 10 << 4 | value % 10);
    }
}

// Items: a count, an item and a quantity for each stack, an end mark.

/// The game keeps one stack of each item. What a second one holds beyond its 99 goes to `surplus`.
/// A list that counts more stacks than it has room for is read as far as it goes.
Counts read_items(Gen1SramContext& context, int at, int capacity, const char* where,
                  Counts& surplus) {
    const int count = context.u8(at);
    Counts items;
    for (int stack = 0; stack < std::min(count, capacity); ++stack) {
        const int item = context.u8(at + 1 + 2 * stack), quantity = context.u8(at + 2 + 2 * stack);
        // The end mark is looked for only when the count is beyond the capacity and so cannot tell
        // where the list ends. With a believable count the count decides, and a 255 inside it is
        // treated like any other item number.
        if (count > capacity && item == LIST_END) {
            break;
        }
        if (context.data.items().item(item).number == 0) {
            context.leave_out(format_text("Nobody can name item $%02X in %s.", item, where));
            continue;
        }
        // Stacks of 60 and 70 of one item make 130: 99 are kept and 31 go to the surplus. A third
        // stack of 10 then makes 109, keeps 99 again and brings the surplus to 41.
        const int sum = items.of(item) + quantity, kept = std::min(sum, MAX_STACK);
        items.set(item, kept);
        surplus.set(item, surplus.of(item) + sum - kept);
    }
    return items;
}

/// Puts into the item PC what fits, and notes the rest for the player.
void store_surplus(Gen1SramContext& context, const Counts& surplus, Counts& pc_items) {
    std::vector<std::string> left;
    for (const auto& [item, quantity] : surplus) {
        // An item that the PC already holds needs no new stack, so it fits even when the PC is
        // full. With 90 there and a surplus of 31, 9 are stored and 22 are reported as left over.
        // An item without a stack in a full PC stores nothing.
        const int there = pc_items.of(item);
        const bool fits = there > 0 || pc_items.size() < PC_CAPACITY;
        const int stored = fits ? std::min(quantity, MAX_STACK - there) : 0;
        pc_items.set(item, there + stored);
        if (stored < quantity) {
            const std::string& name = context.data.items().item(item).name;
            left.push_back(std::to_string(quantity - stored) + " " +
                           (name.empty() ? format_text("item $%02X", item) : name));
        }
    }
    if (!left.empty()) {
        context.leave_out("There was no room for " + join_texts(left, ", ") + ".");
    }
}

// One surplus collects from both lists, and it is stored only after the PC has been read: the PC's
// free stacks must be known by then, and the assignment would overwrite whatever had been stored
// earlier.
void read_belongings(Gen1SramContext& context, WorldValues& values) {
    Counts surplus;
    values.items = read_items(context, BAG_AT, BAG_CAPACITY, "the bag", surplus);
    values.pc_items = read_items(context, PC_AT, PC_CAPACITY, "the item PC", surplus);
    store_surplus(context, surplus, values.pc_items);
}

void write_items(Gen1SramContext& context, int at, int capacity, const char* where,
                 const Counts& items) {
    // A list that is too long is refused before its count byte is touched, so it never runs over
    // the bytes that follow it in the file.
    if (items.size() > capacity) {
        context.refuse(format_text("%s holds %d stacks and the cartridge keeps %d", where,
                                   items.size(), capacity));
        return;
    }
    context.put8(at++, items.size());
    for (const auto& [item, quantity] : items) {
        context.put8(at++, item);
        context.put8(at++, quantity);
    }
    // `at` has moved past the last pair by now. Two stacks take bytes 0 to 4 and the mark goes to
    // byte 5. What lies behind the mark keeps its old content.
    context.put8(at, LIST_END);
}

// Reading.

/// Whoever has saved where no map is goes on at home.
void go_home_from_nowhere(Gen1SramContext& context, Gen2WorldSnapshot& world) {
    const Gen2WorldMap* map = context.data.maps().world_map(0, world.map_id.number);
    // The coordinates come from unsigned bytes, so only the far edges need a test. A width of 20
    // allows x from 0 to 19.
    if (map && world.player_cell.x < map->collision_width &&
        world.player_cell.y < map->collision_height) {
        return;
    }
    // The whole snapshot is replaced, including the movement mode and the last maps that were read
    // before. The state is emptied because a new game's values do not belong to this player; the
    // caller fills it from the file later. If there is no home snapshot to be had, the place stays
    // as it was read and nothing is noted.
    if (auto home = Gen2WorldSpawn::new_game_snapshot(context.data)) {
        world = std::move(*home);
        world.world_state = {};
        context.leave_out(
            "The place where this game was saved does not exist. It goes on at home.");
    }
}

void read_place(Gen1SramContext& context, Gen2WorldSnapshot& world) {
    world.map_id = {0, context.u8(MAP_AT)};
    world.player_cell = {context.u8(X_AT), context.u8(Y_AT)};
    const auto movement = static_cast<std::size_t>(context.u8(MOVEMENT_AT));
    // A number outside the table leaves the movement mode that the snapshot started with, and the
    // sprite is then chosen by that mode.
    if (movement < std::size(MOVEMENTS)) {
        world.movement_mode = MOVEMENTS[movement];
    }
    if (world.movement_mode == MovementMode::BIKE) {
        world.player_sprite_number = Gen1Layout::bike_sprite(context.data.id());
    } else if (world.movement_mode == MovementMode::SURF) {
        world.player_sprite_number = Gen2WorldSprite::SPRITE_PUPNAP;
    }
    if (world.map_id.number == Gen1Layout::HALL_OF_FAME) {
        world.spawn_after_champion = Gen2WorldSnapshot::SPAWN_AFTER_SCALORN;
    }
    world.gen1_last_map = context.u8(LAST_MAP_AT);
    world.gen1_last_blackout_map = context.u8(LAST_BLACKOUT_AT);
    world.gen1_map_pal_offset = context.u8(MAP_PAL_OFFSET_AT);
    // This has to come after the fields that belong to the place and before the ones below. The
    // rival's name, the fossil and the companion are true wherever the player stands, and would be
    // lost if the home snapshot replaced them.
    go_home_from_nowhere(context, world);
    world.rival_name = Gen1MonForm(context.data, false).name(context, RIVAL_NAME_AT);
    const Gen1Fossil fossil{Byte{context.u8(FOSSIL_AT)}, Byte{context.u8(FOSSIL_AT + 1)}};
    // A pair equal to the default leaves the optional empty. Writing turns an empty optional back
    // into the same default pair, so the bytes come out alike.
    if (fossil != Gen1Fossil{}) {
        world.gen1_fossil = fossil;
    }
    if (is_third_edition(context)) {
        Gen1ZumbrelRecord& zumbrel = world.gen1_zumbrel.emplace();
        zumbrel.happiness = context.u8(ZUMBREL_HAPPINESS_AT);
        zumbrel.mood = context.u8(ZUMBREL_MOOD_AT);
        zumbrel.emotion_modifier = context.u8(ZUMBREL_EMOTION_AT);
        // Only the kept bits enter the record. write_companion uses the same mask, so the others
        // are not part of what it writes.
        zumbrel.flags = context.u8(ZUMBREL_FLAGS_AT) & Gen1ZumbrelRecord::KEPT_FLAGS;
        zumbrel.spawn_state = context.u8(ZUMBREL_SPAWN_AT);
    }
}

NumberSet read_engine_flags(const Gen1SramContext& context) {
    // Gathers flags from four sources into one set: the runs of whole bytes, the badges, the bike
    // bit and the count of wins. write_flags has to know the same sources, since it refuses a flag
    // that none of them takes.
    std::vector<int> flags;
    const auto add = [&](const std::vector<int>& more) {
        flags.insert(flags.end(), more.begin(), more.end());
    };
    for (const FlagRun& run : FLAG_RUNS) {
        if (!run.third_edition || is_third_edition(context)) {
            add(read_bits(context, run.at, run_bits(run), Gen1Layout::engine_flag_base(run.name)));
        }
    }
    add(read_bits(context, BADGES_AT, BADGES, gen1_badge_flag(0)));
    if (context.u8(STATUS_FLAGS_6_AT) & BIKE_BIT) {
        flags.push_back(ENGINE_ALWAYS_ON_BIKE);
    }
    // The file has no bit of its own for this flag here. One win or more sets it, and write_flags
    // drops it without writing anything.
    if (context.u8(Gen1SramWorld::WINS_AT) > 0) {
        flags.push_back(ENGINE_HALL_OF_FAME);
    }
    return NumberSet(std::move(flags));
}

/// Objects that are hidden or shown other than at the start.
NumberSet read_toggles(const Gen1SramContext& context) {
    std::vector<int> toggled;
    const NumberSet hidden(read_bits(context, TOGGLES_AT, TOGGLE_COUNT));
    for (int object = 0; object < TOGGLE_COUNT; ++object) {
        // A set bit means hidden. An object that is on at the start and hidden now compares true
        // with true and counts as toggled; so does one that is off at the start and shown now,
        // false with false. write_progress turns the same comparison round.
        if (hidden.contains(object) == context.data.maps().gen1_toggle_on(object)) {
            toggled.push_back(object);
        }
    }
    return NumberSet(std::move(toggled));
}

void read_day_care(Gen1SramContext& context, WorldValues& values) {
    if (context.u8(DAY_CARE_AT) == 0) {
        return;
    }
    const Gen1MonForm form(context.data, false);
    // A lone record has no species list in front of it, so 0 is passed for the listed species. The
    // names lie outside the record and are fetched separately below.
    const Gen2SaveMon guest = form.read(context, DAY_CARE_MON_AT, 0);
    auto mon = mended(guest, context.data);
    // The guest is only left out of the save. Its bytes stay in the file, and write_day_care
    // leaves them there as long as the save has no guest either.
    if (!mon) {
        context.leave_out("Nobody can name the Mirelk in the Day-Care.");
        return;
    }
    mon->exp = std::max(mon->exp, guest.exp); // it grows, its level waits
    mon->original_trainer = form.name(context, DAY_CARE_TRAINER_AT);
    mon->nickname = form.name(context, DAY_CARE_NAME_AT);
    values.day_care_man = DAY_CARE_HAS_MON;
    values.day_care_mons[WorldValues::SLOT_MAN] = std::move(*mon);
}

WorldValues read_values(Gen1SramContext& context) {
    WorldValues values;
    values.event_flags = NumberSet(read_bits(context, EVENT_FLAGS_AT, EVENT_FLAG_COUNT));
    values.engine_flags = read_engine_flags(context);
    read_belongings(context, values);
    values.money.set(WorldValues::YOUR_MONEY, read_decimal(context, MONEY_AT, MONEY_BYTES));
    values.coins = read_decimal(context, COINS_AT, COINS_BYTES);
    auto seen = read_bits(context, SEEN_AT, SPECIES_COUNT, FIRST_OF_SPECIES);
    const auto caught = read_bits(context, CAUGHT_AT, SPECIES_COUNT, FIRST_OF_SPECIES);
    // Whatever was caught counts as seen, even where the file has no seen bit for it. The set can
    // therefore hold more than the seen bits do, which matters when it is written back.
    seen.insert(seen.end(), caught.begin(), caught.end());
    values.seen_species = NumberSet(std::move(seen));
    values.caught_species = NumberSet(caught);
    values.toggled_objects = read_toggles(context);
    for (int byte = 0; byte < Gen1Layout::MAP_SCRIPT_BYTES; ++byte) {
        values.gen1_map_scripts.set(byte, context.u8(MAP_SCRIPTS_AT + byte));
    }
    values.gen1_starters.player = context.u8(PLAYER_STARTER_AT);
    values.gen1_starters.rival = context.u8(RIVAL_STARTER_AT);
    // The starter bytes hold the cartridge's own index, which dex_of turns into a species number.
    // The raw index is kept beside it, and that is what write_progress puts back.
    values.starter_species = context.dex_of(values.gen1_starters.player);
    values.safari_balls = context.u8(SAFARI_BALLS_AT);
    values.safari_steps = context.u16(SAFARI_STEPS_AT);
    values.card_key_door = {context.u8(CARD_KEY_X_AT), context.u8(CARD_KEY_Y_AT)};
    for (const NamedByte& byte : NAMED_BYTES) {
        // An offset of 0 marks a byte without a place in the file. Without this test the first
        // byte of the file would be read in its stead.
        if (byte.at && (!byte.third_edition || is_third_edition(context))) {
            values.gen1_bytes.set(std::string(byte.name), context.u8(byte.at));
        }
    }
    values.npc_trades = NumberSet(read_bits(context, TRADES_AT, TRADE_COUNT));
    read_day_care(context, values);
    return values;
}

// Writing.

/// Refuses what the file has no place for.
void check_values(Gen1SramContext& context, const WorldValues& values) {
    // Serves two kinds of container: the entries of some have a `number` member, and others hold
    // plain numbers. The choice is made for each type when compiling. Only the upper limit is
    // tested, and the loop goes on after a refusal, so one pass reports every number that is too
    // high.
    const auto check = [&](const auto& numbers, int most, const char* what) {
        for (const auto& entry : numbers) {
            int number;
            if constexpr (requires { entry.number; }) {
                number = entry.number;
            } else {
                number = entry;
            }
            if (number > most) {
                context.refuse(
                    format_text("%s %d has no place in the cartridge file", what, number));
            }
        }
    };
    check(values.event_flags, EVENT_FLAG_COUNT - 1, "event flag");
    check(values.npc_trades, TRADE_COUNT - 1, "in-game trade");
    check(values.gen1_map_scripts, Gen1Layout::MAP_SCRIPT_BYTES - 1, "map script byte");
    check(values.toggled_objects, TOGGLE_COUNT - 1, "toggleable object");
    // Species are counted from 1, so the limit is the count itself, where the lists above, counted
    // from 0, end one lower.
    check(values.seen_species, SPECIES_COUNT, "Velldex entry");
    check(values.caught_species, SPECIES_COUNT, "Velldex entry");
    for (const Counts* items : {&values.items, &values.pc_items}) {
        // 255 would be taken for the end mark of the list, so 254 is the highest item number that
        // can be written.
        check(*items, MAX_ITEM, "item");
        for (const auto& [item, quantity] : *items) {
            if (quantity > MAX_STACK) {
                context.refuse(format_text("item $%02X is stacked past 99", item));
            }
        }
    }
    for (const auto& [name, value] : values.gen1_bytes) {
        // Names with offset 0 are in the table too, so they pass here; write_progress then skips
        // them.
        if (std::ranges::find(NAMED_BYTES, name, &NamedByte::name) == NAMED_BYTES.end()) {
            context.refuse("script byte " + name + " has no place in the cartridge file");
        }
    }
}

void write_place(Gen1SramContext& context, const Gen2WorldSnapshot& world,
                 const Gen2WorldSnapshot& there) {
    const auto place = [](const Gen2WorldSnapshot& at) {
        return std::tuple(at.map_id.group, at.map_id.number, at.player_cell.x, at.player_cell.y,
                          at.movement_mode, at.gen1_last_map, at.gen1_last_blackout_map,
                          int{at.gen1_map_pal_offset});
    };
    // If nothing about the place has changed, the file's own bytes stay, with the view pointer and
    // the position in the block.
    if (place(world) == place(there)) {
        return;
    }
    const auto [group, number] = world.map_id;
    const Gen2WorldMap* map = context.data.maps().world_map(group, number);
    if (!map || group != 0) {
        context.refuse(format_text("map %d/%d is not a Generation 1 map", group, number));
        return;
    }
    const auto [x, y] = world.player_cell;
    // Asks the bytes and not `there`, because reading may have moved `there` home from a place
    // that does not exist. If only the movement or a last map has changed, the pointer and the
    // position in the block are left alone.
    if (context.u8(MAP_AT) != number || context.u8(X_AT) != x || context.u8(Y_AT) != y) {
        // The view pointer is an address in a block map that has a border on both sides. Say a map
        // is 10 blocks wide and the border is 3: the width is 16, and a player at x 5, y 4 gives
        // (4 / 2 + 1) * 16 + 5 / 2 + 1 = 51, so the address is 0xC6E8 + 51 = 0xC71B. Its low byte
        // 0x1B goes first, then 0xC7.
        const int width = map->collision_width / Gen2WorldMap::BLOCK_CELLS + 2 * MAP_BORDER;
        const int view = OVERWORLD_MAP + (y / 2 + 1) * width + x / 2 + 1;
        context.put8(MAP_AT, number);
        context.put8(X_AT, x);
        context.put8(Y_AT, y);
        // A block is two cells wide and high, so the lowest bit tells which half the player stands
        // in: x 5 is the second cell of block 2.
        context.put8(X_IN_BLOCK_AT, x & 1);
        context.put8(Y_IN_BLOCK_AT, y & 1);
        context.put8(VIEW_POINTER_AT, view);
        context.put8(VIEW_POINTER_AT + 1, view >> 8);
    }
    const auto movement = std::ranges::find(MOVEMENTS, world.movement_mode) - MOVEMENTS;
    context.put8(MOVEMENT_AT, static_cast<int>(movement));
    context.put8(LAST_MAP_AT, world.gen1_last_map);
    context.put8(LAST_BLACKOUT_AT, world.gen1_last_blackout_map);
    context.put8(MAP_PAL_OFFSET_AT, world.gen1_map_pal_offset);
}

void write_companion(Gen1SramContext& context, const Gen1ZumbrelRecord& zumbrel) {
    context.put8(ZUMBREL_HAPPINESS_AT, zumbrel.happiness);
    context.put8(ZUMBREL_MOOD_AT, zumbrel.mood);
    context.put8(ZUMBREL_EMOTION_AT, zumbrel.emotion_modifier);
    context.put_bits(ZUMBREL_FLAGS_AT, Gen1ZumbrelRecord::KEPT_FLAGS, zumbrel.flags);
    context.put8(ZUMBREL_SPAWN_AT, zumbrel.spawn_state);
}

void write_flags(Gen1SramContext& context, const WorldValues& values) {
    write_bits(context, EVENT_FLAGS_AT, EVENT_FLAG_COUNT, 0, values.event_flags);
    write_bits(context, TRADES_AT, TRADE_COUNT, 0, values.npc_trades);

    // Each flag that finds its byte leaves the list; one that stays has none.
    NumberSet left = values.engine_flags;
    const auto write_run = [&](int at, int count, int first) {
        // One call does two things: its answer becomes the bit in the file, and the flag is struck
        // from the list. Asking twice for the same flag would find it gone and clear the bit.
        write_bits(context, at, count, first, [&](int flag) { return left.set(flag, false); });
    };
    for (const FlagRun& run : FLAG_RUNS) {
        if (!run.third_edition || is_third_edition(context)) {
            write_run(run.at, run_bits(run), Gen1Layout::engine_flag_base(run.name));
        }
    }
    write_run(BADGES_AT, BADGES, gen1_badge_flag(0));
    context.put_bits(STATUS_FLAGS_6_AT, BIKE_BIT,
                     left.set(ENGINE_ALWAYS_ON_BIKE, false) ? BIKE_BIT : 0);
    left.set(ENGINE_HALL_OF_FAME, false); // the count of wins says it
    // Flags of a third-edition run land here when another edition is written, because their run
    // was skipped above.
    for (const int flag : left) {
        context.refuse(format_text("engine flag %d has no byte in a Generation 1 save", flag));
    }
}

void write_belongings(Gen1SramContext& context, const WorldValues& values,
                      const WorldValues& there) {
    // Each list may hold what the other one got.
    if (values.items != there.items || values.pc_items != there.pc_items) {
        // Reading may have moved a surplus from the bag to the PC. If the file's bag has 60 and 70
        // of an item, the save has 99 in the bag and 31 in the PC; rewriting only the bag would
        // lose the 31.
        write_items(context, BAG_AT, BAG_CAPACITY, "the bag", values.items);
        write_items(context, PC_AT, PC_CAPACITY, "the item PC", values.pc_items);
    }
    const int money = values.money.of(WorldValues::YOUR_MONEY);
    // Compared as numbers, so bytes with a nibble that is no digit stay as they are until the
    // amount itself changes.
    if (money != there.money.of(WorldValues::YOUR_MONEY)) {
        write_decimal(context, MONEY_AT, MONEY_BYTES, money);
    }
    if (values.coins != there.coins) {
        write_decimal(context, COINS_AT, COINS_BYTES, values.coins);
    }
    // Reading adds the caught species to the seen ones, so writing the set back unasked could set
    // bits that the file did not have. The caught bits are read without any addition and can be
    // written every time.
    if (values.seen_species != there.seen_species) {
        write_bits(context, SEEN_AT, SPECIES_COUNT, FIRST_OF_SPECIES, values.seen_species);
    }
    write_bits(context, CAUGHT_AT, SPECIES_COUNT, FIRST_OF_SPECIES, values.caught_species);
}

void write_progress(Gen1SramContext& context, const WorldValues& values) {
    write_bits(context, TOGGLES_AT, TOGGLE_COUNT, 0, [&](int object) {
        // An object needs its hidden bit if it is on at the start and was toggled, or off at the
        // start and was not. In both cases the two sides are equal.
        return values.toggled_objects.contains(object) ==
               context.data.maps().gen1_toggle_on(object);
    });
    for (int byte = 0; byte < Gen1Layout::MAP_SCRIPT_BYTES; ++byte) {
        context.put8(MAP_SCRIPTS_AT + byte, values.gen1_map_scripts.of(byte));
    }
    context.put8(RIVAL_STARTER_AT, values.gen1_starters.rival);
    context.put8(PLAYER_STARTER_AT, values.gen1_starters.player);
    context.put8(SAFARI_BALLS_AT, values.safari_balls);
    context.put16(SAFARI_STEPS_AT, values.safari_steps);
    context.put8(CARD_KEY_X_AT, values.card_key_door.x);
    context.put8(CARD_KEY_Y_AT, values.card_key_door.y);
    for (const NamedByte& byte : NAMED_BYTES) {
        if (byte.at && (!byte.third_edition || is_third_edition(context))) {
            context.put8(byte.at, values.gen1_bytes.of(std::string(byte.name)));
        }
    }
}

void write_day_care(Gen1SramContext& context, const WorldValues& values, const WorldValues& there) {
    const auto guest = [](const WorldValues& world) {
        const auto& mon = world.day_care_mons[WorldValues::SLOT_MAN];
        return world.day_care_man & DAY_CARE_HAS_MON ? mon : std::nullopt;
    };
    const auto mon = guest(values);
    // `there` went through the same reading, so an untouched guest keeps its exact record and
    // names. A guest that could not be named is absent on both sides and stays in the file as
    // well.
    if (mon == guest(there)) {
        return;
    }
    // Clearing the first byte is enough to empty the place, since read_day_care looks no further
    // when it is 0. The old names and record remain behind it.
    if (!mon) {
        context.put8(DAY_CARE_AT, 0);
        return;
    }
    // Tested before the first byte is set, so a refused guest does not leave a half-written place.
    if (context.index_of(mon->species) == 0) {
        context.refuse(format_text("the Day-Care holds species %d, which has no cartridge index",
                                   mon->species));
        return;
    }
    const Gen1MonForm form(context.data, false);
    context.put8(DAY_CARE_AT, 1);
    form.put_name(context, DAY_CARE_NAME_AT, display_name(*mon, context.data));
    form.put_name(context, DAY_CARE_TRAINER_AT,
                  mon->original_trainer.empty() ? context.player : mon->original_trainer);
    form.write(context, DAY_CARE_MON_AT, *mon);
}

/// Hours, whether the clock has stopped, and the rest.
void write_time(Gen1SramContext& context, const VellGameTime& time) {
    context.put8(PLAY_TIME_AT, std::min<int>(time.hours, VellGameTime::GEN1_MAX_HOURS));
    // Any value but 0 reads as stopped. The byte is rewritten only when that meaning changes, so a
    // stopped clock marked with something other than 255 keeps its mark.
    if ((context.u8(PLAY_TIME_AT + 1) != 0) != time.capped) {
        context.put8(PLAY_TIME_AT + 1, time.capped ? 255 : 0);
    }
    context.put8(PLAY_TIME_AT + 2, time.minutes);
    context.put8(PLAY_TIME_AT + 3, time.seconds);
    context.put8(PLAY_TIME_AT + 4, time.frames);
}

} // namespace

void Gen1SramWorld::read(Gen1SramContext& context, Gen2SaveData& save) {
    save.player_name = mended_player_name(Gen1MonForm(context.data, false).name(context, NAME_AT));
    save.player_id = context.u16(PLAYER_ID_AT);
    save.game_time.hours = context.u8(PLAY_TIME_AT);
    save.game_time.capped = context.u8(PLAY_TIME_AT + 1) != 0;
    save.game_time.minutes = context.u8(PLAY_TIME_AT + 2);
    save.game_time.seconds = context.u8(PLAY_TIME_AT + 3);
    save.game_time.frames = context.u8(PLAY_TIME_AT + 4);
    Gen2WorldSnapshot& world = save.world.emplace();
    // The place must be read before the values: sending the player home empties the world state,
    // and values read earlier would be gone. The habits come last because the assignment before
    // them replaces the whole state.
    read_place(context, world);
    world.world_state = Gen2WorldState(read_values(context));
    world.world_state.habits = &StateHabits::of(context.data);
}

void Gen1SramWorld::write(Gen1SramContext& context, const Gen2SaveData& save,
                          const Gen2SaveData& there) {
    const Gen1MonForm names(context.data, false);
    // The name in `there` was mended in the same way when it was read, so a name that needed
    // mending does not count as changed and keeps its bytes.
    if (save.player_name != there.player_name) {
        names.put_name(context, NAME_AT, save.player_name);
    }
    context.put16(PLAYER_ID_AT, save.player_id);
    if (save.game_time != there.game_time) {
        write_time(context, save.game_time);
    }
    if (!save.world) {
        return;
    }
    const Gen2WorldSnapshot& world = *save.world;
    // `there` must have a world. Gen1SramWorld::read always makes one, so a save that comes from
    // it meets this.
    const WorldValues &values = world.world_state.values(),
                      &before = there.world->world_state.values();
    // Refusals are collected in the context and do not stop the writers below. Whether the bytes
    // may be used has to be asked of the context afterwards.
    check_values(context, values);
    write_place(context, world, *there.world);
    names.put_name(context, RIVAL_NAME_AT, world.rival_name);
    const Gen1Fossil fossil = world.gen1_fossil.value_or(Gen1Fossil{});
    context.put8(FOSSIL_AT, fossil.item);
    context.put8(FOSSIL_AT + 1, fossil.mon);
    if (is_third_edition(context)) {
        write_companion(context, world.gen1_zumbrel.value_or(Gen1ZumbrelRecord{}));
    }
    write_flags(context, values);
    write_belongings(context, values, before);
    write_progress(context, values);
    write_day_care(context, values, before);
}

} // namespace tavrel
