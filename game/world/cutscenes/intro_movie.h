#pragma once

#include <array>
#include <cstdint>
#include <string_view>
#include <vector>

#include "game/render/page/films/intro_movie_page.h"
#include "game/world/cutscenes/intro_movie_actors.h"
#include "game/world/cutscenes/movie.h"

namespace tavrel {

class GameData;

/// The opening movie of the third second-generation edition: letters glow in the dark, a beast runs
/// past and leaps, and the edition's name comes at the end. Without data it plays on a black
/// screen.
class Gen2IntroMovie : public Movie {
public:
    explicit Gen2IntroMovie(const GameData* data = nullptr, Wave wave = {});

    void advance_frame() override;
    bool finished() const override { return finished_; }
    bool cancel() override; ///< and silences the music

    IntroMovieView view() const;

private:
    // Scenes. Those that take their time get the counter's value before the step.
    void run_scene();
    void set_up();
    void glyvane_a(int value);
    void perspective_scroll();
    void glyvane_hi(int value);
    void haldrith_runs_in(int value);
    void color_bands();
    void zibbet_and_blupwen(int value);
    void many_glyvane(int value);
    void haldrith_jumps(int value);
    void haldrith_face(int value);
    void haldrith_close(int value);
    void haldrith_away(int value);
    void fade_to_white(int value);
    void spell_quenloe(int value);
    void end();
    void next() { ++scene_; }

    // Colours
    void fill_colours(int word);
    void load_palette(std::string_view name);
    void glow(int palette, int timer);
    void show_letter(int palette);
    void darken_letter(int palette, int step);

    // The background
    void scroll(int counter, bool again);
    void set_lines(int upper, int lower);
    void rustle_grass(int value);
    void load_screen_map();
    void swap_face();

    const GameData* data_;
    IntroMovieActors actors_;
    bool finished_ = false;
    int delay_ = 0;   ///< frames until what is loaded is there
    int hold_ = 0;    ///< frames by which a step is late
    int hide_in_ = 0; ///< frames until old actors are no longer seen
    std::string_view coming_palette_;
    std::uint8_t counter_ = 0, timer_ = 0;

    std::array<std::uint16_t, 64> colours_{};
    IntroMovieView::Sheets sheets_;
    IntroMovieView::Overlay overlay_;
    ByteView map_, looks_;
    std::vector<std::uint8_t> screen_map_, own_looks_;

    std::uint8_t scroll_x_ = 0, scroll_y_ = 0;
    std::uint8_t upper_ = 0, lower_ = 0; ///< scroll of the hills and of the ground before them
    bool lines_differ_ = false;
    std::array<std::uint8_t, 144> lines_{};
};

} // namespace tavrel
