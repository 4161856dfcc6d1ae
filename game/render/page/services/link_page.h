#pragma once

#include <array>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "game/core/picture.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;
class Gen2TextBox;
struct BattleWipe;
struct Gen2SaveMon;
struct LinkRecord;

/// The screens of the cable club, in the looks of both generations: trading, waiting, who fights
/// whom, and the record of such battles. Pages are black on white.
class Gen2LinkPage {
public:
    /// Null where the cartridge lacks the pieces.
    static std::unique_ptr<Gen2LinkPage> from_data(const GameData& data, int frame_style);

    /// The third edition moves its cursor by other rules.
    bool has_screen_tilemap() const { return screen_.size() > 0; }

    struct Party {
        std::string name;
        std::vector<std::string> species; ///< as they are listed
    };

    /// The hollow form of an arrow says that the choice has been sent.
    enum class Arrow { NONE, SOLID, HOLLOW };

    struct Trade {
        bool blank = false; ///< nothing but the message
        Party player, partner;
        bool in_partners_list = false;
        int index = -1;             ///< the chosen row
        Arrow cancel = Arrow::NONE; ///< the cursor stands on CANCEL
        bool held = false;          ///< first generation: the row's cursor is hollow
        int partner_choice = -1;    ///< the row that the partner offers
        int footer = -1;            ///< 0 STATS, 1 TRADE
        int confirm = -1;           ///< 0 TRADE, 1 CANCEL
        std::vector<std::string> message;
        int message_spacing = 2;          ///< rows from line to line
        const Gen2TextBox* box = nullptr; ///< printed instead of the message
        bool waiting = false;
    };
    PixelBuffer trade(const Trade& trade) const;

    /// The second generation shows no box at first.
    PixelBuffer please_wait(bool box = true) const;

    enum Ball { BALL, BALL_STATUSED, BALL_FAINTED, BALL_EMPTY };
    static Ball ball_of(const Gen2SaveMon& mon);
    struct Fighter {
        std::string name;
        std::vector<Ball> balls; ///< one for each place of the party
    };
    PixelBuffer versus(const Fighter& player, const Fighter& enemy,
                       std::string_view result = {}) const;

    /// The first generation's way into such a battle, over an empty page.
    static PixelBuffer transition(const BattleWipe& wipe);

    /// Without a saved game the record counts as empty.
    PixelBuffer record(const LinkRecord& record, std::string_view player, bool saved = true) const;

    // What the second generation says; the first has texts of its own in the cartridge.
    static constexpr std::string_view TRADE_COMPLETED = "Trade completed!",
                                      TRADE_CANCELED = "Too bad! The trade\nwas canceled!";
    static constexpr std::string_view YOU_WIN = "YOU WIN", YOU_LOSE = "YOU LOSE", DRAW = "  DRAW";

    /// "trade_completed", "trade_canceled", "win", "lose" or "draw" in the cartridge's words.
    const std::string& cartridge_text(std::string_view name) const;

private:
    class Canvas;
    struct Looks; ///< of a generation
    static const Looks FIRST_GENERATION, SECOND_GENERATION;

    Gen2LinkPage(const GameData& data, std::shared_ptr<const Gen2Font> font, int frame_style);

    void background(Canvas& page, const Trade& trade) const;
    void gen1_background(Canvas& page, const Trade& trade) const;
    void versus_box(Canvas& page) const;
    void gen1_versus_box(Canvas& page) const;
    std::string_view words(std::string_view name, std::string_view own) const;
    void message(Canvas& page, const Trade& trade) const;

    const GameData& data_;
    std::shared_ptr<const Gen2Font> font_;
    int frame_style_;
    const Looks& looks_;
    TileStrip border_, balls_;
    Bytes screen_, cable_top_, cable_bottom_;
    std::array<int, 8> box_pieces_;
};

} // namespace tavrel
