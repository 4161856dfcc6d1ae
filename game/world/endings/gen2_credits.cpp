/*
 * Plays the credits from a script, one advance_frame() call per frame. At frame 0 of a round
 * read() runs commands up to the next wait and prepares next_, a map that is not yet seen;
 * show_third() then copies it into view_.map piece by piece. Later frames of the round change the
 * banner and the scroll. After the end command finished_ stays set, read() leaves the script alone
 * and may_finish() answers to a held A.
 */
#include "game/world/endings/gen2_credits.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/gen2/layout/screens/cutscenes.h"
#include "game/render/page/cells/cartridge_text.h"

namespace tavrel {

namespace {

constexpr int ROUND_FRAMES = 13;
constexpr int THIRDS = 3, THIRD_ROWS = CellMap::ROWS / THIRDS;
constexpr int SKIPPABLE_FROM = 13; ///< bytes of the script: its opening runs in full
constexpr int BANNER_ROWS = 4, PATTERN = 4;

// The four tiles start over at every fourth column, so column 5 gets first + 1.
void repeat(CellMap& map, int row, int first) {
    for (int column = 0; column < CellMap::COLUMNS; ++column) {
        map.set({column, row}, first + column % PATTERN);
    }
}

// The block is four tiles wide, numbered row by row: row 2, column 5 gets BANNER + 2 * 4 + 1,
// which is BANNER + 9.
void add_banner(CellMap& map, int top) {
    for (int row = 0; row < BANNER_ROWS; ++row) {
        repeat(map, top + row, CreditsPage::BANNER + row * PATTERN);
    }
}

} // namespace

Gen2Credits::Gen2Credits(const GameData& data, bool skippable)
    : cinema_(data.cinema()),
      lettering_(Lettering::of(data)),
      quenloe_(data.is_quenloe_profile()),
      skippable_(skippable),
      script_(cinema_.credits_script(), Gen2Layout::CREDITS_END) {
    // Borders and banners are drawn just once. read() blanks only the rows between the borders, so
    // they survive in next_, and the copy at the end puts them in sight before the script has run.
    const int bottom = CreditsPage::lower_border_row(quenloe_);
    add_banner(next_, 0);
    repeat(next_, CreditsPage::BORDER_ROW, CreditsPage::BORDER_TOP);
    repeat(next_, bottom, CreditsPage::BORDER_BOTTOM);
    if (!quenloe_) {
        add_banner(next_, bottom + 1);
    }
    view_.map = next_;
}

Credits::Cue Gen2Credits::advance_frame(std::span<const Button> held) {
    // A held B takes off one waiting round per frame, besides the one that read() takes per round.
    // A wait of 5 is thus gone within 5 frames, but the next commands still come at frame 0.
    if (skippable_ && script_.position() >= SKIPPABLE_FROM && rounds_ > 0 &&
        std::ranges::count(held, Button::B) > 0) {
        --rounds_;
    }
    const int frame = frame_;
    frame_ = (frame_ + 1) % ROUND_FRAMES;
    Cue cue = Cue::NONE;
    const int banner = quenloe_ ? 4 : 5, scroll = quenloe_ ? 6 : 7;
    if (frame == 0) {
        cue = read();
    } else if (frame == banner || (quenloe_ && frame == 10)) {
        next_banner();
        showing_ = false;
    } else if (frame == scroll) {
        // The mask keeps the scroll within a byte in both directions: 254 + 2 becomes 0, and 0 - 2
        // becomes 254.
        view_.scroll = (view_.scroll + (quenloe_ ? -2 : 2)) & 0xFF;
    } else if (frame == banner - 1) {
        showing_ = false;
    }
    // With showing_ set at frame 0, the thirds come in frames 0, 1 and 2. The frame before the
    // banner ends the copying; where that is frame 4, frame 3 copies the first third once more.
    if (showing_) {
        show_third();
    }
    return cue;
}

bool Gen2Credits::may_finish(std::span<const Button> held) const {
    return finished_ && std::ranges::count(held, Button::A) > 0;
}

void Gen2Credits::show_third() {
    for (int row = third_ * THIRD_ROWS; row < (third_ + 1) * THIRD_ROWS; ++row) {
        for (int column = 0; column < CellMap::COLUMNS; ++column) {
            view_.map.set({column, row}, next_.at({column, row}));
        }
    }
    third_ = (third_ + 1) % THIRDS;
}

void Gen2Credits::next_banner() {
    if (banner_frame_ == CreditsView::NO_BANNER) {
        view_.banner = CreditsView::NO_BANNER;
        return;
    }
    // The block is fetched before the count moves on, so a new scene begins with its frame 0.
    view_.banner = cinema_.credits_frame_block(view_.scene, banner_frame_);
    banner_frame_ = (banner_frame_ + 1) % Gen2Layout::CREDITS_SCENE_FRAMES;
}

Credits::Cue Gen2Credits::read() {
    using namespace Gen2Layout;
    if (finished_) {
        return Cue::NONE;
    }
    // A wait of 2 passes over two reads, so commands run again three rounds, or 39 frames, after
    // the one that set it.
    if (rounds_ > 0) {
        --rounds_;
        return Cue::NONE;
    }
    const int first = CreditsPage::BORDER_ROW + 1;
    next_.fill({0, first, CellMap::COLUMNS, CreditsPage::lower_border_row(quenloe_) - first},
               CellMap::BLANK);
    Cue cue = Cue::NONE;
    while (true) {
        const int command = script_.next();
        switch (command) {
            case CREDITS_END:
                finished_ = true;
                return Cue::FADE_OVER;
            case CREDITS_WAIT:
                rounds_ = script_.next();
                showing_ = true;
                third_ = 0;
                return cue;
            case CREDITS_WAIT2:
                // Unlike CREDITS_WAIT this leaves showing_ alone, so the cells in sight stay
                // although next_ has been blanked.
                rounds_ = script_.next();
                return cue;
            case CREDITS_SCENE:
                view_.scene = script_.next() % CREDITS_SCENES;
                banner_frame_ = 0;
                break;
            case CREDITS_CLEAR:
                // The banner in sight goes when next_banner() runs later in the round, not at this
                // command.
                banner_frame_ = CreditsView::NO_BANNER;
                break;
            case CREDITS_MUSIC:
                cue = Cue::MUSIC;
                break;
            case CREDITS_THEEND:
                next_.count_up({6, quenloe_ ? 9 : 8, CREDITS_THE_END_COLUMNS,
                                CREDITS_THE_END_TILES / CREDITS_THE_END_COLUMNS},
                               CreditsPage::THE_END);
                break;
            default:
                // Any other value is the number of a string, and the value after it is the line to
                // write it on.
                write(command, script_.next());
        }
    }
}

void Gen2Credits::write(int string, int line) {
    constexpr int NOTICE_COLUMN = 2;
    const int column = string == cinema_.credits_index("copyright") ? NOTICE_COLUMN : 0;
    put_cartridge_text(next_, {column, CREDITS_FIRST_ROW + CREDITS_LINE_ROWS * line},
                       cinema_.credits_string(string), lettering_, CREDITS_LINE_ROWS);
}

} // namespace tavrel
