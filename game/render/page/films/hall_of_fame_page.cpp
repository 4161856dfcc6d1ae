/*
 * Writes the text side of a hall of fame page into a buffer of shades, leaving room for a picture.
 * from_data() picks one of two Looks tables by the cartridge's generation; draw() then sends a
 * creature's or the player's page through that table's function pointers. Those functions share a
 * Writer, which holds the font, the frame and the growing page and takes positions in cells. Boxes
 * go down before the texts inside them, since both are drawn into the same pixels.
 */
#include "game/render/page/films/hall_of_fame_page.h"

#include <algorithm>

#include "game/data/game_data.h"
#include "game/data/text/number_text.h"
#include "game/import/text/gen2_text.h"
#include "game/render/page/cells/cell_map.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

constexpr int COLON = 109, LEVEL = Gen2Text::LEVEL_CODE, ID = Gen2Text::ID_CODE,
              NUMERO = Gen2Text::NUMERO_CODE, DOT = Gen2Text::DOT_CODE,
              SLASH = Gen2Text::SLASH_CODE;
constexpr Rect LOWER_BOX{0, 12, 20, 6};

/// A box has room for seven letters, and grows with a longer name.
struct NameFit {
    // Columns from the left edge of the box, not of the screen.
    int left, width;
};
// The width leaves two cells for the frame's sides. For a box of 11 and a usual left of 2, seven
// letters keep 2 and 11; nine start at column 1 in the same box; ten also start at 1 but widen it
// to 12.
NameFit fit_name(std::string_view name, int usual_left, int box_width) {
    const int letters = Gen2Text::encoded_length(name);
    return {std::clamp(box_width - 1 - letters, 1, usual_left), std::max(box_width, letters + 2)};
}

/// A page of the whole screen, written cell by cell.
class Writer {
public:
    // Keeps a reference to the font, which therefore has to live as long as the writer. The size
    // is 20 x 18 cells of 8 pixels.
    Writer(const Gen2Font& font, int frame, Gen2Text::Font letters)
        : font_(font), frame_(frame), letters_(letters), pixels_(160, 144) {}

    void box(Rect cells) {
        font_.draw_box(frame_, pixels_, pixels_of_cell({cells.x, cells.y}),
                       {cells.width, cells.height});
    }
    void text(Point cell, std::string_view text) {
        font_.draw_text(text, pixels_, pixels_of_cell(cell), letters_);
    }
    // Each code takes one cell, going right; the cell is a copy, so the caller's position stays as
    // it was.
    void codes(Point cell, std::initializer_list<int> codes) {
        for (const int code : codes) {
            font_.draw_code(code, pixels_, pixels_of_cell(cell), letters_);
            ++cell.x;
        }
    }
    // Takes six cells: three for the hours, one for the colon, two for the minutes. 5 hours and 7
    // minutes give two blanks, then 5:07. The colon is drawn without letters_, so it does not
    // follow the font chosen for the page.
    void play_time(Point hours, const FamePage& page) {
        text(hours, padded_number(page.hours, 3));
        font_.draw_code(COLON, pixels_, pixels_of_cell({hours.x + 3, hours.y}));
        text({hours.x + 4, hours.y}, padded_number(page.minutes, 2, '0'));
    }

    // Callable on an expiring writer alone, because it empties the buffer instead of copying it.
    PixelBuffer done() && { return std::move(pixels_); }

private:
    const Gen2Font& font_;
    int frame_;
    Gen2Text::Font letters_;
    PixelBuffer pixels_;
};

// The second generation.

void write_mon(Writer& write, const FamePage& page) {
    write.box({0, 0, 20, 5});
    write.box(LOWER_BOX);
    // Zero counts as a stored team; a negative count is what marks a fresh win.
    if (page.win_count < 0) {
        write.text({1, 2}, "New Hall of Famer!");
    } else {
        write.text({2, 2}, padded_number(page.win_count, 3) + "-Time Famer");
    }
    write.codes({1, 13}, {NUMERO, DOT});
    write.text({3, 13}, padded_number(page.species, 3, '0'));
    write.text({7, 13}, page.species_name);
    write.text({18, 13}, page.gender == Gender::MALE     ? "♂"
                         : page.gender == Gender::FEMALE ? "♀"
                                                         : " ");
    write.codes({8, 14}, {SLASH});
    write.text({9, 14}, page.name);
    // Without the level sign the number moves one cell to the left, into the sign's place.
    const bool sign = Gen2Font::level_glyph_shown(page.level);
    if (sign) {
        write.codes({1, 16}, {LEVEL});
    }
    write.text({sign ? 2 : 1, 16}, std::to_string(page.level));
    write.codes({7, 16}, {ID, NUMERO, SLASH});
    write.text({10, 16}, padded_number(page.id, 5, '0'));
}

