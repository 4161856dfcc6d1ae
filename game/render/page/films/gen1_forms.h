#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <utility>

#include "game/core/picture.h"
#include "game/render/page/cells/cell_map.h"

namespace tavrel {

class GameData;
struct Gen1Lcd;

/// What the first generation has for the printer: the diploma, a member of the party, and the best
/// ride of the surfing game.
class Gen1Forms {
public:
    /// What the printer has to say, over any of them.
    struct Status {
        std::string text, cancel;
    };

    struct Portrait {
        int species = 0;
        std::string species_name, nickname;
        int level = 0, max_hp = 0;
        std::array<int, 4> stats{}; ///< attack, defence, speed, special
        std::array<int, 4> moves{};
        std::string ot_name;
        int ot_id = 0;
    };

    /// Null for a cartridge without a diploma. The game data must outlive it.
    static std::unique_ptr<Gen1Forms> from_data(const GameData& data);

    Picture diploma(std::string_view player, const Status& status = {}) const;
    Picture portrait(const Portrait& mon, const Status& status = {}) const;

    /// The score as the cartridge keeps it: four digits of four bits each.
    Picture high_score(std::string_view player, int digits, const Status& status = {}) const;

private:
    Gen1Forms(const GameData& data, Palette colors) : data_(data), colors_(std::move(colors)) {}

    void load(Gen1Lcd& lcd, const char* sheet, int code) const;
    void add_player(Gen1Lcd& lcd) const;
    Picture print(Gen1Lcd& lcd, CellMap cells, const Status& status, const Palette& colors) const;

    const GameData& data_;
    const Palette colors_;
};

} // namespace tavrel
