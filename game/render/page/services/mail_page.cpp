/*
 * Draws a letter as a page of 20 by 18 cells. Constant tables say, for each paper, which tiles
 * stand behind which codes and where the codes go. draw() lays these into a cell map, writes
 * message and author over them, then turns each cell into pixels: codes claimed by the paper's art
 * use its tiles, the others the font. The tables are tied together by position and code number, so
 * a change in one can call for a change in another.
 */
#include "game/render/page/services/mail_page.h"

#include <algorithm>
#include <span>

#include "game/data/game_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/gen2/layout/creatures/items.h"
#include "game/gen2/layout/texts/text_entry.h"
#include "game/import/text/gen2_text.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

namespace {

// Indices into PAPERS, for the two papers that write() and draw() treat apart. They must follow if
// that table is reordered.
constexpr int PORTRAIT = 3, MORPH = 6;
using Gen2Layout::MAIL_ITEMS;

constexpr Point MESSAGE{2, 7};
constexpr int AUTHOR_ROW = 14;

/// Tiles of the art, in one ink, and the codes from which they are placed. A solid tile has no art.
struct Art {
    // Code c takes tile `tile + c - code`: in {57, 95, 4, 3} the codes 57 to 60 stand for tiles 95
    // to 98, in ink 3. Ranges of one paper must not overlap, since draw() takes the first that
    // fits.
    int code, tile, count, ink;
};
constexpr int SOLID = -1;

constexpr Art FLOWER_ART[] = {
    {49, 140, 8, 1}, {57, 95, 4, 3}, {61, 146, 1, 2}, {62, 115, 4, 1}, {66, 119, 4, 2}};
constexpr Art SURF_ART[] = {{49, 132, 8, 2}, {57, 32, 6, 3}, {63, 5, 1, 2},  {64, 10, 2, 2},
                            {66, 12, 2, 1},  {68, 99, 8, 1}, {76, 107, 8, 2}};
// Keeps the codes of SURF_ART so that both can share SHAPES; only the tiles behind 49, 57 and 63
// differ.
constexpr Art LITEBLUE_ART[] = {{49, 148, 8, 2}, {57, 20, 6, 3}, {63, 7, 1, 2},  {64, 10, 2, 2},
                                {66, 12, 2, 1},  {68, 99, 8, 1}, {76, 107, 8, 2}};
constexpr Art PORTRAIT_ART[] = {{49, 165, 5, 2}, {54, 7, 1, 2}, {61, 91, 4, 1}, {65, 2, 1, 2}};
constexpr Art LOVELY_ART[] = {
    {49, 160, 5, 2}, {54, 26, 6, 3}, {60, 8, 1, 2}, {61, 103, 4, 2}, {65, 9, 1, 1}};
constexpr Art EON_ART[] = {{49, 11, 1, 2},  {50, 13, 1, 1}, {51, 13, 1, 1},  {52, 11, 1, 2},
                           {53, 138, 1, 2}, {54, 38, 6, 3}, {61, 111, 4, 1}, {65, 13, 1, 2}};
constexpr Art MORPH_ART[] = {{49, SOLID, 5, 2}, {54, 110, 1, 2}, {55, 107, 1, 2}, {56, 3, 1, 2},
                             {57, 11, 1, 1},    {58, 0, 1, 2},   {59, 44, 6, 3}};
// Codes 82 to 85 reuse tiles 126, 128, 129 and 131 of the six behind 75. Placed two wide, they
// repeat the block of three without its middle column.
constexpr Art BLUESKY_ART[] = {{49, 11, 1, 2},  {50, SOLID, 1, 3}, {51, 1, 1, 3},
                               {52, 68, 23, 3}, {75, 126, 6, 1},   {81, 146, 1, 1},
                               {82, 126, 1, 1}, {83, 128, 2, 1},   {85, 131, 1, 1}};
constexpr Art MUSIC_ART[] = {{49, 156, 4, 2},   {53, 3, 2, 2},   {55, 14, 6, 3},
                             {61, SOLID, 1, 0}, {62, 123, 3, 1}, {65, 4, 1, 1}};
constexpr Art MIRAGE_ART[] = {
    {49, SOLID, 5, 2}, {54, 1, 1, 2}, {55, 50, 18, 2}, {73, 149, 1, 1}, {74, 154, 1, 1}};

/// Where codes go: `count` cells to the right or down, blocks that count up in reading order.
struct Place {
    enum Kind {
        ROW,
        COLUMN,
        COUNTED_ROW,        ///< code, code + 1, ...
        ALTERNATING_ROW,    ///< code, code + 1, code, ...; `count` pairs and the code again
        ALTERNATING_COLUMN, ///< the same downwards
        BLOCK,              ///< `count` wide and 2 high
    };
    int x, y, code;
    int count = 1;
    Kind kind = ROW;
};
using enum Place::Kind;
using Places = std::span<const Place>;

constexpr Place BORDER[] = {
    {0, 0, 49},      {1, 0, 50, 18},          {19, 0, 51}, {0, 1, 52, 16, COLUMN}, {0, 17, 54},
    {1, 17, 55, 18}, {19, 1, 53, 16, COLUMN}, {19, 17, 56}};
constexpr Place PLAIN_BORDER[] = {
    {0, 0, 49},      {1, 0, 50, 18},          {19, 0, 49}, {0, 1, 51, 16, COLUMN}, {0, 17, 49},
    {1, 17, 52, 18}, {19, 1, 53, 16, COLUMN}, {19, 17, 49}};
// Each strip leaves one corner to another. Nine pairs and a last cell make 19, so the top covers
// columns 0 to 18 and the bottom 1 to 19; eight pairs make 17, so the left side covers rows 1 to
// 17 and the right 0 to 16.
constexpr Place WOVEN_BORDER[] = {{0, 0, 49, 9, ALTERNATING_ROW},
                                  {1, 17, 49, 9, ALTERNATING_ROW},
                                  {0, 1, 51, 8, ALTERNATING_COLUMN},
                                  {19, 0, 51, 8, ALTERNATING_COLUMN}};
// A paper that uses this has to supply art for 61 to 64, the four tiles of a block, and for 65.
constexpr Place SCATTERED[] = {{2, 2, 61, 2, BLOCK},
                               {16, 2, 61, 2, BLOCK},
                               {9, 4, 61, 2, BLOCK},
                               {2, 11, 61, 2, BLOCK},
                               {6, 12, 61, 2, BLOCK},
                               {12, 11, 61, 2, BLOCK},
                               {5, 4, 65},
                               {6, 2, 65},
                               {12, 4, 65},
                               {14, 2, 65},
                               {3, 13, 65},
                               {9, 11, 65},
                               {16, 12, 65}};

constexpr Place FLOWER[] = {{2, 15, 61, 16},       {16, 13, 57, 2, BLOCK}, {2, 13, 57, 2, BLOCK},
                            {2, 2, 62, 2, BLOCK},  {5, 3, 62, 2, BLOCK},   {10, 2, 62, 2, BLOCK},
                            {16, 3, 62, 2, BLOCK}, {5, 11, 62, 2, BLOCK},  {16, 10, 62, 2, BLOCK},
                            {3, 4, 66, 2, BLOCK},  {12, 3, 66, 2, BLOCK},  {14, 2, 66, 2, BLOCK},
                            {2, 10, 66, 2, BLOCK}, {14, 11, 66, 2, BLOCK}};
// The line along row 15 comes first because the block at column 15 covers its last three cells.
constexpr Place SHAPES[] = {{2, 15, 63, 16},
                            {15, 14, 57, 3, BLOCK},
                            {2, 2, 68, 2, BLOCK},
                            {15, 11, 68, 2, BLOCK},
                            {3, 12, 76, 2, BLOCK},
                            {15, 2, 76, 2, BLOCK},
                            {6, 3, 80, 2, BLOCK},
                            {13, 2, 64},
                            {6, 14, 64},
                            {4, 5, 65},
                            {17, 5, 65},
                            {13, 12, 65},
                            {9, 2, 66},
                            {14, 5, 66},
                            {3, 10, 66},
                            {6, 11, 67}};
constexpr Place PORTRAIT_LINE[] = {{8, 15, 54, 10}};
constexpr Place LOVELY[] = {{2, 15, 60, 16}, {15, 14, 54, 3, BLOCK}};
constexpr Place EON[] = {{2, 15, 53, 16}, {15, 14, 54, 3, BLOCK}};
// The last block reaches column 5 on the author's row, so the name has to start at 6 on this
// paper.
constexpr Place MORPHED[] = {{1, 1, 49, 2, BLOCK}, {17, 15, 49, 2, BLOCK},
                             {1, 3, 49},           {3, 1, 49},
                             {16, 16, 49},         {18, 14, 49},
                             {1, 4, 54},           {2, 3, 54},
                             {3, 2, 54},           {4, 1, 54},
                             {15, 16, 55},         {16, 15, 55},
                             {17, 14, 55},         {18, 13, 55},
                             {2, 15, 56, 14},      {2, 11, 57, 16},
                             {2, 5, 57, 16},       {6, 1, 58, 13},
                             {1, 16, 58, 13},      {3, 13, 59, 3, BLOCK}};
// Carries its own edge, as its paper has no border. The row of 51 replaces the lowest cells of
// both side columns. The row from (4, 4) counts up to 69, a code that belongs to the block at (15,
// 14), so the blank wipes it from column 9.
constexpr Place BLUESKY[] = {{0, 0, 49, 20},
                             {0, 1, 49, 16, COLUMN},
                             {19, 1, 49, 16, COLUMN},
                             {0, 17, 50, 20},
                             {0, 16, 51, 20},
                             {2, 2, 52, 6, COUNTED_ROW},
                             {3, 3, 58, 6, COUNTED_ROW},
                             {4, 4, 64, 6, COUNTED_ROW},
                             {9, 4, CellMap::BLANK},
                             {15, 14, 69, 2, BLOCK},
                             {15, 16, 73},
                             {16, 16, 74},
                             {12, 1, 75, 3, BLOCK},
                             {15, 4, 75, 3, BLOCK},
                             {2, 11, 81, 16},
                             {10, 3, 82, 2, BLOCK}};
constexpr Place MUSIC[] = {{2, 15, 53, 7, ALTERNATING_ROW}, {15, 14, 55, 3, BLOCK}};
// The strips run into the corners: 19 cells from column 1 end at 19, and 15 from row 2 end at 16.
// Codes 70, 71 and 72 must therefore come after them, as 56 and 57 must come after the row of 54.
constexpr Place MIRAGE[] = {{1, 16, 54, 18},
                            {15, 14, 55, 3, BLOCK},
                            {15, 16, 56},
                            {16, 16, 57},
                            {1, 1, 63, 9, ALTERNATING_ROW},
                            {0, 2, 65, 7, ALTERNATING_COLUMN},
                            {19, 2, 67, 7, ALTERNATING_COLUMN},
                            {0, 1, 69},
                            {19, 1, 70},
                            {0, 16, 71},
                            {19, 16, 72},
                            {2, 5, 73, 16},
                            {2, 11, 74, 16}};

/// Later places go over earlier ones.
struct Paper {
    std::span<const Art> art;
    Places border, picture, scattered = {};
};
// The position is the paper's number, which paper_of() takes from MAIL_ITEMS, so both lists must
// keep the same order. The assertion below compares only their lengths.
constexpr Paper PAPERS[] = {
    {FLOWER_ART, BORDER, FLOWER},
    {SURF_ART, BORDER, SHAPES},
    {LITEBLUE_ART, BORDER, SHAPES},
    {PORTRAIT_ART, PLAIN_BORDER, PORTRAIT_LINE, SCATTERED},
    {LOVELY_ART, PLAIN_BORDER, LOVELY, SCATTERED},
    {EON_ART, WOVEN_BORDER, EON, SCATTERED},
    {MORPH_ART, PLAIN_BORDER, MORPHED},
    {BLUESKY_ART, {}, BLUESKY},
    {MUSIC_ART, WOVEN_BORDER, MUSIC, SCATTERED},
    {MIRAGE_ART, PLAIN_BORDER, MIRAGE},
};
static_assert(std::size(PAPERS) == std::size(MAIL_ITEMS));

void place(CellMap& map, Places places) {
    for (const Place& at : places) {
        // Single cells, not pairs: a count of 8 gives 17.
        const int pairs = 2 * at.count + 1;
        switch (at.kind) {
            case ROW:
                map.fill({at.x, at.y, at.count, 1}, at.code);
                break;
            case COLUMN:
                map.fill({at.x, at.y, 1, at.count}, at.code);
                break;
            case COUNTED_ROW:
                map.count_up({at.x, at.y, at.count, 1}, at.code);
                break;
            case BLOCK:
                map.count_up({at.x, at.y, at.count, 2}, at.code);
                break;
            case ALTERNATING_ROW:
                for (int i = 0; i < pairs; ++i) {
                    map.set({at.x + i, at.y}, at.code + i % 2);
                }
                break;
            case ALTERNATING_COLUMN:
                for (int i = 0; i < pairs; ++i) {
                    map.set({at.x, at.y + i}, at.code + i % 2);
                }
                break;
        }
    }
}

// The message is already in character codes and is copied cell by cell until its terminator; the
// author is text and must be encoded first. Lines are not wrapped here: only the break code starts
// a new one, two rows down, so 7 is followed by 9.
void write(CellMap& map, const Gen2SaveMail& mail, int paper) {
    Point cell = MESSAGE;
    for (const int code : mail.message) {
        if (code == Gen2Text::TERMINATOR) {
            break;
        }
        if (code == Gen2Text::NEXT_LINE) {
            cell = {MESSAGE.x, cell.y + 2};
        } else {
            map.set(cell, code);
            ++cell.x;
        }
    }
    // The name starts to the right of the art on its row; on the portrait paper the columns up to
    // 7 are kept for the creature.
    map.put({paper == PORTRAIT ? 8
             : paper == MORPH  ? 6
                               : 5,
             AUTHOR_ROW},
            Gen2Text::encode(mail.author.str()));
}

} // namespace

