#pragma once

#include <array>

#include "game/data/graphics/picture_data.h"
#include "game/render/gen1/gen1_lcd.h"
#include "game/render/page/cells/cell_map.h"
#include "game/world/cutscenes/gen1/movie_scene.h"
#include "game/world/cutscenes/gen1/movie_sound.h"

namespace tavrel {

/// A first-generation sequence as the cartridge runs it: a program that works, waits and reads the
/// buttons, and a routine that in every frame brings a part of its work to the picture hardware.
///
/// A movie derives from this, draws into the members below and starts its first scene with play()
/// in its constructor. Its owner steps it once in every handheld frame and shows `lcd`.
///
/// What the program writes is not seen at once. The screen's cells arrive in three frames, a third
/// in each, and only while `transfer` is on; queued tiles arrive eight at a time and hold the cells
/// up meanwhile; scrolling and sprites arrive with the next frame. Nothing arrives while the
/// hardware is off. Palettes and whatever is written into `lcd` itself count at once.
class Gen1Movie {
public:
    explicit Gen1Movie(const GameData& data);
    virtual ~Gen1Movie() = default;
    Gen1Movie(const Gen1Movie&) = delete;
    Gen1Movie& operator=(const Gen1Movie&) = delete;

    /// One handheld frame, with what is heard in it.
    void advance_frame(SoundPort& sound);

    /// The first scene has ended.
    bool finished() const { return running_.empty(); }
    int frame() const { return frame_; }

    Gen1Lcd lcd;

protected:
    static constexpr int COLUMNS = CellMap::COLUMNS, ROWS = CellMap::ROWS;
    static constexpr int BLANK = CellMap::BLANK;
    static constexpr int TRANSFER_FRAMES = 3; ///< until all cells have arrived
    static constexpr int WINDOW_OFF = 144;    ///< below the screen
    static constexpr int OFF_SCREEN_Y = 160;  ///< of a sprite
    static constexpr int NORMAL_PALETTE = 228;

    /// Starts the movie with its first scene.
    void play(MovieScene scene);

    // What scenes wait for.

    struct Wait {
        bool over;
        bool await_ready() const noexcept { return over; }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        void await_resume() const noexcept {}
    };
    struct Check {
        const bool& interrupted;
        bool await_ready() const noexcept { return false; }
        void await_suspend(std::coroutine_handle<>) const noexcept {}
        bool await_resume() const noexcept { return interrupted; }
    };

    /// So many frames; none goes on at once.
    [[nodiscard]] Wait delay(int frames);

    /// So many frames, in each of which the buttons are read: true as soon as they interrupt.
    [[nodiscard]] Check check(int frames);

    /// How the last check ended, for a scene that plays others with checks in them.
    bool cut_short() const { return interrupted_; }

    /// Until no effect sounds any more.
    [[nodiscard]] Wait sound_end();

    [[nodiscard]] Wait cells_shown() { return delay(TRANSFER_FRAMES); }
    MovieScene copy_tiles(std::string_view sheet, int at, int first, int count);
    MovieScene copy_tiles(TileStrip strip, int at, int first, int count); ///< which stays till then
    MovieScene play_clip(int index);

    // What they draw into.

    /// A place in the hardware's two maps of 32 rows, which follow each other.
    enum MapRow { MAP_0 = 0, MAP_0_LOWER = 24, MAP_1 = 32 };

    CellMap cells{0}; ///< the screen
    bool transfer = false;
    int transfer_to = MAP_1;
    std::uint8_t scroll_x = 0, scroll_y = 0, window_y = 0;
    std::array<Gen1Lcd::Sprite, Gen1Lcd::OAM_SLOTS> sprites;
    MovieSound sound;

    void set_palettes(int background, int objects_0, int objects_1);
    void clear_sprites() { sprites.fill({}); }

    /// Rows of ids one below the other.
    void write_cells(Point at, int columns, ByteView ids);

    /// A third of the screen goes at once into the hardware's maps, with its first row at `to`.
    void copy_third(int third, int to);

    /// Tiles that are there at once; all from the first one on unless told otherwise.
    void load_sheet(std::string_view sheet, int at, int first = 0, int count = -1);
    TileStrip sheet(std::string_view name) const;

    const GameData& data() const { return data_; }

private:
    // What a movie may add to the machine.

    virtual bool interrupted() { return false; } ///< asked whenever a check reads the buttons
    virtual void end_frame() {}
    virtual void after_arrival() {} ///< in each frame in which the hardware is on

    struct TileCopy {
        TileStrip strip;
        int at = 0, first = 0, left = 0;
    };

    bool waits() const { return wait_ > 0 || checks_ > 0 || for_sound_; }
    void run_scenes();
    void bring_to_screen();
    void bring_tiles();

    const GameData& data_;
    MovieScene first_;
    MovieScene::Running running_;

    int frame_ = 0;
    int wait_ = 0, checks_ = 0; ///< frames
    bool interrupted_ = false;
    bool for_sound_ = false;
    int sound_frames_ = 0;

    TileCopy copy_;
    int third_ = 0; ///< of the cells that arrives next
};

} // namespace tavrel
