/*
 * Puts the scenes about creatures over the map, such as evolutions, hatching, nicknames and
 * printed pages, and writes their outcome into the save. A function opens a screen in its overlay
 * slot, listens to it and returns at once; the work goes on in the listener when the player is
 * done. There the slot is closed first, then the next step runs or the waiting script gets its
 * answer. Where a function returns a bool, false means that nothing was opened and no answer will
 * come from here.
 */
#include "game/world/screen/scripts/creature_events.h"

#include <utility>

#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/save/save_data.h"
#include "game/world/cutscenes/evolution_screen.h"
#include "game/world/cutscenes/hatch_screen.h"
#include "game/world/endings/diploma_screen.h"
#include "game/world/hosts/capture.h"
#include "game/world/hosts/requests_host.h"
#include "game/world/hosts/stored_evolution.h"
#include "game/world/naming/naming_screen.h"
#include "game/world/naming/nickname_prompt.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/rules/arrival_texts.h"
#include "game/world/rules/creatures/creature_habits.h"
#include "game/world/screen/battles/defeat.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/player/party_view.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/script_habits.h"
#include "game/world/screen/scripts/script_requests.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/requests.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

// The party is read anew after the slot has closed, since the scene may have changed a name or a
// species.
void close(WorldStage& stage, OverlaySlot slot) {
    stage.overlays.close(slot);
    refresh_party(stage);
    stage.redraw = true;
}

/// The moves on offer afterwards.
std::vector<int> evolve(WorldStage& stage, const EvolutionPlan& plan) {
    const Gen2Rules rules = stage.world.rules ? *stage.world.rules : Gen2Rules();
    // The plan must name a member of the saved party: neither the save nor the index is checked
    // here.
    Gen2SaveMon& mon = stage.save()->party[static_cast<std::size_t>(plan.index)];
    const auto done = apply_evolution(stage.data, rules, mon, plan.new_species);
    // An evolution that cannot be applied registers nothing and offers no moves.
    if (!done) {
        return {};
    }
    // Registered under the new species, but with the values the creature already had.
    register_arrival(*stage.world.state, plan.new_species, mon.dvs);
    return done->move_offers;
}

using Evolve = std::function<std::vector<int>(const EvolutionPlan&)>;

void open_evolutions(WorldStage& stage, std::vector<EvolutionPlan> plans, const Evolve& evolve,
                     Then after) {
    // `evolve` is handed in because the two callers differ: on the map the creature still has to
    // be changed, after a trade that has been done already.
    EvolutionScreen& screen =
        stage.overlays.open(OverlaySlot::EVOLUTION,
                            EvolutionScreen::open(stage.services, stage.data, std::move(plans)));
    stage.overlays.listen(OverlaySlot::EVOLUTION, screen.resolved,
                          [&stage, &screen, evolve](const EvolutionPlan& plan, bool canceled) {
                              // A canceled evolution leaves the creature as it is, and no moves
                              // are offered.
                              if (canceled) {
                                  return;
                              }
                              const std::vector<int> moves = evolve(plan);
                              if (!moves.empty()) {
                                  // The screen is held before the moves are offered, so that
                                  // resume() finds it waiting even if the offer is settled at
                                  // once. The callback refers to the screen, which therefore has
                                  // to stay open until then.
                                  screen.hold();
                                  offer_level_moves(stage, plan.index, moves,
                                                    [&screen] { screen.resume(); });
                              }
                          });
    stage.overlays.listen(OverlaySlot::EVOLUTION, screen.closed,
                          [&stage, after = std::move(after)] {
                              // Copied before the slot is closed. The map's music returns before
                              // the next step, which may then start music of its own.
                              const Then next = after;
                              close(stage, OverlaySlot::EVOLUTION);
                              play_map_music(stage);
                              next();
                          });
}

