/*
 * Opens the town map, the creature index and the gear as overlays and settles what follows when
 * one of them closes: the START menu again, or a continuation from the caller. Each screen is
 * moved into its overlay slot first, and its signals are listened to afterwards. The gear and the
 * map card replace each other: the gear's `map_asked` closes it for the card, and the card's
 * `switched` closes that for the gear. Openers that return a bool leave a missing screen to their
 * caller, while those for the START menu go back there themselves.
 */
#include "game/world/screen/player/player_gear.h"

#include <memory>
#include <utility>

#include "game/core/sound/gen2_sfx.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/world/endings/diploma_screen.h"
#include "game/world/gear/gear_screen.h"
#include "game/world/gear/town_map_screen.h"
#include "game/world/index/index_screen.h"
#include "game/world/overworld/events/dispatch.h"
#include "game/world/overworld/events/phone_calls.h"
#include "game/world/phone/radio_show.h"
#include "game/world/screen/map/journeys.h"
#include "game/world/screen/map/map_fades.h"
#include "game/world/screen/player/player_menus.h"
#include "game/world/screen/scripts/script_results.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"
#include "game/world/script/script_result.h"

namespace tavrel {
namespace {

// The menu is opened right after the way back from the fade has begun, so that it comes into view
// together with the map.
void back_to_start_menu(WorldStage& stage) {
    show_fade(stage); // the text box has its own colours again
    close_faded_menu(stage);
    open_player_menu(stage, Button::START);
}

void close(WorldStage& stage, OverlaySlot slot) {
    stage.overlays.close(slot);
    stage.redraw = true;
}

/// Shows a map until it closes. False without one.
bool show_map(WorldStage& stage, std::unique_ptr<TownMapScreen> map,
              std::function<void(int)> closed) {
    // `closed` is not called in this case, so a caller that has to go on either way must do so
    // itself when it gets false.
    if (!map) {
        return false;
    }
    TownMapScreen& opened = stage.overlays.open(OverlaySlot::TOWN_MAP, std::move(map));
    stage.overlays.listen(OverlaySlot::TOWN_MAP, opened.closed,
                          [&stage, closed = std::move(closed)](int destination) {
                              const auto then = closed; // it goes with the map
                              // The slot is emptied before the continuation runs, so that it finds
                              // the map gone and may open something else.
                              close(stage, OverlaySlot::TOWN_MAP);
                              then(destination);
                          });
    return true;
}

IndexScreen& show_index(WorldStage& stage, std::unique_ptr<IndexScreen> opened, Then closed) {
    IndexScreen& index = stage.overlays.open(OverlaySlot::VELLDEX, std::move(opened));
    // The nest map lies in its own slot over the index, which stays open beneath it and is told
    // when the map has closed. The result lets the index know whether there was a map to show.
    index.show_nests = [&stage, &index](int species) {
        return show_map(stage, TownMapScreen::open_nests(stage.services, stage.world, species),
                        [&index](int) { index.nests_closed(); });
    };
    stage.overlays.listen(OverlaySlot::VELLDEX, index.printing, [&stage](bool on) {
        if (on) {
            play_printer_music(stage.services, stage.data);
        } else {
            play_map_music(stage);
        }
    });
    stage.overlays.listen(OverlaySlot::VELLDEX, index.closed,
                          [&stage, &index, closed = std::move(closed)] {
                              const Then then = closed;
                              // Read before the slot closes, because the index goes with it.
                              // open_index hands the number back in, so the next visit starts from
                              // the species seen last.
                              stage.world.menus.index_species = index.last_species();
                              close(stage, OverlaySlot::VELLDEX);
                              then();
                          });
    return index;
}

// Declared ahead because the gear and the map card open each other.
void show_gear(WorldStage& stage, GearScreen::Card card);

void show_map_card(WorldStage& stage) {
    auto map = TownMapScreen::open(stage.services, stage.world, TownMapScreen::Kind::GEAR_CARD);
    // show_map takes over the ownership, so the address is kept for listening to `switched` below.
    // It is used only after show_map has succeeded, when it cannot be null.
    TownMapScreen* card = map.get();
    if (!show_map(stage, std::move(map), [&stage](int) { back_to_start_menu(stage); })) {
        back_to_start_menu(stage);
        return;
    }
    stage.overlays.listen(OverlaySlot::TOWN_MAP, card->switched, [&stage](Button direction) {
        using Card = GearScreen::Card;
        const Card next = GearScreen::next_card(*stage.world.state, Card::MAP, direction);
        // Getting MAP back means that the direction leads to no other card, and the map stays
        // open.
        if (next != Card::MAP) {
            close(stage, OverlaySlot::TOWN_MAP);
            show_gear(stage, next);
            play_effect(stage, Gen2Sfx::SFX_READ_TEXT_2); // behind the music of a station
        }
    });
}

/// The call speaks in the text box of the map. When it is over, that one still has its last lines.
GearScreen::Speech speech_of(WorldStage& stage) {
    GearScreen::Speech speech;
    speech.over = !script_busy(stage.world);
    // The box is made visible just while its layer is taken and gets its former state back below.
    // With lines in the box, a hidden one yields text once the script is over, but none while the
    // script is still busy: then `text` keeps its default.
    const bool visible = std::exchange(stage.text_box.visible, true);
    if ((visible || speech.over) && !join_texts(stage.text_box.text_lines(), "").empty()) {
        speech.text = stage.text_box.layer();
    }
    stage.text_box.visible = visible;
    return speech;
}

void show_gear(WorldStage& stage, GearScreen::Card card) {
    auto opened = GearScreen::open(stage.services, stage.world, card);
    if (!opened) {
        stage.note("The cartridge has no gear");
        back_to_start_menu(stage);
        return;
    }
    GearScreen& gear = stage.overlays.open(OverlaySlot::VELLGEAR, std::move(opened));
    gear.speech = [&stage] { return speech_of(stage); };
    stage.overlays.listen(OverlaySlot::VELLGEAR, gear.called, [&stage, &gear](int contact) {
        stage.text_box.show_text({}); // what was read on the map is no part of the call
        const OutgoingCall call = request_outgoing_phone_call(stage.world, contact);
        // If the call does not come about, only the reason is noted and the gear stays open.
        if (!call.ok) {
            stage.note("Nobody answers: " + call.reason);
            return;
        }
        // The lines of the call are shown on the gear through speech_of, so the box takes the
        // gear's palette before the results bring any up. back_to_start_menu sees to the box's own
        // colours afterwards.
        stage.text_box.set_palette(gear.box_palette());
        show_script_results(stage, call.results);
    });
    stage.overlays.listen(OverlaySlot::VELLGEAR, gear.map_asked, [&stage] {
        close(stage, OverlaySlot::VELLGEAR);
        show_map_card(stage);
    });
    stage.overlays.listen(OverlaySlot::VELLGEAR, gear.closed, [&stage] {
        close(stage, OverlaySlot::VELLGEAR);
        back_to_start_menu(stage);
    });
}

} // namespace

void open_index(WorldStage& stage) {
    auto opened = IndexScreen::open(stage.services, stage.data, *stage.world.state,
                                    stage.world.menus.index_species);
    const Then back = [&stage] { back_to_start_menu(stage); };
    if (opened) {
        // Here `back` waits until the index closes; without an index it has to run at once, or the
        // player would not get back to the START menu.
        show_index(stage, std::move(opened), back);
    } else {
        stage.note("The cartridge has no creature index");
        back();
    }
}

bool open_index_entry(WorldStage& stage, int species, bool whole, Then closed) {
    auto opened =
        IndexScreen::open_entry(stage.services, stage.data, *stage.world.state, species, whole);
    // Noted before the move below, which leaves `opened` empty.
    const bool found = opened != nullptr;
    if (found) {
        show_index(stage, std::move(opened), std::move(closed));
    }
    return found;
}

void open_gear(WorldStage& stage) {
    stage.world.radio.show.reset(); // it was put away on another card
    show_gear(stage, GearScreen::Card::CLOCK);
}

void open_phone(WorldStage& stage) {
    stage.world.radio.show.reset();
    show_gear(stage, GearScreen::Card::PHONE);
}

bool open_town_map(WorldStage& stage, Then closed) {
    // The map reports a destination when it closes, which only matters for flying and is dropped
    // here.
    return show_map(stage, TownMapScreen::open(stage.services, stage.world),
                    [closed = std::move(closed)](int) { closed(); });
}

void open_town_map(WorldStage& stage) {
    const Then back = [&stage] { back_to_start_menu(stage); };
    // False means that show_map has not kept `back`, so it is called here. Either way the START
    // menu is reopened once.
    if (!open_town_map(stage, back)) {
        back();
    }
}

bool open_fly_map(WorldStage& stage, const FlyRequest& fly, Then cancelled) {
    return show_map(stage, TownMapScreen::open_fly(stage.services, stage.world, fly),
                    [&stage, cancelled = std::move(cancelled)](int destination) {
                        // Any negative number stands for no choice, while 0 is a real destination:
                        // -1 runs `cancelled`, 0 flies.
                        if (destination >= 0) {
                            fly_to(stage, destination);
                        } else {
                            cancelled();
                        }
                    });
}

} // namespace tavrel
