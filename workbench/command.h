#pragma once

#include <algorithm>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/files/folders.h"
#include "game/core/files/launch.h"
#include "game/core/picture.h"
#include "game/core/record.h"
#include "game/data/game_data.h"
#include "game/data/game_library.h"
#include "game/data/records/map_place.h"
#include "game/import/cache/imported_dumps.h"
#include "game/input/button.h"
#include "game/rom/edition_facts.h"
#include "game/world/catalogue/catalog.h"

namespace tavrel::workbench {

/// The button of that name, or NONE for "wait" and for nothing. Any other word is a Refusal.
Button button_or_wait(const std::string& name);

/// A size written like 390x844; `otherwise` for no text.
Size size_of(const std::string& text, Size otherwise);

/// A cell of a map written like 24/3,12,30: group, map, column, row.
struct Spot {
    MapId map;
    Cell cell;
};
std::optional<Spot> spot_of(const std::string& text);

/// Thrown where a command cannot go on; its message becomes the answer.
struct Refusal : std::runtime_error {
    using std::runtime_error::runtime_error;
};

/// Refuses what is no edition, and tells which there are.
void check_edition(const std::string& id);

/// What a command is given: as many arguments as it asks for, and the user data folder.
struct Call {
    const std::vector<std::string>& arguments;
    const Folders& folders;
    const Launch& launch; ///< for options of its own: launch.value_of("--frames")

    /// Such an option with a number, held between 0 and `most`.
    int number(std::string_view option, int usual, int most = 1'000'000) const;

    /// --scale, how large a picture is written.
    int scale() const { return std::clamp(number("--scale", 1), 1, 8); }

    /// --size, a window's; the handheld's screen if nothing is said.
    Size window() const { return size_of(launch.value_of("--size"), {160, 144}); }
};

/// The cartridges that a command can play. They live as long as this. A name that nobody knows is a
/// Refusal, so there always is one.
struct Games {
    explicit Games(const Call& asked)
        : call(asked),
          facts(read_facts(call.folders)),
          library(call.folders, facts, world_catalogs()) {}

    /// The cartridge that is asked for, or else our own country as that edition.
    std::shared_ptr<GameData> called(const std::string& name);

    /// The one that --game names, or the first that has been imported, or else our own country.
    std::shared_ptr<GameData> any();

    const Call& call;
    const EditionFacts facts;
    GameLibrary library; ///< those that have been imported
};

/// Something that a command is told besides its arguments. One that stands in no list is refused.
struct Option {
    std::string_view form; ///< an example: "--frames 60", or "--mods=" if only this way will do
    std::string_view what;
};

// Those of many commands.
inline constexpr Option SCALE{"--scale 3", "how large each pixel is written"},
    SIZE{"--size 320x208", "shows it as a window of that size does, which is filled"},
    HEARD{"--heard OUT.wav", "writes what is heard, and tells it"},
    CLOCK{"--clock=18:30", "stops the clock at that time"},
    MODS{"--mods=", "with all mods of the data folder; --mods=a,b with these"};

/// A command's own options, and those of whatever keeps a Film.
std::vector<Option> filming(std::vector<Option> own);

/// A command of the workbench. It answers with a record whose "ok" decides the exit status; a
/// command with more to say prints further records on its way.
///
/// Each command has a file of its own in this folder, which puts it into the table:
///
///     const Registered LOOK{{"look", "NAME OUT.png", "Draws a ...", {SCALE}, look}};
struct Command {
    std::string_view name;
    std::string_view arguments; ///< one word for each; those in [brackets] may be left out
    std::string_view what;      ///< one line for the list of commands
    std::vector<Option> options;
    Record (*run)(const Call& call);
    bool keeps_data = false; ///< writes what later calls need: refuses to run without --home
    bool own_text = false;   ///< prints a text of its own, and a record only if it fails
};

struct Registered {
    explicit Registered(const Command& command);
};

/// All commands by name.
std::vector<Command> commands();

/// Prints one record as one line of JSON.
void print(const Record& record);

/// Writes a picture as PNG, each pixel so many wide and high; "ok", and "picture", "width" and
/// "height" or a message.
Record write_picture(const Picture& picture, const std::string& path, int scale = 1);

} // namespace tavrel::workbench
