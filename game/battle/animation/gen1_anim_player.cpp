/*
 * Plays a first-generation battle animation one frame at a time, from table rows or from a ready
 * list of steps. advance_frame() calls go_on() until something takes time; go_on() works off
 * queued steps first, then the running subanimation, and reads the next table row last. A block is
 * finished when its delay is over, which may queue more steps, so control keeps returning to the
 * queue. The methods share the wait, the current row, the place for the next sprite and the queue,
 * and a step can change each of them. Sounds and other requests leave as cues.
 */
#include "game/battle/animation/gen1_anim_player.h"

#include <algorithm>

#include "game/core/handheld.h"
#include "game/gen1/layout/battle_animation.h"

namespace tavrel {

namespace {

using namespace Gen1Layout;

constexpr int GROWL = Gen1Layout::CRY_MOVES[0];
// MAX_STEPS bounds the work of one frame when steps take no time; the rest goes on in the next
// frame. Sprites beyond MAX_SPRITES are dropped by write_sprite().
constexpr int MAX_STEPS = 64, MAX_SPRITES = 40;
constexpr int TILES_A_FRAME = 8;
constexpr int STATUS_LINES = 56; ///< with the enemy's status

/// How a block's sprites lie when the other side acts.
int transform_of(int type, bool enemy_turn) {
    // This type works the other way round: it is flipped when the player acts and left as it is
    // when the enemy does. Other types take effect in the enemy's turn alone.
    if (type == SUBANIMTYPE_ENEMY) {
        return enemy_turn ? SUBANIMTYPE_NORMAL : SUBANIMTYPE_HFLIP;
    }
    return enemy_turn ? type : SUBANIMTYPE_NORMAL;
}

// A value that has both flips already, or any other bit set, gives 0, so other bits do not survive
// the turn.
int turned_both_ways(int attributes) {
    switch (attributes) {
        case 0:
            return AnimSprite::X_FLIP | AnimSprite::Y_FLIP;
        case AnimSprite::X_FLIP:
            return AnimSprite::Y_FLIP;
        case AnimSprite::Y_FLIP:
            return AnimSprite::X_FLIP;
        default:
            return 0;
    }
}

AnimSprite placed(ByteView sprite, TileCell base, int transform) {
    // A sprite's four bytes are y, x, tile and attributes, with y and x as offsets from the base.
    // The sums are made as int and cut to a byte at the end, so a step in between may leave the
    // byte range.
    int y = base.y + sprite[0], x = base.x + sprite[1], attributes = sprite[3];
    switch (transform) {
        case SUBANIMTYPE_HVFLIP:
            y = ANIM_FLIP_Y - y;
            x = ANIM_FLIP_X - x;
            attributes = turned_both_ways(attributes);
            break;
        case SUBANIMTYPE_HFLIP:
            y += ANIM_HFLIP_DROP;
            x = ANIM_FLIP_X - x;
            attributes ^= AnimSprite::X_FLIP;
            break;
        case SUBANIMTYPE_COORDFLIP:
            // Comes to ANIM_FLIP_Y - base.y + sprite[0]: the base is mirrored, while the offsets
            // within the block and the attributes stay.
            y += ANIM_FLIP_Y - 2 * base.y;
            x += ANIM_FLIP_X - 2 * base.x;
            break;
        // SUBANIMTYPE_REVERSE lands here too, as it changes the order of the rows and not the
        // place of the sprites.
        default:
            break;
    }
    return {static_cast<std::uint8_t>(y), static_cast<std::uint8_t>(x),
            static_cast<std::uint8_t>(sprite[2] + ANIM_BASE_TILE),
            static_cast<std::uint8_t>(attributes)};
}

} // namespace

Gen1BattleAnimPlayer::Gen1BattleAnimPlayer(const Gen1BattleAnimTables& tables, bool enemy_turn)
    : tables_(tables), sound_(MOVE_SOUND_NONE) {
    scene.enemy_turn = enemy_turn;
    scene.background.obp0 = ANIM_OBP0;
}

std::unique_ptr<Gen1BattleAnimPlayer> Gen1BattleAnimPlayer::create(
    const Gen1BattleAnimTables& tables, const Call& call) {
    const int address = tables.animation(call.index);
    // A negative address means that there is no such animation. The caller gets null and must be
    // ready for it.
    if (address < 0) {
        return nullptr;
    }
    std::unique_ptr<Gen1BattleAnimPlayer> player(new Gen1BattleAnimPlayer(tables, call.enemy_turn));
    // The index counts from 0, while the hooks compare with numbers that count from 1.
    player->scene.animation = call.index + 1;
    player->address_ = address;
    player->shakes_ = call.shakes;
    return player;
}

std::unique_ptr<Gen1BattleAnimPlayer> Gen1BattleAnimPlayer::create(
    const Gen1BattleAnimTables& tables, const Gen1AnimSteps& steps, bool enemy_turn) {
    if (steps.empty()) {
        return nullptr;
    }
    std::unique_ptr<Gen1BattleAnimPlayer> player(new Gen1BattleAnimPlayer(tables, enemy_turn));
    player->steps_.assign(steps.begin(), steps.end());
    // Ends the player when the steps run out; it must not go on to read_row(), because address_
    // was not set to any row here.
    player->steps_only_ = true;
    return player;
}

bool Gen1BattleAnimPlayer::advance_frame() {
    // Cues last for one frame, so the caller has to take them before the next call.
    cues_.clear();
    if (done_) {
        return false;
    }
    for (int step = 0; step < MAX_STEPS && !done_ && wait_ == 0; ++step) {
        go_on();
    }
    // The current frame is part of the wait: a wait of 3 set above leaves 2, and go_on() runs
    // again three frames after this one.
    wait_ = std::max(wait_ - 1, 0);
    // Still true in the frame that sets done_; the call after it returns false.
    return true;
}

void Gen1BattleAnimPlayer::go_on() {
    if (!steps_.empty()) {
        const Gen1AnimStep step = std::move(steps_.front());
        steps_.pop_front();
        apply(step);
    } else if (steps_only_) {
        done_ = true;
    } else if (shown_mode_ || !rows_.empty()) {
        play_subanimation();
    } else {
        read_row();
    }
}

void Gen1BattleAnimPlayer::read_row() {
    const int first = tables_.byte_at(address_);
    if (first == ANIM_END) {
        done_ = true;
        return;
    }
    // Kept rather than played at once, since a subanimation sounds with its first block, after the
    // wait for its tiles.
    sound_ = tables_.byte_at(address_ + 1);
    if (first >= ANIM_FIRST_SE_ID) {
        address_ += ANIM_SE_SIZE;
        issue_sound();
        const Gen1AnimSteps steps = Gen1AnimEffects::special_effect(moment(), first);
        steps_.assign(steps.begin(), steps.end());
        // No steps count as an unknown effect: its number is noted and the animation carries on
        // with the next row.
        if (steps.empty()) {
            unknown_.gen1_effects.insert(first);
        }
        return;
    }
    const int subanimation = tables_.byte_at(address_ + 2);
    address_ += ANIM_SUBANIM_SIZE;
    // The first byte packs the delay into its low bits and the tileset above them.
    delay_ = first & ANIM_DELAY_MASK;
    // The subanimation is set up in this same call, but its first block is drawn after this wait.
    wait_ = load_tileset(first >> ANIM_TILESET_SHIFT);
    begin_subanimation(subanimation);
}

void Gen1BattleAnimPlayer::issue_sound() {
    if (sound_ != MOVE_SOUND_NONE) {
        cues_.push_back({AnimCue::Type::MOVE_SOUND, sound_});
    }
    // Cleared so that a rewind to the first block does not play the sound again.
    sound_ = MOVE_SOUND_NONE;
}

int Gen1BattleAnimPlayer::load_tileset(int tileset) {
    const auto place = static_cast<std::size_t>(tileset);
    // A tileset that does not exist or has no sheet takes no time and leaves the old tiles in
    // place.
    if (place >= tables_.tilesets.size() || !tables_.tilesets[place].sheet) {
        return 0;
    }
    tiles_.clear();
    for (int tile = 0; tile < tables_.tilesets[place].tiles; ++tile) {
        tiles_.push_back({AnimTile::Source::SHEET, tileset, tile});
    }
    // The division drops the remainder: 79 tiles take 9 + 1 = 10 frames, and 64 tiles take 9.
    return tables_.tilesets[place].tiles / TILES_A_FRAME + 1;
}

void Gen1BattleAnimPlayer::begin_subanimation(int number) {
    Gen1BattleAnimTables::Subanimation subanimation = tables_.subanimation(number);
    transform_ = transform_of(subanimation.type, scene.enemy_turn);
    rows_ = std::move(subanimation.rows);
    if (transform_ == SUBANIMTYPE_REVERSE) {
        std::ranges::reverse(rows_);
    }
    row_ = 0;
    shown_mode_.reset();
    // New blocks write from the first place again, but the old sprites are not cleared here.
    write_ = 0;
}

void Gen1BattleAnimPlayer::play_subanimation() {
    if (shown_mode_) {
        finish_block();
        // The steps must run before the end is tested below, because one of them may rewind row_.
        if (!steps_.empty()) {
            return;
        }
    }
    if (row_ >= rows_.size()) {
        // Empty rows tell go_on() that the next table row is due. Until then they stay whole,
        // since the counter and a rewind need them.
        rows_.clear();
        return;
    }
    const Gen1BattleAnimTables::SubanimRow row = rows_[row_++];
    if (row_ == 1) {
        issue_sound();
    }
    draw_block(row);
    shown_mode_ = row.mode;
    // Without a delay the next block is drawn in the same frame, next to this one.
    wait_ = row.mode == FRAMEBLOCKMODE_KEEP_NO_DELAY ? 0 : delay_;
}

void Gen1BattleAnimPlayer::finish_block() {
    const int mode = *shown_mode_;
    // row_ already points past the shown block, so the sum counts that block and those still to
    // come: 12 rows give 12 after the first and 1 after the last.
    const int counter = static_cast<int>(rows_.size() - row_) + 1;
    shown_mode_.reset();
    if (mode == FRAMEBLOCKMODE_HOLD) {
        // The next block takes the same places and so replaces this one. The two keep modes leave
        // write_ alone, and the next block is added behind.
        write_ = block_;
    } else if (mode != FRAMEBLOCKMODE_KEEP && mode != FRAMEBLOCKMODE_KEEP_NO_DELAY) {
        write_ = 0;
        if (scene.animation != GROWL) {
            // Queued ahead of the hook's steps, so the block stays for one more frame and the
            // sprites are gone before those steps run.
            steps_.push_back({.frames = 1});
            steps_.push_back({.sprites = std::vector<AnimSprite>()});
        }
    }
    for (Gen1AnimStep& step : Gen1AnimEffects::after_block(moment(), counter, shakes_)) {
        steps_.push_back(std::move(step));
    }
}

void Gen1BattleAnimPlayer::draw_block(const Gen1BattleAnimTables::SubanimRow& row) {
    block_ = write_;
    const TileCell base = tables_.base_coord(row.base_coord);
    const ByteView block = tables_.frame_block(row.frame_block);
    for (std::size_t i = 0; i < block.size(); i += FRAME_BLOCK_SPRITE_SIZE) {
        AnimSprite sprite = placed(block.subspan(i, FRAME_BLOCK_SPRITE_SIZE), base, transform_);
        // Asked after the transform, since the palette depends on where the sprite ends up.
        sprite.attributes |= Gen1AnimEffects::side_palette(moment(), sprite.x);
        write_sprite(sprite);
    }
}

void Gen1BattleAnimPlayer::write_sprite(const AnimSprite& sprite) {
    if (write_ >= MAX_SPRITES) {
        return;
    }
    // The list grows but does not shrink here, so sprites behind a shorter block remain.
    sprites_.resize(std::max(sprites_.size(), write_ + 1));
    sprites_[write_++] = sprite;
}

void Gen1BattleAnimPlayer::apply(const Gen1AnimStep& step) {
    using Type = AnimCue::Type;
    Gen2BattleAnimBackground& screen = scene.background;
    // Set first and added to at the end, so a step that loads tiles waits for them as well as for
    // its own frames.
    wait_ = step.tileset ? load_tileset(*step.tileset) : 0;
    if (step.bgp) {
        screen.bgp = static_cast<std::uint8_t>(*step.bgp);
        screen.request_palettes();
    }
    // A value that the step lacks leaves the register as it is. The cast turns -1 into 255.
    screen.obp0 = static_cast<std::uint8_t>(step.obp0.value_or(screen.obp0));
    screen.scx = static_cast<std::uint8_t>(step.scx.value_or(screen.scx));
    screen.scy = static_cast<std::uint8_t>(step.scy.value_or(screen.scy));
    apply_to_picture(step);
    apply_to_lines(step);
    if (step.sprites) {
        sprites_ = *step.sprites;
        write_ = sprites_.size();
    }
    // Counted before the list grows. With 4, places 0 to 3 are copied to 4 to 7; write_ does not
    // move, so the copies have no say in where the next block goes.
    const std::size_t copied =
        std::min(static_cast<std::size_t>(step.copied_sprites), sprites_.size());
    for (std::size_t i = 0; i < copied; ++i) {
        const std::size_t place = static_cast<std::size_t>(step.copied_sprites) + i;
        sprites_.resize(std::max(sprites_.size(), place + 1));
        sprites_[place] = sprites_[i];
    }
    // At the end of the rows play_subanimation() stops. The rewind is capped at row_, because the
    // unsigned value would wrap below 0.
    row_ = step.ends_subanim ? rows_.size() : row_;
    row_ -= std::min(row_, static_cast<std::size_t>(step.rewound_blocks));
    if (step.sfx != 0) {
        cues_.push_back({Type::GEN1_SOUND, step.sfx});
    }
    if (step.hides_picture) {
        cues_.push_back({Type::HIDE_PICTURE});
    }
    if (step.clears_screen) {
        cues_.push_back({Type::CLEAR_SCREEN});
    }
    wait_ += step.frames;
}

void Gen1BattleAnimPlayer::clear_picture(Side side) {
    const Gen2BattleAnimBackground::Battler& battler = scene.background.battlers[side];
    // The old visibility and shift tell where the tiles are, so this has to be called before
    // either is changed. A hidden picture has none to clear.
    if (battler.visible) {
        scene.background.map.clear_battler(
            side, true,
            {static_cast<int>(battler.shift.x) / TILE, static_cast<int>(battler.shift.y) / TILE});
    }
}

void Gen1BattleAnimPlayer::apply_to_picture(const Gen1AnimStep& step) {
    const Side side = step.foe ? opponent_of(scene.user()) : scene.user();
    Gen2BattleAnimBackground::Battler& battler = scene.background.battlers[side];
    BattleTileMap& map = scene.background.map;
    if (step.visible) {
        clear_picture(side);
        const bool hit_out_there = step.foe && scene.off_field[side]; // and stays there
        battler.visible = *step.visible && !hit_out_there;
        if (battler.visible) {
            // The picture returns without a shift. If the same step also has one, the block below
            // moves it from here.
            battler.shift = {};
            map.stamp(side, true);
        }
    }
    if (step.shift) {
        clear_picture(side);
        // Stored even for a hidden picture. The battler keeps pixels, while the map gets whole
        // cells with the remainder dropped.
        battler.shift = {static_cast<double>(step.shift->x), static_cast<double>(step.shift->y)};
        if (battler.visible) {
            map.stamp(side, true, {step.shift->x / TILE, step.shift->y / TILE});
        }
    }
    if (step.squish) {
        map.squish_step(side, true, *step.squish);
    }
    battler.scale = step.scale.value_or(battler.scale);
    if (step.substitute) {
        cues_.push_back({AnimCue::Type::RAISE_SUB});
    }
    if (step.minimize) {
        cues_.push_back({AnimCue::Type::MINIMIZE_NOW});
    }
}

void Gen1BattleAnimPlayer::apply_to_lines(const Gen1AnimStep& step) {
    static constexpr int WAVE[] = {0, 0, 0, 0, 0, 1,  1,  1,  2,  2,  2,  2,  2,  1,  1,  1,
                                   0, 0, 0, 0, 0, -1, -1, -1, -2, -2, -2, -2, -2, -1, -1, -1};
    Gen2BattleAnimBackground& screen = scene.background;
    if (!step.wavy && !step.rows) {
        return;
    }
    // -1 switches the line offsets off. Otherwise the number says where in the wave the top line
    // starts, and it must not be negative, as it goes into an index.
    if (step.wavy == -1) {
        screen.line_register = Gen2BattleAnimBackground::NO_REGISTER;
        screen.set_lines(0);
        return;
    }
    screen.line_register = Gen2BattleAnimBackground::SCX;
    for (int line = 0; line < Gen2BattleAnimBackground::SCREEN_LINES; ++line) {
        const int offset = step.wavy             ? WAVE[(line + *step.wavy) % 32]
                           : line < STATUS_LINES ? *step.rows
                                                 : 0;
        screen.lines[static_cast<std::size_t>(line)] = static_cast<std::uint8_t>(offset);
    }
}

} // namespace tavrel
