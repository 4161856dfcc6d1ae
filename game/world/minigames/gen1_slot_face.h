#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/render/gen1/gen1_lcd.h"

namespace tavrel {

class GameData;

/// What is seen of the first generation's slot machine. It is drawn as the cartridge does it, with
/// the picture hardware: the wheels are sprites behind the machine's front, and everything else
/// stands in the cells of the background.
class Gen1SlotFace {
public:
    static constexpr int WHEEL_ROWS = 6; ///< of tiles, from the bottom up

    explicit Gen1SlotFace(const GameData& data); ///< still white

    void white_out();
    void appear();

    void write_counters(int coins, int payout);
    void light_balls(int bet, bool lit); ///< those of each bet up to this one
    void place_wheel(int wheel, ByteView rows);

    void print(std::string_view text);
    void show_arrow(bool shown);
    void open_bets(int row);
    void close_bets(); ///< print() covers all of it but its upper edge
    void open_question(int row);
    void show_won(int symbol); ///< beside the text

    void flash();
    void flash_wheels();
    void calm_wheels();

    Gen1Lcd lcd;

private:
    static constexpr Point BETS_AT = {14, 11};
    static constexpr int BETS_WIDTH = 6;

    void write(Point cell, std::string_view text);
    void set(Point cell, int code);
    void frame(Point cell, Size inside);
    Bytes below_bets_; ///< the machine's cells behind the menu's upper edge

    void menu(Point box, Size inside, Point text, const std::vector<std::string>& options, int row);
};

} // namespace tavrel
