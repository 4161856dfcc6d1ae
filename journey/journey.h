#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/result.h"
#include "journey/traveller.h"
#include "test_game/test_services.h"

namespace tavrel {

class Gen2SaveData;
class Gen2SaveStore;

/// Plays the game from a text file, without a window. To what a `Traveller` understands it adds:
///
///     friend COBBLOCK          before the next: who has it sits at the other end of the cable
///     begin                    a new game, in the player's room
///     begin 24/4 9 14          or anywhere, with two creatures of one's own
///     begin 24/4 9 14 PEBBLET  and a third
///     begin 24/4 9 14 PEBBLET 24
///                              which has grown already
///     wait 60                  frames
///     later 30                 minutes of the day, at once
///     save                     and the game goes on from what was kept
///     resume                   goes on from there once more
///
/// Empty lines and those that begin with // are left out.
class Journey : public Seat {
public:
    explicit Journey(std::shared_ptr<const GameData> data);
    Journey(std::shared_ptr<const GameData> data, SoundPort& heard);
    ~Journey() override;

    /// Plays on. A failure names the line, and its message says what was seen instead.
    Result play(std::string_view lines);

    void end() { screen_.reset(); } ///< the game is left without saving

    bool has_begun() const { return screen_ != nullptr; }
    Gen2WorldScreen& screen() override { return *screen_; } ///< once a game has begun

    /// What the last line "save" has kept; null before one.
    const Gen2SaveData* kept() const { return kept_.get(); }

    void frame(Button held) override;
    void press(Button button) override;

    TestServices services;
    ModHooks* mods = nullptr;          ///< of games that begin from now on; may be missing
    std::function<void()> after_frame; ///< for whoever looks on

    /// Whether the game has waited for a sound in the last frame. A story counts no such frames, so
    /// it is the same with sound and without.
    std::function<bool()> waits_for_sound;

private:
    using Words = std::vector<std::string>;

    void single_frame(Button held);
    Result step(const std::string& line);
    Result befriend(const std::string& species);
    Result begin(const Words& words);
    Result save_and_go_on();
    Result resume();

    bool open(std::shared_ptr<Gen2SaveData> save, const WorldStart& start = {});
    WorldStage& stage() { return screen_->stage(); }

    std::shared_ptr<const GameData> data_;
    std::shared_ptr<Gen2SaveData> save_;
    std::unique_ptr<const Gen2SaveData> kept_;
    std::unique_ptr<Gen2SaveStore> store_; ///< null without a friend: nothing is written
    std::unique_ptr<Gen2WorldScreen> screen_;
    Traveller traveller_{*this};
};

/// A story with what came before it: its first line may say "after NAME", of a file beside it.
std::string read_story(const std::filesystem::path& file);

} // namespace tavrel