/// The script hears of the creature once it has its name.
void ask_nickname(WorldStage& stage, NicknameRequest request) {
    GiftAnswer answer;
    // Negative values mean that none were settled, and the answer leaves them out. They are read
    // here because the request is moved into the prompt below.
    if (request.dvs >= 0) {
        answer.dvs = request.dvs;
    }
    NicknamePrompt& prompt =
        stage.overlays.open(OverlaySlot::NICKNAME,
                            std::make_unique<NicknamePrompt>(
                                stage.services, stage.data, std::move(request), &stage.transition));
    stage.overlays.listen(OverlaySlot::NICKNAME, prompt.closed,
                          [&stage, answer](const std::string& name) {
                              // The captured answer is constant inside the listener, so the name
                              // goes into a copy.
                              GiftAnswer named = answer;
                              named.nickname = name;
                              close(stage, OverlaySlot::NICKNAME);
                              show_answer(stage, complete_request(host_of(stage), {}, named));
                          });
}

} // namespace

void show_evolutions(WorldStage& stage, std::vector<EvolutionPlan> plans, Then after) {
    // With nobody to evolve no screen opens, and what follows happens at once.
    if (plans.empty()) {
        after();
        return;
    }
    open_evolutions(
        stage, std::move(plans),
        [&stage](const EvolutionPlan& plan) { return evolve(stage, plan); }, std::move(after));
}

void show_trade_evolution(WorldStage& stage, const TradeScene& trade, Then after) {
    if (!trade.evolution) {
        after();
        return;
    }
    open_evolutions(
        stage, {*trade.evolution},
        [&stage, moves = trade.move_offers](const EvolutionPlan& plan) {
            // The trade has already worked out the evolution and its moves. What is left is to
            // register the new species with the values of the member at that place.
            const Gen2SaveMon& mon = stage.save()->party[static_cast<std::size_t>(plan.index)];
            register_arrival(*stage.world.state, plan.new_species, mon.dvs);
            return moves;
        },
        std::move(after));
}

void show_hatching(WorldStage& stage, std::vector<Hatched> hatched) {
    HatchScreen& screen = stage.overlays.open(
        OverlaySlot::HATCH,
        std::make_unique<HatchScreen>(
            stage.services, stage.data, std::move(hatched),
            HatchScreen::Look{.shell = stage.data.sprites().overworld_sprite_palette(
                                  0, map_time_of_day(stage.world)),
                              .forced = is_brennock(stage),
                              .transition = &stage.transition}));
    // A name is written to the party as soon as it is given, while the screen is still open;
    // close() then makes the party view catch up.
    stage.overlays.listen(OverlaySlot::HATCH, screen.named,
                          [&stage](int member, const std::string& name) {
                              Capture::rename_party_mon(host_of(stage), member, name);
                          });
    stage.overlays.listen(OverlaySlot::HATCH, screen.closed, [&stage] {
        close(stage, OverlaySlot::HATCH);
        // The fade of the submenu is ended after the overlay is gone, and the music of the map
        // comes last.
        stage.transition.close_submenu({}, FadedMenu::HATCH);
        play_map_music(stage);
    });
}

namespace {

/// Before the question the player reads what he got, and then where it went.
NicknameRequest announced_gift(const WorldStage& stage, const requests::Gift& gift,
                               const std::string& species, GiftDestination destination) {
    NicknameRequest request{.question = capture_nickname_question(stage.data, species)};
    // A bare gift gets the question alone, with no text before or after it.
    if (gift.bare) {
        return request;
    }
    // If there is no room, the prompt is marked as refused and says that the box is full, in place
    // of what the player got.
    request.refused = destination == GiftDestination::FULL;
    request.before = request.refused ? gen1_box_is_full_text()
                                     : gen1_got_mon_text(stage.save()->player_name, species);
    if (destination == GiftDestination::BOX) {
        // A function and not a finished text, because the name is known only after the question.
        // Boxes are stored from 0 and shown from 1: a current_box of 2 is told as box 3.
        request.after = [box = stage.save()->current_box + 1](std::string_view name) {
            return gen1_sent_to_box_text(name, box);
        };
    }
    return request;
}

} // namespace

