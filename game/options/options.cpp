/*
 * Carries the user's settings between the shared fields, a stored record and the cartridge's
 * option block. One list, each_setting(), names every stored field with its key and limits;
 * parse() walks it with Reading and to_dict() with Writing, so both directions agree on keys. The
 * block has a separate pair of methods that must mirror each other bit for bit, and it covers only
 * a part of the settings. The last methods derive speeds and the shelf's editions from the fields.
 */
#include "game/options/options.h"

#include <algorithm>

#include "game/input/input_actions.h"
#include "game/input/input_labels.h"
#include "game/rom/rom_registry.h"

namespace tavrel {

namespace {

// The cartridge's option block.
constexpr int OFFSET_OPTIONS = 0;
constexpr int OFFSET_TEXTBOX_FRAME = 2;
constexpr int OFFSET_TEXTBOX_FLAGS = 3;
constexpr int OFFSET_PRINTER = 4;
constexpr int OFFSET_OPTIONS2 = 5;
// The low three bits hold the delay itself in frames (1, 3 or 5), not the index in text_speed.
constexpr int TEXT_DELAY_MASK = 7;
constexpr int STEREO = 1 << 5;
constexpr int BATTLE_SET = 1 << 6;
constexpr int BATTLE_SCENE_OFF = 1 << 7;
constexpr int FAST_TEXT_DELAY = 1 << 0;
constexpr int MENU_ACCOUNT = 1 << 0;

struct Range {
    int low, high;
};

/// Where every setting stands: its key, its field and, unless its type says all, the values that it
/// may have.
void each_setting(auto& o, const auto& setting) {
    using Options = Gen2Options;
    constexpr Range VOLUME{0, Options::MAX_VOLUME};
    setting("text_speed", o.text_speed, Range{0, 2});
    setting("battle_scene", o.battle_scene);
    setting("battle_style_set", o.battle_style_set);
    setting("stereo", o.stereo);
    setting("earphone", o.earphone, Range{0, Options::EARPHONE_COUNT - 1});
    setting("printer_brightness", o.printer_brightness,
            Range{0, static_cast<int>(Options::PRINTER_BRIGHTNESS.size()) - 1});
    setting("menu_account", o.menu_account);
    setting("textbox_frame", o.textbox_frame, Range{0, Options::FRAME_COUNT - 1});
    setting("fast_text_delay", o.fast_text_delay);
    setting("music_volume", o.music_volume, VOLUME);
    setting("sfx_volume", o.sfx_volume, VOLUME);
    setting("video_mode", o.video_mode, Options::VIDEO_MODES);
    setting("screen_fill", o.screen_fill);
    setting("smooth_scroll", o.smooth_scroll);
    setting("zoom_step", o.zoom_step, Range{-Options::MAX_ZOOM_STEP, Options::MAX_ZOOM_STEP});
    setting("max_fps", o.max_fps, Options::FPS_CHOICES);
    setting("second_screen", o.second_screen, Options::SECOND_SCREENS);
    setting("game_speed", o.game_speed, Options::GAME_SPEEDS);
    setting("ui_theme", o.ui_theme, Options::UI_THEMES);
    setting("dev_cartridges", o.dev_cartridges);
    // Passes the rule set and not its pointer, so reading fills the object that o.rules already
    // points to.
    setting("rules", *o.rules);
    setting("controls", o.controls);
    setting("mod_controls", o.mod_controls);
    setting("pad_layout", o.pad_layout, InputLabels::PAD_LAYOUTS);
    setting("touch_mode", o.touch_mode, Options::TOUCH_MODES);
    setting("touch_layout", o.touch_layout);
    setting("soft_reset_acknowledged", o.soft_reset_acknowledged);
    setting("last_played", o.last_played);
}

/// Takes the settings of a record: what is missing or not allowed gets its default or the nearest
/// value.
struct Reading {
    const Record& row;

