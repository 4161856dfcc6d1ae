/*
 * Describes the whole settings page as data: sections of entries, each with its texts and, where
 * it edits something, a pair of functions that read and write the options. Small templates turn an
 * options field into such a pair, and the row builders put it together with a glyph, a label and
 * the choices. An entry knows its value only as the number of a choice, so the order of the
 * choices and the order of the values behind them must agree. The table is built once and then
 * only read.
 */
#include "game/launcher/settings/setting_rows.h"

#include <algorithm>

#include "game/input/input_labels.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

using Kind = SettingEntry::Kind;
using Effect = SettingEntry::Effect;
using Texts = std::vector<std::string>;

// The place is the choice number: 0 is false and 1 is true. Rows with words of their own, such as
// "Framed" and "Fill", use it too, so the word for true has to come second.
constexpr std::array OFF_ON = {false, true};

/// A field that holds one of some values.
template <auto FIELD, const auto& VALUES>
struct OneOf {
    // Finds the place of the field's value among VALUES. With smooth_scroll set, OFF_ON gives 1,
    // which the row shows as "Smooth". A value that isn't listed reads as 0 and stays in the
    // options until a choice is made.
    static int get(const Gen2Options& options) {
        const auto found = std::ranges::find(VALUES, options.*FIELD);
        return found == VALUES.end() ? 0 : static_cast<int>(found - VALUES.begin());
    }
    // The index isn't checked here. SettingsModel::choose() checks it against the number of
    // choices, so a row must not offer more choices than VALUES has.
    static void set(Gen2Options& options, int index) {
        options.*FIELD = VALUES[static_cast<std::size_t>(index)];
    }
};

/// A field that counts from 0.
template <int Gen2Options::*FIELD>
struct Count {
    // The choice number is the stored value itself, so the first choice must stand for 0. Text
    // speed "Slow" is the third choice and is stored as 2.
    static int get(const Gen2Options& options) { return options.*FIELD; }
    static void set(Gen2Options& options, int index) { options.*FIELD = index; }
};

// The mode lies behind options.rules and not in a field that OneOf could name, so it has its own
// pair of functions. This one reads the chosen mode, whatever single quirks have been set since.
int rules_mode(const Gen2Options& options) {
    const auto found = std::ranges::find(Gen2Rules::MODES, options.rules->mode());
    return found == Gen2Rules::MODES.end() ? 0 : static_cast<int>(found - Gen2Rules::MODES.begin());
}

void set_rules_mode(Gen2Options& options, int index) {
    options.rules->set_mode(Gen2Rules::MODES[static_cast<std::size_t>(index)]);
}

template <typename Identifiers>
Texts names(const Identifiers& identifiers) {
    Texts names;
    // Keeps the order of the identifiers, so the result can stand beside a OneOf over the same
    // list.
    std::ranges::transform(identifiers, std::back_inserter(names), capitalised);
    return names;
}

Texts numbered(int from, int to, const std::string& before = {}) {
    Texts texts;
    // Both ends are included: 0 to MAX_VOLUME makes MAX_VOLUME + 1 texts.
    for (int i = from; i <= to; ++i) {
        texts.push_back(before + std::to_string(i));
    }
    return texts;
}

// Has no get or set. SettingsModel::sections() attaches it to the entry right before it if that
// one has a value, and otherwise shows it as a line of its own; where a help stands therefore
// decides what it explains.
SettingEntry help(std::string text) {
    return {.text = std::move(text)};
}

// The text is a name for the page to go by, not words for the user.
SettingEntry part(std::string name) {
    return {.kind = Kind::PART, .text = std::move(name)};
}

// The Access argument is there only so that its type can be deduced; its static functions are
// stored as plain pointers. The glyph comes before the label in the parameters, but after the text
// in SettingEntry.
template <typename Access>
SettingEntry row(Kind kind, const char* glyph, const char* label, Texts choices, Access,
                 Effect effect = Effect::NONE) {
    return {kind, label, glyph, std::move(choices), Access::get, Access::set, effect};
}