bool name_gift(WorldStage& stage, const requests::Gift& gift) {
    const std::string& species = stage.data.creatures().species(gift.mirelk).name;
    // Other kinds of gift, a species without a name and a prompt that is already open are turned
    // down here, before anything is drawn or changed.
    if (!stage.save() || gift.kind != requests::Gift::Kind::NORMAL || species.empty() ||
        stage.overlays.is_open(OverlaySlot::NICKNAME)) {
        return false;
    }
    const GiftDestination destination = gift_destination(*stage.save());
    const bool boxed = destination == GiftDestination::BOX;
    const bool announced = ScriptHabits::of(stage.data).gifts_are_announced;
    // With no room the prompt opens only where gifts are announced, to say so. A gift that already
    // has a name needs a prompt only if it goes to a box, to tell the player where it went.
    if ((destination == GiftDestination::FULL && !announced) || (gift.named && !boxed)) {
        return false;
    }
    NicknameRequest request;
    // The name is settled, so the text about the box is shown and the question is marked as
    // refused.
    if (gift.named) {
        request.before = sent_to_box_text(stage.data, species);
        request.refused = true;
    } else if (announced) {
        request = announced_gift(stage, gift, species, destination);
    } else if (boxed) {
        // Here the text does not depend on the name given, so it is made once and returned as it
        // is.
        request.after = [text = sent_to_box_text(stage.data, species)](std::string_view) {
            return text;
        };
    }
    // Set after the branches, because announced_gift() replaces the whole request.
    request.species = gift.mirelk;
    request.forced = is_brennock(stage);
    // Where the habits fix the values of a gift sent to a box, no random number is drawn. A gift
    // for the party, or one without such a rule, gets random values.
    const auto boxed_dvs = boxed ? CreatureHabits::of(stage.data).sent_off_gift_dvs : std::nullopt;
    request.dvs = boxed_dvs ? *boxed_dvs : BattleMon::random_dvs(stage.encounter_random);
    ask_nickname(stage, std::move(request));
    return true;
}

bool name_contest_mon(WorldStage& stage, const requests::ContestMon& /*asked*/) {
    // The creature comes from the world's state; the request itself carries nothing that is used
    // here.
    const ContestMon& caught = stage.world.state->values().contest_mon;
    if (!stage.save() || stage.data.creatures().species(caught.species).name.empty() ||
        stage.overlays.is_open(OverlaySlot::NICKNAME) ||
        gift_destination(*stage.save()) == GiftDestination::FULL) {
        return false;
    }
    ask_nickname(stage,
                 {.species = caught.species, .dvs = caught.dvs, .forced = is_brennock(stage)});
    return true;
}

namespace {

// Shared by the diploma, the photo and the high score. The callers pass on whatever opening gave
// them, and null ends here with false.
bool show_printed(WorldStage& stage, std::unique_ptr<DiplomaScreen> opened) {
    if (!opened) {
        return false;
    }
    DiplomaScreen& screen = stage.overlays.open(OverlaySlot::DIPLOMA, std::move(opened));
    stage.overlays.listen(OverlaySlot::DIPLOMA, screen.closed, [&stage] {
        close(stage, OverlaySlot::DIPLOMA);
        play_map_music(stage);
        // The script is answered after the menu has faded, with an empty answer: it learns that
        // the page was closed and nothing more.
        close_faded_menu(stage, [&stage] {
            show_script_results(stage, complete_runtime_request(stage.world, RuntimeAnswer()));
        });
    });
    return true;
}

} // namespace

bool show_diploma(WorldStage& stage, const requests::Diploma& asked) {
    return stage.save() &&
           show_printed(stage, DiplomaScreen::open(stage.services, stage.data,
                                                   stage.save()->player_name, asked.printing));
}

