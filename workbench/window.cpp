/*
 * Starts the whole program with its window hidden, brings it to a wanted state and saves one
 * picture of it. Theme, page and size are set first, then the window settles, and the steps from
 * --keys are played one by one with pictures run after each. The theme is a scoped change to the
 * program's settings, undone when the command ends.
 */
#include "game/core/text.h"
#include "game/launcher/gallery/gallery.h"
#include "game/launcher/look/display.h"
#include "game/main/program.h"
#include "workbench/command.h"
#include "workbench/window_hands.h"

namespace tavrel::workbench {

namespace {

/// Shows the launcher in another theme for as long as this lives. What the window saves meanwhile
/// holds the theme, too.
class OtherTheme {
public:
    // Reads the usual theme before overwriting it. That relies on settings_ being declared above
    // usual_, as members are initialised in order of declaration.
    OtherTheme(Program& program, const std::string& theme)
        : settings_(program.settings()), usual_(settings_.current().ui_theme) {
        settings_.current().ui_theme = theme;
        program.kit().apply_options();
    }
    // Saves again because a save made meanwhile would have left the borrowed theme in the file.
    ~OtherTheme() {
        settings_.current().ui_theme = usual_;
        if (!settings_.unreadable()) { // or nothing has been saved, and the file stays as it is
            settings_.save();
        }
    }
    OtherTheme(const OtherTheme&) = delete;
    OtherTheme& operator=(const OtherTheme&) = delete;

private:
    Gen2OptionsStore& settings_;
    const std::string usual_;
};

/// The real window, drawn in memory.
Record window(const Call& call) {
    Platform::hide();
    Program program(call.launch, call.folders);
    program.services.log.add_sink([](LogLevel level, const std::string& line) {
        if (level != LogLevel::INFO) {
            std::fprintf(stderr, "%s\n", line.c_str());
        }
    });
    Platform& platform = program.platform();
    // Declared after the program so that it is destroyed first, while the settings it refers to
    // still exist.
    std::optional<OtherTheme> other;
    if (const std::string theme = call.launch.value_of("--theme"); !theme.empty()) {
        other.emplace(program, theme);
    }
    if (call.launch.value_of("--page") == "gallery") {
        program.app().change_screen(
            [&] { return std::make_unique<Gallery>(platform, program.kit()); });
        program.app().run_frames(1);
    }
    resize_window(platform, call.launch.value_of("--size"));
    platform.run_pictures(SETTLED);
    std::vector<std::string> steps = split_text(call.launch.value_of("--keys"), ',');
    // Drops empty steps, so a missing --keys plays nothing and "Down,,Return" plays two steps. An
    // empty one would reach use_key and be refused.
    std::erase(steps, "");
    for (const std::string& step : steps) {
        // Compares addresses, not text: in "Down,Down" only the second is the last.
        const bool last = &step == &steps.back();
        take_step(platform, step);
        // With "Down,Return" and --after 5, 45 pictures follow Down and 5 follow Return. Without
        // steps --after has no effect.
        platform.run_pictures(
            last ? static_cast<int>(number_of_text(call.launch.value_of("--after"), SETTLED))
                 : SETTLED);
    }
    // The picture is taken and written before the locals are destroyed, so it still shows the
    // borrowed theme.
    return write_picture(platform.snapshot(), call.arguments[0]);
}

const Registered WINDOW{
    {"window",
     "OUT.png",
     "Takes a picture of the program's window.",
     {{"--size 390x844", "the window's"},
      {"--theme dark", "or light, for this picture only"},
      {"--keys Down,Return,click:120:80", "pressed before that; touch:120:80 is a finger"},
      {"--after 5", "so many pictures after the last of them"},
      {"--page gallery", "the launcher's controls"},
      CLOCK,
      MODS},
     window}};

} // namespace

} // namespace tavrel::workbench