    // The field's present value is the fallback, so the defaults must be in place before a Reading
    // runs.
    void operator()(std::string_view key, bool& flag) const { flag = flag_of(row, key, flag); }
    void operator()(std::string_view key, std::string& text) const { text = text_of(row, key); }
    // A stored music_volume of 15 becomes 10, and one of -3 becomes 0.
    void operator()(std::string_view key, int& number, Range range) const {
        number = std::clamp(small_int_of(row, key, number), range.low, range.high);
    }
    /// The stored choice, or the first one for anything else.
    void operator()(std::string_view key, std::string& chosen, const auto& choices) const {
        const auto found = std::ranges::find(choices, text_of(row, key));
        // The first entry of a list stands in for unknown text, so reordering a list changes what
        // a damaged setting turns into.
        chosen = std::string(found == choices.end() ? choices[0] : *found);
    }
    void operator()(std::string_view key, int& cap,
                    const decltype(Gen2Options::FPS_CHOICES)& choices) const {
        // In a record of format 1 a stored 60 becomes 0; in one of format 2 it stays 60, because
        // there it was chosen. A cap that is not offered, such as 59, becomes 0 in both.
        const std::int64_t stored = int_of(row, key);
        // 60 was the first version's default, when there was no way to follow the display.
        const bool was_default = stored == 60 && int_of(row, "format_version") < 2;
        const auto found = std::ranges::find(choices, stored);
        cap = was_default || found == choices.end() ? choices[0] : *found;
    }

    void operator()(std::string_view key, Gen2Rules& rules) const {
        rules = Gen2Rules::parse(part(key));
    }
    void operator()(std::string_view key, ControlScheme& controls) const {
        controls = VellInputActions::sanitize(part(key));
    }
    void operator()(std::string_view key, ModControls& controls) const {
        controls = VellInputActions::sanitize_mod_controls(part(key));
    }
    void operator()(std::string_view key, VellTouchLayout& layout) const {
        layout = VellTouchLayout::parse(part(key));
    }

private:
    Value part(std::string_view key) const { return record_of(row, key); }
};

// Writes each field as it stands, without clamping. The allowed values are accepted and ignored,
// so that the calls in each_setting() fit this visitor as well as Reading.
struct Writing {
    Record& row;

