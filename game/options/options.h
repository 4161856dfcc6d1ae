#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "game/core/bytes.h"
#include "game/core/handheld.h"
#include "game/core/record.h"
#include "game/input/binding.h"
#include "game/input/touch_layout.h"
#include "game/options/rules.h"

namespace tavrel {

/// All settings of the user, in one record that everybody shares.
///
/// Whoever edits it changes the fields in place and has Gen2OptionsStore save at once; whoever
/// reads takes a value when it is needed, so that a change is seen everywhere. Fields hold only
/// allowed values: parse() sees to it for files, editors offer nothing else.
class Gen2Options {
public:
    static constexpr int FORMAT_VERSION = 2;
    static constexpr double FRAME_SECONDS = 1.0 / FRAMES_PER_SECOND;

    static constexpr int TEXT_DELAY_FAST = 1, TEXT_DELAY_MED = 3, TEXT_DELAY_SLOW = 5;
    static constexpr std::array TEXT_DELAYS = {TEXT_DELAY_FAST, TEXT_DELAY_MED, TEXT_DELAY_SLOW};
    static constexpr int FRAME_COUNT = 8;
    static constexpr int EARPHONE_COUNT = 4;
    static constexpr std::array PRINTER_BRIGHTNESS = {0x00, 0x20, 0x40, 0x60, 0x7F};
    static constexpr int PRINTER_NORMAL_INDEX = 2;
    static constexpr int MAX_VOLUME = 10;
    static constexpr int MAX_ZOOM_STEP = 32;

    using Choices3 = std::array<std::string_view, 3>;
    static constexpr Choices3 VIDEO_MODES = {"windowed", "fullscreen", "borderless"};
    static constexpr Choices3 GAME_SPEEDS = {"normal", "double", "half"};
    static constexpr std::array GAME_SPEED_SCALES = {1.0, 2.0, 0.5};
    static constexpr std::array FPS_CHOICES = {0, 30, 60, 120, 144};
    static constexpr Choices3 SECOND_SCREENS = {"auto", "window", "off"};
    static constexpr std::array<std::string_view, 2> UI_THEMES = {"light", "dark"};
    static constexpr std::string_view TOUCH_AUTO = "auto", TOUCH_ALWAYS = "always";
    static constexpr std::string_view TOUCH_NEVER = "never";
    static constexpr Choices3 TOUCH_MODES = {TOUCH_AUTO, TOUCH_ALWAYS, TOUCH_NEVER};

    // The cartridge's own OPTION menu.
    int text_speed = 1; ///< 0 fast, 1 medium, 2 slow
    bool battle_scene = true;
    bool battle_style_set = false; ///< false: the player may switch before the next opponent
    bool stereo = false;
    int earphone = 0; ///< of the third first-generation edition: 0 mono, then its three modes
    int printer_brightness = PRINTER_NORMAL_INDEX;
    bool menu_account = true; ///< the START menu describes its entries
    int textbox_frame = 0;
    bool fast_text_delay = true; ///< false: every letter takes one frame, whatever the speed

    // The program's own.
    int music_volume = 7; ///< in tenths
    int sfx_volume = 7;
    std::string video_mode{VIDEO_MODES[0]};
    bool screen_fill = true;
    bool smooth_scroll = true;
    int zoom_step = 0;
    int max_fps = 0; ///< 0: as the display refreshes
    std::string second_screen{SECOND_SCREENS[0]};
    std::string game_speed{GAME_SPEEDS[0]};
    std::string ui_theme{UI_THEMES[0]};
    bool dev_cartridges = false;
    std::shared_ptr<Gen2Rules> rules = std::make_shared<Gen2Rules>(); ///< copied into new saves

    // Input.
    ControlScheme controls;
    ModControls mod_controls;
    std::string pad_layout;
    std::string touch_mode{TOUCH_AUTO};
    VellTouchLayout touch_layout;

    bool soft_reset_acknowledged = false; ///< the question has been answered once
    std::string last_played;              ///< the edition that the shelf opens on

    Gen2Options();
    Gen2Options(const Gen2Options&) = delete; // a copy would share the rule set, and nothing else
    Gen2Options& operator=(const Gen2Options&) = delete;
    Gen2Options(Gen2Options&&) = default;
    Gen2Options& operator=(Gen2Options&&) = default;

    /// Always a record: what is missing or not allowed gets its default or the nearest value.
    static Gen2Options parse(const Value& stored);
    Record to_dict() const;

    /// The cartridge's own option block of eight bytes.
    static constexpr int SOURCE_BLOCK_SIZE = 8;
    Bytes to_source_bytes() const;

    /// Takes the OPTION menu's settings from a block; false, and nothing changed, if it is short.
    bool apply_source_bytes(ByteView block);

    int text_delay_frames() const;    ///< handheld frames for each letter
    double text_reveal_speed() const; ///< letters in a second
    double speed_scale() const;       ///< of the game's frame rate

    /// The editions on the shelf, in its order.
    std::vector<std::string> offered_cartridges() const;
};

} // namespace tavrel
