/*
 * Runs the gear's clock, phone and radio cards on one set of state. Buttons change that state and
 * drop shown_; advance_frame carries on whatever takes time, such as the closing sound, the radio
 * programme, an answered question or a phone call; show draws again when shown_ is null. A call
 * passes from RINGING to SPOKEN, where the owner runs it after the called signal, then through
 * OVER and HANGING_UP back to NONE. Leaving the radio card has to come before card_ changes, since
 * that step looks at card_ to know whether there is music to put back.
 */
#include "game/world/gear/gear_screen.h"

#include <algorithm>
#include <array>
#include <utility>

#include "game/core/handheld.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/graphics/sprite_data.h"
#include "game/data/screens/town_map_data.h"
#include "game/data/world/facility_data.h"
#include "game/data/world/sound_data.h"
#include "game/options/options.h"
#include "game/render/menu/list_cursor.h"
#include "game/render/picture/pic_image.h"
#include "game/world/overworld/events/radio.h"
#include "game/world/overworld/maps/map_identity.h"
#include "game/world/overworld/overworld.h"
#include "game/world/phone/phone_ring.h"
#include "game/world/phone/radio_show.h"
#include "game/world/rules/phone_rules.h"
#include "game/world/state/engine_flags.h"
#include "game/world/state/world_state.h"