    void operator()(std::string_view key, const auto& value, const auto&... /*allowed*/) const {
        row[key] = stored(value);
    }

private:
    // The field's type picks the overload. A setting of a new type needs one here and an
    // operator() in Reading.
    static Value stored(bool flag) { return flag; }
    static Value stored(int number) { return number; }
    static Value stored(const std::string& text) { return Value(text); }
    static Value stored(const Gen2Rules& rules) { return rules.to_dict(); }
    static Value stored(const ControlScheme& controls) {
        return VellInputActions::to_dict(controls);
    }
    static Value stored(const ModControls& controls) { return VellInputActions::to_dict(controls); }
    static Value stored(const VellTouchLayout& layout) { return layout.to_dict(); }
};

} // namespace

Gen2Options::Gen2Options()
    : controls(VellInputActions::defaults()), pad_layout(InputLabels::PAD_LAYOUT_AUTO) {}

Gen2Options Gen2Options::parse(const Value& stored) {
    // Starts from the constructor's defaults, which Reading falls back on for flags and ranged
    // numbers.
    Gen2Options options;
    each_setting(options, Reading{as_record(stored)});
    return options;
}

Record Gen2Options::to_dict() const {
    // The version is no setting and so is not in each_setting(). It has to be written, since the
    // reading of max_fps depends on it.
    Record row{{"format_version", FORMAT_VERSION}};
    each_setting(*this, Writing{row});
    return row;
}

// Fills offsets 0 and 2 to 5; the others stay as the new block has them. Numbers are clamped again
// because editors change the fields in place, and text_speed and printer_brightness are used as
// indexes here.
Bytes Gen2Options::to_source_bytes() const {
    Bytes block(SOURCE_BLOCK_SIZE);
    const auto put = [&](int offset, int value) {
        block[static_cast<std::size_t>(offset)] = static_cast<std::uint8_t>(value);
    };
    // The scene bit is inverted: set means off. Slow text with stereo on, the scene off and the
    // style not set gives 5 + 32 + 128 = 165.
    put(OFFSET_OPTIONS, TEXT_DELAYS[static_cast<std::size_t>(std::clamp(text_speed, 0, 2))] |
                            (battle_scene ? 0 : BATTLE_SCENE_OFF) |
                            (battle_style_set ? BATTLE_SET : 0) | (stereo ? STEREO : 0));
    put(OFFSET_TEXTBOX_FRAME, std::clamp(textbox_frame, 0, FRAME_COUNT - 1));
    put(OFFSET_TEXTBOX_FLAGS, fast_text_delay ? FAST_TEXT_DELAY : 0);
    const int darkest = static_cast<int>(PRINTER_BRIGHTNESS.size()) - 1;
    put(OFFSET_PRINTER,
        PRINTER_BRIGHTNESS[static_cast<std::size_t>(std::clamp(printer_brightness, 0, darkest))]);
    put(OFFSET_OPTIONS2, menu_account ? MENU_ACCOUNT : 0);
    return block;
}

bool Gen2Options::apply_source_bytes(ByteView block) {
    // Checked before any field is touched, so a short block leaves the settings as they were.
    // Bytes beyond the eighth are ignored.
    if (block.size() < SOURCE_BLOCK_SIZE) {
        return false;
    }
    const int options = block[OFFSET_OPTIONS];
    const int delay = options & TEXT_DELAY_MASK;
    // Only the exact delays 1 and 5 mean fast and slow; everything else, such as 0 or 7, is read
    // as medium.
    text_speed = delay == TEXT_DELAY_FAST ? 0 : delay == TEXT_DELAY_SLOW ? 2 : 1;
    battle_scene = (options & BATTLE_SCENE_OFF) == 0;
    battle_style_set = (options & BATTLE_SET) != 0;
    stereo = (options & STEREO) != 0;
    // The mask works as a range check because FRAME_COUNT is a power of two. It wraps where
    // to_source_bytes() clamps: a stored 9 becomes frame 1.
    textbox_frame = block[OFFSET_TEXTBOX_FRAME] & (FRAME_COUNT - 1);
    fast_text_delay = (block[OFFSET_TEXTBOX_FLAGS] & FAST_TEXT_DELAY) != 0;
    // The top bit is dropped before the search, so 0xE0 is found as 0x60, index 3. A value not in
    // the table gives the normal brightness.
    const auto printer = std::ranges::find(PRINTER_BRIGHTNESS, block[OFFSET_PRINTER] & 0x7F);
    printer_brightness = printer == PRINTER_BRIGHTNESS.end()
                             ? PRINTER_NORMAL_INDEX
                             : static_cast<int>(printer - PRINTER_BRIGHTNESS.begin());
    menu_account = (block[OFFSET_OPTIONS2] & MENU_ACCOUNT) != 0;
    return true;
}

// text_speed counts only while fast_text_delay is set: the delays are then 1, 3 and 5 frames. The
// result is never 0, which text_reveal_speed() needs for its division.
int Gen2Options::text_delay_frames() const {
    return fast_text_delay ? TEXT_DELAYS[static_cast<std::size_t>(std::clamp(text_speed, 0, 2))]
                           : 1;
}

double Gen2Options::text_reveal_speed() const {
    return 1.0 / FRAME_SECONDS / text_delay_frames();
}

double Gen2Options::speed_scale() const {
    // GAME_SPEEDS and GAME_SPEED_SCALES are matched by position: "half" is found at index 2 and
    // gives 0.5. Both must keep the same order. An unknown name runs at normal speed.
    const auto found = std::ranges::find(GAME_SPEEDS, game_speed);
    return found == GAME_SPEEDS.end()
               ? 1.0
               : GAME_SPEED_SCALES[static_cast<std::size_t>(found - GAME_SPEEDS.begin())];
}

std::vector<std::string> Gen2Options::offered_cartridges() const {
    return RomRegistry::offered(dev_cartridges);
}

} // namespace tavrel
