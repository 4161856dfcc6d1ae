/*
 * Builds the creatures that scripts hand to the player and puts them into the save passed in.
 * Gifts::give sends lent creatures, odd eggs and plain eggs to their own helpers and builds other
 * gifts itself; deliver_contest_mon turns the contest's catch into a party or box member. Most are
 * made by new_mon, adjusted and then stored by place, which also fills in the PartyChange that the
 * caller reads. Nothing is committed here, so the caller has to save the result.
 */
#include "game/world/hosts/gifts.h"

#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/creatures/item_data.h"
#include "game/data/game_data.h"
#include "game/data/screens/household_data.h"
#include "game/gen1/layout/editions.h"
#include "game/gen2/layout/creatures/battle_tower.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/growth/experience.h"
#include "game/growth/stored_mon.h"
#include "game/rom/rom_registry.h"
#include "game/save/save_battle_adapter.h"
#include "game/save/save_storage.h"
#include "game/world/rules/creatures/creature_habits.h"
#include "game/world/rules/creatures/day_care.h"
#include "game/world/rules/creatures/krellie.h"
#include "game/world/script/requests.h"

namespace tavrel {

namespace {

constexpr int PLACED = 0, PLACED_IN_BOX = 1, NO_ROOM = 2; ///< what scripts hear of a gift
// The contest counts differently: 2 means no catch here, while for a gift it means no room.
constexpr int CONTEST_CAUGHT = 0, CONTEST_BOXED = 1, CONTEST_NO_CATCH = 2;
constexpr int NAMED_GIFT_OT_ID = 1001;
constexpr int SPECIES_SERPELT = 147;
constexpr std::array<std::array<int, 4>, 2> SERPELT_MOVESETS = {
    {{35, 86, 239, 245}, {35, 43, 86, 239}}};
constexpr int ZUMBREL = Gen2Layout::SPECIES_ZUMBREL;

bool party_is_full(const Gen2SaveData& save) {
    return save.party.size() >= Gen2SaveData::MAX_PARTY;
}

/// A name of nothing but blanks is none.
void name_by_player(Gen2SaveMon& mon, const std::string& nickname) {
    // Trimming serves the test alone; the name is stored with its blanks as entered.
    if (!trimmed(nickname).empty()) {
        mon.nickname = nickname;
    }
}

/// Puts the creature into the save. `script_value` is for one that joins the party.
PartyChange place(const HostWorld& host, Gen2SaveData& save, Gen2SaveMon mon,
                  std::optional<int> script_value) {
    PartyChange change{.accepted = true, .script_value = script_value};
    // These are copied out before the creature is moved into the save, after which `mon` must not
    // be read.
    change.species = mon.species;
    change.level = mon.level;
    change.item = mon.item;
    change.nickname = mon.nickname;
    // An egg reports 0, so its species is not taken for a caught one.
    change.caught_species = mon.is_egg ? 0 : mon.species;
    change.dvs = mon.dvs;
    change.place = save.add_party_or_box(std::move(mon), host.data());
    // script_value keeps its success value on this path, so a caller that wants another one must
    // replace it, as give does.
    if (!change.place) {
        change.accepted = false;
        change.reason = change.place.reason;
    }
    return change;
}

// Species and level go along so that the caller can still tell what found no room.
PartyChange refused_for_room(int species, int level, std::optional<int> script_value,
                             const char* reason) {
    PartyChange change = PartyChange::refusal(reason, script_value);
    change.species = species;
    change.level = level;
    return change;
}

PartyChange give_egg(const HostWorld& host, Gen2SaveData& save, const requests::Gift& gift) {
    if (party_is_full(save)) { // eggs never go into a box
        return refused_for_room(gift.mirelk, gift.level, NO_ROOM, refusals::PARTY_FULL);
    }
    using Gen2WorldDayCare::pre_evolution;
    // Two steps back cover a line of three stages. Moves and hatch cycles come from that earlier
    // form, because new_mon is called with it; the species asked for is put in afterwards.
    const int base = pre_evolution(host.data(), pre_evolution(host.data(), gift.mirelk));
    auto egg = Gifts::new_mon(host, save, base, gift.level, gift.item, {}, true);
    if (!egg) {
        return PartyChange::failure("could_not_create_mirelk");
    }
    egg->species = gift.mirelk;
    return place(host, save, std::move(*egg), PLACED);
}

/// She is only lent: her trainer comes for her.
PartyChange lend_krellie(const HostWorld& host, Gen2SaveData& save) {
    // The script values differ from those of other gifts: 0 for a full party, 1 for success.
    if (party_is_full(save)) {
        return refused_for_room(Krellie::SPECIES, Krellie::LEVEL, 0, refusals::PARTY_FULL);
    }
    auto mon = Gifts::new_mon(host, save, Krellie::SPECIES, Krellie::LEVEL, Krellie::ITEM);
    if (!mon) {
        return PartyChange::failure("could_not_create_mirelk");
    }
    set_caught_data(host.data(), *mon, CaughtData::gift());
    // new_mon has entered the player as trainer, so id, trainer and nickname are all replaced
    // here.
    mon->ot_id = Krellie::OT_ID;
    mon->original_trainer = host.data().words().lender;
    mon->nickname = host.data().words().lent_creature;
    return place(host, save, std::move(*mon), 1);
}

/// One of several eggs by chance; the thresholds rise.
PartyChange give_odd_egg(const HostWorld& host, Gen2SaveData& save) {
    const List& rows = host.data().household().odd_eggs();
    if (rows.empty()) {
        return PartyChange::failure("no_odd_eggs");
    }
    // The high byte is drawn first; declarators in one declaration are evaluated from left to
    // right.
    const int high = host.random.byte(), low = host.random.byte();
    const auto reached = std::ranges::find_if(rows, [roll = high << 8 | low](const Value& row) {
        // Takes the first row whose threshold is not below the roll. With thresholds of 1000 and
        // 3000, a roll of 1000 gives the first row and 1001 the second.
        return int_of(as_record(row), "probability") >= roll;
    });
    // A roll above the last threshold finds no row and falls to the last one. The list is not
    // empty here, so the index cannot become negative.
    const auto index = std::min<std::ptrdiff_t>(reached - rows.begin(), std::ssize(rows) - 1);
    auto egg = host.data().household().odd_egg_mon(static_cast<int>(index));
    if (!egg) {
        return PartyChange::failure("could_not_create_mirelk");
    }
    // Room is checked after the draw, so a full party uses up the two bytes as well, and the
    // refusal can name the egg's species.
    if (party_is_full(save)) {
        return refused_for_room(egg->species, egg->level, {}, refusals::PARTY_FULL);
    }
    egg->is_egg = true;
    egg->original_trainer = Gen2Layout::ODD_EGG_OT_NAME;
    return place(host, save, std::move(*egg), {});
}

} // namespace

std::optional<Gen2SaveMon> Gifts::new_mon(const HostWorld& host, const Gen2SaveData& save,
                                          int species, int level, int item, std::optional<int> dvs,
                                          bool is_egg) {
    const GameData& data = host.data();
    const Species& row = data.creatures().species(species);
    const auto moves = data.creatures().moves_at_level(species, level);
    // DVs are drawn only if none were given, so a caller that passes them leaves the generator
    // alone at this point. If no battler can be made, the result is empty and callers must test
    // it.
    const auto battler =
        BattleMon::create(data, host.rules, species, level, moves,
                          dvs ? *dvs : BattleMon::random_dvs(host.random), {}, item);
    if (!battler) {
        return std::nullopt;
    }
    Gen2SaveMon mon = SaveBattleAdapter::from_battle_mon(*battler);
    mon.nickname = row.name;
    mon.original_trainer = save.player_name;
    mon.ot_id = save.player_id;
    if (is_egg) {
        mon.is_egg = true;
        mon.nickname = "EGG";
        mon.hp = 0;
        // For an egg this field holds the hatch cycles, not happiness.
        mon.happiness = row.hatch_cycles;
    }
    return mon;
}

PartyChange Gifts::give(const HostWorld& host, Gen2SaveData& save, const requests::Gift& asked,
                        const GiftAnswer& answer) {
    using Kind = requests::Gift::Kind;
    requests::Gift gift = asked;
    if (host.data().items().item(gift.item).number == 0) {
        gift.item = 0; // that of a mod which is off: better without than no gift
    }
    // The next two kinds bring their own species and level, so they branch off before those of the
    // request are checked.
    if (gift.kind == Kind::KRELLOP) {
        return lend_krellie(host, save);
    }
    if (gift.kind == Kind::ODD_EGG) {
        return give_odd_egg(host, save);
    }
    const GameData& data = host.data();
    if (data.creatures().species(gift.mirelk).number == 0) {
        return PartyChange::failure("unknown_species");
    }
    if (gift.level < 1 || gift.level > Gen2Experience::MAX_LEVEL) {
        return PartyChange::failure("invalid_level");
    }
    if (gift.kind == Kind::EGG) {
        return give_egg(host, save, gift);
    }

    // With a full party the gift is bound for a box, and DVs set for that case win over those in
    // the answer. If neither exists, new_mon rolls them.
    const auto boxed_dvs =
        party_is_full(save) ? CreatureHabits::of(data).sent_off_gift_dvs : std::nullopt;
    auto mon =
        new_mon(host, save, gift.mirelk, gift.level, gift.item, boxed_dvs ? boxed_dvs : answer.dvs);
    if (!mon) {
        return PartyChange::failure("could_not_create_mirelk");
    }
    if (data.id() == RomRegistry::OSTRIN && gift.mirelk == ZUMBREL && (gift.starter || gift.bare)) {
        // It holds this once it is traded to a later game.
        mon->catch_rate = Gen1Layout::LIGHT_BALL_BCQ;
    }
    set_caught_data(data, *mon, host.caught_here(gift.level));
    if (!gift.nickname.empty()) {
        mon->nickname = gift.nickname;
    }
    // Both the flag and a trainer's name are needed. Such a gift ignores the nickname that the
    // player entered.
    const bool has_trainer = gift.named && !gift.original_trainer.empty();
    if (has_trainer) {
        mon->original_trainer = gift.original_trainer;
        set_caught_data(data, *mon, CaughtData::gift());
        // The creature is not stored yet, so party_is_full answers alike on these lines. The bytes
        // are drawn only for a gift bound for a box.
        const int high = party_is_full(save) ? host.random.byte() : 0;
        const int low = party_is_full(save) ? host.random.byte() : 0;
        // In a box the id is random: bytes 3 and 232 make 1000. In the party it is the gift's own
        // id, or 1001 if it brings none.
        mon->ot_id = party_is_full(save) ? high << 8 | low : gift.ot_id.value_or(NAMED_GIFT_OT_ID);
    } else {
        name_by_player(*mon, answer.nickname);
    }
    PartyChange change = place(host, save, std::move(*mon), PLACED);
    if (!change.accepted) {
        return refused_for_room(gift.mirelk, gift.level, NO_ROOM, refusals::STORAGE_FULL);
    }
    // A negative party index means that it went into a box, so the script hears 1 instead of 0.
    if (change.place.party_index < 0) {
        change.script_value = PLACED_IN_BOX;
    }
    return change;
}

PartyChange Gifts::deliver_contest_mon(const HostWorld& host, Gen2SaveData& save,
                                       const GiftAnswer& answer) {
    // A copy, because contest_mon is cleared before the function is done with the catch.
    const ContestMon caught = host.state().values().contest_mon;
    if (host.data().creatures().species(caught.species).number == 0) {
        return PartyChange::refusal("no_contest_catch", CONTEST_NO_CATCH);
    }
    const bool boxed = party_is_full(save);
    if (boxed && save.box_free_space() == 0) {
        // With no room anywhere the catch is given up: clearing it means that a second call finds
        // none.
        host.state().set(&WorldValues::contest_mon, ContestMon{});
        return refused_for_room(caught.species, caught.level, CONTEST_BOXED,
                                refusals::STORAGE_FULL);
    }
    auto mon = new_mon(host, save, caught.species, caught.level, caught.item, caught.dvs);
    if (!mon) {
        return PartyChange::failure("could_not_create_mirelk");
    }
    // HP carries over from the catch but stays between 0 and the new record's maximum: 30 HP with
    // a maximum of 25 becomes 25.
    mon->hp = std::clamp(caught.hp, 0, max_hp(*mon, host.data()));
    mon->status = caught.status;
    // The moves and PP it was caught with replace those that new_mon chose for the level.
    mon->moves = caught.moves;
    mon->pp = caught.pp;
    mon->pp_ups = {};
    name_by_player(*mon, answer.nickname);
    // Level and the other details come from the usual caught data; only the landmark is exchanged.
    CaughtData where = host.caught_here(caught.level);
    where.landmark = LANDMARK_COMMON_PARK;
    set_caught_data(host.data(), *mon, where);
    // `boxed` was settled before storing, since adding the creature can itself fill the party.
    PartyChange change = place(host, save, std::move(*mon), boxed ? CONTEST_BOXED : CONTEST_CAUGHT);
    host.state().set(&WorldValues::contest_mon, ContestMon{});
    return change;
}

PartyChange Gifts::teach_serpelt(const HostWorld& host, Gen2SaveData& save, int moveset) {
    // Searches from the back, so of several in the party the one nearest the end learns the moves.
    const auto last = std::find_if(save.party.rbegin(), save.party.rend(),
                                   [](const auto& mon) { return mon.species == SPECIES_SERPELT; });
    if (last == save.party.rend()) {
        return PartyChange::refusal("no_serpelt", 0);
    }
    // Numbers outside the table fall to the nearest row: -1 gives the first, 5 the second.
    const auto& moves = SERPELT_MOVESETS[std::clamp(moveset, 0, 1)];
    for (int slot = 0; slot < Gen2SaveMon::MAX_MOVES; ++slot) {
        // Every slot is overwritten, so none of the old moves remain. The iterator points into the
        // party, so the save is changed directly.
        set_move(*last, host.data(), slot, moves[slot]);
    }
    return {.accepted = true, .script_value = 0, .species = SPECIES_SERPELT};
}

} // namespace tavrel
