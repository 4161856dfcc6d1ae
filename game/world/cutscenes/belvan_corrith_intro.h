#pragma once

#include <array>
#include <cstdint>
#include <string_view>

#include "game/render/page/films/belvan_corrith_intro_page.h"
#include "game/world/cutscenes/belvan_corrith_actors.h"
#include "game/world/cutscenes/movie.h"

namespace tavrel {

class GameData;

/// The opening movie of the first two second-generation editions: up from the bottom of the sea, a
/// song in the grass, and the starters before a dragon. Without data it plays on a black screen.
class Gen2BelvanCorrithIntro : public Movie {
public:
    explicit Gen2BelvanCorrithIntro(const GameData* data = nullptr, Wave wave = {});

    void advance_frame() override;
    bool finished() const override { return finished_; }
    bool cancel() override { return !std::exchange(finished_, true); }

    BelvanCorrithIntroView view() const;

private:
    using Cutscene = BelvanCorrithIntroView::Cutscene;
    using Colours = BelvanCorrithIntroView::Colours;
    using Object = BelvanCorrithActors::Object;

    // Each scene has a routine. True: the next one runs in the same frame.
    using Scene = bool (Gen2BelvanCorrithIntro::*)();
    static const Scene SCENES[];
    bool set_up_water();
    bool clamrits();
    bool rise_to_surface();
    bool gondrave_surfs();
    bool fade_water();
    bool set_up_grass();
    bool scroll_to_bawlinet();
    bool zumbrel_attacks();
    bool fade_grass();
    bool set_up_fire();
    bool scroll_to_vortaxen();
    bool vortaxen_appears();
    bool mouth_opens();
    bool breathes_fire();
    bool fireballs();
    bool fade_fire();
    bool end();
    bool next(bool at_once = false) {
        ++scene_;
        return at_once;
    }

    // Parts of scenes.
    void rise(); ///< what is seen on the way up, by rows that are still to come
    bool scroll_up();
    void spawn_note();
    void spawn_fireball();
    void starters_leap();
    void appear(Object starter, Point at);
    void set_orders(int background, int objects);

    // The background.
    void load(Cutscene cutscene, std::string_view name = {}, int first_row = 0);
    void draw_blocks(int row, int cell); ///< a row of blocks, from a cell on
    void draw_row_above();
    void draw_waves();
    void draw_vortaxen(int picture);
    void move_lines(); ///< the water's swell

    void load_palettes(std::string_view background, std::string_view objects = {});
    void load_species_palette(int species);

    const GameData* data_;
    bool finished_ = false;
    int delay_ = 0; ///< frames in which all stand still
    std::uint8_t counter_ = 0, second_counter_ = 0;
    BelvanCorrithActors actors_;

    Cutscene cutscene_ = Cutscene::NONE;
    std::array<std::uint8_t, 32 * 32> map_{};
    ByteView blocks_map_, blocks_; ///< which block stands where; the four tiles of each
    int map_row_ = 0, map_cell_ = 0;

    std::uint8_t scroll_x_ = 0, scroll_y_ = 0;
    std::array<std::uint8_t, 144> lines_{};
    std::array<std::uint8_t, 129> swell_{};
    bool lines_differ_ = false;

    std::uint8_t background_order_ = 0xE4;
    std::array<std::uint8_t, 2> object_orders_{0xE4, 0xE4};
    std::array<Colours, 3> palettes_{}; ///< of the background, then of objects
};

} // namespace tavrel
