/*
 * Builds the talk at the cable club's counter and moves the player into and out of the link rooms.
 * The functions mostly return lists of steps to be run later, and the answer to a menu or a save
 * comes back through a callback that returns the steps to follow. A linked player goes from the
 * choice to the save, then to the room menu, from there perhaps through the cup menu, and at last
 * by warp into a room. The state of the link lives in link_session, and the way back is kept in
 * gen1.memory from the first entry until leave_link_rooms uses it up.
 */
#include "game/world/gen1/cable_club.h"

#include <algorithm>
#include <array>
#include <utility>

#include "game/core/numbers.h"
#include "game/core/sound/gen1_sfx.h"
#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/screens/text_data.h"
#include "game/data/world/gen1_special_data.h"
#include "game/gen1/layout/cable_club.h"
#include "game/gen1/layout/maps.h"
#include "game/import/text/text_filling.h"
#include "game/world/gen1/facilities.h"
#include "game/world/gen1/sounds.h"
#include "game/world/overworld/maps/map_entry.h"
#include "game/world/overworld/people/gen1_companion.h"
#include "game/world/overworld/player/player_moves.h"
#include "game/world/rules/creatures/day_care.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/world_state.h"

namespace tavrel {
namespace {

using namespace Gen1Layout;

step::Text club_text(const Gen1World& gen1, std::string_view name, bool press = true) {
    return facility_text(gen1, "cable_club", name, press);
}

// A menu is stored as one text with line breaks, so the number of lines in the data settles how
// many rows it has.
std::vector<std::string> lines_of(const Gen1World& gen1, std::string_view name) {
    return split_text(gen1.data().texts().special_text("cable_club_strings", name), '\n');
}

List list_of_lines(const std::vector<std::string>& lines) {
    return List(lines.begin(), lines.end());
}

Record corner(Point at) {
    return {{"x", at.x}, {"y", at.y}};
}
Record box(const Rect& rect) {
    return {{"x", rect.x}, {"y", rect.y}, {"width", rect.width}, {"height", rect.height}};
}
// Menu rows are records with their words under "text", unlike the bare strings that list_of_lines
// gives for labels.
List text_rows(const std::vector<std::string>& lines) {
    List rows;
    for (const std::string& line : lines) {
        rows.push_back(Record{{"text", line}});
    }
    return rows;
}

// Takes back the LinkConnected{true} with which room_menu began, once the cancelling has been
// told.
Steps leave_menu(const Gen1World& gen1) {
    return {wait_frames(LINK_MENU_CANCEL_FRAMES), facility_text(gen1, "link", "canceled"),
            step::LinkConnected{false}};
}

// The link state is set ahead of the warp, so it already holds when the room is entered. The two
// warp names are those is_link_room looks up.
Steps go_to_room(const Gen1World& gen1, bool trade) {
    return {facility_text(gen1, "link", "please_wait", false),
            wait_frames(LINK_MENU_WAIT_FRAMES + LINK_MENU_WARP_FRAMES),
            step::LinkState{LINK_STATE_IN_CABLE_CLUB},
            step::SpecialWarp{trade ? "trade_center" : "colosseum"}};
}

/// The last row, like B, leaves; the third of four leads to the cups.
Steps room_chosen(const Gen1World& gen1, int row, int rows) {
    // This test must come first. With four rows, row 2 goes on to the cups and row 3 leaves; with
    // three, row 2 is itself the last and must leave before it can be taken for the cups.
    if (row < 0 || row >= rows - 1) {
        return leave_menu(gen1);
    }
    if (row == LINK_MENU_COLOSSEUM2) {
        return {wait_frames(CUP_HANDSHAKE_FRAMES + CUP_MENU_OPEN_FRAMES), step::CupMenu{}};
    }
    return go_to_room(gen1, row == LINK_MENU_TRADE);
}

Steps room_menu(const Gen1World& gen1) {
    const std::vector<std::string> rows = lines_of(gen1, "options");
    // The count is copied into the callback below, as the rows themselves are gone by the time an
    // answer comes.
    const int count = static_cast<int>(rows.size());
    const Rect frame = count > 3 ? LINK_MENU_BOX_OSTRIN : LINK_MENU_BOX;
    return {
        step::LinkConnected{true},
        step::Ask{requests::ScriptMenu{.text = special_text(gen1, "link", "where_to"),
                                       .hold_frames = LINK_MENU_HOLD_FRAMES,
                                       .fast_text = true,
                                       .menu = {{"box", box(frame)},
                                                {"entries_at", corner({frame.x + 2, frame.y + 2})},
                                                {"rows", text_rows(rows)}}},
                  [count](Gen1World& gen1, const RuntimeAnswer& answer) {
                      // An answer without a row becomes -1, which room_chosen treats as leaving.
                      return room_chosen(gen1, answer.row.value_or(-1), count);
                  }}};
}

/// Nobody links up with a game that could not be saved.
Steps save_first() {
    return {step::Ask{
        requests::QuickSave{}, [](Gen1World& gen1, const RuntimeAnswer& answer) -> Steps {
            // A missing result counts as 0, the same as a failed save: the talk ends here and the
            // room menu is not reached.
            if (answer.script_value.value_or(0) == 0) {
                return {club_text(gen1, "come_again")};
            }
            Steps steps{wait_frames(CABLE_CLUB_SAVE_FRAMES,
                                    sounds::beside({{.kind = sounds::Sound::Kind::GEN1_SOUND,
                                                     .index = Gen1Sfx::SFX_SAVE,
                                                     .wait = true}})),
                        club_text(gen1, "please_wait", false)};
            // The room menu is joined to the same list, so it opens after the sound and the text
            // have had their turn.
            add(steps, room_menu(gen1));
            return steps;
        }}};
}

/// Whether a party may fight for a cup.
class CupRules {
public:
    // Holds just what the rules ask about, so that the player's party and the partner's saved one,
    // which are of different types, can go through the same checks.
    struct Member {
        int species = 0, level = 0;
    };

