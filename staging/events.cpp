/*
 * Stages events outside of battle, from the day care to the magnet train. A function first leaves
 * if its overlay is open or the party is missing, where that matters, then rewrites the save or
 * the world so that the event falls due, and at last opens the screen through the game's own
 * calls. Where party members were changed for a screen of the world, refresh_party() comes in
 * between. Screens that are put into a slot directly also need a listener that closes the slot
 * again.
 */
#include <algorithm>

#include "game/core/text.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/growth/experience.h"
#include "game/growth/status.h"
#include "game/save/save_battle_adapter.h"
#include "game/world/cutscenes/trade_movie.h"
#include "game/world/cutscenes/trade_screen.h"
#include "game/world/endings/diploma_screen.h"
#include "game/world/hosts/trades.h"
#include "game/world/naming/nickname_prompt.h"
#include "game/world/overworld/events/event_habits.h"
#include "game/world/rules/arrival_texts.h"
#include "game/world/rules/creatures/party_steps.h"
#include "game/world/screen/map/poison.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/scripts/creature_events.h"
#include "game/world/screen/scripts/script_requests.h"
#include "game/world/script/runtime_request.h"
#include "game/world/state/party_summary.h"
#include "game/world/state/steps.h"
#include "game/world/state/world_state.h"
#include "staging/staged_game.h"
#include "staging/steps.h"
#include "staging/topics.h"

