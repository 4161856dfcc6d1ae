/*
 * Changes the party in the save and reports who was affected by place in the party. An egg keeps
 * its remaining cycles in the happiness field: apply_egg_steps counts them down and stops at the
 * first egg that reaches 0, and hatch_egg then accepts that egg. The virus is one byte for each
 * member: give_vellrus_and_convert_berries spreads or starts it, and apply_vellrus_tick takes days
 * off it.
 */
#include "game/world/rules/creatures/party_steps.h"

#include "game/core/random.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/growth/happiness.h"
#include "game/growth/stats.h"
#include "game/growth/status.h"
#include "game/growth/stored_mon.h"
#include "game/import/text/gen2_text_stream.h"
#include "game/save/save_data.h"
#include "game/world/rules/creatures/creature_habits.h"
#include "game/world/state/creature_records.h"
#include "game/world/state/progress.h"

namespace tavrel {

namespace {

constexpr int HATCHED_HAPPINESS = 120, HATCHED_LEVEL = 1;
constexpr int SPECIES_SHELVIE = 175, EVENT_SHELVIE_HATCHED = 84;
constexpr int KRELLOP = 213, ITEM_BERRY = 173, ITEM_BERRY_JUICE = 139;

// The virus byte: strain in the high digit, days in the low one.

constexpr int days_of(int vellrus) {
    return vellrus & 0xF;
}
constexpr int strain_of(int vellrus) {
    return vellrus >> 4;
}
// The strain sets how long the virus lasts: strain 5 gets 5 % 4 + 1 = 2 days and the byte 0x52.
constexpr int fresh_vellrus(int strain) {
    return (strain << 4 | (strain % 4 + 1)) & 0xFF;
}

int size_of(const Gen2SaveData& save) {
    return static_cast<int>(save.party.size());
}

/// From the carrier to somebody beside it; whoever has it already passes it on.
int spread_vellrus(Gen2SaveData& save, int carrier, Random& random) {
    constexpr int SPREADS = 85, FORWARD = 128;
    if (random.byte() >= SPREADS || size_of(save) <= 1) {
        return -1;
    }
    // Somebody in last place can only look backward, and no byte is drawn for the way. From first
    // place a backward turn leaves the party at once, so nobody catches it.
    const int way = carrier < size_of(save) - 1 && random.byte() >= FORWARD ? 1 : -1;
    int source = save.party[carrier].vellrus;
    for (int index = carrier + way; index >= 0 && index < size_of(save); index += way) {
        int& vellrus = save.party[index].vellrus;
        if (vellrus == 0) {
            vellrus = fresh_vellrus(strain_of(source));
            return index;
        }
        // A strain with no days left, such as 0x50, blocks the virus and ends the pass; so does
        // one with 4 days, such as 0x34, as both have the two low bits clear. With 0x52 it moves
        // on to the next member.
        if ((vellrus & 3) == 0) {
            return -1;
        }
        source = vellrus;
    }
    return -1;
}

// The first member with days left takes the turn, even if nothing spreads; a new outbreak is
// possible only when there is no such member. It needs two bytes in a row, a chance of 1 in 256
// and then of 3 in 256.
int give_vellrus(Gen2SaveData& save, bool can_appear, Random& random) {
    for (int index = 0; index < size_of(save); ++index) {
        if (days_of(save.party[index].vellrus) > 0) {
            return spread_vellrus(save, index, random);
        }
    }
    if (!can_appear || save.party.empty() || random.byte() != 0 || random.byte() >= 3) {
        return -1;
    }
    const int target = draw_until([&] { return random.byte() & 7; },
                                  [&](int member) { return member < size_of(save); })
                           .value_or(0);
    if (strain_of(save.party[target].vellrus) != 0) {
        return -1;
    }
    const int roll =
        draw_until([&] { return random.byte(); }, [](int byte) { return byte != 0; }).value_or(1);
    // A roll of 43 (0x2B) has a high digit, so the strain is 43 % 8 + 1 = 4 and the byte 0x41.
    // Rolls 1 to 15 give strain 0 with one day, which leaves a plain 0 behind when it is over.
    save.party[target].vellrus = fresh_vellrus(strain_of(roll) == 0 ? 0 : roll % 8 + 1);
    return target;
}

} // namespace

bool party_has_fit_mon(const Gen2SaveData& save) {
    return !save.others_all_fainted(-1);
}

std::vector<int> apply_step_happiness(Gen2SaveData& save, int times) {
    std::vector<int> happier;
    for (int index = 0; Gen2SaveMon & mon : save.party) {
        // An egg's happiness is its hatching counter, so it must not rise here. Somebody already
        // at 255 is not reported.
        if (!mon.is_egg && times > 0 && mon.happiness < 255) {
            mon.happiness = std::min(mon.happiness + times, 255);
            happier.push_back(index);
        }
        ++index;
    }
    return happier;
}

int apply_egg_steps(Gen2SaveData& save, int times) {
    for (; times > 0; --times) {
        for (int index = 0; Gen2SaveMon & mon : save.party) {
            if (mon.is_egg) {
                // An egg left at 0 would wrap round to 255 on the next call, so it has to hatch
                // before then. The return below also passes over the eggs behind it and the
                // remaining times.
                mon.happiness = (mon.happiness - 1) & 0xFF; // cycles until it hatches
                if (mon.happiness == 0) {
                    return index;
                }
            }
            ++index;
        }
    }
    return -1;
}

PoisonPass apply_poison_step(const GameData& data, Gen2SaveData& save) {
    PoisonPass pass;
    const auto is_poisoned = [](const Gen2SaveMon& mon) {
        return Gen2Status::has(mon.status, Gen2Status::POISON);
    };
    for (int index = 0; Gen2SaveMon & mon : save.party) {
        if (is_poisoned(mon) && mon.hp > 0) {
            --mon.hp;
            (mon.hp > 0 ? pass.damaged : pass.fainted).push_back(index);
            if (mon.hp == 0) {
                mon.status = Gen2Status::NONE;
                mon.happiness =
                    change_happiness(data, mon.happiness, HappinessChange::POISON_FAINT);
                pass.texts.push_back(poison_faint_text(display_name(mon, data)));
            }
        }
        ++index;
    }
    // Whoever faints has lost the poison status above, so when the last poisoned member faints the
    // first rule finds nobody and stays silent, while the second still sounds.
    pass.sfx = CreatureHabits::of(data).poison_ends_silently
                   ? std::ranges::any_of(save.party, is_poisoned)
                   : !pass.damaged.empty() || !pass.fainted.empty();
    pass.whiteout = !pass.fainted.empty() && !party_has_fit_mon(save);
    return pass;
}

std::string poison_faint_text(std::string_view name) {
    return std::string(name) + "\nfainted!";
}

std::string whited_out_text(std::string_view player_name) {
    const std::string name(player_name);
    return name + " is out of\nuseable #MON!" + std::string(Gen2TextStream::PAGE_BREAK) + name +
           " whited\nout!";
}

std::optional<Hatched> hatch_egg(const GameData& data, Gen2WorldState& state, Gen2SaveData& save,
                                 int party_index, CaughtData caught) {
    if (party_index < 0 || party_index >= size_of(save) || !save.party[party_index].is_egg ||
        save.party[party_index].happiness != 0) {
        return std::nullopt;
    }
    Gen2SaveMon& mon = save.party[party_index];
    caught.level = HATCHED_LEVEL;
    set_caught_data(data, mon, caught);
    // From here happiness means friendship and no longer cycles, so the flag and the value have to
    // change together.
    mon.is_egg = false;
    mon.happiness = HATCHED_HAPPINESS;
    mon.status = Gen2Status::NONE;
    calc_stats(mon, data);
    mon.hp = max_hp(mon, data);
    mon.ot_id = save.player_id;
    mon.original_trainer = save.player_name;
    mon.nickname = data.creatures().species(mon.species).name;
    set_species_caught(state, mon.species);
    if (mon.species == SPECIES_SHELVIE) {
        state.set_event_flag(EVENT_SHELVIE_HATCHED);
    }
    return Hatched{party_index,  mon.species, mon.level,
                   mon.nickname, mon.dvs,     Gen2Stats::is_shiny(mon.dvs)};
}

AfterBattle give_vellrus_and_convert_berries(const GameData& data, const Gen2WorldState& state,
                                             Gen2SaveData& save, Random& random) {
    constexpr int TURNS = 16; ///< of 256
    AfterBattle after;
    const bool reached_city = reached_mercadon(state, data.is_quenloe_profile());
    // The byte is drawn only once the city is reached; 16 of 256 is 1 in 16.
    if (reached_city && random.byte() < TURNS) {
        const auto holder = std::ranges::find_if(save.party, [](const Gen2SaveMon& mon) {
            return mon.species == KRELLOP && mon.item == ITEM_BERRY;
        });
        if (holder != save.party.end()) {
            holder->item = ITEM_BERRY_JUICE;
            after.berry_juice_index = static_cast<int>(holder - save.party.begin());
        }
    }
    after.vellrus_index = give_vellrus(save, reached_city, random);
    return after;
}

bool apply_vellrus_tick(Gen2SaveData& save, int days) {
    bool carried = false;
    for (Gen2SaveMon& mon : save.party) {
        if (days > 0 && days_of(mon.vellrus) > 0) {
            // The days stop at 0 and the strain stays: 0x52 becomes 0x51 after one day and 0x50
            // after two or more.
            mon.vellrus = strain_of(mon.vellrus) << 4 | std::max(days_of(mon.vellrus) - days, 0);
            carried = true;
        }
    }
    return carried;
}

} // namespace tavrel
