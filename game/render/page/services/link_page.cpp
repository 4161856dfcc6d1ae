/*
 * Draws the pages of two linked players: the trade, the wait, the meeting in battle, the wipe and
 * the record of results. The constructor picks one Looks table by generation, and the border's
 * tile count and frame pieces by whether there is a tilemap for the screen. Each page but the wipe
 * is painted on a Canvas of its own from the values it is given. What is painted later covers what
 * was there, so the order of calls within a method matters.
 */
#include "game/render/page/services/link_page.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/core/text.h"
#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/records/gen2_save_mon.h"
#include "game/data/screens/link_data.h"
#include "game/data/screens/text_data.h"
#include "game/data/text/number_text.h"
#include "game/gen1/layout/cable_club.h"
#include "game/gen2/layout/screens/link_screens.h"
#include "game/render/gen1/gen1_lcd.h"
#include "game/render/menu/menu_page.h"
#include "game/render/text/text_box.h"
#include "game/render/world/draw_rows.h"
#include "game/rom/rom_registry.h"
#include "game/save/link_record.h"

namespace tavrel {

namespace {

constexpr int BORDER_TILES = Gen2Layout::LINK_BORDER_TILES_BELVAN_CORRITH,
              QUENLOE_BORDER_TILES = Gen2Layout::LINK_BORDER_TILES_QUENLOE;
constexpr int FILL_TILE = 8;
constexpr int QUENLOE_NAME_END = 20, QUENLOE_CURSOR = 31;
// Codes from here up are drawn by the font, lower ones from the border's tiles; see
// Canvas::code().
constexpr int FIRST_LETTER = 128;

// Corners and edges: top left, top, top right, left, right, bottom left, bottom, bottom right.
constexpr std::array QUENLOE_BOX = {48, 49, 50, 51, 52, 53, 54, 55};
constexpr std::array PLAIN_BOX = {2, 3, 4, 5, 1, 6, 0, 7};

constexpr int PLAYER_ROW = 1, PARTNER_ROW = 9; ///< of the first creature

int arrow_code(bool hollow) {
    return hollow ? Gen2MenuPage::HOLLOW_CURSOR_CODE : Gen2MenuPage::CURSOR_CODE;
}

} // namespace

/// The page that is being drawn, cell by cell.
class Gen2LinkPage::Canvas {
public:
    // Holds the page by reference, so a canvas must not outlive it.
    explicit Canvas(const Gen2LinkPage& link) : link_(link), pixels_(160, 144) {}

    void code(Point cell, int code) {
        if (code >= FIRST_LETTER) {
            link_.font_->draw_code(code, pixels_, pixels_of_cell(cell));
        } else {
            link_.border_.draw(code, pixels_, pixels_of_cell(cell));
        }
    }
    void arrow(Point cell, bool hollow = false) { code(cell, arrow_code(hollow)); }
    // The codes run on from row to row: with 20 columns, the code at index 25 goes to column 5 of
    // the next row.
    void codes(int row, ByteView codes) {
        for (std::size_t i = 0; i < codes.size(); ++i) {
            const int place = static_cast<int>(i);
            code({place % CellMap::COLUMNS, row + place / CellMap::COLUMNS}, codes[i]);
        }
    }
    // A line break goes to the next row and keeps the column. The cell is a copy, so the caller's
    // own stays where it was.
    void text(Point cell, std::string_view text) {
        for (const std::string& line : split_text(text, '\n')) {
            link_.font_->draw_text(line, pixels_, pixels_of_cell(cell));
            ++cell.y;
        }
    }
    void number(Point cell, int number) { text(cell, padded_number(number, 4)); }

    /// A frame around so many cells, which are cleared.
    void box(Point at, Size inside) {
        // The size is that of the inside, so the whole is two cells wider and taller: at {10, 7}
        // with {7, 3} it reaches to column 18 and row 11. The inside is cleared first, because
        // boxes also go over parts of the page that are drawn already.
        const int right = at.x + inside.width + 1, bottom = at.y + inside.height + 1;
        const auto& piece = link_.box_pieces_;
        clear({at.x + 1, at.y + 1, inside.width, inside.height});
        for (int x = at.x + 1; x < right; ++x) {
            code({x, at.y}, piece[1]);
            code({x, bottom}, piece[6]);
        }
        for (int y = at.y + 1; y < bottom; ++y) {
            code({at.x, y}, piece[3]);
            code({right, y}, piece[4]);
        }
        code(at, piece[0]);
        code({right, at.y}, piece[2]);
        code({at.x, bottom}, piece[5]);
        code({right, bottom}, piece[7]);
    }
    void clear(Rect cells) {
        pixels_.fill({cells.x * 8, cells.y * 8, cells.width * 8, cells.height * 8}, 0);
    }

