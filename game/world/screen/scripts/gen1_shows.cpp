/*
 * Plays the first generation's shows on the map. The companion's picture and the song keep their
 * state in stage.gen1_shows: a starter sets it up, advance_gen1_shows moves it on by one frame,
 * and finish_presentation tells the world when it is over. Dust is handed to the effects at once.
 * The arrows are compared with those of the call before, and tiles are written only after a
 * change.
 */
#include "game/world/screen/scripts/gen1_shows.h"

#include <algorithm>
#include <utility>

#include "game/core/handheld.h"
#include "game/data/game_data.h"
#include "game/data/graphics/map_graphics_data.h"
#include "game/data/graphics/picture_data.h"
#include "game/data/records/gen2_world_map.h"
#include "game/data/world/gen1_special_data.h"
#include "game/data/world/sound_data.h"
#include "game/gen1/layout/field/companion.h"
#include "game/gen1/layout/field_effects.h"
#include "game/options/options.h"
#include "game/render/page/cells/cell_map.h"
#include "game/render/page/creatures/companion_picture.h"
#include "game/world/overworld/events/script_waits.h"
#include "game/world/overworld/people/map_object.h"
#include "game/world/overworld/people/script_objects.h"
#include "game/world/screen/map/map_windows.h"
#include "game/world/screen/world_sounds.h"
#include "game/world/screen/world_stage.h"

