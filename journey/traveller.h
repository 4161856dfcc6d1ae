#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "game/core/result.h"
#include "game/world/screen/world_screen.h"
#include "journey/writing.h"

namespace tavrel {

class Gen2BattleScreen;

/// The number in this place of a line, 0 if there is none.
int number_at(const std::vector<std::string>& words, std::size_t place);

/// The button called "start"; NONE for any other word.
Button button_called(const std::string& name);

/// The map called "24/4".
MapId map_of(const std::string& word);

/// Where the player stands: "24/4 9 14".
std::string place_text(const Overworld& world);

/// The names of what lies over the map.
std::vector<std::string> open_screens(WorldStage& stage);

/// A game that somebody plays, be it in a window or not.
class Seat {
public:
    virtual ~Seat() = default;

    /// The world that is on, from the first step of a player to the last.
    virtual Gen2WorldScreen& screen() = 0;

    /// One frame goes by, with a direction held or none.
    virtual void frame(Button held) = 0;
    virtual void press(Button button) = 0;
};

/// Throws the first ball of the bag from the battle's menu, wherever the cursors were left. False
/// if there is none.
bool throw_ball(Seat& seat);

/// Plays as it is told, line by line, and watches what happens:
///
///     walk 7 18                to a cell of the map, round whatever is in the way and away
///                              from whatever is wild
///     walk 5 0 to 24/6         through a door or over an edge
///     go up 3                  so many steps, or a turn for none
///     press A                  or any other button
///     press A 5                five times, with time to read in between
///     read warmed the whole    reads on until these words stand there, on the map or over it
///     read to the end          and whatever else is said
///     answer YES               in a menu; NO when a name is asked for
///     pick LEMONADE            reads on until a menu opens, and chooses that row
///     meet                     goes to and fro until something wild appears
///     meet DOZEMOUSE           or until that one does
///     hatch                    the same until an egg opens
///     win                      reads on until the fight begins, and fights till it is won
///     fight                    the same, but he may lose; either ends when nothing comes of it
///     catch                    throws balls until whoever came is caught
///     menu pack                opens the START menu and chooses a row, as start_rows.cpp names it
///     shows trainer card       a screen of that name lies over the map
///     back                     leaves whatever lies over the map
///     is at 24/6 9 2
///     own 5 10                 ten more of an item are in the pack
///     teach HARBOUND 57 250    these are the first moves that it knows
///     party KILNKIT            somebody of that name is there, or for a number so many
class Traveller {
public:
    explicit Traveller(Seat& seat) : seat_(seat) {}

    /// Nothing for a line that is none of these. A failure's message says what was seen instead.
    std::optional<Result> take(const std::string& line);

    /// Waits until the player may act again; false if somebody talks.
    bool settle();

    /// What stands in the text box; "" if none is open.
    std::string standing_text();

private:
    using Words = std::vector<std::string>;

    Result walk(const Words& words);
    Result go(const Words& words);
    Result read(const std::string& expected);
    Result answer(const std::string& option);
    Result pick(const std::string& row);
    bool await_writing(Writing& writing, const std::string& words = "");
    bool page_open();
    bool pace(int frames, const std::function<bool()>& happened);
    Result meet(const std::string& species);
    Result hatch();
    Result fight(bool to_win);
    Result catch_somebody();
    bool run_away(); ///< false if that fight can't be left
    Result choose_row(const std::string& name);
    Result check_screen(const std::string& name);
    Result back();
    Result check_place(const Words& words);
    Result check_party(const std::string& name);
    Result teach(const Words& words);

    void frame(Button held = Button::NONE) { seat_.frame(held); }
    void press(Button button) { seat_.press(button); }
    WorldStage& stage() { return seat_.screen().stage(); }
    Overworld& world() { return stage().world; }
    const Gen2BattleScreen* battle();
    bool name_asked();
    void leave_name();
    bool rival_named(); ///< whether his name is asked for

    Seat& seat_;
    bool met_ = false; ///< the fight that follows was looked for
};

} // namespace tavrel
