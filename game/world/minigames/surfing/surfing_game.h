#pragma once

#include <array>
#include <memory>
#include <string_view>

#include "game/core/random.h"
#include "game/input/button.h"
#include "game/render/picture/wave.h"
#include "game/world/cutscenes/gen1/animated_objects.h"
#include "game/world/cutscenes/gen1/gen1_movie.h"
#include "game/world/minigames/surfing/surfing_course.h"
#include "game/world/minigames/surfing/surfing_rider.h"

namespace tavrel {

/// The surfing game of the first generation's third edition, from its title to the results. The
/// rider's strength sinks with every frame; what is left of it at the beach counts as much as his
/// turns in the air.
class SurfingGame : public Gen1Movie {
public:
    struct Visitor {
        int best_score = 0;
        bool with_companion = false; ///< whose voice is heard at the end
        bool may_leave = false;      ///< SELECT ends the game
    };

    /// Null where the cartridge lacks the beach, or a part of it.
    static std::unique_ptr<SurfingGame> create(const GameData& data, Random& random,
                                               const Visitor& visitor);

    enum class Part {
        START,
        RACE,
        COAST,
        SAIL_BACK,
        DRAW_RESULTS,
        TELL_STRENGTH,
        TELL_RADNESS,
        TELL_TOTAL,
        ADD_STRENGTH,
        ADD_RADNESS,
        WAIT,
        LEAVE,
        EXHAUSTED
    };
    Part part() const { return part_; }

    // A, SELECT, LEFT and RIGHT
    void press(Button button);
    void release(Button button);

    int best_score() const { return visitor_.best_score; } ///< a new one if it was beaten
    int tempo() const { return tempo_; }                   ///< that the music should have, or -1
    const std::vector<Palette>& palettes() const { return palettes_; }

    const SurfingCourse& course() const { return course_; }
    const SurfingRider& rider() const { return rider_; }
    int strength() const { return strength_; }

private:
    using Object = Gen1AnimatedObjects::Object;
    static constexpr int FIRST_CLOUD = 5, CLOUDS_END = 14; ///< sprites that stay
    static constexpr int ZERO_TILE = 208;

    SurfingGame(const GameData& data, Random& random, const Visitor& visitor);

    MovieScene whole_game();
    MovieScene title();
    MovieScene race();
    MovieScene tell_best_score();

    bool play_part(); ///< true if it takes another frame
    void go_on(Part part, int frames = 0);
    void advance_race();
    void sail();
    void drift();
    bool count_into_total(int& points);

    void move_object(Object& object);
    void move_clouds();
    void sway();
    void follow_tempo();
    int swing(int angle, int amplitude) const;

    bool pressed(Button button);
    bool held(Button button) const { return held_[static_cast<std::size_t>(button)]; }

    void after_arrival() override;
    void end_frame() override { tapped_.fill(false); }

    // surfing_pictures.cpp
    void draw_title();
    void draw_course();
    void draw_results();
    void write_tiles(std::string_view part, std::string_view name, Point at, int columns);
    void write_number(int row, int number);
    void write_line(int line);
    void take_colors(std::string_view scene);

    const Record& record_;
    Random& random_;
    Visitor visitor_;
    const std::vector<int> tempos_; ///< by speed
    const Bytes sine_;
    SurfingCourse course_;
    SurfingRider rider_{course_};
    Gen1AnimatedObjects objects_;

    Part part_ = Part::START;
    int delay_ = 0; ///< frames before the part acts
    bool over_ = false, title_over_ = false;
    int strength_ = 0, radness_ = 0, total_ = 0; ///< the first two are counted into the third
    int rolled_ = 0;                             ///< for the next wave
    bool beaten_ = false;
    int cloud_way_ = 0;

    std::array<std::uint8_t, 256> ripple_{}; ///< by line
    bool ripples_ = false;

    bool music_follows_ = false; ///< the rider's speed
    int tempo_ = -1;
    std::vector<Palette> palettes_;

    using Buttons = std::array<bool, 9>;
    Buttons held_{}, held_before_{}, tapped_{};
    int board_pause_ = 0;
    bool board_read_ = false;
};

} // namespace tavrel
