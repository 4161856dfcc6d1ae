#pragma once

#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <variant>
#include <vector>

#include "game/world/script/runtime_request.h"

/// What a script waits for. The screen shows it and answers through the runner.
namespace tavrel::pending {

/// A text to read. The player presses a button after it unless something else follows at once.
struct Text {
    std::string text;
    bool prompt = true;    ///< with the arrow
    bool joy_wait = false; ///< waits for a button without the arrow
    bool at_once = false;  ///< not letter by letter
    int glyvane_wall = -1; ///< the text is a word on that wall of the ruins

    static void fields(auto& self, auto&& field) {
        field("text", self.text), field("prompt", self.prompt), field("joy_wait", self.joy_wait);
        field("at_once", self.at_once), field("glyvane_wall", self.glyvane_wall);
    }
};

struct Button {
    std::string command; ///< "waitbutton" or "promptbutton"

    static void fields(auto& self, auto&& field) { field("command", self.command); }
};

/// How a menu stands on the screen; Gen2WorldMenu knows what is usual where nothing is said.
struct MenuHeader {
    int selected = 1;                            ///< at first, from 1
    std::optional<int> flags;                    ///< of Gen2MenuBox
    std::optional<int> left, top, right, bottom; ///< tiles
    std::optional<int> rows, columns, spacing;

    static void fields(auto& self, auto&& field) {
        field("default", self.selected), field("data_flags", self.flags);
        field("left", self.left), field("top", self.top), field("right", self.right);
        field("bottom", self.bottom), field("rows", self.rows), field("columns", self.columns);
        field("spacing", self.spacing);
    }
};

/// Two answers, of which the first says yes.
struct Choice {
    std::string command; ///< who asks
    std::vector<std::string> choices = {"yes", "no"};
    std::string text;    ///< the question
    bool printed = true; ///< and whether it is shown already
    std::optional<MenuHeader> header = {};
    std::optional<int> contact = {}; ///< whose phone number is offered

    static void fields(auto& self, auto&& field) {
        field("command", self.command), field("choices", self.choices), field("text", self.text);
        field("printed", self.printed), field("header", self.header);
        field("contact", self.contact);
    }
};

/// One of several options.
struct Menu {
    enum class Kind { VERTICAL, GRID, SPINNER, ROOM };

    std::string command;
    Kind kind = Kind::VERTICAL;
    std::vector<std::string> options = {};
    MenuHeader header = {};
    std::string text; ///< stands above the menu
    bool printed = true;

    static void fields(auto& self, auto&& field) {
        field("command", self.command), field("menu_kind", self.kind);
        field("options", self.options), field("header", self.header), field("text", self.text);
        field("printed", self.printed);
    }
};
std::span<const std::string_view> enum_names(Menu::Kind);

/// Time has to pass, or somebody has to finish a movement or to arrive on another map. The
/// overworld ends it.
struct Wait {
    enum class For { FRAMES, MOVEMENT, SOUND, ARRIVAL };
    enum class Scene { NONE, LINK, HEAL_MACHINE, PALETTE_FADE, THYRWEN_SHRINE, HANG_UP };

    For what = For::FRAMES;
    int frames = 0;
    int object_index = NO_OBJECT; ///< who moves
    int channel = -1, sound = 0;  ///< SOUND: what has to end
    bool music = false;
    bool runs_the_map = false; ///< people walk on meanwhile
    bool is_heard = false;     ///< FRAMES: so long does a recorded cry last
    Scene scene = Scene::NONE; ///< what the screen shows meanwhile
    int machine_type = 0;      ///< of the healing machine

    static void fields(auto& self, auto&& field) {
        field("wait", self.what), field("frames", self.frames);
        field("object_index", self.object_index), field("runs_the_map", self.runs_the_map);
        field("channel", self.channel), field("sound", self.sound), field("music", self.music);
        field("kind", self.scene), field("machine_type", self.machine_type);
    }
};
std::span<const std::string_view> enum_names(Wait::For);
std::span<const std::string_view> enum_names(Wait::Scene);

} // namespace tavrel::pending

namespace tavrel {

/// The one thing that a script waits for.
struct Pending : std::variant<pending::Text, pending::Button, pending::Choice, pending::Menu,
                              pending::Wait, RuntimeRequest> {
    using variant::variant;
};

/// For mods and menus: "type" and the fields.
Record to_record(const Pending& pending);

} // namespace tavrel