namespace tavrel {

namespace {

// PLACES is the length of the whole contact list with its empty places, ROWS the part of it in
// view, so scroll_ runs from 0 to PLACES - ROWS.
constexpr int PLACES = WorldValues::PHONE_CONTACT_CAPACITY, ROWS = Gen2TownMapPage::PHONE_ROWS;
// The ringing sound is played RINGS times before the call is put through. QUIET_AFTER_CALL is how
// many frames must pass after the last words before A or B hangs up.
constexpr int RINGS = 2, QUIET_AFTER_CALL = 10;

GearCards cards_of(const Gen2WorldState& state) {
    return {state.is_engine_flag_active(ENGINE_MAP_CARD),
            state.is_engine_flag_active(ENGINE_PHONE_CARD),
            state.is_engine_flag_active(ENGINE_RADIO_CARD)};
}

/// Mom and the professor stay.
bool can_be_forgotten(const PhoneContact& contact) {
    // The numbers are compared for class 0 alone, so a trainer whose number happens to equal one
    // of the two constants can still be deleted.
    return contact.trainer_class != 0 ||
           (contact.trainer_number != Gen2WorldPhone::CONTACT_MOM &&
            contact.trainer_number != Gen2WorldPhone::CONTACT_HOLLICK);
}

} // namespace

std::unique_ptr<GearScreen> GearScreen::open(const Services& services, Overworld& world,
                                             Card card) {
    auto page = Gen2TownMapPage::from_data(world.data, services.options.textbox_frame);
    if (!page || !page->has_cards()) {
        return nullptr;
    }
    // The constructor is private, which rules out make_unique. enter runs on the finished object
    // because opening on the radio card tunes in and may start music at once.
    std::unique_ptr<GearScreen> screen(new GearScreen(services, world, std::move(page)));
    screen->enter(card);
    return screen;
}

GearScreen::GearScreen(const Services& services, Overworld& world,
                       std::unique_ptr<Gen2TownMapPage> page)
    : HandheldScreen(services.options),
      services_(services),
      world_(world),
      page_(std::move(page)) {}

void GearScreen::play(int effect, bool waited) {
    services_.sound.play(world_.data.sounds().effect(effect, waited));
}

// Cards

GearScreen::Card GearScreen::next_card(const Gen2WorldState& state, Card from, Button direction) {
    const GearCards cards = cards_of(state);
    // The order must match the Card enum, as the index is cast to a Card and back. The clock needs
    // no flag.
    const std::array owned{true, cards.map, cards.phone, cards.radio};
    // Whatever is not LEFT counts as RIGHT. With the phone but no map, RIGHT from the clock tries
    // 1, finds it missing, and stops at 2, the phone.
    const int way = direction == Button::LEFT ? -1 : 1;
    for (int card = static_cast<int>(from) + way; card >= 0 && card < std::ssize(owned);
         card += way) {
        if (owned[static_cast<std::size_t>(card)]) {
            return static_cast<Card>(card);
        }
    }
    // There is no wrapping round at either end; getting the same card back tells the caller to
    // stay.
    return from;
}

void GearScreen::enter(Card card) {
    card_ = card;
    // Choices, question and message need no reset here, since handle_button lets LEFT and RIGHT
    // through only when none of them is open.
    scroll_ = cursor_ = 0;
    if (card == Card::RADIO) {
        // A programme that is already running is kept and just its station is read again.
        // Otherwise the knob position stored in the world state decides.
        world_.radio.show ? receive(radio_station(world_))
                          : tune(world_.state->values().radio_knob);
    }
    shown_.reset();
}

void GearScreen::switch_card(Button direction) {
    const Card next = next_card(*world_.state, card_, direction);
    if (next == card_) {
        return;
    }
    // This must come before enter, which overwrites card_ and with it the knowledge that the radio
    // was open.
    leave_radio(false);
    // For the map card_ keeps its old value, because that card is not drawn here.
    if (next != Card::MAP) {
        enter(next);
    }
    play(Gen2Sfx::SFX_READ_TEXT_2); // the music of a station would have silenced it
    // The signal comes last, since the owner answers it by opening another screen.
    if (next == Card::MAP) {
        map_asked();
    }
}

void GearScreen::close() {
    // This merely begins the closing. The watch is set after the sound has started, and
    // advance_frame signals closed once it has ended; until then handle_button swallows the
    // buttons.
    play(Gen2Sfx::SFX_READ_TEXT_2);
    closing_.emplace();
}

// Radio

void GearScreen::tune(int knob) {
    receive(tune_radio(world_, knob));
}

void GearScreen::receive(const Gen2WorldRadio::Station& station) {
    // The reception is stored before play_station, which picks the music by it.
    receives_ = station.ok;
    station_ = station.name;
    play_station();
    shown_.reset();
}

void GearScreen::play_station() {
    // Without reception the radio asks for music 0, whatever the world state holds.
    const int music = receives_ ? int{world_.state->values().map_music} : 0;
    // The new number is stored and compared with the old one in one step, so calling this each
    // frame does not restart a tune. From -1 even music 0 counts as a change: an unheard station
    // plays 0 once and then leaves the sound alone.
    if (std::exchange(music_, music) != music) {
        services_.sound.play(world_.data.sounds().music(music));
    }
}

/// A station that is heard goes on outside. From another card one comes back to its programme.
void GearScreen::leave_radio(bool for_good) {
    if (card_ == Card::RADIO) {
        if (for_good || world_.state->values().map_music == 0) { // off the air
            close_radio(world_);
        }
        // With -1 the next visit to the radio card asks for its music afresh, even if the number
        // is the same as before.
        music_ = -1;
        // map_music is read after close_radio, so whatever that call leaves there is what plays.
        services_.sound.play(world_.data.sounds().music(world_.state->values().map_music));
    }
}

// Frames

void GearScreen::advance_frame() {
    // While the screen closes nothing else moves on. closing_ is cleared before the signal so that
    // closed is sent once, and the function returns right after it.
    if (closing_) {
        if (!services_.sound.still_waiting(*closing_)) {
            closing_.reset();
            leave_radio(true);
            closed();
        }
        return;
    }
    // time_ is the time in the last picture, copied by show, so the clock is redrawn when the
    // world's time has moved away from it.
    if (card_ == Card::CLOCK && !(time_ == world_.time)) {
        shown_.reset();
    }
    if (card_ == Card::RADIO && advance_radio_frame(world_)) {
        shown_.reset();
    }
    // The music is compared each frame because map_music may change while the card stays open.
    if (card_ == Card::RADIO) {
        play_station();
    }
    // The answer comes from the question's own frames and not from the button press, so it may
    // arrive later than the press. The submenu is kept open behind the question until then.
    if (const auto yes = question_ ? question_->advance_frame() : std::nullopt) {
        question_.reset();
        choice_ = -1;
        if (*yes) {
            // The cursor stays where it was. If the last of three contacts is deleted, place 2 is
            // now empty, selected gives -1 and A does nothing there.
            forget();
        }
        shown_.reset();
    }
    step_call();
}

void GearScreen::step_call() {
    switch (call_) {
        case Call::NONE:
            break;
        case Call::RINGING:
            if (services_.sound.still_waiting(ringing_)) {
                break;
            }
            // rings_ counts finished rings: after the first it is 1, below RINGS, so the sound
            // starts again; after the second it is 2 and the call goes through.
            if (++rings_ < RINGS) {
                ring();
            } else {
                // The state changes before the signal, so the owner already finds the call SPOKEN
                // if it turns back to this screen from its handler.
                call_ = Call::SPOKEN;
                called(selected());
            }
            break;
        case Call::SPOKEN: {
            // A default Speech has over set, so a call without a speech function ends on its first
            // frame instead of hanging.
            const Speech said = speech ? speech() : Speech();
            // A speech without a picture leaves the previous box standing.
            if (said.text.picture) {
                spoken_ = said.text;
            }
            if (said.over) {
                call_ = Call::OVER;
                call_frame_ = 0;
            }
            break;
        }
        case Call::OVER:
            // This counter is what makes handle_button wait before it accepts the hanging up.
            ++call_frame_;
            break;
        case Call::HANGING_UP:
            step_hang_up();
            break;
    }
}

void GearScreen::step_hang_up() {
    // The line stays empty once all frames have passed, which also clears the last text from
    // message_ below.
    std::string line;
    if (call_frame_ >= PhoneHangUp::FRAMES) {
        call_ = Call::NONE;
        // draw_phone shows message_ during a call even when it is empty, so the change to NONE
        // needs a redraw of its own to bring the prompt back.
        shown_.reset();
    } else {
        line =
            PhoneHangUp::line(world_.data.facilities().phone(), PhoneHangUp::phase_at(call_frame_));
        // The increment comes after the comparison, so the sound starts on frame 0 and is not
        // repeated.
        if (call_frame_++ == 0) {
            play(Gen2Sfx::SFX_HANG_UP, true);
        }
    }
    if (line != message_) {
        message_ = std::move(line);
        shown_.reset();
    }
}

// Buttons

bool GearScreen::handle_button(Button button) {
    const bool accepts = button == Button::A || button == Button::B;
    // False leaves the button to the owner, who runs the conversation. In the other stages of a
    // call the button counts as used, even if nothing comes of it.
    if (call_ == Call::SPOKEN) {
        return false;
    }
    if (closing_ || call_ == Call::RINGING || call_ == Call::HANGING_UP) {
        return true;
    }
    if (call_ == Call::OVER) {
        // With call_frame_ at 9 a press is swallowed, at 10 it hangs up. This keeps a press meant
        // for the last line from cutting it off.
        if (accepts && call_frame_ >= QUIET_AFTER_CALL) {
            call_ = Call::HANGING_UP;
            call_frame_ = 0;
            spoken_ = {};
        }
        return true;
    }
    shown_.reset();
    // The order of these branches is the order of what lies on top: a message, then the question,
    // then the submenu, then the card itself.
    if (!message_.empty()) {
        if (accepts) {
            message_.clear();
        }
    } else if (question_) {
        press_in_question(button);
    } else if (choice_ >= 0) {
        press_in_choices(button);
    } else if (button == Button::LEFT || button == Button::RIGHT) {
        switch_card(button);
    } else if (button == Button::B) {
        close();
    } else if (card_ == Card::PHONE) {
        press_in_list(button);
    } else if (button == Button::UP || button == Button::DOWN) {
        if (card_ == Card::RADIO) {
            using namespace Gen2WorldRadio;
            const int knob = world_.state->values().radio_knob,
                      next = std::clamp(knob + (button == Button::UP ? KNOB_STEP : -KNOB_STEP),
                                        KNOB_MIN, KNOB_MAX);
            // At either end of the scale the clamped value equals the old one, and the station is
            // not tuned again.
            if (next != knob) {
                tune(next);
            }
        }
    } else if (card_ == Card::CLOCK) {
        // LEFT, RIGHT, B, UP and DOWN have been dealt with by now, so on the clock the remaining
        // buttons close the gear.
        close();
    }
    return true;
}

// Phone

int GearScreen::selected() const {
    // The list is built from the world state on each call, so a deleted number is gone from it at
    // once.
    const std::vector<int> contacts =
        Gen2WorldPhone::registered_contacts(world_.data, *world_.state);
    const int place = scroll_ + cursor_;
    // Rows beyond the contacts are empty places: with scroll_ 2 and cursor_ 1 the place is 3,
    // which gives -1 if there are three contacts.
    return place < std::ssize(contacts) ? contacts[static_cast<std::size_t>(place)] : -1;
}

const PhoneContact* GearScreen::contact() const {
    return world_.data.facilities().phone_contact(selected());
}

std::vector<std::string> GearScreen::choices() const {
    const PhoneContact* chosen = contact();
    // press_in_choices relies on CALL being first and CANCEL last.
    return chosen && can_be_forgotten(*chosen)
               ? std::vector<std::string>{"CALL", "DELETE", "CANCEL"}
               : std::vector<std::string>{"CALL", "CANCEL"};
}

/// The cursor also goes to empty places.
void GearScreen::press_in_list(Button button) {
    if (button == Button::UP) {
        // The cursor moves within the rows first; the list scrolls only when the cursor is already
        // at the edge.
        if (cursor_ > 0) {
            --cursor_;
        } else if (scroll_ > 0) {
            --scroll_;
        }
    } else if (button == Button::DOWN) {
        if (cursor_ < ROWS - 1) {
            ++cursor_;
        } else if (scroll_ < PLACES - ROWS) {
            ++scroll_;
        }
    } else if (button == Button::A && contact()) {
        choice_ = 0;
    }
}

void GearScreen::press_in_choices(Button button) {
    const std::vector<std::string> offered = choices();
    const int last = static_cast<int>(offered.size()) - 1;
    if (button == Button::UP || button == Button::DOWN) {
        choice_ = stepped_row(choice_, button, last + 1);
    } else if (button == Button::B) {
        choice_ = -1;
    } else if (button == Button::A) {
        // A row between the first and the last can only be DELETE. With two rows last is 1, so no
        // row meets the test.
        if (choice_ > 0 && choice_ < last) {
            question_.emplace();
        } else if (std::exchange(choice_, -1) == 0) {
            call();
        }
    }
}

void GearScreen::press_in_question(Button button) {
    // The press gives the sound; advance_frame acts on the answer.
    if (question_->press(button) == YesNo::ANSWERED) {
        play(Gen2Sfx::SFX_READ_TEXT_2);
    }
}

void GearScreen::call() {
    // Without service call_ stays NONE, so the text is an ordinary message that A or B clears.
    if (!Gen2WorldPhone::map_has_phone_service(*world_.map)) {
        play(Gen2Sfx::SFX_NO_SIGNAL);
        message_ = world_.data.town_map().vellgear_text("out_of_service");
        return;
    }
    message_ = world_.data.town_map().vellgear_text("ellipse");
    call_ = Call::RINGING;
    rings_ = 0;
    ring();
}

void GearScreen::ring() {
    play(Gen2Sfx::SFX_CALL, true);
    // Each ring needs a fresh watch, set after its sound has started, for step_call to wait on.
    ringing_ = {};
}

void GearScreen::forget() {
    // The number is looked up while the capture is made, before the state starts to change the
    // list it comes from.
    world_.state->change([number = selected()](WorldValues& values) {
        return values.phone_contacts.set(number, false);
    });
}

// Pictures

CellMap GearScreen::draw_phone() const {
    const GameData& data = world_.data;
    const std::vector<int> contacts = Gen2WorldPhone::registered_contacts(data, *world_.state);
    Gen2TownMapPage::Phone phone{.cursor = cursor_,
                                 .has_service = Gen2WorldPhone::map_has_phone_service(*world_.map)};
    // Only rows that hold a contact are filled. With two contacts and no scrolling, two rows are
    // passed on.
    for (int place = scroll_; place < std::min<int>(scroll_ + ROWS, std::ssize(contacts));
         ++place) {
        Gen2WorldPhone::CallerName caller = Gen2WorldPhone::caller_name(
            data, *data.facilities().phone_contact(contacts[static_cast<std::size_t>(place)]));
        phone.rows.push_back({std::move(caller.name), std::move(caller.trainer_class)});
    }
    // The question outranks a message, and a message the usual prompt. During a call message_ is
    // used even when empty, so the prompt does not show through.
    phone.text = question_ ? data.town_map().vellgear_text("ask_delete")
                 : call_ != Call::NONE || !message_.empty()
                     ? message_
                     : data.town_map().vellgear_text("ask_who");
    CellMap map = page_->phone(cards_of(*world_.state), phone);
    // The boxes are added to the finished page, the question after the submenu it was opened from.
    if (choice_ >= 0) {
        page_->add_submenu(map, choices(), choice_);
    }
    if (question_) {
        page_->add_yes_no(map, question_->cursor());
    }
    return map;
}

CellMap GearScreen::draw_card() const {
    const GearCards cards = cards_of(*world_.state);
    if (card_ == Card::PHONE) {
        return draw_phone();
    }
    if (card_ == Card::RADIO) {
        const Gen2RadioShow* show = world_.radio.show.get();
        const std::array<std::string, 2> silence;
        // The tuned station's name comes first; the programme's own name fills in when that is
        // empty. Without a programme two empty lines are shown.
        return page_->radio(cards, station_.empty() && show ? show->station_name() : station_,
                            show ? show->lines() : silence);
    }
    return page_->clock(cards, world_.time.day, world_.time.hour, world_.time.minute,
                        world_.data.town_map().vellgear_text("press_button"));
}

Picture GearScreen::draw_sprites() const {
    constexpr int CARD_WIDTH = 16, ARROW_Y = 12;
    constexpr int KNOB = 8, KNOB_TILES = 3;
    constexpr Point KNOB_AT{72, 8};
    const TileStrip tiles(world_.data.pictures().tile_indices("vellgear_sprites"));
    PixelBuffer sprites(ScreenHost::WIDTH, ScreenHost::HEIGHT);
    // The arrow follows the enum: the phone is card 2, so it stands at x 32. Its four tiles form a
    // square, two to a row.
    const int arrow_x = CARD_WIDTH * static_cast<int>(card_);
    for (int tile = 0; tile < 4; ++tile) {
        blend_tile(tiles, tile, sprites, {arrow_x + tile % 2 * TILE, ARROW_Y + tile / 2 * TILE});
    }
    if (card_ == Card::RADIO) {
        for (int i = 0; i < KNOB_TILES; ++i) {
            // One tile is repeated downwards, and the knob value is added as pixels: a value of 20
            // would put it at x 92.
            blend_tile(tiles, KNOB, sprites,
                       {KNOB_AT.x + world_.state->values().radio_knob, KNOB_AT.y + i * TILE});
        }
    }
    return Gen2PicImage::from_indices(
        sprites, world_.data.sprites().overworld_sprite_palette(0, map_time_of_day(world_)), true);
}

Palette GearScreen::box_palette() const {
    // The colours are taken from the palette of the frame's top left corner, so a call's box
    // matches the frames on the page.
    const TownMapData& map = world_.data.town_map();
    return map.town_map_palette(map.town_map_palette_of(CellMap::TOP_LEFT), world_.player.female);
}

void GearScreen::show(ScreenHost& host) {
    // shown_ stands for both pictures: dropping it redraws the sprites too, which keeps arrow and
    // knob in step with the card.
    if (!shown_) {
        time_ = world_.time;
        shown_ = share(page_->picture(draw_card(), world_.player.female));
        sprites_ = share(draw_sprites());
    }
    if (host.expanded()) { // what stands on a card must not colour what lies around it
        host.display_backdrop(ground_.of(host.view_size(), [&] {
            return page_->ground(host.view_size(), world_.player.female);
        }));
    }
    // The page goes first, then the arrow and knob, then the box of a call, which is a blank layer
    // when nobody speaks.
    host.display({shown_});
    host.display({sprites_});
    host.display(spoken_);
}

} // namespace tavrel
