#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/result.h"
#include "game/world/screen/world_screen.h"
#include "test_game/test_services.h"

namespace tavrel {

class Gen2SaveData;
class Gen2SaveStore;

/// Plays the game from a text file, as a player would, and watches what happens:
///
///     friend COBBLOCK          before that: who has it sits at the other end of the cable
///     begin                    a new game, in the player's room
///     begin 24/4 9 14          or anywhere, with two creatures of one's own
///     begin 24/4 9 14 PEBBLET  and a third
///     walk 7 18                to a cell of the map, round whatever is in the way and away
///                              from whatever is wild
///     walk 5 0 to 24/6         through a door or over an edge
///     go up 3                  so many steps, or a turn for none
///     press A                  or any other button
///     press A 5                five times, with time to read in between
///     read warmed the whole    reads on until these words stand there
///     read to the end          and whatever else is said
///     answer YES               in a menu; NO when a name is asked for
///     meet                     goes to and fro until something wild appears
///     hatch                    the same until an egg opens
///     win                      reads on until a fight begins, and fights till it is won
///     fight                    the same, but he may lose
///     catch                    throws balls until whoever came is caught
///     wait 60                  frames
///     later 30                 minutes of the day, at once
///     menu 2                   opens the START menu and chooses a row, from 0
///     shows trainer card       a screen of that name lies over the map
///     back                     leaves whatever lies over the map
///     is at 24/6 9 2
///     own 5 10                 ten more of an item are in the pack
///     party KILNKIT            somebody of that name is there
///     save                     and the game goes on from what was kept
///     resume                   goes on from there once more
///
/// Empty lines and those that begin with // are left out.
class Journey {
public:
    explicit Journey(std::shared_ptr<const GameData> data);
    ~Journey();

    /// Plays on. A failure names the line, and its message says what was seen instead.
    Result play(std::string_view lines);

    Gen2WorldScreen& screen() { return *screen_; }
    TestServices services;
    std::function<void()> after_frame; ///< for whoever looks on

private:
    using Words = std::vector<std::string>;

    Result step(const std::string& line);
    Result befriend(const std::string& species);
    Result begin(const Words& words);
    Result walk(const Words& words);
    Result go(const Words& words);
    Result read(const std::string& expected);
    Result answer(const std::string& option);
    bool pace(int frames, const std::function<bool()>& happened);
    Result meet();
    Result hatch();
    Result fight(bool to_win);
    Result catch_somebody();
    void run_away();
    Result choose_row(int row);
    Result check_screen(const std::string& name);
    Result back();
    Result check_place(const Words& words);
    Result check_party(const std::string& name);
    Result save_and_go_on();
    Result resume();

    bool open(std::shared_ptr<Gen2SaveData> save, const WorldStart& start = {});
    void frame(Button held = Button::NONE);
    void press(Button button);
    WorldStage& stage() { return screen_->stage(); }
    Overworld& world() { return stage().world; }
    std::string standing_text();
    bool name_asked();
    bool rival_named(); ///< whether his name is asked for
    bool settle();      ///< waits until the player may act again

    std::shared_ptr<const GameData> data_;
    std::shared_ptr<Gen2SaveData> save_;
    std::unique_ptr<Gen2SaveStore> store_; ///< null without a friend: nothing is written
    std::unique_ptr<Gen2WorldScreen> screen_;
};

/// A story with what came before it: its first line may say "after NAME", of a file beside it.
std::string read_story(const std::filesystem::path& file);

} // namespace tavrel
