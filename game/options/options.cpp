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
constexpr int TEXT_DELAY_MASK = 7;
constexpr int STEREO = 1 << 5;
constexpr int BATTLE_SET = 1 << 6;
constexpr int BATTLE_SCENE_OFF = 1 << 7;
constexpr int FAST_TEXT_DELAY = 1 << 0;
constexpr int MENU_ACCOUNT = 1 << 0;

int clamped(const Record& row, std::string_view key, int fallback, int low, int high) {
    return std::clamp(small_int_of(row, key, fallback), low, high);
}

/// The stored choice, or the first one for anything else.
template <typename Choices>
std::string choice(const Record& row, std::string_view key, const Choices& choices) {
    const auto found = std::ranges::find(choices, text_of(row, key));
    return std::string(found == choices.end() ? choices[0] : *found);
}

int frame_cap(const Record& row) {
    const std::int64_t cap = int_of(row, "max_fps");
    // 60 was the first version's default, when there was no way to follow the display.
    if (cap == 60 && int_of(row, "format_version") < 2) {
        return 0;
    }
    return std::ranges::find(Gen2Options::FPS_CHOICES, cap) == Gen2Options::FPS_CHOICES.end()
               ? 0
               : static_cast<int>(cap);
}

} // namespace

Gen2Options::Gen2Options()
    : controls(VellInputActions::defaults()), pad_layout(InputLabels::PAD_LAYOUT_AUTO) {}

Gen2Options Gen2Options::parse(const Value& stored) {
    const Record& row = as_record(stored);
    Gen2Options o;
    o.text_speed = clamped(row, "text_speed", o.text_speed, 0, 2);
    o.battle_scene = flag_of(row, "battle_scene", o.battle_scene);
    o.battle_style_set = flag_of(row, "battle_style_set", o.battle_style_set);
    o.stereo = flag_of(row, "stereo", o.stereo);
    o.earphone = clamped(row, "earphone", o.earphone, 0, EARPHONE_COUNT - 1);
    o.printer_brightness = clamped(row, "printer_brightness", o.printer_brightness, 0,
                                   static_cast<int>(PRINTER_BRIGHTNESS.size()) - 1);
    o.menu_account = flag_of(row, "menu_account", o.menu_account);
    o.textbox_frame = clamped(row, "textbox_frame", o.textbox_frame, 0, FRAME_COUNT - 1);
    o.fast_text_delay = flag_of(row, "fast_text_delay", o.fast_text_delay);
    o.music_volume = clamped(row, "music_volume", o.music_volume, 0, MAX_VOLUME);
    o.sfx_volume = clamped(row, "sfx_volume", o.sfx_volume, 0, MAX_VOLUME);
    o.video_mode = choice(row, "video_mode", VIDEO_MODES);
    o.screen_fill = flag_of(row, "screen_fill", o.screen_fill);
    o.smooth_scroll = flag_of(row, "smooth_scroll", o.smooth_scroll);
    o.zoom_step = clamped(row, "zoom_step", o.zoom_step, -MAX_ZOOM_STEP, MAX_ZOOM_STEP);
    o.max_fps = frame_cap(row);
    o.second_screen = choice(row, "second_screen", SECOND_SCREENS);
    o.game_speed = choice(row, "game_speed", GAME_SPEEDS);
    o.ui_theme = choice(row, "ui_theme", UI_THEMES);
    o.dev_cartridges = flag_of(row, "dev_cartridges", o.dev_cartridges);
    *o.rules = Gen2Rules::parse(Value(record_of(row, "rules")));
    o.controls = VellInputActions::sanitize(Value(record_of(row, "controls")));
    o.mod_controls = VellInputActions::sanitize_mod_controls(Value(record_of(row, "mod_controls")));
    o.pad_layout = choice(row, "pad_layout", InputLabels::PAD_LAYOUTS);
    o.touch_mode = choice(row, "touch_mode", TOUCH_MODES);
    o.touch_layout = VellTouchLayout::parse(Value(record_of(row, "touch_layout")));
    o.soft_reset_acknowledged = flag_of(row, "soft_reset_acknowledged");
    o.last_played = text_of(row, "last_played");
    return o;
}

