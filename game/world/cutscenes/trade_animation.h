#pragma once

#include <span>
#include <string_view>
#include <vector>

#include "game/render/page/cells/cell_map.h"
#include "game/render/picture/pic_animation.h"
#include "game/world/cutscenes/trade_movie.h"
#include "game/world/cutscenes/trade_sprites.h"
#include "game/world/hosts/trades.h"

namespace tavrel {

/// How the second generation shows a trade: the creature's card and picture, its ball, the cable on
/// which it travels between two handhelds, farewells, and the other one's arrival.
///
/// It works as on the handheld: a script of commands, each running for as many frames as it needs,
/// fills a background and a window.
class Gen2TradeAnimation : public TradeMovie {
public:
    /// Null where the cartridge lacks the movie's pictures.
    static std::unique_ptr<Gen2TradeAnimation> open(const Services& services, const GameData& data,
                                                    const TradeScene& scene, Side side);

    void advance_frame() override;
    bool finished() const override { return finished_; }
    Picture picture() override { return page_->picture(view()); }

    int frame() const { return frame_; }
    TradeMovieView view() const;

private:
    using Command = void (Gen2TradeAnimation::*)();

    Gen2TradeAnimation(const Services& services, const GameData& data, const TradeScene& scene,
                       Side side, std::unique_ptr<Gen2TradeAnimationPage> page);
    static std::span<const Command> script_of(bool quenloe, Side side);

    // The machine
    void advance();                                  ///< the script's next command
    void move_on(Command part, int held_frames = 0); ///< another part of this one
    void hold(int frames) { held_ += frames; }       ///< everything stands still
    bool egg_arrives() const;
    void play(int effect);
    void cry(int species);

    // The picture
    void copy_to(Bytes& map) const;
    void clear(Bytes& map);
    void put_block(Point cell, Size cells, std::string_view map);
    void show_data(const TradedMon& mon);
    void show_picture(const TradedMon& mon);
    void show(const TradedMon& mon) {
        show_data(mon);
        show_picture(mon);
    }
    std::vector<std::string> lines_of(std::string_view text) const;
    void say(std::string_view text); ///< by its name in the cartridge; none for an empty box
    void say_then(std::string_view first, int frames, std::string_view second, int second_frames);

    // Commands, by their names in the cartridge's scripts
    void setup_givemon_scroll();
    void show_givemon_data();
    void do_givemon_scroll();
    void show_getmon_data();
    void frontpic_scroll_start();
    void textbox_scroll_start();
    void animate_frontpic();
    void next_animation_frame();
    void wait(int frames) {
        hold(frames);
        advance();
    }
    void wait_40() { wait(40); }
    void wait_80() { wait(80); }
    void wait_96() { wait(96); }
    void wait_80_if_ot_egg() { wait(egg_arrives() ? 80 : 0); }
    void wait_180_if_ot_egg() { wait(egg_arrives() ? 180 : 0); }
    void wait_anim();
    void poof();
    void rocking_ball();
    void drop_ball();
    void bulge_through_tube();
    void enter_link_tube();
    void scroll_in_tube();
    void exit_link_tube();
    void give_trademon_sfx();
    void get_trademon_sfx();
    void sent_to_ot_text();
    void ot_bids_farewell();
    void take_care_of_text();
    void ot_sends_text_1();
    void ot_sends_text_2();
    void scroll_out_right();
    void keep_scrolling_out();
    void end() { finished_ = true; }

    // The journey between the handhelds
    struct Leg;
    void tube_to_ot();
    void tube_to_player();
    void show_names(int arrow);
    void start_journey(std::span<const Leg> legs, int background, Point at, TradeSprites::Act act);
    void travel();
    void end_journey();
    void draw_tube(int background);

    const GameData& data_;
    SoundPort& sound_;
    const TradeScene scene_;
    const bool quenloe_;
    const TradedMon& first_; ///< travels first
    const TradedMon& second_;
    std::unique_ptr<Gen2TradeAnimationPage> page_;
    TradeSprites sprites_;

    std::span<const Command> script_;
    std::size_t next_command_ = 0;
    Command command_ = &Gen2TradeAnimation::advance;
    bool finished_ = false;
    int frame_ = 0;
    int held_ = 0;
    int wait_ = 0;               ///< frames that wait_anim() and the journey still take
    int pulse_ = 0;              ///< frames that were not held
    std::string_view next_text_; ///< follows once the one before has been held
    int next_text_frames_ = 0;

    std::span<const Leg> legs_;
    std::size_t leg_ = 0;

    CellMap buffer_{CellMap::BLANK}; ///< what commands draw, before it is copied to a map
    Bytes background_, window_;
    TradeMovieView view_; ///< places, colours and icon
    PixelBuffer creature_;
    Bytes creature_tiles_;
    Gen2PicAnimation animation_;
};

} // namespace tavrel
