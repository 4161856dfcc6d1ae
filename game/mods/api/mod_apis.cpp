/*
 * Writes the manual for authors of mods out of the tables that hold the scripts' methods, and
 * turns results into answers. mod_manual() begins with a fixed introduction, walks mod_apis() by
 * object, topic and method, and then appends the rows of content_fields(), the pads and the steps
 * of move effects. A method or field that is added to its table thus appears in the page by
 * itself, while the prose in the string constants has to be kept true by hand. answer_fields() is
 * where a Result becomes the record that a script gets, and answer_result() is its short form for
 * a single id.
 */
#include "game/mods/api/mod_apis.h"

#include <array>
#include <numeric>
#include <ranges>

#include "game/battle/moves/effect_sequences.h"
#include "game/input/input_actions.h"
#include "game/mods/api/host_topics.h"
#include "game/mods/host/content_advice.h"

namespace tavrel {

namespace {

// Cannot be constexpr, since the spans are defined in other files and their values are unknown
// while this one is compiled. The table is filled at startup instead, which needs the spans to be
// ready by then; constinit sees to that for HOST_SETTINGS. The order is that of the chapters in
// the manual.
const ModTopic HOST_TOPICS[] = {
    {"General", HOST_GENERAL},
    {"Menus, pages and views", HOST_MENUS},
    {"Settings and controls", HOST_SETTINGS},
    {"Creatures, items, moves and texts", HOST_CHANGES},
    {"What happens in the game", HOST_EVENTS},
    {"What shall happen", HOST_REQUESTS},
    {"Rules", HOST_RULES},
};

constexpr const char* INTRODUCTION =
    R"(# Writing mods

A mod is a folder in `mods`, below your own things, with a `mod.json`:

    {"id": "night-lamp", "name": "Night lamp", "version": "1.0.0", "api_version": 60,
     "entry": "main.lua"}

It may also name `description`, `icon`, `dependencies` ({"other-mod": "^1.2.0"}), `games`
(["quenloe"]), `menu_path` (categories for its settings) and `pack`, a .zip that holds its files. The
entry is a script in Lua 5.4 that returns an object with `register`:

    local lamp = {}

    function lamp:register(host, mod)
        host:register_option({key = "light", label = "LIGHT", values = {1, 2, 3}})
        host:subscribe("world", function(result) print(result.status) end)
    end

    return lamp

Operations of objects that you hand over are called on the object: write them with a colon. What you
get is a copy of some data or one of the things below, whose methods are all that can be done with
it; `alive()` says whether it is still there. Cells are {x, y}. Registrations and requests answer
{ok=, reason=, detail=}. All mods share the ids of pages, rows and the like, and the first one to
take an id has it: begin yours with the id of your mod.

Scripts see the plain functions of Lua, `require` for the mod's own files, and `print`, which writes
to the program's log. They have no other files, no processes and no network. A call that fails or
takes too long is stopped: the log and the launcher name it, and the game goes on by its own rules.
A single operation of Lua cannot be stopped. A mod that hangs the program with one is off at the next
start, until the user switches it on again.

## Trying it out

- A changed script counts once the mod has been switched off and on in the launcher's list of mods,
  and at the next start.
- The log lies in `logs`, beside `mods`; the newest file is the running one. It holds what `print`
  says, what went wrong, and what was probably a slip: a field that no row has, a text where a number
  belongs. Registrations and patches that were refused also stand below the launcher's list. Requests
  and settings only answer, so that you can try them.
- `build/workbench play GAME out.png --mods=my-mod` plays without a window and prints all that.
- Events and contexts hold more than can be told here. Have a look at them:
  `for key, value in pairs(event) do print(key, value) end`
- To hand a mod on, pack its folder into a .zip: the launcher takes it from there.

## Numbers

Creatures, items, moves and maps have the numbers of the cartridge, and those differ from edition to
edition: a VELL BALL is 4 in one generation and 5 in the other. Ask for the name instead:

