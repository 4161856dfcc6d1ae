/*
 * Moves a creature between two handhelds by scrolling the background behind its icon. tube_to_ot()
 * and tube_to_player() each choose a table of legs and a starting place; start_journey() draws the
 * first background and hands over to travel(), which works through the legs until ARRIVE calls
 * end_journey() and the script goes on. Legs and sprites do not signal each other: they agree
 * because their frame counts match, so neither can be changed alone.
 */
#include "game/gen2/layout/screens/link_screens.h"
#include "game/import/text/gen2_text.h"
#include "game/world/cutscenes/trade_animation.h"

/// The creature's journey from one handheld to the other.
namespace tavrel {

namespace {

// Pieces of the cable
constexpr int CABLE_END = 91, PLUG = 93, CORNER = 95, STRAIGHT = 96, UPRIGHT = 97;
constexpr int ROW = 3;

constexpr int LEFT_HANDHELD = 0, RIGHT_HANDHELD = 2; ///< with the bare cable between them
constexpr Point LEFT_END{88, 44}, RIGHT_END{148, 76};

constexpr int NAMES_TOP = 112, TUBE_ORDER = 0xD0;
// 92 is the icon's way between LEFT_END and RIGHT_END at one pixel a frame: 148 - 88 = 60 across
// and 76 - 44 = 32 up or down.
constexpr int DEPARTURE_FRAMES = 92, ARRIVAL_FRAMES = 128;
constexpr int FLASH_FRAMES = 8, FLASH = 0x3C;
constexpr int BYTE = 0xFF;

} // namespace

/// A part of the journey.
struct Gen2TradeAnimation::Leg {
    enum { RIDE, STAND, STAND_LONGER, ARRIVE } what;
    int speed = 0, until = 0; ///< of the background, when it rides
    int background = -1;      ///< that comes next; -1 keeps this one
};

void Gen2TradeAnimation::tube_to_ot() {
    // The rides take 40 + 40 + 48 = 128 frames, from 0 through 80 and 160 to 256, which wraps to
    // 0, while the icon stands still. The first STAND then uses up the 92 frames that
    // start_journey() put in wait_, while the icon goes round the corner.
    static constexpr Leg LEGS[] = {{Leg::RIDE, 2, 80, 1}, {Leg::RIDE, 2, 160, RIGHT_HANDHELD},
                                   {Leg::RIDE, 2, 0},     {Leg::STAND},
                                   {Leg::STAND_LONGER},   {Leg::STAND},
                                   {Leg::ARRIVE}};
    show_names(Gen2Layout::TRADE_ANIM_RIGHT_ARROW_CODE);
    view_.icon_species = first_.species;
    start_journey(LEGS, LEFT_HANDHELD, LEFT_END, TradeSprites::Act::LEAVE);
}

void Gen2TradeAnimation::tube_to_player() {
    // The reverse order: the icon's 92 frames come first, then the scroll falls from 256 to 176,
    // 96 and 0.
    static constexpr Leg LEGS[] = {
        {Leg::STAND},       {Leg::RIDE, -2, 176, 1}, {Leg::RIDE, -2, 96, LEFT_HANDHELD},
        {Leg::RIDE, -2, 0}, {Leg::STAND_LONGER},     {Leg::STAND},
        {Leg::ARRIVE}};
    show_names(Gen2Layout::TRADE_ANIM_LEFT_ARROW_CODE);
    view_.icon_species = second_.species;
    start_journey(LEGS, RIGHT_HANDHELD, RIGHT_END, TradeSprites::Act::ARRIVE);
}

void Gen2TradeAnimation::show_names(int arrow) {
    buffer_ = CellMap(CellMap::BLANK);
    buffer_.fill({0, 0, CellMap::COLUMNS, 1}, CellMap::HORIZONTAL);
    buffer_.put({0, 1}, Gen2Text::encode(first_.sender_name));
    const Bytes second = Gen2Text::encode(second_.sender_name);
    buffer_.put({CellMap::COLUMNS - static_cast<int>(second.size()), 3}, second);
    buffer_.fill({7, 2, 6, 1}, arrow);
    copy_to(window_);
    clear(background_);
}

void Gen2TradeAnimation::start_journey(std::span<const Leg> legs, int background, Point at,
                                       TradeSprites::Act act) {
    legs_ = legs;
    leg_ = 0;
    wait_ = DEPARTURE_FRAMES;
    const auto row = background_.begin() + ROW * TradeMovieView::MAP_SIDE;
    // copy_to() reaches just the screen's columns, so the cable beyond them is laid here once and
    // survives each draw_tube().
    std::fill(row + CellMap::COLUMNS, row + TradeMovieView::MAP_SIDE, std::uint8_t{STRAIGHT});
    draw_tube(background);
    view_.scroll_x = 0;
    view_.window_at = {7, NAMES_TOP};
    view_.in_tube = true;
    view_.background_order = TradeMovieView::PLAIN_ORDER;
    view_.object_order = TUBE_ORDER;
    view_.objects = TradeMovieView::Objects::BUBBLE;
    sprites_.clear();
    sprites_.put(TradeSprites::Object::ICON, at, act);
    sprites_.put(TradeSprites::Object::BUBBLE, at, act);
    move_on(&Gen2TradeAnimation::travel);
}

void Gen2TradeAnimation::travel() {
    const Leg& leg = legs_[leg_];
    if ((leg.what == Leg::RIDE || leg.what == Leg::STAND) && pulse_ % FLASH_FRAMES == 0) {
        // A second flip undoes the first. A journey can end on either, so end_journey() sets the
        // plain order again.
        view_.background_order ^= FLASH;
    }
    switch (leg.what) {
        case Leg::RIDE:
            view_.scroll_x = (view_.scroll_x + leg.speed) & BYTE;
            if (view_.scroll_x != leg.until) {
                return;
            }
            if (leg.background >= 0) {
                // The swap happens out of sight: at a scroll of 80, columns 0 to 9, with the left
                // end of the cable, have left the screen, and the columns still seen show straight
                // cable before and after.
                draw_tube(leg.background);
            }
            break;
        case Leg::STAND:
            if (wait_ > 0) {
                --wait_;
                return;
            }
            break;
        case Leg::STAND_LONGER:
            // Refills the count that the next STAND uses up.
            wait_ = ARRIVAL_FRAMES;
            break;
        case Leg::ARRIVE:
            end_journey();
            return;
    }
    ++leg_;
}

void Gen2TradeAnimation::end_journey() {
    sprites_.clear();
    // Blanks the whole map, since clear() would leave the cable beyond the screen's columns.
    std::ranges::fill(background_, std::uint8_t{CellMap::BLANK});
    window_ = background_;
    buffer_ = CellMap(CellMap::BLANK);
    view_.scroll_x = 0;
    view_.window_at.y = 144;
    view_.in_tube = false;
    view_.objects = TradeMovieView::Objects::BALL;
    view_.background_order = view_.object_order = TradeMovieView::PLAIN_ORDER;
    advance();
}

void Gen2TradeAnimation::draw_tube(int background) {
    buffer_ = CellMap(CellMap::BLANK);
    buffer_.fill({0, ROW, CellMap::COLUMNS, 1}, STRAIGHT);
    if (background == LEFT_HANDHELD) {
        buffer_.fill({0, ROW, 9, 1}, CellMap::BLANK);
        buffer_.set({9, ROW}, CABLE_END);
        put_block({3, 2}, Gen2Layout::TRADE_ANIM_VESKO_SIZE, "vesko_tilemap");
    } else if (background == RIGHT_HANDHELD) {
        buffer_.fill({18, ROW, 2, 1}, CellMap::BLANK);
        buffer_.set({17, ROW}, PLUG);
        buffer_.fill({17, ROW + 1, 1, 3}, UPRIGHT);
        buffer_.set({16, 7}, CORNER);
        buffer_.set({17, 7}, CABLE_END);
        put_block({10, 6}, Gen2Layout::TRADE_ANIM_VESKO_SIZE, "vesko_tilemap");
    }
    copy_to(background_);
}

} // namespace tavrel