    CupRules(const Gen1World& gen1, int cup) : gen1_(gen1), cup_(cup) {}

    /// What is said to a party that may not; empty if it may.
    std::string refusal(const std::vector<Member>& party) const {
        // The checks run in a fixed order and the first that fails supplies the words, so a party
        // with several faults hears of one. Both lists keep the order of the party.
        std::vector<int> species, levels;
        for (const Member& member : party) {
            species.push_back(member.species);
            levels.push_back(member.level);
        }
        if (party.size() != CUP_PARTY_SIZE) {
            return text("three_mons");
        }
        if (is_one_of(CUP_QUIBB, species)) {
            return text("quibb");
        }
        // Sorting brings equal species side by side, where adjacent_find can see them: 25, 4, 25
        // becomes 4, 25, 25. It is done on a copy, so that size_refusal still names the first
        // offender in party order.
        std::vector<int> sorted = species;
        std::ranges::sort(sorted);
        if (std::ranges::adjacent_find(sorted) != sorted.end()) {
            return text("different_mons");
        }
        // The size rules hold for this one cup. An empty answer means they were met, and the
        // levels are looked at next.
        if (std::string large = cup_ == CUP_PETIT ? size_refusal(species) : std::string();
            !large.empty()) {
            return large;
        }
        const std::string_view name = cup_level_refusal(cup_, levels);
        return name.empty() ? std::string() : text(name);
    }

    // A species above 0 has its name filled into the text; with 0 the text is returned as it
    // stands.
    std::string text(std::string_view name, int species = 0) const {
        const std::string& text = gen1_.data().texts().special_text("colosseum2", name);
        return species > 0 ? filled(text, {gen1_.data().creatures().species(species).name}) : text;
    }

private:
    /// The small cup is for small ones who have not evolved.
    std::string size_refusal(const std::vector<int>& party) const {
        const GameData& data = gen1_.data();
        // A species with nothing before it is returned unchanged by pre_evolution, so a different
        // number means it has evolved. The whole party is searched for this before heights and
        // weights are compared.
        const auto evolved = std::ranges::find_if(party, [&data](int species) {
            return Gen2WorldDayCare::pre_evolution(data, species) != species;
        });
        if (evolved != party.end()) {
            return text("evolved", *evolved);
        }
        for (const int species : party) {
            const auto& entry = data.creatures().species(species).dex;
            // The height is stored as feet * 100 + inches: 510 is 5 * 12 + 10 = 70 inches. A
            // species without an entry counts as 0 high and skips the weight, so it passes both
            // limits.
            const int height = entry ? entry->height / 100 * 12 + entry->height % 100 : 0;
            if (height > CUP_PETIT_MAX_INCHES) {
                return text("height", species);
            }
            if (entry && entry->weight > CUP_PETIT_MAX_WEIGHT) {
                return text("weight", species);
            }
        }
        return {};
    }

