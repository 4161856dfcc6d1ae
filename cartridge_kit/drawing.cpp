/*
 * Turns strings into pixels: draw makes a new picture, draw_row writes one row into a given
 * picture, and draw_letters stamps capitals from a built-in table. mirrored and upside_down return
 * turned copies of the same size. In draw and draw_row a character's place in SHADES is its shade,
 * but their alphabets differ: '.' is 1 in draw and 0 in draw_row.
 */
#include "cartridge_kit/drawing.h"

namespace tavrel {

PixelBuffer draw(std::initializer_list<std::string_view> rows) {
    constexpr std::string_view SHADES = " .o#";
    // The longest row sets the width; shorter ones leave the pixels on their right untouched.
    std::size_t width = 0;
    for (const std::string_view row : rows) {
        width = std::max(width, row.size());
    }
    PixelBuffer picture(static_cast<int>(width), static_cast<int>(rows.size()));
    for (int y = 0; const std::string_view row : rows) {
        for (int x = 0; const char pixel : row) {
            const std::size_t shade = SHADES.find(pixel);
            // For an unknown character find gives npos, which is beyond the size, so the pixel
            // becomes 0.
            picture.set(x++, y, shade < SHADES.size() ? static_cast<std::uint8_t>(shade) : 0);
        }
        ++y;
    }
    return picture;
}

bool draw_row(PixelBuffer& picture, int x, int y, std::string_view pixels) {
    constexpr std::string_view SHADES = ".-+#";
    // Checking the whole row first means that find below always succeeds and gives 0 to 3. An
    // empty row passes and draws nothing.
    if (pixels.find_first_not_of(SHADES) != pixels.npos) {
        return false;
    }
    for (const char pixel : pixels) {
        picture.set(x++, y, static_cast<std::uint8_t>(SHADES.find(pixel)));
    }
    return true;
}

PixelBuffer mirrored(const PixelBuffer& picture) {
    PixelBuffer turned(picture.width, picture.height);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            // In a picture 8 pixels wide, column 0 takes column 7.
            turned.set(x, y, picture.at(picture.width - 1 - x, y));
        }
    }
    return turned;
}

PixelBuffer upside_down(const PixelBuffer& picture) {
    PixelBuffer turned(picture.width, picture.height);
    for (int y = 0; y < picture.height; ++y) {
        turned.blit(picture, {0, picture.height - 1 - y, picture.width, 1}, 0, y);
    }
    return turned;
}

void draw_letters(PixelBuffer& picture, int x, int y, std::string_view text, int shade, int scale) {
    constexpr int WIDTH = 3, HEIGHT = 5;
    // Each letter is five rows of three pixels, read from the top: the first is .#. #.# ### #.#
    // #.# for A.
    constexpr std::string_view LETTERS[] = {
        ".#.#.#####.##.#", "##.#.###.#.###.", ".###..#..#...##", "##.#.##.##.###.",
        "####..##.#..###", "####..##.#..#..", ".###..#.##.#.##", "#.##.#####.##.#",
        "###.#..#..#.###", "..#..#..##.#.#.", "#.##.###.#.##.#", "#..#..#..#..###",
        "#.########.##.#", "##.#.##.##.##.#", ".#.#.##.##.#.#.", "##.#.###.#..#..",
        ".#.#.##.#.##..#", "##.#.###.#.##.#", ".###...#...###.", "###.#..#..#..#.",
        "#.##.##.##.####", "#.##.##.##.#.#.", "#.##.########.#", "#.##.#.#.#.##.#",
        "#.##.#.#..#..#.", "###..#.#.#..###",
    };
    for (const char c : text) {
        // The range test comes before the table is read, so other characters draw nothing. They
        // still take up the room of a letter.
        for (int i = 0; c >= 'A' && c <= 'Z' && i < WIDTH * HEIGHT; ++i) {
            const std::string_view letter = LETTERS[c - 'A'];
            if (letter[static_cast<std::size_t>(i)] == '#') {
                // Pixel 7 is column 1 of row 2, so at scale 2 it fills a 2 x 2 square at x + 2, y
                // + 4.
                picture.fill({x + i % WIDTH * scale, y + i / WIDTH * scale, scale, scale},
                             static_cast<std::uint8_t>(shade));
            }
        }
        x += (WIDTH + 1) * scale;
    }
}

} // namespace tavrel