Record Gen2Options::to_dict() const {
    return {{"format_version", FORMAT_VERSION},
            {"text_speed", text_speed},
            {"battle_scene", battle_scene},
            {"battle_style_set", battle_style_set},
            {"stereo", stereo},
            {"earphone", earphone},
            {"printer_brightness", printer_brightness},
            {"menu_account", menu_account},
            {"textbox_frame", textbox_frame},
            {"fast_text_delay", fast_text_delay},
            {"music_volume", music_volume},
            {"sfx_volume", sfx_volume},
            {"video_mode", video_mode},
            {"screen_fill", screen_fill},
            {"smooth_scroll", smooth_scroll},
            {"zoom_step", zoom_step},
            {"max_fps", max_fps},
            {"second_screen", second_screen},
            {"game_speed", game_speed},
            {"ui_theme", ui_theme},
            {"dev_cartridges", dev_cartridges},
            {"rules", rules->to_dict()},
            {"controls", VellInputActions::to_dict(controls)},
            {"mod_controls", VellInputActions::to_dict(mod_controls)},
            {"pad_layout", pad_layout},
            {"touch_mode", touch_mode},
            {"touch_layout", touch_layout.to_dict()},
            {"soft_reset_acknowledged", soft_reset_acknowledged},
            {"last_played", last_played}};
}

Bytes Gen2Options::to_source_bytes() const {
    Bytes block(SOURCE_BLOCK_SIZE);
    const auto put = [&](int offset, int value) {
        block[static_cast<std::size_t>(offset)] = static_cast<std::uint8_t>(value);
    };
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
    if (block.size() < SOURCE_BLOCK_SIZE) {
        return false;
    }
    const int options = block[OFFSET_OPTIONS];
    const int delay = options & TEXT_DELAY_MASK;
    text_speed = delay == TEXT_DELAY_FAST ? 0 : delay == TEXT_DELAY_SLOW ? 2 : 1;
    battle_scene = (options & BATTLE_SCENE_OFF) == 0;
    battle_style_set = (options & BATTLE_SET) != 0;
    stereo = (options & STEREO) != 0;
    textbox_frame = block[OFFSET_TEXTBOX_FRAME] & (FRAME_COUNT - 1);
    fast_text_delay = (block[OFFSET_TEXTBOX_FLAGS] & FAST_TEXT_DELAY) != 0;
    const auto printer = std::ranges::find(PRINTER_BRIGHTNESS, block[OFFSET_PRINTER] & 0x7F);
    printer_brightness = printer == PRINTER_BRIGHTNESS.end()
                             ? PRINTER_NORMAL_INDEX
                             : static_cast<int>(printer - PRINTER_BRIGHTNESS.begin());
    menu_account = (block[OFFSET_OPTIONS2] & MENU_ACCOUNT) != 0;
    return true;
}

int Gen2Options::text_delay_frames() const {
    return fast_text_delay ? TEXT_DELAYS[static_cast<std::size_t>(std::clamp(text_speed, 0, 2))]
                           : 1;
}

double Gen2Options::text_reveal_speed() const {
    return 1.0 / FRAME_SECONDS / text_delay_frames();
}

double Gen2Options::speed_scale() const {
    const auto found = std::ranges::find(GAME_SPEEDS, game_speed);
    return found == GAME_SPEEDS.end()
               ? 1.0
               : GAME_SPEED_SCALES[static_cast<std::size_t>(found - GAME_SPEEDS.begin())];
}

std::vector<std::string> Gen2Options::offered_cartridges() const {
    return RomRegistry::offered(dev_cartridges);
}

} // namespace tavrel
