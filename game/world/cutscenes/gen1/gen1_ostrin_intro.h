#pragma once

#include <array>
#include <functional>
#include <span>

#include "game/render/picture/wave.h"
#include "game/world/cutscenes/gen1/animated_objects.h"
#include "game/world/cutscenes/gen1/movie_scene.h"

namespace tavrel {

class Gen1Opening;

/// The introduction of the third first-generation edition: the companion runs, surfs and flies in
/// short shots, until a flash ends it or the player does. It plays on the opening's screen.
class Gen1OstrinIntro {
public:
    explicit Gen1OstrinIntro(Gen1Opening& movie);

    MovieScene play();

    void after_arrival(); ///< once a frame: what moves line by line

private:
    using Shot = MovieScene (Gen1OstrinIntro::*)();
    static const Shot SHOTS[];

    MovieScene load();
    MovieScene run_first();
    MovieScene fly_by();
    MovieScene run_second();
    MovieScene surf();
    MovieScene run_third();
    MovieScene rise();
    MovieScene come_close();
    MovieScene flash();
    MovieScene flicker();
    MovieScene fade_and_hold();

    MovieScene cut(std::string_view colors, int dark_frames, std::function<void()> draw);
    MovieScene wait_passes(int timer, std::function<void()> work = {});
    MovieScene end_shot(bool object_goes = true);
    MovieScene pass(int frames = 1);

    void fill_rows(int first, int count, int tile);
    void draw_bars();
    void draw_picture(Point at, Size size, int first_tile);
    void spawn(int kind, Point at);
    void move(Gen1AnimatedObjects::Object& object) const;
    Bytes bytes_of(std::string_view key) const;

    Gen1Opening& movie_;
    const Record& tables_;
    const Bytes sine_;
    const Wave wave_;
    Gen1AnimatedObjects objects_;
    int current_ = Gen1AnimatedObjects::NONE;
    int timer_ = 0;     ///< passes left of a shot
    bool left_ = false; ///< by the player

    bool surfing_ = false;
    std::span<const int> second_palette_; ///< sprites that take it, on hardware with colours

    // For the hardware, once it has time
    static constexpr int LINES = 256;
    bool lines_move_ = false, lines_changed_ = false;
    std::array<std::uint8_t, LINES> sea_{}, lines_{};
    int clouds_ = -1;
};

} // namespace tavrel