// Art with another number of tiles is refused, since the tables above name tiles by fixed numbers.
// The page keeps a reference to `data`, which must outlive it.
std::unique_ptr<Gen2MailPage> Gen2MailPage::from_data(const GameData& data) {
    auto font = Gen2Font::from_data(&data);
    const TileStrip art(data.pictures().tile_indices("mail_gfx"));
    return font && art.tiles == Gen2Layout::MAIL_GFX_TILES
               ? std::unique_ptr<Gen2MailPage>(new Gen2MailPage(data, std::move(font), art))
               : nullptr;
}

// An unknown item gives 0 just as the first mail does, so the result cannot tell whether the item
// was mail.
int Gen2MailPage::paper_of(int item) {
    const auto found = std::ranges::find(MAIL_ITEMS, item);
    return found == std::end(MAIL_ITEMS) ? 0 : static_cast<int>(found - std::begin(MAIL_ITEMS));
}

PixelBuffer Gen2MailPage::draw(const Gen2SaveMail* mail) const {
    const int number = mail ? paper_of(mail->item) : 0;
    const Paper& paper = PAPERS[number];
    CellMap map(CellMap::BLANK);
    place(map, paper.border);
    place(map, paper.picture);
    place(map, paper.scattered);
    if (mail) {
        write(map, *mail, number);
    }

    PixelBuffer page(160, 144);
    map.draw([&](int code, Point at) {
        // The paper is asked before the font, so a code within its ranges becomes art even if it
        // came from the letter.
        const auto art = std::ranges::find_if(paper.art, [code](const Art& art) {
            return code >= art.code && code < art.code + art.count;
        });
        if (art == paper.art.end()) {
            font_->draw_code(code, page, at);
            return;
        }
        if (art->tile == SOLID) {
            page.fill({at.x, at.y, 8, 8}, static_cast<std::uint8_t>(art->ink));
            return;
        }
        for (int y = 0; y < 8; ++y) {
            // Code 58 on the first paper gives 95 + 58 - 57, tile 96.
            const ByteView row = art_.row(art->tile + code - art->code, y);
            for (int x = 0; x < 8; ++x) {
                page.set(at.x + x, at.y + y, static_cast<std::uint8_t>(row[x] ? art->ink : 0));
            }
        }
    });

    // Without a letter the number is 0, so `mail` is not null here. The picture comes after the
    // cells because it shares its area with some scattered shapes.
    if (number == PORTRAIT) {
        constexpr int LEFT = 1, WIDTH = 7, BOTTOM = 136;
        const PixelBuffer picture = Gen2PicImage::x_flipped_indices(
            data_.pictures().picture_pixels(data_.pictures().species_pic(mail->species)));
        const int tiles = picture.width / 8;
        // A picture five tiles wide moves in by one and starts at pixel 16; six and seven tiles
        // both start at pixel 8.
        const int pad = tiles < WIDTH ? WIDTH - 1 - tiles : 0;
        // The lower edge is fixed, just above the border in row 17: a picture 40 high starts at
        // 96.
        page.blit(picture, 8 * (LEFT + pad), BOTTOM - picture.height);
    }
    return page;
}

} // namespace tavrel