bool print_member(WorldStage& stage, const requests::PartyPrint& photo) {
    const int member = photo.slot;
    // The slot comes from a script, so it is checked against the party before it is used as an
    // index.
    return stage.save() && member >= 0 && member < std::ssize(stage.save()->party) &&
           show_printed(stage, DiplomaScreen::open_photo(
                                   stage.services, stage.data,
                                   stage.save()->party[static_cast<std::size_t>(member)]));
}

bool show_print(WorldStage& stage, const requests::Printer& print) {
    switch (print.page) {
        case requests::Printer::Page::DIPLOMA:
            // The screen asks whether to print, the request whether to show a preview, hence the
            // negation: a preview of true becomes a printing of false.
            return show_diploma(stage, {!print.preview});
        case requests::Printer::Page::PORTRAIT:
            return print_member(stage, {print.party_index});
        case requests::Printer::Page::HIGH_SCORE:
            return stage.save() &&
                   show_printed(stage, DiplomaScreen::open_high_score(
                                           stage.services, stage.data, stage.save()->player_name,
                                           print.hi_score, !print.preview));
    }
    // Reached if the page is none of the three above.
    return false;
}

bool name_member(WorldStage& stage, const requests::Nickname& asked) {
    const int member = asked.party_index;
    // The member is checked before his species is read. The listener later uses the same index to
    // rename him.
    if (!stage.save() || member < 0 || member >= std::ssize(stage.save()->party)) {
        return false;
    }
    const int species = stage.save()->party[static_cast<std::size_t>(member)].species;
    auto opened = NamingScreen::open(stage.services, stage.data,
                                     {.kind = NamingKeyboard::Kind::CREATURE,
                                      .prompt = stage.data.creatures().species(species).name,
                                      .species = species});
    if (!opened) {
        return false;
    }
    NamingScreen& screen = stage.overlays.open(OverlaySlot::GEN1_NICKNAME, std::move(opened));
    stage.overlays.listen(
        OverlaySlot::GEN1_NICKNAME, screen.closed, [&stage, member](const std::string& entered) {
            RuntimeAnswer answer;
            answer.name = entered;
            // An empty entry leaves the name in the party as it was, but the script still gets it
            // as its answer and can tell that nothing was entered.
            if (!entered.empty()) {
                Capture::rename_party_mon(host_of(stage), member, entered);
            }
            close(stage, OverlaySlot::GEN1_NICKNAME);
            // The answer is captured by value, because the closing fade may outlast this listener.
            close_faded_menu(stage, [&stage, answer] {
                show_script_results(stage, complete_runtime_request(stage.world, answer));
            });
        });
    return true;
}

bool name_rival(WorldStage& stage, const requests::RivalName& rival) {
    auto opened =
        NamingScreen::open(stage.services, stage.data,
                           {.prompt = "RIVAL'S NAME?", .sprite = NamingRequest::RIVAL_SPRITE});
    if (!opened) {
        return false;
    }
    // The name that stands if the player enters none: the script's own if it gives one, else the
    // general word from the game's data.
    const std::string usual =
        rival.default_name.empty() ? stage.data.words().nameless_rival : rival.default_name;
    NamingScreen& screen = stage.overlays.open(OverlaySlot::RIVAL_NAME, std::move(opened));
    stage.overlays.listen(OverlaySlot::RIVAL_NAME, screen.closed,
                          [&stage, usual](const std::string& entered) {
                              RuntimeAnswer answer;
                              // The entry and the usual name are settled into one here, so the
                              // script gets the outcome and not the bare entry.
                              answer.name = name_or(stage.data, entered, usual);
                              close(stage, OverlaySlot::RIVAL_NAME);
                              // The answer goes through the host and its results are shown, unlike
                              // in name_member(), which completes the request on the world
                              // directly.
                              const auto go_on = [&stage, answer] {
                                  show_answer(stage, complete_request(host_of(stage), answer));
                              };
                              close_faded_menu(stage, go_on, false);
                          });
    return true;
}

} // namespace tavrel