    /// The names of a party, one below the other.
    void list(Point cell, const std::vector<std::string>& species) {
        for (const std::string& name : species) {
            text(cell, name);
            ++cell.y;
        }
    }

    PixelBuffer& pixels() { return pixels_; }

private:
    const Gen2LinkPage& link_;
    PixelBuffer pixels_;
};

// Where the generations differ. The member pointers let trade() and versus() call the right
// painter without asking for the generation themselves.
struct Gen2LinkPage::Looks {
    ByteView (*border)(const GameData& data);
    std::string_view ball_sheet;
    void (Gen2LinkPage::*background)(Canvas& page, const Trade& trade) const;
    bool blank_hides_all; ///< but for the message
    int confirm_step;     ///< rows from TRADE to CANCEL
    Rect waiting;         ///< the inside of its box
    bool waits_in_a_box;  ///< from the first moment
    void (Gen2LinkPage::*versus_box)(Canvas& page) const;
    std::string_view versus;
    bool cartridge_has_words; ///< otherwise they stand here
};

// constinit has the table filled in before any code runs, so a page made during start-up finds it
// ready. A lambda without captures turns into the plain function pointer that border is.
constinit const Gen2LinkPage::Looks Gen2LinkPage::FIRST_GENERATION = {
    .border = [](const GameData& data) { return data.pictures().tile_indices("trainer_card_box"); },
    .ball_sheet = "battle_balls",
    .background = &Gen2LinkPage::gen1_background,
    .blank_hides_all = false,
    .confirm_step = 1,
    .waiting = {4, 11, 11, 1},
    .waits_in_a_box = true,
    .versus_box = &Gen2LinkPage::gen1_versus_box,
    .versus = "<BOLD_V><BOLD_S>",
    .cartridge_has_words = true,
};

constinit const Gen2LinkPage::Looks Gen2LinkPage::SECOND_GENERATION = {
    .border = [](const GameData& data) { return data.link().link_border_indices(); },
    .ball_sheet = "ball_icons",
    .background = &Gen2LinkPage::background,
    .blank_hides_all = true,
    .confirm_step = 2,
    .waiting = {5, 11, 10, 1},
    .waits_in_a_box = false,
    .versus_box = &Gen2LinkPage::versus_box,
    .versus = "VS",
    .cartridge_has_words = false,
};

// balls_ takes the name of its sheet from looks_, and members are set up in the order in which the
// class declares them, so looks_ has to stay declared before balls_.
Gen2LinkPage::Gen2LinkPage(const GameData& data, std::shared_ptr<const Gen2Font> font,
                           int frame_style)
    : data_(data),
      font_(std::move(font)),
      frame_style_(frame_style),
      looks_(data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION),
      balls_(data.pictures().tile_indices(looks_.ball_sheet)) {
    screen_ = data.link().link_border_tilemap("screen");
    cable_top_ = data.link().link_border_tilemap("cable_top");
    cable_bottom_ = data.link().link_border_tilemap("cable_bottom");
    // An empty screen tilemap means the plain border. The count of tiles and the frame's pieces
    // have to follow the same test, as each set of pieces counts in its own sheet.
    border_ = TileStrip(looks_.border(data), screen_.empty() ? BORDER_TILES : QUENLOE_BORDER_TILES);
    box_pieces_ = screen_.empty() ? PLAIN_BOX : QUENLOE_BOX;
}

std::unique_ptr<Gen2LinkPage> Gen2LinkPage::from_data(const GameData& data, int frame_style) {
    auto font = Gen2Font::from_data(&data);
    if (!font) {
        return nullptr;
    }
    std::unique_ptr<Gen2LinkPage> page(new Gen2LinkPage(data, std::move(font), frame_style));
    // Without border tiles no frame could be drawn, so there is no page either.
    return page->border_.tiles == 0 ? nullptr : std::move(page);
}

const std::string& Gen2LinkPage::cartridge_text(std::string_view name) const {
    return data_.texts().special_text("cable_club_strings", name);
}

// In the first generation own is not used, and name has to be one of the cable club's strings.
std::string_view Gen2LinkPage::words(std::string_view name, std::string_view own) const {
    return looks_.cartridge_has_words ? cartridge_text(name) : own;
}

// Painted from the bottom up: background, message, the box with TRADE and CANCEL, then the waiting
// box. A blank page has no background. In the second generation it ends after the message, while
// in the first the two boxes may still follow.
PixelBuffer Gen2LinkPage::trade(const Trade& trade) const {
    Canvas page(*this);
    if (!trade.blank) {
        (this->*looks_.background)(page, trade);
    }
    message(page, trade);
    if (trade.blank && looks_.blank_hides_all) {
        return page.pixels();
    }
    if (trade.confirm >= 0) {
        page.box({10, 7}, {7, 3});
        page.text({12, 8}, "TRADE");
        page.text({12, 8 + looks_.confirm_step}, "CANCEL");
        // A confirm of 0 is TRADE and 1 is CANCEL. With a step of 2 the arrow at CANCEL stands in
        // row 10, with a step of 1 in row 9.
        page.arrow({11, 8 + looks_.confirm_step * trade.confirm});
    }
    if (trade.waiting) {
        // The rectangle is the inside, so the frame begins one cell further up and left: {4, 11}
        // gives a frame from {3, 10}.
        const Rect& inside = looks_.waiting;
        page.box({inside.x - 1, inside.y - 1}, {inside.width, inside.height});
        page.text({inside.x, inside.y}, words("waiting", "WAITING..!"));
    }
    return page.pixels();
}

// With a tilemap the frames come from the cartridge. Otherwise two boxes are built, each with six
// rows inside for a party, from rows 1 and 9.
void Gen2LinkPage::background(Canvas& page, const Trade& trade) const {
    const bool quenloe = has_screen_tilemap();
    const auto name = [&](const std::string& name, int row) {
        page.text({quenloe ? 4 : 2, row}, name);
        if (quenloe) {
            // The end piece follows the last character: a name of five from column 4 has it in
            // column 9.
            page.code({4 + static_cast<int>(character_count(name)), row}, QUENLOE_NAME_END);
        }
    };
    if (quenloe) {
        // The cable's tilemaps replace rows of the screen's, so they come after it, and the names
        // after all three.
        page.codes(0, screen_);
        page.codes(0, cable_top_);
        page.codes(16, cable_bottom_);
    } else {
        page.box({0, 0}, {18, 6});
        page.box({0, 8}, {18, 6});
    }
    name(trade.player.name, 0);
    page.list({7, PLAYER_ROW}, trade.player.species);
    name(trade.partner.name, 8);
    page.list({7, PARTNER_ROW}, trade.partner.species);
    const Point cancel = quenloe ? Point{10, 17} : Point{2, 16};
    if (!quenloe) {
        // Fills the two lowest rows and then opens 18 cells of row 16 for CANCEL, which therefore
        // has to be written afterwards.
        for (int i = 0; i < 2 * CellMap::COLUMNS; ++i) {
            page.code({i % CellMap::COLUMNS, 16 + i / CellMap::COLUMNS}, FILL_TILE);
        }
        page.clear({1, 16, 18, 1});
    }
    page.text(cancel, "CANCEL");

    if (trade.partner_choice >= 0) {
        page.arrow({6, PARTNER_ROW + trade.partner_choice}, true);
    }
    // The list in use bounds the index, so a cursor past its end is not drawn. A cursor on CANCEL
    // goes before any index. For index 2 in the partner's list the row is 9 + 2 = 11.
    const auto& chosen = trade.in_partners_list ? trade.partner.species : trade.player.species;
    if (trade.cancel != Arrow::NONE) {
        page.arrow({cancel.x - 1, cancel.y}, trade.cancel == Arrow::HOLLOW);
    } else if (trade.index >= 0 && trade.index < std::ssize(chosen)) {
        const int row = (trade.in_partners_list ? PARTNER_ROW : PLAYER_ROW) + trade.index;
        // This design marks the chosen row at both ends instead of with an arrow.
        if (quenloe) {
            page.code({6, row}, QUENLOE_CURSOR);
            page.code({17, row}, QUENLOE_CURSOR);
        } else {
            page.arrow({6, row});
        }
    }
    // The footer's box takes rows 15 to 17 and so covers CANCEL; it has to come last. TRADE begins
    // in column 12, with its arrow in the cell before it.
    if (trade.footer >= 0) {
        page.box({0, 15}, {18, 1});
        page.text({2, 16}, "STATS     TRADE");
        page.arrow({trade.footer == 0 ? 1 : 11, 16});
    }
}

void Gen2LinkPage::gen1_background(Canvas& page, const Trade& trade) const {
    page.box({0, 0}, {18, 6});
    page.box({0, 8}, {18, 6});
    page.text({5, 0}, trade.player.name);
    page.text({5, 8}, trade.partner.name);
    page.list({2, PLAYER_ROW}, trade.player.species);
    page.list({2, PARTNER_ROW}, trade.partner.species);
    // Counts through the cells of the screen from column 11 of row 15 to the end. The box that
    // follows takes columns 0 to 10 of rows 15 to 17, so it has to come after the fill, which runs
    // over its two lower rows.
    for (int cell = 15 * CellMap::COLUMNS + 11; cell < CellMap::ROWS * CellMap::COLUMNS; ++cell) {
        page.code({cell % CellMap::COLUMNS, cell / CellMap::COLUMNS}, FILL_TILE);
    }
    page.box({0, 15}, {9, 1});
    page.text({2, 16}, cartridge_text("cancel"));
    if (trade.partner_choice >= 0) {
        page.arrow({1, PARTNER_ROW + trade.partner_choice}, true);
    }
    if (trade.cancel != Arrow::NONE) {
        page.arrow({1, 16}, trade.cancel == Arrow::HOLLOW);
    } else if (trade.index >= 0) {
        // The index is not held against the length of the list here, so the caller has to keep it
        // within. A held cursor is hollow.
        page.arrow({1, (trade.in_partners_list ? PARTNER_ROW : PLAYER_ROW) + trade.index},
                   trade.held);
    }
    if (trade.footer >= 0) {
        // One row taller than the footer in background(): it starts in row 14 and covers the last
        // of the partner's six rows.
        page.box({0, 14}, {18, 2});
        page.text({2, 16}, cartridge_text("stats_trade"));
        page.arrow({trade.footer == 0 ? 1 : 11, 16});
    }
}

void Gen2LinkPage::message(Canvas& page, const Trade& trade) const {
    if (!trade.box && trade.message.empty()) {
        return;
    }
    page.box({0, 12}, {18, 4});
    // A text box goes before plain lines. Its glyphs count from its own top, hence the 12, and
    // pass through code(), so a glyph below 128 is drawn from the border's tiles.
    if (trade.box) {
        for (const Gen2TextBox::Glyph& glyph : trade.box->glyphs()) {
            page.code({glyph.cell.x, 12 + glyph.cell.y}, glyph.code);
        }
        return;
    }
    // The spacing is counted from line to line: 2 puts them in rows 14 and 16.
    for (int y = 14; const std::string& line : trade.message) {
        page.text({1, y}, line);
        y += trade.message_spacing;
    }
}

PixelBuffer Gen2LinkPage::please_wait(bool box) const {
    Canvas page(*this);
    // The first generation shows the box whatever the caller asks; in the second the page stays
    // empty without it.
    if (looks_.waits_in_a_box || box) {
        page.box({3, 8}, {12, 2});
        page.text({4, 10}, words("please_wait", "Please wait!"));
    }
    return page.pixels();
}

Gen2LinkPage::Ball Gen2LinkPage::ball_of(const Gen2SaveMon& mon) {
    // Fainting is asked first, so a creature with no HP left that still has a status counts as
    // fainted.
    return mon.hp <= 0 ? BALL_FAINTED : mon.status != 0 ? BALL_STATUSED : BALL;
}

void Gen2LinkPage::versus_box(Canvas& page) const {
    // This frame comes from the font in the chosen style, while gen1_versus_box() builds its own
    // from the border's tiles.
    font_->draw_box(frame_style_, page.pixels(), pixels_of_cell({2, 3}), {16, 11});
}

void Gen2LinkPage::gen1_versus_box(Canvas& page) const {
    constexpr Rect BOX = Gen1Layout::VERSUS_BOX;
    page.box({BOX.x, BOX.y}, {BOX.width, BOX.height});
}

PixelBuffer Gen2LinkPage::versus(const Fighter& player, const Fighter& enemy,
                                 std::string_view result) const {
    using namespace Gen1Layout; // both generations lay it out alike
    Canvas page(*this);
    (this->*looks_.versus_box)(page);
    page.text(VERSUS_PLAYER_AT, player.name);
    page.text(VERSUS_ENEMY_AT, enemy.name);
    // A result is shown instead of the VS, not beside it.
    if (!result.empty()) {
        page.text(VERSUS_RESULT_AT, result);
    } else {
        page.text(VERSUS_VS_AT, looks_.versus);
    }
    for (std::size_t side = 0; const Fighter* fighter : {&player, &enemy}) {
        // The layout gives the places as the handheld's sprite hardware counts them, from an
        // origin outside the screen; without the offsets they are pixels of the page. The value of
        // each ball is the number of its tile.
        Point at = {VERSUS_BALL_X - Gen1Lcd::OAM_X_OFFSET,
                    VERSUS_BALL_Y[side++] - Gen1Lcd::OAM_Y_OFFSET};
        for (const Ball ball : fighter->balls) {
            balls_.draw(ball, page.pixels(), at);
            at.x += VERSUS_BALL_STEP;
        }
    }
    return page.pixels();
}

PixelBuffer Gen2LinkPage::transition(const BattleWipe& wipe) {
    constexpr std::uint8_t DARKEST = 3;
    const TileStrip square(wipe.tile);
    PixelBuffer page(BattleWipe::COLUMNS * TILE, BattleWipe::ROWS * TILE);
    // Cells that are neither BLACK nor SQUARE keep shade 0 until the order is applied.
    for (int i = 0; i < std::ssize(wipe.cells); ++i) {
        const Point at = pixels_of_cell({i % BattleWipe::COLUMNS, i / BattleWipe::COLUMNS});
        const auto cell = wipe.cells[static_cast<std::size_t>(i)];
        if (cell == BattleWipe::BLACK) {
            page.fill({at.x, at.y, TILE, TILE}, DARKEST);
        } else if (cell == BattleWipe::SQUARE) {
            square.draw(0, page, at);
        }
    }
    // The order holds two bits for each shade, the lowest for shade 0. With 0xE4, shade 2 gives
    // 0xE4 >> 4 = 14, and 14 & 3 = 2, so it stays as it is; with 0x1B, shade 0 becomes 3. This
    // runs over the finished page, so squares and black cells change with the ground.
    for (std::uint8_t& shade : page.pixels) {
        shade = static_cast<std::uint8_t>(wipe.order >> 2 * shade & DARKEST);
    }
    return page;
}

PixelBuffer Gen2LinkPage::record(const LinkRecord& record, std::string_view player,
                                 bool saved) const {
    Canvas page(*this);
    const auto score = [&](int row, const LinkScore& score) {
        // Numbers are padded to four places, so their last digits fall in columns 9, 14 and 19,
        // under the ends of WIN, LOSE and DRAW.
        page.number({6, row}, score.wins);
        page.number({11, row}, score.losses);
        page.number({16, row}, score.draws);
    };
    page.text({1, 0}, std::string(player) + "'s RECORD");
    page.text({0, 2}, "TOTAL  WIN LOSE DRAW");
    // The record is itself a score, that of the totals. Without a save a default score takes its
    // place.
    score(4, saved ? static_cast<const LinkScore&>(record) : LinkScore());
    page.text({0, 6}, "RESULT WIN LOSE DRAW");
    for (int row = 8; const LinkRecord::Opponent& opponent : record.records) {
        // Each opponent takes two rows from row 8 on, the name and below it the numbers. Without a
        // save every place counts as empty, whatever it holds, and dashes stand where the last
        // digits would.
        if (saved && !opponent.name.empty()) {
            page.text({0, row}, opponent.name);
            score(row + 1, opponent);
        } else {
            page.text({0, row}, "  ---");
            for (const int column : {9, 14, 19}) {
                page.text({column, row + 1}, "-");
            }
        }
        row += 2;
    }
    return page.pixels();
}

} // namespace tavrel
