/*
 * Runs the glitter of battles around one creature on the map at a time. begin() chooses the
 * creature and builds a player for it, advance_frame() moves that player on and plays its sounds,
 * and picture() turns its present sprites into pieces to draw. All of them share player_, so
 * picture() may be called only while surrounds() is true.
 */
#include "game/mods/world/shiny_sparkle.h"

#include "game/battle/rules/entrances.h"
#include "game/core/sound/gen2_sfx.h"
#include "game/data/game_data.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {

namespace {

/// A creature that comes out glitters so, too.
constexpr int SPARKLE = 1;

} // namespace

void ShinySparkle::begin(const WorldStage& stage, const std::string& id) {
    const auto before = begun_.find(id);
    // The rest is counted in calls of advance_frame(): begun in frame 100, a creature is refused
    // until frame 700. Another creature takes over at once.
    if (surrounds(id) || (before != begun_.end() && frame_ - before->second < REST_FRAMES)) {
        return;
    }
    begun_[id] = frame_;
    player_.reset(); // before its tables
    tables_ = BattleAnimTables::of(stage.data);
    if (!tables_) { // the first generation has no picture of it
        play_effect(stage, Gen2Sfx::SFX_SHINE);
        return;
    }
    id_ = id;
    player_ = Gen2BattleAnimPlayer::create(
        *tables_, {.animation = ANIM_SEND_OUT, .enemy_turn = true, .param = SPARKLE});
}

bool ShinySparkle::advance_frame(const WorldStage& stage) {
    ++frame_;
    if (!player_) {
        return false;
    }
    player_->advance_frame();
    for (const AnimCue& cue : player_->cues()) {
        if (cue.type == AnimCue::Type::SOUND) {
            play_stereo_effect(stage, cue.number, cue.panning);
        }
    }
    // This last frame still returns true, though player_ is gone afterwards.
    if (player_->finished()) {
        end();
    }
    return true;
}

WorldScene::Pulse ShinySparkle::picture(Point pixel, const Palette& colors) const {
    WorldScene::Pulse pulse{.pixel = pixel, .pieces = {}, .colors = colors};
    const std::vector<AnimTile>& tiles = player_->tiles();
    for (const AnimSprite& sprite : player_->sprites()) {
        const int place = sprite.tile - AnimTiles::FIRST_TILE;
        // Sprites whose tile is outside the player's list are left out.
        if (place >= 0 && place < std::ssize(tiles)) {
            const AnimTile& tile = tiles[static_cast<std::size_t>(place)];
            if (tile.source == AnimTile::Source::SHEET) {
                pulse.pieces.push_back(
                    {{sprite.x, sprite.y}, tile.sheet, tile.tile, sprite.attributes});
            }
        }
    }
    return pulse;
}

} // namespace tavrel
