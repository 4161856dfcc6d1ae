#pragma once

#include <array>
#include <cstdint>

#include "game/core/bytes.h"

namespace tavrel {

/// Every colour that the field shows, as words of fifteen bits: 16 palettes of 16 colours for the
/// backgrounds, then as many for sprites.
///
/// Each colour is kept twice, as it was loaded and as it is shown. One store serves a whole field
/// and moves on through warps. Its owner calls update_fade() once a frame and transfer() when the
/// frame has been shown; without the two no fade ever ends.
class Gen3Palette {
public:
    static constexpr int COLORS = 512, PALETTE_COLORS = 16, PALETTES = 16;
    static constexpr int OBJ_OFFSET = 256; ///< the first colour of sprites
    static constexpr int NO_SLOT = 255, NO_TAG = 65535;
    static constexpr std::uint32_t ALL = 0xFFFFFFFF; ///< selects every palette for a fade

    using Colors = std::array<std::uint16_t, COLORS>;

    // Open to whoever shares the store: the weather writes what is shown by itself.
    Colors unfaded{}, faded{};

    /// Copies colours into both; what does not fit is left out.
    void load(ByteView colors, int first);

    // Both for colours that there are.

    void copy_unfaded(int first, int count);

    /// Shows them as they were loaded, but mixed with another: from 0, unchanged, to 16.
    void blend(int first, int count, int coefficient, int color);
    static std::uint16_t blend_color(int source, int coefficient, int color);

    // Sprite palettes by tag. The first `reserved_sprite_count` are never handed out.

    int reserved_sprite_count = 12;

    /// The lowest free slot, which the tag then holds, or NO_SLOT. Ask sprite_index() first.
    int alloc_sprite(int tag);
    int sprite_index(int tag) const; ///< NO_SLOT if no slot holds the tag
    void free_sprite(int slot);      ///< its colours stay
    void clear_tags() { sprite_tags_.fill(NO_TAG); }

    // The fade: shown colours move towards one colour, the backgrounds in one frame, the sprites in
    // the next.

    enum class Status { DONE, ACTIVE, DELAY, LOADING = 255 };

    /// Fades the selected palettes, backgrounds in the lower half of the mask, from one level to
    /// another. A negative delay makes the steps larger. False, with nothing changed, while
    /// another fade runs.
    bool begin_fade(std::uint32_t selected, int delay, int start, int target, int color);

    /// LOADING, with nothing done, until the colours of the last frame have been shown.
    Status update_fade();
    void transfer() { fade_.transfer_pending = false; }

    /// Ends any fade; what is shown stays.
    void reset_fade() { fade_ = {}; }

    bool fade_active() const { return fade_.active; }
    int fade_y() const { return fade_.y; } ///< the level, also after the fade
    int fade_color() const { return fade_.color; }

private:
    struct Fade {
        std::uint32_t selected = 0;
        int y = 0, target = 0, color = 0;
        int delay = 0, delay_counter = 0, delta = 2;
        int finishing_counter = 0;
        bool active = false, decreasing = false, sprites_next = false, finishing = false;
        bool transfer_pending = false; ///< colours have changed that nobody has seen yet
    };

    Status step_fade();
    void blend_selected(std::uint32_t palettes, int first);

    std::array<int, PALETTES> sprite_tags_ = [] {
        std::array<int, PALETTES> tags;
        tags.fill(NO_TAG);
        return tags;
    }();
    Fade fade_;
};

} // namespace tavrel