namespace tavrel {
namespace {

using Phase = Gen1Song::Phase;

void set_sprites_hidden(WorldStage& stage, bool hidden) {
    // Asks for a redraw only on a real change, so it can be called on each frame of a show.
    if (std::exchange(stage.sprites_hidden, hidden) != hidden) {
        stage.redraw = true;
    }
}

void advance_companion_picture(WorldStage& stage) {
    CompanionPicture* const picture = stage.gen1_shows.companion.get();
    if (!picture) {
        return;
    }
    stage.gen1_shows.pressed &= picture->seen(); // whoever pressed earlier did not mean it
    picture->advance_frame(stage.gen1_shows.pressed);
    // The window is emptied on each frame and filled again only while the box is shown, so no old
    // picture stays behind in the frames before or after it.
    stage.windows.companion.reset();
    if (!picture->running()) {
        // Picture and hidden sprites are put back before the world hears of the end. `picture`
        // points into what is released here and must not be used afterwards.
        stage.gen1_shows.companion.reset();
        set_sprites_hidden(stage, false);
        finish_presentation(stage.world);
    } else if (picture->box_shown()) {
        set_sprites_hidden(stage, true);
        const Point at = pixels_of_cell(CompanionPicture::CELL);
        stage.windows.companion = {share(picture->picture()), double(at.x), double(at.y)};
    }
}

/// The first turn leads to where the singer looks already.
void turn_singer(WorldStage& stage, Gen1Song& song) {
    // The order of turning; next_turn is an index into it, not a facing.
    constexpr int RING[] = {FACING_DOWN, FACING_LEFT, FACING_UP, FACING_RIGHT};
    const auto& objects = stage.world.objects;
    // Without a valid singer nobody turns, but the song still runs to its end.
    if (song.singer < 0 || song.singer >= std::ssize(objects)) {
        return;
    }
    // A negative index means that no turn has happened yet. A singer who looks left gets index 1,
    // so this turn leaves him as he is and the next, index 2, turns him up. A facing outside the
    // ring starts at 0.
    if (song.next_turn < 0) {
        const int facing = objects[static_cast<std::size_t>(song.singer)].facing;
        const auto* now = std::ranges::find(RING, facing);
        song.next_turn = now == std::end(RING) ? 0 : static_cast<int>(now - RING);
    }
    turn_object(stage.world, stage.world.map->id(), song.singer, RING[song.next_turn]);
    song.next_turn = (song.next_turn + 1) % static_cast<int>(std::size(RING));
    stage.redraw = true;
}

void advance_song(WorldStage& stage) {
    if (!stage.gen1_shows.song) {
        return;
    }
    Gen1Song& song = *stage.gen1_shows.song;
    // Counts the frames of the present phase, which is why each change of phase sets it back to 0.
    ++song.frames;
    switch (song.phase) {
        case Phase::HUSH:
            if (song.frames >= Gen1Layout::BAWLINET_HUSH_FRAMES) {
                song.phase = Phase::SING;
                song.frames = 0;
                turn_singer(stage, song);
                const auto& [bank, id] = Gen1Layout::MUSIC_BAWLINET_SONG;
                Sound music = stage.data.sounds().gen1_sound(bank, id);
                music.kind = SoundKind::MUSIC;
                stage.services.sound.play(music);
            }
            break;
        case Phase::SING: {
            // Polled on each frame, although the answer is used only on the frames that turn the
            // singer; below the check it would be asked far less often.
            const bool sounds = stage.services.sound.still_waiting(song.watch, true);
            // Turns fall on multiples of the spin length. Music that ends between two of them is
            // noticed at the next, so the last facing is held for its full time.
            if (song.frames % Gen1Layout::BAWLINET_SPIN_FRAMES != 0) {
                break;
            }
            if (sounds) {
                turn_singer(stage, song);
            } else {
                song.phase = Phase::AFTER;
                song.frames = 0;
            }
            break;
        }
        case Phase::AFTER:
            if (song.frames >= Gen1Layout::BAWLINET_AFTER_FRAMES) {
                // `song` refers into this optional, so nothing may read it after the reset.
                stage.gen1_shows.song.reset();
                play_map_music(stage);
                finish_presentation(stage.world);
            }
            break;
    }
}

} // namespace

void show_companion_picture(WorldStage& stage, int script) {
    // Clears what an earlier picture may have left: its window, the hidden sprites and a stored
    // press.
    stage.windows.companion.reset();
    set_sprites_hidden(stage, false);
    stage.gen1_shows.pressed = false;
    stage.gen1_shows.companion = CompanionPicture::from_data(stage.data, script, map_palette(stage),
                                                             stage.services.options.textbox_frame);
    // With no picture there will be no last frame to report the end, so it is reported here, or
    // the script would keep waiting.
    if (!stage.gen1_shows.companion) {
        finish_presentation(stage.world);
    }
}

void sing(WorldStage& stage, int singer) {
    stage.gen1_shows.song = Gen1Song{.singer = singer};
    // Silence for the hush; advance_song starts the music when that is over.
    stage.services.sound.stop_all();
}

void show_gen1_dust(WorldStage& stage, int facing) {
    const std::vector<Point> places = stage.data.gen1_places().gen1_boulder_dust_offsets();
    // The facing is an index into the offsets; one without an entry raises no dust.
    if (facing >= 0 && facing < std::ssize(places)) {
        stage.effects.start_gen1_boulder_dust(places[static_cast<std::size_t>(facing)], facing);
    }
}

void show_spinner_arrows(WorldStage& stage) {
    const std::optional<Gen1Spinner> now = gen1_spinner(stage.world);
    const std::optional<Gen1Spinner> before = std::exchange(stage.gen1_shows.arrows, now);
    if (now == before) {
        return;
    }
    // The two differ, so at least one is set. When the spinning has just ended, the earlier one
    // still tells whose tiles must be restored.
    const int tileset = now ? now->tileset : before->tileset;
    const auto* row = std::ranges::find(Gen1Layout::SPINNER_ARROW_TILES, tileset,
                                        &Gen1Layout::SpinnerTileset::tileset);
    if (row == std::end(Gen1Layout::SPINNER_ARROW_TILES)) {
        return;
    }
    // False also when the spinning has ended, so the tileset's own tiles are then written back by
    // the same loop.
    const bool alternate = now && now->alternate;
    const TileStrip strip(alternate ? stage.data.pictures().tile_indices("spinner_arrows")
                                    : stage.data.tilesets().world_tileset_indices(tileset));
    for (const Gen1Layout::SpinnerTile& place : row->tiles) {
        PixelBuffer tile(TILE, TILE);
        strip.draw(alternate ? place.arrow : place.tile, tile, {});
        // Both kinds of picture go to the same place in the tileset. The `|=` keeps a redraw that
        // something else has asked for.
        stage.redraw |= stage.animation.write_tile_indices(place.tile, tile.pixels);
    }
}

void advance_gen1_shows(WorldStage& stage) {
    advance_companion_picture(stage);
    advance_song(stage);
}

} // namespace tavrel
