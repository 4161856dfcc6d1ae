/*
 * Keeps the colours twice, as loaded and as shown, hands out sprite palettes by tag, and runs
 * fades. Each step of a fade computes the shown colours from the loaded ones, so that rounding
 * does not add up. begin_fade() sets a fade up and calls update_fade() once; further calls drive
 * it, with the backgrounds and the sprites blended in turns, and get nowhere while a transfer is
 * pending.
 */
#include "game/gen3/field/video/palette.h"

#include <algorithm>

namespace tavrel {

namespace {

constexpr int CHANNEL_SHIFTS[] = {0, 5, 10};
constexpr int CHANNEL = 31, FULL_BLEND_SHIFT = 4;
constexpr int COLOR = 0x7FFF, DELTA = 15, LEVEL = 31, DELAY = 63;

/// Frames in which a fade still counts as running after its last step.
constexpr int FINISHING_FRAMES = 4;

} // namespace

void Gen3Palette::load(ByteView colors, int first) {
    if (first < 0 || first >= COLORS) {
        return;
    }
    const std::size_t room = static_cast<std::size_t>(COLORS - first) * 2;
    const ByteView run = colors.first(std::min(colors.size(), room));
    for (Colors* const kept : {&unfaded, &faded}) {
        for (std::size_t i = 0; i < run.size(); ++i) {
            std::uint16_t& color = (*kept)[static_cast<std::size_t>(first) + i / 2];
            // The low byte comes first: 0x1F, 0x00 give 0x001F. An odd last byte changes only the
            // low half of its colour.
            color = static_cast<std::uint16_t>(i % 2 == 0 ? (color & 0xFF00) | run[i]
                                                          : (color & 0x00FF) | run[i] << 8);
        }
    }
}

void Gen3Palette::copy_unfaded(int first, int count) {
    std::copy_n(unfaded.begin() + first, count, faded.begin() + first);
}

void Gen3Palette::blend(int first, int count, int coefficient, int color) {
    std::transform(unfaded.begin() + first, unfaded.begin() + first + count, faded.begin() + first,
                   [=](std::uint16_t loaded) { return blend_color(loaded, coefficient, color); });
}

std::uint16_t Gen3Palette::blend_color(int source, int coefficient, int color) {
    int blended = 0;
    for (const int shift : CHANNEL_SHIFTS) {
        const int from = source >> shift & CHANNEL, to = color >> shift & CHANNEL;
        // A coefficient of 16 reaches the target exactly. The shift rounds down, so half way from
        // 31 to 0 is 31 + (-248 >> 4) = 15.
        blended |= (from + ((to - from) * coefficient >> FULL_BLEND_SHIFT)) << shift;
    }
    return static_cast<std::uint16_t>(blended);
}

// Takes the first free slot without looking whether the tag already has one; ask sprite_index()
// before to avoid a second. NO_SLOT means that none is free.
int Gen3Palette::alloc_sprite(int tag) {
    const int slot = sprite_index(NO_TAG);
    if (slot != NO_SLOT) {
        sprite_tags_[static_cast<std::size_t>(slot)] = tag;
    }
    return slot;
}

// Starts behind the reserved slots, so they are neither found nor handed out.
int Gen3Palette::sprite_index(int tag) const {
    for (int slot = reserved_sprite_count; slot < PALETTES; ++slot) {
        if (sprite_tags_[static_cast<std::size_t>(slot)] == tag) {
            return slot;
        }
    }
    return NO_SLOT;
}

void Gen3Palette::free_sprite(int slot) {
    if (slot >= 0 && slot < PALETTES) {
        sprite_tags_[static_cast<std::size_t>(slot)] = NO_TAG;
    }
}

// Refused while another fade runs. A delay from 0 to 63 is the number of calls to wait between
// steps of 2; a negative one sets the size of the step instead, -1 giving 3.
bool Gen3Palette::begin_fade(std::uint32_t selected, int delay, int start, int target, int color) {
    if (fade_.active) {
        return false;
    }
    fade_.active = true;
    fade_.selected = selected;
    // A step of 0 would never reach the target.
    fade_.delta = delay < 0 ? std::max((2 - delay) & DELTA, 1) : 2;
    // The counter starts full, so that the first step need not wait.
    fade_.delay = fade_.delay_counter = std::max(delay, 0) & DELAY;
    fade_.y = start & LEVEL;
    fade_.target = target & LEVEL;
    fade_.color = color & COLOR;
    fade_.decreasing = start >= target;
    update_fade();
    transfer();
    return true;
}

Gen3Palette::Status Gen3Palette::update_fade() {
    if (fade_.transfer_pending) {
        return Status::LOADING;
    }
    const Status status = step_fade();
    // The last step clears the selection, so the finishing frames are not held up by a transfer.
    fade_.transfer_pending = fade_.selected != 0;
    return status;
}

Gen3Palette::Status Gen3Palette::step_fade() {
    if (!fade_.active) {
        return Status::DONE;
    }
    if (fade_.finishing) {
        if (fade_.finishing_counter == FINISHING_FRAMES) {
            fade_.active = fade_.finishing = false;
            fade_.finishing_counter = 0;
            return Status::DONE;
        }
        ++fade_.finishing_counter;
        return Status::ACTIVE;
    }
    if (!fade_.sprites_next) {
        if (fade_.delay_counter < fade_.delay) {
            ++fade_.delay_counter;
            return Status::DELAY;
        }
        fade_.delay_counter = 0;
        blend_selected(fade_.selected & 0xFFFF, 0);
        fade_.sprites_next = true;
        return Status::ACTIVE;
    }
    blend_selected(fade_.selected >> PALETTES, OBJ_OFFSET);
    fade_.sprites_next = false;
    // Compared after both halves are blended, so that the target level is shown too. The limits
    // below make sure it is hit: with a target of 16, 15 + 2 becomes 16.
    if (fade_.y == fade_.target) {
        fade_.selected = 0;
        fade_.finishing = true;
    } else if (fade_.decreasing) {
        fade_.y = std::max(fade_.y - fade_.delta, fade_.target);
    } else {
        fade_.y = std::min(fade_.y + fade_.delta, fade_.target);
    }
    return Status::ACTIVE;
}

void Gen3Palette::blend_selected(std::uint32_t palettes, int first) {
    for (int palette = 0; palette < PALETTES; ++palette) {
        if (palettes >> palette & 1) {
            blend(first + palette * PALETTE_COLORS, PALETTE_COLORS, fade_.y, fade_.color);
        }
    }
}

} // namespace tavrel
