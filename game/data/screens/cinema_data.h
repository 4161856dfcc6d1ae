#pragma once

#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/data/game_topic.h"

namespace tavrel {

/// Openings, the trade animation and the credits. A screen asks has_...() first: an edition without
/// the feature skips it.
class CinemaData : GameTopic {
public:
    explicit CinemaData(const GameData& data) : GameTopic(data) {}

    // Openings: the first generation's record, and the second's two kinds of film.

    const Record& opening() const;

    bool has_intro_movie() const;
    ByteView intro_map(std::string_view name) const;
    Palette intro_palette(std::string_view name) const;

    bool has_bc_intro() const;
    ByteView bc_intro_map(std::string_view name) const;
    Palette bc_intro_palette(std::string_view name) const;

    // The trade animation.

    bool has_trade_anim() const;
    ByteView trade_anim_tilemap(std::string_view name) const;
    Palette trade_anim_palette(std::string_view name) const;
    Size gen1_trade_tilemap_shape(std::string_view name) const; ///< columns and rows
    std::vector<Bytes> gen1_trade_info_lines() const;
    int gen1_trade_buffer(std::string_view name) const; ///< its address in memory

    // The credits.

    Bytes credits_script() const;
    Bytes credits_string(int index) const;
    int credits_index(std::string_view name) const; ///< "staff" or "copyright"; -1 for none
    int credits_string_column(int index) const;     ///< first generation; -1 for none
    std::vector<int> credits_mons() const;
    std::vector<Bytes> credits_copyright_rows() const;

    /// A slot beyond the backdrop's palettes reads its last one.
    Palette credits_palette(int backdrop, int slot = 0) const;
    int credits_frame_block(int backdrop, int frame) const; ///< -1 for none
};

} // namespace tavrel
