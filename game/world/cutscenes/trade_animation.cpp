/*
 * Runs the second generation's trade as a script of member functions, calling the current command
 * in each frame that is not held. advance() fetches the next command, move_on() switches to a
 * later part of the same one, and hold() freezes commands, sprites and the pulse alike. Commands
 * compose cells in buffer_ and copy them to the background or the window, while view_ keeps
 * scroll, window place and colours until view() puts it all together. The buffer keeps its cells
 * from one command to the next, so speech can be added beneath a picture drawn earlier.
 */
#include "game/world/cutscenes/trade_animation.h"

#include <algorithm>
#include <array>
#include <numeric>

#include "game/core/services.h"
#include "game/core/sound/gen2_music.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/core/sound/sound_port.h"
#include "game/data/creatures/creature_data.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/screens/cinema_data.h"
#include "game/data/text/number_text.h"
#include "game/data/text/text_layout.h"
#include "game/data/world/sound_data.h"
#include "game/gen2/layout/creatures/creatures.h"
#include "game/import/text/gen2_text.h"
#include "game/options/options.h"
#include "game/render/picture/front_picture.h"
#include "game/world/rules/filled_text.h"
#include "game/world/state/link_session.h"

namespace tavrel {

namespace {

constexpr int MUSIC = Gen2Music::MUSIC_EVOLUTION;
constexpr int EGG = Gen2Layout::EGG_SPECIES;
constexpr int BYTE = 0xFF;
constexpr int MAP_SIDE = TradeMovieView::MAP_SIDE;
constexpr Point PICTURE{7, 2}, BALL{88, 84}, CABLE_END{88, 40};
constexpr Rect SPEECH{0, 12, 20, 6}, CARD{3, 0, 15, 8};

// The window: its left edge, the card's place in the lower half, and below the screen.
constexpr int WINDOW_LEFT = 7, WINDOW_RIGHT = 143, WINDOW_GONE = 161, CARD_TOP = 80, HIDDEN = 144;
constexpr int SCROLL_SPEED = 4, FROM_LEFT = 136, CABLE_AWAY = 160;

constexpr std::array<std::uint8_t, 6> NUMBER_LABEL{122, 122, 122, 127, 116, 232};
constexpr std::array<std::uint8_t, 3> ID_LABEL{115, 116, 232};

constexpr int SMOKE_FRAMES = 16, DROP_FRAMES = 56, TEXT_FRAMES = 80;

} // namespace

std::unique_ptr<Gen2TradeAnimation> Gen2TradeAnimation::open(const Services& services,
                                                             const GameData& data,
                                                             const TradeScene& scene, Side side) {
    auto page = Gen2TradeAnimationPage::from_data(data, services.options.textbox_frame);
    return page ? std::unique_ptr<Gen2TradeAnimation>(
                      new Gen2TradeAnimation(services, data, scene, side, std::move(page)))
                : nullptr;
}

// first_ and second_ refer into the member scene_, a copy that lives as long as they do, and not
// into the argument. They must stay declared after scene_, as window_ must after background_,
// which it copies.
Gen2TradeAnimation::Gen2TradeAnimation(const Services& services, const GameData& data,
                                       const TradeScene& scene, Side side,
                                       std::unique_ptr<Gen2TradeAnimationPage> page)
    : data_(data),
      sound_(services.sound),
      scene_(scene),
      quenloe_(data.is_quenloe_profile()),
      first_(side == Side::PLAYER ? scene_.given : scene_.received),
      second_(side == Side::PLAYER ? scene_.received : scene_.given),
      page_(std::move(page)),
      sprites_(data, services.sound),
      script_(script_of(quenloe_, side)),
      background_(MAP_SIDE * MAP_SIDE, CellMap::BLANK),
      window_(background_),
      creature_tiles_(Gen2PicImage::FRONTPIC_TILES * Gen2PicImage::FRONTPIC_TILES) {
    // Tile n in place n is the order of a picture at rest, which view() uses whenever no animation
    // supplies a box.
    std::iota(creature_tiles_.begin(), creature_tiles_.end(), std::uint8_t{0});
    sound_.play(data_.sounds().music(MUSIC));
}

TradeMovieView Gen2TradeAnimation::view() const {
    TradeMovieView view = view_;
    view.background = background_;
    view.window = window_;
    view.figures = sprites_.shown();
    view.creature = &creature_;
    view.creature_tiles =
        animation_.box().empty() ? ByteView(creature_tiles_) : ByteView(animation_.box());
    return view;
}

// The machine.

void Gen2TradeAnimation::advance_frame() {
    if (finished_) {
        return;
    }
    ++frame_;
    // A follow-up text goes up once the hold before it has run out, and its own hold starts in the
    // same frame: with 94 frames, held_ is set to 94 and already drops to 93 below.
    if (held_ == 0 && !next_text_.empty()) {
        say(std::exchange(next_text_, {}));
        held_ = next_text_frames_;
    }
    if (held_ > 0) {
        --held_;
        return;
    }
    (this->*command_)();
    // Held frames have returned above, so sprites stand still during them and pulse_ does not
    // count them. The frame that ends the movie skips this step too.
    if (!finished_) {
        sprites_.advance_frame();
        ++pulse_;
    }
}

// Only picks the command; it runs in the next frame that is not held. Even a wait of 0 therefore
// takes one frame. Past the script's last entry comes end(), which finishes the movie.
void Gen2TradeAnimation::advance() {
    command_ = next_command_ < script_.size() ? script_[next_command_++] : &Gen2TradeAnimation::end;
}

void Gen2TradeAnimation::move_on(Command part, int held_frames) {
    command_ = part;
    hold(held_frames);
}

bool Gen2TradeAnimation::egg_arrives() const {
    return scene_.received.species == EGG;
}

void Gen2TradeAnimation::play(int effect) {
    sound_.play(data_.sounds().effect(effect));
}

void Gen2TradeAnimation::cry(int species) {
    sound_.play(data_.sounds().cry(species));
}

// The picture.

void Gen2TradeAnimation::copy_to(Bytes& map) const {
    // Only the screen's cells are written. The map has further columns, and these keep what they
    // had, which the journey relies on for its cable.
    for (int row = 0; row < CellMap::ROWS; ++row) {
        for (int column = 0; column < CellMap::COLUMNS; ++column) {
            map[static_cast<std::size_t>(row * MAP_SIDE + column)] =
                static_cast<std::uint8_t>(buffer_.at({column, row}));
        }
    }
}

// Blanks the shared buffer as well, so whoever still needs its cells has to copy them first.
void Gen2TradeAnimation::clear(Bytes& map) {
    buffer_ = CellMap(CellMap::BLANK);
    copy_to(map);
}

void Gen2TradeAnimation::put_block(Point cell, Size cells, std::string_view map) {
    const ByteView codes = data_.cinema().trade_anim_tilemap(map);
    const auto width = static_cast<std::size_t>(cells.width);
    if (codes.size() < width * static_cast<std::size_t>(cells.height)) {
        return;
    }
    for (int row = 0; row < cells.height; ++row) {
        buffer_.put({cell.x, cell.y + row},
                    codes.subspan(static_cast<std::size_t>(row) * width, width));
    }
}

void Gen2TradeAnimation::show_data(const TradedMon& mon) {
    const auto text = [this](Point cell, std::string_view words) {
        buffer_.put(cell, Gen2Text::encode(words));
    };
    buffer_ = CellMap(CellMap::BLANK);
    buffer_.frame(CARD);
    buffer_.put({4, 6}, ID_LABEL);
    if (mon.species == EGG) {
        text({4, 2}, "EGG");
        text({4, 4}, "OT/?????");
        text({7, 6}, "?????");
        copy_to(window_);
        return;
    }
    buffer_.put({4, 0}, NUMBER_LABEL);
    text({10, 0}, padded_number(mon.species, 3, '0'));
    text({4, 2}, mon.species_name);
    text({4, 4}, "OT/");
    text({7, 4}, mon.ot_name);
    text({7, 6}, padded_number(mon.ot_id, 5, '0'));
    if (quenloe_) {
        buffer_.set({13, 0}, CellMap::BLANK);
        if (mon.catcher != TradedMon::Catcher::UNKNOWN) {
            // Behind the name or, if that fills its line, above the last letter.
            constexpr int LAST = 16;
            // The name starts in column 7, and 16 is the last column inside the card. With 5
            // letters it ends in column 11 and the sign goes to 13, past a gap. With 9 it ends in
            // column 15 and the sign takes 16. With 10 it covers 16 itself, so the sign moves up
            // to row 3.
            const int letters = Gen2Text::encoded_length(mon.ot_name);
            text({std::min(8 + letters, LAST), 7 + letters > LAST ? 3 : 4},
                 mon.catcher == TradedMon::Catcher::GIRL ? "♀" : "♂");
        }
    }
    copy_to(window_);
}

// Starts from an empty buffer, so it must follow the copying of the card in show_data() and come
// before any text that is to stand beneath the picture.
void Gen2TradeAnimation::show_picture(const TradedMon& mon) {
    const PictureData& pictures = data_.pictures();
    const bool egg = mon.species == EGG;
    creature_ = Gen2PicImage::frontpic_strip(
        data_, egg ? pictures.egg_pic() : pictures.creature_pic(mon.species, mon.letter),
        egg ? PictureRef() : pictures.species_pic_animation(mon.species, mon.letter));
    view_.creature_palette =
        egg ? pictures.egg_palette() : data_.creatures().palette(mon.species, mon.shiny);
    view_.in_tube = false;
    buffer_ = CellMap(CellMap::BLANK);
    constexpr int SIDE = Gen2PicImage::FRONTPIC_TILES;
    // Tiles run down each column: tile 0 lands in cell (7, 2), tile 1 below it in (7, 3), and tile
    // SIDE starts the next column at (8, 2).
    for (int tile = 0; tile < SIDE * SIDE; ++tile) {
        buffer_.set({PICTURE.x + tile / SIDE, PICTURE.y + tile % SIDE}, tile);
    }
    copy_to(background_);
}

std::vector<std::string> Gen2TradeAnimation::lines_of(std::string_view text) const {
    const std::string words =
        filled_text(data_, "trade", text,
                    {{"player_trademon_species_name", scene_.given.species_name},
                     {"ot_trademon_species_name", scene_.received.species_name},
                     {"player_trademon_sender_name", first_.sender_name},
                     {"ot_trademon_sender_name", second_.sender_name}});
    return Gen2TextLayout::lay_out_pages(words, Gen2TextLayout::TEXTBOX_COLUMNS,
                                         Gen2TextLayout::TEXTBOX_ROWS, Lettering::of(data_))
        .front()
        .lines;
}

void Gen2TradeAnimation::say(std::string_view text) {
    buffer_.frame(SPEECH);
    if (!text.empty()) {
        Point cell{1, SPEECH.y + 2};
        for (const std::string& line : lines_of(text)) {
            buffer_.put(cell, Lettering::of(data_).encode(line));
            cell.y += 2;
        }
    }
    copy_to(background_);
}

// Shows the first text now and leaves the second to advance_frame(). next_text_ is a view and not
// a copy, so the second name must outlive the first hold; the callers here pass literals. The
// script's next command waits until both holds are over.
void Gen2TradeAnimation::say_then(std::string_view first, int frames, std::string_view second,
                                  int second_frames) {
    say(first);
    hold(frames);
    next_text_ = second;
    next_text_frames_ = second_frames;
    advance();
}

// Cards and pictures.

void Gen2TradeAnimation::setup_givemon_scroll() {
    view_.window_at = {WINDOW_RIGHT, CARD_TOP};
    view_.scroll_x = FROM_LEFT;
    advance();
}

void Gen2TradeAnimation::show_givemon_data() {
    show(scene_.given);
    cry(scene_.given.species);
    advance();
}

// Card and picture meet: the window moves left while the falling scroll moves the background
// right. The picture, at pixel 56 of the map, starts at 56 - 136 = -80, left of the screen. The
// window's way from 143 to 7 is also 136 pixels, so both arrive after 34 steps. The test is for an
// exact match, so the speed must divide that distance.
void Gen2TradeAnimation::do_givemon_scroll() {
    if (view_.window_at.x == WINDOW_LEFT) {
        view_.scroll_x = 0;
        advance();
    } else {
        view_.window_at.x -= SCROLL_SPEED;
        view_.scroll_x = (view_.scroll_x - SCROLL_SPEED) & BYTE;
    }
}

void Gen2TradeAnimation::show_getmon_data() {
    show(scene_.received);
    if (!quenloe_) {
        cry(scene_.received.species);
    }
    advance();
}

void Gen2TradeAnimation::frontpic_scroll_start() {
    view_.window_at = {WINDOW_LEFT, CARD_TOP};
    advance();
}

void Gen2TradeAnimation::textbox_scroll_start() {
    view_.window_at = {WINDOW_LEFT, HIDDEN};
    advance();
}

void Gen2TradeAnimation::animate_frontpic() {
    if (egg_arrives()) {
        advance();
        return;
    }
    const TradedMon& mon = scene_.received;
    show(mon);
    const auto animation = data_.pictures().pic_animation(mon.species, mon.letter);
    if (!animation) {
        advance();
        return;
    }
    animation_ = Gen2PicAnimation(*animation, Gen2PicAnimation::Kind::MON_TRADE);
    command_ = &Gen2TradeAnimation::next_animation_frame;
    next_animation_frame();
}

void Gen2TradeAnimation::next_animation_frame() {
    if (animation_.advance() != Gen2PicAnimation::Cue::NONE) {
        cry(scene_.received.species);
    }
    if (animation_.finished()) {
        // An empty animation has no box, so view() goes back to the order of a picture at rest.
        animation_ = {};
        advance();
    }
}

// The buffer still holds the screen as last drawn. It goes to the window, which is laid over
// everything, and only then are background and buffer emptied, so the whole screen seems to slide
// off to the right. Clearing first would leave nothing to slide.
void Gen2TradeAnimation::scroll_out_right() {
    copy_to(window_);
    view_.window_at = {WINDOW_LEFT, 0};
    clear(background_);
    move_on(&Gen2TradeAnimation::keep_scrolling_out, 1);
}

void Gen2TradeAnimation::keep_scrolling_out() {
    if (view_.window_at.x < WINDOW_GONE) {
        view_.window_at.x += quenloe_ ? 4 : 2;
        return;
    }
    // The buffer has been blank since scroll_out_right(), so this empties the window.
    copy_to(window_);
    view_.window_at = {WINDOW_LEFT, HIDDEN};
    advance();
}

// The ball and the cable's end.

void Gen2TradeAnimation::wait_anim() {
    // Unlike hold(), this lets the sprites move on, because it runs as a command. The commands
    // that put a sprite, such as poof(), set wait_ but do not wait themselves.
    if (wait_ > 0) {
        --wait_;
    } else {
        advance();
    }
}

void Gen2TradeAnimation::poof() {
    view_.objects = TradeMovieView::Objects::BALL;
    sprites_.put(TradeSprites::Object::SMOKE, BALL, TradeSprites::Act::BE_STILL);
    wait_ = SMOKE_FRAMES;
    play(Gen2Sfx::SFX_BALL_POOF);
    advance();
}

void Gen2TradeAnimation::rocking_ball() {
    view_.objects = TradeMovieView::Objects::BALL;
    sprites_.put(TradeSprites::Object::BALL, BALL, TradeSprites::Act::ROCK);
    wait_ = quenloe_ ? 32 : 64;
    advance();
}

void Gen2TradeAnimation::drop_ball() {
    view_.objects = TradeMovieView::Objects::BALL;
    sprites_.put(TradeSprites::Object::BALL, BALL, TradeSprites::Act::DROP);
    wait_ = DROP_FRAMES;
    advance();
}

void Gen2TradeAnimation::bulge_through_tube() {
    view_.object_order = TradeMovieView::PLAIN_ORDER;
    sprites_.put(TradeSprites::Object::BULGE, CABLE_END, TradeSprites::Act::RUN_ALONG);
    // The quenloe bulge moves at twice the speed, so half the frames give both profiles the same
    // room: 128 pixels of movement for a way of 88.
    wait_ = quenloe_ ? 64 : 128;
    advance();
}

// At a scroll of 160 the cable's left edge, pixel 64 of the map, appears at 64 - 160 + 256 = 160,
// just past the screen's last column of pixels. From there 24 steps of 4 wrap the scroll to 0 and
// bring the cable in from the right.
void Gen2TradeAnimation::enter_link_tube() {
    buffer_ = CellMap(CellMap::BLANK);
    view_.scroll_x = CABLE_AWAY;
    put_block({8, 2}, {12, 3}, "link_cable_tilemap");
    copy_to(background_);
    view_.in_tube = true;
    view_.background_order = view_.object_order = TradeMovieView::PLAIN_ORDER;
    play(Gen2Sfx::SFX_POTION);
    move_on(&Gen2TradeAnimation::scroll_in_tube, 1);
}

void Gen2TradeAnimation::scroll_in_tube() {
    if (view_.scroll_x == 0) {
        hold(80);
        advance();
    } else {
        view_.scroll_x = (view_.scroll_x + SCROLL_SPEED) & BYTE;
    }
}

void Gen2TradeAnimation::exit_link_tube() {
    // The way back takes 24 steps, from 0 through 252 down to 160. The map is emptied before the
    // scroll returns to 0, or the cable would be on the screen again.
    if (view_.scroll_x == CABLE_AWAY) {
        clear(background_);
        view_.scroll_x = 0;
        advance();
    } else {
        view_.scroll_x = (view_.scroll_x - SCROLL_SPEED) & BYTE;
    }
}

void Gen2TradeAnimation::give_trademon_sfx() {
    play(Gen2Sfx::SFX_GIVE_TRADEMON);
    advance();
}

void Gen2TradeAnimation::get_trademon_sfx() {
    play(Gen2Sfx::SFX_GET_TRADEMON);
    advance();
}

// What is said.

void Gen2TradeAnimation::sent_to_ot_text() {
    if (scene_.link_mode == Gen2LinkSession::LINK_TIMECAPSULE) {
        say("was_sent");
        hold(TEXT_FRAMES);
        advance();
    } else {
        say_then({}, 189, "was_sent", TEXT_FRAMES + 128);
    }
}

void Gen2TradeAnimation::ot_bids_farewell() {
    say_then("bids_farewell", TEXT_FRAMES, "name_bids_farewell", TEXT_FRAMES);
}

void Gen2TradeAnimation::take_care_of_text() {
    buffer_.fill({0, 10, CellMap::COLUMNS, 8}, CellMap::BLANK);
    say("take_good_care");
    hold(TEXT_FRAMES);
    advance();
}

void Gen2TradeAnimation::ot_sends_text_1() {
    say_then("for_your_mon_sends", TEXT_FRAMES, "ot_sends", TEXT_FRAMES + 14);
}

void Gen2TradeAnimation::ot_sends_text_2() {
    say_then("will_trade", TEXT_FRAMES, "for_your_mon_will_trade", TEXT_FRAMES + 14);
}

} // namespace tavrel
