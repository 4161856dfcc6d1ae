#pragma once

#include <memory>
#include <span>
#include <string>
#include <vector>

#include "game/core/random.h"
#include "game/core/record.h"
#include "game/input/button.h"
#include "game/world/cutscenes/gen1/gen1_movie.h"

namespace tavrel {

class Gen1OstrinIntro;

/// What a first-generation cartridge shows when it is switched on: notice, the studio's shooting
/// star, its introduction and its title. It ends when the player leaves the title.
class Gen1Opening : public Gen1Movie {
public:
    enum class Phase { NOTICE, PRESENTS, INTRO, TITLE };
    static constexpr int MUSIC_BANK = 31, TITLE_MUSIC = 195;

    /// Null where the cartridge has none. Behind the shelf of cartridges only the title runs.
    static std::unique_ptr<Gen1Opening> create(const GameData& data, Random& random,
                                               bool title_only = false);
    ~Gen1Opening() override;

    void press(Button button);
    void release(Button button);

    /// Whether the buttons counted in the last frame.
    bool reads_buttons() const { return read_last_frame_; }

    Phase phase() const { return phase_; }
    bool begins_anew() const { return begins_anew_; }   ///< nobody came to the title
    bool title_stands() const { return title_stands_; } ///< all of it, and its music plays
    int title_species() const { return title_mon_; }

    Picture picture();

    /// Where on the title letters stand, in pixels.
    static std::vector<Rect> title_lettering(std::string_view edition);

private:
    friend class Gen1OstrinIntro;

    Gen1Opening(const GameData& data, Random& random, bool title_only);

    // Scenes
    MovieScene run(bool title_only);
    MovieScene show_notice();
    MovieScene shoot_star();
    MovieScene drop_stars();
    MovieScene fight();
    MovieScene hop(int effect, int first_tile, int animation);
    MovieScene approach(int steps, int pixels);
    MovieScene fade_to_white();
    MovieScene show_ostrin_intro();

    MovieScene prepare_title();
    MovieScene drop_title();
    MovieScene show_title();
    MovieScene slide_in_edition();
    MovieScene load_title_mon();
    MovieScene slide_title_mon(std::span<const int> speeds, int start, bool toss = false);
    MovieScene show_ostrin_title();
    MovieScene leave_title();
    void play_title_music();

    // Pictures
    void draw_bars();
    void place_fighter();
    void move_fighter(int first_tile, int down, int right);
    void show_opponent(int pose);
    void load_title_sheets();
    void load_ostrin_title();
    void pick_title_mon();
    void blink();
    void place_sprites(const std::vector<Bytes>& rows, std::size_t slot = 0);
    void set_colors(const std::string& name);

    // Buttons
    int read_buttons();
    bool asked_to_leave(); ///< the introduction
    bool interrupted() override;
    void end_frame() override;
    void after_arrival() override;

    const Record& tables_;
    const bool ostrin_;
    Random& random_;
    Phase phase_ = Phase::NOTICE;
    bool begins_anew_ = false;
    std::unique_ptr<Gen1OstrinIntro> ostrin_intro_; ///< while it runs

    std::vector<Palette> palettes_;
    PixelBuffer regions_; ///< which palette each cell takes, where the hardware does not say it

    int held_ = 0, held_at_read_ = 0, tapped_ = 0; ///< bits of the handheld's pad
    bool read_this_frame_ = false, read_last_frame_ = false;

    bool title_stands_ = false;
    int title_mon_ = 0;
    CellMap whole_title_, bare_title_; ///< with and without the picture
    int blink_step_ = 0;
    std::uint8_t blink_timer_ = 0;
};

} // namespace tavrel