    local function find(data, kind, name)
        for number = 0, data:count(kind) do -- types count from 0, all others from 1
            local row = data[kind](data, number)
            if row and row.name == name then return number end
        end
    end
    local data = host:data() -- nil as long as no game is selected; register() runs then, too
    local ball = data and find(data, "item", "VELL BALL")

Badges count from 0, those of the first generation from 8: an icon {badge=0} shows nothing there.

## What saves hold

A save knows the creatures, items and moves that you add by their numbers, and it opens only while
each of them is there. So add them in `register()`, the same ones each time: saves are read before
anything else of a mod runs, and later a new one is refused. Never take a number back, nor give it to
something else. An update that no longer has item 300 closes every save with one; change what it is,
or take away the places where it is found. Trainers and types are in no save.

## Texts

Texts are found by their run and name: `data:text_runs()` and `data:text_names(run)` list them. Print
one before you change it. These marks may stand in it, and in yours:

- `\n` begins a new line, of up to 18 letters. The box shows two lines at once.
- `\u{E000}` waits for a button and begins a new page, `\u{E001}` waits and moves the text up by one
  line, `\u{E002}` moves it up at once, `\u{E003}` waits and clears the box.
- `<PLAYER>` is the player's name. `<RIVAL>`, `<USER>`, `<TARGET>` and `<ENEMY>` are names, too.
- `<RAM_D08C>`, `<NUM_D10C>` and `<BUFFER_0>` are names and numbers that the game puts there. Each text
  has its own: leave them as they are, or out.
- `\u{E004}` with the letter behind it is a sound that the text waits for, `\u{E005}` a cry, and
  `\u{E007}` a short pause.

Texts that you request have the same marks, but `<PLAYER>` is the only name in them. A list of texts
makes pages.
)";

// The line break at its start makes the empty line that Markdown wants between the last method and
// this heading. manual_of_rows() puts the fields, kind by kind, behind it.
constexpr const char* ROWS = R"(
## Rows

What `register_content`, `patch_content` and their like take. `data:species(25)` and its like show a
row as it is. A patch names only the fields that change; of a record it may name a part, a list it
replaces whole.
)";

// The fields whose help says "see below" mean this text, so it has to follow them. Sizes in the
// example: tiles = 5 is a side of 5 * 8 = 40 pixels, so `front` has 40 * 40 = 1600 numbers, and a
// strip for an icon has 64 * 8 = 512. The colour 0x3DFF is 31 + 32 * 15 + 1024 * 15.
constexpr const char* PICTURES = R"(
### A creature's looks

    host:register_content("species", 300, {
        name = "WICKLING",
        pics = {front = {tiles = 5, indices = front}, back = {tiles = 6, indices = back}},
        icon = 7,
        palette = {normal = {0x3DFF, 0x1084}, shiny = {0x7E10, 0x2108}},
    })

`tiles` is the side of a square picture, 1 to 7 tiles of 8 pixels. The first generation shows backs of
up to 4 tiles at twice their size, and larger ones as they are. The second has 6 tiles for a back: one
of 7 is made smaller. `indices` lists the pixels row by row, 0 for white, 1 and 2 for the two colours
of the palette, 3 for black. Without pictures nothing is seen.

`icon` is one of the cartridge's, 1 to 38, in the first generation to 16, or {indices = ...}: a strip
of eight tiles, 64 by 8 pixels, also row by row. The first four are one frame, from its upper left to
its lower right, the others the second. The first generation shows the left half twice, as in a
mirror. Icons have the colours of the list that they stand in, and 0 is seen through. On the map such
a creature looks like one of the cartridge's. It has no cry.

A colour is red + 32 * green + 1024 * blue, each from 0 to 31. Creatures of a first-generation
cartridge have `colors` instead, all four.

### Wild creatures

`slots` lists {species=, level=}, the most frequent first. The first generation has ten on each map.
The second has three in water, and in the grass three lists of seven: for morning, day and night.
)";

} // namespace

// Refers to HOST_TOPICS without reading it, which is why it can be constinit although that table
// is filled later, at startup.
constinit const ModApi MOD_HOST_API{"host", "What register(host, mod) gets.", HOST_TOPICS};

// The order here is the order of the manual's chapters. An API that is declared in the header but
// not listed here is missing from the page.
std::span<const ModApi* const> mod_apis() {
    // Static, because the span that is returned only points to the array and would outlive a local
    // one. Addresses of global objects are known to the compiler, so constexpr works although the
    // objects are defined in several files.
    static constexpr const ModApi* APIS[] = {
        &MOD_HOST_API,   &MOD_WORLD_API,  &MOD_DATA_API,    &MOD_SAVE_API,   &MOD_TURN_API,
        &MOD_BATTLE_API, &MOD_CANVAS_API, &MOD_EFFECTS_API, &MOD_ACTORS_API, &MOD_ENCOUNTERS_API};
    return APIS;
}