    const Gen1World& gen1_;
    int cup_;
};

Steps cup_chosen(const Gen1World& gen1, int cup) {
    const CupRules rules(gen1, cup);
    // A missing party or partner leaves its list empty, and the rule on party size then refuses
    // it.
    std::vector<CupRules::Member> own, theirs;
    if (gen1.world.party) {
        for (const auto& member : gen1.world.party->members) {
            own.push_back({member.species, member.level});
        }
    }
    if (const auto& partner = gen1.state().link_transport.peer) {
        for (const Gen2SaveMon& mon : partner->party) {
            theirs.push_back({mon.species, mon.level});
        }
    }
    std::string refusal = rules.refusal(own);
    // The player's own fault is told first and in detail. A partner's is reported just as
    // ineligible, without the reason.
    if (refusal.empty() && !rules.refusal(theirs).empty()) {
        refusal = rules.text("ineligible");
    }
    if (!refusal.empty()) {
        // After a refusal the cup menu opens again, so another cup can be picked without starting
        // over at the counter.
        return {step::Text{std::move(refusal)}, step::CupMenu{}};
    }
    // Cups are counted from 0 in the menu but from 1 in this step, as 0 stands for no cup in
    // link_session. Row 0 thus becomes Cup{1}.
    Steps steps{step::Cup{cup + 1}};
    // Passing false picks the colosseum, where the cups are fought.
    add(steps, go_to_room(gen1, false));
    return steps;
}

} // namespace

Steps cable_club_steps(Gen1World& gen1) {
    const auto& companion = gen1.world.companion;
    // These refusals come before the link is looked at. A companion who exists but is not
    // following is enough to be turned away, whereas having none is fine.
    if (!gen1.state().is_engine_flag_active(ENGINE_VELLDEX) ||
        (companion && !companion->following())) {
        return {club_text(gen1, "welcome"), wait_frames(CABLE_CLUB_PREPARING_FRAMES),
                club_text(gen1, "making_preparations")};
    }
    // With nobody linked the clerk waits out the timeout and ends the talk, and no save is asked
    // for.
    if (!gen1.state().link_transport.connected()) {
        return {club_text(gen1, "welcome"), wait_frames(CABLE_CLUB_TIMEOUT_FRAMES),
                club_text(gen1, "area_reserved")};
    }
    return {club_text(gen1, "welcome", false), wait_frames(CABLE_CLUB_CONNECTED_FRAMES),
            step::Choice{club_text(gen1, "please_apply").text,
                         save_first(),
                         {wait_frames(CABLE_CLUB_CLOSE_FRAMES), club_text(gen1, "come_again")}}};
}

Steps cup_menu_steps(Gen1World& gen1) {
    // Cleared whenever the menu is built, so a cup from an earlier choice cannot linger if the
    // player now leaves.
    gen1.state().link_session.gen1_corvallo_cup = 0;
    Record rules;
    for (int cup = 0; cup < CUP_COUNT; ++cup) {
        // The keys are the row numbers as text, "0" for the first cup, so that the rules shown can
        // follow the cursor.
        rules[std::to_string(cup)] = list_of_lines(lines_of(gen1, "rules_" + std::to_string(cup)));
    }
    // The type of rows is left open because one label takes a list of lines and the other a record
    // of such lists.
    const auto label = [](Point at, auto rows) {
        Record lines = corner(at);
        lines["step"] = 1;
        lines["rows"] = std::move(rows);
        return lines;
    };
    return {step::Ask{
        requests::ScriptMenu{
            .hold_frames = CUP_MENU_HOLD_FRAMES,
            .menu = {{"box", box(CUP_MENU_BOX)},
                     {"boxes", List{box(CUP_VIEW_BOX), box(CUP_RULES_BOX)}},
                     {"entries_at", corner(CUP_MENU_ROWS_AT)},
                     {"labels",
                      List{label(CUP_VIEW_AT, list_of_lines(lines_of(gen1, "view_rules")))}},
                     {"cursor_labels", label(CUP_RULES_AT, std::move(rules))},
                     {"rows", text_rows(lines_of(gen1, "rows"))}}},
        [](Gen1World& gen1, const RuntimeAnswer& answer) {
            const int cup = answer.row.value_or(-1);
            // A row past the cups, like no row, ends the link instead of going back to the room
            // menu.
            return cup >= 0 && cup < CUP_COUNT ? cup_chosen(gen1, cup) : leave_menu(gen1);
        }}};
}

Steps link_room_steps(int link_state) {
    // Any state but the start of a battle is taken as a trade.
    const bool battle = link_state == LINK_STATE_START_BATTLE;
    Steps steps{
        wait_frames(CABLE_CLUB_RUN_FRAMES),
        step::Ask{requests::LinkRoom{.link_mode = battle ? Gen2LinkSession::LINK_COLOSSEUM
                                                         : Gen2LinkSession::LINK_TRADECENTER},
                  {}}};
    if (battle) {
        // The party is healed after the battle and before the room returns. The empty callback
        // means that the answer leads to no further steps.
        steps.push_back(step::Ask{requests::PartyHeal{}, {}});
    }
    steps.push_back(step::BackToLinkRoom{});
    return steps;
}

bool is_link_room(const GameData& data, int map) {
    // A room whose warp the data lacks matches nothing. Only the map number is compared, not the
    // cell.
    return std::ranges::any_of(std::array{"trade_center", "colosseum"}, [&](const char* room) {
        const auto warp = data.gen1_places().gen1_cable_club_warp(room);
        return warp && warp->map == map;
    });
}

void leave_link_rooms(Gen1World& gen1) {
    // The exchange empties the memory while reading it, so a second call, or one without an
    // earlier entry, changes nothing. The player is not moved here; the map he last came from and
    // the link's state are put right.
    if (const auto before = std::exchange(gen1.memory.before_cable_club, std::nullopt)) {
        gen1.world.first.last_map = before->last_map;
        Gen2LinkSession& session = gen1.state().link_session;
        session.gen1_link_state = LINK_STATE_NONE;
        session.gen1_link_connected = false;
        session.gen1_corvallo_cup = 0;
    }
}

void enter_link_room(Gen1World& gen1, std::string_view warp, std::vector<ScriptEvent>& events) {
    Overworld& world = gen1.world;
    const auto place = gen1.data().gen1_places().gen1_cable_club_warp(warp);
    const Gen2WorldMap* room = place ? usable_map(gen1.data(), {0, place->map}) : nullptr;
    // Left before anything is changed, so a missing warp or map leaves the player, the memory and
    // the events as they were.
    if (!room) {
        return;
    }
    const MapId from = world.map->id();
    const Player& player = world.player;
    // Kept from the first entry alone: going from one link room into another must not replace the
    // way back with a link room. It is also filled before walk_on_foot and the new facing alter
    // what it records.
    if (!gen1.memory.before_cable_club) {
        gen1.memory.before_cable_club = {from,          player.cell,          player.facing,
                                         player.sprite, world.first.last_map, player.mode};
    }
    // A copy, because player refers to the live one, which apply_map moves; the event needs the
    // cell he left.
    const Cell left = player.cell;
    walk_on_foot(world);
    world.player.facing = tavrel::FACING_DOWN;
    apply_map(world, *room, {place->x, place->y}, {.custom_facing = true});
    // Overwrites the map he last came from after the room is in place. The true one waits in
    // before_cable_club, from which leave_link_rooms restores it.
    world.first.last_map = BRISBY_TOWN;
    events.push_back(
        {events::Warped{from, left, world.map->id(), world.player.cell}, world.map->id()});
}

void return_to_link_room(Gen1World& gen1, std::vector<ScriptEvent>& events) {
    Overworld& world = gen1.world;
    // Puts in the same map at the same cell once more, so the event is a reload and not a warp.
    // The state goes back to standing in the club, which ends the trade or battle that had been
    // under way.
    apply_map(world, *world.map, world.player.cell, {.custom_facing = true});
    gen1.state().link_session.gen1_link_state = LINK_STATE_IN_CABLE_CLUB;
    events.push_back({events::MapReloaded{world.map->id(), world.player.cell}, world.map->id()});
}

} // namespace tavrel
