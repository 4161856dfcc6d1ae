#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/render/battle/battle_hud.h"
#include "game/render/picture/kept_picture.h"
#include "game/render/picture/pic_image.h"

namespace tavrel {

/// One member of a party as its list shows it.
struct PartyRow {
    std::string name;
    int species = 0;
    int level = 0, hp = 0, max_hp = 0;
    std::string status; ///< "PSN"; "FNT" for one who has fainted
    bool egg = false;
    int item = 0;
    bool mail = false;   ///< the item is a letter
    std::string quality; ///< "ABLE" and the like, in place of HP where asked for
    bool hidden = false; ///< its icon is not drawn
    bool operator==(const PartyRow&) const = default;
};

/// The cartridges' list of the party: names, levels, HP, and icons that move the faster the better
/// their creature feels. It fills the whole screen.
class Gen2PartyPage {
public:
    /// Null if the cartridge lacks the font or the battle's tiles.
    static std::shared_ptr<Gen2PartyPage> from_data(const GameData& data, int frame_style);

    /// Begins with these members; call it again when they change.
    void reset(const std::vector<PartyRow>& rows, int cursor = -1);

    /// Shows these members from now on, and lets the icons go on moving.
    void update(const std::vector<PartyRow>& rows);

    /// What is written of a member changes. Its icon goes on as before.
    void set_row(int member, const PartyRow& row);

    /// One frame of the icons; false if they look as before. The held one makes room for its mark.
    bool advance(int cursor, int held = -1);

    struct Look {
        int cursor = -1; ///< the row after the last is CANCEL
        int held = -1;   ///< marked while another is chosen
        std::string prompt{};
        bool cancel = true; ///< the row is there; the first generation shows no word
        bool quality = false;
        bool speech = false; ///< the prompt stands where people speak
        int running = -1;    ///< whose bar runs
        int running_hp = 0;  ///< what it shows
        bool operator==(const Look&) const = default;
    };

    /// The same picture as before while nothing has changed.
    SharedPicture render(const Look& look) const;

    /// A creature's icon by itself, 16 x 16. Nothing if the cartridge has none.
    static std::optional<Picture> icon(const GameData& data, int species, bool egg);

private:
    struct Habits; ///< of a generation
    static const Habits FIRST_GENERATION, SECOND_GENERATION;
    static const Habits& habits_of(const GameData& data);

    struct Icon {
        SharedBytes tiles;
        int icon = 0, speed = 0;
        int frame = 0, duration = 0, bob = 0;
        int x = 0, y = 0; ///< moved by
    };
    using IconLook = std::array<int, 3>; ///< frame and place

    Gen2PartyPage(const GameData& data, std::shared_ptr<const Gen2BattleHud> hud, int frame_style)
        : data_(data), habits_(habits_of(data)), hud_(std::move(hud)), frame_style_(frame_style) {}

    void move_all_icons(int cursor, int held);
    void move_chosen_icon(int cursor, int held);
    std::vector<IconLook> icon_looks() const;
    Picture compose(const Look& look) const;
    void draw_row(PixelBuffer& page, int index, const Look& look) const;
    void draw_prompt(PixelBuffer& page, const Look& look) const;
    void color_bars(Picture& picture, const Look& look) const;
    void draw_icons(Picture& picture) const;
    int hp_of(int index, const Look& look) const;

    /// What is seen of an icon.
    struct IconFrame {
        ByteView tiles;
        int icon = 0, frame = 0;
        int held = -1; ///< the tile of what lies over its lower left quarter
    };
    static std::optional<Gen2PicImage::ColorTable> icon_colors(const GameData& data);
    static void draw_icon(Picture& picture, const GameData& data, const IconFrame& icon,
                          Point corner, const Gen2PicImage::ColorTable& colors);

    const GameData& data_;
    const Habits& habits_;
    std::shared_ptr<const Gen2BattleHud> hud_;
    int frame_style_;
    std::vector<PartyRow> rows_;
    std::vector<Icon> icons_;
    int counter_ = 0, last_cursor_ = -1; ///< where only the chosen icon moves
    mutable KeptPicture<std::pair<Look, std::vector<IconLook>>> picture_;
};

} // namespace tavrel
