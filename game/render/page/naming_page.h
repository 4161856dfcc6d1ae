#pragma once

#include <memory>
#include <span>
#include <string_view>
#include <vector>

#include "game/core/picture.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;

/// The naming keyboard as it stands at the moment. Letters are codes of the cartridge.
struct NamingView {
    enum class Kind { PLAYER, CREATURE, BOX, MAIL };
    Kind kind = Kind::PLAYER;

    Bytes entry;        ///< what is typed; in the second generation with its marks up to the end
    int max_length = 0; ///< places

    std::vector<Bytes> keys; ///< rows of the keyboard in its present case
    int row = 0, column = 0; ///< of the cursor

    /// The cursor lies on a word of the last row instead of a letter.
    enum class Command { NONE, CASE, DELETE, END };
    Command command = Command::NONE;

    std::string_view prompt;
    int gender_code = 0; ///< second generation: the sign beside the prompt, or 0

    TileStrip icon;         ///< four tiles of who is named; a creature's menu icon
    int gen1_icon_kind = 0; ///< how the first generation lays such an icon
};

/// Draws the naming keyboard. Each generation has a class of its own.
class Gen2NamingPage {
public:
    /// Null if a tile is missing that the keyboard cannot do without.
    static std::unique_ptr<Gen2NamingPage> from_data(const GameData& data);
    virtual ~Gen2NamingPage() = default;

    virtual PixelBuffer draw(const NamingView& view) const = 0;
};

} // namespace tavrel