namespace tavrel::staging {
namespace {

// Returns a copy, so a world without rules still gives a full set of default ones.
Gen2Rules rules_of(StagedGame& game) {
    return game.world().rules ? *game.world().rules : Gen2Rules();
}

// Name and id are set as a pair, because together they tell the player's own creature from a
// traded one.
void make_own(StagedGame& game, Gen2SaveMon& mon) {
    mon.is_egg = false;
    mon.original_trainer = game.save().player_name;
    mon.ot_id = game.save().player_id;
}

void close(StagedGame& game, OverlaySlot slot) {
    game.stage().overlays.close(slot);
    game.stage().redraw = true;
}

} // namespace

// Replaces the first party member with one of the given species. It keeps the level that member
// had, unless least_level is higher. The party must not be empty, which the callers here check
// first. If the creature cannot be made, the old member stays.
void make_member(StagedGame& game, int species, int least_level) {
    const int level = std::max(game.member(0).level, least_level);
    const auto mon = BattleMon::create(game.data(), rules_of(game), species, level,
                                       game.data().creatures().moves_at_level(species, level));
    if (mon) {
        game.member(0) = SaveBattleAdapter::from_battle_mon(*mon);
        // The assignment has replaced the whole record, trainer included, so the ownership is
        // written after it.
        make_own(game, game.member(0));
    }
}

namespace {

void name_rater(StagedGame& game, const StagingWishes&) {
    if (!game.has_party("Name Rater preview needs a party")) {
        return;
    }
    // Done before the rater looks at the member, so that it is neither an egg nor somebody else's
    // creature.
    make_own(game, game.member(0));
    refresh_party(game.stage());
    if (EventHabits::of(game.data()).maps_run_themselves) { // and do the talking
        name_member(game.stage(), {.party_index = 0});
    } else {
        open_page_for(game.stage(), {.values = requests::NameRater{}});
    }
}

// The day care

using Role = requests::DayCare::Role;

void leave_guest(StagedGame& game, int slot, std::size_t index) {
    // The guest is a copy, and the member stays in the party as well. Creature and flags change in
    // one step, so the slot is not seen as taken while it is still empty. The flags are added to
    // those already set.
    game.state().change([&](WorldValues& values) {
        values.day_care_mons[static_cast<std::size_t>(slot)] = game.member(index);
        Byte& flags = slot == WorldValues::SLOT_MAN ? values.day_care_man : values.day_care_lady;
        flags = flags | DAY_CARE_ACTIVE | DAY_CARE_HAS_MON;
        return true;
    });
}

void let_grow(StagedGame& game, Gen2SaveMon& mon) {
    constexpr int LEVELS = 3;
    // Only the experience grows; the stored level stays behind. A member at level 5 gets the total
    // for level 8 and still says 5, and this gap is the growth that a withdrawal has to show.
    mon.exp = Gen2Experience::total_exp_at(game.data().creatures().species(mon.species).growth_rate,
                                           mon.level + LEVELS, rules_of(game));
}

void day_care(StagedGame& game, const StagingWishes& with) {
    if (!game.has_party("The Day-Care preview needs two party members", 2) ||
        EventHabits::of(game.data()).maps_run_themselves) {
        return;
    }
    const std::string role = with.word("role");
    // A word that is none of these ends as the man. "withdraw" does so too, on purpose: it is his
    // page, and the branch below knows it by the word and not by the role.
    Role who = role == "lady"      ? Role::LADY
               : role == "mon1"    ? Role::MON1
               : role == "mon2"    ? Role::MON2
               : role == "outside" ? Role::OUTSIDE
                                   : Role::MAN;
    // For either of the two creatures both slots are filled, member 0 with the man and member 1
    // with the lady. This is why two party members are asked for above.
    if (who == Role::MON1 || who == Role::MON2) {
        leave_guest(game, WorldValues::SLOT_MAN, 0);
        leave_guest(game, WorldValues::SLOT_LADY, 1);
    } else if (role == "withdraw") {
        // The growth has to come before the copy into the slot, or the guest would keep its old
        // experience.
        let_grow(game, game.member(1));
        leave_guest(game, WorldValues::SLOT_MAN, 1);
    } else if (who == Role::OUTSIDE) {
        game.state().change([&](WorldValues& values) {
            values.day_care_man = values.day_care_man | DAY_CARE_MAN_HAS_EGG;
            values.day_care_egg = game.member(0);
            return true;
        });
    }
    refresh_party(game.stage());
    open_page_for(game.stage(), {.values = requests::DayCare{who}});
}

void egg_hatch(StagedGame& game, const StagingWishes& with) {
    if (game.stage().overlays.is_open(OverlaySlot::HATCH) ||
        !game.has_party("Hatch preview needs a party")) {
        return;
    }
    make_member(game, std::max(with.number("species"), 1));
    // Made an egg only now, because make_member() clears is_egg. With one cycle left, a single
    // call of apply_egg_steps() can bring it to hatching. What that call returns goes on to
    // hatch_egg(), and if nothing hatches, no screen opens.
    Gen2SaveMon& egg = game.member(0);
    egg.is_egg = true;
    egg.hp = 0;
    egg.nickname = "EGG";
    egg.happiness = 1; // the cycles that are left
    const int due = apply_egg_steps(game.save());
    const auto hatched = hatch_egg(game.data(), game.state(), game.save(), due,
                                   host_of(game.stage()).caught_here(egg.level));
    refresh_party(game.stage());
    if (hatched) {
        show_hatching(game.stage(), {*hatched});
    }
}

void trade_animation(StagedGame& game, const StagingWishes& with) {
    WorldStage& stage = game.stage();
    if (stage.overlays.is_open(OverlaySlot::TRADE_ANIMATION) ||
        !game.has_party("Trade preview needs a party")) {
        return;
    }
    const std::string partner = "MIRAVO";
    make_own(game, game.member(0));
    // The creature is taken by value, so the changes for the movie do not reach the party. Species
    // 0 keeps the creature's own, and SPECIES_EGG sets is_egg but leaves the species alone. With
    // the table's zeros, the first member is traded for a copy of the last; in a party of one,
    // both are the same creature.
    const auto traveller = [&](Gen2SaveMon mon, int species, const std::string& trainer) {
        mon.is_egg = species == PartySummary::SPECIES_EGG;
        if (species > 0 && !mon.is_egg) {
            mon.species = species;
        }
        return traded(game.data(), mon, trainer);
    };
    auto movie = open_trade_movie(
        stage.services, game.data(),
        {.given = traveller(game.member(0), with.number("given"), game.save().player_name),
         .received = traveller(game.save().party.back(), with.number("received"), partner),
         .partner = partner},
        with.flag("half") ? TradeMovie::Side::PARTNER : TradeMovie::Side::PLAYER);
    if (!movie) {
        return;
    }
    auto& screen = stage.overlays.open(
        OverlaySlot::TRADE_ANIMATION,
        std::make_unique<TradeAnimationScreen>(stage.services.options, std::move(movie)));
    // The listener is in place before the frames run, so a movie that closes within them is heard
    // as well.
    stage.overlays.listen(OverlaySlot::TRADE_ANIMATION, screen.closed,
                          [&game] { close(game, OverlaySlot::TRADE_ANIMATION); });
    game.frames(with.number("frames"));
}

void gift_nickname(StagedGame& game, const StagingWishes& with) {
    WorldStage& stage = game.stage();
    const int species = std::max(with.number("species"), 1);
    const std::string& name = game.data().creatures().species(species).name;
    if (stage.overlays.is_open(OverlaySlot::NICKNAME)) {
        return;
    }
    // An empty name means that the cartridge has no such species. That is noted, and no prompt
    // opens.
    if (name.empty()) {
        game.note(format_text("This cartridge has no species %d", species));
        return;
    }
    NicknameRequest request{.species = species};
    if (with.flag("boxed")) {
        // The text is made with the species name and stored in the lambda before a nickname is
        // chosen. The nickname that comes in later is ignored.
        request.after = [text = sent_to_box_text(game.data(), name)](std::string_view) {
            return text;
        };
    }
    auto& prompt = stage.overlays.open(
        OverlaySlot::NICKNAME,
        std::make_unique<NicknamePrompt>(stage.services, game.data(), std::move(request),
                                         &stage.transition));
    stage.overlays.listen(OverlaySlot::NICKNAME, prompt.closed,
                          [&game](const std::string&) { close(game, OverlaySlot::NICKNAME); });
    game.note("Nickname");
}

void whiteout(StagedGame& game, const StagingWishes&) {
    if (!game.has_party("Blackout preview needs a party")) {
        return;
    }
    // With 1 hp and poison on each member, one round of poison damage is enough for the whole
    // party. Eggs are turned into creatures, so that none of them is left out of it.
    for (Gen2SaveMon& mon : game.save().party) {
        mon.is_egg = false;
        mon.hp = 1;
        mon.status = Gen2Status::POISON;
    }
    refresh_party(game.stage());
    // The counter is set to the phase in which poison acts, so the call below can do its damage
    // without any steps being walked.
    game.state().set(&WorldValues::poison_step_count, POISON_STEP_PHASE);
    spend_poison_steps(game.stage());
}

// Empty in two cases: the member cannot be turned into a battle creature, or no evolution is due
// for it.
std::optional<EvolutionPlan> due_evolution(StagedGame& game) {
    const auto mon = SaveBattleAdapter::to_battle_mon(game.data(), rules_of(game), game.member(0));
    return mon ? Gen2Evolution::plan_after_battle(*mon, 0, game.world().object_time_of_day)
               : std::nullopt;
}

/// Makes the first member one that grows up with its next level.
bool let_evolve(StagedGame& game) {
    const CreatureData& creatures = game.data().creatures();
    for (int species = 1; species <= creatures.species_count(); ++species) {
        for (const Evolution& evolution : creatures.species(species).evolutions) {
            if (evolution.method == Gen2Layout::EVOLVE_LEVEL) {
                // The parameter is the level that the evolution asks for, and it serves as
                // least_level. If it is 16, a member at level 5 is raised to 16, while one at 40
                // stays at 40.
                make_member(game, species, evolution.parameter);
                return true;
            }
        }
    }
    return false;
}

void level_evolution(StagedGame& game, const StagingWishes&) {
    if (game.stage().overlays.is_open(OverlaySlot::EVOLUTION) ||
        !game.has_party("Evolution preview needs a party")) {
        return;
    }
    auto plan = due_evolution(game);
    // A member that is due by itself is kept. Only without a plan does let_evolve() run and
    // replace it.
    if (!plan && !let_evolve(game)) {
        game.note("Evolution preview: this cache has no level evolution");
        return;
    }
    // let_evolve() has put another creature in first place, so the plan is made anew. It can still
    // be empty, hence the second test below.
    plan = plan ? plan : due_evolution(game);
    refresh_party(game.stage());
    if (plan) {
        show_evolutions(game.stage(), {*plan}, [] {});
    }
}

// What is printed, and a ride

void glyvane_printer(StagedGame& game, const StagingWishes& with) {
    // The presses are meant for the page, so they are left out if it does not open. RIGHT comes
    // first to reach the slot, then A prints what is chosen there.
    if (open_page_for(game.stage(), {.values = requests::GlyvanePrinter{.caught = 1}})) {
        game.press(Button::RIGHT, with.number("slot"));
        game.press(Button::A, with.number("printing"));
    }
}

void diploma(StagedGame& game, const StagingWishes& with) {
    WorldOverlays& overlays = game.stage().overlays;
    // The order of the conditions matters: show_diploma() has to succeed before the slot's host is
    // dereferenced below. A diploma that is open already keeps its page.
    if (!overlays.is_open(OverlaySlot::DIPLOMA) &&
        show_diploma(game.stage(), {with.flag("printing")}) && with.number("page") > 1) {
        static_cast<DiplomaScreen&>(*overlays.host(OverlaySlot::DIPLOMA))
            .turn_page(game.stage().services, game.data(), game.save().game_time);
    }
}

void printer(StagedGame& game, const StagingWishes& with) {
    using Page = requests::Printer::Page;
    constexpr int SCORE = 0x1234;
    const std::string page = with.word("page");
    // This looks at the same slot as diploma(), so nothing is printed while a diploma is open. A
    // page word other than "diploma" and "high_score" gives the portrait.
    if (!game.stage().overlays.is_open(OverlaySlot::DIPLOMA)) {
        show_print(game.stage(), {.page = page == "diploma"      ? Page::DIPLOMA
                                          : page == "high_score" ? Page::HIGH_SCORE
                                                                 : Page::PORTRAIT,
                                  .preview = with.flag("preview"),
                                  .hi_score = SCORE,
                                  .party_index = 0});
    }
}

void magnet_train(StagedGame& game, const StagingWishes& with) {
    if (!game.stage().overlays.is_open(OverlaySlot::MAGNET_TRAIN)) {
        open_page_for(game.stage(), {.values = requests::MagnetTrain{with.flag("to_mercadon")}});
        // The frames run after the ride has been asked for, so a higher number shows a later
        // moment of it, and 0 its start.
        game.frames(with.number("frames"));
    }
}

// The words and numbers in the second text are read by key in the functions above. A new role or
// page also needs its branch there, or it falls to the man or the portrait without a note.
constexpr Situation EVENTS[] = {
    {"name_rater", "", "the name rater", name_rater, 90},
    {"day_care", "role=man", "the day care: man, lady, mon1, mon2, withdraw or outside", day_care,
     90},
    {"egg_hatch", "species=1", "an egg hatches", egg_hatch, 300},
    {"trade_animation", "frames=0 half=0 given=0 received=0",
     "the movie of a trade; half 1 is the partner's, species 253 an egg", trade_animation, 300},
    {"gift_nickname", "species=1 boxed=0", "whether a gift shall have a nickname", gift_nickname,
     90},
    {"whiteout", "", "poison lays the whole party low", whiteout},
    {"level_evolution", "", "somebody evolves after a battle", level_evolution, 200},
    {"glyvane_printer", "slot=0 printing=0", "the printer in the ruins", glyvane_printer, 0},
    {"diploma", "printing=0 page=1", "the diploma for a whole index; page 2 tells the time played",
     diploma, 0},
    {"printer", "page=portrait preview=0", "a printed portrait, diploma or high_score", printer, 0},
    {"magnet_train", "frames=0 to_mercadon=0", "the ride on the magnet train", magnet_train, 180},
};

} // namespace

std::span<const Situation> events() {
    return EVENTS;
}

} // namespace tavrel::staging