void write_player(Writer& write, const FamePage& page) {
    const NameFit fit = fit_name(page.name, 2, 11);
    write.box({0, 2, fit.width, 10});
    // Stays empty here; the page just gets its frame.
    write.box(LOWER_BOX);
    write.text({fit.left, 4}, page.name);
    write.codes({1, 6}, {ID, NUMERO, SLASH});
    write.text({4, 6}, padded_number(page.id, 5, '0'));
    write.text({1, 8}, "PLAY TIME");
    write.play_time({3, 9}, page);
}

// The first.

void write_gen1_mon(Writer& write, const FamePage& page) {
    constexpr const char* LABELS[] = {"LEVEL/", "TYPE1/", "TYPE2/"};
    write.box({0, 2, 12, 11});
    write.text({1, 4}, page.name);
    write.text({8, 7}, std::to_string(page.level));
    write.text({2, 6}, LABELS[0]);
    // Stops at two types, or earlier if the list is shorter. The first takes rows 8 and 9, the
    // second rows 10 and 11, the last ones above the box's lower edge on row 12.
    for (int i = 0; i < 2 && i < std::ssize(page.types); ++i) {
        write.text({2, 8 + 2 * i}, LABELS[i + 1]);
        write.text({3, 9 + 2 * i}, page.types[static_cast<std::size_t>(i)]);
    }
    // A stored team's number takes precedence, so famed matters only while win_count is negative.
    if (page.win_count >= 0) {
        write.box({0, 13, 20, 4});
        write.text({1, 15}, "HALL OF FAME No");
        write.text({16, 15}, padded_number(page.win_count, 3));
    } else if (page.famed) {
        write.box({2, 13, 16, 5});
        write.text({4, 15}, "HALL OF FAME");
    }
}

void write_gen1_player(Writer& write, const FamePage& page) {
    write.box({0, 4, 12, 8});
    const NameFit fit = fit_name(page.name, 2, 11);
    write.box({5, 0, fit.width, 4});
    // fit.left counts from the box, which starts at column 5.
    write.text({5 + fit.left, 2}, page.name);
    write.text({1, 6}, "PLAY TIME");
    write.play_time({5, 7}, page);
    write.text({1, 9}, "MONEY");
    write.text({4, 10}, money_string(page.money));
    if (page.says) {
        write.box(LOWER_BOX);
    }
}

} // namespace

// What differs between the generations. The page keeps a reference to one of the two tables below,
// which is sound because they are static and last for the whole program.
struct HallOfFamePage::Looks {
    void (*creature)(Writer& write, const FamePage& page);
    void (*player)(Writer& write, const FamePage& page);
    Gen2Text::Font letters;
    Point creature_picture; ///< the cell of its box
    bool frame_can_be_chosen;
};

constinit const HallOfFamePage::Looks HallOfFamePage::FIRST_GENERATION = {
    .creature = write_gen1_mon,
    .player = write_gen1_player,
    .letters = Gen2Text::FONT_MAIN,
    .creature_picture = {12, 5},
    .frame_can_be_chosen = false,
};

constinit const HallOfFamePage::Looks HallOfFamePage::SECOND_GENERATION = {
    .creature = write_mon,
    .player = write_player,
    .letters = Gen2Text::FONT_BATTLE_EXTRA,
    .creature_picture = {6, 5},
    .frame_can_be_chosen = true,
};

std::unique_ptr<HallOfFamePage> HallOfFamePage::from_data(const GameData& data, int frame_style) {
    auto font = Gen2Font::from_data(&data);
    const Looks& looks =
        data.generation() == RomRegistry::GEN1 ? FIRST_GENERATION : SECOND_GENERATION;
    // The constructor is private, so make_unique cannot be used. Where the frame is fixed, the
    // caller's style is dropped in favour of 0.
    return font ? std::unique_ptr<HallOfFamePage>(new HallOfFamePage(
                      std::move(font), looks, looks.frame_can_be_chosen ? frame_style : 0))
                : nullptr;
}

// The picture's seven rows from row 5 end on row 11, right above LOWER_BOX. Kinds other than
// PLAYER get the creature's corner.
Point HallOfFamePage::picture_corner(FamePage::Kind kind) const {
    constexpr Point PLAYER{12, 5};
    return pixels_of_cell(kind == FamePage::Kind::PLAYER ? PLAYER : looks_.creature_picture);
}

PixelBuffer HallOfFamePage::draw(const FamePage& page) const {
    // The saving notice uses the main font in both generations; the other pages follow their
    // table.
    Writer write(*font_, frame_style_,
                 page.kind == FamePage::Kind::SAVING ? Gen2Text::FONT_MAIN : looks_.letters);
    switch (page.kind) {
        case FamePage::Kind::BLANK:
            break;
        case FamePage::Kind::SAVING:
            write.text({1, 14}, "SAVING RECORD…");
            write.text({1, 16}, "DON'T TURN OFF!");
            break;
        case FamePage::Kind::MON:
            looks_.creature(write, page);
            break;
        case FamePage::Kind::PLAYER:
            looks_.player(write, page);
            break;
    }
    return std::move(write).done();
}

} // namespace tavrel
