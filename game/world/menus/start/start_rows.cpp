#include "game/world/menus/start/start_rows.h"

#include "game/core/mod_hooks.h"
#include "game/world/menus/start/mods_part.h"
#include "game/world/overworld/encounters/bug_contest.h"
#include "game/world/overworld/overworld.h"
#include "game/world/overworld/party_sources.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"

namespace tavrel::Gen2WorldStartMenu {
namespace {

bool is_listed(Item item, const Facts& facts) {
    switch (item) {
        case Item::VELLDEX:
            return facts.velldex;
        case Item::MIRELK:
            return facts.gen1 || facts.party_count > 0;
        case Item::PACK:
            return !facts.link_room && (facts.gen1 || !facts.bug_contest);
        case Item::VELLGEAR:
            return !facts.gen1 && facts.vellgear;
        case Item::SAVE:
            return !facts.link_room;
        case Item::FIELD_MOVES:
            return facts.field_moves;
        case Item::MODS:
            return facts.mods;
        case Item::LAUNCHER:
            return facts.gen1 || !facts.bug_contest;
        default:
            return true;
    }
}

Item in_place_of(Item item, const Facts& facts) {
    if (item == Item::SAVE) {
        return facts.bug_contest ? Item::QUIT : facts.cable ? Item::RESET : Item::SAVE;
    }
    return item;
}

std::string label_of(Item item, const Facts& facts) {
    switch (item) {
        case Item::VELLDEX:
            return facts.gen1 ? "VELLéDEX" : "#DEX";
        case Item::MIRELK:
            return facts.gen1 ? "VELLéMON" : "#MON";
        case Item::PACK:
            return facts.gen1 ? "ITEM" : "PACK";
        case Item::VELLGEAR:
            return "<VELL>GEAR";
        case Item::PLAYER:
            return facts.player_name.empty() ? "PLAYER" : facts.player_name;
        case Item::SAVE:
            return "SAVE";
        case Item::QUIT:
            return "QUIT";
        case Item::RESET:
            return "RESET";
        case Item::OPTION:
            return "OPTION";
        case Item::FIELD_MOVES:
            return "MOVES";
        case Item::MODS:
            return "MODS";
        case Item::EXIT:
            return "EXIT";
        case Item::LAUNCHER:
            return "HOME";
        case Item::OF_A_MOD:
            break;
    }
    return {};
}

} // namespace

Facts facts_of(const Overworld& world) {
    const Gen2WorldState& state = *world.state;
    const int party = world.party ? world.party->count() : 0;
    const bool velldex = state.is_engine_flag_active(ENGINE_VELLDEX),
               vellgear = state.is_engine_flag_active(ENGINE_VELLGEAR);
    return {.gen1 = world.gen1,
            .party_count = party,
            .velldex = velldex,
            .vellgear = vellgear,
            .player_name = world.player.name,
            .field_moves = !item_field_move_offers(world).empty(),
            .bug_contest = bug_contest_active(world),
            .cable = state.link_session.gen1_link_connected,
            .link_room = state.link_session.link_mode != Gen2LinkSession::LINK_NULL,
            .mods = ModsPart::has_rows(*world.mods),
            .mod_rows = world.mods->menus().start_menu_entries({party, velldex, vellgear})};
}

std::vector<Row> rows(const Facts& facts) {
    constexpr Item ORDER[] = {Item::VELLDEX, Item::MIRELK, Item::PACK,    Item::VELLGEAR,
                              Item::PLAYER,  Item::SAVE,   Item::OPTION,  Item::FIELD_MOVES,
                              Item::MODS,    Item::EXIT,   Item::LAUNCHER};
    std::vector<Row> rows;
    for (const Item item : ORDER) {
        for (int row = 0; item == Item::EXIT && row < std::ssize(facts.mod_rows); ++row) {
            rows.push_back(
                {Item::OF_A_MOD, facts.mod_rows[static_cast<std::size_t>(row)].label, row});
        }
        if (is_listed(item, facts)) {
            const Item shown = in_place_of(item, facts);
            rows.push_back({shown, label_of(shown, facts)});
        }
    }
    return rows;
}

std::string_view kind_of(Item item) {
    constexpr std::string_view KINDS[] = {"velldex", "mirelk", "pack",  "vellgear", "player",
                                          "save",    "quit",   "reset", "option",   "field_moves",
                                          "mods",    "",       "exit",  "launcher"};
    return KINDS[static_cast<std::size_t>(item)];
}

} // namespace tavrel::Gen2WorldStartMenu
