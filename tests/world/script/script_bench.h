#pragma once

#include <deque>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/random.h"
#include "game/world/script/script_runner.h"
#include "game/world/state/world_state.h"
#include "test_game/test_scripts.h"

namespace tavrel {

class Gen2ContentOverlay;

/// Runs scripts that are written in plain lines, on a cartridge in memory, with a player who does
/// as he is told:
///
///     ScriptBench bench("script guard\n    greet\n    say\n        Halt!\n    bye\n");
///     EXPECT_THAT(bench.play("guard"), ElementsAre("Halt!", "(waitbutton)"));
///
/// writing_scripts.md of the cartridge kit explains the lines. What play() answers is what a player
/// sees, hears and is asked, one entry each.
class ScriptBench {
public:
    static constexpr int BANK = SCRIPT_BANK;

    explicit ScriptBench(std::string_view scripts, std::string_view edition = "quenloe");

    TestGameBuilder cartridge; ///< to be changed before the first run

    /// Texts of the cartridge's special routines, each saying its own name.
    void add_words(std::string_view run, std::initializer_list<std::string_view> names);

    // Before each run.
    ScriptRequest request;
    std::deque<int> choices; ///< rows for questions and menus, NO for turning away; then row 0
    std::map<std::string, RuntimeAnswer, std::less<>> answers; ///< by kind; else the usual one
    Random* random = nullptr;

    static constexpr int NO = -1;

    std::vector<std::string> play(std::string_view script);

    /// The same for a request that names no script.
    std::vector<std::string> play();

    /// The place of something in the script's lines.
    int address(std::string_view name);

    const GameData& data();
    Gen2ContentOverlay& content(); ///< for what mods change

    /// Another script by its bytes. The cartridge is opened anew.
    void add_script(int bank, int address, Bytes bytes);

    // After a run.
    Gen2WorldState state;
    ScriptResult result;               ///< the last one
    std::vector<ScriptEvent> events;   ///< all of the run
    std::vector<RuntimeRequest> asked; ///< likewise

    /// The last event of a kind, or null.
    template <typename Event>
    const Event* last() const {
        for (auto event = events.rbegin(); event != events.rend(); ++event) {
            if (const Event* found = event->as<Event>()) {
                return found;
            }
        }
        return nullptr;
    }

private:
    ScriptResult answer(Gen2WorldScriptRunner& runner, const Pending& pending,
                        std::vector<std::string>& seen);

    Record special_text_;
    std::string scripts_;
    std::map<std::string, int, std::less<>> addresses_;
    std::optional<TestGame> game_;
};

/// A party of one member for each species.
SharedPartySummary party_of(std::initializer_list<int> species);

} // namespace tavrel