template <typename Access>
SettingEntry choice(const char* glyph, const char* label, Texts choices, Access access,
                    Effect effect = Effect::NONE) {
    return row(Kind::CHOICE, glyph, label, std::move(choices), access, effect);
}

template <typename Access>
SettingEntry level(const char* glyph, const char* label, Texts choices, Access access) {
    return row(Kind::LEVEL, glyph, label, std::move(choices), access);
}

template <bool Gen2Options::*FIELD>
SettingEntry on_off(const char* glyph, const char* label, Effect effect = Effect::NONE) {
    // The texts are in the order of OFF_ON, as Kind::SWITCH demands.
    return row(Kind::SWITCH, glyph, label, {"Off", "On"}, OneOf<FIELD, OFF_ON>{}, effect);
}

// clang-format off
std::vector<SettingEntry> appearance() {
    using O = Gen2Options;
    // Both choices need more than storing: the theme has to be announced, and the controller
    // letters have to reach the input.
    return {
        choice("palette", "Theme", names(O::UI_THEMES), OneOf<&O::ui_theme, O::UI_THEMES>{}, Effect::THEME),
        choice("pad", "Controller letters", names(InputLabels::PAD_LAYOUTS),
               OneOf<&O::pad_layout, InputLabels::PAD_LAYOUTS>{}, Effect::INPUT),
        help("Every button this launcher names is drawn with the letter your own pad prints. Auto reads the pad "
             "that is plugged in; Dromally puts A to the right, and Xbox puts it at the bottom."),
    };
}

std::vector<SettingEntry> application() {
    using O = Gen2Options;
    // Where names() and OneOf share a list, a new value there needs no change here. The frame
    // rates are written out by hand, so they must match O::FPS_CHOICES in number and order, with
    // "Display" for its first value.
    return {
        level("volume", "Music volume", numbered(0, O::MAX_VOLUME), Count<&O::music_volume>{}),
        level("volume", "Sound volume", numbered(0, O::MAX_VOLUME), Count<&O::sfx_volume>{}),
        choice("display", "Window", names(O::VIDEO_MODES), OneOf<&O::video_mode, O::VIDEO_MODES>{}),
        choice("display", "Screen", {"Framed", "Fill"}, OneOf<&O::screen_fill, OFF_ON>{}),
        help("Fill gives every screen the whole window instead of black bars. The overworld draws the connected "
             "maps around this one; every other screen carries its own background out to the edge. Menus and boxes "
             "stay where the hardware put them. Zoom with + and - while walking."),
        choice("display", "Scrolling", {"Hardware", "Smooth"}, OneOf<&O::smooth_scroll, OFF_ON>{}),
        help("The overworld moves two pixels at a time, once every two frames, which is what a Vesko did and what "
             "its screen smeared over. Smooth draws the frame in between, so the map moves a pixel a frame and lands "
             "on the same pixel the hardware did. Nothing in the game is timed differently either way."),
        choice("display", "Second screen", names(O::SECOND_SCREENS), OneOf<&O::second_screen, O::SECOND_SCREENS>{}),
        help("A handheld with a lower panel gets the map, the team, the pack, the Velldex and the trainer card on it, "
             "with a row of tabs to pick between them. It is a view: nothing on it takes a button, and a page appears "
             "only once the START menu would have offered it. Window opens the same panel in a desktop window "
             "instead. A change takes effect at the next start."),
        choice("speed", "Game speed", names(O::GAME_SPEEDS), OneOf<&O::game_speed, O::GAME_SPEEDS>{}),
        choice("speed", "Frame rate", {"Display", "30", "60", "120", "144"}, OneOf<&O::max_fps, O::FPS_CHOICES>{}),
        help("Display draws one frame per refresh, which is the only setting whose frames each reach the panel once. "
             "A number below the panel's own rate is a sleep and not a refresh, so the same picture is shown for one "
             "refresh, then three, then two, and walking stutters however even the game is underneath. Pick one only "
             "to save battery."),
    };
}

