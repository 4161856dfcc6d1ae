#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "game/battle/animation/gen1_anim_tables.h"
#include "game/world/cutscenes/gen1/gen1_movie.h"
#include "game/world/cutscenes/trade_movie.h"
#include "game/world/hosts/trades.h"

namespace tavrel {

/// How the first generation shows a trade: the creature's ball enters the link cable, its icon
/// travels from one handheld to the other, and the other creature comes back. Nobody can skip it.
class Gen1TradeMovie : public TradeMovie, private Gen1Movie {
public:
    /// Null where the cartridge has none.
    static std::unique_ptr<Gen1TradeMovie> open(const Services& services, const GameData& data,
                                                const TradeScene& scene, Side side);

    void advance_frame() override { Gen1Movie::advance_frame(port_); }
    bool finished() const override { return Gen1Movie::finished(); }
    Picture picture() override;

private:
    Gen1TradeMovie(SoundPort& port, const GameData& data, const TradeScene& scene, Side side);

    MovieScene run();
    MovieScene run_partners();

    // Scenes
    void load_graphics();
    MovieScene show_given();
    MovieScene show_received();
    MovieScene show_open_end();
    MovieScene ball_enters();
    MovieScene travel_right();
    MovieScene travel_left();
    MovieScene show_window();
    MovieScene slide_off();
    MovieScene say(std::string_view text, int frames);
    MovieScene say_went_to();
    MovieScene say_farewell();

    // Their parts
    MovieScene clear_screen();
    MovieScene through_transfer();
    MovieScene copy_to_map(int map);
    MovieScene set_species(int species); ///< whose colours the screen takes; 0 for its own
    MovieScene load_picture(int species);
    MovieScene animate(int animation);
    MovieScene cry(int species);
    MovieScene begin_journey();
    MovieScene scroll(int units, int pixels);
    MovieScene carry(Point first, Point second);
    MovieScene copy_cable_off_screen(int column);
    void flash();

    void draw_box(Point at, Size inner);
    void draw_map(std::string_view name, Point at);
    void draw_card(Point at, const TradedMon& mon);
    void draw_left_handheld();
    void draw_right_handheld();
    void draw_cable();
    void draw_name(Point box, const std::string& name);
    void place_traveller(int species, Point at);
    void write(Point at, std::string_view text);
    std::vector<std::string> lines_of(std::string_view name) const; ///< with all names in it

    SoundPort& port_;
    const TradeScene scene_;
    const bool ostrin_;
    const int left_species_, right_species_; ///< where each travels from
    std::string player_name_, partner_name_;
    std::optional<Gen1BattleAnimTables> animations_;
    int species_ = 0;
};

} // namespace tavrel
