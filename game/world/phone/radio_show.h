#pragma once

#include <array>
#include <deque>
#include <string>
#include <string_view>
#include <vector>

#include "game/world/phone/radio_stations.h"

namespace tavrel {

class GameData;
class Random;

/// What a programme knows of the world when it starts.
struct RadioContext {
    bool quenloe = true;
    int weekday = 0;
    int hour = 12;
    std::vector<int> caught; ///< species
    bool hall_of_fame = false;
    int durnholt_badges = 0; ///< a bit each
    int lucky_number = 0;    ///< of the week, for that channel
};

/// The programme of a radio channel: two lines of text that scroll on, one step() a frame.
///
/// It runs for ever, except for channels that only play music and shows that run out of things to
/// say; those keep their last lines.
class Gen2RadioShow {
public:
    static constexpr int LINE_FRAMES = 100;

    Gen2RadioShow(const GameData& data, int channel, RadioContext context, Random& random);

    /// One frame; true when a line changed.
    bool advance_frame();

    const std::array<std::string, 2>& lines() const { return lines_; }
    const std::string& station_name() const { return station_name_; }
    bool finished() const { return finished_; }
    void set_hour(int hour) { context_.hour = hour; }

    /// A song that the world is to play, then to be set back to -1.
    int pending_music = -1;

    // The evening's password, -1 for none; the world keeps it from one programme to the next.
    int password = -1;
    bool password_today = false;

    /// Trainer classes that nobody talks about yet.
    static std::vector<int> hidden_people(bool hall_of_fame, int durnholt_badges);

private:
    using Part = void (Gen2RadioShow::*)();

    void talk();
    void talk_pause();
    void dex_show();
    void creature_music();
    void lucky_number();
    void password_show();
    void sign_off();
    void places_and_people();
    void skarrow_radio();
    void only_music();

    // How parts go on
    void print(std::string line);
    void print_line(std::string_view text); ///< one of the station's own, its blanks filled
    void go_to(Part part, int step);
    void start_station();
    void hold(int frames);
    void end() { finished_ = true; }

    bool off_the_air() const;
    void pick_place_and_creature();
    std::string creature_at(int landmark); ///< one of its meadow; empty without one
    void pick_trainer();
    void roll_password();
    int roll(int sides);

    const GameData& data_;
    RadioContext context_;
    Random& random_;
    int channel_;

    Part part_;
    int step_ = 0;
    bool finished_ = false;

    std::array<std::string, 2> lines_;
    int printed_ = 0;
    bool scrolling_ = false;
    int hold_ = 0;
    int pause_ = 0; ///< before the rest of a line
    std::string rest_;
    std::string station_name_;

    int passes_ = 0;
    std::deque<std::string> entry_; ///< lines of the creature index
    std::string creature_, landmark_, trainer_class_, trainer_;
};

} // namespace tavrel