std::vector<SettingEntry> controls() {
    using O = Gen2Options;
    // The parts stand for controls that have models of their own; only the touch mode is an
    // ordinary row here.
    return {
        help("Keyboard, controller and the on-screen buttons all press the same eight."),
        part("bindings"),
        part("mod_bindings"),
        choice("touch", "On-screen buttons", {"Automatic", "Always", "Never"}, OneOf<&O::touch_mode, O::TOUCH_MODES>{},
               Effect::INPUT),
        help("Automatic shows them while you are using the touchscreen. If you turn them off and need them back, tap "
             "the game screen three times quickly."),
        part("control_actions"),
    };
}

std::vector<SettingEntry> gameplay() {
    // The three names must follow the order of Gen2Rules::MODES, since rules_mode() and
    // set_rules_mode() work with places in it. The last help comes after a part, which has no
    // value, so it is shown by itself and not attached to "Bugs".
    return {
        help("Generation II shipped with bugs, and this port can play them either way. A run keeps the rules it was "
             "created with, so changing these affects the next new game rather than a save already in progress."),
        {Kind::CHOICE, "Bugs", "bug", {"Current", "Vanilla", "QoL"}, rules_mode, set_rules_mode},
        part("quirks"),
        help("Vanilla, Hard and Brennock are picked when you start a new game, on the save screen. A run keeps the one "
             "it was created with for good."),
    };
}

std::vector<SettingEntry> in_game() {
    using O = Gen2Options;
    // Text frames are stored from 0 but named from 1: a stored 0 is shown as "Type 1". The choices
    // on Count fields rely on their order in the same way, so "Lightest" is 0 and "Darkest" is 4.
    return {
        help("These are the cartridge's own OPTION menu, kept as the same bytes."),
        choice("text", "Text speed", {"Fast", "Mid", "Slow"}, Count<&O::text_speed>{}),
        on_off<&O::battle_scene>("sparkle", "Battle scene"),
        choice("pad", "Battle style", {"Shift", "Set"}, OneOf<&O::battle_style_set, OFF_ON>{}),
        choice("volume", "Sound", {"Mono", "Stereo"}, OneOf<&O::stereo, OFF_ON>{}),
        level("text", "Text frame", numbered(1, O::FRAME_COUNT, "Type "), Count<&O::textbox_frame>{}),
        on_off<&O::menu_account>("text", "Menu account"),
        choice("display", "Print", {"Lightest", "Lighter", "Normal", "Darker", "Darkest"},
               Count<&O::printer_brightness>{}),
        help("Print sets the Vesko Printer's darkness. Nothing here can print, so this only keeps the byte the "
             "cartridge stored."),
    };
}

std::vector<SettingEntry> advanced() {
    // The titles are put into the help when the table is built, so they stay as they were at that
    // moment.
    return {
        on_off<&Gen2Options::dev_cartridges>("bug", "Dev cartridges", Effect::CARTRIDGES),
        help("Puts the cartridges still being built on the shelf: " + RomRegistry::titles_of(RomRegistry::dev_ids()) +
             ". Their dumps are recognised, and nothing past that works yet."),
    };
}
// clang-format on

} // namespace

const std::vector<SettingSection>& setting_sections() {
    // Built at the first call and constant from then on. SettingsModel keeps pointers to these
    // entries and numbers them by their order, so a row put in between shifts the numbers of all
    // that follow.
    static const std::vector<SettingSection> SECTIONS = {
        {"look", "Appearance", "palette", appearance()},
        {"app", "Application", "display", application()},
        {"controls", "Controls", "pad", controls()},
        {"rules", "Gameplay", "sparkle", gameplay()},
        {"game", "In game", "text", in_game()},
        {"advanced", "Advanced", "settings", advanced()},
    };
    return SECTIONS;
}

std::string capitalised(std::string_view identifier) {
    std::string name(identifier);
    // Only a small ASCII letter is raised, without regard to the locale. An empty text or one that
    // starts with a digit comes back unchanged.
    if (!name.empty() && name[0] >= 'a' && name[0] <= 'z') {
        name[0] = static_cast<char>(name[0] - 'a' + 'A');
    }
    return name;
}

} // namespace tavrel
