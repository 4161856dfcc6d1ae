/*
 * Moves and draws a small pool of objects into an array of Game Boy sprites. The constructor reads
 * kinds, framesets and figures from a record; spawn() fills a free place from a kind. Each run()
 * then lets the owner's behaviour change an object, steps its frameset and writes the sprites of
 * its figure one after another, so the order of places is also the order of sprites. Slots left
 * over are cleared.
 */
#include "game/world/cutscenes/gen1/animated_objects.h"

#include <algorithm>

#include "game/data/reading.h"
#include "game/gen1/layout/cutscenes.h"

namespace tavrel {

namespace {

// The top two bits of the byte are flips, one place above the sprite attributes' own: 0x80 shifted
// by 1 is 0x40, the vertical flip, and 0x40 becomes 0x20, the horizontal one.
constexpr int DURATION = Gen1Layout::ANIM_FRAME_DURATION_MASK, FLIPS = 192,
              FLIP_SHIFT = 1; ///< of a frame's second byte

std::uint8_t flipped(std::uint8_t offset, bool flip) {
    // Mirrors a tile's near edge about the object's origin. With tiles of 8 pixels, offset 0
    // becomes 248, which is -8 as a wrapping byte, and 248 becomes 0.
    return flip ? byte(-(offset + TILE)) : offset;
}

} // namespace

Gen1AnimatedObjects::Gen1AnimatedObjects(const Record& tables, Sprites& sprites)
    : sprites_(sprites) {
    for (const Value& row : list_of(tables, "spawn_states")) {
        const std::vector<int> kind = numbers_of(row);
        // A row that is too short still takes its place, since kinds are found by their index. The
        // same holds for the frames below, where the default acts as END.
        kinds_.push_back(kind.size() < 2 ? Kind() : Kind{kind[0], kind[1]});
    }
    for (const Value& set : list_of(tables, "frames")) {
        std::vector<Frame>& frames = framesets_.emplace_back();
        for (const Value& row : as_list(set)) {
            const std::vector<int> frame = numbers_of(row);
            frames.push_back(frame.size() < 2 ? Frame() : Frame{frame[0], frame[1]});
        }
    }
    for (const Value& set : list_of(tables, "oam_sets")) {
        Figure& figure = figures_.emplace_back();
        figure.tile = small_int_of(as_record(set), "tile");
        for (const Bytes& row : byte_lists_of(list_of(as_record(set), "sprites"))) {
            if (row.size() >= 4) {
                figure.sprites.push_back({row[0], row[1], row[2], row[3]});
            }
        }
    }
}

Bytes Gen1AnimatedObjects::sine_of(const Record& tables) {
    Bytes bytes;
    for (const int word : numbers_of(tables, "sine_words")) {
        // Low byte first: the word 0x0102 gives 02, 01.
        bytes.push_back(byte(word));
        bytes.push_back(byte(word >> 8));
    }
    return bytes;
}

void Gen1AnimatedObjects::Object::show(int new_frameset) {
    frameset = byte(new_frameset);
    timer = longer = 0;
    // advance() counts up before it reads, so 255 wraps to frame 0.
    frame = 0xFF;
}

int Gen1AnimatedObjects::spawn(int kind, Point at) {
    const auto free = std::ranges::find(objects_, 0, &Object::live);
    if (kind < 0 || kind >= std::ssize(kinds_) || free == objects_.end()) {
        return NONE;
    }
    const Kind& row = kinds_[static_cast<std::size_t>(kind)];
    *free = {.live = byte(++spawned_),
             .frameset = byte(row.frameset),
             .behaviour = byte(row.behaviour),
             .x = byte(at.x),
             .y = byte(at.y)};
    return static_cast<int>(free - objects_.begin());
}

void Gen1AnimatedObjects::remove(int place) {
    if (place >= 0 && place < OBJECTS) {
        object(place).live = 0;
    }
}

void Gen1AnimatedObjects::remove_all() {
    for (Object& object : objects_) {
        // Only the mark is cleared; unlike clear(), this leaves the other fields and the count of
        // spawns as they are.
        object.live = 0;
    }
}

void Gen1AnimatedObjects::clear() {
    objects_.fill({});
    spawned_ = 0;
}

void Gen1AnimatedObjects::run(int first) {
    // `first` must lie between 0 and the number of sprites, or the fill at the end starts outside
    // the array.
    next_sprite_ = static_cast<std::size_t>(first);
    for (Object& object : objects_) {
        if (object.live == 0) {
            continue;
        }
        if (behaviour) {
            behaviour(object);
        }
        if (!draw(object)) {
            // The sprites are used up, so there is nothing left to clear. Objects in later places
            // neither move nor draw in this run.
            return;
        }
    }
    std::fill(sprites_.begin() + static_cast<std::ptrdiff_t>(next_sprite_), sprites_.end(),
              Gen1Lcd::Sprite{});
}

/// The frame that the object shows now.
Gen1AnimatedObjects::Frame Gen1AnimatedObjects::advance(Object& object) const {
    constexpr int TRIES = 8; // a frameset may be nothing but restarts
    static const std::vector<Frame> empty;
    const std::vector<Frame>& frames =
        object.frameset < framesets_.size() ? framesets_[object.frameset] : empty;
    const auto current = [&] {
        return object.frame < frames.size() ? frames[object.frame] : Frame();
    };
    // A frame with duration 3 shows for four runs: the one that fetches it and three that count
    // down.
    if (object.timer > 0) {
        --object.timer;
        return current();
    }
    for (int i = 0; i < TRIES; ++i) {
        ++object.frame;
        const Frame frame = current();
        if (frame.figure == RESTART) {
            object.frame = 0xFF;
        } else if (frame.figure == END) {
            // With END at index 3 this gives 1, and the next turn of the loop counts up to 2, the
            // last figure, whose duration then starts anew.
            object.frame = byte(object.frame - 2); // the one before it stays
        } else {
            object.timer = byte((frame.duration & DURATION) + object.longer);
            return frame;
        }
    }
    // No figure found within the tries, as in an empty frameset: the default END makes draw() show
    // nothing.
    return {};
}

bool Gen1AnimatedObjects::draw(Object& object) {
    constexpr int KEPT = Gen1Lcd::OAM_XFLIP | Gen1Lcd::OAM_YFLIP | Gen1Lcd::OAM_PRIO;
    const Frame frame = advance(object);
    if (frame.figure == DELETE) {
        object.live = 0;
    }
    // Commands are negative, so a pause or a deleted object takes no sprite, and neither does an
    // unknown figure.
    if (frame.figure < 0 || frame.figure >= std::ssize(figures_)) {
        return true;
    }
    const Figure& figure = figures_[static_cast<std::size_t>(frame.figure)];
    const int flips = (frame.duration & FLIPS) >> FLIP_SHIFT;
    for (const auto& [y, x, tile, attributes] : figure.sprites) {
        if (next_sprite_ >= sprites_.size()) {
            return false;
        }
        Gen1Lcd::Sprite& sprite = sprites_[next_sprite_++];
        sprite.y = byte(object.y + object.y_offset + flipped(y, (flips & Gen1Lcd::OAM_YFLIP) != 0));
        sprite.x = byte(object.x + object.x_offset + flipped(x, (flips & Gen1Lcd::OAM_XFLIP) != 0));
        sprite.tile = byte(object.first_tile + figure.tile + tile);
        if (writes_attributes) {
            const int second = attributes & Gen1Lcd::OAM_PAL1;
            // Flips are combined by XOR: a sprite already mirrored within its figure comes out
            // straight when the whole figure is mirrored.
            sprite.attributes = byte(((attributes ^ flips) & KEPT) | second |
                                     (second != 0 ? Gen1Lcd::OAM_HIGH_PALS : 0));
        }
    }
    return true;
}

} // namespace tavrel
