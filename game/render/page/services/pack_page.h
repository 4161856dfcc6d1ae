#pragma once

#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <tuple>

#include "game/core/picture.h"
#include "game/data/records/menu_box.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/picture/kept_picture.h"
#include "game/render/text/font.h"

namespace tavrel {

class GameData;
class Gen2TextBox;

/// A row of a pocket.
struct PackRow {
    enum class Kind { ITEM, MACHINE, CANCEL };
    Kind kind = Kind::ITEM;
    std::string name;            ///< of the item, or of the move that a machine teaches
    std::optional<int> quantity; ///< shown only if there is one
    int machine = 0;             ///< counted from 1, TMs and HMs each
    bool hm = false;
};

/// The second generation's pack: the pocket with its picture and name, the items, and a text below.
///
///     CellMap map = page.pocket_map(rows, cursor, description, data.texts().pack_pocket_name(p));
///     page.draw_menu(map, box, {"USE", "QUIT"}, 0);
///     const SharedPicture picture = page.picture(map, p, female);
class Gen2PackPage {
public:
    static constexpr int LIST_HEIGHT = 5;
    static constexpr std::string_view WHERE_TO = "Where should this\nbe moved to?";

    /// Null without the font or the pack's own tiles.
    static std::unique_ptr<Gen2PackPage> from_data(const GameData& data, int frame_style);

    /// `rows` begins with the first that is visible; a cursor of -1 is not drawn. The name comes in
    /// the cartridge's codes.
    CellMap pocket_map(std::span<const PackRow> rows, int cursor, std::string_view description,
                       ByteView pocket_name = {}) const;
    CellMap pocket_map(std::span<const PackRow> rows, int cursor, const Gen2TextBox& speaker,
                       ByteView pocket_name = {}) const;

    // Laid over a map.

    /// Marks the row that is being moved, unless the cursor stands on it.
    void mark_row(CellMap& map, int row) const;

    void draw_menu(CellMap& map, const Gen2MenuBox& box, std::span<const std::string> options,
                   int cursor) const;
    void draw_quantity(CellMap& map, const Gen2MenuBox& box, int quantity,
                       std::optional<int> subtotal = {}) const;
    void draw_money(CellMap& map, Rect frame, int money) const;

    /// Pockets count from 0; those that mods add look like the last.
    /// The same picture as before while nothing has changed.
    SharedPicture picture(const CellMap& map, int pocket, bool female = false) const;
    PixelBuffer compose(const CellMap& map, int pocket, bool female = false) const;

private:
    Gen2PackPage(const GameData& data, std::shared_ptr<const Gen2Font> font, int frame_style);

    CellMap pocket(std::span<const PackRow> rows, int cursor, ByteView pocket_name) const;
    Picture coloured(const PixelBuffer& page, bool female) const;

    const GameData& data_;
    std::shared_ptr<const Gen2Font> font_;
    int frame_style_;
    TileStrip menu_, pockets_, pockets_female_;
    mutable KeptPicture<std::tuple<CellMap, int, bool>> picture_;
};

} // namespace tavrel