namespace {

/// "- `stats` {hp=, attack=}: 0 to 255 each"
std::string line_of(const ContentField& field) {
    std::string line = std::string("- `") + field.name + "`";
    // An empty text is told by its first character, so a field without parts or help needs "" and
    // must not hold a null pointer.
    line += *field.parts ? std::string(" {") + field.parts + "}" : "";
    line += *field.help ? std::string(": ") + field.help : "";
    // 0 means that no limit is told. A field with 10 and no help becomes "- `name`: up to 10
    // letters"; with a help, the limit goes on in the same sentence, without a second colon.
    if (field.letters > 0) {
        line += (*field.help ? " up to " : ": up to ") + std::to_string(field.letters) + " letters";
    }
    return line + "\n";
}

// A heading is written whenever the kind differs from that of the field before. The fields of one
// kind therefore have to stand together in content_fields(), or their heading would come twice.
// The name starts empty, so the first field opens a heading, too.
std::string manual_of_rows() {
    std::string page = ROWS;
    std::string_view kind;
    for (const ContentField& field : content_fields()) {
        if (name_of(field.kind) != kind) {
            kind = name_of(field.kind);
            page += "\n### " + std::string(kind) + "\n\n";
        }
        page += line_of(field);
    }
    return page + PICTURES;
}

// Takes enumerators as well as plain ints, since both are cast to an index. There is no check of
// the range: each step has to be a valid index of ENGINE_COMMANDS. Two steps give "`a`, `b`", and
// none give an empty text.
template <std::ranges::range Steps>
std::string named(const Steps& steps) {
    std::string names;
    for (const auto step : steps) {
        names += (names.empty() ? "`" : ", `") +
                 std::string(ENGINE_COMMANDS[static_cast<std::size_t>(step)]) + "`";
    }
    return names;
}

/// The steps that `register_move_effect` takes.
std::string manual_of_steps() {
    std::array<int, ENGINE_COMMAND_COUNT> all{};
    // Counts 0, 1, 2 and so on up to the last command, so that named() can list the whole table in
    // the way it lists the steps of a plain hit.
    std::iota(all.begin(), all.end(), 0);
    return "\n## Steps of move effects\n\nA plain hit does these, one after the other: " +
           named(plain_hit()) + ".\n\nAll that the engine knows: " + named(all) + ".\n";
}

// Writes each name behind its place in the list, as in "0 `a`, 1 `b`". The help of register_action
// sends its readers to "Pads, below", so the heading has to keep that name and stand behind the
// methods.
std::string manual_of_pads() {
    const auto numbered = [](std::span<const std::string_view> names) {
        std::string line;
        for (std::size_t i = 0; i < names.size(); ++i) {
            line += (i == 0 ? "" : ", ") + std::to_string(i) + " `" + std::string(names[i]) + "`";
        }
        return line;
    };
    return "\n## Pads\n\nButtons: " + numbered(VellInputActions::pad_button_names()) +
           ".\n\nAxes: " + numbered(VellInputActions::pad_axis_names()) + ".\n";
}

} // namespace

std::string mod_manual() {
    std::string page = INTRODUCTION;
    for (const ModApi* const api : mod_apis()) {
        page += std::string("\n## ") + api->name + "\n\n" + api->help + "\n";
        for (const ModTopic& topic : api->topics) {
            // A topic without a title gets an empty line alone. Markdown needs it there to begin
            // the list, and objects with a single topic need no heading.
            page += *topic.title ? std::string("\n### ") + topic.title + "\n\n" : "\n";
            for (const ModMethod& method : topic.methods) {
                // The form begins with its parenthesis, so name and form join without a space:
                // "host:option(key) -> value".
                page += std::string("- `") + api->name + ":" + method.name + method.form + "`";
                // Two spaces at the end of a line are a line break in Markdown, and the indent on
                // the next line keeps the help inside its list item.
                page += *method.help ? std::string("  \n  ") + method.help + "\n" : "\n";
            }
        }
    }
    return page + manual_of_rows() + manual_of_pads() + manual_of_steps();
}

// Without an id the answer has no "id" field at all, rather than an empty one.
void answer_result(ModCall& call, const Result& result, const std::string& id) {
    answer_fields(call, result, id.empty() ? Record() : Record{{"id", id}});
}

// The fields in `done` are added on success alone, so callers may build them before they know the
// outcome: a refusal goes out with just what to_record() gives. Where both have a field of the
// same name, the one from `done` replaces it.
void answer_fields(ModCall& call, const Result& result, const Record& done) {
    Record answer = result.to_record();
    if (result.ok) {
        for (const auto& [key, value] : done) {
            answer[key] = value;
        }
    }
    call.answer(answer);
}

} // namespace tavrel
